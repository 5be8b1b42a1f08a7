/*
 * Looks up map objects and their buffs by kind, decides from completed quests whether an object is
 * shown, and lists the rooms and music of a region. Objects and buffs come from groupings kept
 * here, while regions are read from one table for the outdoor map and another for the rooms
 * inside.
 */
#include "data/lookups/MapObjects.h"

#include "data/lookups/Rows.h"
#include "data/records/RecordReader.h"
#include "data/tables/TableManager.h"
#include "engine/value/Json.h"
#include "engine/value/Unicode.h"

namespace {

RowGroups<Table_MapObject, &Table_MapObject::Values::_type> g_objects;
RowGroups<Table_MapObject_Buff, &Table_MapObject_Buff::Values::_type> g_object_buffs;

// Whether the last quest that `text` names is complete: [{"quest_id": 4010}]. None when it names none.
std::optional<bool> IsLastComplete(std::string_view text, const std::function<bool(int32_t)>& is_complete) {
  // Each entry that names a quest overwrites this, so for quests 4010 and 4020 only 4020 counts.
  // Blank or unreadable text leaves it empty, which callers tell apart from "not complete".
  std::optional<bool> complete;
  if (engine::Trim(text).empty()) return complete;
  const std::optional<engine::Value> quests = engine::ReadJson(text);
  const engine::ValueList* list = quests ? quests->List() : nullptr;
  if (!list) return complete;
  for (const engine::Value& entry : *list) {
    const engine::ValueMap* map = entry.Map();
    const engine::Value* quest = map ? map->Find("quest_id") : nullptr;
    if (quest) complete = is_complete(AsInt32(*quest));
  }
  return complete;
}

}  // namespace

const Table_MapObject::Values* FindMapObject(EMapObjectType type) { return g_objects.First(type); }

const std::string& NpcName(EMapObjectType npc) {
  // Takes the last row of the kind, whereas FindMapObject takes the first, so the two may differ.
  const auto& rows = g_objects[npc];
  return TableManager::GetString(rows.empty() ? 0 : rows.back()->_name);
}

const std::vector<const Table_MapObject_Buff::Values*>& BuffsOfMapObject(EMapObjectType type) {
  return g_object_buffs[type];
}

bool IsMapObjectShown(const Table_MapObject::Values& object, const std::function<bool(int32_t quest_id)>& is_complete) {
  // A denying quest decides alone: if one is named, the needed quest is not looked at. Without
  // either, the object is shown.
  if (const auto denied = IsLastComplete(object._deny_quest_complete, is_complete)) return !*denied;
  return IsLastComplete(object._need_quest_complete, is_complete).value_or(true);
}

std::vector<prefab> RegionRooms(int32_t region) {
  std::vector<prefab> rooms;
  const auto* outside = RowOf<Table_World>(region);
  if (!outside) return rooms;
  rooms.push_back(outside->_res);
  const auto* inside = RowOf<Table_World_Rooms>(region);
  for (size_t i = 0; inside && i < inside->_res.size(); ++i) {
    // Entries without a prefab are skipped, and later rooms move up.
    if (inside->_res[i] != prefab::None) rooms.push_back(inside->_res[i]);
  }
  return rooms;
}

sound RegionMusic(int32_t region, int32_t room) {
  if (room == 0) {
    const auto* outside = RowOf<Table_World>(region);
    return outside ? outside->_bgm : sound::None;
  }
  const auto* inside = RowOf<Table_World_Rooms>(region);
  // Inside rooms count from 1, so room 1 has entry 0; numbers outside the list give no music.
  const bool is_known = inside && room > 0 && room <= std::ssize(inside->_bgm);
  return is_known ? inside->_bgm[static_cast<size_t>(room - 1)] : sound::None;
}
