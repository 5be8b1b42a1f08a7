/*
 * Fills one shared panel with a title and a text and slides it in and out around the base class's
 * fade. Both static functions fetch the panel from the manager, which may yield none.
 */
#include "ui/framework/panels/UIPanel_ContentsInformation.h"

#include "data/tables/TableManager.h"
#include "ui/framework/UIManager.h"

REGISTER_COMPONENT(UIPanel_ContentsInformation);
OPERATIONS(UIPanel_ContentsInformation, Hide);

static constexpr float kOutside = 1280, kSeconds = 0.2f;

Task<> UIPanel_ContentsInformation::ShowInformation(Ref<UIManager> manager, int32_t title, int32_t desc) {
  const auto panel = co_await manager->GetPanel<UIPanel_ContentsInformation>(EUIPanelType::Panel_ContentsInformation);
  if (!panel) co_return;
  panel->SetText(title, desc);
  panel->Show();
}

Task<> UIPanel_ContentsInformation::ShowNoticeBoard(Ref<UIManager> manager, int32_t title, int32_t desc) {
  co_await ShowInformation(manager, title, desc);
  const auto board = co_await manager->GetPanel<UIPanel_ContentsInformation>(EUIPanelType::Panel_ContentsInformation);
  // Has to follow ShowInformation, whose SetText switches this part off for plain explanations.
  if (board) board->_lessons->SetActive(true);
}

void UIPanel_ContentsInformation::SetText(int32_t title, int32_t desc) {
  _text_title->SetText(TableManager::GetString(title));
  _text_desc->SetText(TableManager::GetString(desc));
  _lessons->SetActive(false);
}

void UIPanel_ContentsInformation::Show() {
  UIPanel_Base::Show();
  // Stops a slide out under way, whose end would hide the panel just shown.
  KillTweens(*_wrapper);
  LocalMoveYTo(*_wrapper, 0, kSeconds).From(kOutside).With(Ease::OutBack).RealTime();
}

void UIPanel_ContentsInformation::Hide() {
  KillTweens(*_wrapper);
  LocalMoveYTo(*_wrapper, kOutside, kSeconds).With(Ease::InBack).RealTime().OnEnd(Bind(this, [this] {
    // The base class hides only after the 0.2 s slide, so the panel counts as open until then.
    UIPanel_Base::Hide();
  }));
}
