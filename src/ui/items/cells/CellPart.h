#pragma once
#include "ui/framework/Widgets.h"

// Copies the part of that name from the layout UIItemSlot_Parts into `holder`, among its other parts in their order there.
SceneObject& MakeCellPart(SceneObject& holder, std::string_view name);

// A mark or label that few cells ever show, and that is therefore made only when it is first needed. `T` is its component,
// or SceneObject.
template <class T>
class CellPart {
 public:
  // `holder` is a field of the same cell.
  CellPart(const Ref<SceneObject>& holder, const char* name) : _holder(holder), _name(name) {}

  // Gives the part, after making it if `is_needed`; none if it has never been needed.
  const Ref<T>& MadeIf(bool is_needed) {
    if (!is_needed || _object) return _part;
    _object = &MakeCellPart(*_holder, _name);
    if constexpr (std::is_same_v<T, SceneObject>) {
      _part = _object;
    } else {
      _part = _object->GetComponent<T>();
    }
    return _part;
  }
  T* operator->() { return MadeIf(true).get(); }

  void Show(bool show) {
    if (MadeIf(show)) _object->SetActive(show);
  }
  // Writes a label, which is hidden while it has nothing to say.
  void Write(std::string text) {
    Show(!text.empty());
    if (_part) _part->SetText(std::move(text));
  }

 private:
  const Ref<SceneObject>& _holder;
  const char* _name;
  Ref<SceneObject> _object;
  Ref<T> _part;
};
