#pragma once
#include "ui/framework/UIPanel_Base.h"

// Asks whether to spend a ticket on a boss rush, or on its next boss.
class UIPanel_AskEnterBossRush final : public UIPanel_Base {
 public:
  // After a yes the panel stays: the entry is the caller's.
  void Init(bool isReEnter, std::function<void(bool enter)> onAnswer);

  void OnBtnConfrim();
  void OnBtnCancel(bool isSound = true);
  void OnBtnBuy();
  Task<bool> HideByBackButton() override;

  void OnFixedStep() override { ShowTickets(); }
  FIELDS(UIPanel_Base, _textDesc, _textTicketDesc, _textRemainTicket, _textRemainTIme)

 private:
  void ShowTickets();

  Ref<Text> _textDesc, _textTicketDesc, _textRemainTicket, _textRemainTIme;
  std::function<void(bool)> _onBtn;
};
