#pragma once
#include "records/Shop.h"
#include "tables/Pass.h"
#include "ui/framework/Widgets.h"

// One of the three rewards of a tier, as it is seen.
class UIPassReward final : public Component {
 public:
  // One that is not reached yet lies in the dark.
  void Set(int32_t item_id, int32_t count, bool is_claimed, bool is_reached);
  void PopCheck();
  FIELDS(Component, _icon, _text_count, _go_check)

 private:
  Ref<Image> _icon;
  Ref<Text> _text_count;
  Ref<SceneObject> _go_check;
};

// A tier of the season pass, with a reward for everybody, one for a film and one for those who hold the paid pass. A
// reward counts as claimed from the tap on, so that a second tap sends nothing, until the answer says otherwise.
class UIPassTier final : public Component {
 public:
  void Init(std::shared_ptr<DBGame_tb_player_pass_stageclear> pass, std::shared_ptr<DBGame_tb_player_pass_right> right,
            std::shared_ptr<DBGame_tb_player_pass_season> season);
  void SetEnable(bool enable) { _lock->SetActive(!enable); }
  int32_t Step() const { return _pass ? _pass->step : 0; }

  void OnClick_Free();
  void OnClick_Ad();
  void OnClick_Vip();
  void Claimed_Free(bool success) { Claimed(_pass->get_free, *_btn_free, success); }
  void Claimed_Ad(bool success) { Claimed(_pass->get_ad, *_btn_ad, success); }
  void Claimed_VIP(bool success);

  std::function<void(UIPassTier&)> _eventClick_free, _eventClick_ad, _eventClick_vip;

  FIELDS(Component, _text_tier, _text_mission, _btn_free, _btn_ad, _btn_vip, _go_lock_vip, _lock, _go_vip_shiny)

 private:
  int32_t MissingClears() const { return _data_stageclear->_target_value2 - _season->clear_count; }
  bool HoldsPaidPass() const { return _right && _right->paid_pass_stageclear_remains >= 1; }
  // Answers a tap on a reward. False, with a word to the player, if it has been claimed or the tier is not reached.
  bool Tapped(bool is_claimed) const;
  void Claimed(bool& flag, UIPassReward& reward, bool success);
  void Shine(bool shines);

  Ref<Text> _text_tier, _text_mission;
  Ref<UIPassReward> _btn_free, _btn_ad, _btn_vip;
  Ref<SceneObject> _go_lock_vip, _lock;
  Ref<Image> _go_vip_shiny;

  std::shared_ptr<DBGame_tb_player_pass_stageclear> _pass;
  std::shared_ptr<DBGame_tb_player_pass_right> _right;
  std::shared_ptr<DBGame_tb_player_pass_season> _season;
  const Table_Pass_StageClear::Values* _data_stageclear = nullptr;
};
