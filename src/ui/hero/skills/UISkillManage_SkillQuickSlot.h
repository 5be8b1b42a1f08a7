#pragma once
#include "ui/framework/Widgets.h"

class SkillQuick;

// One of the hero's skill buttons, to be tapped or dragged onto another. Only the first finger counts.
class UISkillManage_SkillQuickSlot final : public Component, public engine::PressListener, public engine::DragListener {
 public:
  using Callback = std::function<void(UISkillManage_SkillQuickSlot&)>;

  // A dragged icon is drawn on `dragIconParent`.
  void Init(std::shared_ptr<SkillQuick> quick, Callback onSelected, Callback onStartDrag,
            Ref<SceneObject> dragIconParent);
  void Refresh();
  void SetFocus(bool on) { _focus->SetActive(on); }
  bool pIsFocus() const { return _focus->IsActive(); }
  void pIsDragable(bool can_be) { _isDragable = can_be; }
  const std::shared_ptr<SkillQuick>& pQuick() const { return _quick; }

  void OnPointerClick(const engine::PointerEvent& event) override;
  void OnDragReady(const engine::PointerEvent&) override { _was_dragged = false; }
  void OnDrag(const engine::PointerEvent& event) override;
  void OnEndDrag(const engine::PointerEvent& event) override;
  FIELDS(Component, _icon, _focus)

 private:
  // The button under the finger; none if there is none.
  static UISkillManage_SkillQuickSlot* Raycast();
  void PutIconBack();

  Ref<Image> _icon;
  Ref<SceneObject> _focus, _dragIconParent;
  std::shared_ptr<SkillQuick> _quick;
  Callback _onSelected, _onStartDrag;
  Ref<UISkillManage_SkillQuickSlot> _overrapSlot;
  bool _isDragable = false, _isDrag = false;
  bool _was_dragged = false;  // since the finger came down
};
