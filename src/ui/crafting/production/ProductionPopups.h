#pragma once
#include "data/lookups/Production.h"
#include "ui/crafting/bench/WorkPopups.h"
#include "ui/framework/parts/AmountChooser.h"
#include "ui/items/cells/UIBaseItemSlot.h"

// How far the hero has come in crafting.
struct CraftingSkill {
  int32_t level = 0;
  int64_t exp = 0, exp_max = 0;

  static CraftingSkill OfPlayedHero();
  // How near the next level is, 0 to 1.
  float Fraction() const;
};

// How likely each piece of a recipe comes out well.
std::string ChanceText(const Recipe& recipe);

// Asks how many to make, and tells what that costs and how surely it succeeds.
class UIItemProduct_ItemCounting final : public Component {
 public:
  // `onFinished` hears the count, or 0 when it was closed.
  void Init(const Recipe& recipe, int32_t maxCount, std::function<void(int32_t)> onFinished);
  void OnClick_Product();
  void OnClick_Product_All();
  void OnClick_Close();

  FIELDS(Component, _item_slot, _item_name, _gold_current_amount, _gold_price, _gold_after_amount, _amount, _chance)

 private:
  void Refresh();
  void Finish(int32_t count);

  Ref<UIBaseItemSlot> _item_slot;
  Ref<Text> _item_name, _gold_current_amount, _gold_price, _gold_after_amount, _chance;
  Ref<AmountChooser> _amount;
  const Recipe* _productionInfo = nullptr;
  std::function<void(int32_t)> _onFinished;
};

// The bar before each request. Until it has run the player may still think better of it; a tap skips it.
class UIItemProduct_Popup_Progress final : public ProgressPopup {
 public:
  // `onEnd` runs once: with true when the bar has run, with false when it was cancelled.
  void Show(const Table_Item_Base::Values& baseInfo, sound beat, std::function<void(bool)> onEnd);
  // The surer the recipe, the sooner the bar is full.
  void DoProgress(const Recipe& recipe);
  bool CanCancel() const { return _btnCancel->IsActive(); }
  void OnClick_ProgressBackground();
  void OnBtnCancel();

  FIELDS(ProgressPopup, _btnCancel)

 private:
  void End(bool goes_on);

  Ref<SceneObject> _btnCancel;
  std::function<void(bool)> _onEnd;
};

// What has come of one production of a run. All but the last close by themselves.
class ProductionResultPopup : public ResultPopup {
 public:
  struct Outcome {
    const Table_Item_Base::Values* baseInfo;
    CraftingSkill before, after;
    int32_t current, total;  // of the run
  };
  virtual void Show(const Outcome& outcome, std::function<void()> onEnd);

  FIELDS(ResultPopup, _name, _level, _levelProgress, _textProgress, _makeProgress, _btnClose)

 protected:
  static constexpr float kBarSeconds = 2;

  Ref<Text> _level;
  Ref<Image> _levelProgress;

 private:
  Ref<Text> _name, _textProgress;
  Ref<Image> _makeProgress;
  Ref<SceneObject> _btnClose;
};

// Its bar of experience grows, through a new level if there is one.
class UIItemProduct_Popup_Success final : public ProductionResultPopup {
 public:
  void Show(const Outcome& outcome, std::function<void()> onEnd) override;

 private:
  engine::Tween _growth;
};

class UIItemProduct_Popup_Failed final : public ProductionResultPopup {
 public:
  void Show(const Outcome& outcome, std::function<void()> onEnd) override;
};
