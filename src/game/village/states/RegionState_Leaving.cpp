// The two ways out of a village: to another one, and to a stage.
#include "app/scenes/SceneController.h"
#include "app/sound/GameSoundManager.h"
#include "core/EditorDebug.h"
#include "data/PlayedHero.h"
#include "engine/core/Finisher.h"
#include "game/commands/Command.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/map/Map.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/party/NetPlayerClient.h"
#include "game/realtime/QvClient.h"
#include "game/village/states/RegionStates.h"
#include "net/http/WebClient.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/stages/entry/StageEntry.h"

using namespace engine;

// Turns the web client's callback into a job, so that a coroutine can await it.
static Job<> AllRequestsSent() {
  Job<> sent;
  WebClient::Instance().WaitForTaskAllDone(Finisher(sent));
  return sent;
}

Task<> RegionState_ChangeVillage::CoInit() {
  // Leaving Play has dropped the action button only. This takes away its directions, skills and
  // items as well, before the hero they act on is despawned.
  ObserverSystem::Handler::RemoveListner(pFsm().GetState(ERegionState::Play));  // there is no hero to steer any more
  if (Player* me = Player::Instance()) me->Despawn();
  UIManager::Instance()->FadeOut(0.5f);
  MapObjectManager::Instance()->DespawnAll();
  Map::Instance()->HideAll();
  // The scene is replaced only after the web client has reported its requests done, so none is cut
  // off halfway by the load.
  co_await AllRequestsSent();

  Manager().ClearVillagePlayers();
  if (QvClient* client = QvClient::Instance()) client->PlayerEvent_LeaveVillage();
  SceneController::LoadScene("WorldRegion");
}

void RegionState_GoToDungeon::Enter(const StateParameters& parameters) {
  const auto& stage = TheHero().current_stage;
  // The null test comes first because the stage is dereferenced for `Init`. Without a stage, or if
  // `Init` refuses, the hero goes back to Play with nothing hidden yet.
  if (!stage || !DungeonInfo::Instance().Init(*stage, parameters.Get<bool>(0), parameters.Get<bool>(1))) {
    TellInBox(318 /* You can't go in there right now */);
    return pFsm().ChangeState(ERegionState::Play, true);
  }
  UIManager& ui = *UIManager::Instance();
  ui.HidePanel(EUIPanelType::Panel_SmartTutorial);
  ui.HideAllPanel(false, false);
  // Shown after `HideAllPanel`, which would otherwise be free to take it down again.
  ui.ShowPanel(EUIPanelType::Panel_Loading);
  if (engine().clock.time_scale <= 0) {
    EditorDebug::LogError("Timescale is zero.");
    engine().clock.time_scale = 1;
  }
  StartRoutine(GoToDungeon());
}

Task<> RegionState_GoToDungeon::GoToDungeon() {
  constexpr double kLongestWaitForMusic = 3;
  // Counted in real time and from before the bags are packed: if packing takes 2 seconds, the
  // music has 1 left to fade; if it takes 4, there is no wait at all.
  const double deadline = engine().clock.real_time + kLongestWaitForMusic;
  GameSoundManager::Instance().StopAllMusic();
  co_await StageEntry::CoPackBags({});
  while (GameSoundManager::Instance().IsPlayingMusic() && engine().clock.real_time < deadline) co_await NextFrame();

  NetPlayerClient& rooms = NetPlayerClient::Instance();
  // Only a room of the one-against-one arena is left here. Any other joined room is kept for the
  // run.
  if (rooms.pJoinedRoom() && rooms.pChannelType() == EChannelType::Arena_1vs1) rooms.PlayerEvent_Leave();
  MapObjectManager::Instance()->DespawnAll();
  SceneController::LoadScene("Dungeon");
}
