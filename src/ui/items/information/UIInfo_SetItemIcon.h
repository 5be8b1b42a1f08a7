#pragma once
#include "ui/framework/Widgets.h"

// One piece of a legendary set, grey unless the hero wears it. A tap tells what it is. Layouts have it as <SetPiece>.
class UIInfo_SetItemIcon final : public Component {
 public:
  void Init(int32_t itemKey);
  void OnBtn();

  FIELDS(Component, _iconBack, _icon, _iconSealed)

 private:
  Ref<Image> _iconBack, _icon;
  Ref<SceneObject> _iconSealed;
  int32_t _itemKey = 0;
};
