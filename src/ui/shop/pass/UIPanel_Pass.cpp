/*
 * Loads the state of the pass, spreads it over a list of tier views and counts the season down.
 * GetPassData is the centre: showing the panel, the end of the countdown and a successful purchase
 * lead to it, and its answer passes through ShowPass before a new countdown starts. Taps in a tier
 * come back through the handlers set in OnCreated, go to the server in Claim, and the result
 * returns to the same tier. The remaining seconds are shared by the countdown and the purchase,
 * which asks first when the season is nearly over.
 */
#include "core/Analytics.h"
#include "core/Messages.h"
#include "core/time/TimeUtils.h"
#include "data/lookups/Constants.h"
#include "game/commands/rewards/AdCommands.h"
#include "game/hero/Player.h"
#include "game/shop/InAppManager.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/items/ItemScreens.h"
#include "ui/shop/pass/UIPassTier.h"

using engine::Format;

// The season pass: tiers that the season's stage clears reach, and the offer of the paid pass. Rewards come by mail.
class UIPanel_Pass final : public UIPanel_Base {
 public:
  // Comes up once the server has answered.
  void Show() override {
    GetPassData([this] { UIPanel_Base::Show(); });
  }
  void Hide() override;
  void GetPassData(std::function<void()> callback = {});

  void OnClick_Claim_Free(UIPassTier& tier) {
    // The numbers 0, 1 and 2 tell the server which of the three rewards is meant. Number, event
    // and member function belong together and have to be changed together.
    Claim(tier, 0, "pass_stageclear_free_claim_{0}", &UIPassTier::Claimed_Free);
  }
  void OnClick_Claim_Ad(UIPassTier& tier) {
    Claim(tier, 1, "pass_stageclear_adreward_claim_{0}", &UIPassTier::Claimed_Ad);
  }
  void OnClick_Claim_VIP(UIPassTier& tier) {
    Claim(tier, 2, "pass_stageclear_vip_claim_{0}", &UIPassTier::Claimed_VIP);
  }
  void OnClick_Purchase_Pass();
  void PurchaseVIPProcess();
  void ShowVIPActivated();
  void OnClick_CloseVIPActivated();
  void OnClick_Close();

  void OnCreated() override;
  FIELDS(UIPanel_Base, _scrollrect, _go_buy_vip, _go_godness, _text_season_endsin, _text_season_endsin2,
         _text_remains_vip, _text_stage_clear_count, _go_vip_activated)

 private:
  using Tiers = WebClientController::Records<DBGame_tb_player_pass_stageclear>;
  using Right = std::shared_ptr<DBGame_tb_player_pass_right>;
  using Season = std::shared_ptr<DBGame_tb_player_pass_season>;

  void ShowPass(const Tiers& tiers, const Right& right, const Season& season);
  void ShowSeasonRemains();
  Task<> COTimerSeasonRemains(int32_t remains);
  void Claim(UIPassTier& tier, int32_t type, const char* event, void (UIPassTier::*claimed)(bool));

  Ref<ScrollView> _scrollrect;
  Ref<SceneObject> _go_buy_vip, _go_godness, _go_vip_activated;
  Ref<Text> _text_season_endsin, _text_season_endsin2, _text_remains_vip, _text_stage_clear_count;
  std::vector<Ref<UIPassTier>> _list_passtiers;
  int32_t _season_remains = 0;  // seconds
};
REGISTER_COMPONENT(UIPanel_Pass);
OPERATIONS(UIPanel_Pass, OnClick_Purchase_Pass, OnClick_CloseVIPActivated, OnClick_Close);

void UIPanel_Pass::OnCreated() {
  UIPanel_Base::OnCreated();
  // The first child serves as the pattern and must exist. It is copied until there is a view for
  // each row of the table: with 30 rows and one child, 29 copies are made.
  SceneObject& list = _scrollrect->content->object();
  while (list.ChildCount() < Table_Pass_StageClear::_list.size()) AddCopy(*list.Child(0), list);
  for (UIPassTier* tier : list.GetComponentsInChildren<UIPassTier>(true)) {
    // A tier stays locked until ShowPass has given it a record, since its taps read that record.
    tier->SetEnable(false);
    tier->_eventClick_free = Bind(this, &UIPanel_Pass::OnClick_Claim_Free);
    tier->_eventClick_ad = Bind(this, &UIPanel_Pass::OnClick_Claim_Ad);
    tier->_eventClick_vip = Bind(this, &UIPanel_Pass::OnClick_Claim_VIP);
    // The place in this list matters: ShowPass gives the first record to the first view, the
    // second to the second, and so on.
    _list_passtiers.push_back(tier);
  }
}

void UIPanel_Pass::Hide() {
  using ObserverSystem::Msg::OnHUDNotice;
  UIPanel_Base::Hide();
  // Otherwise the message about the activated pass would still be there at the next Show.
  _go_vip_activated->SetActive(false);
  // Ends the countdown, which would otherwise go on reloading the pass for a hidden panel.
  StopRoutines();
  ObserverSystem::Handler::Broadcast(OnHUDNotice(OnHUDNotice::SeasonPass, true));
}

void UIPanel_Pass::OnClick_Close() {
  PlayButtonSound();
  Hide();
}

// ---- Loading ----

void UIPanel_Pass::GetPassData(std::function<void()> callback) {
  // The old countdown must not run out and send a second request while this one is under way.
  StopRoutines();
  // Until the answer says otherwise, the panel looks as it does without the paid pass. It stays so
  // if no right comes back.
  _go_buy_vip->SetActive(true);
  _go_godness->SetActive(false);
  WebClientController::PassStageClear_Get(
      Bind(this, [=, this](const Tiers& tiers, const Right& right, const Season& season) {
        ShowPass(tiers, right, season);
        // Runs after ShowPass, so the panel appears already filled, and before the check below,
        // which needs to see the panel that Show has just opened.
        if (callback) callback();
        // Stops once more, because the answer to another request may have started a countdown in
        // the meantime. Two of them would take two seconds off for each one that passes.
        StopRoutines();
        // An answer that arrives after Hide fills the views but starts no countdown.
        if (season && object().IsActive()) StartRoutine(COTimerSeasonRemains(season->pass_stageclear_season_remains));
      }));
}

void UIPanel_Pass::ShowPass(const Tiers& tiers, const Right& right, const Season& season) {
  if (right) {
    // The same test as HoldsPaidPass in the tier, so that the offer here and the lock there agree.
    const bool is_vip = right->paid_pass_stageclear_remains >= 1;
    if (Player* player = Player::Instance()) player->RefreshNameText();  // it is golden with the pass
    _go_buy_vip->SetActive(!is_vip);
    _go_godness->SetActive(is_vip);
    ItemScreens::ShowLabel(_text_remains_vip, is_vip ? TableManager::GetString(2449 /* Season pass */) : "");
  }
  // Without a season the method ends here, and the tiers and the count of clears keep what they
  // showed before.
  if (!season) {
    _text_season_endsin->SetText("NA");
    return _text_season_endsin2->SetText({});
  }
  for (size_t i = 0; i < _list_passtiers.size(); ++i) {
    UIPassTier& view = *_list_passtiers[i];
    // Views without a record are hidden: with 30 views and 25 records, the last five disappear.
    view.object().SetActive(i < tiers.size());
    if (i >= tiers.size()) continue;
    view.Init(tiers[i], right, season);
    view.SetEnable(true);
  }
  _text_stage_clear_count->SetText(Format("{0:N0}", season->clear_count));
}

void UIPanel_Pass::ShowSeasonRemains() {
  for (const auto& label : {_text_season_endsin, _text_season_endsin2})
    label->SetText(TimeUtils::GetRemainTimeString_5(std::max(_season_remains, 0)));
}

// Reloads the pass when the season ends, and between two seasons from time to time.
Task<> UIPanel_Pass::COTimerSeasonRemains(int32_t remains) {
  constexpr double kBetweenSeasons = 60;
  _season_remains = remains;
  ShowSeasonRemains();
  // Between seasons the loop below is skipped, so this wait is what keeps the reloads a minute
  // apart instead of one following straight on the other.
  if (remains < 1) co_await engine::RealSeconds(kBetweenSeasons);
  while (_season_remains > 0) {
    co_await engine::RealSeconds(1);
    // With 3 seconds left the labels go from 3 to 2, 1 and 0, and then the pass is loaded again.
    --_season_remains;
    ShowSeasonRemains();
  }
  // Has to be the last step, since GetPassData stops the panel's routines, this one included.
  GetPassData();
}

// ---- Rewards ----

void UIPanel_Pass::Claim(UIPassTier& tier, int32_t type, const char* event, void (UIPassTier::*claimed)(bool)) {
  // The step is copied, so the answer is logged under the step that was claimed, even if the view
  // has been given another record by then.
  const int32_t step = tier.Step();
  WebClientController::PassStageClear_Claim(step, type, Bind(&tier, [=, &tier](bool success) {
                                              Analytics::LogEvent(Format(event, step));
                                              (tier.*claimed)(success);
                                            }));
}

// ---- The paid pass ----

void UIPanel_Pass::OnClick_Purchase_Pass() {
  constexpr float kDay = 86400;
  // If the constant is 3, the limit is 259200 seconds. With 300000 left the purchase starts at
  // once, with 200000 the player is asked first.
  if (Constants::PassLastDays.Get() * kDay <= static_cast<float>(_season_remains)) return PurchaseVIPProcess();
  AskThen(TableManager::GetString(2438 /* The season ends soon */), Bind(this, &UIPanel_Pass::PurchaseVIPProcess));
}

void UIPanel_Pass::PurchaseVIPProcess() {
  CashShopItem pass;
  pass._product_id = "pass_1";
  InAppManager::Instance().ExcutePurchase(
      pass, false, Bind(this, [this](InAppManager::PurchasedResult result) {
        EditorDebug::Log(Format("the purchase of the pass has ended with {0}", static_cast<int32_t>(result)));
        // After another result the panel stays as it was, and the offer can be tapped again.
        if (result != InAppManager::PurchasedResult::Success) return;
        ShowVIPActivated();
        // The reload fetches the new right, which hides the offer and takes the lock from the paid
        // rewards.
        GetPassData();
      }));
}

void UIPanel_Pass::ShowVIPActivated() {
  PlayUISound(sound::UI_Reinforce_Success2);
  _go_vip_activated->SetActive(true);
}

void UIPanel_Pass::OnClick_CloseVIPActivated() {
  PlayButtonSound();
  _go_vip_activated->SetActive(false);
}
