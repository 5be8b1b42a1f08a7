/*
 * Completes guild records after reading and puts guild news into words. The depot records can be
 * built from a list, of which only the first entry is used. GetNews finds the text for a news
 * type, takes the values that this text needs from the JSON of the news, and lets the string table
 * join them.
 */
#include "records/Guild.h"

#include "core/EditorDebug.h"
#include "data/records/RecordReader.h"
#include "data/tables/TableManager.h"
#include "engine/core/Engine.h"
#include "engine/text/Markup.h"
#include "tables/Guild.h"

void DBGame_tb_guild::ReadRest(const engine::ValueMap& dic) {
  guild_password = TextOf(dic, "guild_password");
  constexpr double kFreshSeconds = 60;
  // A point in time, not a duration: read at 100 seconds, the record gets 160.
  tick_for_update = static_cast<float>(engine::Engine::Current().clock.real_time + kFreshSeconds);
}

// Gives null for an empty list, which the constructors below pass on to the ones that take a map.
static const engine::ValueMap* FirstMap(const engine::ValueList& list) {
  return list.empty() ? nullptr : list.front().Map();
}
DBGame_tb_guild_supplydepot::DBGame_tb_guild_supplydepot(const engine::ValueList& list)
    : DBGame_tb_guild_supplydepot(FirstMap(list)) {}
DBGame_tb_guild_supplydepot_member::DBGame_tb_guild_supplydepot_member(const engine::ValueList& list)
    : DBGame_tb_guild_supplydepot_member(FirstMap(list)) {}

bool DBGame_tb_guild_skill::IsValid() const { return skill_level >= 1 && remain_sec > 0; }

// The order of the names in a line is the order in which the text gets its values. Type 23 fills
// text 2227 with master_name, then player_name, and a blank third. A type without a line gives an
// empty string.
std::string DBGame_tb_guild_news::GetNews() const {
  struct Line {
    int32_t type, text;
    // Places without a name are null, and value_of turns them into blanks without a warning.
    std::array<const char*, 3> values;
  };
  static constexpr Line kLines[] = {
      {10, 2223 /* founded */, {"member_name", "guild_name"}},
      {20, 2224 /* would like to join */, {"player_name"}},
      {21, 2225 /* has joined */, {"player_name"}},
      {22, 2226 /* has left */, {"player_name"}},
      {23, 2227 /* took in */, {"master_name", "player_name"}},
      {24, 2228 /* turned down */, {"master_name", "player_name"}},
      {25, 2229 /* sent away */, {"master_name", "player_name"}},
      {30, 2231 /* gave marks */, {"member_name", "point"}},
      {40, 2230 /* filled the lanterns */, {"member_name"}},
      {50, 2232 /* gave the rank */, {"member_name1", "member_name2", "grade"}},
      {60, 2233 /* called down */, {"member_name", "skill_id"}},
      {70, 2234 /* reached level */, {"guild_level"}},
      {100, 2235 /* supply box opened */, {}},
  };
  const auto* line =
      std::find_if(std::begin(kLines), std::end(kLines), [&](const Line& each) { return each.type == news_type; });
  if (line == std::end(kLines)) return {};

  // News that is not valid JSON becomes an empty value, so each name then logs a warning and gives
  // a blank.
  const engine::Value parsed = engine::ReadJson(news).value_or(engine::Value());
  const auto value_of = [&](const char* key) -> std::string {
    if (!key) return {};
    const engine::Value* value = parsed.Map() ? parsed.Map()->Find(key) : nullptr;
    if (!value) EditorDebug::LogWarning("guild news " + std::to_string(id) + " has no " + key);
    // Members choose their names, and the line is shown with its tags.
    if (!value || key != std::string_view("skill_id")) return value ? engine::EscapeMarkup(value->ToText()) : "";
    // The id of a skill is replaced by its name from the table, or by a blank when it has no row.
    const auto* skill = Table_Guild_GuildSkill::GetItem(AsInt32(*value));
    return skill ? skill->_name : std::string();
  };
  const auto& values = line->values;
  return TableManager::GetString(line->text, value_of(values[0]), value_of(values[1]), value_of(values[2]));
}
