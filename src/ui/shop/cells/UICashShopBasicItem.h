#pragma once
#include "game/shop/CashShopItem.h"
#include "ui/framework/Widgets.h"

// A tile of the cash shop: one product with its price, or an offer for watching a film. Parts that its layout leaves
// out are skipped. Layouts have it as the widget <ShopTile>.
class UICashShopBasicItem : public Component {
 public:
  // Marks a draw as free if it is. Without a row nothing changes.
  void SetItem(const BasicProductRow* row, bool use_check_unable_refund);
  // An offer that can't be claimed for another `wait` seconds tells how long that is.
  void SetItem(const Table_CashShop_FreeWithAD::Values* row, int32_t wait, bool use_check_unable_refund);
  void SetFree(bool free);
  void SetLock(bool locked);
  virtual void UpdateInfo();
  void Refresh() { UpdateInfo(); }

  // A free product loses its mark at once.
  void OnClick();
  void OnClick_ShowItemDesc();

  bool IsFree() const { return _is_free; }
  bool IsSoldOut() const { return false; }
  int32_t GetKey() const { return _item ? _item->_key : 0; }
  int32_t GetNeedSoul() const { return _item ? _item->_price_soul : 0; }
  int32_t GetNeedGold() const { return _item ? _item->_price_gold : 0; }
  int32_t GetNeedCash() const { return _item ? _item->_price_cash : 0; }
  std::string GetProductID() const { return _item ? _item->_product_id : std::string(); }
  int32_t GetItemId() const { return _item ? _item->_item_id1 : 0; }
  int32_t GetItemCount() const { return _item ? _item->_item_count1 : 0; }
  int32_t GetListOrder() const { return _item ? _item->_order : 0; }
  int32_t GetMaxBuyCount() const { return -1; }
  int32_t GetNeedDuration() const { return -1; }
  int32_t GetSkinID() const { return 0; }
  int32_t GetPetID() const { return 0; }
  int32_t GetSubPackage() const { return 0; }
  bool GetIsNew() const { return false; }

  std::function<void(const CashShopItem& item, int32_t duration, bool is_free)> eventClick;

  FIELDS(Component, _icon, _text_name, _text_price, _text_count, _soldout, _locked, _newObject, _icon_soul, _icon_gold,
         _icon_new, _text_discount, _go_free, _go_price, _go_btn_show_item_desc, _hide_count_text_force)

 protected:
  Ref<Image> _icon;
  Ref<Text> _text_name, _text_price, _text_count, _text_discount;
  Ref<SceneObject> _soldout, _locked, _newObject, _icon_soul, _icon_gold, _icon_new;
  Ref<SceneObject> _go_free, _go_price, _go_btn_show_item_desc;
  bool _hide_count_text_force = false;
  std::optional<CashShopItem> _item;
  bool _use_check_unable_refund = false;

 private:
  void ShowPrice();
  void ShowOfferIcon(texture picture);
  void ShowWait(int32_t seconds);
  void Raise();

  bool _is_free = false;
  engine::Tween _update_timer;
};
