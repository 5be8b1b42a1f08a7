#pragma once
#include "ui/framework/UIPanel_Base.h"

class UIManager;

// A title and a text, to explain something.
class UIPanel_ContentsInformation final : public UIPanel_Base {
 public:
  // By the keys of their texts.
  static Task<> ShowInformation(Ref<UIManager> manager, int32_t title, int32_t desc);
  // The same, and offers below to show lessons again.
  static Task<> ShowNoticeBoard(Ref<UIManager> manager, int32_t title, int32_t desc);
  void SetText(int32_t title, int32_t desc);

  void Show() override;
  void Hide() override;

  Ref<Button> btnClose;  // lessons point at it

  FIELDS(UIPanel_Base, btnClose, _wrapper, _text_title, _text_desc, _lessons)

 private:
  Ref<SceneObject> _wrapper;  // slides in from above
  Ref<SceneObject> _lessons;
  Ref<Text> _text_title, _text_desc;
};
