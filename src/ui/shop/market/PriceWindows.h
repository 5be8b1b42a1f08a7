#pragma once
#include "core/Handler.h"
#include "ui/framework/parts/UIDragArea.h"
#include "ui/shop/market/UIMarketItem.h"

class AmountChooser;
class UIInventorySlots;
class UIItemSlot;

// A window in which a seller names the price of one piece, by a slider, a field and four steps, and is told the fee.
// The price itself is kept, and the slider only follows it: it is too coarse to hold every one.
class UIMarketPriceWindow : public Component {
 public:
  static constexpr int32_t _price_min = 10, _price_max = 9'999'999;

  void OnChange_Slider();
  void OnChangePriceByInputField();
  void OnClick_IncreasePrice_100() { StepPrice(100); }
  void OnClick_IncreasePrice_1000() { StepPrice(1000); }
  void OnClick_DecreasePrice_100() { StepPrice(-100); }
  void OnClick_DecreasePrice_1000() { StepPrice(-1000); }
  void UpdateSliderPriceText();

  FIELDS(Component, _text_item_name, _text_item_features, _text_price_usual, _text_price_min, _text_price_max,
         _text_price_total, _text_item_count, _slider_gold, _input_price)

 protected:
  virtual int32_t Count() const = 0;
  virtual void Sell(int32_t total) = 0;

  void Describe(int32_t item_id);
  void SetUnitPrice(int64_t price);
  // Asks the question, filled with the fee, its rate and the proceeds, and sells if the player agrees.
  void AskToSell(const std::string& question);

  Ref<Text> _text_item_count;
  Ref<Slider> _slider_gold;

 private:
  void StepPrice(int32_t step);
  int64_t Total() const { return int64_t{_unit_price} * Count(); }

  Ref<Text> _text_item_name, _text_item_features, _text_price_usual, _text_price_min, _text_price_max,
      _text_price_total;
  Ref<TextInput> _input_price;
  int32_t _unit_price = _price_min;
};

// Puts something of the bags up for sale. What is chosen lies in the inventory's market slot.
class UIRegisterMyItem final : public UIMarketPriceWindow, public ObserverSystem::Listener {
 public:
  void pOnRegisteredNewItem(std::function<void()> callback) { _onRegisteredNewItem = std::move(callback); }
  void Refresh();
  void UpdateRegisterData();
  void OnClick_Increase();
  void OnClick_Decrease();
  void OnClick_Max();
  void OnItemBtn(EItemButtonType button, const SlotPointer& slot);
  void OnClick_OK();
  void OnClick_Cancel(bool isSound = true);

  // Shows it, with nothing chosen.
  void Open();
  void OnDisabled() override;
  void OnEvent(const ObserverSystem::Msg::Base&) override { Refresh(); }
  void ListFields(engine::FieldList& fields) override;

 private:
  int32_t Count() const override;
  void Sell(int32_t total) override;
  void MakeSlots();

  Ref<SceneObject> _dragIconParent, _wrapper_sell_item, _drag_info;
  Ref<UIDragArea> _market_area, _inven_area;
  Ref<UIInventorySlots> _inventory_slots;
  Ref<UIItemSlot> _registered_slot;
  Ref<AmountChooser> _sell_item_count;
  std::function<void()> _onRegisteredNewItem;
  bool _isMakedSlots = false;
};

// Changes the price of one of the hero's listings.
class UIModifyMyItem final : public UIMarketPriceWindow {
 public:
  void Init(Listing listing);
  void OnClick_Change();
  void OnClick_Close(bool isSound = true);

  std::function<void(int32_t total)> eventModify;
  void ListFields(engine::FieldList& fields) override;

 private:
  int32_t Count() const override { return _auction_item ? _auction_item->item_count : 0; }
  void Sell(int32_t total) override;

  Ref<UIItemSlot> _item_slot;
  Listing _auction_item;
};

// The number that a field holds, whatever stands between its digits; none if it has none.
std::optional<int32_t> NumberInField(const TextInput& field);
