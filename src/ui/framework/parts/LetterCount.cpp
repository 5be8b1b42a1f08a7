#include "ui/framework/Widgets.h"

namespace {

// Shows how much is written in a field, once its limit is near.
class LetterCount final : public Component {
 public:
  void OnFrame() override {
    const auto length = static_cast<int32_t>(engine::TextLength(field->GetText()));
    const bool is_near = field->limit > 0 && length >= field->limit - field->limit / 10;
    GetComponent<Text>()->SetText(is_near ? engine::Format("{0:N0} / {1:N0}", length, field->limit) : "");
  }
  FIELDS(Component, field)

 private:
  Ref<TextInput> field;
};
REGISTER_COMPONENT(LetterCount);

}  // namespace
