#pragma once
#include "ui/framework/UIPanel_Base.h"

// Asks whether the player wants to watch a film for a reward. A yes counts once the lock pattern is traced.
class UIPanel_AskRewardWithAds final : public UIPanel_Base {
 public:
  // Sets the question, and who hears the answer. Call it after Show.
  void Init(std::string text, std::function<void(bool confirmed)> onAnswer);
  Task<bool> HideByBackButton() override;

  Task<> OnBtnConfrim();
  // Leads to the cash shop, where the doubled reward is sold.
  Task<> OnBtnDouble();
  void OnBtnCancel(bool isSound = true);

  FIELDS(UIPanel_Base, _textMessage, _gbjBtnDouble)

 private:
  void Answer(bool confirmed);
  void OfferDouble();

  Ref<Text> _textMessage;
  Ref<SceneObject> _gbjBtnDouble;
  std::function<void(bool)> _onBtn;
};
