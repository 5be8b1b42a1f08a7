#pragma once
#include "engine/ui/LayoutFiles.h"
#include "game/commands/adventures/StageCommands.h"
#include "game/modes/ModeManager.h"
#include "game/village/SharedPlaceManager.h"

class RegionQuest;
enum class EMapObjectType : int32_t;
enum class sound : int32_t;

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
// out of it again; it opens what NPCs and doors stand for. There is no instance elsewhere.
class RegionManager final : public ModeManager<ERegionState, SharedPlaceManager> {
 public:
  static RegionManager* Instance() { return dynamic_cast<RegionManager*>(SharedPlaceManager::Instance()); }

  sound _bgm_region{};  // the music of the hero's room
  engine::Ref<RegionQuest> _region_quest;

  ERegionState GetState() const;

  // ---- Leaving ----

  // Opens the map of stages; done when it shows. `eventHide` runs when it has closed again; without it the village's
  // music comes back.
  engine::Job<> SelectDungeon(std::function<void()> eventHide = {});
  // Opens it without its music, as it stands behind a lobby.
  engine::Job<> ShowMyDungeonListPanelAsync(std::function<void()> eventHide = {});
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

  // Shows the village from outside, as a backdrop while the player logs in and chooses a hero.
  void ShowGate(bool show);
  // Works `_bgm_region` out anew, without playing it.
  void UpdateRegonBGM();
  void PlayRegionMusic();

  // ---- NPCs, doors and the like ----

  void ShowNpcDialog(EMapObjectType type);
  // Puts the Chest of Thanks beside the inn, once the lessons are over. It is open until it is filled.
  void PutUpGoldBox();
  void FillGoldBox();  // shuts it as soon as there is something to fetch
  // Claims the gold for a film that was watched; the arguments are what the films' network reports.
  void CallbackShowVideo(const std::string& type, int32_t value);

  // Writes a line into the chat's log, which needs no village.
  static void SetChatMessage(const PlayerEvent::Chat& chat, bool isOldChat);

  void OnCreated() override;
  void OnStarted() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  FIELDS(engine::Component, _gate_view)

 private:
  void InitStates();
  void WriteChatLine(const PlayerEvent::Chat& chat, bool isOldChat) override { SetChatMessage(chat, isOldChat); }
  void TravelTo(int32_t region, int32_t room);
  engine::Task<> CoShowStageMap(std::function<void()> eventHide);
  void OnStageChosen(int32_t dungeon_id, int32_t stage_no, WebClientController::Boosts boosts);
  engine::Task<> CoShowNpcMenu(EMapObjectType type);
  void OfferGoldBox(bool is_available);
  engine::Task<> CoAskForGoldBoxVideo();

  engine::LayoutRef _gate_view;
  engine::Ref<engine::SceneObject> _gate;
  bool _is_entering_stage = false;  // a choice on the map of stages waits for the server
};
