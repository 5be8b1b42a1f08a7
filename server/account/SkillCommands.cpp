// A hero's skills, its skill bar, and its perks.
#include "core/AtStart.h"
#include "data/lookups/Buffs.h"
#include "data/lookups/Quests.h"
#include "data/lookups/Skills.h"
#include "records/Quest.h"
#include "server/Command.h"
#include "server/rules/Bags.h"
#include "server/rules/NewHero.h"
#include "server/rules/Wealth.h"

using engine::ValueMap;

namespace server {
namespace {

// ---- The bar ----

std::vector<int32_t>& SkillBarOf(const HeroRecord& hero) { return hero.skill_quickslot.at(0)->slots; }

// Points into the stored bar itself, so writing through it changes the hero. A negative number
// becomes a huge size_t, so one comparison guards both ends: on a bar of 10, both -1 and 10 give
// null.
int32_t* FindBarSlot(const Call& call, std::string_view key) {
  std::vector<int32_t>& bar = SkillBarOf(*call.hero);
  const auto place = static_cast<size_t>(call.Int(key));
  return place < bar.size() ? &bar[place] : nullptr;
}

Answer PutSkillOnBar(const Call& call) {
  int32_t* slot = FindBarSlot(call, "quickslot_id");
  const int32_t skill_id = call.Int("skill_id");
  // The skill must be one that the hero has. 0 skips that test and empties the slot.
  if (!slot || (skill_id != 0 && std::ranges::count(call.hero->GetSkills(), skill_id) == 0)) return Result(0);
  *slot = skill_id;
  return Result(1);
}

Answer SwapSkillsOnBar(const Call& call) {
  int32_t* from = FindBarSlot(call, "quickslot_id_from");
  int32_t* to = FindBarSlot(call, "quickslot_id_to");
  if (!from || !to) return Result(0);
  std::swap(*from, *to);
  return Result(1);
}

Answer TakeSkillOffBar(const Call& call) {
  int32_t* slot = FindBarSlot(call, "slot_no");
  if (slot) *slot = 0;
  return Result(slot ? 1 : 0);
}

Answer EmptySkillBar(const Call& call) {
  // The slots are set to 0 but stay, since the length of the bar decides which places FindBarSlot
  // accepts.
  std::ranges::fill(SkillBarOf(*call.hero), 0);
  return Result(1);
}

// ---- Books ----

std::shared_ptr<DBGame_tb_player_skill> FindLearnt(const HeroRecord& hero, int32_t group) {
  // Each level of a skill is a row with its own key, and the levels share one _base. Comparing
  // groups therefore finds the skill at whatever level the hero has it.
  for (const auto& skill : hero.skills) {
    const auto* row = Table_Skill_Base::GetItem(skill->skill_id);
    if (row && row->_base == group) return skill;
  }
  return nullptr;
}

// A book teaches its skill, or the next level of it.
Answer ReadBook(const Call& call) {
  constexpr int32_t kNoBook = -1, kMastered = -2, kLevelTooLow = -3, kDemands = -5, kLacksGold = -6, kOtherClass = -8;
  HeroRecord& hero = *call.hero;
  BagRow* row = FindFilled(hero, call.Int("inven_uid"));
  // Each lookup needs the one before it, so an empty row, an item that is no skill book and a book
  // whose skill has no row all end in kNoBook.
  const auto* book = row ? Table_Item_SkillBook::GetItem(row->item_id) : nullptr;
  const auto* first = book ? Table_Skill_Base::GetItem(book->_skill_key) : nullptr;
  if (!first) return Result(kNoBook);
  if (!IsForClass(book->_key, hero.player_class)) return Result(kOtherClass);
  if (hero.stat->level < book->_need_level) return Result(kLevelTooLow);
  if (!MeetsNeeds(*Table_Item_Base::GetItem(book->_key), StatsOf(*hero.stat))) return Result(kDemands);

  auto skill = FindLearnt(hero, first->_base);
  // The levels of a skill have consecutive keys. A hero with 2003 goes on to 2004; if that row is
  // missing or belongs to another _base, 2003 was the last level. A skill not yet learnt starts
  // with the book's own.
  const auto* next = skill ? Table_Skill_Base::GetItem(skill->skill_id + 1) : first;
  if (!next || next->_base != first->_base) return Result(kMastered);
  const auto* active = Table_Skill_Active::GetItem(next->_key);
  // A skill without a row among the active ones costs nothing. Gold is asked for last, so that no
  // refusal uses up the book or the gold.
  if (!SpendGold(call.world, hero, active ? active->_need_cost : 0)) return Result(kLacksGold);

  row->Consume(1);
  if (skill) {
    // The bar holds skill ids, so it has to follow to the new level. This must happen while
    // skill_id is still the old one, or the old level would stay on the bar.
    std::ranges::replace(SkillBarOf(hero), skill->skill_id, next->_key);
    skill->skill_id = next->_key;
    skill->skill_level = next->_level;
  } else {
    skill = AddSkill(call.world, hero, next->_key, next->_level);
  }
  ++hero.guide_mission->mission_learn_skill;
  NoteService(hero, EQuestType::Skill_Learn);
  // Success is the id of the hero's record, not of the skill; the refusals are all below zero.
  return Result(skill->id);
}

// ---- Perks. Only those with points are stored; the client gets a record for every one. ----

using Perk = Table_Perk::Values;

// Gives a copy, so a change to it reaches the hero only if it is stored, as SpendPerkPoint does. A
// perk that is not stored gets a fresh record with its ids filled in.
DBGame_tb_player_perk PerkRecord(const HeroRecord& hero, int32_t perk_id) {
  if (const auto stored = hero.perks.Find(perk_id)) return *stored;
  DBGame_tb_player_perk blank;
  blank.id = blank.perk_id = perk_id;
  blank.player_id = hero.id;
  return blank;
}

engine::ValueList ListPerks(const HeroRecord& hero) {
  engine::ValueList perks;
  for (const auto* tree : PerkTrees())
    for (const Perk* perk : PerksOfTree(tree->_key)) perks.push_back(PerkRecord(hero, perk->_key).ToMap());
  return perks;
}

// 1 if the perk can take a point; else the code of the refusal.
int32_t CheckPerk(const HeroRecord& hero, const Perk& perk) {
  constexpr int32_t kRuledOut = 0, kMastered = -1, kLacksPoints = -2, kLacksParent = -3;
  // A key without a row counts as not mastered.
  const auto is_mastered = [&](int32_t key) {
    const Perk* row = Table_Perk::GetItem(key);
    return row && PerkRecord(hero, key).point >= row->_max_point;
  };
  // Perks with the same _sub_group shut each other out: once one has a point, its rivals can take
  // none, though it can take more itself. The perk is told from its rivals by address, so it must
  // be the table's own row and not a copy.
  const auto is_rival = [&](const Perk* other) {
    return other != &perk && other->_sub_group == perk._sub_group && PerkRecord(hero, other->_key).point > 0;
  };
  const auto* tree = Table_Perk_Group::GetItem(perk._group);
  if (!tree || !tree->_use || std::ranges::any_of(PerksOfTree(perk._group), is_rival)) return kRuledOut;
  if (is_mastered(perk._key)) return kMastered;
  // A perk whose parents are all 0 demands none. Otherwise one mastered parent is enough, even if
  // it names several.
  if (std::ranges::max(perk._parent) != 0 && std::ranges::none_of(perk._parent, is_mastered)) return kLacksParent;
  return hero.stat->remain_skill_point > 0 ? 1 : kLacksPoints;
}

Answer SpendPerkPoint(const Call& call) {
  HeroRecord& hero = *call.hero;
  const Perk* perk = Table_Perk::GetItem(call.Int("perk_id"));
  // A perk that is not in the table gets 0, the same answer as one that is ruled out.
  if (const int32_t code = perk ? CheckPerk(hero, *perk) : 0; code != 1) return Result(code);
  // The record is stored anew each time, so the first point, for which nothing was stored, goes
  // the same way as later ones.
  const auto record = std::make_shared<DBGame_tb_player_perk>(PerkRecord(hero, perk->_key));
  hero.perks.Set(perk->_key, record);
  ++hero.guide_mission->mission_perk;
  // Both counts change while the answer is built, and it tells them as they are afterwards: 3
  // points left and a perk at 1 become 2 and 2. CheckPerk has seen to it that there is a point to
  // spend, so the remainder does not fall below 0.
  return ValueMap{{"result", 1}, {"remain_perk_point", --hero.stat->remain_skill_point}, {"point", ++record->point}};
}

AT_START {
  AddCommands({
      {"/skill/set_quickslot", ForHero(PutSkillOnBar)},
      {"/skill/swap_quickslot", ForHero(SwapSkillsOnBar)},
      {"/skill/reset_skillquickslot", ForHero(TakeSkillOffBar)},
      {"/skill/resetall_skillquickslot", ForHero(EmptySkillBar)},
      {"/skill/read_skillbook", ForHero(ReadBook)},
      {"/perk/use_perk_point", ForHero(SpendPerkPoint)},
  });
  Whenever().loading.Add([](World&, HeroRecord& hero, ValueMap& map) { map["perks"] = ListPerks(hero); });
}

}  // namespace
}  // namespace server
