/*
 * Works out the cost, cool-down, animation pace and self buffs of a hero's cast from the skill's
 * rows, the hero's status and the perk or legend buffs it carries. Nothing is kept here between
 * calls: results go into the SkillInfo, into buff lists or back to the caller. AddSkillSelfBuffs
 * walks the row's buff slots and sends heals and walls through helpers that turn shares into
 * absolute amounts, while other types go in with the row's own parameters. The searches at the end
 * look through the hero's room, and the heals use one of them to choose their patient.
 */
#include "game/hero/skills/HeroSkills.h"

#include "app/scenes/Scenes.h"
#include "core/UtilsChance.h"
#include "data/PlayedHero.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/legends/LegendBuffs.h"
#include "game/buffs/perks/PerkBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/hero/Hero.h"
#include "game/map/MapRoom.h"
#include "game/motion/SkillAnimation.h"
#include "records/Player.h"

namespace HeroSkills {

// Without a base row or a hero record the answer is false, so missing data does not count as too
// low a level.
bool IsAboveLevel(const SkillInfo& skill) {
  auto* record = HeroOrNull();
  return skill._baseInfo && record && skill._baseInfo->_require_level > record->stat->level;
}

int32_t ManaCost(const Hero& hero, const SkillInfo& skill) {
  const HeroStatus& status = *hero.pHeroStatus();
  if (status._mana_zero || !skill._activeInfo) return 0;
  // Both reductions are rounded on their own. With 50 MP, a rate of 0.5 and a perk value of 0.5
  // the cost is 25, the perk saves 12 of it (12.5 rounded down), and 13 remain.
  const int32_t cost =
      FloorToInt((1 - status._reduce_skill_mp_rate) * static_cast<float>(skill._activeInfo->_need_mana));
  const auto* perk = skill.IsDefaultSkill() ? nullptr : hero.pBuffs().GetBuff<Buff_Perk_03_Empress_2_1>();
  return perk && perk->IsDue() ? cost - FloorToInt(perk->_value * static_cast<float>(cost)) : cost;
}

bool IsShieldWhole(const Hero& hero, const Active& skill) {
  const HeroStatus& status = *hero.pHeroStatus();
  // Only the first buff slot and the first shield are compared. The strength is worked out from
  // the present status, and only if the slot holds a shield.
  return skill._self_buf[0] == EBufType::Shield &&
         status._shields[0]._value >= SkillInfo::CalculateShield(&status, &skill);
}

bool IsWorthCastingAtEnemy(const Hero& hero, const Active& skill) {
  return !IsSupport(skill) && !IsShieldWhole(hero, skill);
}

void StartCoolTime(Hero& hero, SkillInfo& skill) {
  // A rate of 0.2 turns 10 s into 8 s. This has to be set before the perk, which scales what is
  // already there.
  skill._remainTime = skill._coolTime * (1 - hero.pHeroStatus()->_reduce_skill_time_rate);
  auto* perk = skill.IsDefaultSkill() ? nullptr : hero.pBuffs().GetBuff<Buff_Perk_03_Empress_2_0>();
  // CountCast is asked once for each cast other than a default attack; while it says no, the time
  // set above stands.
  if (!perk || !perk->CountCast()) return;
  hero.ShowText_Type2(hero.pClientID(), ECharacTextType::Recognize);
  skill._remainTime *= 1 - perk->_value;
}

float RollAnimSpeed(const Hero& hero, const Active& skill) {
  // Movement skills leave before the roll and ignore the hero's skill speed.
  if (SkillAnimation::IsMovementSkill(skill)) return 1;
  const float speed = hero.pStatus().pSkillAnimSpeed_Calculated();
  const auto* legend = hero.pBuffs().GetBuff<Buff_Legend_SkillAnimChance>();
  // Each call rolls anew, so a caller who wants one pace for a whole cast must keep the result. A
  // speed of 1.2 with a bonus of 0.5 becomes 1.8.
  return legend && Utils::IsSuccessInChance(legend->_chance) ? speed * (1 + legend->_skillSpeed) : speed;
}

// ---- Self buffs ----

BuffParameters SelfParameters(const Active& skill, size_t index) {
  const std::array lists{&skill._self0_p, &skill._self1_p, &skill._self2_p};
  // Three slots have lists of their own; a higher index gets default parameters instead of reading
  // past the array.
  return index < lists.size() ? BuffParameters(*lists[index]) : BuffParameters();
}

float NewSummonKey() {
  // A float holds whole numbers exactly up to 2^24, so two different draws stay different after
  // the cast.
  constexpr int32_t kExactInFloat = 1 << 24;
  return static_cast<float>(engine::Engine::Current().random.Range(0, kExactInFloat));
}

// The most wounded within range, or else the healer.
static Character& PatientOf(Hero& healer, float range) {
  Character* wounded = FindHpLower(healer, range);
  return wounded ? *wounded : healer;
}

// A row says (range, share of the patient's HP, share of the healer's MP); the buff wants (range, HP, MP).
static BuffParameters WorkOutHeal(const Hero& healer, const Character& patient, BuffParameters heal) {
  const HeroStatus& status = *healer.pHeroStatus();
  // heal[2] is still the MP share here and must be read before it is overwritten below. Shares of
  // 0.1 and 0.05 with 1000 HP and 400 MP give 100 + 20 = 120.
  heal[1] = heal[1] * static_cast<float>(patient.pStatus().pHpMax_Calculated()) +
            heal[2] * static_cast<float>(status.pMpMax_Calculated());
  // The healer's two rates are added before they multiply: 0.1 and 0.2 make 156 of 120.
  heal[1] *= 1 + status._heal_rate + status._heal_single_rate;
  // The MP given is a share of the finished heal, bonuses included.
  heal[2] = std::floor(heal[1] * status._add_mp_in_heal);
  return heal;
}

static void AddSkillSelfBuff_Heal_Immediately(Hero& healer, const BuffParameters& heal) {
  Character& patient = PatientOf(healer, heal[0]);
  patient.pBuffs().Add({}, EBufType::Heal_Immediately, WorkOutHeal(healer, patient, heal), &healer);
}

// It is measured by the patient, but lies on the healer.
static void AddSkillSelfBuff_Heal_Percent(Hero& healer, const BuffParameters& heal) {
  healer.pBuffs().Add({}, EBufType::Heal_PerSecond, WorkOutHeal(healer, PatientOf(healer, heal[0]), heal), &healer);
}

static void AddSkillSelfBuff_Wall(Hero& hero, BuffParameters wall) {
  // Slot 1 comes in as a share of the hero's maximum HP and goes out as a whole amount; slot 2
  // gets a fresh key. The parameter is a copy, so the caller's list keeps its values.
  wall[1] = std::floor(wall[1] * static_cast<float>(hero.pStatus().pHpMax_Calculated()));
  wall[2] = NewSummonKey();
  hero.pBuffs().Add({}, EBufType::Summon_Wall, wall, &hero);
}

// An empty slot is skipped and does not end the loop, so later slots still count.
void AddSkillSelfBuffs(Hero& hero, const Active& skill) {
  for (size_t i = 0; i < skill._self_buf.size(); ++i) {
    switch (const EBufType type = skill._self_buf[i]) {
      case EBufType::None: break;
      case EBufType::Heal_Immediately: AddSkillSelfBuff_Heal_Immediately(hero, SelfParameters(skill, i)); break;
      case EBufType::Heal_PerSecond: AddSkillSelfBuff_Heal_Percent(hero, SelfParameters(skill, i)); break;
      case EBufType::Summon_Wall: AddSkillSelfBuff_Wall(hero, SelfParameters(skill, i)); break;
      default: hero.pBuffs().Add({}, type, SelfParameters(skill, i), &hero);
    }
  }
}

void Vanish(Hero& hero, float alpha) {
  // An earlier buff of this type goes first, so that its remaining time and opacity do not compete
  // with the new one.
  hero.pBuffs().Remove_WithType(EBufType::Bf_Disappear);
  hero.pBuffs().Add({}, EBufType::Bf_Disappear, {std::numeric_limits<float>::max(), alpha}, &hero);
}

void Reappear(Hero& hero) {
  hero.pBuffs().Remove_WithType(EBufType::Bf_Disappear);
  hero.SetAlpha(1);
}

// ---- Who is near ----

static bool IsAliveWithin(const Character& other, const Hero& hero, float range) {
  // Only the horizontal distance counts, and one exactly at the range is outside.
  return !other.IsDied_EnterPortal() && std::abs(other.GetPosV2().x - hero.GetPosV2().x) < range;
}

Character* FindHpLower(Hero& hero, float range) {
  if (IsInVillage()) return &hero;
  const MapRoom* room = hero.FindRoom();
  if (!room) return nullptr;
  Character* weakest = nullptr;
  for (Character* other : room->pCharacters()) {
    if (other->pTeam() != hero.pTeam() || !IsAliveWithin(*other, hero, range)) continue;
    // The bar starts at 1, so nobody at full health is chosen, and the strict comparison keeps the
    // first of equals: of 0.8, 0.5 and 0.5 the second is returned.
    if (other->pStatus().pHpPercent() < (weakest ? weakest->pStatus().pHpPercent() : 1)) weakest = other;
  }
  return weakest;
}

bool IsNearPlayerInDebuff(const Hero& hero, float range) {
  if (IsInVillage()) return hero.pBuffs().HasDebuff();
  const MapRoom* room = hero.FindRoom();
  return room && std::ranges::any_of(room->pCharacters(), [&](const Character* other) {
           return IsAliveWithin(*other, hero, range) && other->pBuffs().HasDebuff();
         });
}

}  // namespace HeroSkills
