// What happens when the hero uses somebody or something in the village.
#include "app/sound/GameSoundManager.h"
#include "core/time/TimeUtils.h"
#include "data/PlayedHero.h"
#include "data/lookups/CashShop.h"
#include "data/tables/TableManager.h"
#include "engine/device/Device.h"
#include "engine/storage/Settings.h"
#include "game/commands/Command.h"
#include "game/commands/rewards/AdCommands.h"
#include "game/hero/travel/MapObjectUses.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Map.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/shop/ADManagerWrapper.h"
#include "game/village/RegionManager.h"
#include "game/village/Villagers.h"
#include "game/village/WorldManager.h"
#include "game/village/states/RegionStates.h"
#include "records/Account.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/panels/UIPanel_ContentsInformation.h"
#include "ui/hud/UIPanel_Log.h"
#include "ui/npc/people/UIPanel_ItemMerchant.h"
#include "ui/npc/people/UIPanel_Vagabond.h"
#include "ui/shop/UIPanel_AskRewardWithAds.h"

using namespace engine;

namespace {

// A new hero stays in the inn until the innkeeper has paid for her first quest.
bool MayLeaveInn() {
  // A hero without an entry for this quest stays inside as well, since a null quest counts as
  // unpaid.
  const auto quest = TheHero().GetNpcQuest(kFirstQuest);
  return quest && quest->is_taken_reward;
}

// Of houses and things that nobody opens the hero says what it thinks.
void RemarkOnThing(EMapObjectType type) {
  // A region without an object of this type gives null, and then nothing is said.
  if (const MapObject* thing = MapObjectManager::Instance()->GetStaticRegionObject(type)) RemarkOn(*thing);
}

// The second string id is worked out from the first, 201132 + 1 = 201133, so the two have to stay
// neighbours in the string table.
void ReadNoticeBoard(RegionManager& village) {
  constexpr int32_t kName = 201132 /* Notice Board */;
  village.StartRoutine(UIPanel_ContentsInformation::ShowNoticeBoard(UIManager::Instance(), kName, kName + 1));
}

// ---- The gold box, which opens for watching a film ----

constexpr char kGoldBox[] = "GoldBox";
// The wait after an opening is 1200 seconds, or 20 minutes. Both values are compared with the
// hero's own record before a video is offered.
constexpr int32_t kMostGoldBoxVideos = 20, kGoldBoxSeconds = 1200;

// Both conditions must hold: with 19 views and no time left it is full, with 20 views it is not,
// however long ago it was opened. A missing record counts as not full.
bool IsGoldBoxFull() {
  const auto& box = TheHero().admob_goldbox;
  return box && box->view_count < kMostGoldBoxVideos && box->remain_time < 1;
}

// Runs with the answer to RewardVideo. The view and the new waiting time are entered before the
// message appears, so IsGoldBoxFull is false from then on, even while the message is still open.
void OpenGoldBox(bool is_granted) {
  if (!is_granted) return TellInBox(315 /* The chest is stuck */);
  if (const auto& box = TheHero().admob_goldbox) {
    ++box->view_count;
    box->remain_time = kGoldBoxSeconds;
  }
  // The sum is worked out as the message is put up and captured by value, so the display, the
  // purse and the coin effect all use the same number. The gold is added only when the message is
  // answered, and the answer itself makes no difference.
  UIManager::PopupMessageBox(TableManager::GetString(314 /* The chest springs open */), EMessageBoxType::OK,
                             [gold = GoldOfChest(TheHero())](bool) {
                               WebClientController::ShowChange({.gold = gold});
                               TheHero().AddGold(gold);
                               Inventory::Instance().ShowGoldCollectEffectInGame(gold);
                             });
  if (MapObjectManager* objects = MapObjectManager::Instance()) objects->OpenedGoldBox();
}

}  // namespace

// The quest only has to be complete, its reward may still be waiting. MayLeaveInn is stricter and
// looks at the reward.
bool IsTailorAwake() {
  constexpr int32_t kCure = 4150;
  const auto quest = TheHero().GetNpcQuest(kCure);
  return quest && quest->is_complete;
}

// Sends each kind of object to a change of state, a panel, a menu routine or a mere remark. The
// innkeeper's menu also comes back here with InnBed when the hero wants to sleep.
void RegionManager::ShowNpcDialog(EMapObjectType type) {
  using enum EMapObjectType;
  using Bed = RegionState_Sleep::Bed;
  // Doors differ only in the room number handed to the state: 1 or 2 on the way in, 0 for the way
  // out.
  const auto go_in = [this](int32_t room) { _fsm.ChangeState(ERegionState::RoomIn, true, room); };
  const auto go_out = [this] { _fsm.ChangeState(ERegionState::RoomOut, true, 0); };
  const auto sleep = [this](Bed bed) { _fsm.ChangeState(ERegionState::Sleep, true, bed); };
  switch (type) {
    case Inn:
    case DwarfVil_Pub:
    case Grinery_HeadHouse: return go_in(1);
    case DwarfVil_Scholar_House: return go_in(2);
    case House:
      // The lessons are checked before the ownership, so a hero who fails that check never hears
      // where houses are sold.
      if (!RequireLessons()) return;
      if (TheHero().house->village_1_house) return go_in(2);
      return UIPanel_Log::Monologue(TableManager::GetString(220312 /* Marta sells houses */));
    case House_BookCase: return OpenPanel(EUIPanelType::Panel_Inventory_WithHouseBookcase);
    case House_DecoCase: return OpenPanel(EUIPanelType::Panel_Inventory_WithHouseDecocase);
    case DwarfVil_Pub_Door:
    case DwarfVil_Scholar_House_Door:
    case Grinery_HeadHouse_Door: return go_out();
    case Door_To_Village:
      return MayLeaveInn() ? go_out() : UIPanel_Log::Monologue(TableManager::GetString(795 /* The innkeeper first */));
    case House_Door: UIPanel_Log::Monologue(TableManager::GetString(304 /* Home sweet home */)); return go_out();

    // Both inns use the same object type for their beds, so only the region tells which bed is
    // meant.
    case InnBed: return sleep(TheHero().region == WorldManager::kGreenmantle ? Bed::GreenmantleInn : Bed::Inn);
    case House_Bed: return sleep(Bed::House);

    case NaverCafe_Board: {
      // A configured page takes precedence over the board in the game. Without one, the notice
      // board can be read after the tutorial, and before that the hero just remarks on it.
      const std::string& page = engine().Get<Settings>().Text("community_url");
      if (page.empty()) return TheHero().tutorial_complete ? ReadNoticeBoard(*this) : RemarkOnThing(type);
      GameSoundManager::Instance().PlaySFX(sound::UI_Popup_Btn_Common);
      engine().Get<Device>().OpenUrl(page);
      return;
    }
    case RewardGoldBox:
      // Starts a chain of callbacks: the answer goes to OfferGoldBox, then the question is asked,
      // the video is shown, CallbackShowVideo claims the reward, and OpenGoldBox pays it out.
      return WebClientController::CheckRewardVideo(kGoldBox, Bind(this, &RegionManager::OfferGoldBox));

    case Tailor:
    // Which of the two types was touched doesn't matter. The quest decides whose menu entry is
    // used.
    case Tailor_Normal: StartRoutine(CoShowNpcMenu(IsTailorAwake() ? Tailor_Normal : Tailor)); return;
    case Cemetery:
    case Casket:
      if (RequireLessons()) StartRoutine(CoShowNpcMenu(type));
      return;
    // The cast to void gives both arms of the conditional the same type, because RemarkOnThing
    // returns nothing.
    default: FindVillager(type) ? void(StartRoutine(CoShowNpcMenu(type))) : RemarkOnThing(type);
  }
}

Task<> RegionManager::CoShowNpcMenu(EMapObjectType type) {
  const Villager* villager = FindVillager(type);
  Ref<UIPanel_Base> panel;
  // An unknown type leaves the panel empty, so the one check below covers both a missing villager
  // and a panel that didn't load. After it, the villager can be used without a further check.
  if (villager) panel = co_await UIManager::Instance()->GetPanel(villager->menu);
  if (!panel) co_return;

  // Around the statue there is a moment of silence.
  const auto hush = [type] {
    if (type == EMapObjectType::Statue_Town) GameSoundManager::Instance().StopAllMusic(2);
  };
  // Only a villager with music of his own replaces the region's, so only then is a handler needed
  // that brings the region's music back when the panel has closed.
  if (villager->music != sound::None) {
    hush();
    GameSoundManager::Instance().PlayMusic(villager->music);
    panel->eventHide_End = Bind(this, [this, hush] { hush(), PlayRegionMusic(); });
  }

  if (auto* merchant = dynamic_cast<UIPanel_ItemMerchant*>(panel.get())) merchant->_store_type = villager->store;
  // Sleeping goes through ShowNpcDialog again, which keeps the choice of the bed in one place.
  if (auto* talk = dynamic_cast<UIPanel_NpcMenu*>(panel.get()))
    talk->_eventInnSleep = Bind(this, [this] { ShowNpcDialog(EMapObjectType::InnBed); });
  if (auto* vagabond = dynamic_cast<UIPanel_Vagabond*>(panel.get())) {
    // Runs when the choice of a dungeon is over. On the way into a dungeon the music is left
    // alone; otherwise it depends on whether the vagabond's panel is still open.
    const auto back_to_him = Bind(this, [this, vagabond = Ref(vagabond)] {
      if (GetState() == ERegionState::GoToDungeon) return;
      vagabond && vagabond->IsShow() ? GameSoundManager::Instance().PlayMusic(sound::BGM_Npc_Vagabond)
                                     : PlayRegionMusic();
    });
    vagabond->eventShowMap = Bind(this, [this, back_to_him] { SelectDungeon(back_to_him); });
  }
  // The panel is shown last, when its store type and its handlers are in place.
  panel->Show();
}

// ---- The gold box ----

void RegionManager::PutUpGoldBox() {
  constexpr int32_t kCellBesideInn = 14;
  // In other regions, and before the tutorial is complete, no box is put up.
  if (TheHero().region == WorldManager::kWickhollow && TheHero().tutorial_complete)
    MapObjectManager::Instance()->SpawnGoldBox(0, Vec3(Map::Instance()->GetPos(0, kCellBesideInn, 2)));
}

// Shuts the box again once it can be opened anew. While the wait lasts or the views are used up,
// it stays as it is.
void RegionManager::FillGoldBox() {
  if (IsGoldBoxFull()) MapObjectManager::Instance()->CloseGoldBox();
}

// The order decides which reason the player hears: with 20 views and 900 seconds left he is told
// that it is empty, not how long to wait. A missing record passes both checks. An unavailable
// video ends the matter without a message.
void RegionManager::OfferGoldBox(bool is_available) {
  const auto& box = TheHero().admob_goldbox;
  if (box && box->view_count >= kMostGoldBoxVideos) return TellInBox(331 /* Empty for today */);
  if (box && box->remain_time > 0)
    return TellInBox(TableManager::GetString(313 /* It opens in {0} */,
                                             TimeUtils::GetRemainTimeString(int64_t{box->remain_time}, "")));
  if (!is_available) return;
  if (!ADManagerWrapper::IsReady()) return Tell(312 /* Nothing to see right now */);
  StartRoutine(CoAskForGoldBoxVideo());
}

Task<> RegionManager::CoAskForGoldBoxVideo() {
  const auto question =
      co_await UIManager::Instance()->GetPanel<UIPanel_AskRewardWithAds>(EUIPanelType::Panel_AskRewardWithAds);
  // The amount in the question is only a preview, as OpenGoldBox works it out again when the
  // reward is granted.
  if (!question) co_return;
  question->Show();
  question->Init(TableManager::GetString(311 /* Inside are {0} gold */, GoldOfChest(TheHero())),
                 Bind(this, [this](bool confirmed) {
                   if (confirmed) ADManagerWrapper::Show(Bind(this, &RegionManager::CallbackShowVideo));
                 }));
}

// A value of zero or less claims nothing. Even a positive one doesn't pay by itself: OpenGoldBox
// waits for the answer to RewardVideo.
void RegionManager::CallbackShowVideo(const std::string& /*type*/, int32_t value) {
  if (value > 0) WebClientController::RewardVideo(kGoldBox, 1, OpenGoldBox);
}
