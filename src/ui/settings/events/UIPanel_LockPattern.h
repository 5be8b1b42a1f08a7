#pragma once
#include "ui/framework/UIPanel_Base.h"

class UILockPatternManager;

// Lets the player prove to be one, by tracing a short path over nine dots.
class UIPanel_LockPattern final : public UIPanel_Base {
 public:
  // It runs when the player confirms a right trace.
  void SetAction(std::function<void()> action) { AfterPassAction = std::move(action); }
  void Show() override;
  void Hide() override;
  void OnClick_Confirm();
  void OnClick_Hide();

  void ListFields(engine::FieldList& fields) override;

 private:
  Ref<Button> btnPassConfirm;
  Ref<UILockPatternManager> lockPattern;
  std::function<void()> AfterPassAction;
};
