/*
 * Decides what follows the hero's fall and, on a retry, puts him back into play. Enter picks one
 * of three coroutines by the kind of run; after a short wait each may ask the player something,
 * and the outcome leads to the Game, Result or Retry state. Answers from the panels come back
 * through a Job on which the coroutine waits. The retry state does all its work in Enter and
 * passes straight on to Game.
 */
#include "game/dungeon/states/DungeonState_PlayerDead.h"

#include "app/camera/CameraManager.h"
#include "app/sound/GameSoundManager.h"
#include "engine/window/Input.h"
#include "game/combat/HeroStatus.h"
#include "game/dungeon/DungeonClearManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/dungeon/states/DungeonState_Result.h"
#include "game/hero/Player.h"
#include "game/hero/Revival.h"
#include "game/hero/pets/Pet.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Door.h"
#include "game/modes/Modes.h"
#include "ui/framework/UIManager.h"
#include "ui/hero/prompts/RevivePrompts.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/stages/results/UIPanel_StageFailed.h"

using namespace engine;
using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

void DungeonState_PlayerDead::Enter(const StateParameters&) {
  Modes::ListenToSteering(this);
  StopMusic();
  GameSoundManager::Instance().PlaySFXWithTableNoTask(sound::InGame_Failed);
  if (Run().IsTower())
    StartRoutine(CoInfiniteDungeonProcess());
  else if (Run()._dungeonEndType == EDungeonEndType::Endress)
    StartRoutine(CoFieldProcess());
  else
    StartRoutine(CoPlayerDeadProcess());
}

// Who lets go of a direction now does not run on once he gets up.
void DungeonState_PlayerDead::OnEvent(const Msg::Base& msg) { Modes::Steer(Me(), msg); }

Task<> DungeonState_PlayerDead::CoInfiniteDungeonProcess() {
  co_await Seconds(1.5f);
  // The co_await binds tighter than the question mark, so the offer is answered first and its bool
  // picks the way on.
  co_await CoOfferFeather() ? GoOn() : EndRun();
}

// A field may have been left to play by itself: the news stays until somebody has seen it.
Task<> DungeonState_PlayerDead::CoFieldProcess() {
  co_await Seconds(1);
  if (UIPanel_HUD* hud = UIPanel_HUD::_Instance()) hud->ShowImgStageFailed();
  while (UI().IsShowingPanel(EUIPanelType::Panel_AntiBurnInMode)) co_await NextFrame();  // those taps only light it up
  co_await Seconds(1);
  const Input& input = engine().Get<Input>();
  while (input.TouchCount() == 0 && !input.AnyKeyPressed()) co_await NextFrame();
  EndRun();
}

// Who falls as the last monster does, or in the door of the last room, has won.
Task<> DungeonState_PlayerDead::CoPlayerDeadProcess() {
  co_await Seconds(1);
  // Asked only after the wait, so a clear that is registered within that second still counts as a
  // win.
  if (DungeonClearManager::Instance()->GetIsSuccess())
    co_return pFsm().ChangeState(EDungeonState::Result, false, DungeonState_Result::EType::Clear);
  if (co_await CoOfferFeatherOrFilm()) co_return GoOn();
  const auto panel = co_await UI().GetPanel<UIPanel_StageFailed>(EUIPanelType::Panel_StageFailed);
  if (!panel) co_return EndRun();
  panel->eventHide_giveup = Bind(this, &DungeonState_PlayerDead::EndRun);
  panel->eventHide_retry = Bind(this, &DungeonState_PlayerDead::TryAgain);
  panel->Show();
}

Task<bool> DungeonState_PlayerDead::CoOfferFeatherOrFilm() {
  using Answer = UIPanel_PlayerRevive::ReviveType;
  // The panel is worth showing only if at least one of the two ways is open: a feather in the bags
  // or a film that is ready.
  if (!Revival::IsAllowedHere() || !(Revival::FeatherInBags() || Revival::IsFilmReady())) co_return false;
  const auto panel = co_await UI().GetPanel<UIPanel_PlayerRevive>(EUIPanelType::Panel_PlayerRevive);
  if (!panel) co_return false;
  Job<Answer> answer;
  panel->pOnResult(Into(answer));
  // Closing the panel without a choice must answer too, or the coroutine would wait on the Job for
  // good.
  panel->eventHide_End = [answer]() mutable { answer.Finish(Answer::NO); };  // unless the player has answered
  panel->Show();
  const Answer how = co_await answer;
  // A feather counts only if spending it succeeds, while a film is added to the hero's count and
  // always lets him get up.
  if (how == Answer::USE_ITEM) co_return co_await Revival::CoSpendFeather();
  if (how == Answer::REWARDAD) ++Me()._reviveCountByADs;
  co_return how == Answer::REWARDAD;
}

Task<bool> DungeonState_PlayerDead::CoOfferFeather() {
  if (!Revival::IsAllowedHere() || !Revival::FeatherInBags()) co_return false;
  const auto panel = co_await UI().GetPanel<UIPanel_PlayerReviveWithReward>(EUIPanelType::Panel_PlayerReviveWithReward);
  if (!panel) co_return false;
  Job<bool> answer;
  panel->pOnResult(Into(answer));
  panel->eventHide_End = [answer]() mutable { answer.Finish(false); };
  panel->Show();
  if (!co_await answer) co_return false;
  // The panel stays open while the feather is being spent and is hidden whether or not that
  // succeeds.
  const bool may_get_up = co_await Revival::CoSpendFeather();
  panel->Hide();
  co_return may_get_up;
}

void DungeonState_PlayerDead::GoOn() {
  // A panel or a coroutine may call this after the state has been left; the check keeps it from
  // changing the state a second time. EndRun and TryAgain do the same.
  if (!IsEnabled()) return;
  Revival::GetUp();
  pFsm().ChangeState(EDungeonState::Game);
}

void DungeonState_PlayerDead::EndRun() {
  if (IsEnabled()) pFsm().ChangeState(EDungeonState::Result, false, DungeonState_Result::EType::Dead);
}

void DungeonState_PlayerDead::TryAgain() {
  if (IsEnabled()) pFsm().ChangeState(EDungeonState::Retry);
}

// ---- Retry ----

// A side room's id says nothing of where it lies; its first door does.
static int32_t RoomBefore(const MapRoom& room) {
  // A side room without doors falls through to the rule by number below.
  if (room.pIsExtra() && !room.pDoors().empty()) return room.pDoors().front()->pLinkedRoomID();
  // Room 5 gives 4, and room 0 stays 0 instead of becoming -1.
  return std::max(room.pID() - 1, 0);
}

void DungeonState_Retry::Enter(const StateParameters&) {
  Player& hero = Me();
  Map& map = *Map::Instance();
  hero.ChangeStateIdle(true);
  hero.pStatus().MaxHp();
  hero.pHeroStatus()->MaxMp();

  // Looked up before the hero is moved, since his room id changes below and the broadcasts still
  // need the room he fell in.
  const MapRoom& fell_in = *Ref(map.GetRoom(hero.pRoomID()));
  const MapRoom& room = *Ref(map.GetRoom(RoomBefore(fell_in)));
  // The hero may have no pet, so the second entry can be null and is skipped.
  for (Entity* who : std::initializer_list<Entity*>{&hero, hero.pPet()}) {
    if (!who) continue;
    who->SetMapRoom(room.pID());
    // Half the cell count serves as the middle: with 81 cells both stand on cell 40.
    who->SetPos(room.GetCellPos(room.pCellCount() / 2));
  }
  map.Show(room.pID(), 2);
  CameraManager::Instance()->FollowPlayer();
  // Sent only when the retry really leads out of a boss room; between two boss rooms, or when the
  // room stays the same, nothing has been left.
  if (fell_in.pIsBoss() && !room.pIsBoss()) Handler::Broadcast(Msg::OnBossRoomExit());
  Handler::Broadcast(Msg::OnChangeEndedPlayerMapRoom(fell_in.pID(), room.pID()));
  pFsm().ChangeState(EDungeonState::Game);
}
