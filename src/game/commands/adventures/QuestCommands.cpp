/*
 * Takes NPC quests from begin to reward, claims the rewards of daily and weekly quests, and
 * records the hero's dealings with objects. A reply is first checked, then written into the hero's
 * records, then passed to NpcQuestChecker or to listeners where they need it, and the callback
 * comes last. Keep that order, since the later steps may read the hero. The three claims of daily
 * and weekly rewards share ClaimQuestReward, and differ in path and in the record they mark.
 */
#include "game/commands/adventures/QuestCommands.h"

#include "core/Analytics.h"
#include "core/EditorDebug.h"
#include "core/Handler.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/lookups/Rows.h"
#include "engine/value/Numbers.h"
#include "game/commands/Command.h"
#include "game/commands/adventures/StageCommands.h"
#include "game/quests/NpcQuestChecker.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/tutorial/UIPanel_SmartTutorial.h"

namespace WebClientController {

void UpdateRelationshipWithObjects(int32_t object_id, int32_t increase_open_dialog, int32_t increase_conversation,
                                   Callback<bool> callback) {
  const Params params{{"object_id", Dec(object_id)},
                      {"increase_open_dialog", Dec(increase_open_dialog)},
                      {"increase_conversation", Dec(increase_conversation)}};
  Send({"/relationship_with_objects/update", params, kQuiet}, Answer(callback, false),
       [](const Reply& reply, auto& answer) {
         const auto relationship = reply.ResultAs<DBGame_tb_player_relationship_with_objects>();
         // A record without an id isn't stored with the hero, though the callback still hears true
         // for it.
         if (relationship && reply.Result().Has("id")) TheHero().UpdateRelationship(relationship);
         answer(relationship != nullptr);
       });
}

// ---- Quests of NPCs ----

static Request QuestRequest(const char* path, int32_t quest_id, Wait wait) {
  return {path, Params{{"quest_id", Dec(quest_id)}}, wait};
}

// The main chain waits for the end of the tutorial: who strays to it before is led back.
static void LeadBackToTutorial() {
  UIManager* ui = UIManager::Instance();
  // Without a UI manager there is nothing to lead back to; NpcQuest_Begin fails its caller either
  // way.
  if (!ui) return;
  ui->HideAllPanel(false, true);
  for (UIPanel_SmartTutorial* tutorial : ui->GetShowingPanels<UIPanel_SmartTutorial>())
    tutorial->ForceRestartTutorial();
}

static void ExplainRefusedQuest(int32_t code) {
  // The text is 0 for a code that isn't listed, which sends it to the log below: -9 would be
  // logged as "NpcQuest_Begin ERROR -9". Note that 2 is a refusal although it is positive.
  const int32_t text = TextOfRefusal(code, {{2, 435 /* You have already begun this quest */},
                                            {-1, 438 /* This quest can't be done again */},
                                            {-2, 201 /* Your bags are full */},
                                            {-3, 437 /* Finish the quest before it first */},
                                            {-4, 436 /* Your bags are too full for this quest */}});
  if (text) return Tell(text);
  // The log says: it cannot go on, for no known reason.
  EditorDebug::LogError(code == 0 ? "이유모를 진행불가" : "NpcQuest_Begin ERROR " + Dec(code));
}

void NpcQuest_Begin(int32_t quest_id, Callback<bool, int32_t> callback) {
  constexpr int32_t kFirstMainQuest = 4010;
  Answer caller(callback, false, 0);
  // Decided locally, so no request goes out and the server doesn't learn of the attempt.
  if (quest_id == kFirstMainQuest && !TheHero().tutorial_complete) {
    LeadBackToTutorial();
    return caller.Fail();
  }
  Send(QuestRequest("/npcquest/begin", quest_id, kWaitWithoutBar), caller,
       [quest_id](const Reply& reply, auto& answer) {
         if (!reply.ExpectResult()) return;
         if (!reply.Result().IsSuccess()) {
           ExplainRefusedQuest(reply.Result().Code());
           // The second value changes its meaning with the first: full bags give (false, -2),
           // while beginning quest 4010 gives (true, 4010).
           return answer(false, reply.Result().Code());
         }
         Analytics::LogEvent("quest_begin_" + Dec(quest_id));
         const auto quest = reply.ResultAs<DBGame_tb_player_npcquest>();
         // Stored before the checker runs, so that what it reads from the hero already includes
         // this quest.
         TheHero().UpdateNpcQuest(quest);
         // A quest without a table row has still begun; only the checker's part is skipped.
         if (const auto* row = RowOf<Table_NpcQuest>(quest_id)) NpcQuestChecker::ProcessQuestBegin(*row);
         answer(true, quest->quest_id);
       });
}

void NpcQuest_Complete(int32_t quest_id, Callback<bool> callback) {
  Send(QuestRequest("/npcquest/complete", quest_id, kWaitWithoutBar), Answer(callback, false),
       [quest_id](const Reply& reply, auto& answer) {
         if (!reply.ExpectResult()) return;
         const int32_t code = reply.Result().Code();
         if (code == 0) EditorDebug::Log("완료하지 못함");  // not yet: every visit asks
         if (code == -3)
           EditorDebug::LogError("시작한 퀘스트가 아님 quest_id " + Dec(quest_id));  // that quest was never begun
         // Exactly 1 means completed. Any other code, explained above or not, leaves the hero's
         // quest as it was and the callback with its fallback.
         if (code != 1) return;
         Analytics::LogEvent("quest_complete_" + Dec(quest_id));
         TheHero().UpdateNpcQuest(reply.ResultAs<DBGame_tb_player_npcquest>());
         // Sent after the update, so that listeners who look at the hero find the completed quest.
         ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnUpdateNpcQuest());
         if (const auto* row = RowOf<Table_NpcQuest>(quest_id)) NpcQuestChecker::ProcessQuestComplete(*row);
         answer(true);
       });
}

void NpcQuest_GetReward(int32_t quest_id, Callback<bool> callback) {
  Send(QuestRequest("/npcquest/get_reward", quest_id, kWaitWithoutBar), Answer(callback, false),
       [quest_id](const Reply& reply, auto& answer) {
         if (!reply.ExpectResult()) return;
         // Runs for a refused reward too, and before the callback, so the backup precedes whatever
         // the caller does in response.
         BackupPlayerStat();
         if (reply.IsSuccess()) Analytics::LogEvent("quest_reward_" + Dec(quest_id));
         answer(reply.IsSuccess());
       });
}

void NpcQuest_KillMonster(int32_t quest_id, int32_t monster_id, Callback<float> callback) {
  const auto before = TheHero().GetNpcQuest(quest_id);
  const Params params{{"quest_id", Dec(quest_id)}, {"monster_id", Dec(monster_id)}};
  // The fallback is the progress known before the request, so a failure at progress 3 answers 3
  // and doesn't look like a reset. It is 0 if the hero doesn't have the quest.
  Send({"/npcquest/kill_monster", params, kQuietWithBar}, Answer(callback, before ? before->progress : 0),
       [quest_id](const Reply& reply, auto& answer) {
         if (!reply.ExpectResult()) return;
         // Parsed from text first, so that a missing or unreadable result can be told from a true
         // progress of 0. Negative values are refusals and must not be stored as progress.
         const auto progress = engine::ParseDouble(reply.Result().Text("result"));
         if (!progress || *progress < 0) return;
         // Looked up again because the hero's quests may have changed while the request was under
         // way.
         if (const auto quest = TheHero().GetNpcQuest(quest_id)) quest->progress = reply.Result().Float("result");
         answer(reply.Result().Float("result"));
       });
}

// ---- Quests of the day and the week ----

void DailyQeust(int32_t quest_type, int32_t quest_id, Callback<> callback) {
  // The reply is only checked, and nothing is stored; the callback gets no outcome.
  Send(
      {"/dailyquest", Params{{"quest_type", Dec(quest_type)}, {"quest_id", Dec(quest_id)}}, kQuietWithBar},
      [](const Reply& reply) { reply.ExpectResult(); }, callback);
}

// `kind` picks which of the hero's quest records is marked, so the lambda can read it when the
// reply arrives and not hold on to an earlier one.
static void ClaimQuestReward(const char* path, std::shared_ptr<DBGame_tb_player_quest> DBGame_tb_player::*kind,
                             int32_t quest_key, Callback<bool> callback) {
  Send(QuestRequest(path, quest_key, kWaitWithBar), Answer(callback, false), [=](const Reply& reply, auto& answer) {
    if (!reply.IsSuccess()) return;
    const auto& quests = TheHero().*kind;
    // Keys count from 1 and the list from 0, so key 3 marks reward[2]. A key of 0 or past the end
    // marks nothing, yet the callback still hears true, since the server has granted the reward.
    if (quests && quest_key >= 1 && quest_key <= std::ssize(quests->reward))
      quests->reward[static_cast<size_t>(quest_key - 1)] = 1;
    answer(true);
  });
}

void RequestReward_TodayQuest(int32_t quest_key, Callback<bool> callback) {
  ClaimQuestReward("/dailyquest/reward/today", &DBGame_tb_player::today_quest, quest_key, callback);
}

void RequestReward_WeeklyQuest(int32_t quest_key, Callback<bool> callback) {
  ClaimQuestReward("/dailyquest/reward/weekly", &DBGame_tb_player::weekly_quest, quest_key, callback);
}

void RequestReward_WeeklyHardQuest(int32_t quest_key, Callback<bool> callback) {
  ClaimQuestReward("/dailyquest/reward/weeklyhard", &DBGame_tb_player::weekly_hard_quest, quest_key, callback);
}

}  // namespace WebClientController
