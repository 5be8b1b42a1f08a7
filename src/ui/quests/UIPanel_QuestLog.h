#pragma once
#include "game/commands/account/CharacterCommands.h"
#include "tables/NpcQuest.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/quests/QuestCells.h"

class UITodayQuest;

// The quests that the hero is working on, with those of the day and the week below them. The game stands still
// while it shows.
class UIPanel_QuestLog final : public UIPanel_Base {
 public:
  using Quest = Table_NpcQuest::Values;

  // The kind of quests whose reward waits. The log opens there.
  static inline EDailyQuestType startup_questtype = EDailyQuestType::None;

  void Show() override;
  void OnClick_Close(bool with_sound = true);

  // Each opens the quest's details.
  void OnClick_BeganQuestItem(const Quest* quest) { ShowDetails(quest, false); }
  void OnClick_CompletedQuestItem(const Quest* quest) { ShowDetails(quest, true); }
  void OnClick_QuestDetailClose();
  void OnClick_QuestDetailTracking();
  void OnClick_MainQuestTracking();

  void OnToggle_QuestType(bool is_on);
  void Goto_MainQuest() { _toggles_quest_type[0]->SetOn(true); }
  void Goto_DailyQuest() { _toggles_quest_type[1]->SetOn(true); }
  void Goto_WeeklyQuest() { _toggles_quest_type[2]->SetOn(true); }
  void Goto_WeeklyHardQuest() { _toggles_quest_type[3]->SetOn(true); }
  void OnClick_Story() { SnapTo(*_rt_tite_story); }
  void OnClick_QuestDaily() { SnapTo(*_rt_tite_quest_daily); }
  void OnClick_QuestWeekly() { SnapTo(*_rt_tite_quest_weekly); }
  void OnClick_QuestOneOff() { SnapTo(*_rt_tite_quest_oneoff); }
  // Leads to the packages of the shop.
  void OnClick_Double();

  bool Tutorial_TrackingDetail_DetailWindowActive() const { return _quest_detail_window->IsActive(); }

  FIELDS(UIPanel_Base, _quest_row, _today_row, _scrollrect_quests, _rt_tite_story, _rt_tite_quest_daily,
         _rt_tite_quest_weekly, _rt_tite_quest_oneoff, _scrollrect_mainquest, _scrollrect_todayquest,
         _scrollrect_weeklyquest, _scrollrect_oneoffquest, _toggles_quest_type, _go_title_mainquest,
         _quest_detail_window, _quest_detail_title, _scrollrect_detais, _go_quest_details, _quest_detail_reward_parent,
         _quest_detail_rewards)

 private:
  void ListNpcQuests();
  void ShowHardQuests(bool show);
  void MakeDailyRows();
  void RefreshDailyRows();
  void SortDailyRows();
  void ShowDetails(const Quest* quest, bool is_complete);
  void ShowRewards(const Quest& quest);
  // Turns to the quests of the day or the week, or the hard ones.
  void GoToList(EDailyQuestType kind);
  void SnapTo(const RectTransform& title);
  void ShowTheWay(const Quest& quest);

  Ref<SceneObject> _quest_row, _today_row;  // templates
  Ref<ScrollView> _scrollrect_quests, _scrollrect_detais;
  Ref<RectTransform> _rt_tite_story, _rt_tite_quest_daily, _rt_tite_quest_weekly, _rt_tite_quest_oneoff;
  Ref<SceneObject> _scrollrect_mainquest, _scrollrect_todayquest, _scrollrect_weeklyquest, _scrollrect_oneoffquest,
      _go_title_mainquest;
  std::vector<Ref<Toggle>> _toggles_quest_type;  // main, daily, weekly, hard weekly
  Ref<SceneObject> _quest_detail_window, _quest_detail_reward_parent;
  Ref<Text> _quest_detail_title;
  std::vector<Ref<UIQuestDetail>> _go_quest_details;  // the offer, the request, the completion
  std::vector<Ref<SceneObject>> _quest_detail_rewards;

  const Quest* selectQuest = nullptr;  // while its details show
  std::vector<Ref<UITodayQuest>> _listDailyQuest;
};
