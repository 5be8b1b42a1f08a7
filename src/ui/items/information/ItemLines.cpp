/*
 * Puts into words what several views say about an item: its name, uses, runes, set and needed
 * stats. Apart from ShowName, which writes into a label, the functions return text or values and
 * leave the layout to their caller. They read the tables, the inventory and the hero on each call
 * and keep nothing between calls.
 */
#include "ui/items/information/ItemLines.h"

#include "data/GlobalColors.h"
#include "data/lookups/Items.h"
#include "data/lookups/Production.h"
#include "engine/text/Markup.h"
#include "engine/value/Unicode.h"
#include "game/combat/HeroStatus.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "records/Item.h"
#include "ui/items/ItemScreens.h"

namespace ItemLines {

using engine::Format;

void ShowName(Text& label, const ItemInfo& item) {
  std::string name = TableManager::GetItemName(item.Key());
  // The maker's name is escaped, so that signs in it are shown and not read as markup.
  if (item._raw_options && !item._raw_options->maker.empty())
    name = TableManager::GetString(1097 /* {0}'s {1} */, engine::EscapeMarkup(item._raw_options->maker),
                                   ItemTool::WithoutArticle(name));
  ItemTool::SetItemText(label, name, &item);
  const auto* equip = item.As<EquipInfo>();
  if (!equip || !equip->_cursed) return;
  const bool is_deep = equip->_cursed == 2;
  // Reads the text back from the label, so the maker and whatever SetItemText added stay in the
  // name. A curse of 2 is the deep one; every other value but 0 gives the plain word.
  label.SetText(Format("<color={2}>{0} {1}</color>",
                       TableManager::GetString(is_deep ? 2129 /* Accursed */ : 2128 /* Cursed */),
                       ItemTool::WithoutArticle(label.GetText()), is_deep ? "#D060D0" : "#E8475B"));
}

std::vector<std::string> Uses(int32_t item_id) {
  std::vector<std::string> lines;
  std::string types;
  for (const EItemType type : TypesMadeWith(item_id))
    types += (types.empty() ? "" : ", ") + ItemTool::GetItemTypeString(type);
  if (!types.empty()) lines.push_back(TableManager::GetString(244910 /* For crafting: {0} */, types));
  // A yield of 0 adds no line.
  if (const int32_t stones = RedSoulstonesOf(item_id))
    lines.push_back(
        TableManager::GetString(244911 /* Morwen Ash melts it into red soul stones: {0} for each. */, stones));
  return lines;
}

std::string Rune(const RuneOption& rune) {
  if (rune._rune == ItemId::kRuneOfFreedom) return TableManager::GetString(2105 /* Free to trade */);
  const std::string& name = TableManager::GetItemName(rune._rune);
  // The gain and the starting value go in separately: a rune that began at 10 and now has 12
  // passes 2 and 10.
  const std::string effect =
      ItemTool::GetRuneOptionString(rune._option, rune._value - rune._valueWhenStarted, rune._valueWhenStarted);
  return effect.empty() ? name : name + " : " + effect;
}

std::string RuneSpace(const EquipInfo& equip) {
  return Format("{0} {1} {2}/{3}", TableManager::GetString(2106 /* Rune */), TableManager::GetString(2107 /* space */),
                equip._rune_cost_used, equip._rune_cost);
}

std::string SetTitle(int32_t set_id) {
  const auto* set = Table_Item_LegendOption_Set::GetItem(set_id);
  if (!set) return {};
  const std::vector<int32_t> pieces = ItemTool::GetSetItems(set_id);
  // Counts pieces of the set, not worn items: with two of five pieces on, the title ends in (2 /
  // 5).
  const auto worn =
      std::ranges::count_if(pieces, [](int32_t piece) { return !!Inventory::Instance().GetEquipInfo(piece); });
  return Format("<color={3}>{0} ({1} / {2})</color>", TableManager::GetString(set->_name), worn, pieces.size(),
                GlobalColors::_legendSet);
}

// The order matters to callers that show the stats by index, as the page of an item does with its
// row of labels.
std::array<NeededStat, 6> NeededStats(const Table_Item_Base::Values& row, const HeroStatus& hero) {
  return {{{657 /* STR */, row._need_str, hero._str},
           {658 /* DEX */, row._need_dex, hero._dex},
           {659 /* INT */, row._need_int, hero._int},
           {660 /* CON */, row._need_con, hero._con},
           {661 /* WIS */, row._need_wis, hero._wis},
           {662 /* LUK */, row._need_luk, hero._luk}}};
}

}  // namespace ItemLines
