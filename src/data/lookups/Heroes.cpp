/*
 * Answers what the static tables know about heroes: names, interview questions, limits of levels
 * and upgrades, and hit points of ready-made characters. Each call reads the table rows afresh;
 * the one shared state is the grouping of rows by class. Most lookups fall back to 0 or an empty
 * result when a row is missing.
 */
#include "data/lookups/Heroes.h"

#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "records/Player.h"

namespace {

RowGroups<Table_Character_Class, &Table_Character_Class::Values::_class> g_classes;

}  // namespace

const std::string& HeroClassName(int32_t hero_class) {
  const auto* row = g_classes.First(hero_class);
  return TableManager::GetString(row ? row->_name : 0);
}

std::string RandomHeroName(engine::Random& random) {
  const auto* row = RowOf<Table_Create_Name>(random.Range(0, static_cast<int32_t>(Table_Create_Name::_list.size())));
  return row ? row->_name : "";
}

std::vector<HeroQuestion> HeroQuestions() {
  std::vector<HeroQuestion> questions;
  for (const auto* row : Table_Character_Build::_list) {
    auto question = std::find_if(questions.begin(), questions.end(),
                                 [&](const HeroQuestion& other) { return other.id == row->_question_id; });
    if (question == questions.end()) {
      // Inserting at end() appends, so questions keep the order of their first row; the returned
      // iterator stays valid even if the vector has moved.
      question = questions.insert(question, {row->_question_id, row->_question, {}});
    }
    question->answers.push_back(row);
  }
  return questions;
}

int32_t HighestHeroLevel() {
  // The last row counts as the highest, which holds only while the table ascends by key.
  return Table_Character_LevelExp::_list.empty() ? 0 : Table_Character_LevelExp::_list.back()->_key;
}

int32_t PointsInPerks(const DBGame_tb_player& player) {
  int32_t points = 0;
  for (const auto& [id, perk] : player.perks) points += perk->point;
  return points;
}

int32_t CountUpgradeSteps() {
  int32_t steps = 0;
  for (int32_t kind = 1; kind <= 9; ++kind) {
    const auto* upgrade = RowOf<Table_PlayerUpgrade_Effect>(kind);
    if (upgrade) steps += upgrade->_max_step;
  }
  return steps;
}

int32_t HighestUpgradeLevel(int32_t hero_level) {
  int32_t level = 0;
  for (const auto* row : Table_PlayerUpgrade_cost::_list) {
    // The last fitting row wins, not the largest key. With needs of 10, 20 and 30, a hero of level
    // 25 gets the second row's key.
    if (row->_need_player_level <= hero_level) level = row->_key;
  }
  return level;
}

int32_t PvpCharacterHp(const Table_FriendlyPVP_Character::Values& character) {
  const auto* hp = RowOf<Table_Status_Hero>(ETotalStatus::Tot_Hp);
  const float per_constitution = hp ? hp->_parms[0] : 0;
  // Fractions are dropped after adding: 2.5 per point, 3 points and 100 base give 107.
  return static_cast<int32_t>(
      std::floor(per_constitution * static_cast<float>(character._con) + static_cast<float>(character._hp)));
}
