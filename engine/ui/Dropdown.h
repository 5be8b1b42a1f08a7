#pragma once
#include "engine/ui/Control.h"

namespace engine {

class Text;

// Shows one of several options, and the list of all of them while it is open.
class Dropdown final : public Control {
 public:
  Event<int32_t> changed;
  Ref<Text> label;        // shows the chosen option
  Ref<SceneObject> list;  // hidden; a copy of it is shown over everything else
  Ref<SceneObject> item;  // within the list: a Button with a Text, copied for each option

  const std::vector<std::string>& Options() const { return _options; }
  void SetOptions(std::vector<std::string> options);
  // The index of the chosen one.
  int32_t Value() const { return _value; }
  void SetValue(int32_t value);
  void SetValueSilently(int32_t value);

  void Open();
  void Close();
  bool IsOpen() const { return static_cast<bool>(_opened); }

  void OnPointerClick(const PointerEvent&) override;
  void OnCreated() override { ShowLabel(); }
  void OnDisabled() override;
  void ListFields(FieldList& fields) override;

 private:
  void ShowLabel();
  void KeepOnScreen(SceneObject& shown) const;
  std::vector<std::string> _options;
  int32_t _value = 0;
  Ref<SceneObject> _opened;
};

}  // namespace engine
