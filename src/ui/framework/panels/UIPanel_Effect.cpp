#include "ui/framework/UIPanel_Base.h"

namespace {

// Holds effects, which wait hidden until somebody wants them.
class UIPanel_Effect final : public UIPanel_Base {
 public:
  std::vector<Ref<SceneObject>> effectObject;

  void OnCreated() override {
    UIPanel_Base::OnCreated();
    for (const auto& effect : effectObject) effect->SetActive(false);
  }
  FIELDS(UIPanel_Base, effectObject)
};
REGISTER_COMPONENT(UIPanel_Effect);

}  // namespace
