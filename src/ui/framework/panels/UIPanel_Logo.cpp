#include "ui/framework/UIPanel_Base.h"

namespace {

// A plain bar of progress with a line of text.
class UIPanel_Logo final : public UIPanel_Base {
 public:
  UIPanel_Logo() { pTweenFade(false); }

  void Show() override {
    UIPanel_Base::Show();
    _slider->object().SetActive(true);
    SetPercent(0, "");
  }

  // From 0 to 1, at which the bar goes.
  void SetPercent(float percent, std::string text) {
    if (percent >= 1) return _slider->object().SetActive(false);
    _slider->SetValueSilently(percent);
    _text->SetText(std::move(text));
  }

  FIELDS(UIPanel_Base, _slider, _text)

 private:
  Ref<Slider> _slider;
  Ref<Text> _text;
};
REGISTER_COMPONENT(UIPanel_Logo);

}  // namespace
