/*
 * Takes a coupon code from the player, has it checked and, if it is accepted, offers the way to
 * the mailbox. The length is tested before the request goes out, and the answer comes back to
 * OnChecked, which closes the panel only if the player chooses the mailbox.
 */
#include "core/text/UtilsText.h"
#include "engine/value/Unicode.h"
#include "game/commands/account/ServiceCommands.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/items/ItemScreens.h"

// Redeems a coupon, whose gift comes by mail.
class UIPanel_Coupon final : public UIPanel_Base {
 public:
  void Show() override {
    UIPanel_Base::Show();
    _input->SetText({});
    _input->Focus();
  }

  Task<bool> HideByBackButton() override {
    OnBtnClose();
    co_return true;
  }

  void OnBtnClose() {
    PlayButtonSound();
    Hide();
  }

  void OnClick_CheckCoupon() {
    constexpr size_t kGroup = 4;
    PlayButtonSound();
    const std::string code = Utils::ReplaceWrongCharacter(_input->GetText());
    if (engine::TextLength(code) != 4 * kGroup) return Tell(583 /* A code has 16 characters */);
    // Cuts out the four characters from index * 4 on, so ABCDEFGHIJKLMNOP is sent as
    // ABCD-EFGH-IJKL-MNOP.
    const auto group = [&](size_t index) { return engine::CutText(code, index * kGroup, kGroup); };
    WebClientController::CheckCoupon(engine::Format("{0}-{1}-{2}-{3}", group(0), group(1), group(2), group(3)),
                                     Bind(this, &UIPanel_Coupon::OnChecked));
  }

  FIELDS(UIPanel_Base, _input)

 private:
  void OnChecked(std::optional<bool> is_accepted) {
    // Both a refusal and an answer without a value end here, and the panel stays open with the
    // code still in its field.
    if (is_accepted != true) return;
    const auto answered = Bind(this, [this](bool to_mailbox) {
      if (!to_mailbox) return;
      Hide();
      OpenPanel(EUIPanelType::Panel_PlayerMailbox);
    });
    UIManager::Instance()->ShowMessageBox(
        TableManager::GetString(584 /* A gift is waiting */), EMessageBoxType::ConfirmCancel, answered,
        TableManager::GetString(585 /* To the mailbox */), TableManager::GetString(586 /* Later */));
  }

  Ref<TextInput> _input;
};
REGISTER_COMPONENT(UIPanel_Coupon);
OPERATIONS(UIPanel_Coupon, OnBtnClose, OnClick_CheckCoupon);
