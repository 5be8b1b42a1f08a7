#pragma once
#include "game/shop/CashShopItem.h"
#include "ui/framework/Widgets.h"

class UIBaseItemSlot;

// The tile of a bundle that is sold for money.
class UIBasicPackageItem : public Component {
 public:
  // Takes a package, or an event with what the server has said of it. It is drawn by the next `SetItem()`.
  void SetItem(const SaleProductRow& row, bool use_check_unable_refund);
  virtual void SetItem() {}
  void ClearItem() { _item.reset(); }
  // Asks first, if the product has a description.
  virtual void OnClick();

  bool IsItemValid() const { return _item.has_value(); }
  int32_t GetKey() const { return _item ? _item->_key : 0; }
  std::string GetProductId() const;
  int32_t GetSoulStone() const { return _item ? _item->_price_soul : 0; }
  bool GetOnePlusOne() const { return false; }

  std::function<void(const CashShopItem& item, bool is_free)> eventClick;

  void OnStarted() override { SetItem(); }

 protected:
  void Raise();

  std::optional<CashShopItem> _item;
  bool _use_check_unable_refund = false;
};

// A package or an event in the cash shop. Layouts have it as the widget <BundleTile>.
class UICashShop_PackageItem : public UIBasicPackageItem {
 public:
  using UIBasicPackageItem::SetItem;
  void SetItem() override;
  void Refresh() { SetItem(); }
  void OnClick() override;
  void OnClick_ShowItemDesc();

  FIELDS(Component, _rawimage_icon, _image_icon, _text_price, _text_desc, _go_btn_show_item_desc, _text_limit,
         _contents)

 private:
  void ShowPicture();

  Ref<RawImage> _rawimage_icon;
  Ref<Image> _image_icon;
  Ref<Text> _text_price, _text_desc, _text_limit;
  Ref<SceneObject> _go_btn_show_item_desc;
  Ref<SceneObject> _contents;
};

// A tile that was drawn for one certain package.
class UIPackageItemDetail final : public Component {
 public:
  int32_t ItemId() const { return _item_id; }
  void UpdateItemData();
  void OnClick_Item();

  void OnStarted() override { UpdateItemData(); }
  FIELDS(Component, _image_item_icon, _text_price, _item_id, _parent)

 private:
  Ref<Image> _image_item_icon;
  Ref<Text> _text_price;
  int32_t _item_id = 0;  // a key of Table_CashShop_Package
  Ref<UIBasicPackageItem> _parent;
};

// Shows that one of its tiles which was drawn for its product, and hides itself if it has none.
class UICashShop_EventItem final : public UIBasicPackageItem {
 public:
  using UIBasicPackageItem::SetItem;
  void SetItem() override;
  FIELDS(Component, _package_items)

 private:
  std::vector<Ref<UIPackageItemDetail>> _package_items;
};

// The dot of one page of the shop's banner.
class UICashShop_EventButton final : public Component {
 public:
  void Toggle(bool is_on) { _go_event_on->SetActive(is_on); }
  FIELDS(Component, _go_event_on)

 private:
  Ref<SceneObject> _go_event_on;
};

// Lays a notice over a tile of the showcase that cannot be bought.
class UIPackageItemForPopup final : public Component {
 public:
  void Lock(bool isLock);
  FIELDS(Component, _btn, _lockMsg, _lockMsg_text)

 private:
  Ref<Button> _btn;
  Ref<SceneObject> _lockMsg;
  Ref<Text> _lockMsg_text;
};

// Fills the item cells below `cells` with what a bundle holds, and hides the rest.
void ShowBundleContents(const SceneObject& cells, const CashShopItem& bundle);
