#pragma once
#include "ui/framework/Widgets.h"

// A window of a panel about other players; each <SocialPage> is one. One that stands in another closes with it, so that
// it is not still there when that comes back.
class SocialWindow final : public Component {
 public:
  // Closes the innermost of those that are open below, as a tap on its cross would. False if there is none.
  static bool CloseInnermost(const SceneObject& panel);

  void OnDisabled() override;
};
