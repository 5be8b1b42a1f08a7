/*
 * Switches toggles and their marks, and puts out the others of a group when one goes on. Set
 * changes one toggle, SetOnSilently also clears its group, and SetOn adds the group's rule and the
 * events. Toggles join their group in OnCreated.
 */
#include "engine/ui/Toggle.h"

#include "engine/core/Engine.h"

namespace engine {

REGISTER_COMPONENT(Toggle);
REGISTER_COMPONENT(ToggleGroup);
OPERATION(Toggle, SetOn);

void Toggle::ListFields(FieldList& fields) {
  Control::ListFields(fields);
  fields.Add("on", _is_on);
  fields.Add("changed", changed);
  fields.Add("tells_every_tap", tells_every_tap);
  fields.Add("mark", mark);
  fields.Add("unmark", unmark);
  fields.Add("group", _group);
}

void Toggle::OnCreated() {
  if (_group) _group->Join(*this);
  Set(_is_on);
}

void Toggle::Set(bool on) {
  _is_on = on;
  if (mark) mark->SetActive(on);
  if (unmark) unmark->SetActive(!on);
}

Toggle* Toggle::OtherOn() const {
  if (!_group) return nullptr;
  for (Toggle* member : _group->Members())
    if (member != this && member->_is_on) return member;
  return nullptr;
}

void Toggle::SetOnSilently(bool on) {
  if (on) {
    while (Toggle* other = OtherOn()) other->Set(false);
  }
  Set(on);
}

void Toggle::SetOn(bool on) {
  if (on == _is_on) return;
  // The last one on in its group stays on; OnPointerClick sees the unchanged state and may still
  // report the tap.
  if (!on && _group && !_group->may_all_be_off && !OtherOn()) return;
  // Has to be found before SetOnSilently puts it out.
  const Ref<Toggle> gone_off = on ? OtherOn() : nullptr;
  // Listeners may destroy either toggle, so both are held by Ref and checked before telling.
  const Ref<Toggle> self = this;
  SetOnSilently(on);
  if (gone_off) gone_off->changed.Tell(gone_off->object(), false);
  if (self) changed.Tell(object(), on);
}

void Toggle::OnPointerClick(const PointerEvent&) {
  if (!IsInteractable()) return;
  const bool before = _is_on;
  const Ref<Toggle> self = this;
  SetOn(!before);
  if (self && _is_on == before && tells_every_tap) changed.Tell(object(), before);
}

// ---- ToggleGroup ----

void ToggleGroup::ListFields(FieldList& fields) { fields.Add("may_all_be_off", may_all_be_off); }

std::vector<Toggle*> ToggleGroup::Members() const {
  std::vector<Toggle*> members;
  // Passes over toggles that are gone or now name another group.
  for (const Ref<Toggle>& member : _members)
    if (member && member->Group() == this) members.push_back(member.get());
  return members;
}

Toggle* ToggleGroup::Chosen() const {
  for (Toggle* member : Members())
    if (member->IsOn()) return member;
  return nullptr;
}

}  // namespace engine
