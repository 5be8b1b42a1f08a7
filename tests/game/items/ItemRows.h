/*
 * Fills the item tables with a few rows of small, distinct numbers, so that a test's expected
 * value can be worked out by hand. The rows are static and are set once per suite, before any
 * fixture exists, while each test gets its own engine. Tests turn JSON into a record with Record,
 * or straight into equipment with Make, and ItemTool then looks up the rows added here.
 */
#pragma once
#include "data/tables/TableFolder.h"
#include "engine/core/Engine.h"
#include "game/items/ItemTool.h"
#include "records/Item.h"

// The game's texts, with a few items whose numbers are easy to follow in place of its own.
class ItemRows : public testing::Test {
 protected:
  static constexpr int32_t kApple = 21, kBolt = 22, kSword = 31, kHelm = 32, kRing = 33, kPants = 34;
  static constexpr int32_t kLegend = 41, kSet = 7;  // the set's three legends follow each other

  // ReadAll has to come first: it brings in the game's tables, and the ones named below are then
  // emptied and refilled. Clearing after adding would leave the tests without rows.
  static void SetUpTestSuite() {
    TableFolder::ReadAll();
    Table_Item_Base::Clear();
    for (const int32_t key : {kApple, kBolt})
      Table_Item_Base::Add({._key = key, ._item_type = EItemType::Material, ._item_max = 10});
    // The pants get a base row but no row in an equipment table, which gives the tests a known
    // item without stats.
    Table_Item_Base::Add({._key = kPants, ._item_type = EItemType::Pants, ._item_max = 1});
    AddEquipment<Table_Item_Weapon>(kSword, EItemType::Weapon);
    AddEquipment<Table_Item_Helm>(kHelm, EItemType::Helm);
    AddEquipment<Table_Item_Ring>(kRing, EItemType::Ring);

    Table_Item_LegendOption::Clear();
    Table_Item_LegendOption_Set::Clear();
    Table_Item_LegendOption_Set::Add({._key = kSet, ._buff = EBufType::Bf_MP_Potion, ._buff_p = {9}});
    // The three legends share one set. Their parameters 2, 3, 4 and 5 belong to reinforcement from
    // 0, 5, 10 and 15, and the set's 9 differs from them all, so a parameter alone tells which
    // buff it came from.
    for (int32_t key = kLegend; key < kLegend + 3; ++key) {
      AddEquipment<Table_Item_Ring>(key, EItemType::Ring, EEquipRarity::Legend);
      Table_Item_LegendOption::Add({._key = key,
                                    ._set_id = kSet,
                                    ._desc_param = 0.5f,
                                    ._buff = EBufType::Bf_HP_Potion,
                                    ._buff_p_0 = {2},
                                    ._buff_p_5 = {3},
                                    ._buff_p_10 = {4},
                                    ._buff_p_15 = {5},
                                    ._desc_english = "Up {0}"});
    }

    Table_Item_Equipment_State::Clear();
    Table_Item_Equipment_State::Add({._key = 7, ._enchant = 1.25f});
    Table_ItemReinforceRatio::Clear();
    // Level 0 carries a large 99 so that a stat would visibly jump if this row were ever applied.
    Table_ItemReinforceRatio::Add({._key = 0, ._effect_reinforce = 99});
    Table_ItemReinforceRatio::Add({._key = 3, ._effect_stats = 2});
    Table_ItemReinforceRatio::Add({._key = 5, ._effect_reinforce = 20, ._effect_helm = 4, ._effect_ring = 3});
    // The key of each option is its kind plus 100.
    Table_Item_Equipment_RandOption::Clear();
    for (int32_t kind = 1; kind <= 42; ++kind)
      Table_Item_Equipment_RandOption::Add({._key = 100 + kind, ._equip_option = static_cast<EEquipOption>(kind)});
  }

  static std::shared_ptr<DBGame_tb_item_option> Record(std::string_view json) {
    return std::make_shared<DBGame_tb_item_option>(json);
  }
  static std::shared_ptr<EquipInfo> Make(int32_t key, std::string_view json) {
    return ItemTool::CreateEquip(key, Record(json));
  }

  engine::Engine engine;

 private:
  // Equipment needs two rows under the same key, one in the base table and one in the table of its
  // kind. Table must have the three columns set below; 11, 12 and 13 show which of them a stat was
  // read from.
  template <class Table>
  static void AddEquipment(int32_t key, EItemType type, EEquipRarity rarity = EEquipRarity::Common) {
    Table_Item_Base::Add({._key = key, ._item_type = type, ._rarity = rarity, ._item_max = 1});
    typename Table::Values row;
    row._key = key;
    row._phy_att_min = 11, row._phy_def_max = 12, row._hp_max = 13;
    Table::Add(row);
  }
};
