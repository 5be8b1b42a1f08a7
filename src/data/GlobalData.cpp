/*
 * Fills the shared state at the start and empties it in two depths: Clear replaces the database
 * and then does all that ClearPlayer does.
 */
#include "data/GlobalData.h"

#include "engine/storage/Settings.h"
#include "records/Database.h"
#include "records/Guild.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "records/Stage.h"

GlobalData::GlobalData() : _database(std::make_shared<Database>()), _userMarket(std::make_shared<UsersMarket>()) {
  if (const auto* settings = engine::Engine::Current().Peek<engine::Settings>()) {
    _encrypt_key2 = settings->Text("payload_key");
  }
}

void GlobalData::Clear() {
  // A new object, not an emptied one: whoever still holds the old pointer keeps the old records.
  _database = std::make_shared<Database>();
  ClearPlayer();
}

void GlobalData::ClearPlayer() {
  _selected_player = nullptr;
  _selected_dungeon = nullptr;
  _selected_parts.clear();
  _dic_loaded_guilds.Clear();
}
