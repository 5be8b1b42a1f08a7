#pragma once
#include "ui/framework/Widgets.h"

// Where a dragged item may be dropped: an outline while one is under way, a highlight when it is over it.
class UIDragArea final : public Component {
 public:
  bool pIsFocus() const { return _isFocus; }
  void SetFocus(bool focus) { _isFocus = focus; }
  void Show() { ShowPart(_focus, true); }
  void Hide() { ShowPart(_focus, false); }
  void ShowOutLine(bool show) { ShowPart(_outline, show); }
  FIELDS(Component, _focus, _outline)

 private:
  static void ShowPart(const Ref<SceneObject>& part, bool show) {
    if (part) part->SetActive(show);
  }
  Ref<SceneObject> _focus, _outline;
  bool _isFocus = false;
};
