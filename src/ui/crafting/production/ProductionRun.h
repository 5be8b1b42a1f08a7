#pragma once
#include "data/lookups/Production.h"
#include "ui/crafting/production/ProductionPopups.h"
#include "ui/framework/Widgets.h"

// Makes things from a recipe: asks how many, and then shows a bar, asks the server and shows the result, for one after
// the other or, where nothing can go wrong, for all at once. It belongs to the panel, so that it outlives the row or the
// card from which it was begun.
class ProductionRun final : public Component {
 public:
  // Begins a run if the bags hold the materials and have room. The hero's crafting level is the caller's to check.
  void OnBtnProduct(const Recipe& recipe);
  // Closes all popups, and ends the run; a request that is on its way is still paid for.
  void Reset();
  // True if a popup has taken the key.
  bool HideByBackButton();

  FIELDS(Component, _dim, _popupItemCounting, _popupProgress, _popupSuccess, _popupFailed)

 private:
  void DoProduct(const Recipe& recipe, int32_t count);
  Task<> CoProduct_OneByOne(int32_t count);
  Task<> CoProduct_AllAtOnce(int32_t count);
  // One bar, one request and its result. Tells whether the run may go on.
  Task<bool> CoProduct(int32_t current, int32_t total, bool is_all_at_once);

  const Recipe* _productionInfo = nullptr;
  Ref<SceneObject> _dim;  // is up for as long as the run lasts
  Ref<UIItemProduct_ItemCounting> _popupItemCounting;
  Ref<UIItemProduct_Popup_Progress> _popupProgress;
  Ref<ProductionResultPopup> _popupSuccess, _popupFailed;
};

// Tells how often the materials in the bags suffice.
int32_t MakeableCount(const Recipe& recipe);
