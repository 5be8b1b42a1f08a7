/*
 * Picks tutorial lines by scene, in table order, and a random loading tip, both turned into text
 * through the string table.
 */
#include "data/lookups/Tutorial.h"

#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "tables/Tutorial.h"

std::vector<std::string> TutorialTalk(int32_t scene) {
  std::vector<std::string> lines;
  for (const auto* row : Table_Tutorial_Talk::_list) {
    if (row->_scene == scene) lines.push_back(TableManager::GetString(row->_talk));
  }
  return lines;
}

std::string DrawTip(engine::Random& random) {
  const auto& tips = Table_Tip::_list;
  // The check for an empty table comes first, as there would be no row to draw.
  return tips.empty() ? "" : TableManager::GetString(tips[random.Below(tips.size())]->_tips);
}
