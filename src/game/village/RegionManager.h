#pragma once
#include "core/FSM.h"
#include "core/Singleton.h"
#include "data/records/RetrieveQueue.h"
#include "engine/ui/LayoutFiles.h"
#include "game/commands/StageCommands.h"

class RegionQuest;
enum class EMapObjectType : int32_t;
enum class sound : int32_t;
namespace PlayerEvent {
class Chat;
class PlayerDecoChanged;
class PlayerEquipChanged;
class PlayerGuildChanged;
class PlayerInfo;
class PlayerMove;
class PlayerOptionChanged;
class PlayerPerkChanged;
class PlayerPerkChangedOne;
class PlayerSkillChanged;
class PlayerStatusChanged;
}  // namespace PlayerEvent

// Cemetery, Casket, SelectDungeon and PlayPVP have no state.
enum class ERegionState : int32_t {
  Loading,
  Enter,
  Play,
  SelectPlayer,
  BuildPlayer,
  GoToDungeon,
  RoomIn,
  RoomOut,
  Cemetery,
  Casket,
  SelectDungeon,
  ChangeDeco,
  ChangeRegion,
  PlayPVP,
  Sleep
};

// Runs the village scene. Its states take the player from the login through the choice of a hero into the village, and
// out of it again; it opens what NPCs and doors stand for, and shows the other players. There is no instance elsewhere.
class RegionManager final : public Singleton<RegionManager>, public ObserverSystem::Listener {
 public:
  FSMSystem<ERegionState> _fsm;
  sound _bgm_region{};  // the music of the hero's room
  engine::Ref<RegionQuest> _region_quest;

  ERegionState GetState() const;

  // ---- Leaving ----

  // Opens the map of stages; done when it shows. `eventHide` runs when it has closed again.
  engine::Job<> SelectDungeon(std::function<void()> eventHide = {});
  // The same without its music, behind a lobby.
  engine::Job<> ShowStageMap(std::function<void()> eventHide = {});
  // Asks the server for a stage, tells `answered`, and leaves for it on success. No answer of any use logs out.
  void EnterStage(int32_t dungeon_id, int32_t stage_no, WebClientController::Boosts boosts,
                  WebClientController::EntryCallback answered);
  // Leaves for the stage that the server has just let the hero enter.
  void GoToDungeon(bool isParty, bool useInstantPet);
  // Leaves for the village that the selected hero's record now names.
  void ChangeRegion();

  // Signs out, and goes back to the title.
  static void LogOut();

  // ---- What is seen and heard ----

  // The village from outside, while the player logs in and chooses a hero.
  void ShowGate(bool show);
  // Works `_bgm_region` out anew, without playing it.
  void UpdateRegonBGM();
  void PlayRegionMusic();

  // ---- NPCs, doors and the like ----

  void ShowNpcDialog(EMapObjectType type);
  // Claims the gold for a film that was watched; the arguments are what the films' network reports.
  void CallbackShowVideo(const std::string& type, int32_t value);

  // ---- Other players, as the realtime client hears of them. News of the own hero is ignored. ----

  // True once the avatar stands, or when the own hero was put to the place named.
  engine::Job<bool> AddVillagePlayer(const PlayerEvent::PlayerInfo& info);
  void RemoveVillagePlayer(int32_t player_id);
  void ClearVillagePlayers();
  // Asks a player without an avatar to describe himself; at most once in six seconds.
  void InsertRetrievePlayer(int32_t player_id);

  void MovePlayer(const PlayerEvent::PlayerMove& move, float latency);
  void ShowPlayerEmoji(int32_t player_id, int32_t emoticon_id);
  // Writes a line into the chat's log, and unless it is an old one, over the speaker's head.
  void InsertChat(const PlayerEvent::Chat& chat, bool isOldChat);
  // Only the line of the log, which needs no village.
  static void SetChatMessage(const PlayerEvent::Chat& chat, bool isOldChat);

  void UpdatePlayerSkills(const PlayerEvent::PlayerSkillChanged& change);
  void UpdatePlayerDeco(const PlayerEvent::PlayerDecoChanged& change);
  void UpdatePlayerEquip(const PlayerEvent::PlayerEquipChanged& change);
  void UpdatePlayerPerk(const PlayerEvent::PlayerPerkChanged& change);
  void UpdatePlayerPerkOne(const PlayerEvent::PlayerPerkChangedOne& change);
  void UpdatePlayerStatus(const PlayerEvent::PlayerStatusChanged& change);
  void UpdatePlayerOptions(const PlayerEvent::PlayerOptionChanged& change);
  void UpdatePlayerGuild(const PlayerEvent::PlayerGuildChanged& change);
  void UpdatePlayerSkin(int32_t player_id, int32_t skin_id);
  void UpdatePlayerPet(int32_t player_id, int32_t pet_id);
  void UpdatePlayerRoom(int32_t player_id, int32_t region, int32_t room_id);

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnWindowShown(bool shown) override;
  void OnDestroyed() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  FIELDS(engine::Component, _gate_view)

 private:
  void AddStates();
  void OnChangedPet();
  void TravelTo(int32_t region, int32_t room);
  engine::Task<> CoShowStageMap(std::function<void()> eventHide);
  void OnStageChosen(int32_t dungeon_id, int32_t stage_no, WebClientController::Boosts boosts);
  engine::Task<> CoShowNpcMenu(EMapObjectType type);
  void OfferGoldBox(bool is_available);
  engine::Task<> CoAskForGoldBoxVideo();
  engine::Task<bool> CoAddVillagePlayer(std::shared_ptr<const PlayerEvent::PlayerInfo> info);

  engine::LayoutRef _gate_view;
  engine::Ref<engine::SceneObject> _gate;
  bool _is_entering_stage = false;  // a choice on the map of stages waits for the server
  RetrieveQueue _retrive_force_player_ids;
};
