/*
 * Switches its child objects on while the bags are full and off otherwise, and opens the inventory
 * on a click. It looks at the bags when it is enabled and again at each event it has registered
 * for.
 */
#include "core/Handler.h"
#include "core/Messages.h"
#include "game/items/inventory/Inventory.h"
#include "ui/framework/EUIPanelType.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UISound.h"

using engine::Component;

// Shows what stands below it as long as the bags have no empty place, and leads to them.
class FullBags final : public Component, public ObserverSystem::Listener {
 public:
  void OnEnabled() override {
    ObserverSystem::Handler::RegListner(this, EType::OnChangedInven);
    ObserverSystem::Handler::RegListner(this, EType::OnPlayerLoaded);
    Refresh();
  }
  void OnDisabled() override { ObserverSystem::Handler::RemoveListner(this); }
  void OnEvent(const ObserverSystem::Msg::Base&) override { Refresh(); }

  void OnClick_Bags() {
    PlayButtonSound();
    OpenPanel(EUIPanelType::Panel_Inventory_WithEquipment);
  }

 private:
  void Refresh() {
    const Inventory& inventory = Inventory::Instance();
    // Bags without any slots have no empty place either, so they are ruled out first; otherwise
    // they would count as full.
    const bool is_full = !inventory.pInvenSlots().empty() && !inventory.GetInvenEmptySlot();
    // Its own object stays active: switching that off would end the listening, and nothing here
    // would switch it on again.
    for (const auto& child : object().Children()) child->SetActive(is_full);
  }
};
REGISTER_COMPONENT(FullBags);
OPERATIONS(FullBags, OnClick_Bags);
