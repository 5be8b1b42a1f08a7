// The finger's way over the screens: to a stage, home from a field, to the mine and to the day's rewards.
#include "app/scenes/Scenes.h"
#include "data/PlayedHero.h"
#include "data/lookups/Missions.h"
#include "data/lookups/Stages.h"
#include "game/items/inventory/Inventory.h"
#include "game/village/RegionManager.h"
#include "tables/Monster.h"
#include "ui/framework/Reach.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/quests/UIPanel_TodayQuestComplete.h"
#include "ui/stages/entry/StageEntry.h"
#include "ui/stages/entry/UIPanel_AskEnterStage.h"
#include "ui/stages/map/UIPanel_MyDungeonList.h"
#include "ui/tutorial/guides/Guides.h"

// A place on the world map, and what opens behind it.
struct UIPanel_SmartTutorial::StageWay {
  const char* entrance = "";
  Ref<Component> list{};
  const StageRules::Stage* stage = nullptr;  // none for PvP
};

namespace {

constexpr char kStageWalk[] = "stage walk";

// Goes back from a locked stage to the one that has to be cleared next on the way there.
const StageRules::Stage* FirstOpenOnWayTo(const StageRules::Stage* stage) {
  while (stage && !StageRules::IsOpen(*stage))
    stage = FindStage(stage->_open_condition_dungeon_id, stage->_open_condition_stage_no);
  return stage;
}

bool HasBoss(const StageRules::Stage& stage) {
  const auto* bosses = Table_Stage_Monster_Boss::GetItem(stage._key);
  return bosses && std::ranges::any_of(bosses->_id, [](int32_t id) { return id > 0; });
}

// The fifth tab stands for all that come later.
SceneObject* TabOf(const UIStageList& list, int32_t dungeon_id, int32_t first_dungeon) {
  const int32_t place = (dungeon_id - first_dungeon) / kDungeonIdStep;
  return &list._toggles_dungeon_type.at(place >= 0 && place < 4 ? place : 4)->object();
}

template <class Entry>
Entry* EntryOf(const std::vector<Ref<Entry>>& entries, const StageRules::Stage& stage) {
  for (const Ref<Entry>& entry : entries)
    if (entry && entry->object().IsActive() && entry->dungeonKey == stage._dungeon_id &&
        entry->stageNum == stage._stage_no)
      return entry.get();
  return nullptr;
}

SceneObject* NextAmongBosses(const UIDungeonStageBossList& list, const StageRules::Stage& stage) {
  const UIDungeonStageBoss* boss = EntryOf(list._stage_items, stage);
  if (!boss) return TabOf(list, stage._dungeon_id, kFirstDungeonId);
  const int32_t page = stage._stage_no / 4 - 1;
  return (list.pPage() == page ? boss->tutorialBox : list.pPage() < page ? list.rightButton : list.leftButton).get();
}

SceneObject* NextInMine(const UIDungeonStageMine& mine) {
  if (mine._mine_enter_panel->IsRunning()) return mine._mine_enter_panel->_go_btn_enter.get();
  return mine._menuitems.front()->object().FindDeep("Dig");
}

// Whose cards have been shown in this launch, and whose rewards still wait.
struct OfferedDailyQuests {
  std::map<int32_t, std::set<int32_t>> by_hero;
};

// Finds the first daily quest whose reward waits and has not been `offered` yet, and notes it there; 0 for none.
int32_t TakeUnofferedDailyQuest(std::set<int32_t>& offered) {
  constexpr int32_t kWithCards = 9;
  for (int32_t kind = 1; TheHero().today_quest && kind <= kWithCards; ++kind) {
    const auto* row = Table_TodayQuest_TodayQuest::GetItem(kind);
    if (!row || !CanTakeReward(*row, *TheHero().today_quest))
      offered.erase(kind);
    else if (offered.insert(kind).second)
      return kind;
  }
  return 0;
}

}  // namespace

// ---- To a stage ----

void Guide::GuideStage(const Table_Stage_Stage::Values* stage, bool is_pvp) {
  if (!_init_system || !TheHero().tutorial_complete || (!stage && !is_pvp)) return;
  processGuide = false;
  StopAll();
  StartRoutine(PlayStateHelper_GotoDungeon(stage ? stage->_key : 0, is_pvp, true), kStageWalk);
  StartRoutine(GuideMission(stage ? stage->_key : 0, is_pvp));
}

Task<> Guide::GuideMission(int32_t stage_key, bool is_pvp) {
  for (co_await Seconds(2); !processGuide; co_await Seconds(2)) {
    if (IsExistVisibleFinger()) continue;
    StopRoutine(kStageWalk);
    StartRoutine(PlayStateHelper_GotoDungeon(stage_key, is_pvp, true), kStageWalk);
  }
  RestartHelperProcess(1);
}

Guide::StageWay Guide::WayTo(int32_t stage_key, bool is_pvp) const {
  if (is_pvp) return {"World_PVPZone", _panel_pvpnormallobby};
  const StageRules::Stage* stage = FirstOpenOnWayTo(Table_Stage_Stage::GetItem(stage_key));
  const auto* dungeon = stage ? Table_Stage_Dungeon::GetItem(stage->_dungeon_id) : nullptr;
  const UIPanel_MyDungeonList& map = *_panel_mydungeonlist;
  switch (dungeon ? dungeon->_end_type : EDungeonEndType{}) {
    case EDungeonEndType::Instance:
      if (stage->_dungeon_id == kMineId) return {"World_Mine", map._stages_mine, stage};
      if (HasBoss(*stage)) return {"World_Boss", map._stages_boss, stage};
      return {"World_Dungeon", map._stages_dungeon, stage};
    case EDungeonEndType::Raid1: return {"World_Raid", _panel_raidlobby, stage};
    case EDungeonEndType::Endress: return {"World_Field", map._stages_field, stage};
    default: return {};
  }
}

bool Guide::IsAnyListOpen() const {
  const UIPanel_MyDungeonList& map = *_panel_mydungeonlist;
  const Ref<Component> lists[] = {map._stages_boss, map._stages_dungeon, map._stages_field,
                                  map._stages_mine, _panel_raidlobby,    _panel_pvpnormallobby};
  return std::ranges::any_of(lists, [](const auto& list) { return list && list->IsRunning(); });
}

// Finds what has to be tapped next on the open map; none where the player needs no help, or is busy with something else.
SceneObject* Guide::NextInList(const StageWay& way) const {
  const UIPanel_MyDungeonList& map = *_panel_mydungeonlist;
  if (!IsAnyListOpen()) return map.object().FindDeep(way.entrance)->FindDeep("Icon");
  if (!way.list->IsRunning()) return nullptr;
  if (way.list == map._stages_mine.get()) return NextInMine(*map._stages_mine);
  if (const auto& question = _panel_askenterstage; question->IsRunning())
    return question->IsAbout(way.stage) ? question->_go_btn_enter.get() : nullptr;
  if (way.list == map._stages_boss.get()) return NextAmongBosses(*map._stages_boss, *way.stage);
  const auto entry_or_tab = [&](const auto& list, int32_t first_dungeon) {
    const Component* entry = EntryOf(list._stages, *way.stage);
    return entry ? &entry->object() : TabOf(list, way.stage->_dungeon_id, first_dungeon);
  };
  if (way.list == map._stages_dungeon.get()) return entry_or_tab(*map._stages_dungeon, kFirstDungeonId);
  if (way.list == map._stages_field.get()) return entry_or_tab(*map._stages_field, kFirstFieldId);
  return nullptr;
}

Task<> Guide::PlayStateHelper_GotoDungeon(int32_t stage_key, bool is_pvp, bool is_forced) {
  const auto may_point = [&] {
    return !Screens().IsShowingTutorialPanel() && !Screens().IsShowNpcMenu() && (is_forced || IsHudVisible());
  };
  const StageWay way = IsInVillage() ? WayTo(stage_key, is_pvp) : StageWay{};
  if (!way.list || !may_point()) co_return;

  const Ref<SceneObject> battle = GetObjectInHud("Button Battle");
  _panel_hud->ShowHudMenuItem(MenuItem::BattleHome, true);
  for (; !_panel_mydungeonlist->IsRunning() && IsSeen(battle) && may_point(); co_await NextFrame())
    IsHudVisible() ? ShowFinger(kOnWay, battle.get()) : HideFinger(kOnWay);
  for (; _panel_mydungeonlist->IsRunning(); co_await NextFrame()) {
    const SceneObject* next = NextInList(way);
    const bool can_be_tapped = next && IsWithinReach(*next);
    can_be_tapped ? ShowFinger(kOnWay, next) : HideFinger(kOnWay);
  }
  HideFinger(kOnWay);
}

void Guide::EnterStage(int32_t dungeon_id, int32_t stage_no) {
  const auto answered = [this](WebClientRespose answer) {
    const auto code = static_cast<int32_t>(answer);
    if (answer == WebClientRespose::Success) return GoToDungeon();
    code == -1 || code == -2 ? RegionManager::LogOut() : TellInBox(318 /* You can't go in there right now */);
  };
  WebClientController::EnterStage(dungeon_id, stage_no, {}, Bind(this, answered));
}

void Guide::GoToDungeon() { StageEntry::GoToDungeon(); }

// ---- Home from the first field ----

Task<> Guide::PlayStateHelper_TutorialFieldGuide() {
  const auto* wanted = Table_NpcQuest_QuestItem::GetItem(3060 /* what the alchemist asks for */);
  if (!wanted) co_return;
  co_await Until(
      [&] { return Inventory::Instance().GetItemCountInInventory(wanted->_item_id) >= wanted->_item_count; });
  co_await PlayStateHelper_GotoHome();
}

Task<> Guide::PlayStateHelper_GotoHome() {
  if (!IsInDungeon()) co_return;
  co_await engine::RealSeconds(1);
  const Ref<SceneObject> home = GetObjectInHud("Button Battle");
  _panel_hud->ShowHudMenuItem(MenuItem::BattleHome, true);
  for (; !_panel_mydungeonlist->IsShow() && IsSeen(home) && IsHudVisible(); co_await NextFrame())
    ShowFinger(kOnWay, home.get());
  HideFinger(kOnWay);
}

// ---- The mine ----

namespace {
struct MineInvitations {
  std::set<int32_t> heroes;
};
}  // namespace

// Invites for a while, once a launch: a finger that stayed would only cover the buttons.
Task<> Guide::MineDungeonGuide() {
  constexpr double kSecondsOfInvitation = 10;
  if (IsInDungeon()) co_return;
  if (engine().Get<MineInvitations>().heroes.insert(TheHero().id).second) {
    co_await Seconds(3);
    _routine_40001 = StartRoutine(PlayStateHelper_GotoDungeon(kMineId + 1));
    const double end = engine().clock.real_time + kSecondsOfInvitation;
    const auto is_over = [&] {
      return _routine_40001.Done() || (engine().clock.real_time > end && !_panel_mydungeonlist->IsRunning());
    };
    co_await Until(is_over);
    _routine_40001.Stop();
    HideFinger(kOnWay);
  }
  StartQuestGuides();
}

// ---- The day's rewards ----

// Each card comes once, and not on the heels of another: a reward that the server has refused is left to the quest log.
Task<> Guide::PlayStateHelper_TodayQuestChecker() {
  constexpr double kSecondsBetween = 60;
  while (TheHero().tutorial_complete) {
    co_await Seconds(1);
    const bool is_free = IsHudVisible() && !Screens().IsShowNpcMenu() && !IsRunningTo();  // a card would end the walk
    if (engine().clock.real_time < _next_card_at || !is_free) continue;
    const int32_t kind = TakeUnofferedDailyQuest(engine().Get<OfferedDailyQuests>().by_hero[TheHero().id]);
    if (kind == 0) {
      co_await Seconds(2);
      continue;
    }
    if (const auto& backup = TheHero().today_quest_backup)
      backup->quest[kind - 1] = TheHero().today_quest->quest[kind - 1];
    _next_card_at = engine().clock.real_time + kSecondsBetween;
    _panel_todayquestcomplete->Show();
    _panel_todayquestcomplete->ShowTodayQuestComplete(kind);
  }
}

// ---- The first book ----

// Has the player put the skill out of it on a button. Whoever has asked for the way of a quest is shown that instead.
Task<> Guide::PlayStateHelper_SkillInfo() {
  constexpr int32_t kQuestOfTheBook = 5003;
  const auto step = [] { return TheHero().GetTutorialStep(ETutorialMission::Skill); };
  if (!IsInVillage() || processGuide || !WasPaid(kQuestOfTheBook) || step() != 0) co_return;
  const Ref<UIPanel_Base> lesson = co_await Screens().GetPanel(EUIPanelType::Panel_Tutorial_Skill_1);
  const Lock shown([lesson](bool begins) {
    if (lesson) begins ? lesson->Show() : lesson->Hide();
  });
  co_await Until([&] { return step() == 1; });
}

// ---- What nothing starts at present ----

// Leads to the innkeeper by the short cuts of the HUD.
Task<> Guide::NavigationGuide() {
  const Ref<SceneObject> town = GetObjectInHud("Btn_Town"), host = GetObjectInHud("Town_Npc1");
  const auto point_at = [this](const Ref<SceneObject>& button) {
    IsHudVisible() ? ShowFinger(kOnYes, button.get()) : HideFinger(kOnYes);
  };
  if (!IsInVillage() || !host) co_return;
  for (; !IsSeen(host); co_await NextFrame()) point_at(town);
  for (; host->Parent()->Parent()->IsActive() || !IsHudVisible(); co_await NextFrame()) {
    point_at(host);
    if (IsUp(EUIPanelType::Panel_InnHost)) co_return HideFinger(kOnYes);
  }
  RestartHelperProcess(1);
}
