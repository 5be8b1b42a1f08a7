/*
 * Draws the shop's tiles for packages and events and turns a tap on them into a call of
 * eventClick. SetItem with a row builds _item, and the tiles' own SetItem then draws from it, so
 * the row has to come first. A tap ends in Raise, directly or after a question. The banner also
 * uses ShowBundleContents to lay out what its event holds.
 */
#include "ui/shop/cells/PackageItems.h"

#include "app/assets/ResourceManager.h"
#include "core/EditorDebug.h"
#include "engine/graphics/Texture.h"
#include "engine/value/Json.h"
#include "game/shop/InAppManager.h"
#include "records/Shop.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/cells/UIBaseItemSlot.h"
#include "ui/shop/cells/ProductTexts.h"

using namespace ItemScreens;

REGISTER_COMPONENT(UIBasicPackageItem);
REGISTER_COMPONENT(UICashShop_PackageItem);
REGISTER_COMPONENT(UICashShop_EventItem);
REGISTER_COMPONENT(UICashShop_EventButton);
REGISTER_COMPONENT(UIPackageItemDetail);
REGISTER_COMPONENT(UIPackageItemForPopup);
OPERATIONS(UIBasicPackageItem, OnClick);
OPERATIONS(UICashShop_PackageItem, OnClick_ShowItemDesc);
OPERATIONS(UIPackageItemDetail, OnClick_Item);

// Slots are filled in order and the spare ones hidden: three contents in five slots leave the last
// two off. Contents beyond the number of slots aren't shown.
void ShowBundleContents(const SceneObject& cells, const CashShopItem& bundle) {
  const std::vector<ItemCount> contents = bundle.Contents();
  size_t index = 0;
  for (UIBaseItemSlot* cell : cells.GetComponentsInChildren<UIBaseItemSlot>(true)) {
    cell->object().SetActive(index < contents.size());
    if (index < contents.size()) cell->SetItem(contents[index].item_id, contents[index].count);
    ++index;
  }
}

void UIBasicPackageItem::SetItem(const SaleProductRow& row, bool use_check_unable_refund) {
  _use_check_unable_refund = use_check_unable_refund;
  // The item is first built from the row alone, then built again if a running event has the same
  // key. Only in that case does it carry a remaining time and a picture.
  _item.emplace(row);
  for (const auto& event : TableManager::GetEventItems_InDuration())
    if (event->id == row._key) _item.emplace(row, event->remains_start, event->remains_finish, event->texture);
}

// Before a row has been set this logs an error and returns an empty text, so callers never reach
// into a missing item.
std::string UIBasicPackageItem::GetProductId() const {
  if (!_item) EditorDebug::LogError("_item is null");
  return _item ? _item->_product_id : std::string();
}

void UIBasicPackageItem::Raise() {
  // The handler and the item are both copied, so the handler may refill this tile or change
  // eventClick while it runs. Without a handler or an item the tap ends here.
  if (const auto click = eventClick; click && _item) click(CashShopItem(*_item), false);
}

void UIBasicPackageItem::OnClick() {
  PlayButtonSound();
  if (!CheckShopIsOpen()) return;
  const std::string& description = TableManager::GetItemDesc(GetKey());
  // With no description there is nothing to show in the question, so the tap counts as a yes at
  // once.
  if (description.empty()) return Raise();
  const auto answered = Bind(this, [this](bool confirmed) {
    if (confirmed) Raise();
  });
  UIManager::Instance()->ShowMessageBox(description, EMessageBoxType::ConfirmCancel, answered,
                                        TableManager::GetString(703 /* Buy */),
                                        TableManager::GetString(704 /* Cancel */));
}

// ---- In the shop ----

static std::string ProductForLog(const CashShopItem& item) {
  return engine::WriteJson(engine::ValueMap{{"_key", item._key}, {"_product_id", item._product_id}});
}

void UICashShop_PackageItem::SetItem() {
  if (!_item) return;
  const auto* product = InAppManager::Instance().GetProduct(_item->_product_id);
  // A product missing from the store or from the item table is logged, and the return comes before
  // anything is drawn, so the tile keeps its former look.
  if (!product) return EditorDebug::LogError("product is null " + ProductForLog(*_item));
  const auto* row = Table_Item_Base::GetItem(_item->_key);
  if (!row) return EditorDebug::LogError("baseitem is null " + ProductForLog(*_item));

  ShowPart(_go_btn_show_item_desc, !TableManager::GetItemDesc(row->_key).empty());
  _image_icon->SetSprite(ResourceManager::Instance().LoadSprite(row->_icon));
  _text_price->SetText(product->price);
  _text_desc->SetText(TableManager::GetItemName(row->_key));
  ShowLabel(_text_limit, LimitText(*_item, PastPurchases::Skipped));
  // The contents and the picture are optional parts of the layout; a tile without them shows just
  // the icon and the texts.
  if (_contents) ShowBundleContents(*_contents, *_item);
  if (_rawimage_icon) ShowPicture();
}

void UICashShop_PackageItem::ShowPicture() {
  const auto& picture = _item->_texture;
  // The icon and the picture take turns. Setting both each time brings the icon back when a tile
  // that had a picture is refilled with an item that has none.
  ShowPart(_image_icon, !picture);
  ShowPart(_rawimage_icon, picture != nullptr);
  if (!picture) return;
  _rawimage_icon->texture = picture;
  _rawimage_icon->color = {};
  // The frame takes the picture's own size, so one of 512 by 256 is shown at 512 by 256 and isn't
  // stretched.
  _rawimage_icon->rect().SetSize({static_cast<float>(picture->Width()), static_cast<float>(picture->Height())});
}

// Unlike the basic tile, this one passes the tap on without a question, as its description has a
// button of its own.
void UICashShop_PackageItem::OnClick() {
  PlayButtonSound();
  if (CheckShopIsOpen()) Raise();
}

void UICashShop_PackageItem::OnClick_ShowItemDesc() { DescribeProduct(GetKey()); }

// ---- Tiles drawn for one package ----

void UICashShop_EventItem::SetItem() {
  if (_package_items.empty()) return;
  bool has_tile = false;
  for (const auto& tile : _package_items) {
    // The first tile with the right id wins and all others are hidden, duplicates too: for key 12,
    // tiles 11, 12 and 12 leave only the second in view.
    const bool is_its_own = _item && !has_tile && tile->ItemId() == GetKey();
    tile->object().SetActive(is_its_own);
    has_tile |= is_its_own;
  }
  if (has_tile) return;
  // Reached if no tile was drawn for this product or no item has been set; the whole cell is
  // hidden then, as it would stand empty.
  EditorDebug::LogError("no item");
  object().SetActive(false);
}

void UIPackageItemDetail::UpdateItemData() {
  const auto* row = Table_CashShop_Package::GetItem(_item_id);
  // The price is found in two steps, from the package's row to its product in the store. If either
  // is missing, the text in the layout stays.
  if (const auto* product = row ? InAppManager::Instance().GetProduct(row->_product_id) : nullptr)
    _text_price->SetText(product->price);
}

void UIPackageItemDetail::OnClick_Item() {
  // The detail has no purchase of its own; its parent handles the tap, with the parent's sound and
  // checks.
  if (_parent) _parent->OnClick();
}

void UIPackageItemForPopup::Lock(bool isLock) {
  // The button and the message change together, so a package that can't be tapped also says why.
  _btn->interactable = !isLock;
  _lockMsg->SetActive(isLock);
  _lockMsg_text->SetText(TableManager::GetString(404 /* You can't buy this right now */));
}
