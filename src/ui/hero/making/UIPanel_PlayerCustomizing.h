#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/hero/making/CustomInfo.h"

// Lets the player choose a hero's hair, face and clothes. The opener sends what was chosen.
class UIPanel_PlayerCustomizing final : public UIPanel_Base {
 public:
  std::function<void()> _eventConfirm, _eventCancel;
  const CustomInfo& pCustomInfo() const { return _customInfo; }
  int32_t pGender() const { return _gender; }
  // For who has to choose. Call it after Show.
  void HideCancelBtn();

 private:
  CustomInfo _customInfo;
  int32_t _gender = 1;
};
