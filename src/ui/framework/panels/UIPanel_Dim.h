#pragma once
#include "ui/framework/UIPanel_Base.h"

// Lies between the game and a conversation, in the colours of the place.
class UIPanel_Dim final : public UIPanel_Base {
 public:
  enum class EType : int32_t { Dark, Black, Bard, Smith, Tailor };
  UIPanel_Dim() { pTweenFade(false); }
  void Init(EType dimType);

  void OnCreated() override;
  FIELDS(UIPanel_Base, _gbjDims)

 private:
  std::vector<Ref<SceneObject>> _gbjDims;  // one for each of the above
};
