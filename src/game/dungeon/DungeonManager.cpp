#include "game/dungeon/DungeonManager.h"

#include "app/scenes/Scenes.h"
#include "core/Messages.h"
#include "core/text/OthersWords.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "engine/storage/Preferences.h"
#include "engine/value/TextFormat.h"
#include "game/dungeon/states/DungeonState_Enter.h"
#include "game/dungeon/states/DungeonState_Enter_BossRush.h"
#include "game/dungeon/states/DungeonState_Game.h"
#include "game/dungeon/states/DungeonState_NextLevel.h"
#include "game/dungeon/states/DungeonState_PlayerDead.h"
#include "game/dungeon/states/DungeonState_Result.h"
#include "game/hero/Player.h"
#include "game/hero/overhead/PlayerUIHelper.h"
#include "game/party/NetPlayerClient.h"
#include "game/realtime/QvClient.h"
#include "game/village/SCNetPlayer.h"
#include "game/village/SCNetPlayerManager.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "records/Player.h"

using namespace engine;

REGISTER_COMPONENT(DungeonManager);

void DungeonManager::OnStarted() {
  Preferences& preferences = engine().Get<Preferences>();
  preferences.DeleteKey("REVIVAL");
  preferences.Save();
  InitStates();
  engine().clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_2;
  StartSlowTicks();
  StartRoutine(CoRetrievePlayerInfo());
}

void DungeonManager::InitStates() {
  _fsm.RemoveAllState();
  _fsm.AddState<DungeonState_Enter>(&object(), EDungeonState::Enter);
  _fsm.AddState<DungeonState_Enter_BossRush>(&object(), EDungeonState::Enter_BossRush);
  _fsm.AddState<DungeonState_Game>(&object(), EDungeonState::Game);
  _fsm.AddState<DungeonState_PlayerDead>(&object(), EDungeonState::PlayerDead);
  _fsm.AddState<DungeonState_Result>(&object(), EDungeonState::Result);
  _fsm.AddState<DungeonState_NextLevel>(&object(), EDungeonState::NextLevel);
  _fsm.AddState<DungeonState_Retry>(&object(), EDungeonState::Retry);
  _fsm.ChangeState(EDungeonState::Enter);
}

EDungeonState DungeonManager::GetCurrentStateId() const {
  return _fsm.GetCurrentState() ? _fsm.GetCurrentStateID() : EDungeonState::Connect;
}

void DungeonManager::OnLateFrame() {
  ModeManager::OnLateFrame();
  NetPlayerClient::Instance().SendPackets(true);
}

// ---- Chat ----

void DungeonManager::InsertChat(const PlayerEvent::Chat& chat, bool oldChat) {
  if (Scene_Base::Is<Scene_Dungeon>()) return SetChatMessage(chat, oldChat);
  const SCNetPlayerManager* avatars = SCNetPlayerManager::Instance();
  const SCNetPlayer* speaker = avatars ? avatars->GetPlayer(chat.player_id()) : nullptr;
  if (!speaker || oldChat) {
    SetChatMessage(chat, oldChat);
    return InsertRetrievePlayer(chat.player_id());
  }
  auto* bubbles = speaker->GetComponent<PlayerUIHelper>();
  if (!bubbles) return;
  auto* record = HeroOrNull();
  const Player* hero = Player::Instance();
  if (record && hero && chat.region() == record->region && chat.room_id() == hero->pRoomID())
    bubbles->ShowChat(chat.message());
  SetChatMessage(chat, false);
}

// What a game master says is also told to the whole world: by that player's own client, and by no other.
void DungeonManager::SetChatMessage(const PlayerEvent::Chat& chat, bool oldChat) {
  using Line = ObserverSystem::Msg::OnNetwork_ChatMessage;
  const bool is_gm = chat.gm() == 1;
  auto* record = HeroOrNull();
  if (is_gm && !oldChat && record && record->is_gm && record->id == chat.player_id() && QvClient::Instance())
    QvClient::Instance()->GMNotice(chat.message());
  std::string line =
      Format(is_gm ? "<color=#00FF00>{3} [Lv.{0}] {1} : {2}</color>" : "{3} [Lv.{0}] {1} : {2}", chat.player_level(),
             EscapeMarkup(chat.player_name()), ShownText(chat.message()), EscapeMarkup(chat.regdate()));
  ObserverSystem::Handler::Broadcast(Line(std::move(line), static_cast<Line::ChatMessageGroup>(chat.group())));
}

Task<> DungeonManager::CoRetrievePlayerInfo() {
  for (;;) {
    co_await Seconds(1);
    if (QvClient* realtime = QvClient::Instance())
      _retrive_force_player_ids.Pass([realtime](int32_t id) { realtime->RetrievePlayerForVillageManager(id); });
  }
}
