/*
 * Holds three panels that don't depend on each other: switches for push messages, a request for a
 * store rating, and a banner. The switches read and write their flags directly in the account
 * record of GlobalData, which is their only state, and report each real change to the server. The
 * other two keep no state of their own.
 */
#include "data/GlobalData.h"
#include "engine/device/Device.h"
#include "game/commands/account/ServiceCommands.h"
#include "records/Account.h"
#include "records/Database.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/framework/UISound.h"

namespace {

// Which messages the server pushes to the device. Each change is sent at once.
class UIPanel_SettingNotification final : public UIPanel_Base {
 public:
  void Show() override {
    UIPanel_Base::Show();
    ShowFlags();
    // The flags already in the record are shown first; ShowFlags is handed to the request so that
    // the switches can be drawn again from the same record.
    WebClientController::GetNotification(Bind(this, &UIPanel_SettingNotification::ShowFlags));
  }

  void OnChange_ToggleMarket(bool on) { Change(Account().noti_market, "market", on); }
  void OnChange_ToggleMail(bool on) { Change(Account().noti_mail, "mail", on); }
  void OnChange_TogglePray(bool on) { Change(Account().noti_pray, "pray", on); }
  void OnChange_ToggleGuild(bool on) { Change(Account().noti_guild, "guild", on); }

  void OnBtnClose() {
    PlayButtonSound();
    Hide();
  }

  FIELDS(UIPanel_Base, _toggle_noti_market, _toggle_noti_mail, _toggle_noti_pray, _toggle_noti_guild)

 private:
  // The database and its account must be loaded before the panel shows, since both pointers are
  // followed directly.
  static DBGame_tb_account& Account() { return *GlobalData::Instance()._database->account; }

  static void Change(bool& flag, const std::string& key, bool on) {
    // std::exchange stores the new value and yields the old one, so a request goes out only on a
    // difference: on over off is sent, on over on is not.
    if (std::exchange(flag, on) != on) WebClientController::SetNotification(key, on);
  }

  void ShowFlags() {
    // Set silently, because these values come from the record and are no choice of the player's to
    // be sent back.
    _toggle_noti_market->SetOnSilently(Account().noti_market);
    _toggle_noti_mail->SetOnSilently(Account().noti_mail);
    _toggle_noti_pray->SetOnSilently(Account().noti_pray);
    _toggle_noti_guild->SetOnSilently(Account().noti_guild);
  }

  Ref<Toggle> _toggle_noti_market, _toggle_noti_mail, _toggle_noti_pray, _toggle_noti_guild;
};
REGISTER_COMPONENT(UIPanel_SettingNotification);
OPERATIONS(UIPanel_SettingNotification, OnChange_ToggleMarket, OnChange_ToggleMail, OnChange_TogglePray,
           OnChange_ToggleGuild, OnBtnClose);

// Asks for a rating in the platform's store.
class UIPanel_Review final : public UIPanel_Base {
 public:
  void OnClick_WriteReview() {
    PlayButtonSound();
    engine().Get<engine::Device>().AskForRating("Hello~ Hero !", "Please leave a comment & rate for us.",
                                                {"Rate Now", "Later", "No, Thanks"}, "");
    WebClientController::Write_GameReview();
  }

  void OnClick_Cancle() {
    PlayButtonSound();
    Hide();
  }
};
REGISTER_COMPONENT(UIPanel_Review);
OPERATIONS(UIPanel_Review, OnClick_WriteReview, OnClick_Cancle);

// Once shown, it stays until the scene ends.
class UIPanel_Banner final : public UIPanel_Base {
 public:
  void Hide() override {}
};
REGISTER_COMPONENT(UIPanel_Banner);

}  // namespace
