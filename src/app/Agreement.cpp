#include "app/Agreement.h"

#include "data/GlobalData.h"
#include "engine/value/TextFormat.h"
#include "game/items/inventory/Inventory.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Item.h"
#include "records/Player.h"
#include "server/LocalServer.h"

namespace {

// What a hero has, in words, by what it is.
using Belongings = std::map<std::string, std::string>;

Belongings CountsOf(const DBGame_tb_player& hero, const DBGame_tb_account& account) {
  return {{"gold", std::to_string(hero.gold)},
          {"soul stones", std::to_string(account.Cash())},
          {"level", std::to_string(hero.stat->level)},
          {"experience", std::to_string(hero.stat->exp)}};
}

std::string StackText(int32_t item_id, int32_t count, const DBGame_tb_item_option* options, bool vested) {
  if (item_id == 0) return "nothing";
  const int32_t level = options ? options->reinforce_level : 0;
  return engine::Format("{0} x item {1}{2}{3}", count, item_id, level > 0 ? engine::Format(" +{0}", level) : "",
                        vested ? ", bound" : "");
}

std::string RowName(int32_t id) { return "row " + std::to_string(id); }

Belongings BelongingsOfClient(const GlobalData& global) {
  Belongings all = CountsOf(*global._selected_player, *global._database->account);
  const auto add = [&](const auto& slots) {
    for (const auto& slot : slots)
      all[RowName(slot->_id)] =
          StackText(slot->ItemKey(), slot->_item_count, slot->_itemInfo ? slot->_itemInfo->_raw_options.get() : nullptr,
                    slot->_vested);
  };
  add(Inventory::Instance().pEquipSlots());
  add(Inventory::Instance().pInvenSlots());
  return all;
}

Belongings BelongingsOnServer(server::World& world, const DBGame_tb_player& hero) {
  Belongings all = CountsOf(hero, *world.AccountOf(hero).record);
  const auto add = [&](const auto& rows) {
    for (const auto& [id, row] : rows)
      all[RowName(id)] = StackText(row->item_id, row->item_count, row->item_options.get(), row->vested);
  };
  add(hero.equipment);
  add(hero.inventory);
  return all;
}

}  // namespace

std::string DifferencesFromServer(server::LocalServer& server) {
  const GlobalData& global = GlobalData::Instance();
  if (!global._selected_player || !global._selected_player->stat || !global._database->account) return {};
  Belongings here = BelongingsOfClient(global), there;
  server.Visit([&, id = global._selected_player->id](server::World& world) {
    if (const DBGame_tb_player* hero = world.PeekHero(id)) there = BelongingsOnServer(world, *hero);
  });
  std::string differences;
  for (const auto& [what, value] : there)
    if (here[what] != value)
      differences += engine::Format("\n  {0}: {1} here, {2} on the server", what, here[what], value);
  return differences;
}
