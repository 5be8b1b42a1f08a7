#pragma once
#include "ui/framework/UIPanel_Base.h"

// The three popups by which a room's client tells of a match that is looked for, and found.

// Asks whether to take a match, for as long as its gauge drains. It stays when the time is up, and after a yes: its
// caller hides it when the room closes.
class UIPanel_MatchingConfrim final : public UIPanel_Base {
 public:
  // Sets who hears the answer, at most once. Call it before each Show.
  void pOnResult(std::function<void(bool accepted)> onResult) { _onResult = std::move(onResult); }
  using UIPanel_Base::Show;
  void Show(std::string message, std::string notice);
  void OnBtnConfirm();
  void OnBtnCancel(bool isSound = true);
  Task<bool> HideByBackButton() override;

  void OnFrame() override;
  FIELDS(UIPanel_Base, _btnConfrim, _btnCancel, _msg, _gauge, _maxTime)

 private:
  void Answer(bool accepted);
  void EnableButtons(bool enabled) { _btnConfrim->interactable = _btnCancel->interactable = enabled; }

  Ref<Button> _btnConfrim, _btnCancel;
  Ref<Text> _msg;
  Ref<Image> _gauge;
  std::function<void(bool)> _onResult;
  float _maxTime = 10, _remainTime = 0;  // seconds of game time
};

// A banner that goes by itself.
class UIPanel_MatchingNotice final : public UIPanel_Base {
 public:
  using UIPanel_Base::Show;
  void Show(std::string message, float seconds);

  FIELDS(UIPanel_Base, _msg)

 private:
  Ref<Text> _msg;
};

// Tells that a match is being looked for, and lets the player stop waiting.
class UIPanel_MatchingCancel final : public UIPanel_Base {
 public:
  using UIPanel_Base::Show;
  void Show(std::string message, std::function<void()> onCancel);
  void OnBtnCancel();

  FIELDS(UIPanel_Base, _msg)

 private:
  Ref<Text> _msg;
  std::function<void()> _onCancel;
};
