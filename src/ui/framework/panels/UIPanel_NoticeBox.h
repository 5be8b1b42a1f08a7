#pragma once
#include "ui/framework/UIPanel_Base.h"

// News before the login. A text that the player has put away for good is known again by its length.
class UIPanel_NoticeBox final : public UIPanel_Base {
 public:
  void SetNotice(std::string message, bool can_be_put_away = true);
  void OnClick_OK() { Close(0); }
  void OnClick_DontShowAgain();

  FIELDS(UIPanel_Base, _msg, _btn_dont_show_again)

 private:
  void Close(int32_t length);
  Ref<Text> _msg;
  Ref<SceneObject> _btn_dont_show_again;
};
