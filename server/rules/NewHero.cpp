/*
 * Checks names for heroes and guilds, and makes up a new hero: his records, first skills and the
 * strengths that interview answers bring. AddNewHero fills the records and enters the hero into
 * the world; AddInbornSkills then works on such a hero, teaching through AddSkill. AddAnswers and
 * AddAnswersOfClass differ only in how they choose rows of the character table, and both add them
 * up through AddAnswer.
 */
#include "server/rules/NewHero.h"

#include "core/text/UtilsText.h"
#include "data/lookups/Collection.h"
#include "data/lookups/Skills.h"
#include "data/records/NewRecords.h"
#include "engine/value/Unicode.h"
#include "records/Item.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "server/Command.h"
#include "tables/Character.h"
#include "tables/Production.h"

namespace server {

// Whether players would take somebody of that name for one of those who run the game.
static bool SoundsOfficial(std::string_view name) {
  static const std::string kGameMaster = Utils::Skeleton("gamemaster");
  static const std::set<std::string> kTitles{Utils::Skeleton("gm"), Utils::Skeleton("admin"),
                                             Utils::Skeleton("administrator"), Utils::Skeleton("moderator"),
                                             Utils::Skeleton("system")};
  // A title counts only as a word of its own, so "Gmelin" passes where "gm" does not. The words
  // are also joined without their separators, so that "game.master" is still found in one piece.
  std::string letters;
  for (std::string_view rest = name; !rest.empty();) {
    const std::string_view word = rest.substr(0, rest.find_first_of(" '_.-"));
    if (kTitles.contains(Utils::Skeleton(word))) return true;
    letters += word;
    // The one more is the separator; the last word has none, and remove_prefix must not go past
    // the end.
    rest.remove_prefix(std::min(word.size() + 1, rest.size()));
  }
  return Utils::Skeleton(letters).find(kGameMaster) != std::string::npos;
}

bool IsFitName(std::string_view name, size_t longest) {
  static const engine::TextPattern kLetters(R"([\p{L}\p{N}][\p{L}\p{M}\p{N} '_.\-]*)");
  // UTF-8 needs four bytes at most for a code point, so the size alone turns away overlong input
  // before the costlier checks read it. The pattern lets a name end in a space; the comparison
  // with Trim does not.
  return name.size() <= 4 * longest && engine::TextLength(name) <= longest && engine::Trim(name) == name &&
         engine::RepairText(name) == name && kLetters.Matches(name) && !SoundsOfficial(name);
}

static void AddQuickslots(HeroRecord& hero) {
  constexpr int32_t kQuickslots = 5;
  for (int32_t place = 0; place < kQuickslots; ++place) {
    auto slot = std::make_shared<DBGame_tb_player_quickslot>();
    slot->id = place + 1;
    slot->player_id = hero.id;
    slot->slot_id = place;
    hero.quickslot.push_back(std::move(slot));
  }
}

static void OpenCollectionBook(HeroRecord& hero) {
  for (const CollectionLevel* level : Table_Encyclopedia_Main::_list) {
    // Rows of higher levels are passed over, as they would add more records for the same group.
    if (level->_level != 0) continue;
    hero.collection_stat.push_back(std::make_shared<DBGame_tb_player_collection_stat>());
    hero.collection_stat.back()->item_type = level->_group;
  }
}

HeroRecord& AddNewHero(World& world, Account& account, std::string name, EClass hero_class) {
  const auto hero = MakeNewHero(world.NextId(), std::move(name), hero_class);
  hero->stat->id = hero->stat->player_id = hero->id;
  // Without a row for level 2 the field keeps what MakeNewHero has put there.
  if (const auto* next = Table_Item_Production_Production_Level_Exp::GetItem(2))
    hero->stat->produce_exp_max = next->_exp;
  hero->guide_mission->mission_level = 1;
  AddQuickslots(*hero);
  OpenCollectionBook(*hero);
  world.AddHero(account, hero);
  return *hero;
}

std::shared_ptr<DBGame_tb_player_skill> AddSkill(World& world, HeroRecord& hero, int32_t skill_id, int32_t level) {
  auto skill = std::make_shared<DBGame_tb_player_skill>();
  skill->id = world.NextId();
  skill->player_id = hero.id;
  skill->skill_id = skill_id;
  skill->skill_level = level;
  return hero.skills.emplace_back(std::move(skill));
}

void AddInbornSkills(World& world, HeroRecord& hero) {
  const std::vector<int32_t> keys = InbornSkills(static_cast<EClass>(hero.player_class));
  // Each skill takes the next button in the order of the list. The hero must already have a first
  // set of buttons, with room for them all.
  for (size_t place = 0; const int32_t key : keys) {
    AddSkill(world, hero, key, 1);
    hero.skill_quickslot.front()->slots.at(place++) = key;
  }
}

static void AddAnswer(DBGame_tb_player_stat& stat, const Table_Character_Build::Values& row) {
  stat.strength += row._inc_str;
  stat.intelligence += row._inc_int;
  stat.dexterity += row._inc_dex;
  stat.wisdom += row._inc_wis;
  stat.constitution += row._inc_con;
  stat.luck += row._inc_luk;
}

void AddAnswers(DBGame_tb_player_stat& stat, const Call& call) {
  // Questions count from 0 in the table but from 1 in the call: the row of question 0 is compared
  // with "answer1".
  for (const auto* row : Table_Character_Build::_list)
    if (call.Int("answer" + std::to_string(row->_question_id + 1)) == row->_answer_id) AddAnswer(stat, *row);
}

void AddAnswersOfClass(DBGame_tb_player_stat& stat, EClass hero_class) {
  const auto weapon = hero_class == EClass::Wizard ? &Table_Character_Build::Values::_inc_int
                                                   : &Table_Character_Build::Values::_inc_str;
  std::map<int32_t, const Table_Character_Build::Values*> answers;
  for (const auto* row : Table_Character_Build::_list) {
    // A question seen for the first time starts with a null pointer, so its first row is taken
    // whatever it gives. Later ones must give strictly more: of 2, 3 and 3 the first 3 stays.
    const auto*& best = answers[row->_question_id];
    if (!best || row->*weapon > best->*weapon) best = row;
  }
  for (const auto& [question, answer] : answers) AddAnswer(stat, *answer);
}

}  // namespace server
