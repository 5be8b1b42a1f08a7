// The window of the hero's pets, with its items and cells.
#include "app/scenes/Scenes.h"
#include "data/PlayedHero.h"
#include "game/commands/account/StatCommands.h"
#include "records/Player.h"
#include "tables/Item.h"
#include "ui/framework/Screens.h"
#include "ui/hero/HeroScreens.h"
#include "ui/hero/pets/RentalClock.h"
#include "ui/hero/portraits/UIPortrait_Pet.h"
#include "ui/hero/shelves/Shelves.h"
#include "ui/shop/UIPanel_CashShop.h"

using namespace HeroScreens;

namespace {

// A pet in the list, with the button that calls it.
class UIPetChangeItem final : public UIShelfItem {
 public:
  void Init(int32_t petKey) {
    _key = petKey;
    _remainTime.Reset();
    UpdateInfo();
  }

  void Release() override { _uiPortrait->Release(); }

  void OnBtnChange() {
    PlayUISound(kEquip_Armor_Cloth);
    if (_remainTime.IsOver()) return Tell(2038 /* This pet has gone home */);
    WebClientController::SetPlayerPet(_key, Bind(this, [this, key = _key](bool is_set) {
                                        if (is_set) ChangePet(key);
                                      }));
  }

  void OnFrame() override { _remainTime.Update(*_textRemainTime, _key); }
  FIELDS(UIShelfItem, _container, _frameEquip, _equipIcon, _name, _desc, _textRemainTime, _uiPortrait, _btnEquip)

 private:
  void UpdateInfo() {
    const bool is_known = Table_Item_Base::GetItem(_key) != nullptr, is_called = TheHero().pet_id == _key;
    _container->SetActive(is_known);
    if (!is_known) return;
    _uiPortrait->Init(_key);
    _name->SetText(TableManager::GetItemName(_key));
    _desc->SetText(TableManager::GetItemDesc(_key));
    _btnEquip->SetActive(!is_called);
    _equipIcon->SetActive(is_called);
    _frameEquip->SetActive(is_called);
    OnFrame();
  }

  void ChangePet(int32_t petKey) {
    ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedPet());
    Flash(petKey);
    Tell(2029 /* Your pet is with you! */);
  }

  Ref<SceneObject> _container, _frameEquip, _equipIcon, _btnEquip;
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
    _frameEquip->SetActive(TheHero().pet_id == Key());
    _remainTime.Reset();
    OnFrame();
  }

  Ref<Text> _textRemainTime;
  Ref<UIPortrait_Pet> _uiPortrait;
  RentalClock _remainTime;
};

class UIPetChangeGridView final : public UIShelfGrid {
 public:
  UIPetChangeGridView() : UIShelfGrid("UIPetChangeGridItems", false) {}
};

// The pets that the hero has rented, also those whose time is over.
class UIPanel_PlayerPetChange final : public UIPanel_Shelf {
 public:
  void Show() override {
    if (!IsInVillage()) return TellInBox(2027 /* Only in the village */);
    ObserverSystem::Handler::RegListner(this, EType::OnChangedPet);
    UIPanel_Shelf::Show();
  }

 private:
  std::vector<int32_t> RefreshItemInfos() override {
    std::vector<int32_t> keys;
    for (const auto* pet : Table_Item_Pet::_list)
      if (std::ranges::any_of(TheHero().pets, [pet](const auto& rented) { return rented->pet_id == pet->_key; }))
        keys.push_back(pet->_key);
    return keys;
  }

  SceneObject* OnGetItemByIndex(ListView& list, int32_t index) override {
    SceneObject* item = list.NewRow("UIPetChangeItem");
    item->GetComponent<UIPetChangeItem>()->Init(_keys.at(index));
    return item;
  }

  int32_t ChosenKey() const override { return TheHero().pet_id; }
  void GoToShelf(UIPanel_CashShop& shop) override { shop.GoToPet(); }
};

}  // namespace

REGISTER_COMPONENT(UIPetChangeItem);
OPERATIONS(UIPetChangeItem, OnBtnChange);
REGISTER_COMPONENT(UIPetChangeGridItem);
REGISTER_COMPONENT(UIPetChangeGridView);
REGISTER_COMPONENT(UIPanel_PlayerPetChange);
