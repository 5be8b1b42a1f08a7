/*
 * Brings a new hero to the state that a level calls for: points spent, equipment worn, skills
 * learnt, stages cleared and lifetime counts to match. `Train` raises the level first, and the
 * steps after it read that level or spend the points in the hero's stat row. Perks are left to two
 * functions of their own, which callers run after `Train`. Both go through `LearnPerk` and draw on
 * one stock, `remain_skill_point`.
 */
#include "server/people/Training.h"

#include "data/lookups/Buffs.h"
#include "data/lookups/Skills.h"
#include "enums/Combat.h"
#include "records/Quest.h"
#include "records/Stage.h"
#include "server/rules/Bags.h"
#include "server/rules/Measure.h"
#include "server/rules/NewHero.h"
#include "server/rules/Wealth.h"
#include "tables/Stage.h"

namespace server {
namespace {

// Most points go into what the class fights with.
void SpendPoints(HeroRecord& hero, int32_t share_of_health) {
  DBGame_tb_player_stat& stat = *hero.stat;
  // `share_of_health` is a divisor and must not be 0. With 60 points and a share of 3, health gets
  // 20, speed 7, and the class's own attribute the remaining 33, so rounding loses no point.
  const int32_t points = std::exchange(stat.remain_stat, 0), health = points / share_of_health, speed = points / 8;
  stat.total_stat += points;
  stat.constitution += health;
  stat.dexterity += speed;
  (hero.player_class == static_cast<int32_t>(EClass::Wizard) ? stat.intelligence : stat.strength) +=
      points - health - speed;
}

void Equip(World& world, HeroRecord& hero) {
  // Empties the bags, so anything a hero is to keep must be given after `Train`.
  for (const auto& [id, row] : hero.inventory) row->Discard();
  for (const auto& [id, place] : hero.equipment) {
    const auto* best = BestEquipment(KindWornAt(place->equip_id), MeasureOf(hero));
    if (!best) continue;
    Item item = MakeItem(world.random, best->_key);
    item.vested = true;
    // Level 60 gives 3 to 5; below level 12 it is 0.
    item.options->reinforce_level = world.random.RangeInclusive(hero.stat->level / 20, hero.stat->level / 12);
    PutInto(*place, item);
    Collect(hero, item.id, 1);
  }
}

// The class's own skills, the newest of them on the bar. Inborn ones are known before they can be used.
void LearnSkills(World& world, HeroRecord& hero) {
  std::vector<int32_t>& bar = hero.skill_quickslot.front()->slots;
  const std::vector<int32_t> inborn = InbornSkills(static_cast<EClass>(hero.player_class));
  size_t place = 0;
  for (const auto* book : Table_Item_SkillBook::_list) {
    const int32_t levels_since = hero.stat->level - book->_need_level;
    if (Table_Item_Base::GetItem(book->_key)->_class != hero.player_class) continue;
    if (levels_since < 0 && std::ranges::count(inborn, book->_skill_key) == 0) continue;
    // One skill level for every ten hero levels since the book: 25 levels later gives 3. An inborn
    // skill that is still ahead has a negative count and is held at 1.
    const auto* row = FindSkillLevel(book->_skill_key, std::clamp(1 + levels_since / 10, 1, kSkillLevels));
    if (!row) continue;
    AddSkill(world, hero, row->_key, row->_level);
    // The place wraps round, so once the bar is full, later books overwrite the earliest ones.
    // Skills known ahead of their level stay off it.
    if (levels_since >= 0 && row->_skillType == ESkillType::Active) bar[place++ % bar.size()] = row->_key;
  }
  hero.guide_mission->mission_learn_skill = static_cast<int32_t>(hero.skills.size());
}

void LearnPerk(HeroRecord& hero, const Table_Perk::Values& row) {
  int32_t& left = hero.stat->remain_skill_point;
  if (left < 1 || hero.perks.Find(row._key)) return;
  auto perk = std::make_shared<DBGame_tb_player_perk>();
  perk->id = perk->perk_id = row._key;
  perk->player_id = hero.id;
  // Puts in as much as the perk takes or the stock holds: with a maximum of 5 and 3 left, it gets
  // 3.
  perk->point = std::min(row._max_point, left);
  left -= perk->point;
  hero.guide_mission->mission_perk += perk->point;
  hero.perks.Set(perk->perk_id, perk);
}

void ClearStages(HeroRecord& hero, DBGame_tb_player_playing_stat& done) {
  for (const auto* stage : Table_Stage_Stage::_list) {
    const EDungeonType type = Table_Stage_Dungeon::GetItem(stage->_dungeon_id)->_type;
    const bool is_on_the_road =
        type == EDungeonType::Field || type == EDungeonType::Dungeon || type == EDungeonType::Quest;
    if (!is_on_the_road || stage->_cover_level >= hero.stat->level) continue;
    // A stage without rounds still counts as cleared once.
    const int32_t clears = std::max(stage->_stage_clear_round, 1);
    for (int32_t left = clears; left > 0; --left) hero.SetClearStage(stage->_dungeon_id, stage->_stage_no, 0);
    (type == EDungeonType::Field ? done.stat_field_clear : done.stat_dungeon_clear) += clears;
  }
  // Estimated from the clears: 10 field and 8 dungeon clears make 270 monsters, 8 elites and 2
  // bosses.
  done.stat_monster_kill = 15 * (done.stat_field_clear + done.stat_dungeon_clear);
  done.stat_elitemonster_kill = done.stat_dungeon_clear;
  done.stat_boss_kill = done.stat_dungeon_clear / 4;
}

}  // namespace

// The first tree stays untouched, for the player to try out.
void LearnAnyPerk(World& world, HeroRecord& hero) {
  const auto trees = PerkTrees();
  if (trees.size() < 2) return;
  // The added 1 skips the first tree: of four, the draw falls on index 1 to 3.
  LearnPerk(hero, *PerksOfTree(trees[1 + world.random.Below(trees.size() - 1)]->_key).front());
}

void LearnSignOfClass(HeroRecord& hero) {
  // Remembers only the group just seen, so the perks of a group must stand together in the tree.
  // For groups 1, 1, 2 the first and the third perk are learnt.
  int32_t learnt = -1;  // of each of its groups, only one perk can be had
  for (const auto* perk : PerksOfTree(PerkTreeOfClass(hero.player_class)))
    if (std::exchange(learnt, perk->_sub_group) != perk->_sub_group) LearnPerk(hero, *perk);
}

void Train(World& world, HeroRecord& hero, int32_t level, int32_t share_of_health) {
  // Must come first: the choice of equipment, skills and stages below depends on the new level.
  RaiseToLevel(hero, level);
  SpendPoints(hero, share_of_health);
  Equip(world, hero);
  LearnSkills(world, hero);
  ClearStages(hero, world.Book<Lifetime>(hero).done);
  hero.tutorial_complete = true;
  std::ranges::fill(hero.tutorial, HeroRecord::TUTORIAL_COMPLETE);
}

}  // namespace server
