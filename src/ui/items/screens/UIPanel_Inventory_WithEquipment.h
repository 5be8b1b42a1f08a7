#pragma once
#include "ui/hero/StatLines.h"
#include "ui/items/grids/UIEquipmentSlots.h"
#include "ui/items/screens/UIPanel_WithBags.h"

// The inventory: what the hero wears, what that makes of its stats, and its bags. Time stands still while it is open.
class UIPanel_Inventory_WithEquipment final : public UIPanel_WithBags {
 public:
  void Show() override;
  void Hide() override;
  Task<bool> HideByBackButton() override;
  void Refresh() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void OnClick_OrderASC();
  void OnClick_OderingInventory() { OnClick_OrderASC(); }
  void OnClick_ChangeSkin() { _equipment_slots->Click_ChangeSkin(); }

  // ---- For lessons ----
  UIInventorySlots* InventorySlot() const { return _inventory_slots.get(); }
  UIEquipmentSlots* EquipmentSlot() const { return _equipment_slots.get(); }
  void GoToFirstBag();
  void ShowFocusStat(bool show) { _go_focus_stat->SetActive(show); }
  SceneObject* StatArea() const { return _go_focus_stat->Parent(); }
  // While it is set, the back key does not close the screen.
  void pEquipTutorial(bool is_running) { _equipTutorial = is_running; }

  FIELDS(UIPanel_WithBags, _equipment_slots, _go_focus_stat, _stat_lines)

 private:
  void MakeSlots() override;
  void OnItemBtn(EItemButtonType button, const SlotPointer& slot) override;
  // Writes the stats: green what has risen since the last time, red what has fallen.
  void RefreshPlayerStat();
  void UpdateTextItem(const StatLine& line);

  Ref<UIEquipmentSlots> _equipment_slots;
  Ref<SceneObject> _go_focus_stat, _stat_lines;
  StatValues _stat_values;
  bool _equipTutorial = false;
};
