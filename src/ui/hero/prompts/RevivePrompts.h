#pragma once
#include "ui/framework/UIPanel_Base.h"

// Offers a fallen hero the way back by an item or by a film, for ten seconds. It only asks: its owner sets `pOnResult`
// before each Show, and acts on the answer.
class UIPanel_PlayerRevive final : public UIPanel_Base {
 public:
  enum class ReviveType : int32_t { NO, USE_ITEM, REWARDAD };

  void pOnResult(std::function<void(ReviveType)> onResult) { _onResult = std::move(onResult); }
  void Show() override;
  void Hide() override;
  Task<bool> HideByBackButton() override;
  void SetButtonInteractable(bool on) { engine::SetButtonsInteractable(object(), on, true); }

  void OnBtnConfirm();
  void OnBtnCancel(bool isSound = true);
  void OnClick_ViewRewardAD();

  void OnFrame() override;
  FIELDS(UIPanel_Base, _icon, _gauge, _text_offer, _btn_use, _btn_view_rewardad_revive, _maxTime)

 private:
  void BeginCountDown();
  void Answer(ReviveType answer);

  Ref<Image> _icon, _gauge;
  Ref<Text> _text_offer;
  Ref<SceneObject> _btn_use, _btn_view_rewardad_revive;
  std::function<void(ReviveType)> _onResult;
  float _maxTime = 10, _remainTime = 0;  // seconds
  bool _isUpdate = false;
  Job<> _unlock;
};

// Asks a fallen hero whether to get up again. After a yes it stays until its owner hides it.
class UIPanel_PlayerReviveWithReward final : public UIPanel_Base {
 public:
  void pOnResult(std::function<void(bool)> onResult) { _onResult = std::move(onResult); }
  void Show() override;
  void OnBtnConfirm();
  void OnBtnCancel(bool isSound = true);

  FIELDS(UIPanel_Base, _btnYes)

 private:
  Ref<Button> _btnYes;
  std::function<void(bool)> _onResult;
};
