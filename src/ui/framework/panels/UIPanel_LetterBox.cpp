#include "ui/framework/panels/UIPanel_LetterBox.h"

#include "engine/ui/Ui.h"
#include "ui/framework/UIManager.h"

REGISTER_COMPONENT(UIPanel_LetterBox);

void UIPanel_LetterBox::Show() {
  UIPanel_Base::Show();
  RectTransform::Need(object()).Stretch();
  object().SetLastSibling();
  _following.Stop();
  _following = engine().scheduler.Run(engine::Segment::Slow, this, CoFollowScreen(), {.real_time = true});
}

Task<> UIPanel_LetterBox::CoFollowScreen() {
  while (true) {
    Fit();
    co_await engine::RealSeconds(5);
  }
}

void UIPanel_LetterBox::Fit() {
  const UIManager* manager = UIManager::Instance();
  if (!manager) return;
  const Vec2 reference = manager->pCanvas().Reference(), screen = engine().Get<engine::Ui>().ScreenSize();
  const float wanted = reference.x / reference.y, real = screen.x / screen.y;
  const float beside = std::max(real / wanted * reference.x - reference.x, 0.0f) / 2;
  const float above = std::max(wanted / real * reference.y - reference.y, 0.0f) / 2;
  object().SetActive(wanted != real);
  for (const auto& bar : {_left, _right})
    if (bar) bar->SetWidth(beside);
  for (const auto& bar : {_top, _bottom})
    if (bar) bar->SetHeight(above);
}
