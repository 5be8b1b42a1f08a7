/*
 * Turns what a run has brought into experience, gold and statistics. Kills are added up without
 * bonuses in Earnings; Pay then works out the hero's bonuses once, credits the totals and counts
 * the kills. WithBonus does the same for single finds of gold, so such gold must not go through
 * Pay too, or its bonus would count twice. RecordClear deals with the clear itself and pays
 * nothing.
 */
#include "server/stages/Earnings.h"

#include "data/lookups/Equipment.h"
#include "data/records/ClearCounters.h"
#include "data/records/ItemOptions.h"
#include "engine/value/Numbers.h"
#include "records/Item.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "records/Stage.h"
#include "server/guilds/Guild.h"
#include "server/rewards/SeasonPass.h"
#include "server/rules/Buffs.h"
#include "server/rules/Wealth.h"
#include "server/stages/Mine.h"

namespace server {
namespace {

// Fractions that come on top: 0.3 is 30 % more.
struct Bonus {
  float exp = 0, gold = 0;
};

// What the options of a worn piece give; they are kept in thousandths.
float OptionOf(const DBGame_tb_item_option& piece, EEquipOption kind) {
  // Adds whole thousandths and divides once at the end: options of 100 and 50 make 0.15. Options
  // without a table row are passed over.
  const auto sum = [kind](const auto& options) {
    int32_t thousandths = 0;
    for (const auto& option : options)
      if (option->_tableInfo && option->_tableInfo->_equip_option == kind) thousandths += option->_value;
    return static_cast<float>(thousandths) / 1000;
  };
  // Either the piece's own curse or a curse rune is enough, and having both does not apply the
  // factor twice. It touches the ordinary options only; those from production keep their full
  // value.
  const bool is_cursed =
      piece.cursed > 0 || (piece.runes && (piece.runes->HasRune(kCurseRune) || piece.runes->HasRune(kStrongCurseRune)));
  return (piece.options ? sum(piece.options->options) * (is_cursed ? kCurseFactor : 1) : 0) +
         (piece.produce_options ? sum(piece.produce_options->produceOptions) : 0);
}

// All sources are added up, not multiplied: 0.1 from the guild, 0.15 from a piece and a boost of
// 50 percent make 0.75.
Bonus BonusOf(const World& world, const HeroRecord& hero, const StageClear& clear) {
  Bonus bonus{GuildSkillBonus(world, hero, EGuildSkill::Experience), GuildSkillBonus(world, hero, EGuildSkill::Gold)};
  for (const auto& [id, place] : hero.equipment) {
    if (place->item_id == 0 || !place->item_options) continue;
    bonus.exp += OptionOf(*place->item_options, EEquipOption::ExpRate);
    bonus.gold += OptionOf(*place->item_options, EEquipOption::GoldRate);
  }
  bonus.exp += static_cast<float>(ExpBoostPercent(world, hero)) / 100;
  bonus.gold += static_cast<float>(GoldBoostPercent(world, hero)) / 100;
  // The ratio is a factor on the whole reward, so 1 is taken off to leave the part on top: 1.5
  // adds 0.5. Outside the mine, or without a row for the stage, nothing is added.
  if (const auto* upgrade = clear.dungeon_id == kMineId ? MineUpgradeOf(world, hero, clear.stage_no) : nullptr) {
    bonus.exp += upgrade->_reward_ratio - 1;
    bonus.gold += upgrade->_reward_ratio - 1;
  }
  return bonus;
}

// Rounds to the nearest whole number: a share of 0.3 of 250 is 75.
int32_t ShareOf(int32_t amount, float share) { return engine::ToInt32(std::round(static_cast<float>(amount) * share)); }

}  // namespace

void Earnings::AddKill(const Bounty& bounty) {
  ++(bounty.rank == Rank::Boss    ? clear.boss_kills
     : bounty.rank == Rank::Elite ? clear.elite_kills
                                  : clear.normal_kills);
  exp += bounty.exp;
  gold += bounty.gold;
}

Item WithBonus(const World& world, const HeroRecord& hero, const StageRow& stage, Item find) {
  // BonusOf reads only the dungeon and the stage from the clear, so the kill counts can stay
  // unset.
  if (find.id == kGold)
    find.count += ShareOf(find.count, BonusOf(world, hero, {stage._dungeon_id, stage._stage_no}).gold);
  return find;
}

DBGame_DungeonClear_Result Pay(World& world, HeroRecord& hero, const Earnings& earnings) {
  const Bonus bonus = BonusOf(world, hero, earnings.clear);
  DBGame_DungeonClear_Result result;
  // The client gets the plain experience and the bonus apart as well as their sum; for gold it
  // gets just the sum.
  result.exp_monster = earnings.exp;
  result.exp_bonus = ShareOf(earnings.exp, bonus.exp);
  result.exp = result.exp_monster + result.exp_bonus;
  result.gold = earnings.gold + ShareOf(earnings.gold, bonus.gold);
  result.level = AddExperience(hero, result.exp);
  AddGold(world, hero, result.gold);

  DBGame_tb_player_playing_stat& done = world.Book<Lifetime>(hero).done;
  done.stat_monster_kill += earnings.clear.normal_kills;
  done.stat_elitemonster_kill += earnings.clear.elite_kills;
  done.stat_boss_kill += earnings.clear.boss_kills;
  return result;
}

void RecordClear(World& world, HeroRecord& hero, const StageClear& clear) {
  hero.SetClearStage(clear.dungeon_id, clear.stage_no, 0);
  // Makes no record, but dates the one that is there for this stage once SetClearStage has run.
  for (const auto& record : hero.stage_clears)
    if (record->dungeon_id == clear.dungeon_id && record->stage_no == clear.stage_no)
      record->last_clear_date_unix = world.clock.Now();
  CountClearForQuests(hero, clear);
  CountClearForMissions(hero, clear);
  // Counts the clear once, however many bosses fell in it; the kills themselves are counted by
  // Pay.
  if (clear.boss_kills > 0) ++hero.guide_mission->mission_boss_dungeon_clear;
  if (IsFieldId(clear.dungeon_id)) ++world.Book<Lifetime>(hero).done.stat_field_clear;
  if (IsDungeonId(clear.dungeon_id)) ++world.Book<Lifetime>(hero).done.stat_dungeon_clear;
  CountClearForSeason(world, hero);
}

}  // namespace server
