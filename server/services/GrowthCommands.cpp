// Resetting attributes and perks, and buying permanent upgrades.
#include "core/AtStart.h"
#include "data/lookups/Heroes.h"
#include "data/lookups/Rows.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "server/Command.h"
#include "server/rules/NewHero.h"
#include "server/rules/Wealth.h"
#include "tables/Character.h"

using engine::ValueMap;

namespace server {
namespace {

// ---- Resets ----

// The first reset of a kind is free, and so are all up to level 30. Gives 1, or the code of what is lacking.
int32_t PayForReset(const Call& call, int32_t resets_so_far) {
  // The callers take anything but 1 as a refusal, and they call this before they change the hero,
  // so a reset that is not paid for leaves everything as it was.
  constexpr int32_t kNoGold = -1, kNoSoulStones = -2;
  const int32_t level = call.hero->stat->level;
  if (resets_so_far == 0 || level <= 30) return 1;
  // The price in gold grows with the level, from 62000 at level 31; the one in soul stones stays
  // at 100.
  if (call.Int("use_gold") == 1) return SpendGold(call.world, *call.hero, level * 2000) ? 1 : kNoGold;
  return SpendSoulStones(call.account, 100) ? 1 : kNoSoulStones;
}

// The attributes that all are born with, and what the answers of the interview add to them.
void TakeFromAnswers(DBGame_tb_player_stat& stat, const Call& call) {
  constexpr int32_t kBornWith = 5;
  stat.strength = stat.intelligence = stat.dexterity = stat.constitution = stat.wisdom = stat.luck = kBornWith;
  AddAnswers(stat, call);
}

Answer ResetStats(const Call& call) {
  DBGame_tb_player_stat& stat = *call.hero->stat;
  if (const int32_t code = PayForReset(call, stat.reset_count_stat); code != 1) return CodedResult(code);
  ++stat.reset_count_stat;
  // All of total_stat moves over into remain_stat: 40 and 3 become 0 and 43. The points are
  // counted there and not in the attributes, so these can be overwritten next.
  stat.remain_stat += std::exchange(stat.total_stat, 0);
  TakeFromAnswers(stat, call);
  return CodedResult(1, stat.ToMap());
}

Answer ResetPerks(const Call& call) {
  constexpr int32_t kNoPoints = -3;
  DBGame_tb_player_stat& stat = *call.hero->stat;
  // Asked before the payment, so that a hero with no points in perks neither pays nor uses up its
  // free reset.
  if (PointsInPerks(*call.hero) == 0) return CodedResult(kNoPoints);
  if (const int32_t code = PayForReset(call, stat.reset_count_perk); code != 1) return CodedResult(code);
  ++stat.reset_count_perk;
  // The perks stay in the hero's list with 0 points, and what each of them held can be spent
  // again.
  for (const auto& [id, perk] : call.hero->perks) stat.remain_skill_point += std::exchange(perk->point, 0);
  return CodedResult(1, stat.ToMap());
}

// What a reset with these answers would give: nothing is left to chance.
Answer RollStats(const Call& call) {
  // A row of its own, so no hero changes and the call needs none.
  DBGame_tb_player_stat stat;
  TakeFromAnswers(stat, call);
  return Result(stat.ToMap());
}

// ---- Upgrades ----

using Upgrades = DBGame_tb_player_upgrade;
// Ordered by upgrade id: the effect with key 1 raises move_speed_up, the one with key 9
// default_attack_speed_down. DrawUpgrade and BuyUpgrade index it with the id less 1, so another
// order would raise the wrong counter.
constexpr int32_t Upgrades::*kUpgradeSteps[] = {&Upgrades::move_speed_up,
                                                &Upgrades::offline_max_time_up,
                                                &Upgrades::offline_reward_up,
                                                &Upgrades::reinforce_success_ratio_up,
                                                &Upgrades::potion_effect_up,
                                                &Upgrades::food_effect_up,
                                                &Upgrades::mana_down,
                                                &Upgrades::skill_cool_down,
                                                &Upgrades::default_attack_speed_down};

// Any that has steps left; 0 when none has.
int32_t DrawUpgrade(World& world, const Upgrades& upgrades) {
  std::vector<int32_t> open;
  // The range check comes first, as a key outside 1 to 9 would reach beyond kUpgradeSteps.
  for (const auto* effect : Table_PlayerUpgrade_Effect::_list)
    if (effect->_key >= 1 && effect->_key <= std::ssize(kUpgradeSteps) &&
        upgrades.*kUpgradeSteps[effect->_key - 1] < effect->_max_step)
      open.push_back(effect->_key);
  return DrawOne(open, world.random);
}

// Buys one step of an upgrade that chance picks. Purchases with soul stones and with gold are
// counted apart, and each count sets the price of its own next purchase.
Answer BuyUpgrade(const Call& call) {
  constexpr int32_t kAtHighest = -1, kNoSoulStones = -2, kNoGold = -3, kBadChoice = -4, kLevelTooLow = -9;
  HeroRecord& hero = *call.hero;
  const bool uses_souls = call.Int("use_soul") == 1;
  // Exactly one of the two must be chosen: both or neither gives kBadChoice.
  if (uses_souls == (call.Int("use_gold") == 1)) return Result(kBadChoice);
  // A reference, so that the increment after the payment lands in the hero's row. With 4 bought so
  // far the price is that of row 5; if there is no such row, the end is reached.
  int32_t& bought = uses_souls ? hero.upgrade->level_soul : hero.upgrade->level_gold;
  const auto* price = Table_PlayerUpgrade_cost::GetItem(bought + 1);
  // Drawn before anything is spent, so a hero with no steps left is turned away without paying.
  const int32_t upgrade_id = DrawUpgrade(call.world, *hero.upgrade);
  if (!price || upgrade_id == 0) return Result(kAtHighest);
  if (hero.stat->level < price->_need_player_level) return Result(kLevelTooLow);
  if (uses_souls && !SpendSoulStones(call.account, price->_need_soul)) return Result(kNoSoulStones);
  if (!uses_souls && !SpendGold(call.world, hero, price->_need_gold)) return Result(kNoGold);
  ++bought;
  ++((*hero.upgrade).*kUpgradeSteps[upgrade_id - 1]);
  ++hero.guide_mission->mission_upgrade;
  return ValueMap{{"result", 1}, {"upgrade_id", upgrade_id}, {"upgrade", hero.upgrade->ToMap()}};
}

AT_START {
  AddCommands({
      {"/player/reset_stat", ForHero(ResetStats)},
      {"/player/reset_perk", ForHero(ResetPerks)},
      {"/player/stat_roll", RollStats},
      {"/player/upgrade_buy", ForHero(BuyUpgrade)},
  });
}

}  // namespace
}  // namespace server
