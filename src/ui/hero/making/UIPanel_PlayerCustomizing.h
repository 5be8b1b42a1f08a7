#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/hero/making/CustomInfo.h"
#include "ui/hero/portraits/UIPortrait.h"

// Lets the player choose a hero's hair, face and clothes. The opener sends what was chosen.
class UIPanel_PlayerCustomizing final : public UIPanel_Base {
 public:
  std::function<void()> _eventConfirm, _eventCancel;
  const CustomInfo& pCustomInfo() const { return _customInfo; }
  int32_t pGender() const { return _gender; }
  // For who has to choose. Call it after Show.
  void HideCancelBtn() { _btnCancel->SetActive(false); }

  // The first time with looks drawn at random, afterwards with those that it was closed with.
  void Show() override;
  void Hide() override;
  Task<bool> HideByBackButton() override;
  void SetGender(int32_t gender);

  void OnClick_OK();
  void OnClick_Cancel();
  void OnClick_Random();
  // The arrows of a line: 0 is the hair's colour, 1 to 7 are the places, 8 is the gender.
  void OnClick_Left(int32_t line) { Step(line, -1); }
  void OnClick_Right(int32_t line) { Step(line, 1); }

  FIELDS(UIPanel_Base, _portrait, _custom_names, _btnCancel)

 private:
  void Step(int32_t line, int32_t step);
  void RefreshParts();

  Ref<UIPortrait> _portrait;
  std::vector<Ref<SceneObject>> _custom_names;  // each with its label
  Ref<SceneObject> _btnCancel;
  bool _isInit = false;
  CustomInfo _customInfo;
  int32_t _gender = 1;
};
