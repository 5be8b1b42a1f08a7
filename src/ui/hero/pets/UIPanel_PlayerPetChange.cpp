// The window of the hero's pets, with its items and cells.
#include "app/scenes/Scenes.h"
#include "data/PlayedHero.h"
#include "data/lookups/Constants.h"
#include "game/commands/Command.h"
#include "game/commands/account/StatCommands.h"
#include "game/commands/rewards/CashCommands.h"
#include "game/hero/pets/NewPet.h"
#include "records/Account.h"
#include "records/Player.h"
#include "tables/Item.h"
#include "ui/framework/Screens.h"
#include "ui/hero/HeroScreens.h"
#include "ui/hero/pets/RentalClock.h"
#include "ui/hero/pets/UIPanel_AskPetBuy.h"
#include "ui/hero/portraits/UIPortrait_Pet.h"
#include "ui/hero/shelves/Shelves.h"

using namespace HeroScreens;

namespace {

// Looks for the row and not for time left, so a pet whose rental is over still counts.
// RentedSeconds could not tell such a pet from one never rented, as it gives 0 for both.
bool HasEverRented(int32_t pet_key) {
  return std::ranges::any_of(TheHero().pets, [pet_key](const auto& rented) { return rented->pet_id == pet_key; });
}

// Says how long it stays; of a pet that has never been here, what it costs.
void ShowTerms(RentalClock& clock, Text& text, int32_t pet_key) {
  // For a pet never rented, Update stores 0 and writes that it has gone home; the price then
  // replaces this. The clock must run first: at 0 its later calls return early, so the price stays
  // although Update runs every frame.
  clock.Reset();
  clock.Update(text, pet_key);
  if (HasEverRented(pet_key)) return;
  text.color = Color::Hex(0xFFD98A);
  text.SetText(TableManager::GetString(242083 /* from {0} soul stones */, Constants::PetFor6Hours.Whole()));
}

// Asks the server to rent the pet and settles the price only after its yes: the spent soul stones
// are shown and taken off the account held here, and the pet is welcomed. The answer captures just
// the two numbers, so it needs neither the row nor the window that asked.
void Rent(int32_t pet_key, int32_t hours) {
  const auto answered = [=](bool is_rented, const engine::ValueMap*, const std::string& refusal) {
    if (!is_rented) return TellInBox(refusal.empty() ? TableManager::GetString(408 /* That didn't work */) : refusal);
    const int32_t price = UIPanel_AskPetBuy::PriceFor(hours);
    WebClientController::ShowChange({.soul = -price});
    TheAccount().UseCash_ClientOnly(price);
    WelcomePet(pet_key);
  };
  WebClientController::BuySoulPaidItem(pet_key, hours, answered);
}

// A pet in the list, with the button that calls it, or rents it.
class UIPetChangeItem final : public UIShelfItem {
 public:
  void Init(int32_t petKey) {
    _key = petKey;
    UpdateInfo();
  }

  void Release() override { _uiPortrait->Release(); }

  void OnBtnChange() {
    PlayUISound(kEquip_Armor_Cloth);
    if (_remainTime.IsOver()) return Tell(2038 /* This pet has gone home */);
    // The row may be given another pet by Init before the answer comes, so the key asked for is
    // kept.
    WebClientController::SetPlayerPet(_key, Bind(this, [this, key = _key](bool is_set) {
                                        if (is_set) ChangePet(key);
                                      }));
  }

  void OnBtnRent() {
    PlayButtonSound();
    OpenPanel<UIPanel_AskPetBuy>(EUIPanelType::Panel_AskPetBuy, [key = _key](UIPanel_AskPetBuy& question) {
      question._onBuy = [key](int32_t hours) { Rent(key, hours); };
      question.Init(key);
    });
  }

  void OnFrame() override {
    // The clock goes first, since ShowButtons asks it whether the time is over.
    _remainTime.Update(*_textRemainTime, _key);
    ShowButtons();
  }
  FIELDS(UIShelfItem, _container, _frameEquip, _equipIcon, _name, _desc, _textRemainTime, _uiPortrait, _btnEquip,
         _btnRent)

 private:
  void UpdateInfo() {
    const bool is_known = Table_Item_Base::GetItem(_key) != nullptr;
    _container->SetActive(is_known);
    if (!is_known) return;
    _uiPortrait->Init(_key);
    _name->SetText(TableManager::GetItemName(_key));
    _desc->SetText(TableManager::GetItemDesc(_key));
    ShowTerms(_remainTime, *_textRemainTime, _key);
    ShowButtons();
  }

  void ShowButtons() {
    // Three states: a pet whose time is over, or that was never rented, offers the rent button;
    // one with time left offers the call button; the one called shows icon and frame but no
    // button. If pet_id still names a pet with 0 seconds left, it counts as over and can be rented
    // again.
    const bool is_here = !_remainTime.IsOver(), is_called = is_here && TheHero().pet_id == _key;
    _btnRent->SetActive(!is_here);
    _btnEquip->SetActive(is_here && !is_called);
    _equipIcon->SetActive(is_called);
    _frameEquip->SetActive(is_called);
  }

  void ChangePet(int32_t petKey) {
    ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedPet());
    Flash(petKey);
    Tell(2029 /* Your pet is with you! */);
  }

  Ref<SceneObject> _container, _frameEquip, _equipIcon, _btnEquip, _btnRent;
  Ref<Text> _name, _desc, _textRemainTime;
  Ref<UIPortrait_Pet> _uiPortrait;
  RentalClock _remainTime;
};

// A pet in the grid.
class UIPetChangeGridItem final : public UIShelfCell {
 public:
  void Release() override { _uiPortrait->Release(); }

  void OnFrame() override { _remainTime.Update(*_textRemainTime, Key()); }
  FIELDS(UIShelfCell, _textRemainTime, _uiPortrait)

 private:
  void Fill() override {
    const bool is_known = Table_Item_Base::GetItem(Key()) != nullptr;
    _container->SetActive(is_known);
    if (!is_known) return;
    _uiPortrait->Init(Key());
    _name->SetText(TableManager::GetItemName(Key()));
    // Set only when the cell is filled, while the clock runs every frame.
    _frameEquip->SetActive(TheHero().pet_id == Key());
    ShowTerms(_remainTime, *_textRemainTime, Key());
  }

  Ref<Text> _textRemainTime;
  Ref<UIPortrait_Pet> _uiPortrait;
  RentalClock _remainTime;
};

class UIPetChangeGridView final : public UIShelfGrid {
 public:
  UIPetChangeGridView() : UIShelfGrid("UIPetChangeGridItems", false) {}
};

// All pets: first those that the hero has rented, also if their time is over, then those that would like to come.
class UIPanel_PlayerPetChange final : public UIPanel_Shelf {
 public:
  void Show() override {
    // Checked before anything else, so outside the village neither the listener nor the shelf is
    // set up.
    if (!IsInVillage()) return TellInBox(2027 /* Only in the village */);
    ObserverSystem::Handler::RegListner(this, EType::OnChangedPet);
    UIPanel_Shelf::Show();
  }

 private:
  std::vector<int32_t> RefreshItemInfos() override {
    std::vector<int32_t> keys;
    for (const auto* pet : Table_Item_Pet::_list) keys.push_back(pet->_key);
    // Pets once rented come first, and the stable partition keeps the table's order in both
    // groups: of 1, 2, 3, 4 with 2 and 4 rented comes 2, 4, 1, 3.
    std::ranges::stable_partition(keys, HasEverRented);
    return keys;
  }

  SceneObject* OnGetItemByIndex(ListView& list, int32_t index) override {
    SceneObject* item = list.NewRow("UIPetChangeItem");
    item->GetComponent<UIPetChangeItem>()->Init(_keys.at(index));
    return item;
  }

  int32_t ChosenKey() const override { return TheHero().pet_id; }
};

}  // namespace

REGISTER_COMPONENT(UIPetChangeItem);
OPERATIONS(UIPetChangeItem, OnBtnChange, OnBtnRent);
REGISTER_COMPONENT(UIPetChangeGridItem);
REGISTER_COMPONENT(UIPetChangeGridView);
REGISTER_COMPONENT(UIPanel_PlayerPetChange);
