/*
 * Fills the card of a recipe from a preview slot of its product, as nothing has been made yet.
 * Show stores the recipe and the run, then Refresh rebuilds the whole card from them; later calls
 * of Refresh and the button reuse both, so Show has to come first. The making itself is left to
 * the run, which outlives the card's contents.
 */
#include "ui/crafting/production/UIItemProduct_Detail.h"

#include "data/lookups/Equipment.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/crafting/production/ProductionPopups.h"

using namespace Crafting;

REGISTER_COMPONENT(UIItemProduct_Detail);
OPERATIONS(UIItemProduct_Detail, OnBtnProduct);

void UIItemProduct_Detail::Show(const Recipe& recipe, ProductionRun& run) {
  // Refresh dereferences the row of the preview unchecked, so a product without an item row is
  // turned away before anything is stored; the card then keeps its former recipe.
  if (!ItemTool::FindItem(recipe._key)) return;
  _productionInfo = &recipe;
  _run = &run;
  object().SetActive(true);
  Refresh();
}

void UIItemProduct_Detail::OnBtnProduct() {
  PlayButtonSound();
  _run->OnBtnProduct(*_productionInfo);
}

void UIItemProduct_Detail::Refresh() {
  const SlotPointer product = MakePreviewSlot(_productionInfo->_key);
  const auto& row = *RowIn(product);
  const auto equip = product->Equip();
  ClearItemContents();
  // A _vested of 1 decides first: equipment that is bound from the start does not get the text
  // about binding when worn.
  UpdateHead(*product->_itemInfo, _productionInfo->_vested == 1 ? 1117 /* Bound to you */
                                  : equip                       ? 1118 /* Binds when worn */
                                                                : 260022 /* Not bound */);
  UpdateItemProperty();
  if (equip || row._item_type == EItemType::SkillBook) UpdateNeedAvailable(row);
  if (equip) UpdateOptions(*equip);
  // Reads the state that UpdateItemProperty has just set, so it must run after it. With an
  // obstacle on show the chance is not drawn there, and is told as a line of text instead.
  if (_product_status_wrapper->IsActive()) AddDesc(ChanceText(*_productionInfo));
  if (equip) AddDesc(Words(1116 /* Item level {0} */, row._equip_level));
  UpdateDescription(row._key);
  UpdateCount();
  AddDesc(Words(3103 /* Costs {0} gold */, _productionInfo->_need_gold));
  UpdatePrice(row._sell_price);
  UpdateNeedItem();
  FitContents();
}

// Shows the chance, or why it cannot be made now.
void UIItemProduct_Detail::UpdateItemProperty() {
  const Recipe& recipe = *_productionInfo;
  // The level is tested before the materials, so a hero who lacks both reads about the level. An
  // empty text means that it can be made now.
  const std::string obstacle = CraftingSkill::OfPlayedHero().level < recipe._level
                                   ? Words(1119 /* Needs crafting level {0} */, recipe._level)
                               : MakeableCount(recipe) == 0 ? Words(1120 /* Materials are missing */)
                                                            : "";
  _product_status_wrapper->SetActive(!obstacle.empty());
  _text_product_status->SetText(obstacle);
  if (obstacle.empty()) ShowChance(Format("{0}%", recipe._success_ratio), static_cast<float>(recipe._success_ratio));
}

void UIItemProduct_Detail::UpdateOptions(const EquipInfo& product) {
  const EEquipRarity rarity = product._baseInfo->_rarity;
  for (std::string& stat : MainStatTexts(product.Key())) AddMainOption(std::move(stat));
  if (const int32_t most = MostBonusOptions(rarity)) AddMainOption(Words(1129 /* Up to {0} bonus options */, most));
  if (rarity == EEquipRarity::Legend) AddMainOption(Words(1130 /* One legendary option */));
  UpdateLegendOption(product, false);
  UpdateLegendSet(product);
}

void UIItemProduct_Detail::UpdateCount() {
  const int32_t count = _productionInfo->_product_count;
  // The label stays empty for a single product, though the description names the count even then.
  ShowLabel(_text_item_count, count >= 2 ? Format("{0:N0}", count) : "");
  AddDesc(Words(count >= 2 ? 1121 : 1122 /* Makes {0} */, count));
}

void UIItemProduct_Detail::UpdateNeedItem() {
  const Recipe& recipe = *_productionInfo;
  DestroyChildren(*_scroll_wrapper_needItem);
  for (size_t i = 0; i < recipe._mat.size(); ++i) {
    // A material of 0 is an unused place. The index is shared by _mat and _count, so places are
    // skipped, not closed up.
    if (recipe._mat[i] == 0 || !ItemTool::FindItem(recipe._mat[i])) continue;
    _scroll_wrapper_needItem->SetActive(true);
    SceneObject& tile = AddCopy(_cost_material->object(), *_scroll_wrapper_needItem);
    const int32_t held = Held(recipe._mat[i]), need = recipe._count[i];
    // Holding 3 where 5 are needed gives "3 / 5" and marks the tile as lacking.
    tile.GetComponent<CostTile>()->Show(recipe._mat[i], Format("{0:N0} / {1:N0}", held, need), held < need);
  }
}
