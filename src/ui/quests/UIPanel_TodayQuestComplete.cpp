/*
 * Brings up one daily quest's card, fills it from the quest's table row and the hero's counters,
 * and flies it away when a button is clicked. ShowQuest hands the card its panel before calling
 * Show, because the flight ends by hiding that panel. Show first undoes what HideProcess did to
 * position and size. A reward click sends the claim and starts the flight without waiting for the
 * answer.
 */
#include "ui/quests/UIPanel_TodayQuestComplete.h"

#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/Missions.h"
#include "data/tables/TableManager.h"
#include "records/Quest.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/quests/UITodayQuest.h"

REGISTER_COMPONENT(UIPanel_TodayQuestComplete);
REGISTER_COMPONENT(UITodayQuestComplete);
OPERATIONS(UITodayQuestBase, OnClick_Reward, OnClick_OK);

namespace {

template <int32_t kQuestKey, UITodayQuestBase::Marking kMarking = UITodayQuestBase::Marking{}>
struct TodayQuestCard final : UITodayQuestBase {
  TodayQuestCard() : UITodayQuestBase(kQuestKey, kMarking) {}
};

constexpr UITodayQuestBase::Marking kByTens{.count_per_mark = 10};
// At 35 of 50, three marks are reached but the limit cuts them to two; at 50 they light up
// together.
constexpr UITodayQuestBase::Marking kByTensThenAll{.count_per_mark = 10, .most_before_done = 2};
constexpr UITodayQuestBase::Marking kAppearingByTens{.count_per_mark = 10, .hides_open_marks = true};

using UITodayQuest_1 = TodayQuestCard<1, kByTensThenAll>;
using UITodayQuest_2 = TodayQuestCard<2, kAppearingByTens>;
using UITodayQuest_3 = TodayQuestCard<3>;
using UITodayQuest_4 = TodayQuestCard<4>;
using UITodayQuest_5 = TodayQuestCard<5>;
using UITodayQuest_6 = TodayQuestCard<6, kByTens>;
using UITodayQuest_7 = TodayQuestCard<7, kByTens>;
using UITodayQuest_8 = TodayQuestCard<8>;
using UITodayQuest_9 = TodayQuestCard<9, kByTens>;
REGISTER_COMPONENT(UITodayQuest_1);
REGISTER_COMPONENT(UITodayQuest_2);
REGISTER_COMPONENT(UITodayQuest_3);
REGISTER_COMPONENT(UITodayQuest_4);
REGISTER_COMPONENT(UITodayQuest_5);
REGISTER_COMPONENT(UITodayQuest_6);
REGISTER_COMPONENT(UITodayQuest_7);
REGISTER_COMPONENT(UITodayQuest_8);
REGISTER_COMPONENT(UITodayQuest_9);

}  // namespace

void UITodayQuestComplete::HideAll() {
  for (const auto& card : _go_today_quests) card->object().SetActive(false);
}

void UITodayQuestComplete::ShowQuest(int32_t number, UIPanel_Base& parent) {
  HideAll();
  // A number of 0 becomes -1 and then a huge size_t, so the one comparison below catches both
  // ends.
  const auto index = static_cast<size_t>(number - 1);
  if (index >= _go_today_quests.size() || !Table_TodayQuest_TodayQuest::GetItem(number)) return parent.Hide();
  // Card n has to stand at index n - 1: the row was looked up by number, but the card reads it by
  // its own key.
  UITodayQuestBase& card = *_go_today_quests[index];
  card.object().SetActive(true);
  card._parent = &parent;
  card.Show();
}

void UITodayQuestBase::Show() {
  // A flight still running from last time would otherwise go on and hide the panel that has just
  // opened.
  StopRoutines();
  KillTweensOn(object());
  RectTransform::Of(object())->SetAnchoredPosition({});
  object().SetLocalScale({1, 0, 1});
  ScaleYTo(object(), 1, 0.3f).With(Ease::OutBack).RealTime();

  const CounterQuestRow& quest = *Table_TodayQuest_TodayQuest::GetItem(_today_quest_key);
  const auto& counters = TheHero().today_quest;
  const int32_t progress = counters ? ProgressOf(quest, *counters) : 0;
  const bool is_done = progress >= quest._check_count;
  _text_quest_desc->SetText(TableManager::GetString(quest._desc));
  _text_quest_guide->SetText(
      engine::Format("{0} {1:N0}", TableManager::GetItemName(quest._reward_item_id), quest._reward_item_count));
  ShowMarks(progress, quest._check_count);
  _go_btn_ok->SetActive(!is_done);
  _go_btn_reward->SetActive(is_done);
}

// There are no more marks than the quest has steps.
void UITodayQuestBase::ShowMarks(int32_t progress, int32_t target) {
  // Rounded up: 25 steps by tens give (25 + 9) / 10 = 3 marks.
  const int32_t steps = (target + _marking.count_per_mark - 1) / _marking.count_per_mark;
  const int32_t reached = std::min(progress / _marking.count_per_mark, _marking.most_before_done);
  for (int32_t i = 0; const auto& mark : _marks) {
    const bool is_lit = progress >= target || i < reached;
    mark->effects.grey = is_lit ? 0 : 1;
    mark->color.a = is_lit ? 1 : 0.45f;
    // The i++ has to stay left of the &&, where it runs for each mark; behind a false condition
    // the count would stall.
    mark->object().SetActive(i++ < std::max(steps, 1) && (is_lit || !_marking.hides_open_marks));
  }
}

void UITodayQuestBase::OnClick_Reward() {
  PlayButtonSound();
  ClaimCounterQuest(EDailyQuestType::Today, *Table_TodayQuest_TodayQuest::GetItem(_today_quest_key));
  StartRoutine(HideProcess());
}

void UITodayQuestBase::OnClick_OK() {
  PlayButtonSound();
  StartRoutine(HideProcess());
}

Task<> UITodayQuestBase::HideProcess() {
  // With both buttons gone, a second click can't send another claim or start a second flight.
  _go_btn_ok->SetActive(false);
  _go_btn_reward->SetActive(false);
  co_await UIManager::Instance()->SetPositionToHudObject(&object(), "Btn_Quest");
  RectTransform& card = *RectTransform::Of(object());
  // The position the card has by now becomes the goal, and it starts from the origin, for example
  // from (0, 0) to (300, -200). This tween isn't awaited; the shrinking below takes the same half
  // second, so the panel hides as both end.
  TweenTo(card, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition, card.AnchoredPosition(), 0.5f)
      .From({})
      .With(Ease::InBack)
      .RealTime();
  co_await ScaleTo(object(), 0.0f, 0.5f).With(Ease::InOutBack).RealTime();
  _parent->Hide();
}
