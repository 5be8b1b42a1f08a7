/*
 * Builds the records of a beginner in memory: a hero, an account and the list of servers.
 * MakeNewHero fills the parts that a default player already has, then adds those that it lacks.
 * Row ids run on from one collection to the next, so the equipment has to be filled before the
 * first bag. The start values come from the tables where there is a row for them.
 */
#include "data/records/NewRecords.h"

#include "enums/Combat.h"
#include "records/Account.h"
#include "records/Channel.h"
#include "records/Item.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "records/Shop.h"
#include "records/Stage.h"
#include "tables/Character.h"
#include "tables/Equipment.h"

namespace {

constexpr int32_t kFirstVillage = 10000;
constexpr int32_t kBagsAtFirst = 5, kSlotsInBag = 18;
constexpr int32_t kEquipmentPlaces = 9;

void FillStat(DBGame_tb_player_stat& stat) {
  stat.level = stat.produce_level = 1;
  // Without a row for level 1 the bar still gets a length, 100, so that exp_max is not left unset.
  const auto* level = Table_Character_LevelExp::GetItem(1);
  stat.exp_max = level ? level->_need_exp : 100;
  stat.strength = stat.intelligence = stat.dexterity = stat.constitution = stat.wisdom = stat.luck = 5;
  stat.remain_stat = 3;
}

// The first part of each kind that the tailor offers.
void FillDeco(DBGame_tb_player_deco& deco) {
  int32_t* const places[] = {&deco.deco1, &deco.deco2, &deco.deco3, &deco.deco4, &deco.deco5, &deco.deco6, &deco.deco7};
  for (const auto* part : Table_Character_Customizing::_list) {
    // The subtraction is unsigned, so a part numbered 0 wraps to a huge value and fails the range
    // check below, just as 8 and above do.
    const auto kind = static_cast<size_t>(part->_parts) - 1;
    // A place that is no longer 0 is taken, which is why the first row of a kind wins over later
    // ones.
    if (kind < std::size(places) && *places[kind] == 0) *places[kind] = part->_key;
  }
}

std::shared_ptr<DBGame_tb_item_option> OptionsOfWeapon(int32_t item_id) {
  auto options = std::make_shared<DBGame_tb_item_option>(R"({"rarity": "Common", "sealed": 0})");
  // An item that has no row among the weapons keeps only the rarity and the seal from the text
  // above.
  if (const auto* weapon = Table_Item_Weapon::GetItem(item_id)) {
    options->att_min_phy = weapon->_phy_att_min;
    options->att_max_phy = weapon->_phy_att_max;
    options->att_min_mag = weapon->_mag_att_min;
    options->att_max_mag = weapon->_mag_att_max;
  }
  return options;
}

// Rows of all heroes have different ids, so they begin with the hero's.
void FillItems(DBGame_tb_player& player) {
  // Each hero gets a block of 1000 numbers. Hero 12 starts from 12000: equipment takes 12001 to
  // 12009 and the five bags 12010 to 12099. The remainder keeps the product at 999,999,000 or
  // less, which fits int32_t.
  int32_t row = player.id % 1'000'000 * 1000;
  for (int32_t place = 0; place < kEquipmentPlaces; ++place) {
    auto slot = std::make_shared<DBGame_tb_player_equipment>();
    slot->id = ++row;
    slot->player_id = player.id;
    slot->equip_id = place;
    player.equipment.Set(slot->id, slot);
  }
  for (int32_t bags = 0; bags < kBagsAtFirst; ++bags) AddBag(player);
  // The weapon goes into the slot with the lowest id, place 0 of bag 0, so the bags must exist by
  // now.
  DBGame_tb_player_inventory& first = *player.inventory.begin()->second;
  first.item_id = player.player_class == static_cast<int32_t>(EClass::Wizard) ? 1003001 : 1003000;
  first.item_count = 1;
  first.item_options = OptionsOfWeapon(first.item_id);
}

}  // namespace

std::shared_ptr<DBGame_tb_player> MakeNewHero(int32_t id, std::string name, EClass hero_class) {
  auto player = std::make_shared<DBGame_tb_player>();
  player->id = id;
  player->unique_id = "hero" + std::to_string(id);
  player->name = std::move(name);
  player->player_class = static_cast<int32_t>(hero_class);
  // Gender follows from the class: class 1 gives 0, class 2 gives 1.
  player->gender = player->player_class - 1;
  player->region = kFirstVillage;
  FillStat(*player->stat);
  FillDeco(*player->deco);
  FillItems(*player);

  auto bar = std::make_shared<DBGame_tb_player_skill_quickslot>();
  bar->player_id = id;
  // Five places, as many as the quickslot record reads and writes as slot1 to slot5.
  bar->slots.resize(5);
  player->skill_quickslot.push_back(bar);
  for (auto* quests : {&player->today_quest, &player->weekly_quest, &player->weekly_hard_quest}) {
    *quests = std::make_shared<DBGame_tb_player_quest>();
  }
  for (auto* advertisement : {&player->admob_expbuycash, &player->admob_goldbox}) {
    *advertisement = std::make_shared<DBGame_tb_account_admob_reward>();
    (*advertisement)->view_count = (*advertisement)->remain_time = 0;
  }
  player->pass_right = std::make_shared<DBGame_tb_player_pass_right>();
  player->tickets->bossrush_capacity = player->tickets->bossrush_remains = 3;
  // Without guild info every check of membership or guild rights answers no.
  player->guild_info = nullptr;
  return player;
}

void AddBag(DBGame_tb_player& player) {
  // Bags count from 0, so the number of bags there are is also the number of the new one.
  const int32_t bag = CountBags(player);
  // The first bag continues after the last equipment row, later ones after the last inventory row.
  // The collection looked at must not be empty, since std::prev needs an element before the end.
  int32_t row = bag == 0 ? std::prev(player.equipment.end())->first : std::prev(player.inventory.end())->first;
  for (int32_t place = 0; place < kSlotsInBag; ++place) {
    auto slot = std::make_shared<DBGame_tb_player_inventory>();
    slot->id = ++row;
    slot->player_id = player.id;
    slot->bag_id = bag;
    slot->inven_id = place;
    player.inventory.Set(slot->id, slot);
  }
}

int32_t CountBags(const DBGame_tb_player& player) {
  // Whole bags only: 90 slots make 5, and 100 slots would still make 5.
  return static_cast<int32_t>(player.inventory.size()) / kSlotsInBag;
}

std::shared_ptr<DBGame_tb_account> MakeNewAccount(std::string unique_id) {
  auto account = std::make_shared<DBGame_tb_account>();
  account->unique_id = std::move(unique_id);
  account->player_slot = 3;
  return account;
}

std::shared_ptr<DBCMS> MakeServers(std::string host, int32_t port) {
  auto service = std::make_shared<DBCMS>();
  service->configs = {{"version_android", "1"}, {"version_ios", "1"},     {"maintenance", "false"}, {"notice", "false"},
                      {"cashshop", "true"},     {"infinitetomb", "true"}, {"weeklytomb", "true"},   {"pvp", "true"}};
  auto group = std::make_shared<DBCMS_ServerGroup>();
  group->server_group = 1;
  group->group_name = "Wickhollow";
  group->is_open = group->is_open_cashshop = true;
  service->server_groups.push_back(group);

  auto server = std::make_shared<DBCMS_server>();
  server->id = server->server_id = server->server_group = 1;
  server->ipaddress = std::move(host);
  server->port = port;
  server->server_name = group->group_name;
  DBCMS_servers& all = *service->servers;
  // The four lists share one server object, so a change made through one of them shows in the
  // others.
  all.api_servers = all.game_servers = all.lobby_servers = all.pvp_servers = {server};
  return service;
}
