#pragma once
#include "data/lookups/Production.h"
#include "ui/crafting/bench/CostTile.h"
#include "ui/crafting/bench/ItemCard.h"
#include "ui/crafting/production/ProductionRun.h"

// The card of a recipe: what its product can be at best, what it takes, and how likely it is to come out well.
class UIItemProduct_Detail final : public ItemCard {
 public:
  void Show(const Recipe& recipe, ProductionRun& run);
  void Refresh();
  void OnBtnProduct();

  FIELDS(ItemCard, _text_item_count, _text_product_status, _product_status_wrapper, _cost_material)

 private:
  void UpdateItemProperty();
  void UpdateOptions(const EquipInfo& product);
  void UpdateCount();
  void UpdateNeedItem();

  Ref<Text> _text_item_count, _text_product_status;
  Ref<SceneObject> _product_status_wrapper;
  Ref<CostTile> _cost_material;  // a template
  Ref<ProductionRun> _run;
  const Recipe* _productionInfo = nullptr;
};
