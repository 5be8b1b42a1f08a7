#pragma once
#include "game/dungeon/states/DungeonState.h"

// The run is over: this reports it, shows what came of it, and leaves the scene. Entered with (EType); a boss rush, a
// raid and a tower have one report each, however they have ended.
class DungeonState_Result final : public DungeonState {
 public:
  enum class EType : int32_t { Clear, Dead, GiveUp };

  void OnInited() override;
  void Enter(const StateParameters& parameters) override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;

 private:
  using Result = std::shared_ptr<DBGame_DungeonClear_Result>;

  engine::Task<> Clear_Dungeon();
  engine::Task<> Dead_InDungeon();
  engine::Task<> GiveUp_Dungeon();
  engine::Task<> EndedInfiniteDungeon();
  engine::Task<> EndedBossRush();
  engine::Task<> CoReEnterBossRush();
  engine::Task<> EndedRaid1();

  // Lets the last pick-ups get through, and tells a party that its stage is over.
  engine::Task<> CoFinishStage(EType how);
  // Waits for an answer while the game stands still.
  template <class T>
  engine::Task<T> CoPausedUntil(engine::Job<T> answer);
  // The same for the answer to a report.
  template <class T>
  engine::Task<std::shared_ptr<T>> CoReportPaused(std::function<void(std::function<void(std::shared_ptr<T>)>)> report);
  // Reports a death or that the hero gives up, and shows the answer where such a run has a result.
  engine::Task<> CoShowFailure(std::function<void(std::function<void(Result)>)> report);
  engine::Task<> CoShowResult(Result result, bool is_given_up);
  // Whether all monsters were there for quests: such a run has no result to show.
  static bool IsQuestOnly();
};
