// Doors and beds.
#include "app/camera/CameraManager.h"
#include "app/sound/GameSoundManager.h"
#include "core/Messages.h"
#include "core/time/TimeScaler.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/items/HouseCommands.h"
#include "game/hero/Player.h"
#include "game/map/Map.h"
#include "game/realtime/QvClient.h"
#include "game/village/VillagePlace.h"
#include "game/village/states/RegionStates.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"

using namespace engine;
using namespace ObserverSystem;

namespace {

// Puts the hero into a room, shows it, and tells this game and the other players.
void MoveHeroInto(int32_t room) {
  Player& me = *Player::Instance();
  Handler::Broadcast(Msg::OnChangeEndedPlayerMapRoom(me.pRoomID(), room));
  me.SetMapRoom(room);
  VillagePlace::Save(room, me.GetPosV2().x);
  Map::Instance()->Show(room, 2);
  Map::Instance()->RefreshMapRect();
  if (QvClient* client = QvClient::Instance()) client->PlayerEvent_ChangeRoom();
}

Job<int32_t> AskToSleep(auto command) {
  Job<int32_t> buff_name;
  command([buff_name](bool slept, int32_t name) mutable { slept ? buff_name.Finish(name) : buff_name.Close(); });
  return buff_name;
}

constexpr int32_t kInnRoom = 1;

void WakeInInn(int32_t cell) {
  Player::Instance()->SetPos(Map::Instance()->GetPos(kInnRoom, cell));
  MoveHeroInto(kInnRoom);
  CameraManager::Instance()->FollowPlayer();
  RegionManager::Instance()->UpdateRegonBGM();
  RegionManager::Instance()->PlayRegionMusic();
}

}  // namespace

// ---- Doors ----

void RegionState_Room::Enter(const StateParameters& parameters) {
  const int32_t from = Player::Instance()->pRoomID(), to = parameters.Get<int32_t>(0);
  TimeScaler::Instance()->Pause(TimeScaler::EPauseOwnerType::Door);
  Handler::Broadcast(Msg::OnChangeStartedPlayerMapRoom(from, to));
  UIManager::Instance()->HideAllMonolog();
  Map::Instance()->DepthAnimation(from, to, WhileCurrent([this, to] { Arrive(to); }));
}

void RegionState_Room::Arrive(int32_t room) {
  TimeScaler::Instance()->Resume(TimeScaler::EPauseOwnerType::Door);
  MoveHeroInto(room);
  Manager().UpdateRegonBGM();
  Manager().PlayRegionMusic();
  pFsm().ChangeState(ERegionState::Play, true);
}

// ---- Beds ----

void RegionState_Sleep::Enter(const StateParameters& parameters) {
  const auto bed = parameters.Get<Bed>(0);
  StartRoutine(bed == Bed::House ? CoHouseSleep() : CoInnSleep(bed));
}

Task<> RegionState_Sleep::CoInnSleep(Bed bed) { return CoSleep(bed, AskToSleep(WebClientController::Inn_Sleep)); }

Task<> RegionState_Sleep::CoHouseSleep() { return CoSleep(Bed::House, AskToSleep(WebClientController::House_Sleep)); }

// A refusal has been explained by the command.
Task<> RegionState_Sleep::CoSleep(Bed bed, Job<int32_t> buff_name) {
  constexpr double kLongestWait = 30;
  // Even a refusal on the spot waits a frame. Back in Play at once, the village would hear the same press again.
  co_await NextFrame();
  const double deadline = engine().clock.real_time + kLongestWait;
  while (!buff_name.Done() && engine().clock.real_time < deadline) co_await NextFrame();
  if (buff_name.Result()) co_await CoPassNight(bed, *buff_name.Result());
  pFsm().ChangeState(ERegionState::Play, true);
}

Task<> RegionState_Sleep::CoPassNight(Bed bed, int32_t buff_name) {
  UIManager::Instance()->FadeOut(1);
  co_await RealSeconds(1);
  // Who has asked for a bed from the street, by the short cuts of the HUD, wakes in the inn.
  if (bed == Bed::GreenmantleInn) WakeInInn(7);
  if (bed == Bed::Inn && Player::Instance()->pRoomID() != kInnRoom) WakeInInn(4);
  co_await RealSeconds(2);
  UIManager::Instance()->FadeIn(2);
  co_await RealSeconds(1);

  Handler::Broadcast(Msg::OnReceivedBuffs());
  Tell(TableManager::GetString(329 /* You dreamt of {0} */, TableManager::GetString(buff_name)));
  GameSoundManager::Instance().PlaySFXWithTableNoTask(sound::Quest_Reward);
  co_await RealSeconds(1);
}
