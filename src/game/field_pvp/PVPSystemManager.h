#pragma once
#include "core/Singleton.h"

class AIPlayer;
struct DBGame_tb_player;
struct DBGame_tb_player_pvp_normal_challengers;

// The state and the rules of the present match of normal PvP. It outlives scenes: the lobby sets a match up, and reports
// its result when the hero is back in the village.
class PVPSystemManager : public GenericSingleton<PVPSystemManager> {
 public:
  enum class EPVPType : int32_t { Normal };
  enum class EPVPResult : int32_t { None, Win, Lose, Draw };
  using ChallengerEntry = std::shared_ptr<DBGame_tb_player_pvp_normal_challengers>;
  static constexpr int32_t MAX_COUNT_DOWN = 3, MAX_TIMER = 99;  // seconds

  // Prepares a match against that challenger of the lobby.
  void SetUp(EPVPType pvp_type, ChallengerEntry challengerInfo, std::shared_ptr<DBGame_tb_player> challenger);
  // Forgets the match and its result, and takes the copy away if it is still there.
  void Reset();
  // Brings the challenger's copy into the scene; none without a challenger.
  AIPlayer* SpawnAI_ForPVPNormal();

  // The HUD calls these once a second: the first before the fight, the second during it.
  void CountDownProcess() { _is_begin = ++_count_down >= MAX_COUNT_DOWN; }
  void ProcessTimer();

  // ---- The outcome. When the time is up it is a draw, however hurt the two are. ----

  bool IsPVPNormalFinish() const { return _timer <= 0 || IsCopyDown() || IsHeroDown(); }
  bool IsPVPNormal_Win() const { return IsCopyDown() && !IsHeroDown(); }
  bool IsPVPNormal_Lose() const { return !IsCopyDown() && IsHeroDown(); }
  bool IsPVPNormal_Draw() const { return IsCopyDown() == IsHeroDown(); }
  void CalculatePVPNormalResult();
  EPVPResult GetPVPNormalResult() const { return _result_type; }
  void SetPVPNormalResult(EPVPResult result) { _result_type = result; }

  EPVPType _pvp_type = EPVPType::Normal;
  EPVPResult _result_type = EPVPResult::None;  // stays until the lobby has reported it
  ChallengerEntry _challengerInfo;
  std::shared_ptr<DBGame_tb_player> _challenger;

  bool _is_begin = false;                          // the count-down is over, and the fight runs
  float _timer = 0;                                // seconds left
  int32_t _count_down = 0;                         // seconds counted
  engine::Ref<AIPlayer> _aiplayer_for_pvp_normal;  // the copy of the challenger
  float _damage_multipler = 1;                     // grows as the time runs out

 private:
  bool IsCopyDown() const;
  static bool IsHeroDown();
};
