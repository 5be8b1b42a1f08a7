#pragma once
#include "game/village/RegionManager.h"
#include "game/village/WalkingState.h"

class UIPanel_Loading;
class UIPanel_PlayerBuildDetail;
struct DBGame_tb_player;

// The states of the village scene, from the login to the departure:
//
//   Loading ─ SelectPlayer ─ BuildPlayer
//      └──────── Enter ─ (ChangeDeco) ─ Play ─ Room, Sleep and back; GoToDungeon, ChangeVillage and away

// The innkeeper's first quest, which opens the village.
inline constexpr int32_t kFirstQuest = 1010;
// Whether the hero has broken the tailor's spell.
bool IsTailorAwake();

class RegionState : public FSMState<ERegionState> {
 protected:
  static RegionManager& Manager() { return *RegionManager::Instance(); }
  // Tells the player, and logs out once that has been read.
  void GiveUp(int32_t text);
  // Lets a callback do nothing once this is no longer the current state.
  template <class F>
  auto WhileCurrent(F f) {
    return engine::Bind(this, [this, f](auto&&... arguments) {
      if (IsEnabled()) f(arguments...);
    });
  }
};

// Logs in and loads the account; or, back from elsewhere, reloads the selected hero.
class RegionState_Loading final : public RegionState {
 public:
  void Enter(const StateParameters&) override;

 private:
  void Login();
  void Register();
  void OnSignup(const engine::ValueMap* reply);
  void GetAccount();
  void GetPlayers();
  void OnHeroReloaded(std::shared_ptr<DBGame_tb_player> hero);
  engine::Task<> COChangeState(ERegionState state);

  bool _has_registered = false;  // in this arrival
};

// The base of the two states in which heroes are made and selected.
class RegionState_MakingHero : public RegionState {
 protected:
  // Shows the panel; none if there is none. A hero that is made there is selected, and enters the village.
  engine::Task<engine::Ref<UIPanel_PlayerBuildDetail>> ShowCreation();
  // Loads a hero behind the loading screen, and enters the village with it. `answered` hears whether the server has
  // agreed; if not, the screen is down again.
  void SelectPlayer(int32_t player_id, std::function<void(bool is_selected)> answered);
  // Gives the key of the text for an account that may not play.
  virtual int32_t TextWhenBarred() const = 0;

 private:
  void CreatePlayer(engine::Ref<UIPanel_PlayerBuildDetail> panel);
  void CreateAndSelectPlayer(int32_t player_id);
  engine::Task<> CoEnterToVillage();
};

// Lets the player choose among the account's heroes, make another or delete one.
class RegionState_SelectPlayer final : public RegionState_MakingHero {
 public:
  void Enter(const StateParameters&) override { StartRoutine(SelectPlayerProcess()); }

 private:
  engine::Task<> SelectPlayerProcess();
  engine::Task<> CoMakeAnother();
  void ResumeCreation();
  void OnHeroDeleted();
  int32_t TextWhenBarred() const override { return 136 /* This hero can't be woken */; }
};

// Makes a hero for an account that has just lost its last one.
class RegionState_BuildPlayer final : public RegionState_MakingHero {
 public:
  void Enter(const StateParameters&) override { StartRoutine(CoMakeFirst()); }

 private:
  engine::Task<> CoMakeFirst();
  int32_t TextWhenBarred() const override { return 285 /* The village gate is stuck */; }
};

// Builds the village and the hero behind the loading screen; before the very first time it tells the prologue.
class RegionState_Enter final : public RegionState {
 public:
  void Enter(const StateParameters&) override;
  // Leaves for the scripted first cellar. No way of the game leads there at present.
  engine::Task<> CoEnterTutorial();

 private:
  engine::Task<> COShowPrologue();
  engine::Task<> CoInit();
  engine::Task<> CreateObjects();
  engine::Task<> CreateHero(engine::Ref<engine::SceneObject> parent);
  engine::Task<> LoadPanels();
  engine::Task<> ShowRequestedPanel();
  void Progress(int32_t text);

  engine::Ref<UIPanel_Loading> _loadingPanel;
  float _step = 0;
};

// The player walks the village. Parameter: true when the hero has just arrived, and warps in.
class RegionState_Play final : public WalkingState<ERegionState> {
 public:
  void Enter(const StateParameters& parameters) override;
  void Exit() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void Tick() override;
  void LateTick() override;
  void Tick_Slow() override;
  void Tick_VerySlow() override;

 private:
  void NotiToHud();
  static void UpdateDailyQuestNotification();
  void RegEvent();
  void OnInteraction();
  void StopWalking(bool save_place);
  void StopAtEdgeOfVillage();
  void MakeRoomForOtherNames();
  engine::Task<> COShowNames();

  bool _is_first_enter = true;
};

// Takes the hero through a door, into a house or out of it. Parameter: the room behind the door.
class RegionState_Room final : public RegionState {
 public:
  void Enter(const StateParameters& parameters) override;

 private:
  void Arrive(int32_t room);
};
using RegionState_Room_In = RegionState_Room;
using RegionState_Room_Out = RegionState_Room;

// Lets a night pass, if the server allows it, and tells of the buff that it has brought. Parameter: the `Bed`.
class RegionState_Sleep final : public RegionState {
 public:
  enum class Bed { Inn, GreenmantleInn, House };
  void Enter(const StateParameters& parameters) override;

 private:
  engine::Task<> CoInnSleep(Bed bed);
  engine::Task<> CoHouseSleep();
  // `buff_name` is the server's answer: the key of the buff's name, or none if the hero may not sleep.
  engine::Task<> CoSleep(Bed bed, engine::Job<int32_t> buff_name);
  engine::Task<> CoPassNight(Bed bed, int32_t buff_name);
};

// Makes a hero whose looks are incomplete choose them. There is no way back.
class RegionState_ChangeDeco final : public RegionState {
 public:
  void Enter(const StateParameters&) override { StartRoutine(ShowCustomizing()); }

 private:
  engine::Task<> ShowCustomizing();
  engine::Task<> CoCustomizing(std::vector<int32_t> parts, int32_t gender);
};

// Takes this village down, and loads the scene anew for the one that the hero's record names.
class RegionState_ChangeVillage final : public RegionState {
 public:
  void Enter(const StateParameters&) override { StartRoutine(CoInit()); }

 private:
  engine::Task<> CoInit();
};

// Prepares the run that the server has begun, and loads its scene. Parameters: with a party; with a lent pet.
class RegionState_GoToDungeon final : public RegionState {
 public:
  void Enter(const StateParameters& parameters) override;

 private:
  engine::Task<> GoToDungeon();
};
