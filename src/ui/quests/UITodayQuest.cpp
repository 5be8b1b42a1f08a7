/*
 * Shows a counted quest and claims its reward. InitQuest stores the quest and its kind; Refresh
 * then finds the counters, where a quest with key k uses slot k - 1, and passes them to
 * UpdateQuest, which picks one of three states. A click on the reward goes through
 * ClaimCounterQuest, and the answer comes back later to SettleClaim, which refreshes the entry and
 * then calls the owner's callback.
 */
#include "ui/quests/UITodayQuest.h"

#include "core/Messages.h"
#include "data/GlobalColors.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/Missions.h"
#include "data/tables/TableManager.h"
#include "game/commands/adventures/QuestCommands.h"
#include "records/Quest.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/items/cells/UIBaseItemSlot.h"
#include "ui/quests/UIPanel_QuestLog.h"

REGISTER_COMPONENT(UITodayQuest);
OPERATIONS(UITodayQuest, OnClick_Progress, OnClick_Request_Reward, OnClick_Completed);

namespace {

// None before the server has sent them.
const DBGame_tb_player_quest* CountersOfKind(EDailyQuestType kind) {
  auto* hero = HeroOrNull();
  if (!hero) return nullptr;
  if (kind == EDailyQuestType::Today) return hero->today_quest.get();
  // Kinds other than Today and Weekly, even None and All, end up with the weekly hard counters.
  return kind == EDailyQuestType::Weekly ? hero->weekly_quest.get() : hero->weekly_hard_quest.get();
}

// Stops at the first row whose reward can be taken and writes the kind only then, so a search
// without a hit leaves the noted kind alone.
template <class Table>
bool NoteWaitingReward(EDailyQuestType kind) {
  const DBGame_tb_player_quest* counters = CountersOfKind(kind);
  for (const CounterQuestRow* quest : Table::_list) {
    if (!counters || !CanTakeReward(*quest, *counters)) continue;
    UIPanel_QuestLog::startup_questtype = kind;
    return true;
  }
  return false;
}

}  // namespace

// The callbacks hold `quest` by reference until the answers arrive, so it has to be a row that
// stays in its table.
void ClaimCounterQuest(EDailyQuestType kind, const CounterQuestRow& quest, std::function<void(bool)> answered) {
  using namespace WebClientController;
  namespace Msg = ObserverSystem::Msg;
  const auto request = kind == EDailyQuestType::Today    ? RequestReward_TodayQuest
                       : kind == EDailyQuestType::Weekly ? RequestReward_WeeklyQuest
                                                         : RequestReward_WeeklyHardQuest;
  // Calling an empty std::function throws, so a missing callback becomes one that does nothing.
  if (!answered) answered = [](bool) {};
  request(quest._key, [kind, &quest, answered](bool is_paid) {
    // The refusal itself gives no reason, so the counters are loaded anew: if the reward can still
    // be taken, the request failed; if not, the lists have changed.
    if (!is_paid)
      return Player_GetDailyQuest(EDailyQuestType::All, [kind, &quest, answered] {
        const DBGame_tb_player_quest* counters = CountersOfKind(kind);
        const bool still_waits = counters && CanTakeReward(quest, *counters);
        if (!still_waits) ObserverSystem::Handler::Broadcast(Msg::OnHUDNotice(Msg::OnHUDNotice::Mail));
        Tell(still_waits ? 408 /* That didn't work */ : 248013 /* A new day has begun */);
        answered(false);
      });
    PlayUISound(sound::Quest_Reward);
    ObserverSystem::Handler::Broadcast(Msg::OnHUDNotice(Msg::OnHUDNotice::Mail, true));
    Tell(670 /* {0} is waiting in your mailbox! */, TableManager::GetString(quest._reward_item_name));
    answered(true);
  });
}

// The first hit ends the search, so with weekly and weekly hard rewards both waiting, Weekly is
// noted.
bool UITodayQuest::CanGetReward() {
  return NoteWaitingReward<Table_TodayQuest_TodayQuest>(EDailyQuestType::Today) ||
         NoteWaitingReward<Table_TodayQuest_WeeklyQuest>(EDailyQuestType::Weekly) ||
         NoteWaitingReward<Table_TodayQuest_WeeklyHardQuest>(EDailyQuestType::WeeklyHard);
}

void UITodayQuest::InitQuest(EDailyQuestType kind, const CounterQuestRow& quest, std::function<void()> all_clear) {
  allClearRefresh = std::move(all_clear);
  _kind = kind;
  _quest = &quest;
  _text_title->SetText(TableManager::GetString(quest._title));
  for (const auto& chest : {_go_chest_normal1, _go_chest_normal2}) chest->SetActive(kind != EDailyQuestType::Weekly);
  for (const auto& chest : {_go_chest_crystal1, _go_chest_crystal2}) chest->SetActive(kind == EDailyQuestType::Weekly);
  _reward_itemslot->SetItem(quest._reward_item_id, quest._reward_item_count);
  Refresh();
}

void UITodayQuest::Refresh() {
  const DBGame_tb_player_quest* counters = CountersOfKind(_kind);
  // Without a quest the key is 0, and -1 as size_t fails the range check below, before _quest is
  // read.
  const auto slot = static_cast<size_t>(GetQuestKey() - 1);
  if (!counters || !CountersOfKind(EDailyQuestType::Today) || slot >= counters->quest.size()) return;
  const int32_t target = _quest->_check_count;
  // A taken reward counts as full: with a target of 30, a counter of 12 shows as 30 once it is
  // taken. A counter of 45 is cut to 30.
  const int32_t current = counters->reward[slot] == 1 ? target : std::min(counters->quest[slot], target);
  _text_desc->SetText(engine::Format("{0} ({1:N0} / {2:N0})", TableManager::GetString(_quest->_desc), current, target));
  UpdateQuest(current, target, counters->reward[slot]);
}

void UITodayQuest::UpdateQuest(int32_t current, int32_t target, int32_t reward_flag) {
  // The flag outranks the count, so exactly one of the three objects is switched on. _is_complete
  // means finished but not yet taken, and is false again once the reward is taken.
  const bool is_taken = reward_flag == 1, is_running = !is_taken && current < target;
  _btn_complete->SetActive(is_taken);
  _progress->SetActive(is_running);
  _btn_reward->SetActive(!is_taken && !is_running);
  _is_rewarded = is_taken;
  _is_complete = _btn_reward->IsActive();
  if (!is_running) return;
  _slider_quest_progress->fill = target > 0 ? static_cast<float>(current) / static_cast<float>(target) : 0;
  _text_progress->SetText(engine::Format("{0:N0} %", _slider_quest_progress->fill * 100));
}

void UITodayQuest::UpdateComplateAllDailyQuest() {
  constexpr size_t kOwnFlag = 10, kLastFlag = 11;
  const DBGame_tb_player_quest* counters = CountersOfKind(EDailyQuestType::Today);
  if (!counters) return;
  const auto& flags = counters->reward;
  // Flag 10 is this goal's own reward and must not count towards itself. Four flags set among the
  // first ten plus flag 11 make 5 of 6. The list needs at least twelve entries.
  const auto taken = std::count(flags.begin(), flags.begin() + kOwnFlag, 1) + (flags[kLastFlag] == 1);
  UpdateQuest(static_cast<int32_t>(taken), 6, flags[kOwnFlag]);
  if (_btn_reward->IsActive()) _text_progress->color = GlobalColors::Quest_Complete;
}

void UITodayQuest::OnClick_Progress() {
  PlayButtonSound();
  if (!_quest) return TellInBox("");
  const std::string reward =
      engine::Format("{0} {1}", TableManager::GetItemName(_quest->_reward_item_id), _quest->_reward_item_count);
  TellInBox(669 /* {0} Reward: {1} */, TableManager::GetString(_quest->_desc), reward);
}

void UITodayQuest::OnClick_Request_Reward() {
  PlayButtonSound();
  if (_quest) ClaimCounterQuest(_kind, *_quest, Bind(this, &UITodayQuest::SettleClaim));
}

void UITodayQuest::SettleClaim(bool is_paid) {
  // Refresh comes first so that the callback finds the new states. The callback runs after a
  // refusal too, but only a paid quest moves behind its siblings.
  Refresh();
  if (is_paid) object().SetLastSibling();
  if (allClearRefresh) allClearRefresh();
}

void UITodayQuest::OnClick_Completed() {
  PlayButtonSound();
  TellInBox(2084 /* You have already received this. */);
}
