// Once the missions are over: pointing at whatever the hero's quests need next.
#include "data/lookups/Quests.h"

#include "app/scenes/Scenes.h"
#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/DungeonIds.h"
#include "data/lookups/Stages.h"
#include "game/hero/Player.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/quests/NpcQuestChecker.h"
#include "tables/Item.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/npc/UIPanel_NpcMenu.h"
#include "ui/quests/UIPanel_QuestGuide.h"
#include "ui/tutorial/guides/Guides.h"

namespace {

Guide::QuestRecord FirstBegunQuest(bool is_complete) {
  for (const auto& [id, record] : TheHero().npcquests)
    if (record->is_begin && record->is_complete == is_complete && !record->is_taken_reward) return record;
  return nullptr;
}

UIPanel_NpcMenu* OpenMenuOf(EMapObjectType npc) {
  for (UIPanel_NpcMenu* menu : Screens().GetShowingPanels<UIPanel_NpcMenu>())
    if (menu->_mapObjectType == npc) return menu;
  return nullptr;
}

bool StandsAt(EMapObjectType type) {
  const MapObject* npc = MapObjectManager::Instance()->GetStaticRegionObject(type);
  const Player* hero = Player::Instance();
  return npc && hero && npc->pRoomID() == hero->pRoomID() && std::abs(npc->GetPosV2().x - hero->GetPosV2().x) <= 0.15f;
}

// Finds who carries the first booty that a quest asks for; 0 for nobody.
int32_t CarrierOfBooty(const NpcQuest& quest) {
  for (const NpcQuestItem* wanted : ItemsOfQuest(quest)) {
    const auto* item = Table_Item_Base::GetItem(wanted->_item_id);
    if (!item || item->_item_type != EItemType::Booty) continue;
    for (const auto* monster : Table_Character_Monster::_list)
      if (monster->_booty_id == item->_key) return monster->_key;
    break;
  }
  return 0;
}

template <class Kills>
int32_t KillsFor(const Kills& kills, int32_t quest_id) {
  const auto found = std::ranges::find_if(kills, [&](const auto& row) { return row->quest_id == quest_id; });
  return found == kills.end() ? 0 : (*found)->kill_count;
}

int32_t LastClearedField() {
  int32_t key = kFirstFieldId + 1;
  for (const auto& clear : TheHero().stage_clears)
    if (clear->dungeon_id >= kFirstFieldId && clear->dungeon_id < kFirstDungeonId)
      key = clear->dungeon_id + clear->stage_no;
  return key;
}

// Gives the key of the stage where the goal of a quest still lies, 0 if that is on no map; none once it is reached.
std::optional<int32_t> StageOfGoal(const NpcQuest& quest, const DBGame_tb_player_npcquest& record) {
  constexpr int32_t kInTheVillage = 200;
  const StagePlace place = PlaceOfQuest(quest);
  bool is_reached = false;
  switch (quest._quest_type) {
    case EQuestType::Monster_Kill: {
      const auto* target = Table_NpcQuest_Monster::GetItem(quest._params[0]);
      is_reached = target && KillsFor(TheHero().npcquest_monsters, quest._key) >= target->_count;
      break;
    }
    case EQuestType::NamedMonster_Kill: is_reached = KillsFor(TheHero().npcquest_named_monsters, quest._key) > 0; break;
    case EQuestType::Stage_Clear: is_reached = WasClearedSince(record, place.dungeon_id, place.stage_no); break;
    case EQuestType::Character_Level:
      return Level() >= quest._params[0] ? std::nullopt : std::optional(LastClearedField());
    default: break;
  }
  if (is_reached) return std::nullopt;
  return place.dungeon_id == kInTheVillage ? 0 : place.dungeon_id + place.stage_no;
}

bool IsDoneInTheVillage(EQuestType type) {
  using enum EQuestType;
  return (type >= Item_Ductile && type <= Item_Buy) ||
         std::set{Item_Warehouse_Put, Item_Warehouse_Get,  Item_Use,         Talk_Npc,
                  Save_Npc,           TransportItem_ToNpc, TakeItem_FromNpc, QuestionAnswer}
             .contains(type);
}

void MarkNewQuest(int32_t quest_id, bool show) {
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnNpcQuestNew(quest_id, show));
}

}  // namespace

Task<> Guide::PlayStateHelper_GoToNpc_ForQuest(float period) {
  while (HeroOrNull()) {
    co_await Seconds(period);
    const QuestRecord tracked = _quest_for_tracking ? TheHero().GetNpcQuest(_quest_for_tracking->_key) : nullptr;
    if (tracked && tracked->is_taken_reward) _quest_for_tracking = nullptr;
    if (IsInDungeon()) continue;

    const QuestRecord unpaid = FirstBegunQuest(true), running = FirstBegunQuest(false);
    if (processGuide && unpaid) {
      co_await PlayStateHelper_GoToNpc_ForReward(unpaid);
    } else if (processGuide && (tracked || running)) {
      const QuestRecord followed = tracked ? tracked : running;
      co_await PlayerStateHelper_CompleteChecker(followed);
    } else if (!running) {
      _routine_new.Stop();
      _routine_new = StartRoutine(PlayStateHelper_GoToNpc_ForNew());
      if (processGuide) co_await _routine_new;
    }
  }
}

// ---- Pointing at people ----

void Guide::ShowDirection(EMapObjectType npc) {
  _panel_questguide->Show();
  _panel_questguide->SetTarget(npc);
  _panel_questguide->ShowGoToNpc();
}

Task<> Guide::PointAtAnswer(EMapObjectType npc, int32_t quest_id, Condition may_point) {
  const Lock finger([guide = Ref(this)](bool is_held) {
    if (guide && !is_held) guide->HideFinger(kOnAnswer);
  });
  const Ref<UIPanel_NpcMenu> menu = OpenMenuOf(npc);
  for (; menu && menu->IsShow() && menu->FindQuestButton(quest_id); co_await NextFrame()) {
    const bool is_on_top =
        IsSeen(UIManager::HUD()) && !IsUp(EUIPanelType::Panel_MessageBox);  // full screens hide the HUD
    may_point() && is_on_top ? ShowFinger(kOnAnswer, &menu->FindQuestButton(quest_id)->object())
                             : HideFinger(kOnAnswer);
  }
}

Task<> Guide::LeadToNpc(EMapObjectType npc, int32_t quest_id, Condition is_over) {
  if (!IsHudVisible()) co_return co_await PointAtAnswer(npc, quest_id, [] { return true; });
  ShowDirection(npc);
  co_await Until([&] { return !IsHudVisible() || is_over(); });
  _panel_questguide->Hide();
}

Task<> Guide::PlayStateHelper_GoToNpc_ForProgress(QuestRecord record) {
  const Quest* quest = record ? Table_NpcQuest::GetItem(record->quest_id) : nullptr;
  if (!quest || !IsInVillage() || !TheHero().tutorial_complete) co_return;
  co_await LeadToNpc(quest->_complete_npc, quest->_key, [&] { return HasCompleted(quest->_key); });
}

Task<> Guide::PlayStateHelper_GoToNpc_ForReward(QuestRecord record) {
  const Quest* quest = record ? Table_NpcQuest::GetItem(record->quest_id) : nullptr;
  if (!quest || !IsInVillage()) co_return;
  co_await LeadToNpc(quest->_reward_npc, quest->_key, [&] { return WasPaid(quest->_key); });
}

Task<> Guide::PlayStateHelper_GoToNpc_ForNew() {
  constexpr int32_t kFirstMainQuest = 4010;
  const auto offers = NpcQuestChecker::GetNewTalk_in_NpcChatQuest(EMapObjectType::None);
  const Quest* quest = offers.empty() ? nullptr : Table_NpcQuest::GetItem(offers.front()->_start_quest_id);
  if (!quest || !IsInVillage() || (quest->_key == kFirstMainQuest && !TheHero().tutorial_complete)) co_return;
  const auto may_point = [this] { return !IsWindowUp() && TheHero().tutorial_complete; };
  const auto is_in_the_open = [this] { return IsHudVisible() && !Screens().IsShowNpcMenu(); };
  if (!is_in_the_open()) co_return co_await PointAtAnswer(quest->_quest_npc, quest->_key, may_point);

  if (processGuide) ShowDirection(quest->_quest_npc);
  if (TheHero().tutorial_complete) MarkNewQuest(quest->_key, true);
  _panel_hud->ShowHudMenuItem(MenuItem::QuestList, true);
  const Ref<SceneObject> button = GetObjectInHud("Button_NewQuest");
  for (; IsDone(ETutorialMission::PlayerStat) && IsDone(ETutorialMission::Quest1010_Rewarded) && is_in_the_open() &&
         !HasBegun(quest->_key) && IsSeen(button) && !_panel_hud->_lock_controller;
       co_await NextFrame())
    if (may_point() && processGuide) ShowFinger(kOnNewQuest, button.get());
  HideFinger(kOnNewQuest);
  MarkNewQuest(quest->_key, false);
  if (_panel_questguide->IsRunning()) _panel_questguide->Hide();
}

Task<> Guide::PlayStateHelper_CheckNpcQuestYes() {
  while (IsInVillage()) {
    const auto menus = Screens().GetShowingPanels<UIPanel_NpcMenu>();
    const Ref<UIPanel_NpcMenu> menu = menus.empty() ? nullptr : menus.front();
    for (; menu && menu->IsShow() && menu->IsShowYesNoMenu(); co_await NextFrame())
      if (processGuide) ShowFinger(kOnYes, menu->GetYesNoTrans().Find("Button_Yes"));
    HideFinger(kOnYes);
    co_await Seconds(0.2f);
  }
}

// ---- Pointing at goals ----

Task<> Guide::PlayerStateHelper_CompleteChecker(QuestRecord record) {
  using enum EQuestType;
  co_await engine::EndOfFrame();
  const Quest* quest = Table_NpcQuest::GetItem(record->quest_id);
  if (!quest || std::set{kPantryQuest, kPurchaseQuest, kUndercroftQuest}.contains(quest->_key)) co_return;
  if (quest->_quest_type == Item_Collect) co_return co_await GuideCollecting(record);
  if (IsDoneInTheVillage(quest->_quest_type)) co_return co_await PlayStateHelper_GoToNpc_ForProgress(record);
  if (!IsHudVisible()) co_return;
  switch (quest->_quest_type) {
    case Pray:
      if (record->is_begin && !record->is_complete) ShowDirection(EMapObjectType::Statue_Town);
      break;
    case Monster_Kill:
    case NamedMonster_Kill:
    case Stage_Clear:
    case Probe:
    case Character_Level: {
      const std::optional<int32_t> stage = StageOfGoal(*quest, *record);
      if (!stage) co_return co_await PlayStateHelper_GoToNpc_ForProgress(record);
      co_await PlayStateHelper_GotoDungeon(*stage);
      break;
    }
    default: break;
  }
}

Task<> Guide::GuideCollecting(QuestRecord record) {
  const Quest& quest = *Table_NpcQuest::GetItem(record->quest_id);
  if (!NpcQuestChecker::HasQuestItem(quest)) {
    const int32_t carrier = CarrierOfBooty(quest);
    if (carrier == 0) co_return;
    const int32_t stage = StageOfMonster(carrier);
    if (stage == 0) co_return Tell(385 /* That can't be done right now */);
    co_return co_await PlayStateHelper_GotoDungeon(stage);
  }
  if (IsHudVisible()) ShowDirection(quest._complete_npc);
  for (; IsHudVisible() && !record->is_complete; co_await NextFrame())
    StandsAt(quest._complete_npc) ? ShowFinger(kOnWay, GetObjectInHud("Button_Action")) : HideFinger(kOnWay);
  HideFinger(kOnWay);
  _panel_questguide->Hide();
  co_await PlayStateHelper_GoToNpc_ForProgress(record);
}
