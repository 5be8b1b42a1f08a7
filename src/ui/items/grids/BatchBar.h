#pragma once
#include "ui/framework/Widgets.h"

// The buttons with which the player begins to tick items, and then gives up or goes ahead. Layouts have it as the widget
// <BatchButtons>.
class BatchBar final : public Component {
 public:
  // Switches the buttons, and the inventory's mode with them.
  void SetSelecting(bool is_selecting);
  bool IsSelecting() const { return _batch_btn_task->IsActiveInScene(); }
  void SetTask(int32_t text);

  FIELDS(Component, _batch_btn_select, _batch_btn_deselect, _batch_btn_task)

 private:
  Ref<SceneObject> _batch_btn_select, _batch_btn_deselect, _batch_btn_task;
};
