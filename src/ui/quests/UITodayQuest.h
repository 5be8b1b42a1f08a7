#pragma once
#include "game/commands/account/CharacterCommands.h"
#include "tables/Mission.h"
#include "ui/items/cells/UIBaseItemSlot.h"

// Asks for the reward of a daily or weekly quest, and announces the letter that brings it. If it is refused, which is so
// once midnight has passed, it says why, and the lists are new. `answered` is told whether it was paid.
void ClaimCounterQuest(EDailyQuestType kind, const CounterQuestRow& quest,
                       std::function<void(bool is_paid)> answered = {});

// A daily or weekly quest in the quest log: how far it is, and the button for its reward.
class UITodayQuest final : public Component {
 public:
  // Tells whether one of them is finished and its reward not yet taken, and notes its kind for the quest log.
  static bool CanGetReward();

  // `all_clear` runs after its reward has been taken, and when the lists turn out to be old.
  void InitQuest(EDailyQuestType kind, const CounterQuestRow& quest, std::function<void()> all_clear = {});
  void Refresh();
  void UpdateQuest(int32_t current, int32_t target, int32_t reward_flag);
  // Shows, in place of its own quest, the goal of taking six daily rewards.
  void UpdateComplateAllDailyQuest();

  void OnClick_Progress();
  void OnClick_Request_Reward();
  void OnClick_Completed();

  bool IsTodayQuest() const { return _kind == EDailyQuestType::Today; }
  int32_t GetQuestKey() const { return _quest ? _quest->_key : 0; }
  bool IsCompleteQuest() const { return _is_complete; }
  bool IsRewardedQuest() const { return _is_rewarded; }

  FIELDS(Component, _text_title, _text_desc, _progress, _slider_quest_progress, _text_progress, _btn_reward,
         _btn_complete, _go_chest_normal1, _go_chest_normal2, _go_chest_crystal1, _go_chest_crystal2, _reward_itemslot)

 private:
  void SettleClaim(bool is_paid);

  Ref<Text> _text_title, _text_desc, _text_progress;
  Ref<SceneObject> _progress, _btn_reward, _btn_complete;
  Ref<Image> _slider_quest_progress;
  Ref<SceneObject> _go_chest_normal1, _go_chest_normal2, _go_chest_crystal1, _go_chest_crystal2;
  Ref<UIBaseItemSlot> _reward_itemslot;

  EDailyQuestType _kind = EDailyQuestType::None;
  const CounterQuestRow* _quest = nullptr;
  bool _is_complete = false, _is_rewarded = false;  // the log sorts by them
  std::function<void()> allClearRefresh;
};
