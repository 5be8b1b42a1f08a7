#pragma once
#include "ui/framework/UIPanel_Base.h"

// The card of one daily quest: marks for the way so far, and the button for its reward. The nine cards,
// UITodayQuest_1 to _9, differ only in how their marks count.
class UITodayQuestBase : public Component {
 public:
  struct Marking {
    int32_t count_per_mark = 1;
    int32_t most_before_done = INT32_MAX;  // marks that light up while the quest still runs
    bool hides_open_marks = false;         // instead of showing them in grey
  };
  UITodayQuestBase(int32_t quest_key, Marking marking) : _today_quest_key(quest_key), _marking(marking) {}

  void Show();
  void OnClick_Reward();
  void OnClick_OK();

  Ref<UIPanel_Base> _parent;  // hides when the card has flown away

  FIELDS(Component, _text_quest_desc, _text_quest_guide, _go_btn_ok, _go_btn_reward, _marks)

 private:
  void ShowMarks(int32_t progress, int32_t target);
  // Flies into the HUD's quest button.
  Task<> HideProcess();

  Ref<Text> _text_quest_desc, _text_quest_guide;
  Ref<SceneObject> _go_btn_ok, _go_btn_reward;
  std::vector<Ref<Image>> _marks;
  int32_t _today_quest_key;
  Marking _marking;
};

// The cards of the first nine daily quests, of which one shows at a time.
class UITodayQuestComplete final : public Component {
 public:
  void ShowQuest(int32_t number, UIPanel_Base& parent);
  void HideAll();

  FIELDS(Component, _go_today_quests)

 private:
  std::vector<Ref<UITodayQuestBase>> _go_today_quests;
};

// Celebrates a finished daily quest.
class UIPanel_TodayQuestComplete final : public UIPanel_Base {
 public:
  // Call it after Show, with 1 to 9.
  void ShowTodayQuestComplete(int32_t number) { _cards->ShowQuest(number, *this); }

  FIELDS(UIPanel_Base, _cards)

 private:
  Ref<UITodayQuestComplete> _cards;
};
