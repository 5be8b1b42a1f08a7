#pragma once
#include "engine/text/TextLayout.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"

// The questions that the player has to answer, the newest on top. Time stands still until all are answered.
// UIManager::ShowMessageBox asks one.
//
// A box that shows more than words derives from it, keeps a list of its own messages and hands that to the
// functions below.
class UIMessageBox : public UIPanel_Base {
 public:
  struct Message {
    EMessageBoxType _type{};
    std::string _msg;
    std::string _msg_check;              // beside the check box
    std::string _ok_text, _cancel_text;  // blank ones read "OK" and "Cancel" in the player's language
    engine::TextAnchor _text_anchor = engine::TextAnchor::MiddleCenter;
    // One of them hears the answer. The second one makes the check box visible.
    std::function<void(bool confirmed)> _resultAction;
    std::function<void(bool confirmed, bool checked)> _resultCheckAction;
    int32_t _uid = 0;
  };
  using Messages = std::vector<std::shared_ptr<Message>>;  // the last one shows

  // Gives the number by which RemoveMessage knows it.
  int32_t PushMessage(Message message) { return Push(_msgs, std::make_shared<Message>(std::move(message))); }
  // Takes it back without an answer.
  void RemoveMessage(int32_t uid) { Remove(_msgs, uid); }

  virtual void RefreshControls() { ShowTop(_msgs); }
  virtual void OnBtnConfirm(bool isSound = true) { Answer(_msgs, true, isSound); }
  virtual void OnBtnCancel(bool isSound = true) { Answer(_msgs, false, isSound); }
  // Says OK where that is the only answer, else no.
  Task<bool> HideByBackButton() override;

  Ref<SceneObject> _btnConfirm;  // lessons point at it

  FIELDS(UIPanel_Base, _label, _btnOK, _btnConfirm, _btnCancel, _toggle_check)

 protected:
  int32_t Push(Messages& messages, std::shared_ptr<Message> message);
  void Answer(Messages& messages, bool confirmed, bool isSound);
  void Remove(Messages& messages, int32_t uid);
  void ShowTop(const Messages& messages);

 private:
  void PopMessage(Messages& messages);
  void ShowNext(const Messages& messages);

  Ref<Text> _label;
  Ref<SceneObject> _btnOK, _btnCancel;
  Ref<Toggle> _toggle_check;
  Messages _msgs;
  int32_t _uniqueKey = 1;
};
