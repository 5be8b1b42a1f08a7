#pragma once
#include "game/combat/CharacterStatus.h"
#include "tables/Monster.h"

struct MonsterSpawn;

// A monster's numbers: those of its table row, made as strong as the run asks.
class MonsterStatus final : public CharacterStatus {
 public:
  // Sets all values for one spawn. A key without a row leaves `_tableInfo` none.
  void Init(const MonsterSpawn& spawn);
  // Works the highest hit points out again, without what a party or a raid has added, and keeps their percentage.
  void RefreshHPMax();

  // `None` without a row.
  EMonsterType MonsterType() const { return _tableInfo ? _tableInfo->_monster_type : EMonsterType::None; }
  // Whether it belongs to a quest of the hero being played.
  bool IsOfOwnQuest() const;

  const Table_Character_Monster::Values* _tableInfo = nullptr;
  std::string _uid;
  int32_t _questId = 0, _questOwnerId = 0;
  int32_t _rewardGold = 0, _rewardExp = 0;
  float _skillCoolTime = 0;      // seconds until it may choose a skill again
  float _chaseDistance = 0;      // it walks no nearer than this: the reach of its shortest skill
  float _attack_speed_rate = 0;  // 0.5 plays its skills half as fast again

 private:
  void TakeRow(float strength);
  void GrowAboveWeakHeroes();
};

// The hit points of such a monster in the present run; `strength` is 1 for a usual one.
int32_t MonsterHpInRun(const Table_Character_Monster::Values& row, float strength);
// The level of a quest's monster, and of those in the mine, is its strength in percent.
constexpr float StrengthOfLevel(int32_t level) { return static_cast<float>(level) * 0.01f; }
// None, with a line in the log, when there is no such monster.
const Table_Character_Monster::Values* FindMonsterRow(int32_t key);
