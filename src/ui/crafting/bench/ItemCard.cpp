/*
 * Fills an item card piece by piece: the head, the chance, what the hero lacks to wear the item,
 * and the scrolled areas of options, legend and the rest. Rows are copies of template texts,
 * appended to an area that becomes visible with its first row. As rows only add up,
 * ClearItemContents has to come before a new item is filled in, and FitContents after the last
 * row, because it measures them.
 */
#include "ui/crafting/bench/ItemCard.h"

#include "data/GlobalColors.h"
#include "engine/value/Unicode.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/items/information/ItemLines.h"
#include "ui/items/information/UIInfo_SetItemIcon.h"

using namespace Crafting;

OPERATIONS(ItemCard, OnBtnClose);

void ItemCard::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  object().SetActive(false);
}

void ItemCard::ClearItemContents() {
  // These areas hold copied rows, which are destroyed; the parts below are fixed pieces of the
  // layout and are just hidden.
  for (const auto& area : {_scroll_wrapper_options, _scroll_wrapper_legend, _scroll_wrapper_etc}) {
    DestroyChildren(*area);
    area->SetActive(false);
  }
  for (const auto& part :
       {_scroll_wrapper_needItem, _percent_wrapper, _need_item_level_wrapper, _need_item_stat_wrapper})
    part->SetActive(false);
}

void ItemCard::FitContents() {
  constexpr float kMostHeight = 500;
  RectTransform& areas = *_scroll->content;
  // The rows have to be laid out before their height is asked for below.
  areas.LayoutNow();
  // Scrolls back to the top and leaves the sideways position alone.
  areas.SetAnchoredPosition({areas.AnchoredPosition().x, 0});
  // The view grows with its contents up to the limit: 320 stays 320, 800 becomes 500 and the rest
  // is scrolled.
  _scroll->rect().SetSize({0, std::min(areas.PreferredHeight(areas.Width()), kMostHeight)});
}

void ItemCard::AddRow(SceneObject& area, const Text& kind, std::string text) {
  // An empty text adds no row and does not make the area visible, so callers can pass on whatever
  // they get.
  if (text.empty()) return;
  area.SetActive(true);
  AddCopy(kind.object(), area).GetComponent<Text>()->SetText(std::move(text));
}

void ItemCard::AddTitle(int32_t title) { AddRow(*_scroll_wrapper_options, *_row_title, Words(title)); }

// ---- The head ----

void ItemCard::UpdateHead(const ItemInfo& item, int32_t vested_text) {
  // The item must have its base row; it is used without a check.
  const auto& row = *item._baseInfo;
  ItemLines::ShowName(*_text_item_name, item);
  SetIconUpdate(item);
  _text_item_type->SetText(ItemTool::GetItemTypeString(row._item_type));
  _text_item_rarity->SetText(ItemTool::GetRarityString(row._rarity));
  // Rarities below Common take Common's colour, and one without a colour gets the default.
  _text_item_rarity->color = GlobalColors::OfRarity(std::max(row._rarity, EEquipRarity::Common)).value_or(Color{});
  _text_item_vested->SetText(Words(vested_text));
}

void ItemCard::SetIconUpdate(const ItemInfo& item) {
  ItemTool::SetItemIcon(_rawimage_item_icon_back.get(), _rawimage_item_icon.get(), &item);
  ShowRuneMark(_icon_rune, &item);
  ShowClassMark(_icon_class, nullptr, &item);
  ShowGradeMarks(_grades, item._baseInfo);
}

void ItemCard::ShowChance(std::string text, float percent) {
  // An empty text hides the chance altogether.
  _percent_wrapper->SetActive(!text.empty());
  _text_percent->SetText(std::move(text));
  _text_percent->color = ChanceColor(percent);
}

void ItemCard::UpdateNeedAvailable(const Table_Item_Base::Values& row) {
  const int32_t title = ItemTool::IsAbleToEquip(row) ? 1082 /* To wear */ : 1083 /* Locked */;
  // The level comes first: the stats are looked at once the level is high enough, so the card
  // names one kind of obstacle at a time.
  if (ItemTool::CanIWearingThis_Level(row)) return UpdateNeededStats(row, title);
  _need_item_level_wrapper->SetActive(true);
  _need_item_level_title->SetText(Words(title));
  _need_item_level->SetText(Words(1084 /* Level {0} */, row._equip_level));
}

void ItemCard::UpdateNeededStats(const Table_Item_Base::Values& row, int32_t title) {
  if (!PlayedStatus()) return;
  const auto stats = ItemLines::NeededStats(row, *PlayedStatus());
  // If nothing is lacking the part stays hidden. If one stat is, the ones already met are listed
  // too.
  if (std::ranges::none_of(stats, &ItemLines::NeededStat::IsLacking)) return;
  _need_item_stat_wrapper->SetActive(true);
  _need_equip_available->SetText(Words(title));
  // Stops at the shorter of the two lists, so stats beyond the text fields of the layout are left
  // out.
  for (size_t i = 0; i < std::min(stats.size(), _need_item_stats.size()); ++i) {
    const auto& stat = stats[i];
    std::string text = Format("<size=20>{1}</size>\n{0}", stat.need, Words(stat.name));
    // The difference is negative here: needing 50 and having 42 adds "-8".
    if (stat.IsLacking()) text += Format("\n<color=#ffcc00>{0}</color>", stat.have - stat.need);
    _need_item_stats[i]->SetText(std::move(text));
    _need_item_stats[i]->color = stat.IsLacking() ? GlobalColors::Disabled : GlobalColors::Enabled;
  }
}

// ---- The areas ----

void ItemCard::UpdateLegendOption(const EquipInfo& equip, bool is_sealed) {
  if (equip._baseInfo->_rarity != EEquipRarity::Legend) return;
  AddMainOption_Legend(ItemTool::GetLegendOptionString(equip.Key(), is_sealed, equip._reinforce, equip._reinforce,
                                                       GlobalColors::_legendOpt, ItemLines::kNotApplied,
                                                       GlobalColors::_legendOpt_addValue));
}

void ItemCard::UpdateLegendSet(const EquipInfo& equip) {
  const int32_t key = equip.GetSetKey();
  // Key 0 means the item belongs to no set.
  const std::vector<int32_t> pieces = key ? ItemTool::GetSetItems(key) : std::vector<int32_t>();
  if (pieces.empty()) return;
  AddMainOption_Legend(ItemLines::SetTitle(key));
  // The order of these steps is the order on the card: title, strip of icons, set effects. The
  // strip is copied first because the icons become its children.
  SceneObject& strip = AddCopy(*_row_set_icons, *_scroll_wrapper_legend);
  for (const int32_t piece : pieces) AddCopy(*_set_icon, strip).GetComponent<UIInfo_SetItemIcon>()->Init(piece);
  AddMainOption_Legend(ItemTool::GetLegendSetOptionString(key, GlobalColors::_legendSet, ItemLines::kNotApplied));
}

void ItemCard::UpdateDescription(int32_t itemKey) {
  // Trimmed before the test, so a description of nothing but blanks adds no row.
  if (const std::string story(engine::Trim(TableManager::GetItemDesc(itemKey))); !story.empty())
    AddDesc(Format("<color=#c0c0c0>{0}</color>", story));
}

void ItemCard::UpdatePrice(int32_t price) {
  // A price below 1 still gets a row, which says that the item can't be sold.
  AddRow(*_scroll_wrapper_etc, *_row_price,
         price >= 1 ? Words(1092 /* Sells for {0} gold */, price) : Words(1093 /* Can't be sold */));
}
