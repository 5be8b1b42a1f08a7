/*
 * Shows the player's own invitation codes, lets him copy or generate them, and takes in one code
 * from somebody else. Show clears the view and asks the server for both the own and the used
 * codes. ShowMyCoupons then fills the labels and _codes under the same index, on which CopyCode
 * relies.
 */
#include "data/records/RecordReader.h"
#include "engine/device/Device.h"
#include "game/commands/social/FriendCommands.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/social/SocialScreens.h"

using namespace Social;

// The codes with which the player invites friends, and the field for that of the friend who has invited him.
class UIPanel_InvateFriend final : public UIPanel_Base {
 public:
  void Show() override {
    UIPanel_Base::Show();
    _coupon_text.clear();
    _input->SetTextSilently("");
    _input_wrapper->SetActive(false);
    _btn_generate_coupon->SetActive(false);
    for (const auto& effect : _my_coupons_effects) effect->SetActive(false);
    // The labels are reset but kept hidden until ShowMyCoupons reveals them. Those that get no
    // code then keep this text.
    for (const auto& text : _my_coupons) {
      text->SetText(TableManager::GetString(2099 /* No code yet */));
      text->color = kFaded;
      ShowPart(text, false);
    }
    WebClientController::FriendsCoupon_Get(Bind(this, [this](const Coupons* own, const Coupons* used) {
      // Only when both lists are missing has the call failed. A missing own list counts as having
      // no codes, and a missing or empty used list leaves the field open.
      if (!own && !used) return Tell(kSomethingWentWrong);
      ShowMyCoupons(own);
      _input_wrapper->SetActive(!used || used->empty());
    }));
  }

  Task<bool> HideByBackButton() override {
    OnBtnClose();
    co_return true;
  }

  void OnBtnClose() {
    PlayButtonSound();
    Hide();
  }

  void OnClick_GenerateCode() {
    PlayButtonSound();
    WebClientController::FriendsCoupon_Generate(Bind(this, [this](const Coupons* made) {
      if (made) ShowMyCoupons(made);
    }));
  }

  void OnClick_Coupon1() { CopyCode(0); }
  void OnClick_Coupon2() { CopyCode(1); }
  void OnClick_Coupon3() { CopyCode(2); }
  void OnClick_Coupon4() { CopyCode(3); }
  void OnClick_Coupon5() { CopyCode(4); }

  void OnChangeCoupon() {
    // Typing "ab12-cd34" leaves "AB12CD34", so codes are accepted with or without dashes. The
    // result is written back silently because this runs on a change of that very field.
    _coupon_text = engine::UpperCase(engine::ReplaceAll(Utils::ReplaceWrongCharacter(_input->GetText()), "-", ""));
    _input->SetTextSilently(_coupon_text);
  }

  void OnClick_UseCoupon() {
    constexpr size_t kGroup = 4;
    PlayButtonSound();
    if (engine::TextLength(_coupon_text) != 4 * kGroup) return Tell(602 /* A code has 16 characters */);
    // The dashes are put back for the server: "ABCD1234EFGH5678" is sent as "ABCD-1234-EFGH-5678".
    const auto group = [this](size_t index) { return engine::CutText(_coupon_text, index * kGroup, kGroup); };
    WebClientController::FriendsCoupon_Use(engine::Format("{0}-{1}-{2}-{3}", group(0), group(1), group(2), group(3)),
                                           Bind(this, [this](bool is_used) { _input_wrapper->SetActive(!is_used); }));
  }

  FIELDS(UIPanel_Base, _my_coupons, _my_coupons_effects, _input_wrapper, _input, _btn_generate_coupon)

 private:
  using Coupons = engine::ValueList;

  // It is there to be passed on.
  void CopyCode(size_t index) {
    PlayButtonSound();
    // There are five buttons but perhaps fewer codes, so the index is checked first.
    if (index >= _codes.size()) return Tell(2099 /* No code yet */);
    engine().Get<engine::Device>().SetClipboard(_codes[index]);
    Tell(242001 /* Copied. Paste it wherever you like. */);
  }

  void ShowMyCoupons(const Coupons* coupons) {
    // Codes beyond the number of labels are dropped. The effects are indexed alongside, so there
    // must be at least as many of them as labels.
    const size_t count = coupons ? std::min(coupons->size(), _my_coupons.size()) : 0;
    for (const auto& text : _my_coupons) ShowPart(text, true);
    _btn_generate_coupon->SetActive(count == 0);
    _codes.clear();
    for (size_t i = 0; i < count; ++i) {
      // _codes keeps the text as it came, for the clipboard, while the label gets what Shown makes
      // of it.
      const std::string code = Shown(_codes.emplace_back(ValueAt((*coupons)[i], "coupon").ToText()));
      // An account id other than 0 means that somebody has redeemed the code.
      const bool is_used = AsInt64(ValueAt((*coupons)[i], "use_account_id")) != 0;
      _my_coupons[i]->SetText(TableManager::GetString(is_used ? 600 /* {0} (used) */ : 601 /* {0} */, code));
      _my_coupons[i]->color = is_used ? kFaded : kGreen;
      _my_coupons_effects[i]->SetActive(!is_used);
    }
  }

  std::vector<Ref<Text>> _my_coupons;
  std::vector<Ref<SceneObject>> _my_coupons_effects;  // shine behind the codes that are still good
  Ref<SceneObject> _input_wrapper, _btn_generate_coupon;
  Ref<TextInput> _input;
  std::vector<std::string> _codes;
  std::string _coupon_text;  // as typed, cleaned and without dashes
};
REGISTER_COMPONENT(UIPanel_InvateFriend);
OPERATIONS(UIPanel_InvateFriend, OnBtnClose, OnClick_GenerateCode, OnClick_Coupon1, OnClick_Coupon2, OnClick_Coupon3,
           OnClick_Coupon4, OnClick_Coupon5, OnChangeCoupon, OnClick_UseCoupon);
