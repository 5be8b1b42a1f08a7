/*
 * Runs the map: it opens the list or lobby behind a tapped place, forwards the chosen stage to the
 * opener, and takes the hero to another village. Show wires the points to this panel and sets
 * their locks, then CoPrepare finishes what has to wait for other panels. The lists call back
 * through ForwardChoice, which reads _eventClickStage at the moment of the choice. Travel closes
 * the map first and then updates the hero's region, for the arena only after the server's answer.
 */
#include "ui/stages/map/UIPanel_MyDungeonList.h"

#include "core/GameOption.h"
#include "data/PlayedHero.h"
#include "data/lookups/Stages.h"
#include "engine/storage/Preferences.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/commands/rewards/EventCommands.h"
#include "game/party/NetPlayerClient.h"
#include "game/village/RegionManager.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/items/ItemScreens.h"
#include "ui/stages/UIPanel_AskEnterBossRush.h"
#include "ui/stages/lobby/Lobby.h"
#include "ui/stages/lobby/LobbyPages.h"
#include "ui/tutorial/Lesson.h"

REGISTER_COMPONENT(UIPanel_MyDungeonList);
OPERATIONS(UIPanel_MyDungeonList, OnClick_Close, ZoomIn, ZoomOut);

// The row is dereferenced untested, so the stage table must be loaded and hold this dungeon.
static const Table_Stage_Dungeon::Values& Parade() { return *Table_Stage_Dungeon::GetItem(kBossRushId); }

// The level that a whole place asks for; none where only its stages ask for something.
static const GlobalConstant* LevelFor(EDungeonType type) {
  switch (type) {
    case EDungeonType::Raid: return &Constants::RaidLevel;
    case EDungeonType::Mine: return &Constants::MineLevel;
    case EDungeonType::PVP: return &Constants::PvpLevel;
    default: return nullptr;
  }
}

static bool IsPlaceOpen(EDungeonType type) {
  // The parade depends on a level and on a beaten boss, both kept in its table row, so no single
  // level can stand for it.
  if (type == EDungeonType::BossRush) return IsOpenToEnter(TheHero(), Parade());
  const GlobalConstant* level = LevelFor(type);
  return !level || Lobby::HasLevel(*level);
}

void UIPanel_MyDungeonList::Show() {
  UIPanel_Base::Show();
  _gbjTutorialCursor->SetActive(false);
  _isShowTutorial = false;
  _stages_boss->object().SetActive(false);
  _stages_field->object().SetActive(false);
  _stages_mine->object().SetActive(false);
  // The dungeon list alone may stay open from the time before. Opening it again fills it afresh as
  // well, so its doors show the present state.
  if (_stages_dungeon->IsRunning()) Open(*_stages_dungeon);  // it may have another opener now
  for (const auto& entrance : _dungeon_enterance_points_stage) {
    entrance->eventClick = [this](auto& point) { OnClick_EnterancePoint_Stage(point); };
    entrance->Init();
    // This sets only the look of the lock, which stays as it is until the next Show. The tap
    // itself is tested again in OnClick_EnterancePoint_Stage.
    entrance->SetLock(IsPlaceOpen(entrance->pType()));
  }
  for (const auto& village : _villages)
    village->eventClick = [this](auto& point) { OnClick_EnterancePoint_Village(point); };
  UseMenuStep(true);
  StartRoutine(CoPrepare());
}

Task<> UIPanel_MyDungeonList::CoPrepare() {
  using enum EUIPanelType;
  UIManager& ui = *UIManager::Instance();
  if (ui.IsShowingPanel(Panel_PlayerProperty)) ui.HidePanel(Panel_PlayerProperty);
  // The result is not used; the wait has the question panel fetched before the mine may open.
  co_await ui.GetPanel(Panel_AskEnterStage);
  constexpr auto kNone = GameOption::EWorldMapItems::None;
  // The request is cleared as it is read, so the mine opens by itself only once for it.
  if (std::exchange(GameOption::Instance()._show_worldmap_item, kNone) != kNone) OpenMine();
}

void UIPanel_MyDungeonList::Hide() {
  UIPanel_Base::Hide();
  pTweenFade(true);
  UIManager& ui = *UIManager::Instance();
  if (UIPanel_Base* lobby = ui.GetShowingPanel(EUIPanelType::Panel_RaidLobby)) lobby->Hide();
  UseMenuStep(false);
  engine().Get<engine::Preferences>().Save();
}

Task<bool> UIPanel_MyDungeonList::HideByBackButton() {
  // One press closes one layer: first an open page of a lobby, then a list, then the mine, and the
  // map itself only when nothing lies over it. The order must stay from top to bottom.
  if (UILobbyPage::CloseOpenOne(object())) co_return true;
  const std::array<Ref<UIStageList>, 3> lists{_stages_boss, _stages_field, _stages_dungeon};
  if (const auto open = std::ranges::find_if(lists, [](const auto& list) { return list->IsRunning(); });
      open != lists.end())
    (*open)->OnBtnClose(false);
  else
    _stages_mine->IsRunning() ? _stages_mine->OnBtnClose(false) : Close();
  co_return true;
}

void UIPanel_MyDungeonList::OnClick_Close() {
  if (Lesson::IsLed()) return;
  PlayButtonSound();
  Close();
}

void UIPanel_MyDungeonList::Close() {
  // Calls a copy, so the callback may replace or clear eventClose while it runs.
  if (const auto closed = eventClose) closed();
  Hide();
}

void UIPanel_MyDungeonList::ZoomIn() {
  PlayButtonSound();
  _worldMap->ZoomTo(1);
}

void UIPanel_MyDungeonList::ZoomOut() {
  PlayButtonSound();
  _worldMap->ZoomTo(0.6f);
}

// ---- Stages ----

void UIPanel_MyDungeonList::OnClick_EnterancePoint_Stage(UIDungeonEnterancePoint_Stage& enterPoint) {
  PlayButtonSound();
  // A locked point still sends its taps, so the level is checked here before anything opens.
  // Places without a level of their own pass, and their stages set the conditions.
  if (const GlobalConstant* level = LevelFor(enterPoint.pType()); level && !Lobby::CheckLevel(*level)) return;
  switch (enterPoint.pType()) {
    case EDungeonType::Field: return Open(*_stages_field);
    case EDungeonType::Dungeon: _gbjTutorialCursor->SetActive(false); return Open(*_stages_dungeon);
    case EDungeonType::Boss:
      Open(*_stages_boss);
      // Has to follow Open, because filling the list switches its tutorial off.
      if (_isShowTutorial) _stages_boss->ShowTutorial();
      return;
    case EDungeonType::Mine: return OpenMine();
    case EDungeonType::BossRush: return AskToJoinParade();
    case EDungeonType::Raid: OpenPanel(EUIPanelType::Panel_RaidLobby); return;
    case EDungeonType::PVP: OpenPanel(EUIPanelType::Panel_PVPLobby); return;
    default: return;
  }
}

// The list asks for the callback when it needs it, so that the opener can take it away meanwhile.
StageChosen UIPanel_MyDungeonList::ForwardChoice() {
  return [this](int32_t dungeon_id, const StageRules::Stage& stage, WebClientController::Boosts boosts) {
    // The local copy keeps the function alive even if the call clears _eventClickStage.
    if (const StageChosen chosen = _eventClickStage) chosen(dungeon_id, stage, boosts);
  };
}

void UIPanel_MyDungeonList::Open(UIStageList& list) { list.Show({}, ForwardChoice()); }
void UIPanel_MyDungeonList::OpenMine() { _stages_mine->Show({}, ForwardChoice()); }

void UIPanel_MyDungeonList::AskToJoinParade() {
  if (!RequireLessons()) return;
  const auto& parade = Parade();
  if (!IsOpenToEnter(TheHero(), parade))
    return Tell(247068 /* From level {0} on, once you have beaten boss {1}-{2}. */, parade._open_condition_player_level,
                StageRules::Chapter(parade._open_condition_dungeon_id), parade._open_condition_stage_no / 4);
  const auto answered = [this](bool joins) {
    // The parade has no list, so a yes goes straight to its stage 1, by the same way as a choice
    // from a list.
    if (joins) ForwardChoice()(kBossRushId, *FindStage(kBossRushId, 1), {});
  };
  OpenPanel<UIPanel_AskEnterBossRush>(
      EUIPanelType::Panel_AskEnterBossRush,
      [answered = Bind(this, answered)](UIPanel_AskEnterBossRush& popup) { popup.Init(false, answered); });
}

// ---- Villages ----

void UIPanel_MyDungeonList::OnClick_EnterancePoint_Village(UIDungeonEnterancePoint_Village& enterPoint) {
  PlayButtonSound();
  // The region is copied into the callback, so the journey does not depend on the point that was
  // tapped.
  engine().scheduler.CallLater(
      &object(), 1, [this, region = enterPoint._region_id] { TravelTo(region); }, 0, true);
}

void UIPanel_MyDungeonList::TravelTo(int32_t region) {
  constexpr int32_t kArena = 4;
  // Comes before the tests, so a refused journey closes the map too, unless a lesson is being led.
  OnClick_Close();
  if (region == kArena && NetPlayerClient::Instance().IsPartyMember()) return Tell(837 /* Leave your party */);
  // Region 0 leads nowhere, and the village where the hero already is needs no journey.
  if (region == 0 || region == TheHero().region) return;
  if (region != kArena) return ChangeVillage(region);
  // The answer comes later, when this panel may be gone, so the callback captures nothing of it.
  WebClientController::ArenaNvsNCanJoin([](bool may_join) {
    if (may_join) return ChangeVillage(kArena);
    TellInBox(256005 /* A free-for-all is being fought there */);
  });
}

void UIPanel_MyDungeonList::ChangeVillage(int32_t region) {
  // The new region is sent and then taken over without waiting for a reply. It is stored before
  // ChangeRegion, which gets no region passed to it. Where no village is present, only the record
  // changes.
  WebClientController::Player_UpdateRegion(region);
  TheHero().region = region;
  if (RegionManager* village = RegionManager::Instance()) village->ChangeRegion();
}
