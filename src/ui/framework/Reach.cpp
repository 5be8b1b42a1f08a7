/*
 * Hit-tests the centre of a widget and compares the owning panels; hitting nothing counts as out
 * of reach.
 */
#include "ui/framework/Reach.h"

#include "engine/ui/Ui.h"
#include "ui/framework/UIPanel_Base.h"

bool IsWithinReach(const SceneObject& widget) {
  const Vec2 middle = RectTransform::Of(widget)->ScreenRect().Center();
  const SceneObject* hit = widget.engine().Get<engine::Ui>().Hit(middle);
  return hit && hit->GetComponentInParent<UIPanel_Base>() == widget.GetComponentInParent<UIPanel_Base>();
}
