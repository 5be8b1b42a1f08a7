/*
 * Shows the maps in a set of dungeon records and passes taps outwards. An entrance sums its
 * records up in a line of text, while the list page makes a row for each record of an entrance and
 * hands the tapped row's record to eventClickDungeon. A row fills itself in OnStarted, so its
 * record must be set between its creation and that call.
 */
#include "ui/spare/OlderMaps.h"

#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "records/Player.h"
#include "records/Stage.h"
#include "ui/framework/Rows.h"
#include "ui/framework/UISound.h"
#include "ui/stages/lobby/Lobby.h"

REGISTER_COMPONENT(UIDungeonEnterancePoint);
OPERATIONS(UIDungeonEnterancePoint, OnClick_ShowDungeonMapList);
REGISTER_COMPONENT(UIDungeonEnterancePointOld);
REGISTER_COMPONENT(MyDungeonItem);
OPERATIONS(MyDungeonItem, OnClick_Item);
REGISTER_COMPONENT(UIDungeonMapList);

void UIDungeonEnterancePoint::Init() {
  if (dungeon_id != 0) _text_enterance_name->SetText(StageRules::DungeonName(dungeon_id));
  if (_dungeon_maps.empty()) return _text_desc->SetText(TableManager::GetString(524 /* No maps yet */));
  const bool has_boss = std::ranges::any_of(_dungeon_maps, [](const auto& map) { return !map->Boss().empty(); });
  // Three maps, one of them with a boss, give the text for 3 with the boss remark joined on.
  _text_desc->SetText(TableManager::GetString(522 /* {0} maps */, _dungeon_maps.size()) +
                      (has_boss ? TableManager::GetString(523 /* , boss sighted */) : ""));
}

void UIDungeonEnterancePoint::OnClick_ShowDungeonMapList() {
  PlayButtonSound();
  if (eventClick) eventClick(*this);
}

void MyDungeonItem::OnStarted() {
  if (!_dungeon_map) return EditorDebug::Log("no dungeon");
  const auto* stage = RowOf<Table_Stage_Stage>(_dungeon_map->map_id);
  if (!stage) return;
  const std::string level = std::to_string(_dungeon_map->dungeon_level);
  // The text 511 has to open the colour tag that is closed here behind the level.
  _text_map_name->SetText(TableManager::GetString(511 /* No., in gold */) + level + "</color>  " +
                          TableManager::GetString(stage->_stage_name));
  _text_map_level->SetText(level);
  _boss_icon->SetActive(!_dungeon_map->Boss().empty());
  _text_boss_name->SetText(TableManager::GetString(512 /* Boss */));
  ShowDifficulty(stage->_difficulty);
  for (const auto& reward : _dungeon_map->Rewards()) _grid_rewards_parent->Add(reward->id, reward->count);
}

void MyDungeonItem::ShowDifficulty(EDungeonDifficulty difficulty) {
  static constexpr Color kNameColors[] = {{0, 1, 0}, {1, 1, 0}, {1, 1, 1}, {1, 0, 0}, {1, 0, 1}};
  // The value is both the number of lit stars and, less one, the index of the colour. A 2 makes
  // the name yellow and greys the stars from the third on. Anything outside 1 to 5 would miss the
  // table, so name and stars are left as they are.
  const auto stars = static_cast<size_t>(difficulty);
  if (stars < 1 || stars > std::size(kNameColors)) return;
  _text_map_name->color = kNameColors[stars - 1];
  for (size_t i = stars; i < _image_stars.size(); ++i) _image_stars[i]->color = {0.5f, 0.5f, 0.5f};
}

void MyDungeonItem::OnClick_Item() {
  PlayButtonSound();
  if (eventClick) eventClick(*this);
}

void UIDungeonMapList::Init(const UIDungeonEnterancePointOld& entrance) {
  // Removes the rows of an earlier call, which would otherwise stay above the new ones.
  ClearRows(_item->object());
  for (const auto& map : entrance._dungeon_maps) {
    MyDungeonItem& item = AddRow(*_item);
    item._dungeon_map = map;
    item.eventClick = [this](MyDungeonItem& chosen) {
      // The listener is looked up at the tap, so it may be set after Init.
      if (eventClickDungeon) eventClickDungeon(chosen._dungeon_map);
    };
  }
  Lobby::ScrollTo(*_list, 1);
}
