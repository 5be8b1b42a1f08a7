#pragma once
#include "game/items/ItemInfo.h"

class HeroStatus;
namespace engine {
class Text;
}

// What the page of an item and the cards of the workbenches say of it in the same words.
namespace ItemLines {

inline constexpr char kNotApplied[] = "#948DB0";  // the colour of a legend's power that does not work

// Writes its name in the colour of its rarity, with its maker, its condition and its curse.
void ShowName(engine::Text& label, const ItemInfo& item);
// What a find is good for: "For crafting: Helm, Ring"; nothing for what no maker wants.
std::vector<std::string> Uses(int32_t item_id);
std::string Rune(const RuneOption& rune);
// "Rune space 3/6"
std::string RuneSpace(const EquipInfo& equip);
// The name of a legendary set, with how many of its pieces the hero wears; empty for an unknown set.
std::string SetTitle(int32_t set_id);

struct NeededStat {
  int32_t name;  // a text
  int32_t need, have;
  bool IsLacking() const { return have < need; }
};
std::array<NeededStat, 6> NeededStats(const Table_Item_Base::Values& row, const HeroStatus& hero);

}  // namespace ItemLines
