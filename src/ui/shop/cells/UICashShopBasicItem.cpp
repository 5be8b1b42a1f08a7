/*
 * Draws one shop tile and turns a tap on it into `eventClick`. SetItem() fills `_item`, which the
 * getters, the drawing and the taps all read, so a tile without it ignores taps. A product is
 * drawn by UpdateInfo(), while an offer for a film only sets its picture and its name or waiting
 * time. A tap goes from OnClick(), through a question if one is needed, to Raise().
 */
#include "ui/shop/cells/UICashShopBasicItem.h"

#include "app/assets/ResourceManager.h"
#include "core/time/TimeUtils.h"
#include "data/GlobalColors.h"
#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "game/items/inventory/Inventory.h"
#include "game/shop/InAppManager.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/shop/cells/ProductTexts.h"

using engine::Format;
using namespace ItemScreens;

REGISTER_COMPONENT(UICashShopBasicItem);
OPERATIONS(UICashShopBasicItem, OnClick, OnClick_ShowItemDesc);

// Three draws are free from time to time, and during the tutorial the one of the hero's class.
static bool IsFreeDraw(const std::string& product_id) {
  if (InAppManager::IsFreeDrawDue(product_id)) return true;
  const auto hero_class = static_cast<EClass>(TheHero().player_class);
  // In the tutorial a Knight gets equipment_3 free and a Wizard equipment_4; other classes get
  // neither this way.
  return !TheHero().tutorial_complete && ((product_id == "equipment_3" && hero_class == EClass::Knight) ||
                                          (product_id == "equipment_4" && hero_class == EClass::Wizard));
}

void UICashShopBasicItem::SetItem(const BasicProductRow* row, bool use_check_unable_refund) {
  if (!row) return;
  _item.emplace(*row);
  _use_check_unable_refund = use_check_unable_refund;
  // UpdateInfo() leaves the parts set here alone, so the free mark outlasts it. It does hide
  // `_locked`, so SetLock() has to come after it.
  SetFree(IsFreeDraw(row->_product_id));
  UpdateInfo();
}

void UICashShopBasicItem::SetFree(bool free) {
  _is_free = free;
  ShowPart(_go_free, free);
  ShowPart(_go_price, !free);
  ShowPart(_newObject, free);
}

void UICashShopBasicItem::SetLock(bool locked) {
  ShowPart(_locked, locked);
  ShowPart(_newObject, !locked);
}

void UICashShopBasicItem::UpdateInfo() {
  // A tile can be filled again, so marks of the former product are cleared first; ShowPrice() then
  // turns one currency icon back on.
  for (const auto& part : {_icon_new, _soldout, _locked, _icon_soul, _icon_gold}) ShowPart(part, false);
  ShowPart(_text_discount, false);
  ShowLabel(_text_count, GetItemCount() > 1 && !_hide_count_text_force ? Format("{0:N0}", GetItemCount()) : "");
  ShowPrice();
  const auto* row = Table_Item_Base::GetItem(GetKey());
  // Count and price are drawn before this check, so a product without an item row still shows
  // them.
  if (!row) return;
  if (_text_name) _text_name->SetText(TableManager::GetItemName(row->_key));
  ShowPart(_go_btn_show_item_desc, !TableManager::GetItemDesc(row->_key).empty());
  if (_icon) _icon->SetSprite(ResourceManager::Instance().LoadSprite(row->_icon));
}

void UICashShopBasicItem::ShowPrice() {
  if (!_text_price) return;
  const bool costs_souls = GetNeedSoul() > 0;
  if (costs_souls || GetNeedGold() > 0) {
    _text_price->SetText(Format("{0:N0}", costs_souls ? GetNeedSoul() : GetNeedGold()));
    _text_price->color = costs_souls ? GlobalColors::Soul : GlobalColors::Gold;
    ShowPart(costs_souls ? _icon_soul : _icon_gold, true);
  } else if (GetNeedCash() > 0) {
    // The cash amount only decides that there is a price in money; the text is looked up by
    // product id.
    _text_price->SetText(InAppManager::Instance().PriceText(GetProductID()));
  }
}

// ---- Offers for a film ----

void UICashShopBasicItem::SetItem(const Table_CashShop_FreeWithAD::Values* row, int32_t wait,
                                  bool use_check_unable_refund) {
  if (!row) return;
  _item.emplace(*row);
  _use_check_unable_refund = use_check_unable_refund;
  // A countdown still running for the former offer would go on writing over the new name.
  _update_timer.Kill();
  if (_icon) ShowOfferIcon(row->_texture);
  if (!_text_name) return;
  if (wait > 0) return ShowWait(wait);
  // A hero gets so much gold for each of its levels.
  const int64_t times = row->_item_id_1 == ItemId::kGold ? TheHero().stat->level : 1;
  _text_name->SetText(Format("{0} +{1:N0}", TableManager::GetItemName(row->_item_id_1), row->_item_count_1 * times));
}

void UICashShopBasicItem::ShowOfferIcon(texture picture) {
  constexpr float kLeastWidth = 128;
  _icon->SetSprite(ResourceManager::Instance().LoadSprite(picture));
  if (!_icon->GetSprite()) return;
  const Vec2 size = _icon->NativeSize();
  // Narrow pictures grow in both directions, so 64 x 32 becomes 128 x 64. The test for a width
  // above 0 prevents a division by zero.
  _icon->rect().SetSize(size.x > 0 && size.x < kLeastWidth ? size * (kLeastWidth / size.x) : size);
}

void UICashShopBasicItem::ShowWait(int32_t seconds) {
  _text_name->SetText(TimeUtils::GetRemainTimeString(int64_t{seconds}));
  // A wait of a minute or more stays as a fixed text; only shorter ones count down.
  if (seconds >= 60) return;
  const auto show = [this](float left) {
    // Rounding up shows 5 while 4.2 seconds are left, and 0 only at the end.
    _text_name->SetText(TimeUtils::GetRemainTimeString_5(static_cast<int32_t>(std::ceil(left))));
  };
  const auto length = static_cast<float>(seconds);
  // Falling evenly from 45 to 0 in 45 seconds, the value is itself the time left.
  _update_timer = engine::TweenValue<float>(this, length, 0, length, show).With(Ease::Linear).RealTime();
}

// ---- Taps ----

static bool IsBagTooMany(const CashShopItem& item) {
  return item._item_id1 == ItemId::kBag && std::ssize(Inventory::Instance().pInvenBagIDs()) >= kMostBags;
}

void UICashShopBasicItem::OnClick() {
  PlayButtonSound();
  if (!_item) return;
  // This comes before the shortcut for free products, so a free bag is refused too.
  if (IsBagTooMany(*_item)) return Tell(246902 /* {0} bags are all you can carry */, kMostBags);
  if (_is_free || !_item->_purchase_check) return Raise();
  AskThen(PurchaseQuestion(*_item), Bind(this, &UICashShopBasicItem::Raise));
}

void UICashShopBasicItem::Raise() {
  // SetFree() clears `_is_free`, so the handler needs the value from before.
  const bool was_free = _is_free;
  if (was_free) SetFree(false);
  // The handler and the item are passed as copies, so a handler may refill this tile or replace
  // `eventClick` while it runs.
  if (const auto click = eventClick) click(CashShopItem(*_item), 0, was_free);
}

void UICashShopBasicItem::OnClick_ShowItemDesc() {
  PlayButtonSound();
  DescribeProduct(GetKey());
}
