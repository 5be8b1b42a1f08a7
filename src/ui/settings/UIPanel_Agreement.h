#pragma once
#include "ui/framework/UIPanel_Base.h"

// The terms of service. Ticking the last box accepts them; refusing signs the player out.
class UIPanel_Agreement final : public UIPanel_Base {
 public:
  bool pAgree() const { return agree; }
  // Tells whether every box is ticked.
  bool CheckAgreement() const;
  void OnClick_AgreeTerms();
  void OnClick_DontAgreeTerms();

  void OnStarted() override;
  FIELDS(UIPanel_Base, _toggle_term_agree_1, _btn_term_agree, _text_type_1_1, _text_type_1_2)

 private:
  void SetTerm();
  Task<> COCheckTerm();

  std::vector<Ref<Toggle>> _toggle_term_agree_1;
  Ref<Button> _btn_term_agree;
  Ref<Text> _text_type_1_1, _text_type_1_2;
  bool agree = false;
};
