#pragma once
#include "ui/framework/UIPanel_Base.h"

// The card of one daily quest: marks for the way so far, and the button for its reward. The nine differ only in what
// their layout says.
class UITodayQuestBase final : public Component {
 public:
  void Show(int32_t quest_key, UIPanel_Base& parent);
  void OnClick_Reward();
  void OnClick_OK();

  FIELDS(Component, _text_quest_desc, _text_quest_guide, _go_btn_ok, _go_btn_reward, _marks, _count_per_mark,
         _hides_open_marks)

 private:
  void ShowMarks(int32_t progress, bool is_done);
  // Flies into the HUD's quest button.
  Task<> HideProcess();

  Ref<Text> _text_quest_desc, _text_quest_guide;
  Ref<SceneObject> _go_btn_ok, _go_btn_reward;
  std::vector<Ref<Image>> _marks;
  int32_t _count_per_mark = 1;
  bool _hides_open_marks = false;  // instead of showing them in grey
  Ref<UIPanel_Base> _parent;
  int32_t _today_quest_key = 0;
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
