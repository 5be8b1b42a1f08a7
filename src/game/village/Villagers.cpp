/*
 * Answers which menu, music and shop stock belong to a type of map object, and in which village it
 * is found. All of it stands in one constant table that is searched by type, so a new villager
 * needs a new row and no new code. Callers get a pointer into that table, or null when the type
 * has no row.
 */
#include "game/village/Villagers.h"

#include "game/village/WorldManager.h"

const Villager* FindVillager(EMapObjectType type) {
  using enum EMapObjectType;
  using Menu = EUIPanelType;
  using namespace WorldManager;
  constexpr sound kStatueMusic{182};
  // Static, so that the pointer handed out stays valid after the return; nobody has to free it. A
  // row may leave out its last fields: InnHost then has no music and the Market store. Several
  // types may share a menu, as the three shop fronts do: they all open Panel_ItemMerchant and
  // differ only in the stock.
  static constexpr Villager kVillagers[] = {
      {Alchemist, kWickhollow, Menu::Panel_Alchemist, sound::BGM_Npc_Alchemist},
      {Merchant, kWickhollow, Menu::Panel_ItemMerchant, sound::BGM_Npc_Merchant},
      {Shop_Wepone, kWickhollow, Menu::Panel_ItemMerchant, sound::BGM_Npc_Merchant, EStoreType::Weapons},
      {Shop_Armor, kWickhollow, Menu::Panel_ItemMerchant, sound::BGM_Npc_Merchant, EStoreType::Equipments},
      {Shop_Potion, kWickhollow, Menu::Panel_ItemMerchant, sound::BGM_Npc_Merchant, EStoreType::Consumable_items},
      {Statue_Town, kWickhollow, Menu::Panel_Goddess_Statue, kStatueMusic},
      {InnHost, kWickhollow, Menu::Panel_InnHost},
      {Vagabond, kWickhollow, Menu::Panel_Vagabond, sound::BGM_Npc_Vagabond},
      {Witchcraft, kWickhollow, Menu::Panel_Witchcraft, sound::BGM_Npc_Witchcraft},
      {Smithy, kWickhollow, Menu::Panel_Smith, sound::BGM_Smith},
      {BlackSmith, kWickhollow, Menu::Panel_Smith, sound::BGM_Smith},
      {Tailor, kWickhollow, Menu::Panel_Tailor, sound::BGM_Npc_Alchemist},
      {Tailor_Normal, kWickhollow, Menu::Panel_Tailor_Normal, sound::BGM_Npc_Alchemist},
      {Bard, kWickhollow, Menu::Panel_Bard, sound::BGM_Npc_Alchemist},
      {Npc_SnowMan, kWickhollow, Menu::Panel_SnowMan},
      {Npc_Knight, kWickhollow, Menu::Panel_Knight},
      {Cemetery, kWickhollow, Menu::Panel_Tomb},
      {Casket, kWickhollow, Menu::Panel_Coffin},

      {Npc_Dwarf_barhostess, kCoalhearth, Menu::Panel_Dwarf_PubHost, sound::BGM_Npc_Inn},
      {Npc_Dwarf_pupinn_extra1, kCoalhearth, Menu::Panel_Dwarf_PubExtra1},
      {Npc_Dwarf_pupinn_extra2, kCoalhearth, Menu::Panel_Dwarf_PubExtra2},
      {Npc_Dwarf_pupinn_extra3, kCoalhearth, Menu::Panel_Dwarf_PubExtra3},
      {Npc_Dwarf_pupinn_extra4, kCoalhearth, Menu::Panel_Dwarf_PubExtra4},
      {Npc_Dwarf_pupinn_extra5, kCoalhearth, Menu::Panel_Dwarf_PubExtra5},
      {Npc_Dwarf_scholar, kCoalhearth, Menu::Panel_Dwarf_Scholar, sound::BGM_Npc_Alchemist},
      {Npc_Dwarf_VillageExtra1, kCoalhearth, Menu::Panel_Dwarf_VillageExtra1},
      {Npc_Dwarf_VillageExtra2, kCoalhearth, Menu::Panel_Dwarf_VillageExtra2},
      {Npc_Dwarf_VillageExtra3, kCoalhearth, Menu::Panel_Dwarf_VillageExtra3},
      {Npc_Dwarf_VillageHead, kCoalhearth, Menu::Panel_Dwarf_VillageHead},
      {Npc_Dwarf_Markers, kCoalhearth, Menu::Panel_Dwarf_Makers, sound::BGM_Smith},
      {DwarfVil_Smity, kCoalhearth, Menu::Panel_Dwarf_Makers, sound::BGM_Smith},
      {Npc_Dwarf_Robot, kCoalhearth, Menu::Panel_Dwarf_Robot},

      {Npc_Grinery_Alchemistgirl, kGreenmantle, Menu::Panel_Grinery_Alchemistgirl},
      {Npc_Grinery_Medicinalherb, kGreenmantle, Menu::Panel_Grinery_Medicinalherb},
      {Npc_Grinery_Rookiesoldier, kGreenmantle, Menu::Panel_Grinery_Rookiesoldier},
      {Npc_Grinery_VillageHead, kGreenmantle, Menu::Panel_Grinery_VillageHead},
  };
  // Takes the first row of the type, so a second row for the same type would never be found. On an
  // array the iterator is a plain pointer, which is why it can be returned as it is.
  const auto found = std::ranges::find(kVillagers, type, &Villager::type);
  return found == std::end(kVillagers) ? nullptr : found;
}
