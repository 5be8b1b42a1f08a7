#pragma once
#include "engine/ui/Control.h"

namespace engine {

class Text;

// A field that the player writes into. While it has the focus the keyboard is open, and its keys do not
// steer.
class TextInput final : public Control {
 public:
  Event<std::string> changed;    // with every letter
  Event<std::string> submitted;  // by Enter, before `ended`
  Event<std::string> ended;      // the keyboard has closed, for whatever reason
  Ref<Text> label;               // shows what is written
  Ref<SceneObject> placeholder;  // shows while nothing is
  bool digits_only = false;
  bool multi_line = false;
  int32_t limit = 0;  // longest text, in UTF-16 units; 0: any

  const std::string& GetText() const { return _text; }
  void SetText(std::string text);
  void SetTextSilently(std::string text);

  void Focus();
  void EndEditing();
  bool IsFocused() const { return _is_focused; }

  void OnPointerClick(const PointerEvent& event) override;
  void OnCreated() override { Show(); }
  void OnFrame() override;
  void OnDisabled() override;
  void Draw(const Brush& brush) override;
  void PrepareContent(Brush& brush) override;
  void ListFields(FieldList& fields) override;

 private:
  void Show();
  void Finish(bool is_submitted);
  // Where the cursor stands, from the label's lower left corner.
  Vec2 CursorPlace() const;
  // How far the text is moved so that the cursor is in view.
  Vec2 Shift() const;

  std::string _text;
  bool _is_focused = false;
  double _typed_at = 0;  // real time of the last change: the cursor blinks from then on
};

}  // namespace engine
