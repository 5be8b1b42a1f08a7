/*
 * A coroutine keeps the bars fitted: it lays them out once, sleeps until the screen size differs
 * from the one it read, and lays them out again. Their thickness comes from comparing the shape of
 * the canvas reference with that of the screen, in units of the reference.
 */
#include "ui/framework/panels/UIPanel_LetterBox.h"

#include "engine/ui/Ui.h"
#include "ui/framework/UIManager.h"

REGISTER_COMPONENT(UIPanel_LetterBox);

void UIPanel_LetterBox::Show() {
  UIPanel_Base::Show();
  RectTransform::Need(object()).Stretch();
  object().SetLastSibling();
  _following.Stop();
  _following = engine().scheduler.Run(engine::Segment::Frame, this, CoFollowScreen());
}

Task<> UIPanel_LetterBox::CoFollowScreen() {
  const engine::Ui& ui = engine().Get<engine::Ui>();
  while (true) {
    const Vec2 fitted = ui.ScreenSize();
    Fit();
    co_await engine::Until([&] { return ui.ScreenSize() != fitted; });
  }
}

void UIPanel_LetterBox::Fit() {
  const UIManager* manager = UIManager::Instance();
  if (!manager) return;
  const Vec2 reference = manager->pCanvas().Reference(), screen = engine().Get<engine::Ui>().ScreenSize();
  const float wanted = reference.x / reference.y, real = screen.x / screen.y;
  // A reference of 1600 x 900 on a screen of 2000 x 900 gives real / wanted = 1.25, so 400 units
  // are left over and each side bar gets 200. `above` would be negative here, and the max turns it
  // into 0.
  const float beside = std::max(real / wanted * reference.x - reference.x, 0.0f) / 2;
  const float above = std::max(wanted / real * reference.y - reference.y, 0.0f) / 2;
  object().SetActive(std::max(beside, above) >= 1);  // a window has whole pixels, and is never quite of the shape
  for (const auto& bar : {_left, _right, _top, _bottom}) {
    if (!bar) continue;
    const bool is_beside = bar == _left || bar == _right;
    is_beside ? bar->SetWidth(beside) : bar->SetHeight(above);
    bar->object().SetActive((is_beside ? beside : above) > 0);
  }
}
