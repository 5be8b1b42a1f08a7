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
#include "ui/framework/UIManager.h"

using namespace engine;
using namespace ObserverSystem;

namespace {

// Tells everybody, in this game and in the others, and shows that room.
void MoveHeroInto(int32_t room) {
  Player& me = *Player::Instance();
  Handler::Broadcast(Msg::OnChangeEndedPlayerMapRoom(me.pRoomID(), room));
  me.SetMapRoom(room);
  VillagePlace::Save(room, me.GetPosV2().x);
  Map::Instance()->Show(room, 2);
  Map::Instance()->RefreshMapRect();
  if (QvClient* client = QvClient::Instance()) client->PlayerEvent_ChangeRoom();
}

void WakeInEldersHouse() {
  constexpr int32_t kRoom = 1, kCell = 7;
  Player::Instance()->SetPos(Map::Instance()->GetPos(kRoom, kCell));
  MoveHeroInto(kRoom);
  CameraManager::Instance()->FollowPlayer();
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

// A refusal has been explained by the command.
Task<> RegionState_Sleep::CoSleep(Bed bed) {
  constexpr double kLongestWait = 30;
  Job<int32_t> buff_name;
  const auto on_reply = [buff_name](bool slept, int32_t name) mutable {
    slept ? buff_name.Finish(name) : buff_name.Close();
  };
  bed == Bed::House ? WebClientController::House_Sleep(on_reply) : WebClientController::Inn_Sleep(on_reply);

  // Also after a refusal on the spot: back in Play within this frame, the village would hear the same press again.
  co_await NextFrame();
  const double deadline = engine().clock.real_time + kLongestWait;
  while (!buff_name.Done() && engine().clock.real_time < deadline) co_await NextFrame();
  if (buff_name.Result()) co_await CoPassNight(bed, *buff_name.Result());
  pFsm().ChangeState(ERegionState::Play, true);
}

Task<> RegionState_Sleep::CoPassNight(Bed bed, int32_t buff_name) {
  UIManager::Instance()->FadeOut(1);
  co_await RealSeconds(1);
  if (bed == Bed::GreenmantleInn) WakeInEldersHouse();
  co_await RealSeconds(2);
  UIManager::Instance()->FadeIn(2);
  co_await RealSeconds(1);

  Handler::Broadcast(Msg::OnReceivedBuffs());
  WebClientController::Notice(TableManager::GetString(329 /* You dreamt of {0} */, TableManager::GetString(buff_name)));
  GameSoundManager::Instance().PlaySFXWithTableNoTask(sound::Quest_Reward);
  co_await RealSeconds(1);
}
