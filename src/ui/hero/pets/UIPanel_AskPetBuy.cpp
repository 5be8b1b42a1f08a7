/*
 * Lets the player pick one of three rental times and hands the hours to _onBuy. Init fills the
 * window, OnToggle keeps the chosen time and shows its price, and OnBtnBuy passes that time on
 * once the box is ticked. Set _onBuy before the button can be pressed, since without it the window
 * just closes.
 */
#include "ui/hero/pets/UIPanel_AskPetBuy.h"

#include "data/lookups/Constants.h"
#include "tables/Item.h"
#include "ui/framework/Screens.h"
#include "ui/hero/HeroScreens.h"

REGISTER_COMPONENT(UIPanel_AskPetBuy);
OPERATIONS(UIPanel_AskPetBuy, OnToggle, OnBtnBuy, OnBtnCancel);

namespace {

struct Rental {
  const char* label;
  int32_t unit;  // a text
  int32_t hours;
  GlobalConstant price;
};
// Toggles and labels follow this order, so 10 days, or 240 hours, belong to index 1.
constexpr Rental kRentals[] = {{"6 {0}", 536 /* h */, 6, Constants::PetFor6Hours},
                               {"10 {0}", 535 /* d */, 240, Constants::PetFor10Days},
                               {"30 {0}", 535 /* d */, 720, Constants::PetFor30Days}};

}  // namespace

int32_t UIPanel_AskPetBuy::PriceFor(int32_t duration_hour) {
  const Rental* rental = std::ranges::find(kRentals, duration_hour, &Rental::hours);
  // A time that is not on offer costs 0.
  return rental == std::end(kRentals) ? 0 : rental->price.Whole();
}

void UIPanel_AskPetBuy::Init(int32_t petKey) {
  if (Table_Item_Pet::GetItem(petKey)) {
    _portrait->Init(petKey);
    _textName->SetText(TableManager::GetItemName(petKey));
    _textDesc->SetText(TableManager::GetItemDesc(petKey));
  }
  _toggles.at(0)->SetOnSilently(true);
  // Called by hand, since the silent switch leaves time and price unset.
  OnToggle(0);
  for (size_t i = 0; const Rental& rental : kRentals)
    _labels.at(i++)->SetText(engine::Format(rental.label, TableManager::GetString(rental.unit)));
  _toggle_agree->SetOn(false);
}

void UIPanel_AskPetBuy::OnToggle(size_t index) {
  if (!_toggles.at(index)->IsOn()) return;
  PlayButtonSound();
  _duration_hour = kRentals[index].hours;
  _textNeedSoul->SetText(TableManager::GetString(2025 /* {0} soul stones */, kRentals[index].price.Whole()));
}

void UIPanel_AskPetBuy::OnBtnBuy() {
  PlayButtonSound();
  if (!_toggle_agree->IsOn()) return TellInBox(2040 /* Please tick the box first */);
  if (_onBuy) _onBuy(_duration_hour);
  Hide();
}

void UIPanel_AskPetBuy::OnBtnCancel(bool isSound) {
  if (isSound) PlayButtonSound();
  Hide();
}
