// Playing the story as a player would, by taps and keys alone, whatever comes up on the way.
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/commands/adventures/QuestCommands.h"
#include "game/hero/Player.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/MapObject.h"
#include "game/monsters/Monster.h"
#include "game/village/RegionManager.h"
#include "journey/Fingers.h"
#include "journey/Sight.h"
#include "journey/words/Story.h"
#include "records/Player.h"
#include "tables/NpcQuest.h"
#include "ui/items/ItemScreens.h"
#include "ui/npc/UIPanel_NpcMenu.h"
#include "ui/tutorial/Lesson.h"

namespace journey {

// ---- What comes up ----

bool TapIfThere(Journey& journey, const std::string& name, bool to_press) {
  const Target target = FindTarget(name, to_press);
  if (target.lack.empty()) Press(journey, target.point);
  return target.lack.empty();
}

bool TapAtFinger(Journey& journey) { return TapIfThere(journey, "Fingertip", false); }

bool TapAwayDefeat(Journey& journey) { return TapIfThere(journey, "_imgStageFailed", false); }

static void TapWidget(Journey& journey, const engine::SceneObject& widget) {
  Press(journey, engine::RectTransform::Of(widget)->ScreenRect().Center());
}

// Takes one step in the lesson about skills, and leaves the screen that it has opened. False if there is none.
static bool TakeLesson(Journey& journey) {
  using enum EUIPanelType;
  const bool is_taught = Lesson::IsUp(Panel_Tutorial_Skill_2), is_open = Lesson::IsUp(Panel_SkillManage);
  if (is_taught) return TapIfThere(journey, "Panel_Tutorial_Skill_2/_gbjComment") || TapAtFinger(journey), true;
  if (is_open) journey.Do("back");
  return is_open;
}

bool TapWhatWaits(Journey& journey) {
  using enum EUIPanelType;
  if (TakeLesson(journey)) return true;
  if (Lesson::IsUp(Panel_TodayQuestComplete) && TapIfThere(journey, "_go_btn_reward")) return true;
  if (Lesson::IsUp(Panel_QuestProbe) && TapIfThere(journey, "Panel_QuestProbe/OK")) return true;
  const engine::SceneObject* button = Lesson::WaitingButton();
  if (button) TapWidget(journey, *button);
  return button != nullptr;
}

UIPanel_NpcMenu* OpenTalk() {
  const auto menus = Lesson::Screens().GetShowingPanels<UIPanel_NpcMenu>();
  return menus.empty() ? nullptr : menus.front();
}

bool IsOnTheStreet() {
  const RegionManager* village = RegionManager::Instance();
  return village && village->GetState() == ERegionState::Play && !OpenTalk() && !Lesson::IsAsking() &&
         !Lesson::IsUp(EUIPanelType::Panel_TodayQuestComplete) && FindTarget("Button Battle").lack.empty();
}

// Says yes, guesses at riddles, and asks about the quest of that key; for 0 it takes leave.
static void TalkOn(Journey& journey, const UIPanel_NpcMenu& talk, int32_t quest_id) {
  if (talk.IsShowYesNoMenu()) {
    TapIfThere(journey, "Button_Yes");
  } else if (talk.IsShowAnswer()) {
    TapIfThere(journey, "Answer2");
  } else if (!talk.IsShowMainMenu()) {
    TapIfThere(journey, "Line");
  } else {
    const UINpcQuestAnswer* topic = quest_id != 0 ? talk.FindQuestButton(quest_id) : nullptr;
    TapWidget(journey, topic ? topic->object() : *talk._go_btn_close);
  }
}

// Automatic battle stops for a moment beside the goblin who sells in dungeons. False if he isn't there.
static bool HearGoblin(Journey& journey) {
  if (const UIPanel_NpcMenu* talk = OpenTalk()) return TalkOn(journey, *talk, 0), true;
  const engine::Ref<Player> hero = Player::Instance();
  const MapRoom* room = hero ? hero->FindRoom() : nullptr;
  const MapObject* here = room ? room->GetCollisionMapObj_WithPlayer() : nullptr;
  if (!here || here->pType() != EMapObjectType::DungeonNpc_GoblinShop) return false;
  Hold(journey, engine::Key::Up, 0.1);
  journey.Wait(1);
  return true;
}

// Won, lost or left because it gets nowhere, the run ends in the village.
static void WatchAutomaticBattle(Journey& journey, double seconds_inside) {
  constexpr double kLongestRun = 400;
  if (HearGoblin(journey)) return;
  if (TapAwayDefeat(journey)) return;
  for (const char* way_out : {"Give up", "Tap to finish", "_btnGotoVill"})
    if (TapIfThere(journey, way_out)) return;
  if (TapIfThere(journey, "Panel_MessageBox/_btnConfirm")) return journey.Wait(5);
  // In a field the finger shows the way home. The portal takes a while to open.
  if (TapAtFinger(journey) || (seconds_inside > kLongestRun && TapIfThere(journey, "Button Battle"))) journey.Wait(5);
}

void RunErrand(Journey& journey, const Errand& errand) {
  const engine::Clock& clock = journey.engine().clock;
  double outside_at = clock.real_time;
  journey.Until(errand.what, [&] {
    journey.Wait(0.4);
    if (!Lesson::IsInDungeon()) outside_at = clock.real_time;
    if (!UIManager::Instance() || !Curtain().empty()) return false;
    const bool is_done = errand.is_done();
    if (TapWhatWaits(journey)) return false;
    if (Lesson::IsInDungeon())
      WatchAutomaticBattle(journey, clock.real_time - outside_at);
    else if (const UIPanel_NpcMenu* talk = OpenTalk())
      TalkOn(journey, *talk, is_done ? 0 : errand.quest_id);
    else if (is_done)
      return IsOnTheStreet();
    else
      errand.go_on();
    return false;
  });
}

// The cards of daily quests take a few seconds to come up, one after the other.
static void SettleOnTheStreet(Journey& journey, Arguments) {
  do {
    RunErrand(journey, {"the street", [] { return true; }, {}});
    journey.Wait(4);
  } while (!IsOnTheStreet());
}

// ---- Quests ----

static const Table_NpcQuest::Values& QuestOfKey(Arguments key) {
  const auto* quest = Table_NpcQuest::GetItem(static_cast<int32_t>(key.Number()));
  if (!quest) throw Failure("there is no such quest");
  return *quest;
}

// The HUD's button for the next quest sets the hero walking to whoever gives it.
Errand ToTakeQuest(Journey& journey, int32_t key) {
  const auto visit = [&journey] {
    if (IsOnTheStreet()) TapIfThere(journey, "Button_NewQuest");
  };
  return {"the quest to begin", [key] { return Lesson::HasBegun(key); }, visit, key};
}

// A tap on the quest's line of the HUD sets the hero walking, or brings up the finger.
Errand ToFinishQuest(Journey& journey, int32_t key) {
  constexpr double kSecondsToWaitForFinger = 3;
  const std::string& title = TableManager::GetString(Table_NpcQuest::GetItem(key)->_quest_title);
  const auto follow = [&journey, title, tapped_at = 0.0]() mutable {
    const double now = journey.engine().clock.real_time;
    if (TapAtFinger(journey)) tapped_at = now;
    if (now - tapped_at < kSecondsToWaitForFinger || !IsOnTheStreet()) return;
    tapped_at = now;
    for (const std::string& label : Labels())
      if (label.starts_with(title) && TapIfThere(journey, label)) break;
  };
  return {"the quest to be paid", [key] { return Lesson::WasPaid(key); }, follow, key};
}

static void AskLogForWay(Journey& journey, Arguments key) {
  const auto& quest = QuestOfKey(key);
  journey.Do("quest-anew " + std::to_string(quest._key));
  std::optional<bool> is_begun;
  WebClientController::NpcQuest_Begin(quest._key, [&](bool begun, int32_t) { is_begun = begun; });
  journey.Until("the quest to begin", [&] { return is_begun.has_value(); });
  if (!*is_begun) throw Failure("the hero may not begin it");
  for (const std::string& line : {std::string("tap Btn_Quest"), std::string("panel Panel_QuestLog"),
                                  "tap Panel_QuestLog/" + TableManager::GetString(quest._quest_title),
                                  std::string("tap Btn_DetailTracking"), std::string("gone Panel_QuestLog")})
    journey.Do(line);
}

// ---- Growing ----

// Turns the open bags to an item, and taps it.
static void OpenPageOf(Journey& journey, int32_t item_key) {
  const auto slot = Inventory::Instance().GetInvenSlotByItemId(item_key);
  if (!slot) throw Failure("the bags hold no such item");
  const std::string cell = engine::Format("_inventory_slots/Item_{0}", item_key);
  if (!FindTarget(cell).lack.empty()) journey.Do(engine::Format("tap _inventory_slots/Bag{0}", slot->_bag_id + 1));
  journey.Do("tap " + cell);
  journey.Do("panel Panel_ItemInformation");
}

// Finds a piece in the bags that the hero can wear, of a higher level than what it has on there; none if there is none.
static const Table_Item_Base::Values* FindBetterPiece() {
  Inventory& inventory = Inventory::Instance();
  for (const auto& slot : inventory.pInvenSlots()) {
    if (!slot->Equip()) continue;
    const Table_Item_Base::Values& piece = *slot->_itemInfo->_baseInfo;
    const auto place = inventory.GetEquipSlot(piece._item_type);
    if (!place || (place->_itemInfo && place->_itemInfo->_baseInfo->_item_level >= piece._item_level)) continue;
    if (ItemTool::IsAbleToEquipForPlayer(piece, ItemScreens::PlayedStatus()) && ItemTool::CanIWearingThis_Level(piece))
      return &piece;
  }
  return nullptr;
}

static void DressInTheBest(Journey& journey, Arguments) {
  if (!FindBetterPiece()) return;
  journey.Do("tap Button Inventory");
  journey.Do("panel Panel_Inventory_WithEquipment");
  while (const auto* piece = FindBetterPiece()) {
    OpenPageOf(journey, piece->_key);
    journey.Do("tap _btn_wear");
    journey.Until("the hero to wear it", [&] {
      TapIfThere(journey, "Panel_MessageBox/_btnConfirm");  // that it will be bound
      return Inventory::Instance().GetEquipSlot(piece->_item_type)->ItemKey() == piece->_key && !Lesson::IsAsking();
    });
    journey.Do("gone Panel_ItemInformation");
  }
  journey.Do("tap Button Close(Main)");
  journey.Do("gone Panel_Inventory_WithEquipment");
}

static void SpendAllPoints(Journey& journey, Arguments stats) {
  std::vector<std::string> names{stats.Word()};
  while (!stats.IsEmpty()) names.push_back(stats.Word());
  const auto points = static_cast<size_t>(TheHero().stat->remain_stat);
  if (points == 0) return;
  journey.Do("tap Button Player Info");
  journey.Do("tap TabDetail");
  for (size_t point = 0; point < points; ++point) journey.Do("tap " + names[point % names.size()] + "/_gbj_1");
  for (const char* line : {"tap _btn_save", "tap OK", "unsee Cancel", "agree", "tap _btn_close", "gone Panel_HeroInfo"})
    journey.Do(line);
}

AT_START {
  AddWord("settle", SettleOnTheStreet);
  AddWord("take-quest",
          [](Journey& journey, Arguments key) { RunErrand(journey, ToTakeQuest(journey, QuestOfKey(key)._key)); });
  AddWord("finish-quest",
          [](Journey& journey, Arguments key) { RunErrand(journey, ToFinishQuest(journey, QuestOfKey(key)._key)); });
  AddWord("way-of-quest", AskLogForWay);
  AddWord("look-at", [](Journey& journey, Arguments key) { OpenPageOf(journey, static_cast<int32_t>(key.Number())); });
  AddWord("dress", DressInTheBest);
  AddWord("spend-points", SpendAllPoints);
}

}  // namespace journey
