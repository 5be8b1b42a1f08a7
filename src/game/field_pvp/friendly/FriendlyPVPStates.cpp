/*
 * Takes a friendly match from the choice of a character to the way home. The Enter state does its
 * work in one coroutine, CoCreateObjects: pick, build, report, wait for the opponent. A step that
 * fails puts up its message through CallOff and answers false, and the coroutine then simply ends
 * without changing state. The connection and game state of the room, read through ArenaRoom,
 * decide whether to go on. In the fight, Game sorts out its own messages before the shared Playing
 * code turns the rest into steering and skills.
 */
#include "game/field_pvp/friendly/FriendlyPVPStates.h"

#include "app/camera/CameraManager.h"
#include "core/UtilsScene.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/combat/hits/HitManager.h"
#include "game/combat/skills/SkillManager.h"
#include "game/dungeon/EffectPreloader.h"
#include "game/field_pvp/friendly/FriendlyPVPInfo.h"
#include "game/field_pvp/friendly/Player_FriendlyPVP.h"
#include "game/modes/Modes.h"
#include "game/party/NetPlayerClient.h"
#include "game/party/avatars/NetPlayerManager.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/panels/UIPanel_Loading.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/stages/pvp/UIPanel_PVPCharacterSelect.h"

using namespace engine;
using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

static NetPlayerClient& ArenaRoom() { return NetPlayerClient::Instance(); }

// The connection can still stand when the room has closed, so both are asked.
static bool IsRoomOpen() {
  return ArenaRoom().pConnected() && ArenaRoom().pGameState() != ENetGameState::NETGAMESTATE_CLOSED;
}

// ---- Enter ----

Task<> FriendlyPVPState_Enter::CoCreateObjects() {
  MakeManagers();
  Utils::CreateGameObjWithComponent<NetPlayerManager>("NetPlayers", _poolTrans.get());
  const bool has_character = co_await PickCharacter();
  if (!has_character) co_return;

  co_await ShowLoading();
  _loadingPanel->ShowPvpInfo(true);
  co_await BuildMap(kArena);
  co_await MakePlayer();
  co_await Advance(171 /* Calling your opponent... */);
  EffectPreloader effects(*_poolTrans, EffectPreloader::kFriendlyPvp);
  co_await effects.PreloadEffects();
  co_await Advance(172 /* Sharpening both blades... */);

  const bool is_ready = co_await ReportReady();
  if (!is_ready) co_return;
  const bool has_opponent = co_await WaitForOpponent();
  if (!has_opponent) co_return;
  // The opponent's skills can be read only after the wait has brought one in, so they are loaded
  // apart from the effects above. An empty entry is skipped.
  for (const Ref<NetPlayer>& opponent : NetPlayerManager::All())
    if (opponent) co_await effects.PreloadSkills(opponent->pSkills());
  co_await SayReady(2);
  effects.GiveBack();

  // Tells the room where MakePlayer has put the hero, before the arena is shown.
  ArenaRoom().AddPacket_Player_SetPositionX(Me().pClientID(), Me().GetPosV2().x);
  co_await ShowArena();
  UIPanel_HUD::_Instance()->ShowFriendlyPVPInfo();
  co_await NextFrame();
  ZoomOutFromHero();
  pFsm().ChangeState(EPVPState::Game);
}

Task<bool> FriendlyPVPState_Enter::PickCharacter() {
  const auto panel = co_await UI().GetPanel<UIPanel_PVPCharacterSelect>(EUIPanelType::Panel_PVPCharacterSelect);
  _is_picked = false;
  panel->_eventSelectPVPCharacter = Bind(this, [this, panel](const Table_FriendlyPVP_Character::Values& row) {
    // The choice is stored before the flag is raised, because the fighter built after the loop
    // reads its character from FriendlyPVPInfo.
    FriendlyPVPInfo::Instance().Init(kArena, row._key);
    _is_picked = true;
    panel->Hide();
  });
  panel->Show();
  while (!_is_picked && IsRoomOpen()) co_await NextFrame();
  // A pick made in the same frame in which the room closes still counts; the later steps look at
  // the room again.
  if (_is_picked) co_return true;
  panel->StopTimer();
  co_return CallOff(169 /* The match was called off. */);
}

Task<> FriendlyPVPState_Enter::MakePlayer() {
  auto& hero = Utils::CreateGameObjWithComponent<Player_FriendlyPVP>("Player", _poolTrans.get());
  hero.Init(TheHero().id, EEntityType::Player);
  PlaceInArena(hero, -1);
  SkillManager& skills = *hero._skillmanager;
  skills.pIsPVPMode(true);
  // The selected hero's slots are backed up before the match's skills replace them; the other way
  // round, the backup would hold the match's skills.
  skills.BackupSlots();
  // PlayerState_FriendlyPVP_Enter::Prepare fills in `_friendPVPInfo`, ahead of its first co_await.
  skills.Init_WithFriendPVPSkills(hero._friendPVPInfo);
  hero.pUIHelper();
  co_await hero.Entered();
}

Task<bool> FriendlyPVPState_Enter::ReportReady() {
  if (!ArenaRoom().pConnected()) co_return CallOff(173 /* The connection to the arena was lost. */);
  // The cast drops what Register returns, so that both branches are void. A room that is not valid
  // is only logged, and the loop below still tries to report.
  ArenaRoom().IsValid() ? void(ArenaRoom().PlayerEvent_Register())
                        : LogError("pvp", "뭔가 에러다");  // something is wrong
  // Tried again each frame until the room accepts it; only a closed or lost room ends the
  // attempts.
  while (!ArenaRoom().PlayerEvent_SetReady(true)) {
    if (!IsRoomOpen()) co_return CallOff(174 /* The arena didn't let you in. */);
    co_await NextFrame();
  }
  co_return true;
}

// A friend is waited for twenty seconds, a stranger for as long as the player likes.
Task<bool> FriendlyPVPState_Enter::WaitForOpponent() {
  constexpr float kPatience = 20, kProgressSoFar = 0.9f;
  const bool is_friend = !ArenaRoom()._custom_room_id.empty();
  const int32_t text = is_friend ? 176 /* Waiting for your friend... */ : 175 /* Waiting for an opponent... */;
  const auto show = [&](float seconds) {
    _loadingPanel->UpdateProgress(kProgressSoFar + seconds / kPatience, TableManager::GetString(text), false);
  };
  show(0);
  // Leans on the order of the enumerators: every state up to READY_WAIT keeps the loop going, so
  // CLOSED must be a larger one for the check after the loop to meet it.
  for (float waited = 0; ArenaRoom().pGameState() <= ENetGameState::NETGAMESTATE_READY_WAIT;) {
    co_await NextFrame();
    const float before = std::exchange(waited, waited + engine().clock.frame_time);
    // True once for each whole second. From 0.99 to 1.01 the floor is 1, which is above 0.99, so
    // the bar moves; from 1.01 to 1.03 the floor is still 1, which is not.
    if (std::floor(waited) > before) show(waited);  // the bar takes a second for each move
    if (!is_friend || waited <= kPatience) continue;
    // The room is left at once, since GoToVillage waits until the player has answered the message.
    ArenaRoom().PlayerEvent_Leave();
    co_return CallOff(177 /* Your friend didn't come. */);
  }
  _loadingPanel->ShowPvpInfo(false);
  // The loop also ends when the room closes, so leaving it does not yet mean that an opponent has
  // come.
  if (ArenaRoom().pGameState() != ENetGameState::NETGAMESTATE_CLOSED) co_return true;
  co_return CallOff(178 /* The room has already closed. */);
}

bool FriendlyPVPState_Enter::CallOff(int32_t text_key) {
  // The answer captures nothing, so it does not depend on this state still being there.
  UI().ShowMessageBox(TableManager::GetString(text_key), EMessageBoxType::OK, [](bool) { GoToVillage(); });
  return false;
}

// ---- Playing ----

void FriendlyPVPState_Playing::Enter(const StateParameters&) {
  Modes::ListenToSteering(this);
  Handler::RegListner(this, EType::OnUseSkill);
}

void FriendlyPVPState_Playing::OnEvent(const Msg::Base& msg) {
  // Whatever Steer does not take is read as OnUseSkill. A derived state that listens to further
  // messages must therefore deal with them before it calls this, as Game does.
  if (!Modes::Steer(Me(), msg)) Me().DoSkill(msg.As<Msg::OnUseSkill>()._quick);
}

void FriendlyPVPState_Playing::Tick() {
  Me().Tick();
  Me().Tick_Slow();
  Me().Tick_VerySlow();
}

// ---- Game ----

void FriendlyPVPState_Game::Enter(const StateParameters& parameters) {
  FriendlyPVPState_Playing::Enter(parameters);
  UI().HidePanel(EUIPanelType::Panel_Loading);
  for (const EType type : {EType::OnUseItem, EType::OnNetClientFinish}) Handler::RegListner(this, type);
  PlayDungeonBGM(1);
}

void FriendlyPVPState_Game::OnEvent(const Msg::Base& msg) {
  if (msg._type == EType::OnNetClientFinish) return Finish();
  if (msg._type == EType::OnUseItem) return Tell(180 /* You can't use items in this match. */);
  // Steering passes in any state of the room, so the hero can walk before the signal; a skill
  // passes only during PLAYING.
  if (msg._type != EType::OnUseSkill || ArenaRoom().pGameState() == ENetGameState::NETGAMESTATE_PLAYING)
    FriendlyPVPState_Playing::OnEvent(msg);
}

void FriendlyPVPState_Game::Finish() {
  pFsm().ChangeState(EPVPState::Result);
  // The Result state goes on ticking the opponents, so the last direction received would otherwise
  // stay in their synchronized info.
  for (const Ref<NetPlayer>& opponent : NetPlayerManager::All()) opponent->_synchronizeInfo._direction = 0;
}

// The hero's skills are ticked here a second time: they cool down twice as fast.
void FriendlyPVPState_Game::LateTick() {
  Me()._skillmanager->Tick();
  HitManager::Instance()->LateTick();
  NetPlayerManager::Instance()->Tick();
}

// ---- Result ----

void FriendlyPVPState_Result::Enter(const StateParameters& parameters) {
  // The room is left on entry, so the seconds that follow are played without it.
  ArenaRoom().PlayerEvent_Leave();
  StopMusic();
  FriendlyPVPState_Playing::Enter(parameters);
  StartRoutine(CoUpdate());
}

void FriendlyPVPState_Result::Tick() {
  FriendlyPVPState_Playing::Tick();
  // Game ticks the opponents in LateTick, which this state does not override.
  NetPlayerManager::Instance()->Tick();
}

Task<> FriendlyPVPState_Result::CoUpdate() {
  co_await Seconds(6);
  CameraManager::Instance()->ZoomIn(1, 0.5f);
  UI().FadeOut(1);
  // Outlasts the 1 given to FadeOut, so the scene is left after the screen has gone dark, 7.3
  // seconds after entry.
  co_await Seconds(1.3f);
  GoToVillage();
}
