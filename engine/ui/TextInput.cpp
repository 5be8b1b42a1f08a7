/*
 * Edits a string through the one text line of the Input service. Focus opens that line with the
 * field's text, OnFrame copies back what was typed and notices when the line has closed, and
 * Finish tells the listeners. While the field has the focus, Show mixes the letters still being
 * composed into the label, and Shift keeps the cursor in view, for drawing and for taps alike.
 */
#include "engine/ui/TextInput.h"

#include "engine/core/Engine.h"
#include "engine/ui/Text.h"
#include "engine/ui/Ui.h"
#include "engine/window/Input.h"

namespace engine {

REGISTER_COMPONENT(TextInput);
OPERATION(TextInput, Focus);

void TextInput::ListFields(FieldList& fields) {
  Control::ListFields(fields);
  fields.Add("text", _text);
  fields.Add("changed", changed);
  fields.Add("submitted", submitted);
  fields.Add("ended", ended);
  fields.Add("label", label);
  fields.Add("placeholder", placeholder);
  fields.Add("digits_only", digits_only);
  fields.Add("multi_line", multi_line);
  fields.Add("limit", limit);
}

void TextInput::SetText(std::string text) {
  if (text == _text) return;
  SetTextSilently(std::move(text));
  changed.Tell(object(), _text);
}

void TextInput::SetTextSilently(std::string text) {
  _text = std::move(text);
  TextLine& line = engine().Get<Input>().text_line;
  // Text set from outside has to go into the open line too, or OnFrame would copy the old text
  // back. Typed text arrives here already equal, so the line is not opened again.
  if (_is_focused && line.Text() != _text) Focus();
  Show();
}

void TextInput::Focus() {
  if (!IsInteractable()) return;
  Ui& ui = engine().Get<Ui>();
  // The former field has to end first: its EndEditing closes the shared line, which would
  // otherwise cut off this one.
  if (ui.focused && ui.focused != this) ui.focused->EndEditing();
  ui.focused = this;
  _is_focused = true;
  _typed_at = engine().clock.real_time;
  engine().Get<Input>().text_line.Open(
      _text, {.digits_only = digits_only, .multi_line = multi_line, .limit = static_cast<size_t>(std::max(limit, 0))});
  Show();
}

void TextInput::EndEditing() {
  if (!_is_focused) return;
  engine().Get<Input>().text_line.Close();
  Finish(false);
}

void TextInput::Finish(bool is_submitted) {
  // Cleared before anyone is told, so a listener may focus the field again without that being
  // undone here.
  _is_focused = false;
  Show();
  // A listener of `submitted` may destroy the field, so this is checked before `ended` is told.
  const Ref<TextInput> self = this;
  if (is_submitted) submitted.Tell(object(), _text);
  if (self) ended.Tell(object(), _text);
}

void TextInput::OnFrame() {
  if (!_is_focused) return;
  Input& input = engine().Get<Input>();
  const TextLine& line = input.text_line;
  if (line.Text() != _text) {
    _typed_at = engine().clock.real_time;
    SetText(line.Text());
  }
  if (!_is_focused) return;  // whoever was told may have ended it
  // The caret or the composed letters may have changed though the text has not.
  Show();
  if (!line.IsOpen()) return Finish(line.GetState() == TextLine::State::Submitted);
  // A tap beside the field ends it.
  const bool left = std::any_of(input.Pointers().begin(), input.Pointers().end(), [this](const Pointer& pointer) {
    return pointer.pressed && !rect().Contains(pointer.position);
  });
  if (left) EndEditing();
}

void TextInput::OnDisabled() {
  EndEditing();
  Control::OnDisabled();
}

void TextInput::OnPointerClick(const PointerEvent& event) {
  if (!_is_focused) Focus();
  // Focus does nothing on a field that is not interactable, hence the second look.
  if (!_is_focused || !label) return;
  // Takes off the shift with which the text is drawn, since ByteAt expects a place in the unmoved
  // layout.
  const Vec2 at = label->object().ToLocal(event.position) - label->rect().LocalRect().Min() - Shift();
  engine().Get<Input>().text_line.SetCaret(label->Placed().ByteAt(at));
  _typed_at = engine().clock.real_time;
}

// ---- Looks ----

void TextInput::Show() {
  std::string shown = _text;
  if (_is_focused) {
    const TextLine& line = engine().Get<Input>().text_line;
    // insert throws for a place beyond the end, so the caret is limited to the text.
    shown.insert(std::min(line.Caret(), shown.size()), line.Composing());
  }
  if (placeholder && placeholder->IsActive() != shown.empty()) placeholder->SetActive(shown.empty());
  if (label) label->SetText(std::move(shown));
}

Vec2 TextInput::CursorPlace() const {
  const TextLine& line = engine().Get<Input>().text_line;
  return label->Placed().CursorAt(line.Caret() + line.Composing().size());
}

Vec2 TextInput::Shift() const {
  if (!_is_focused || !label) return {};
  const Vec2 cursor = CursorPlace(), size = label->rect().Size();
  // In a label 200 wide, a cursor at 230 moves the text by -34, which leaves 4 units at the right
  // edge for the cursor.
  return {std::min(0.0f, size.x - cursor.x - 4), multi_line ? std::max(0.0f, -cursor.y) : 0};
}

void TextInput::PrepareContent(Brush& brush) {
  brush.ClipTo(rect().ScreenRect());
  brush.shift += brush.to_screen.ApplyVector(Shift());
}

void TextInput::Draw(const Brush& brush) {
  const double since = engine().clock.real_time - _typed_at;
  // Visible in the first half of each second since the last change, so it shows at once after
  // typing.
  if (!_is_focused || !label || std::fmod(since, 1.0) > 0.5) return;
  // Draw runs before PrepareContent has moved the brush, so the shift is added by hand. The place
  // is in the field's own space, which holds for a label directly below it.
  const Vec2 foot = label->rect().LocalRect().Min() + CursorPlace() + Shift();
  const float height = label->Placed().CursorHeight();
  const Vec2 low = label->object().LocalPosition().xy() + foot;
  Mesh mesh;
  const uint32_t color = label->color.Packed();
  mesh.AddQuad({Vertex{low, {}, color}, Vertex{low + Vec2{2, 0}, {}, color}, Vertex{low + Vec2{2, height}, {}, color},
                Vertex{low + Vec2{0, height}, {}, color}});
  brush.Draw(mesh, nullptr);
}

}  // namespace engine
