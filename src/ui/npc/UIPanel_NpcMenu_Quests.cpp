// The talk about quests: their list, the offer, reminders, questions, completion and reward.
#include "app/sound/GameSoundManager.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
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
#include "ui/npc/NpcSounds.h"
#include "ui/npc/UIPanel_NpcMenu.h"
#include "ui/npc/UIPanel_NpcQuestReward.h"
#include "ui/tutorial/UIPanel_SmartTutorial.h"

using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

static void UpdateQuestMarks() {
  if (MapObjectManager* objects = MapObjectManager::Instance()) objects->UpdateQuestMark();
}

static const std::string& TitleOf(const NpcQuest& quest) { return TableManager::GetString(quest._quest_title); }

static bool IsErrand(const NpcQuest& quest) {
  using enum EQuestType;
  return std::set{Talk_Npc, TransportItem_ToNpc, TakeItem_FromNpc}.contains(quest._quest_type);
}

static bool LeadsOutOfTheVillage(const NpcQuest& quest) {
  using enum EQuestType;
  return std::set{Item_Collect, Monster_Kill, NamedMonster_Kill, Stage_Clear, Probe}.contains(quest._quest_type);
}

static bool IsAmong(const UIPanel_NpcMenu::Quests& quests, const NpcQuest* quest) {
  return std::ranges::count(quests, quest) > 0;
}

// ---- The list ----

bool UIPanel_NpcMenu::HasProgressingQuest() const {
  return std::ranges::any_of(TheHero().GetRelatedNpcQuest(_mapObjectType), [this](const Quest* quest) {
    const auto record = TheHero().GetNpcQuest(quest->_key);
    return record->is_begin &&
           (!record->is_complete || (!record->is_taken_reward && quest->_reward_npc == _mapObjectType));
  });
}

UINpcQuestAnswer* UIPanel_NpcMenu::FindQuestButton(int32_t quest_id) const {
  const auto found = std::ranges::find_if(
      _npc_quest, [&](const auto& button) { return button->IsRunning() && button->id == quest_id; });
  return found == _npc_quest.end() ? nullptr : found->get();
}

bool UIPanel_NpcMenu::HasRequestQuest() const {
  return std::ranges::count(TheHero().GetBeganNpcQuest(_mapObjectType), 0, &Quest::_is_multiple_quest) > 0;
}

EQuestType UIPanel_NpcMenu::GetNewQuestType() const {
  const Quest* quest = _new_quest_npcChat ? Table_NpcQuest::GetItem(_new_quest_npcChat->_start_quest_id) : nullptr;
  return quest ? quest->_quest_type : EQuestType::None;
}

void UIPanel_NpcMenu::UpdateNewQuestChat() {
  using enum UINpcQuestAnswer::State;
  for (const auto& button : _npc_quest) button->Empty();
  size_t listed = 0;
  const auto list = [&](const Quest& quest, UINpcQuestAnswer::State state, Step chosen) {
    if (listed == _npc_quest.size()) return;
    UINpcQuestAnswer& button = *_npc_quest[listed++];
    button.Init(quest._key, TitleOf(quest), state);
    button.object().SetActive(true);
    button.eventClickAnswer = [this, chosen](int32_t) { ClearTalkQueue(), HideMainMenu(), chosen(); };
  };

  const auto offers = NpcQuestChecker::GetNewTalk_in_NpcChatQuest(_mapObjectType);
  _new_quest_npcChat = offers.empty() ? nullptr : offers.front();
  for (const Offer* offer : offers)
    if (const Quest* quest = RowOf<Table_NpcQuest>(offer->_start_quest_id))
      list(*quest, New, [this, offer] { OfferQuest(*offer); });

  for (const Quest* quest : TheHero().GetRewardNpcQuest(_mapObjectType))
    list(*quest, RewardReady, [this, quest] { CheckQuestReward(quest); });

  const Quests ending_here = TheHero().GetCompletedNpcQuest(_mapObjectType);
  const Quests given_here = TheHero().GetBeganNpcQuest(_mapObjectType);
  for (const Quest* quest : TheHero().GetRelatedNpcQuest(_mapObjectType)) {
    if (IsAmong(ending_here, quest))
      list(*quest, Running, [this, quest] { CheckQuestComplete(quest); });
    else if (IsAmong(given_here, quest))
      list(*quest, Running, [this, quest] { NpcTalk(quest->_quest_message, [this] { OnClick_Conversation(); }); });
  }
  _bg_quest->SetActive(HasQuest());
}

// Who has had only one quest to do with the hero comes to it unasked.
void UIPanel_NpcMenu::CheckQuestNPC(const Quests& related) {
  UpdateNewQuestChat();
  if (!std::exchange(_has_checked_quests, true) && related.size() <= 1) CheckQuestReward(nullptr);
}

// ---- Taking a quest ----

void UIPanel_NpcMenu::OnClick_ShowQuest() {
  NpcSounds::Touch();
  if (_new_quest_npcChat) NpcTalk(_new_quest_npcChat->_question, [this] { ShowQuestMenu(); });
}

void UIPanel_NpcMenu::OfferQuest(const Offer& offer) {
  const Quest* quest = RowOf<Table_NpcQuest>(offer._start_quest_id);
  _new_quest_npcChat = &offer;
  NpcTalk(TableManager::GetString(offer._question) + (quest ? RewardLines(*quest) : ""), [this] { ShowQuestMenu(); });
}

void UIPanel_NpcMenu::DenyQuest() {
  _new_quest_npcChat ? NpcTalk(_new_quest_npcChat->_refuse_msg, ThenMainMenu()) : ShowMainMenu();
}

void UIPanel_NpcMenu::ApplyQuest() {
  const Offer* offer = _new_quest_npcChat;
  if (!offer) return Tell(804 /* That didn't work */), Hide();
  NpcTalk(offer->_accept_msg, [this, offer] { BeginQuest(*offer); });
}

void UIPanel_NpcMenu::BeginQuest(const Offer& offer) {
  const int32_t quest_id = offer._start_quest_id;
  if (!NpcQuestChecker::HasRoomForGiftsOf(quest_id)) {
    ShowMainMenu();
    return TellInBox(3162 /* Your bags are too full */);
  }
  const auto answered = [this, quest_id](bool is_begun, int32_t code) {
    if (is_begun) return Detach(Apply_BeginQuest(quest_id));
    NpcTalk(WebClientController::TextOfRefusal(code,
                                               {{2, 805 /* You're at it already */},
                                                {-3, 806 /* Something else first */},
                                                {-2, 807 /* Make some room */},
                                                {-1, 808 /* Once was enough */}},
                                               809 /* Not now */));
    ShowMainMenu();
  };
  WebClientController::NpcQuest_Begin(quest_id, Bind(this, answered));
}

Task<> UIPanel_NpcMenu::Apply_BeginQuest(int32_t quest_id) {
  _new_quest_npcChat = nullptr;
  const Quest* quest = Table_NpcQuest::GetItem(quest_id);
  if (!quest) co_return Tell(802 /* Nobody remembers this quest */), ShowMainMenu();
  PlayUISound(sound::Quest_Begin);
  Tell(TableManager::GetString(803 /* New quest: {0} */, TitleOf(*quest)));
  Handler::Broadcast(Msg::OnUpdateNpcQuest(quest_id));
  UpdateQuestMarks();
  const auto guide = co_await UIManager::Instance()->GetPanel<UIPanel_SmartTutorial>(EUIPanelType::Panel_SmartTutorial);

  if (IsErrand(*quest) || TheHero().GetBeganNpcQuest(_mapObjectType).empty()) co_return ShowMainMenu();
  if (LeadsOutOfTheVillage(*quest) || quest->_quest_type == EQuestType::QuestionAnswer)
    Handler::Broadcast(Msg::OnHUDNotice(Msg::OnHUDNotice::Quest));
  Remind(*quest);
  if (guide && LeadsOutOfTheVillage(*quest)) guide->QuestTrackingStart(quest);
}

// Tells what is to be done, and leads there. The menu is back first, as not every guide comes to an end.
void UIPanel_NpcMenu::Remind(const Quest& quest) {
  const auto guide = [this, &quest] {
    ShowMainMenu();
    if (RegionManager* village = RegionManager::Instance()) village->_region_quest->QuestGuide(quest);
  };
  if (quest._quest_type == EQuestType::QuestionAnswer) return ShowQuestion(quest);
  if (IsErrand(quest)) return guide();
  NpcTalk(quest._quest_message, LeadsOutOfTheVillage(quest) ? Step(guide) : ThenMainMenu());
}

// ---- Completing it ----

void UIPanel_NpcMenu::CheckQuestComplete(const Quest* chosen) {
  const auto checked = [this, chosen](const Quest* completed) {
    if (completed) return TellCompletion(*completed);
    const Quests running = TheHero().GetBeganNpcQuest(_mapObjectType);
    if (IsAmong(running, chosen) || IsAmong(TheHero().GetCompletedNpcQuest(_mapObjectType), chosen))
      return Remind(*chosen);
    running.empty() ? ShowMainMenu() : Remind(*running.front());
  };
  NpcQuestChecker::CheckComplete_Converstation(_mapObjectType, Bind(this, checked), {}, chosen);
}

void UIPanel_NpcMenu::TellCompletion(const Quest& quest) {
  UpdateQuestMarks();
  Handler::Broadcast(Msg::OnUpdateNpcQuest(0, quest._key));
  NpcTalk(quest._complete_message, [this, &quest] {
    IsAmong(TheHero().GetRewardNpcQuest(_mapObjectType), &quest) ? CheckQuestReward(&quest) : ShowMainMenu();
  });
}

void UIPanel_NpcMenu::ShowQuestion(const Quest& quest) {
  const auto* question = DrawQuestion(quest._key, engine().random);
  if (!question) return ShowMainMenu();
  const Step right = [this, question, &quest] {
    NpcTalk(question->_reply_correct, [this, &quest] { CompleteByAnswer(quest); });
  };
  const Step wrong = [this, question] { NpcTalk(question->_reply_wrong, ThenMainMenu()); };
  std::vector<Choice> answers;
  for (const int32_t text : question->_answer)
    answers.push_back({TableManager::GetString(text), std::ssize(answers) == question->_correct ? right : wrong});
  ShowAnswers(answers);
  NpcTalk(question->_question, [] {});
}

void UIPanel_NpcMenu::CompleteByAnswer(const Quest& quest) {
  const auto answered = [this, &quest](bool is_complete) {
    if (!is_complete) return EditorDebug::LogWarning("the right answer has not completed its quest"), ShowMainMenu();
    PlayUISound(sound::Quest_Complete);
    Tell(TableManager::GetString(801 /* Quest complete: {0} */, TitleOf(quest)));
    TellCompletion(quest);
  };
  WebClientController::NpcQuest_Complete(quest._key, Bind(this, answered));
}

// ---- Its reward ----

void UIPanel_NpcMenu::CheckQuestReward(const Quest* chosen) {
  Conversation_CheckQuestReward(
      chosen, [this, chosen](bool is_rewarded) { is_rewarded ? ShowMainMenu() : CheckQuestComplete(chosen); });
}

void UIPanel_NpcMenu::Conversation_CheckQuestReward(const Quest* chosen, std::function<void(bool)> finish) {
  const auto checked = [this, finish](const Quest* quest) {
    if (!quest) return finish(false);
    // After a refused reward, the rules may have completed another quest in its place.
    if (!TheHero().GetNpcQuest(quest->_key)->is_taken_reward) return TellCompletion(*quest);
    UpdateQuestMarks();
    NpcTalk(quest->_reward_message,
            [=, this] { StartRoutine(ShowNpcQuestReward(quest->_key, std::bind_front(finish, true))); });
  };
  NpcQuestChecker::CheckReward_Converstation(chosen, _mapObjectType, Bind(this, checked));
}

Task<> UIPanel_NpcMenu::ShowNpcQuestReward(int32_t quest_id, Step finish) {
  const Quest* quest = Table_NpcQuest::GetItem(quest_id);
  Ref<UIPanel_NpcQuestReward> popup;
  if (std::ranges::any_of(quest->_reward_item_id, std::identity()))
    popup = co_await UIManager::Instance()->GetPanel<UIPanel_NpcQuestReward>(EUIPanelType::Panel_NpcQuestReward);
  if (!popup) co_return ShowNextQuest(*quest, finish);
  GameSoundManager::Instance().PlaySFXWithTableNoTask(sound::Quest_Reward, {.delay = 1});
  popup->_quest = quest;
  popup->eventHide_End = Bind(this, [this, popup, quest, finish] {
    popup->eventHide_End = nullptr;
    Handler::Broadcast(Msg::OnHUDNotice(Msg::OnHUDNotice::Mail));
    ShowNextQuest(*quest, finish);
  });
  popup->Show();
}

void UIPanel_NpcMenu::ShowNextQuest(const Quest& quest, const Step& finish) {
  if (quest._next_quest_id == 0) return finish();
  const Offer* offer = OfferOfQuest(quest._next_quest_id);
  if (!offer) return ShowMainMenu();
  NpcTalk(quest._next_quest_message, [this, offer] { OfferQuest(*offer); });
}
