/*
 * Turns the item of a player event into the option record that the rest of the game uses.
 * MakeItemOption copies the plain values and then builds three lists, for random options, produce
 * options and runes, whose entries come from MakeOption. The message is only read, and the caller
 * gets a new record.
 */
#include "net/messages/ItemMessage.h"

#include "data/records/ItemOptions.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "records/Item.h"

// Serves both option classes, since each has _tableInfo and _value. Runes are looked up in the
// same table as random options.
template <class Option>
static std::shared_ptr<Option> MakeOption(int32_t id, int32_t value) {
  auto option = std::make_shared<Option>();
  option->_tableInfo = Table_Item_Equipment_RandOption::GetItem(id);
  option->_value = value;
  return option;
}

std::shared_ptr<DBGame_tb_item_option> MakeItemOption(const PlayerEvent::ItemInfo& item) {
  auto options = std::make_shared<DBGame_tb_item_option>();
  options->att_min_phy = item.att_min_phy();
  options->att_max_phy = item.att_max_phy();
  options->att_min_mag = item.att_min_mag();
  options->att_max_mag = item.att_max_mag();
  options->def_phy = item.def_phy();
  options->def_mag = item.def_mag();
  options->hp = item.hp();
  options->mp = item.mp();
  options->reinforce_level = item.reinforce_level();
  options->set_id = item.set_id();
  options->reform = item.reform();
  options->ego_type = item.ego_type();
  options->ego_level = item.ego_level();
  options->status = item.status();
  options->feeling = item.feeling();
  options->skin_id = item.skin_id();
  options->maker = item.maker();
  options->is_sealed = item.sealed();
  options->rune_cost = item.rune_cost();

  // The three lists are made even when the message has no entries, so a reader finds an empty list
  // and not null.
  options->options = std::make_shared<ItemRandomOptionList>();
  for (const auto& each : item.options()) {
    options->options->options.push_back(MakeOption<ItemRandomOption>(each.id(), each.value()));
  }
  options->produce_options = std::make_shared<ItemProduceOptionList>();
  for (const auto& each : item.produce_options()) {
    options->produce_options->produceOptions.push_back(MakeOption<ItemRandomOption>(each.id(), each.value()));
  }
  options->runes = std::make_shared<DBRuneOptionList>();
  for (const auto& each : item.runes()) {
    options->runes->options.push_back(MakeOption<DBRuneOption>(each.id(), each.value()));
    // Only runes have this field, so it is set on the entry just added and not in MakeOption.
    options->runes->options.back()->_rune = each.rune();
  }
  return options;
}
