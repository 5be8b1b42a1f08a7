#pragma once
#include "tables/Skill.h"

class CharacterStatus;
class HeroStatus;

// One level of one skill as a fighter holds it: its rows, and the time until it can be used again.
class SkillInfo {
 public:
  using ActiveRow = Table_Skill_Active::Values;

  SkillInfo() = default;
  // Rows that are missing stay none, with a line in the log.
  explicit SkillInfo(int32_t key);

  const Table_Skill_Base::Values* _baseInfo = nullptr;
  const ActiveRow* _activeInfo = nullptr;
  const Table_Skill_Passive::Values* _passiveInfo = nullptr;
  float _coolTime = 0;    // seconds
  float _remainTime = 0;  // ready at 0 and below

  // Tells whether it is a blow that needs no learning.
  bool IsDefaultSkill() const { return _baseInfo && IsDefaultSkill(_baseInfo->_key); }
  static bool IsDefaultSkill(int32_t key);

  // A value of the caster, such as its hit points, of which a skill adds a part to its damage.
  struct BonusStat {
    float value = 0;
    float scale = 1;  // chances count in thousandths
  };
  static BonusStat FindBonusStat(const CharacterStatus& status, const ActiveRow& activeInfo);

  // ---- What a hero's skill amounts to. All give 0 when the status or the row is none. ----

  // Works out its damage against no defence.
  static void CalculateDamage(const HeroStatus* status, const ActiveRow* activeInfo, int32_t& min, int32_t& max);
  // Works out the damage that its shield takes.
  static int32_t CalculateShield(const HeroStatus* status, const ActiveRow* activeInfo);
  // Works out the damage that it throws back.
  static int32_t CalculateReflex(const HeroStatus* status, const ActiveRow* activeInfo);
};

// A skill of a monster, which chooses among those that are ready by their weights.
class SkillInfo_Monster final : public SkillInfo {
 public:
  SkillInfo_Monster(int32_t key, int32_t weight) : SkillInfo(key), _weight(weight), _curCoolTime(_coolTime) {}

  int32_t _weight;
  float _curCoolTime;  // seconds since its last use; ready from `_coolTime` on
};
