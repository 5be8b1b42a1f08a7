/*
 * Draws a tier of the pass with its three rewards and turns taps on them into claims. Init has to
 * come first, as it stores the records and finds the table row that the other methods read. A tap
 * goes through Tapped, marks the reward in the record and calls the handler that the panel has
 * set; the answer comes back through Claimed, which keeps the mark or takes it away.
 */
#include "ui/shop/pass/UIPassTier.h"

#include "data/lookups/Rows.h"
#include "game/items/ItemTool.h"
#include "game/shop/ADManagerWrapper.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIOneLineNotice.h"
#include "ui/items/ItemScreens.h"

using engine::Format;

REGISTER_COMPONENT(UIPassReward);
REGISTER_COMPONENT(UIPassTier);
OPERATIONS(UIPassTier, OnClick_Free, OnClick_Ad, OnClick_Vip);

// What is still ahead lies in the dark.
static Color LightOf(bool is_reached) { return is_reached ? Color() : Color::Hex(0x8C82AC); }

void UIPassReward::Set(int32_t item_id, int32_t count, bool is_claimed, bool is_reached) {
  ItemTool::SetItemIcon(nullptr, _icon.get(), item_id);
  _text_count->SetText(Format("{0:N0}", count));
  _go_check->SetActive(is_claimed);
  _icon->color = GetComponent<Image>()->color = LightOf(is_reached);
}

void UIPassReward::PopCheck() {
  _go_check->SetActive(true);
  // The mark grows from nothing to its full size within a second, going a little beyond it on the
  // way.
  ScaleTo(*_go_check, 1, 1).From(0).With(Ease::OutBack).RealTime();
}

void UIPassTier::Init(std::shared_ptr<DBGame_tb_player_pass_stageclear> pass,
                      std::shared_ptr<DBGame_tb_player_pass_right> right,
                      std::shared_ptr<DBGame_tb_player_pass_season> season) {
  _pass = std::move(pass);
  _right = std::move(right);
  _season = std::move(season);
  // Step reads _pass, so the record has to be stored before the row is looked up.
  _data_stageclear = RowOf<Table_Pass_StageClear>(Step());
  if (!_data_stageclear) return;
  const auto& row = *_data_stageclear;
  // With a target of 50, 47 clears leave 3 missing and the tier dark. At 50 or more the result is
  // zero or below, and the tier is reached.
  const bool is_reached = MissingClears() <= 0;
  object().name = Format("Tier{0}", Step());
  _text_tier->SetText(Format("Tier {0}", Step()));
  _text_mission->SetText(Format("{0}\n{1}", TableManager::GetString(1282 /* Stages cleared */), row._target_value2));
  _btn_free->Set(row._free_reward_id, row._free_reward_count, _pass->get_free, is_reached);
  _btn_ad->Set(row._ad_reward_id, row._ad_reward_count, _pass->get_ad, is_reached);
  _btn_vip->Set(row._vip_reward_id, row._vip_reward_count, _pass->get_paid, is_reached);
  GetComponent<Image>()->color = LightOf(is_reached);
  _go_lock_vip->SetActive(!HoldsPaidPass());
  // The shine doesn't depend on the paid pass: it also marks a reached reward that is still
  // locked.
  Shine(is_reached && !_pass->get_paid);
}

// The shines of the tiers begin one after another.
void UIPassTier::Shine(bool shines) {
  // Init runs again with each reload, and the endless tween of the last time would otherwise go on
  // beside the new one.
  KillTweens(*_go_vip_shiny);
  _go_vip_shiny->object().SetActive(shines);
  if (!shines) return;
  Image& image = *_go_vip_shiny;
  // One pass takes two seconds. The delay grows by a third of a second with the step, so step 3
  // begins after about one second.
  engine::TweenValue<float>(&image, 0, 1, 2, [&image](float place) { image.effects.shine = place; })
      .Delay(0.333f * static_cast<float>(Step()))
      .Loops(engine::Tween::kForever)
      .RealTime();
}

bool UIPassTier::Tapped(bool is_claimed) const {
  PlayButtonSound();
  // Without a table row MissingClears has no target to read, so this check must come before it.
  if (!_data_stageclear) return false;
  if (is_claimed)
    Tell(2084 /* You have already received this. */);
  else if (MissingClears() > 0)
    Tell(3215 /* {0} to go! */, MissingClears());
  return !is_claimed && MissingClears() <= 0;
}

void UIPassTier::OnClick_Free() {
  if (!Tapped(_pass->get_free)) return;
  _pass->get_free = true;
  _eventClick_free(*this);
}

void UIPassTier::OnClick_Ad() {
  if (!Tapped(_pass->get_ad)) return;
  _pass->get_ad = true;
  ADManagerWrapper::Show(Bind(this, [this](const std::string& reward, int32_t value) {
    // A film that brings no reward takes the mark away again, so the player can try once more. The
    // claim is sent only after a film that counted.
    _pass->get_ad = !reward.empty() && value > 0;
    if (_pass->get_ad) _eventClick_ad(*this);
  }));
}

void UIPassTier::OnClick_Vip() {
  // Returns before Tapped, which plays the button sound itself, so the sound is heard once on
  // either way.
  if (_go_lock_vip->IsActive()) return PlayButtonSound(), Tell(2446 /* This one comes with the season pass */);
  if (!Tapped(_pass->get_paid)) return;
  _pass->get_paid = true;
  _eventClick_vip(*this);
}

void UIPassTier::Claimed_VIP(bool success) {
  Claimed(_pass->get_paid, *_btn_vip, success);
  if (success) Shine(false);
}

void UIPassTier::Claimed(bool& flag, UIPassReward& reward, bool success) {
  // The flag is a reference into the record. After a failure it is false again, and the reward can
  // be tapped anew.
  flag = success;
  if (!success) return;
  reward.PopCheck();
  UIOneLineNotice::Noti_Received_Mailitem();
}
