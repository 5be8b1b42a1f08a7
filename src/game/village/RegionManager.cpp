/*
 * Sets up the states of the village scene and carries out the ways out of it: to another region,
 * into a stage or back to the title. Most of the work of a state lies in its own class; the
 * methods here switch states or load a scene. A trip to another region is written into the hero's
 * record and the stored place, and the reloaded scene starts from there. A stage chosen on the map
 * comes back through a callback and is passed on as a request to the server. The music is kept in
 * one field that is first worked out and then played, so a change of room or region needs both
 * steps in that order.
 */
#include "game/village/RegionManager.h"

#include "app/AppInitializer.h"
#include "app/scenes/SceneController.h"
#include "app/sound/GameSoundManager.h"
#include "core/GameOption.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/lookups/MapObjects.h"
#include "game/commands/Command.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/hero/Player.h"
#include "game/realtime/QvClient.h"
#include "game/village/RegionQuest.h"
#include "game/village/VillagePlace.h"
#include "game/village/states/RegionStates.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "records/Player.h"
#include "tables/Stage.h"
#include "ui/framework/UIManager.h"
#include "ui/stages/entry/StageEntry.h"
#include "ui/stages/map/UIPanel_MyDungeonList.h"

using namespace engine;
using namespace ObserverSystem;
using WebClientController::Boosts;

REGISTER_COMPONENT(RegionManager);

namespace {

// A house whose row names the first of these plays the second.
constexpr sound BGM_Town{217}, BGM_Town1{218};

}  // namespace

// ---- Life ----

void RegionManager::OnCreated() {
  SharedPlaceManager::OnCreated();
  // Stands in until UpdateRegonBGM has worked out the music from the hero's region and room.
  _bgm_region = BGM_Town1;
  _region_quest = &object().AddComponent<RegionQuest>();
}

void RegionManager::OnStarted() {
  SharedPlaceManager::OnStarted();
  Handler::RegListner(this, EType::OnChangeRegion);
  // The states must be added before the first change, which looks for Loading among them.
  InitStates();
  _fsm.ChangeState(ERegionState::Loading, true);
  StartSlowTicks();
}

void RegionManager::InitStates() {
  _fsm.AddState<RegionState_Loading>(&object(), ERegionState::Loading);
  _fsm.AddState<RegionState_BuildPlayer>(&object(), ERegionState::BuildPlayer);
  _fsm.AddState<RegionState_SelectPlayer>(&object(), ERegionState::SelectPlayer);
  _fsm.AddState<RegionState_ChangeVillage>(&object(), ERegionState::ChangeRegion);
  _fsm.AddState<RegionState_Enter>(&object(), ERegionState::Enter);
  _fsm.AddState<RegionState_Play>(&object(), ERegionState::Play);
  _fsm.AddState<RegionState_GoToDungeon>(&object(), ERegionState::GoToDungeon);
  _fsm.AddState<RegionState_Room_In>(&object(), ERegionState::RoomIn);
  _fsm.AddState<RegionState_Room_Out>(&object(), ERegionState::RoomOut);
  _fsm.AddState<RegionState_ChangeDeco>(&object(), ERegionState::ChangeDeco);
  _fsm.AddState<RegionState_Sleep>(&object(), ERegionState::Sleep);
}

ERegionState RegionManager::GetState() const {
  // Before the first change there is no current state to ask for its id, so callers are told
  // Loading.
  return _fsm.GetCurrentState() ? _fsm.GetCurrentStateID() : ERegionState::Loading;
}

// ---- Events ----

void RegionManager::OnEvent(const Msg::Base& msg) {
  // Only the change of region is dealt with here; other events go on to the base class.
  if (msg._type != EType::OnChangeRegion) return SharedPlaceManager::OnEvent(msg);
  TravelTo(msg.As<Msg::OnChangeRegion>()._new_region_id, msg.As<Msg::OnChangeRegion>()._new_room_Id);
}

void RegionManager::SetChatMessage(const PlayerEvent::Chat& chat, bool isOldChat) {
  using ChatMessage = Msg::OnNetwork_ChatMessage;
  std::string line = ChatLine("{3} [Lv.{0}] {1} : {2}", chat);
  // The colour goes around the finished line, so name and level are green as well. Old lines are
  // coloured too, though they are not announced again below.
  if (chat.gm() == 1) line = "<color=#00FF00>" + line + "</color>";
  Handler::Broadcast(ChatMessage(std::move(line), static_cast<ChatMessage::ChatMessageGroup>(chat.group())));

  // Anybody can call his line a game master's: only one's own becomes a notice to the world.
  auto* hero = HeroOrNull();
  if (chat.gm() == 1 && !isOldChat && hero && hero->id == chat.player_id() && QvClient::Instance())
    QvClient::Instance()->GMNotice(chat.message());
}

// ---- Leaving ----

void RegionManager::TravelTo(int32_t region, int32_t room) {
  // The place being left is stored first, while the player still stands in it. SaveRoom follows,
  // so that the room of arrival is the last one stored.
  if (Player* me = Player::Instance()) VillagePlace::Save(me->pRoomID(), me->GetPosV2().x);
  WebClientController::Player_UpdateRegion(region);
  // The local record is changed at once, without waiting here for an answer, so that the scene
  // loaded below finds the new region in it.
  TheHero().region = region;
  VillagePlace::SaveRoom(room);
  SceneController::LoadScene("WorldRegion");
}

void RegionManager::ChangeRegion() {
  // Worked out before the change of state, so the new state finds the right music in
  // `_bgm_region`. This counts on the hero's record naming the new region already.
  UpdateRegonBGM();
  _fsm.ChangeState(ERegionState::ChangeRegion, true);
}

void RegionManager::GoToDungeon(bool isParty, bool useInstantPet) {
  _fsm.ChangeState(ERegionState::GoToDungeon, false, isParty, useInstantPet);
}

void RegionManager::LogOut() {
  AppInitializer::Instance().LogoutProcess();
  SceneController::LoadScene("Logo");
}

Job<> RegionManager::SelectDungeon(std::function<void()> eventHide) {
  GameSoundManager::Instance().PlayMusic(sound::BGM_Worldmap);
  // Only an empty handler is replaced. A caller that passes its own must bring the music back
  // itself, as the map's music has already started.
  if (!eventHide) eventHide = Bind(this, &RegionManager::PlayRegionMusic);
  return ShowMyDungeonListPanelAsync(std::move(eventHide));
}

Job<> RegionManager::ShowMyDungeonListPanelAsync(std::function<void()> eventHide) {
  return StartRoutine(CoShowStageMap(std::move(eventHide)));
}

Task<> RegionManager::CoShowStageMap(std::function<void()> eventHide) {
  const auto map = co_await UIManager::Instance()->GetPanel<UIPanel_MyDungeonList>(EUIPanelType::Panel_MyDungeonList);
  if (!map) co_return;
  // Set before the map is shown, so that no choice can come without a handler.
  map->_eventClickStage = Bind(this, [this](int32_t dungeon_id, const Table_Stage_Stage::Values& stage, Boosts boosts) {
    OnStageChosen(dungeon_id, stage._stage_no, boosts);
  });
  map->Show();
  map->AfterClose(std::move(eventHide));
}

void RegionManager::OnStageChosen(int32_t dungeon_id, int32_t stage_no, Boosts boosts) {
  // The exchange gives the old value: the first choice reads false, sets true and goes on, while a
  // second tap reads true and is dropped. The answer, good or bad, resets the flag, so a refused
  // stage can be chosen again.
  if (std::exchange(_is_entering_stage, true)) return;
  EnterStage(dungeon_id, stage_no, boosts, Bind(this, [this](WebClientRespose) { _is_entering_stage = false; }));
}

void RegionManager::EnterStage(int32_t dungeon_id, int32_t stage_no, Boosts boosts,
                               WebClientController::EntryCallback answered) {
  // `_is_entering_stage` is not looked at here, so callers that do not come through the map must
  // hold back repeated requests themselves.
  StageEntry::Request(dungeon_id, stage_no, boosts, std::move(answered));
}

// ---- What is seen and heard ----

void RegionManager::ShowGate(bool show) {
  // Repeated calls do no harm: a gate that stands is not made twice. The reference is not cleared
  // by hand after Destroy, so showing it again relies on it testing as empty once the gate is
  // gone.
  if (show && !_gate) _gate = _gate_view.Make(&object());
  if (!show && _gate) _gate->Destroy();
}

// A house without music of its own has that of the village.
void RegionManager::UpdateRegonBGM() {
  const int32_t room = Player::Instance() ? Player::Instance()->pRoomID() : 0;
  // Room 0, which also stands for a missing player, is the open village and has no indoor music.
  const sound indoors = room < 1 ? sound::None : RegionMusic(TheHero().region, room);
  // Three cases: no indoor music takes the village's own, 217 indoors becomes 218, and anything
  // else is kept. The exchange of 217 is for houses only; the village's own entry is used as it
  // is.
  _bgm_region = indoors == sound::None ? RegionMusic(TheHero().region, 0) : indoors == BGM_Town ? BGM_Town1 : indoors;
}

void RegionManager::PlayRegionMusic() { GameSoundManager::Instance().PlayMusic(_bgm_region, 0.4f, true, 5); }
