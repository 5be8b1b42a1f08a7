/*
 * Lists the hero's quests, opens the details of one and leads to where it goes on. Show rebuilds
 * the rows of npc quests from the hero's record, but makes those of the day and the week once and
 * refreshes them when the server answers. A tap on a row stores its quest in `selectQuest` through
 * ShowDetails, where the tracking button finds it. That button and the one for the main quest meet
 * in ShowTheWay, which enters a dungeon from the village or hands over to the tutorial's guide.
 */
#include "ui/quests/UIPanel_QuestLog.h"

#include "data/PlayedHero.h"
#include "data/lookups/Constants.h"
#include "data/lookups/DungeonIds.h"
#include "data/lookups/MapObjects.h"
#include "data/lookups/NpcChat.h"
#include "data/lookups/Quests.h"
#include "data/tables/TableManager.h"
#include "game/quests/NpcQuestChecker.h"
#include "game/village/RegionManager.h"
#include "game/village/RegionQuest.h"
#include "records/Quest.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UISound.h"
#include "ui/items/cells/UIBaseItemSlot.h"
#include "ui/quests/QuestCells.h"
#include "ui/quests/UITodayQuest.h"
#include "ui/shop/UIPanel_CashShop.h"
#include "ui/tutorial/UIPanel_SmartTutorial.h"

REGISTER_COMPONENT(UIPanel_QuestLog);
OPERATIONS(UIPanel_QuestLog, OnClick_Close, OnClick_QuestDetailClose, OnClick_QuestDetailTracking,
           OnClick_MainQuestTracking, OnToggle_QuestType, OnClick_Story, OnClick_QuestDaily, OnClick_QuestWeekly,
           OnClick_QuestOneOff, OnClick_Double);

namespace {

template <class Row>
Row& AddLogRow(const SceneObject& original, SceneObject& list) {
  SceneObject& row = Instantiate(original, &list);
  row.SetActive(true);
  // The template has to carry a Row component, as the result is dereferenced at once.
  return *row.GetComponent<Row>();
}

}  // namespace

void UIPanel_QuestLog::Show() {
  UIPanel_Base::Show();
  _quest_detail_window->SetActive(false);
  ListNpcQuests();
  ShowHardQuests(TheHero().stat->level >= Constants::HardQuestLevel.Whole());
  // Later showings reuse these rows; the request below brings them up to date.
  if (_listDailyQuest.empty()) MakeDailyRows();
  WebClientController::Player_GetDailyQuest(EDailyQuestType::All, Bind(this, &UIPanel_QuestLog::RefreshDailyRows));
  // If `startup_questtype` is `None`, GoToList returns without moving the list.
  if (UITodayQuest::CanGetReward()) GoToList(startup_questtype);
}

void UIPanel_QuestLog::OnClick_Close(bool with_sound) {
  if (with_sound) PlayButtonSound();
  Hide();
}

// ---- The lists ----

void UIPanel_QuestLog::ListNpcQuests() {
  while (SceneObject* row = _scrollrect_mainquest->Child(0)) row->Destroy();
  for (const auto& [id, record] : TheHero().npcquests) {
    // A quest is listed from its beginning until its reward is taken, so a finished one stays
    // while the reward waits.
    if (!record->is_begin || record->is_taken_reward) continue;
    const Quest* quest = Table_NpcQuest::GetItem(id);
    auto& row = AddLogRow<UIQuestItem>(*_quest_row, *_scrollrect_mainquest);
    row.Init(*record, quest);
    // `is_complete` is copied as it was when the row was made. `quest` may be null, which
    // ShowDetails answers with a notice.
    row._eventClick = Bind(this, [this, quest, is_complete = record->is_complete] {
      is_complete ? OnClick_CompletedQuestItem(quest) : OnClick_BeganQuestItem(quest);
    });
  }
  // Asked after the loop, since it may have skipped all records; the heading then goes as well.
  _go_title_mainquest->SetActive(_scrollrect_mainquest->ChildCount() > 0);
}

void UIPanel_QuestLog::ShowHardQuests(bool show) {
  for (SceneObject* part :
       {&_toggles_quest_type[3]->object(), &_rt_tite_quest_oneoff->object(), _scrollrect_oneoffquest.get()})
    part->SetActive(show);
}

void UIPanel_QuestLog::MakeDailyRows() {
  // Each row gets this callback, which refreshes the rows of all three lists but doesn't sort
  // them, so they keep their places until RefreshDailyRows.
  const auto all_clear = Bind(this, [this] {
    for (const auto& row : _listDailyQuest) row->Refresh();
  });
  for (const auto* quest : Table_TodayQuest_TodayQuest::_list)
    _listDailyQuest.emplace_back(&AddLogRow<UITodayQuest>(*_today_row, *_scrollrect_todayquest))
        ->InitQuest(EDailyQuestType::Today, *quest, all_clear);
  for (const auto* quest : Table_TodayQuest_WeeklyQuest::_list)
    _listDailyQuest.emplace_back(&AddLogRow<UITodayQuest>(*_today_row, *_scrollrect_weeklyquest))
        ->InitQuest(EDailyQuestType::Weekly, *quest, all_clear);
  for (const auto* quest : Table_TodayQuest_WeeklyHardQuest::_list)
    _listDailyQuest.emplace_back(&AddLogRow<UITodayQuest>(*_today_row, *_scrollrect_oneoffquest))
        ->InitQuest(EDailyQuestType::WeeklyHard, *quest, all_clear);
  SortDailyRows();
}

void UIPanel_QuestLog::RefreshDailyRows() {
  for (const auto& row : _listDailyQuest) row->Refresh();
  SortDailyRows();
}

void UIPanel_QuestLog::SortDailyRows() {
  for (const auto& row : _listDailyQuest) {
    // Rewarded quests sink to the end and completed ones rise to the top of their own list; the
    // others keep their order. Each completed row is put first in turn, so with A and C completed,
    // A, B, C becomes C, A, B. The reward is asked about first, so a row that is both sinks.
    if (row->IsRewardedQuest())
      row->object().SetLastSibling();
    else if (row->IsCompleteQuest())
      row->object().SetSiblingIndex(0);
  }
}

void UIPanel_QuestLog::OnToggle_QuestType(bool is_on) {
  // A toggle that goes off stays silent, so a change of tab sounds once.
  if (is_on) PlayUISound(sound::UI_Npc_Btn_Touch);
}

void UIPanel_QuestLog::GoToList(EDailyQuestType kind) {
  const std::map<EDailyQuestType, Ref<RectTransform>> titles{{EDailyQuestType::Today, _rt_tite_quest_daily},
                                                             {EDailyQuestType::Weekly, _rt_tite_quest_weekly},
                                                             {EDailyQuestType::WeeklyHard, _rt_tite_quest_oneoff}};
  // Keeps kinds without a heading, such as `None`, from reaching the index and the lookup below.
  if (!titles.contains(kind)) return;
  // The kind serves as index, so the values of the enum have to match the order of the toggles.
  _toggles_quest_type[static_cast<size_t>(kind)]->SetOnSilently(true);
  SnapTo(*titles.at(kind));
}

void UIPanel_QuestLog::SnapTo(const RectTransform& title) {
  RectTransform& content = *_scrollrect_quests->content;
  // Rows may have been added or hidden since the last layout, and the heights and positions below
  // have to be current.
  content.LayoutNow();
  // The distance from the top of the content to the top of the heading. With a content top of 0, a
  // heading at y -600 and its own top at 20, it is 580.
  const float above = content.LocalRect().Top() - title.object().LocalPosition().y - title.LocalRect().Top();
  const float last = std::max(0.0f, content.Height() - _scrollrect_quests->rect().Height());
  // Stops where the content ends: if it is 1000 high in a view of 600, `last` is 400 and 580
  // becomes 400. Content shorter than the view gives 0.
  const Vec2 place{content.AnchoredPosition().x, std::round(std::clamp(above, 0.0f, last))};
  // Springing back or leftover momentum would pull against the tween, so both end before it
  // starts.
  _scrollrect_quests->elasticity = 0;
  _scrollrect_quests->Stop();
  // Runs on real time, because the game stands still while the log shows.
  TweenTo(content, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition, place, 0.33f).RealTime();
}

void UIPanel_QuestLog::OnClick_Double() {
  PlayButtonSound();
  OpenPanel<UIPanel_CashShop>(EUIPanelType::Panel_CashShop, [](UIPanel_CashShop& shop) { shop.GoToPackage(); });
}

// ---- One quest ----

void UIPanel_QuestLog::ShowDetails(const Quest* quest, bool is_complete) {
  if (!quest) return Tell(665 /* Nobody remembers this quest. */);
  selectQuest = quest;
  _quest_detail_window->SetActive(true);
  _quest_detail_title->SetText(TableManager::GetString(quest->_quest_title));
  // Each call fills its cell and tells whether there was something to show. For an unfinished
  // quest the third call is skipped, so its cell is hidden below.
  const bool is_filled[] = {_go_quest_details[0]->InitChatMessage(*quest),
                            _go_quest_details[1]->InitQuestMessage(*quest),
                            is_complete && _go_quest_details[2]->InitCompleteMessage(*quest)};
  for (size_t i = 0; i < std::size(is_filled); ++i) {
    _go_quest_details[i]->SetGrayScale(true);
    _go_quest_details[i]->object().SetActive(is_filled[i]);
  }
  ShowRewards(*quest);
  // Hidden cells and rewards change the height, so the layout has to be done before the scroll
  // position is set.
  _scrollrect_detais->content->LayoutNow();
  _scrollrect_detais->SetPosition({0, 1});
}

void UIPanel_QuestLog::ShowRewards(const Quest& quest) {
  bool has_any = false;
  for (size_t i = 0; i < quest._reward_item_id.size(); ++i) {
    // An id without a table row hides its slot. There have to be at least as many slots as ids in
    // the quest.
    const auto* reward = Table_NpcQuest_RewardItem::GetItem(quest._reward_item_id[i]);
    _quest_detail_rewards[i]->SetActive(reward != nullptr);
    if (reward)
      _quest_detail_rewards[i]->GetComponent<UIBaseItemSlot>()->SetItem(reward->_item_id, reward->_item_count);
    has_any |= reward != nullptr;
  }
  _quest_detail_reward_parent->SetActive(has_any);
}

void UIPanel_QuestLog::OnClick_QuestDetailClose() {
  PlayButtonSound();
  // Without a selected quest, OnClick_QuestDetailTracking does nothing but sound.
  selectQuest = nullptr;
  _quest_detail_window->SetActive(false);
}

// The small dungeons of quests are on no map: the village itself has a way in.
void UIPanel_QuestLog::ShowTheWay(const Quest& quest) {
  const RegionManager* village = RegionManager::Instance();
  if (!village) return Tell(654 /* Only in the village */);
  const StagePlace place = PlaceOfQuest(quest);
  const QuestStep step = NpcQuestChecker::NextStep(quest);
  // Holds for dungeon ids from 1 up to just below `kFirstFieldId`, and only if entering is the
  // next step. Hide is handed over as a callback here, whereas the way through the tutorial hides
  // the log first.
  if (step.deed == QuestStep::Enter && place.dungeon_id != 0 && place.dungeon_id < kFirstFieldId)
    return village->_region_quest->EnterStageRelationQuest(place.dungeon_id, place.stage_no,
                                                           Bind(this, &UIPanel_QuestLog::Hide));
  Hide();
  UIPanel_SmartTutorial::ShowTheWay(quest);
}

void UIPanel_QuestLog::OnClick_QuestDetailTracking() {
  PlayButtonSound();
  if (selectQuest) ShowTheWay(*selectQuest);
}

// While the lamp's own story rests, or waits for the hero to grow, what others have to tell goes on.
void UIPanel_QuestLog::OnClick_MainQuestTracking() {
  PlayButtonSound();
  const Quest* quest = CurrentMainQuest(TheHero());
  // With a main quest under way this is the offer belonging to it, otherwise the next one that the
  // hero has to grow into.
  const QuestOffer* later = quest ? OfferOfQuest(quest->_key) : NextOfferToGrowInto(TheHero());
  // At level 20, a main quest whose offer needs 25 is set aside for the first offer of somebody
  // else. If there is none, `quest` becomes null and the notice at the end names level 25. A main
  // quest without an offer is followed as it is.
  if (!quest || (later && later->_need_level > TheHero().stat->level)) {
    const auto offers = NpcQuestChecker::GetNewTalk_in_NpcChatQuest(EMapObjectType::None);
    quest = offers.empty() ? nullptr : Table_NpcQuest::GetItem(offers.front()->_start_quest_id);
  }
  if (quest) return ShowTheWay(*quest);
  // Reached when there is neither a quest to follow nor an offer to wait for.
  if (!later) return Tell(3043 /* The story rests here */);
  Tell(248187 /* {0} will have work for you at level {1} */, NpcName(later->_mapobject_id), later->_need_level);
}
