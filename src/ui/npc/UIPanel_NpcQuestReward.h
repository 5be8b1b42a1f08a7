#pragma once
#include "tables/NpcQuest.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/items/cells/UIBaseItemSlot.h"

// Shows what a quest has brought. It pops up after a second, and can be confirmed once it has.
class UIPanel_NpcQuestReward final : public UIPanel_Base {
 public:
  const Table_NpcQuest::Values* _quest = nullptr;  // set it before Show
  Ref<SceneObject> btnOk;

  void Show() override;
  void Hide() override;
  void OnClick_Close(bool isSound = true);

  FIELDS(UIPanel_Base, _window, _item_slots, btnOk)

 private:
  void FillCells();

  Ref<SceneObject> _window;
  std::vector<Ref<UIBaseItemSlot>> _item_slots;
};
