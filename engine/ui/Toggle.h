#pragma once
#include "engine/ui/Control.h"

namespace engine {

class ToggleGroup;

// A check box or a tab: on or off, and of a group only one is on.
class Toggle final : public Control {
 public:
  // Told when it has changed: in a group first the one gone off, then the one gone on, when both have
  // settled.
  Event<bool> changed;
  // Also told of a tap that changes nothing, as on the tab that is open.
  bool tells_every_tap = false;
  Ref<SceneObject> mark;    // shows while it is on
  Ref<SceneObject> unmark;  // shows while it is off
  const Ref<ToggleGroup>& Group() const { return _group; }

  bool IsOn() const { return _is_on; }
  void SetOn(bool on);
  void SetOnSilently(bool on);

  void OnPointerClick(const PointerEvent&) override;
  void OnCreated() override;
  void ListFields(FieldList& fields) override;

 private:
  void Set(bool on);
  // The one of its group that is on, other than itself.
  Toggle* OtherOn() const;
  bool _is_on = false;
  Ref<ToggleGroup> _group;
};

class ToggleGroup final : public Component {
 public:
  bool may_all_be_off = false;

  std::vector<Toggle*> Members() const;
  Toggle* Chosen() const;  // none if all are off
  void Join(Toggle& toggle) { _members.push_back(&toggle); }
  void ListFields(FieldList& fields) override;

 private:
  std::vector<Ref<Toggle>> _members;
};

}  // namespace engine
