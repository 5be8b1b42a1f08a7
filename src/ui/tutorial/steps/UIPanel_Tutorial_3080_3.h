#pragma once
#include "engine/tween/TweenPlayer.h"
#include "ui/tutorial/steps/QuestGuides.h"

class Slot;
class UIPanel_EquipUpgrade;

// Teaches reinforcing. Until something lies on the anvil it follows the hero's first weapon through the bags: it points at
// the tab that hides it, or shows how it is dragged. The later steps are for its caller to take.
class UIPanel_Tutorial_3080_3 final : public MenuGuide {
 public:
  void Show() override;
  void ShowDragAndDrop();
  void ShowGoToReinforce() { Mark("_gbjGoToReinforce"); }
  void ShowGoToReinforceDetail() { Mark("_gbjGoToReinforceDetail"); }
  void ShowGoToClosePopup() { Mark("_gbjClosePopup"); }
  // After this it follows the weapon never again.
  void ShowClosePanel();
  bool IsShowGoToReinforce() const { return IsMarked("_gbjGoToReinforce"); }
  bool IsShowGoToReinforceDetail() const { return IsMarked("_gbjGoToReinforceDetail"); }

  void OnCreated() override;
  void OnFrame() override;
  FIELDS(UIPanel_Base, _gbjDragAndDropEquip, _gbjGoToBag, _gesture)

 private:
  Task<> GetInventory();
  std::shared_ptr<Slot> FindWeapon() const;
  void PointItem();
  Task<> CoSettle();
  // Points at the weapon's tab, or else at the weapon; with `force` anew, also if it does so already.
  void CheckBag(bool force);
  void PointAtTab(engine::Vec3 position);
  Task<> CoSetTweenPositionFrom();

  Ref<SceneObject> _gbjDragAndDropEquip, _gbjGoToBag;
  Ref<engine::PositionTween> _gesture;
  engine::Vec3 initCursor;  // where the gesture begins as authored
  Ref<UIPanel_EquipUpgrade> uiUpgrade;
  std::shared_ptr<Slot> pointToSlot;
  bool runningSettleWait = false;
  bool alreadyReinforce = false;
};
