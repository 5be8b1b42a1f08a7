/*
 * Fills two kinds of tile and carries a tap on the first through to eventClick. OnStarted gathers
 * the buttons and draws the tile; a tap then turns the buttons off, asks the player if need be and
 * ends in OnAnswered, which either turns them on again or passes the tap on. The second tile only
 * draws itself, with a background chosen by the skin's grade.
 */
#include "ui/shop/cells/BlankItems.h"

#include "game/items/ItemTool.h"
#include "game/shop/InAppManager.h"
#include "ui/items/ItemScreens.h"
#include "ui/shop/cells/ProductTexts.h"

using namespace ItemScreens;

REGISTER_COMPONENT(UICashItem);
REGISTER_COMPONENT(UIGoldItem);
OPERATIONS(UICashItem, OnClick);
OPERATIONS(UIGoldItem, OnClick);

void UICashItem::OnStarted() {
  for (Button* button : object().GetComponentsInChildren<Button>(true)) _buttons.push_back(button);
  SetItem();
}

void UICashItem::SetItem() {
  ShowPart(_text_discount, false);
  const auto* row = Table_Item_Base::GetItem(GetKey());
  if (!row) return;
  const auto* product = InAppManager::Instance().GetProduct(GetProductId());
  _text_name->SetText(TableManager::GetItemName(row->_key));
  // The store's own price text comes first. Without a store product, the table's price stands in
  // as a bare number.
  _text_price->SetText(product ? product->price : std::to_string(row->_buy_price));
  _text_count->SetText(std::to_string(GetSoulStone()));
  ItemTool::SetItemIcon(nullptr, _icon.get(), row->_key);
}

void UICashItem::SetInteractive(bool enable) {
  for (const auto& button : _buttons) button->interactable = enable;
}

void UICashItem::OnClick() {
  static constexpr std::string_view kSoldUnasked[] = {"cash_1", "cash_2", "cash_3", "cash_4", "cash_5", "cash_6"};
  // The buttons go off before anything else, so a second tap can't open another question over the
  // first.
  SetInteractive(false);
  PlayButtonSound();
  if (!CheckShopIsOpen()) return;
  // The listed products skip the question, so both answers are given as yes: the purchase is
  // confirmed and there is no box to tick.
  if (std::ranges::count(kSoldUnasked, GetProductId()) > 0) return OnAnswered(true, true);

  const std::string question = TableManager::GetString(702 /* Buy it? */, TableManager::GetItemName(GetKey()),
                                                       TableManager::GetItemDesc(GetKey()));
  const std::string &buy = TableManager::GetString(703 /* Buy */), &cancel = TableManager::GetString(704 /* Cancel */);
  constexpr auto kQuestion = EMessageBoxType::ConfirmCancel;
  if (use_check_unable_refund) {
    UIManager::Instance()->ShowMessageBoxWithCheckbox(question,
                                                      TableManager::GetString(2039 /* It can't be returned */),
                                                      kQuestion, Bind(this, &UICashItem::OnAnswered), buy, cancel);
  } else {
    // This box has no tick to report, so true is passed in its place; otherwise OnAnswered would
    // ask for one.
    const auto answered = Bind(this, [this](bool confirmed) { OnAnswered(confirmed, true); });
    UIManager::Instance()->ShowMessageBox(question, kQuestion, answered, buy, cancel);
  }
}

// A refusal turns the buttons on again. A yes without the tick shows a notice and then runs
// OnClick once more, which puts the question anew. Only a yes with the tick reaches eventClick.
void UICashItem::OnAnswered(bool confirmed, bool knows_it_is_final) {
  if (!confirmed) return SetInteractive(true);
  if (!knows_it_is_final)
    return UIManager::PopupMessageBox(TableManager::GetString(2040 /* Please tick the box first */),
                                      EMessageBoxType::OK, Bind(this, [this](bool) { OnClick(); }));
  // The handler is copied before the call, so it may replace or clear eventClick while it runs.
  if (const auto click = eventClick) click(*this);
}

void UIGoldItem::UpdateInfo() {
  for (const auto& part : {_icon_new, _soldout, _locked, _icon_soul, _icon_gold}) ShowPart(part, false);
  ShowPart(_text_discount, false);
  if (Text* label = _soldout ? _soldout->GetComponentInChildren<Text>(true) : nullptr)
    label->SetText(TableManager::GetString(2100 /* Sold out */));
  if (Table_Item_Base::GetItem(GetKey())) {
    _text_name->SetText(TableManager::GetItemName(GetKey()));
    ItemTool::SetItemIcon(nullptr, _icon.get(), GetKey());
  }
  const auto* skin = Table_Item_Skin::GetItem(GetKey());
  Image* back = GetComponent<Image>();
  if (!skin || !back) return;
  using Grade = decltype(skin->_option_type);
  // The order must match _texBacks: Excellent takes sprite 0, Middle sprite 1 and Normal sprite 2.
  static constexpr Grade kGrades[] = {Grade::Excellent, Grade::Middle, Grade::Normal};
  // The shorter of the two lists sets the limit. With only two sprites, a Normal skin keeps the
  // background it had.
  for (size_t i = 0; i < std::min(std::size(kGrades), _texBacks.size()); ++i)
    if (skin->_option_type == kGrades[i]) back->SetSprite(_texBacks[i]);
}
