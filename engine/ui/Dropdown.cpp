/*
 * Opening builds a passing tree below the canvas: a wall over the screen, a copy of the list on
 * it, and in that a copy of the item for each option. Touching the wall or an entry destroys the
 * wall with all that hangs on it. SetOptions and SetValue both go through SetValueSilently, which
 * keeps the index in range and renews the label.
 */
#include "engine/ui/Dropdown.h"

#include "engine/core/Engine.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "engine/ui/Ui.h"

namespace engine {

REGISTER_COMPONENT(Dropdown);
OPERATION(Dropdown, Open);

void Dropdown::ListFields(FieldList& fields) {
  Control::ListFields(fields);
  fields.Add("options", _options);
  fields.Add("value", _value);
  fields.Add("changed", changed);
  fields.Add("label", label);
  fields.Add("list", list);
  fields.Add("item", item);
}

void Dropdown::SetOptions(std::vector<std::string> options) {
  _options = std::move(options);
  SetValueSilently(_value);
}

void Dropdown::SetValue(int32_t value) {
  const int32_t before = _value;
  SetValueSilently(value);
  // Compared after clamping: with three options 7 becomes 2, and nothing is told if it was 2
  // already.
  if (_value != before) changed.Tell(object(), _value);
}

void Dropdown::SetValueSilently(int32_t value) {
  _value = std::clamp(value, 0, std::max(0, static_cast<int32_t>(_options.size()) - 1));
  ShowLabel();
}

void Dropdown::ShowLabel() {
  if (label) label->SetText(_options.empty() ? "" : _options[static_cast<size_t>(_value)]);
}

void Dropdown::OnPointerClick(const PointerEvent&) {
  if (IsInteractable()) Open();
}

void Dropdown::Open() {
  const auto* canvas = object().GetComponentInParent<Canvas>();
  if (IsOpen() || !canvas || !list || !item) return;
  // A wall over the whole screen, which closes the list when it is touched, and the list in front of it.
  SceneObject& wall = canvas->object().AddChild(object().name + " list");
  RectTransform::Need(wall).Stretch();
  wall.AddComponent<TouchArea>();
  wall.AddComponent<Button>().clicked.Add(Bind(this, &Dropdown::Close));
  _opened = &wall;

  SceneObject& shown = Instantiate(*list, &object());
  shown.SetActive(true);
  shown.SetParent(&wall);
  // `item` lies in the hidden list, not in this copy, so its counterpart is looked up by name.
  SceneObject* original = shown.FindDeep(item->name);
  if (!original) return;
  original->SetActive(false);
  for (size_t i = 0; i < _options.size(); ++i) {
    SceneObject& entry = Instantiate(*original, original->Parent());
    entry.SetActive(true);
    if (auto* text = entry.GetComponentInChildren<Text>()) text->SetText(_options[i]);
    if (auto* button = entry.GetComponentInChildren<Button>()) {
      button->clicked.Add(Bind(this, [this, i] {
        // Closed first, so that listeners to `changed` find the list gone and may open it again.
        Close();
        SetValue(static_cast<int32_t>(i));
      }));
    }
  }
  RectTransform::Need(shown).LayoutNow();
  KeepOnScreen(shown);
}

// Where there is no room below the field the list stands above it, or as low as the screen allows.
void Dropdown::KeepOnScreen(SceneObject& shown) const {
  const Rect list_box = RectTransform::Need(shown).ScreenRect(), field = rect().ScreenRect();
  if (list_box.y >= 0) return;
  // Keeps the same gap above: a field from 50 to 90 and a list from -70 to 40 give a gap of 10 and
  // an `up` of 170, so the list then runs from 100 to 210.
  const float gap = field.y - list_box.Top(), up = field.Top() + gap - list_box.y;
  const bool has_room = list_box.Top() + up <= engine().Get<Ui>().ScreenSize().y;
  shown.SetPosition(shown.Position() + Vec3{0, has_room ? up : -list_box.y});
}

void Dropdown::Close() {
  if (_opened) _opened->Destroy();
  _opened = nullptr;
}

void Dropdown::OnDisabled() {
  // The wall hangs below the canvas, not below this object, and would outlast it.
  Close();
  Control::OnDisabled();
}

}  // namespace engine
