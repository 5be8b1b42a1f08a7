#pragma once
#include "ui/framework/UIPanel_Base.h"

// The resource bar: level, experience, soul stones and gold. It stays out of sight until one of them changes, then
// comes up over all panels, counts to the new values and goes again.
class UIPanel_PlayerProperty final : public UIPanel_Base {
 public:
  // Counts from the given balances by the signed amounts. The experience bar runs from the hero record's
  // `backupdata_stat` to its `stat`; `eventFinish` follows that run, and so never comes when `exp_amount` is 0.
  static void ShowAllChangeAmount(int64_t exp, int64_t exp_amount, int64_t soul, int64_t soul_amount, int64_t gold,
                                  int64_t gold_amount, bool show_slide_effect = false,
                                  std::function<void()> eventFinish = {});

  // Lets icons burst from a place of the UI and fly into the bar, the more the greater the amount. The zero
  // position is the middle of the screen.
  static void ShowCollectingEffect(int64_t exp, int64_t soul, int64_t gold);
  static void ShowCollectingEffectExp(int64_t value, engine::Vec3 position = {});
  static void ShowCollectingEffectSoul(int64_t value, engine::Vec3 position = {});
  static void ShowCollectingEffectGold(int64_t value, engine::Vec3 position = {});

  void Show() override;
  // Each counts one of the three alone, on a bar that is shown.
  void InitExp(int64_t exp, int64_t exp_amount);
  void InitSoul(int64_t soul, int64_t soul_amount);
  void InitGold(int64_t gold, int64_t gold_amount);
  // Each lets so many icons fly: at least 3, at most 24.
  void ShowExpEffect(int32_t count, engine::Vec3 position = {});
  void ShowSoulEffect(int32_t count, engine::Vec3 position = {});
  void ShowGoldEffect(int32_t count, engine::Vec3 position = {});
  // Leaves the celebration of a level to whoever explains it; else it goes after a moment.
  void KeepLevelUpPanel() { CancelCall("HideLevelUpPanel"); }
  void OnClick_GoldPlus();
  void OnClick_SoulStonePlus();
  void OnClick_Option();

  void OnCreated() override;
  FIELDS(UIPanel_Base, _rect_wrapper, _slider_exp, _text_player_exp, _text_player_level, _textSoul_stone, _textGold,
         _textSoul_stone_change_amount, _textGold_change_amount, _textExp_change_amount, _rect_target_exp,
         _rect_target_soul, _rect_target_gold, _pool_object_exp, _pool_object_soul, _pool_object_gold)

 private:
  struct Change {
    int64_t from, by;
  };
  enum class Resource { Exp, Soul, Gold };
  using Icons = std::vector<Ref<SceneObject>>;

  static void Collect(Resource resource, int64_t amount, engine::Vec3 position);
  void Init(Change exp, Change soul, Change gold, std::function<void()> eventFinish);
  void BeginSingleChange(int64_t amount);
  void SetCurrent();
  void SetCurrentExp();
  void SetCurrentSoul();
  void SetCurrentGold();
  void SetExp(int64_t exp, int64_t exp_max);
  void Count(Text& balance, Text& change_text, Change change);
  void CountExp(Change exp, std::function<void()> eventFinish);
  void CountDown(Text& change_text, int64_t amount);
  void HideAfter(double seconds);
  Task<> CoUpdatePlayerStat(double total_exp, std::function<void()> eventFinish);
  void ShowEffect(const Icons& icons, const SceneObject& target, int32_t count, engine::Vec3 position);

  Ref<SceneObject> _rect_wrapper;  // all that is seen of the bar
  Ref<Image> _slider_exp;
  Ref<Text> _text_player_exp, _text_player_level, _textSoul_stone, _textGold;
  Ref<Text> _textSoul_stone_change_amount, _textGold_change_amount, _textExp_change_amount;
  Ref<SceneObject> _rect_target_exp, _rect_target_soul, _rect_target_gold;  // where icons land
  Icons _pool_object_exp, _pool_object_soul, _pool_object_gold;
  Job<> _tween_wrapper_hide;
  double _hides_at = 0;  // in real time
};
