/*
 * Turns a monster's table row into the numbers that it fights with. Init clears the old values,
 * finds the row, scales it by a strength and the rates of the run, raises the result where the
 * heroes are far below the stage, and lets told raid hit points have the last word. The order
 * matters, since the later steps work on what the earlier ones have left.
 */
#include "game/monsters/MonsterStatus.h"

#include "core/EditorDebug.h"
#include "data/PlayedHero.h"
#include "engine/value/Numbers.h"
#include "game/hero/Player.h"
#include "game/monsters/MonsterSpawn.h"
#include "game/party/avatars/NetPlayerManager.h"
#include "records/Player.h"

namespace {

// `growth` is the factor of the row that goes with `base`.
int32_t ValueInRun(float strength, float rate, float base, float growth) {
  return FloorToInt(strength * (rate * base * growth));
}

// A base of 0 or less gives 0, and any other gives at least 1: strength 0.01, rate 1, base 30 and
// growth 1 make 0.3, which rounds down to 0 and is lifted to 1.
int32_t AttackInRun(float strength, float base, float growth) {
  return base > 0 ? std::max(ValueInRun(strength, DungeonInfo::Instance()._monPowerRate, base, growth), 1) : 0;
}

int32_t HighestLevelInParty() {
  int32_t level = Player::Instance() ? Player::Instance()->pStatus()._level : 1;
  for (const auto& member : NetPlayerManager::All()) level = std::max(level, member->pStatus()._level);
  return level;
}

}  // namespace

int32_t MonsterHpInRun(const Table_Character_Monster::Values& row, float strength) {
  return ValueInRun(strength, DungeonInfo::Instance()._monStandRate, row._hp, row._hp_up);
}

void MonsterStatus::Init(const MonsterSpawn& spawn) {
  *this = {};
  _tableInfo = FindMonsterRow(spawn.characterKey);
  if (!_tableInfo) return;
  _uid = spawn.uid;
  _questId = spawn.questId;
  _questOwnerId = spawn.questOwnerId;
  _level = spawn.level;
  _rewardGold = spawn.rewardGold;
  _rewardExp = spawn.rewardExp;

  // The quest, its owner and the level must be taken over by now, as they are read here. Level 250
  // gives a strength of 2.5.
  const bool is_level_strength = IsOfOwnQuest() || DungeonInfo::Instance()._reinforce_hp_by_level;
  TakeRow(is_level_strength ? StrengthOfLevel(_level) : 1);
  GrowAboveWeakHeroes();
  if (spawn.raid_hp >= 1) _hp = spawn.raid_hp;
  if (spawn.raid_hp_max >= 1) _hp_max = spawn.raid_hp_max;
}

void MonsterStatus::TakeRow(float strength) {
  const DungeonInfo& run = DungeonInfo::Instance();
  const auto& row = *_tableInfo;
  _hp = _hp_max = MonsterHpInRun(row, strength);
  _att_min_phy = _att_max_phy = AttackInRun(strength, row._att_phy, row._att_phy_up);
  _att_min_mag = _att_max_mag = AttackInRun(strength, row._att_mag, row._att_mag_up);
  _def_phy = ValueInRun(strength, run._monDefRate, row._def_phy, row._def_phy_up);
  _def_mag = ValueInRun(strength, run._monDefRate, row._def_mag, row._def_mag_up);
  _pie_rate_phy = row._pie_rate_phy;
  _pie_rate_mag = row._pie_rate_mag;

  _cri_chance = run._monCriRate * row._criChance;
  _cri_dod_chance = run._monCriDodRate * row._criDodChance;
  _cri_dmg_rate = row._criDmgRate;
  _cri_dmg_reduce_rate = row._criDmgReduce;
  _accuracy = run._monAccuracyRate * row._accuracy;
  _dod_chance = run._monDodgeRate * row._dodChance;
  _resistLukCri = row._resistLukCri;
  _resistLukDodge = row._resistLukDodge;

  _move_speed = row._move_spd;
  _move_anim_default = _skill_anim_speed_rate = 1;
}

// A stage that is very far above the heroes' level cannot be won by luck. Towers and the first quests are exempt.
void MonsterStatus::GrowAboveWeakHeroes() {
  constexpr int32_t kSecondQuestDungeon = 200, kGapThatCounts = 500, kGapForgiven = 14;
  const DungeonInfo& run = DungeonInfo::Instance();
  if (run._dungeonID == DungeonInfo::kTutorialDungeon || run._dungeonID == kSecondQuestDungeon || run.IsTower()) return;
  const int32_t gap = run._cover_level - HighestLevelInParty();
  if (gap < kGapThatCounts) return;
  // With a stage of 600 and a best hero of 50 the gap is 550 and this is 536: dodge rises by 268,
  // 100 hit points become 26900, and the four rates are 214.4.
  const auto levels = static_cast<float>(gap - kGapForgiven);
  _dod_chance += levels * 0.5f;
  // The sum is made in double, which holds every int32_t exactly; a float does not above 16777216.
  _hp = _hp_max =
      engine::ToInt32(static_cast<double>(_hp_max) + std::floor(levels * static_cast<float>(_hp_max) * 0.5f));
  _att_rate_phy = _att_rate_mag = _def_rate_phy = _def_rate_mag = levels * 0.4f;
}

void MonsterStatus::RefreshHPMax() {
  if (!_tableInfo) return;
  // Has to be read before the highest value changes, or the old hit points would be measured
  // against the new one.
  const float percent = pHpPercent();
  _hp_max = MonsterHpInRun(*_tableInfo, IsOfOwnQuest() ? StrengthOfLevel(_level) : 1);
  SetHp(FloorToInt(percent * static_cast<float>(pHpMax_Calculated())));
}

bool MonsterStatus::IsOfOwnQuest() const {
  auto* hero = HeroOrNull();
  return _questId != 0 && hero && hero->id == _questOwnerId;
}

const Table_Character_Monster::Values* FindMonsterRow(int32_t key) {
  const auto* row = Table_Character_Monster::GetItem(key);
  if (!row) EditorDebug::Log("Table_Character_Monster table not found, key = " + std::to_string(key));
  return row;
}
