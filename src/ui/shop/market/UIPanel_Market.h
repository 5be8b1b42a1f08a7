#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/shop/market/UIMarketItem.h"

class AmountChooser;
class UIItemSlot;
class UIMarketStatistics;
class UIModifyMyItem;
class UIRegisterMyItem;

// The market on which players sell to each other: what others offer, the hero's own stall, and the trades done. The
// three tabs share one list, whose entries the commands load into `GlobalData::_userMarket`.
class UIPanel_Market final : public UIPanel_Base {
 public:
  void Show() override;
  // Closes the window in front, or else the market.
  Task<bool> HideByBackButton() override;
  void OnBtnClose(bool isSound = true);
  void OnClick_ViewMarketStatistics();

  // ---- The list ----

  void OnClick_Toggle(bool is_on = true);
  SceneObject* OnGetItemByIndex(ListView& list, int32_t index);
  // The first and the last add a page; the stall is loaded anew.
  void RefreshItemsInMarket(int32_t limit, bool scroll_to_end);
  // Shows what has become of the listings in hand.
  void ReloadItemsInMarket();
  void RefreshMyItemsInMarket(int32_t limit = 20, bool scroll_to_end = false);
  void RefreshRecords(int32_t limit, bool scroll_to_end);
  void OnClick_ViewMore_BuyList();
  void OnClick_ViewMore_LogList();
  void SetNoticeText(size_t count);
  void ClearMarketInfos();

  // ---- Buying ----

  void OnBuyItem(Listing listing);
  void UpdateBuyItem();
  void OnClick_IncreaseBuyItemCount();
  void OnClick_DecreaseBuyItemCount();
  void OnSubmit_BuyItemCount();
  void OnClick_BuyAllItemCount();
  void OnClick_BuytemCount();
  void OnClick_CancelBuytem();
  void BuyItem(int32_t count);

  // ---- The hero's stall ----

  void OnClick_SellMyItem();
  void OnCancelSellItem(Listing listing);
  void OnChangePrice(Listing listing);
  void OnDiscard(Listing listing);
  void OnGetMyPayment(SoldListing sale);
  void OnClick_GetMyAllPayments();

  // ---- What is searched for. All but the name is kept among the preferences. ----

  void LoadSearchCondition();
  // Also begins the search anew.
  void SaveSearchCondition();
  void OnClick_OpenSearchConditionPanel();
  void OnClick_ApplySearchConditionPanel(bool isSound = true);
  void OnClick_CloseSearchConditionPanel(bool isSound = true);
  void OnClick_SelectAllCategory();
  void OnClick_DeselectAllCategory();
  void OnClick_ClearInputField() { _input_field->SetText({}); }
  void OnClick_ResetSearch();
  void OnChangeItemLevel();
  void OnChangeItemName();

  void ListFields(engine::FieldList& fields) override;

 private:
  UIMarketItem& NewListingRow(ListView& list);
  // Has the list show what the chosen tab holds.
  void ShowRows(bool from_start, bool scroll_to_end = false);
  // Tells whether this is the first request of its kind in this frame.
  bool IsFirstOfFrame(uint64_t& last_frame) const;
  void CloseBuyWindow();
  void ShowSearchCondition();
  void SetAllCategories(bool on);
  // Those of the items found by name that belong to a chosen category.
  std::vector<int32_t> WantedItems() const;

  Ref<Toggle> _toggle_buy, _toggle_sell;
  Ref<ListView> _list;
  Ref<Text> _text_notice, _text_my_items;
  Ref<SceneObject> _sell_buttons;
  Ref<UIRegisterMyItem> _register_window;
  Ref<UIModifyMyItem> _modify_window;
  Ref<UIMarketStatistics> _statistics_window;
  uint64_t _frameCount_RefreshMyItemsInMarket = 0, _frameCount_RefreshRecords = 0;
  bool _has_more = false;  // than the list of goods or trades shows

  Ref<SceneObject> _buy_window;
  Ref<Text> _text_buy_name, _text_buy_desc, _text_buy_price;
  Ref<UIItemSlot> _buy_slot;
  Ref<TextInput> _input_buy_count;
  Ref<AmountChooser> _buy_amount;
  Listing _buy_item;

  Ref<SceneObject> _search_condition_panel;
  std::vector<Ref<Toggle>> _search_toggles, _search_orders;
  Ref<TextInput> _input_min_level, _input_max_level, _input_field;
  std::vector<int32_t> _search_item_ids;
  int32_t _search_order_by = 3, _search_item_level_min = 1, _search_item_level_max = 100;
};
