#pragma once
#include "core/Singleton.h"

class Hero;
struct DBGame_tb_player;
struct DBGame_tb_player_pvp_normal_challengers;

enum class EPVPType : int32_t { None, Normal };
enum class EPVPResult : int32_t { None, Win, Lose, Draw };

// The state and the rules of the present match of normal PvP. It outlives scenes.
class PVPSystemManager : public GenericSingleton<PVPSystemManager> {
 public:
  static constexpr int32_t MAX_COUNT_DOWN = 3, MAX_TIMER = 99;  // seconds

  // Prepares a match against that challenger of the lobby.
  void SetUp(EPVPType pvp_type, std::shared_ptr<DBGame_tb_player_pvp_normal_challengers> challengerInfo,
             std::shared_ptr<DBGame_tb_player> challenger) {
    Reset();
    _pvp_type = pvp_type;
    _challengerInfo = std::move(challengerInfo);
    _challenger = std::move(challenger);
  }
  // Forgets the match and its result.
  void Reset() {
    *this = {};
    _timer = MAX_TIMER;
  }

  // The HUD calls these once a second: the first before the fight, the second during it.
  void CountDownProcess() { _is_begin = ++_count_down >= MAX_COUNT_DOWN; }
  void ProcessTimer() {
    if (std::fmod(--_timer, 7.0f) == 0) _damage_multipler = (99 - _timer) / 11 + 1;
  }

  EPVPType _pvp_type = EPVPType::None;
  EPVPResult _result_type = EPVPResult::None;  // stays until the lobby has reported it
  std::shared_ptr<DBGame_tb_player_pvp_normal_challengers> _challengerInfo;
  std::shared_ptr<DBGame_tb_player> _challenger;

  int32_t _count_down = 0;                     // seconds counted
  float _timer = 0;                            // seconds left
  engine::Ref<Hero> _aiplayer_for_pvp_normal;  // the copy of the rival
  bool _is_begin = false;       // the count-down is over, and the fight runs
  float _damage_multipler = 1;  // grows as the time runs out
};
