// The talk about quests: their list, the offer, reminders, questions, completion and reward.
#include "app/sound/GameSoundManager.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/lookups/MapObjects.h"
#include "data/lookups/NpcChat.h"
#include "data/lookups/Quests.h"
#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/adventures/QuestCommands.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/quests/NpcQuestChecker.h"
#include "game/village/RegionManager.h"
#include "game/village/RegionQuest.h"
#include "records/Quest.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIOneLineNotice.h"
#include "ui/npc/NpcSounds.h"
#include "ui/npc/UIPanel_NpcMenu.h"
#include "ui/npc/UIPanel_NpcQuestReward.h"
#include "ui/tutorial/UIPanel_SmartTutorial.h"

using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

// Does nothing when there is no map object manager, so the quest code can call it without
// checking.
static void UpdateQuestMarks() {
  if (MapObjectManager* objects = MapObjectManager::Instance()) objects->UpdateQuestMark();
}

static const std::string& TitleOf(const NpcQuest& quest) { return TableManager::GetString(quest._quest_title); }

// Compares addresses, not keys: the lists and the quest must point to the same table rows. A null
// quest is simply not found, which CheckQuestComplete relies on when nothing was chosen.
static bool IsAmong(const UIPanel_NpcMenu::Quests& quests, const NpcQuest* quest) {
  return std::ranges::count(quests, quest) > 0;
}

// ---- The list ----

bool UIPanel_NpcMenu::HasProgressingQuest() const {
  // A begun quest counts until it is complete, and after that only while its reward is still due
  // from this very NPC. One that is complete but pays out elsewhere no longer counts here.
  return std::ranges::any_of(TheHero().GetRelatedNpcQuest(_mapObjectType), [this](const Quest* quest) {
    const auto record = TheHero().GetNpcQuest(quest->_key);
    return record->is_begin &&
           (!record->is_complete || (!record->is_taken_reward && quest->_reward_npc == _mapObjectType));
  });
}

UINpcQuestAnswer* UIPanel_NpcMenu::FindQuestButton(int32_t quest_id) const {
  // Emptied buttons may still carry an old id, so only running ones are compared.
  const auto found = std::ranges::find_if(
      _npc_quest, [&](const auto& button) { return button->IsRunning() && button->id == quest_id; });
  return found == _npc_quest.end() ? nullptr : found->get();
}

UINpcCommand* UIPanel_NpcMenu::FindCommand(EQuestType service) const {
  for (UINpcCommand* command : _bg_mainmenu->GetComponentsInChildren<UINpcCommand>(true))
    if (command->IsRunning() && std::ranges::count(command->serves, service) > 0) return command;
  return nullptr;
}

// Looks for a begun quest of this NPC whose _is_multiple_quest is 0.
bool UIPanel_NpcMenu::HasRequestQuest() const {
  return std::ranges::count(TheHero().GetBeganNpcQuest(_mapObjectType), 0, &Quest::_is_multiple_quest) > 0;
}

EQuestType UIPanel_NpcMenu::GetNewQuestType() const {
  const Quest* quest = _new_quest_npcChat ? Table_NpcQuest::GetItem(_new_quest_npcChat->_start_quest_id) : nullptr;
  return quest ? quest->_quest_type : EQuestType::None;
}

// Rebuilds the list from nothing: first the offers, then the rewards that are due, then the quests
// still running. The rows behind the captured pointers have to outlive the buttons.
void UIPanel_NpcMenu::UpdateNewQuestChat() {
  using enum UINpcQuestAnswer::State;
  for (const auto& button : _npc_quest) button->Empty();
  size_t listed = 0;
  const auto list = [&](const Quest& quest, UINpcQuestAnswer::State state, Step chosen) {
    // The number of buttons is fixed and whatever comes too late is dropped. With four buttons,
    // three offers and two rewards leave out the second reward and everything running.
    if (listed == _npc_quest.size()) return;
    UINpcQuestAnswer& button = *_npc_quest[listed++];
    button.Init(quest._key, TitleOf(quest), state);
    button.object().SetActive(true);
    // Lines still queued from the earlier talk go first, or they would mix with those the chosen
    // quest starts.
    button.eventClickAnswer = [this, chosen](int32_t) { ClearTalkQueue(), HideMainMenu(), chosen(); };
  };

  const auto offers = NpcQuestChecker::GetNewTalk_in_NpcChatQuest(_mapObjectType);
  // The first offer becomes the current one, which OnClick_ShowQuest, DenyQuest and ApplyQuest act
  // on until OfferQuest picks another.
  _new_quest_npcChat = offers.empty() ? nullptr : offers.front();
  for (const Offer* offer : offers)
    if (const Quest* quest = RowOf<Table_NpcQuest>(offer->_start_quest_id))
      list(*quest, New, [this, offer] { OfferQuest(*offer); });

  for (const Quest* quest : TheHero().GetRewardNpcQuest(_mapObjectType))
    list(*quest, RewardReady, [this, quest] { Detach(CheckQuestReward(quest->_key)); });

  const Quests ending_here = TheHero().GetCompletedNpcQuest(_mapObjectType);
  const Quests given_here = TheHero().GetBeganNpcQuest(_mapObjectType);
  // A quest that is both given and ended here is listed once, and choosing it checks for
  // completion. One that is only given here just repeats its message.
  for (const Quest* quest : TheHero().GetRelatedNpcQuest(_mapObjectType)) {
    if (IsAmong(ending_here, quest))
      list(*quest, Running, [this, quest] { Detach(CheckQuestComplete(quest->_key)); });
    else if (IsAmong(given_here, quest))
      list(*quest, Running, [this, quest] { NpcTalk(quest->_quest_message, [this] { OnClick_Conversation(); }); });
  }
  _bg_quest->SetActive(HasQuest());
}

// Who has had only one quest to do with the hero comes to it unasked.
void UIPanel_NpcMenu::CheckQuestNPC(const Quests& related) {
  UpdateNewQuestChat();
  // The flag is set on the first call whatever the number of quests, so a visit that starts with
  // two never gets the unasked talk later. An empty list passes too. The 0 means that no quest was
  // chosen.
  if (!std::exchange(_has_checked_quests, true) && related.size() <= 1) Detach(CheckQuestReward(0));
}

// ---- Lines that a routine waits for ----

// Wakes up who waits: with true when it is called, with false when nobody can call it any more.
static UIPanel_NpcMenu::Step Waking(engine::Job<bool> waited_for) {
  // The step may be copied, so all copies share one Waker, and its destructor runs when the last
  // copy is gone. It runs after a tap as well, when the waiting routine already has its true.
  struct Waker {
    engine::Job<bool> waited_for;
    ~Waker() { waited_for.Finish(false); }
  };
  return [waker = std::make_shared<Waker>(std::move(waited_for))] { waker->waited_for.Finish(true); };
}

Task<bool> UIPanel_NpcMenu::Say(int32_t text) { return Say(TableManager::GetString(text)); }

// Speaks a line and resumes when the player taps it away. False means that the line was dropped
// untapped; callers then stop without touching the menu, since the talk has moved on or ended.
Task<bool> UIPanel_NpcMenu::Say(std::string text) {
  engine::Job<bool> tapped;
  NpcTalk(std::move(text), Waking(tapped));
  co_return co_await tapped;
}

// ---- Taking a quest ----

void UIPanel_NpcMenu::OnClick_ShowQuest() {
  NpcSounds::Touch();
  if (_new_quest_npcChat) NpcTalk(_new_quest_npcChat->_question, [this] { ShowQuestMenu(); });
}

// Makes this offer the current one before speaking, so that the menu shown afterwards accepts or
// denies the right quest. Only the address is kept, so the offer must outlive the talk.
void UIPanel_NpcMenu::OfferQuest(const Offer& offer) {
  const Quest* quest = RowOf<Table_NpcQuest>(offer._start_quest_id);
  _new_quest_npcChat = &offer;
  NpcTalk(TableManager::GetString(offer._question) + (quest ? RewardLines(*quest) : ""), [this] { ShowQuestMenu(); });
}

void UIPanel_NpcMenu::DenyQuest() {
  _new_quest_npcChat ? NpcTalk(_new_quest_npcChat->_refuse_msg, ThenMainMenu()) : ShowMainMenu();
}

// Accepts the current offer: the NPC's line, a check for room, then the server's word. Only when
// the server agrees does Apply_BeginQuest announce the quest.
Task<> UIPanel_NpcMenu::ApplyQuest() {
  // Kept in a local because the current offer can change while the routine waits below.
  const Offer* offer = _new_quest_npcChat;
  if (!offer) {
    Tell(804 /* That didn't work */);
    co_return Hide();
  }
  if (!co_await Say(offer->_accept_msg)) co_return;
  const int32_t quest_id = offer->_start_quest_id;
  // Full bags are caught before the server is asked; it can still refuse for the same reason with
  // -2.
  if (!NpcQuestChecker::HasRoomForGiftsOf(quest_id)) {
    ShowMainMenu();
    co_return TellOfFullBags(3162 /* Your bags are too full */);
  }

  // Turns the callback into something to wait for: the copy in the lambda finishes the job that is
  // awaited here.
  engine::Job<std::pair<bool, int32_t>> answer;
  WebClientController::NpcQuest_Begin(quest_id,
                                      [answer](bool is_begun, int32_t code) mutable { answer.Finish(is_begun, code); });
  const auto [is_begun, code] = co_await answer;
  if (is_begun) co_return co_await Apply_BeginQuest(quest_id);
  NpcTalk(WebClientController::TextOfRefusal(code,
                                             {{2, 805 /* You're at it already */},
                                              {-3, 806 /* Something else first */},
                                              {-2, 807 /* Make some room */},
                                              {-1, 808 /* Once was enough */}},
                                             809 /* Not now */));
  ShowMainMenu();
}

// Runs after the server has begun the quest. It tells the player and the other listeners first,
// and only then decides whether there is more to say here.
Task<> UIPanel_NpcMenu::Apply_BeginQuest(int32_t quest_id) {
  _new_quest_npcChat = nullptr;
  const Quest* quest = Table_NpcQuest::GetItem(quest_id);
  if (!quest) {
    Tell(802 /* Nobody remembers this quest */);
    co_return ShowMainMenu();
  }
  PlayUISound(sound::Quest_Begin);
  Tell(803 /* New quest: {0} */, TitleOf(*quest));
  Handler::Broadcast(Msg::OnUpdateNpcQuest(quest_id));
  UpdateQuestMarks();
  const auto guide = co_await UIManager::Instance()->GetPanel<UIPanel_SmartTutorial>(EUIPanelType::Panel_SmartTutorial);

  const QuestAim aim = AimOf(quest->_quest_type);
  // An errand needs no further words, and neither does an NPC that has no begun quest of the
  // hero's. Past this line the aim is never Errand.
  if (aim == QuestAim::Errand || TheHero().GetBeganNpcQuest(_mapObjectType).empty()) co_return ShowMainMenu();
  if (aim == QuestAim::Stage || aim == QuestAim::Question)
    Handler::Broadcast(Msg::OnHUDNotice(Msg::OnHUDNotice::Quest));
  if (guide && aim == QuestAim::Stage) guide->QuestTrackingStart(quest);
  co_await Remind(quest_id);
}

// Repeats what a begun quest asks for: a question is put again, other quests have their message
// read and may then get a guide in the village. The id must have a row in the table.
Task<> UIPanel_NpcMenu::Remind(int32_t quest_id) {
  const Quest& quest = *Table_NpcQuest::GetItem(quest_id);
  const QuestAim aim = AimOf(quest._quest_type);
  if (aim == QuestAim::Question) co_return co_await ShowQuestion(quest_id);
  // Who only waits for its end reads out what the one who gave it has said.
  std::string message = TableManager::GetString(quest._quest_message);
  if (quest._quest_npc != _mapObjectType)
    message = TableManager::GetString(243072 /* There's a note, from {0} */, NpcName(quest._quest_npc), message);
  // For an errand the test stops at its first half, so nothing is said and the menu and the guide
  // follow at once.
  if (aim != QuestAim::Errand && !co_await Say(message)) co_return;
  ShowMainMenu();
  const RegionManager* village = RegionManager::Instance();
  if (village && (aim == QuestAim::Errand || aim == QuestAim::Stage)) village->_region_quest->QuestGuide(quest);
}

// ---- Completing it ----

Task<> UIPanel_NpcMenu::CheckQuestComplete(int32_t chosen_id) {
  // Null when the id is 0, as after the unasked check; the rules then get no preference.
  const Quest* chosen = Table_NpcQuest::GetItem(chosen_id);
  // If the rules complete a quest, it may be another than the chosen one, so the talk goes on with
  // the one returned.
  const Quest* completed = co_await NpcQuestChecker::CheckComplete_Converstation(_mapObjectType, chosen);
  if (completed) co_return co_await TellCompletion(completed->_key);
  const Quests running = TheHero().GetBeganNpcQuest(_mapObjectType);
  // Not complete yet: the chosen quest is repeated if it was given or ends here. Otherwise the
  // first one running here takes its place, and with none the main menu returns.
  if (IsAmong(running, chosen) || IsAmong(TheHero().GetCompletedNpcQuest(_mapObjectType), chosen))
    co_return co_await Remind(chosen_id);
  if (running.empty()) co_return ShowMainMenu();
  co_await Remind(running.front()->_key);
}

Task<> UIPanel_NpcMenu::TellCompletion(int32_t quest_id) {
  const Quest& quest = *Table_NpcQuest::GetItem(quest_id);
  UpdateQuestMarks();
  // The second place is for the completed quest; 0 in the first says that none has begun.
  Handler::Broadcast(Msg::OnUpdateNpcQuest(0, quest_id));
  if (!co_await Say(quest._complete_message)) co_return;
  if (!IsAmong(TheHero().GetRewardNpcQuest(_mapObjectType), &quest)) co_return ShowMainMenu();
  // The flag keeps CheckQuestReward from saying the completion message a second time.
  co_await CheckQuestReward(quest_id, /*has_told_completion=*/true);
}

// Draws one of the quest's questions and waits for a button. A wrong answer sends nothing to the
// server, so the quest stays open for another try.
Task<> UIPanel_NpcMenu::ShowQuestion(int32_t quest_id) {
  const auto* question = DrawQuestion(quest_id, engine().random);
  if (!question) co_return ShowMainMenu();
  engine::Job<bool> answered;
  std::vector<Choice> answers;
  for (const int32_t text : question->_answer) {
    // Taken before the answer is added, so _correct counts from 0: with _correct at 2, the third
    // answer finds two in the list and is the right one.
    const bool is_right = std::ssize(answers) == question->_correct;
    answers.push_back({TableManager::GetString(text), [answered, is_right]() mutable { answered.Finish(is_right); }});
  }
  ShowAnswers(answers);
  // Tapping the question itself leads nowhere; only the answer buttons finish the wait.
  NpcTalk(question->_question, [] {});

  if (!co_await answered) co_return NpcTalk(question->_reply_wrong, ThenMainMenu());
  if (!co_await Say(question->_reply_correct)) co_return;
  engine::Job<bool> done;
  WebClientController::NpcQuest_Complete(quest_id, [done](bool is_complete) mutable { done.Finish(is_complete); });
  if (!co_await done) {
    EditorDebug::LogWarning("the right answer has not completed its quest");
    co_return ShowMainMenu();
  }
  PlayUISound(sound::Quest_Complete);
  Tell(801 /* Quest complete: {0} */, TitleOf(*Table_NpcQuest::GetItem(quest_id)));
  co_await TellCompletion(quest_id);
}

// ---- Its reward ----

Task<> UIPanel_NpcMenu::CheckQuestReward(int32_t chosen_id, bool has_told_completion) {
  // The reward is settled here, before a word is said, so leaving during the lines below costs the
  // hero nothing.
  const Quest* quest =
      co_await NpcQuestChecker::CheckReward_Converstation(_mapObjectType, Table_NpcQuest::GetItem(chosen_id));
  // Nothing to pay out: the same choice is tried for completion instead. That path comes back here
  // through TellCompletion once a reward is due.
  if (!quest) co_return co_await CheckQuestComplete(chosen_id);
  // After a refused reward, the rules may have completed another quest in its place.
  if (!TheHero().GetNpcQuest(quest->_key)->is_taken_reward) co_return co_await TellCompletion(quest->_key);
  UpdateQuestMarks();
  // What was found or done elsewhere is talked about first. Whoever leaves meanwhile has been paid all the same.
  bool stays = true;
  if (!has_told_completion && quest->_complete_npc == _mapObjectType) stays = co_await Say(quest->_complete_message);
  if (stays) stays = co_await Say(quest->_reward_message);
  // Reward keys of 0 are empty places; a single other key means that items were sent.
  const bool is_letter_sent = std::ranges::any_of(quest->_reward_item_id, std::identity());
  if (stays && is_letter_sent) co_await ShowNpcQuestReward(quest->_key);
  // Outside the check for staying, because the items are on their way even if the player has left
  // the talk.
  if (is_letter_sent) UIOneLineNotice::Noti_Received_Mailitem();
  if (stays) co_await ShowNextQuest(quest->_next_quest_id, quest->_next_quest_message);
}

Task<> UIPanel_NpcMenu::ShowNpcQuestReward(int32_t quest_id) {
  const Quest* quest = Table_NpcQuest::GetItem(quest_id);
  const auto popup =
      co_await UIManager::Instance()->GetPanel<UIPanel_NpcQuestReward>(EUIPanelType::Panel_NpcQuestReward);
  if (!popup) co_return;
  // The delay of 1 matches the second that the popup waits before it grows.
  GameSoundManager::Instance().PlaySFXWithTableNoTask(sound::Quest_Reward, {.delay = 1});
  // Show fills the cells from this quest, so it has to be set first.
  popup->_quest = quest;
  popup->Show();
  // Holds back the next quest's offer until the player has closed the popup.
  co_await popup->Closed();
}

Task<> UIPanel_NpcMenu::ShowNextQuest(int32_t quest_id, int32_t message) {
  const Offer* offer = quest_id == 0 ? nullptr : OfferOfQuest(quest_id);
  if (!offer) co_return ShowMainMenu();
  // If the line is dropped, the next quest isn't offered now and the menu is left as it is.
  if (co_await Say(message)) OfferQuest(*offer);
}
