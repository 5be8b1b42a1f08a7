/*
 * Switches on the one object whose index equals the enum value and switches off the rest,
 * beginning with Black.
 */
#include "ui/framework/panels/UIPanel_Dim.h"

REGISTER_COMPONENT(UIPanel_Dim);

void UIPanel_Dim::OnCreated() {
  UIPanel_Base::OnCreated();
  Init(EType::Black);
}

void UIPanel_Dim::Init(EType dimType) {
  for (size_t i = 0; i < _gbjDims.size(); ++i) _gbjDims[i]->SetActive(i == static_cast<size_t>(dimType));
}
