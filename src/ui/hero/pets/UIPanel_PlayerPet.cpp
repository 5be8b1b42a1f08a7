/*
 * Adds the current pet and its rental clock to the switches of automatic play, which here work on
 * PetOption. Show registers for OnChangedPet and Hide takes the listener off again; in between,
 * ShowPet fetches the pet anew on each event and OnFrame keeps the time current. The clock is not
 * run for an instance pet.
 */
#include "game/hero/pets/Pet.h"
#include "game/hero/pets/PetManager.h"
#include "ui/hero/HeroScreens.h"
#include "ui/hero/pets/RentalClock.h"
#include "ui/hero/pets/UIPanel_AutoChoices.h"
#include "ui/hero/portraits/UIPortrait_Pet.h"

namespace {

// The pet that walks with the hero, how long it stays, and what it does for the hero.
class UIPanel_PlayerPet final : public UIPanel_AutoChoices, public ObserverSystem::Listener {
 public:
  void Show() override {
    UIPanel_AutoChoices::Show();
    ObserverSystem::Handler::RegListner(this, EType::OnChangedPet);
    ShowPet();
    if (_pet) HeroScreens::ShowPart(_textRemainTime, !_pet->pIsInstancePet());
  }

  void Hide() override {
    UIPanel_AutoChoices::Hide();
    ObserverSystem::Handler::RemoveListner(this);
  }

  void OnEvent(const ObserverSystem::Msg::Base&) override { ShowPet(); }
  void OnFrame() override { UpdateRemainTime(); }
  FIELDS(UIPanel_AutoChoices, _portrait, _textName, _textDesc, _textRemainTime)

 private:
  void ShowPet() {
    _pet = PetManager::Instance() ? PetManager::Instance()->pPlayersPet() : nullptr;
    const auto* row = _pet ? _pet->pTableInfo() : nullptr;
    // Without a pet or its row, name, description and portrait stay as they were.
    if (!row) return;
    _textName->SetText(TableManager::GetItemName(row->_key));
    _textDesc->SetText(TableManager::GetItemDesc(row->_key));
    _portrait->Init(row->_resource);
    // Two pets can have the same seconds left, and without Reset the clock would see no change and
    // leave the text alone.
    _remainTime.Reset();
    UpdateRemainTime();
  }

  void UpdateRemainTime() {
    if (_pet && _pet->pTableInfo() && !_pet->pIsInstancePet())
      _remainTime.Update(*_textRemainTime, _pet->pTableInfo()->_key);
  }

  AutoChoices& Choices() override { return PetOption::Instance(); }
  void Save() override { PetOption::Instance().Save(); }
  void Announce() override { ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedPetOption()); }

  Ref<UIPortrait_Pet> _portrait;
  Ref<Text> _textName, _textDesc, _textRemainTime;
  engine::Spawned<Pet> _pet;
  RentalClock _remainTime;
};

}  // namespace

REGISTER_COMPONENT(UIPanel_PlayerPet);
