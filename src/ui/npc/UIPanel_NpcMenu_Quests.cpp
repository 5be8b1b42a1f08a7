#include "app/sound/GameSoundManager.h"
#include "core/Messages.h"
#include "data/GlobalColors.h"
#include "data/lookups/NpcChat.h"
#include "data/lookups/Quests.h"
#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/QuestCommands.h"
#include "game/items/Inventory.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/quests/NpcQuestChecker.h"
#include "game/village/RegionManager.h"
#include "game/village/RegionQuest.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/npc/UIPanel_NpcMenu.h"
#include "ui/stages/StageWidgets.h"

using ObserverSystem::Handler;
using WebClientController::TheHero;
namespace Msg = ObserverSystem::Msg;

// Shows what a quest has brought.
class UIPanel_NpcQuestReward final : public UIPanel_Base {
 public:
  const NpcQuest* _quest = nullptr;  // set it before Show

  void Show() override {
    UIPanel_Base::Show();
    _item_wrapper->Clear();
    for (const int32_t key : _quest->_reward_item_id)
      if (const auto* row = key > 0 ? RowOf<Table_NpcQuest_RewardItem>(key) : nullptr)
        _item_wrapper->Add(row->_item_id, row->_item_count);
    SetButtonInteraction(false);
    engine::ScaleTo(*_window, 1.0f, 0.33f).From(0).Delay(1).With(Ease::OutBack).OnEnd(Bind(this, [this] {
      SetButtonInteraction(true);
    }));
  }
  void OnClick_Close() {
    PlayUISound(sound::UI_Popup_Btn_Common);
    Hide();
    engine::ScaleTo(*_window, 0.0f, 0.33f).With(Ease::InQuad);
  }
  FIELDS(UIPanel_Base, _window, _item_wrapper)

 private:
  Ref<SceneObject> _window;
  Ref<UIRewardCells> _item_wrapper;
};
REGISTER_COMPONENT(UIPanel_NpcQuestReward);
OPERATIONS(UIPanel_NpcQuestReward, OnClick_Close);

static void UpdateQuestMarks() {
  if (MapObjectManager* objects = MapObjectManager::Instance()) objects->UpdateQuestMark();
}

static bool IsErrand(const NpcQuest& quest) {
  using enum EQuestType;
  return quest._quest_type == Talk_Npc || quest._quest_type == TransportItem_ToNpc ||
         quest._quest_type == TakeItem_FromNpc;
}

static bool LeadsOutOfTheVillage(const NpcQuest& quest) {
  using enum EQuestType;
  return std::set{Item_Collect, Monster_Kill, NamedMonster_Kill, Stage_Clear, Probe}.contains(quest._quest_type);
}

void UIPanel_NpcMenu::ListQuests() {
  std::vector<Choice> quests;
  const auto add = [&](const Quest& quest, Color mark, Step chosen) {
    quests.push_back({TableManager::GetString(quest._quest_title), std::move(chosen), mark});
  };
  for (const Offer* offer : NpcQuestChecker::GetNewTalk_in_NpcChatQuest(_mapObjectType))
    if (const Quest* quest = RowOf<Table_NpcQuest>(offer->_start_quest_id))
      add(*quest, Color::Hex(0xFFC857), [this, offer] { OfferQuest(*offer); });
  for (const Quest* quest : TheHero().GetRewardNpcQuest(_mapObjectType))
    add(*quest, GlobalColors::Quest_Complete, [this, quest] { HideMainMenu(), CheckQuestReward(quest); });
  for (const Quest* quest : TheHero().GetCompletedNpcQuest(_mapObjectType))
    add(*quest, GlobalColors::Quest_InComplete, [this, quest] { HideMainMenu(), CheckQuestComplete(quest); });
  for (const Quest* quest : TheHero().GetBeganNpcQuest(_mapObjectType))
    if (quest->_complete_npc != _mapObjectType)
      add(*quest, GlobalColors::Quest_InComplete, [this, quest] { NpcTalk(quest->_quest_message, ThenMainMenu()); });
  Fill(_npc_quest, quests);
}

// ---- Taking a quest ----

void UIPanel_NpcMenu::OfferQuest(const Offer& offer) {
  const Quest* quest = RowOf<Table_NpcQuest>(offer._start_quest_id);
  if (!quest) return WebClientController::Notice(802 /* Nobody remembers this quest */), ShowMainMenu();
  Ask(TableManager::GetString(offer._question) + RewardLines(*quest), [this, &offer](bool yes) {
    if (!yes) return NpcTalk(offer._refuse_msg, ThenMainMenu());
    NpcTalk(offer._accept_msg, [this, &offer] { ApplyQuest(offer); });
  });
}

void UIPanel_NpcMenu::ApplyQuest(const Offer& offer) {
  constexpr int32_t kQuestWithTwoGifts = 3080;
  const auto is_free = [](const auto& slot) { return !slot->_itemInfo; };
  if (offer._start_quest_id == kQuestWithTwoGifts &&
      std::ranges::count_if(Inventory::Instance()._inven_slots, is_free) < 2)
    return WebClientController::MessageBox(3162 /* Make room in your bags */), ShowMainMenu();

  WebClientController::NpcQuest_Begin(
      offer._start_quest_id, Bind(this, [this, &offer](bool begun, int32_t code) {
        if (begun) return Apply_BeginQuest(*Table_NpcQuest::GetItem(offer._start_quest_id));
        NpcTalk(WebClientController::TextOfRefusal(
            code, {{2, 805}, {-3, 806 /* Another quest first */}, {-2, 807 /* No room */}, {-1, 808 /* Only once */}},
            809));
        ShowMainMenu();
      }));
}

void UIPanel_NpcMenu::Apply_BeginQuest(const Quest& quest) {
  PlayUISound(sound::Quest_Begin);
  WebClientController::Notice(
      TableManager::GetString(803 /* New quest: {0} */, TableManager::GetString(quest._quest_title)));
  Handler::Broadcast(Msg::OnUpdateNpcQuest(quest._key));
  UpdateQuestMarks();
  if (IsErrand(quest) || TheHero().GetBeganNpcQuest(_mapObjectType).empty()) return ShowMainMenu();
  if (LeadsOutOfTheVillage(quest) || quest._quest_type == EQuestType::QuestionAnswer)
    Handler::Broadcast(Msg::OnHUDNotice(Msg::OnHUDNotice::Quest));
  Remind(quest);
}

void UIPanel_NpcMenu::Remind(const Quest& quest) {
  const auto guide = [this, &quest] {
    ShowMainMenu();
    if (RegionManager* village = RegionManager::Instance()) village->_region_quest->QuestGuide(quest);
  };
  if (quest._quest_type == EQuestType::QuestionAnswer) return ShowQuestion(quest);
  if (IsErrand(quest)) return guide();
  NpcTalk(quest._quest_message, LeadsOutOfTheVillage(quest) ? Step(guide) : ThenMainMenu());
}

// ---- Ending it ----

void UIPanel_NpcMenu::CheckQuestReward(const Quest* quest) {
  NpcQuestChecker::CheckReward_Converstation(quest, _mapObjectType, Bind(this, [this, quest](const Quest* paid) {
                                               if (!paid) return CheckQuestComplete(quest);
                                               UpdateQuestMarks();
                                               NpcTalk(paid->_reward_message,
                                                       [this, paid] { StartRoutine(ShowNpcQuestReward(paid->_key)); });
                                             }));
}

void UIPanel_NpcMenu::CheckQuestComplete(const Quest* quest) {
  const auto checked = [this, quest](const Quest* completed) {
    if (completed) return TellCompletion(*completed);
    const auto running = TheHero().GetBeganNpcQuest(_mapObjectType);
    running.empty() ? ShowMainMenu() : Remind(quest ? *quest : *running.front());
  };
  NpcQuestChecker::CheckComplete_Converstation(_mapObjectType, Bind(this, checked), {}, quest);
}

void UIPanel_NpcMenu::TellCompletion(const Quest& quest) {
  UpdateQuestMarks();
  Handler::Broadcast(Msg::OnUpdateNpcQuest(0, quest._key));
  NpcTalk(quest._complete_message, [this, &quest] {
    std::ranges::count(TheHero().GetRewardNpcQuest(_mapObjectType), &quest) ? CheckQuestReward(&quest) : ShowMainMenu();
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
  for (int32_t i = 0; i < std::ssize(question->_answer); ++i)
    if (question->_answer[i] != 0)
      answers.push_back({TableManager::GetString(question->_answer[i]), i == question->_correct ? right : wrong});
  ShowAnswers(answers);
  NpcTalk(question->_question);
}

void UIPanel_NpcMenu::CompleteByAnswer(const Quest& quest) {
  WebClientController::NpcQuest_Complete(
      quest._key, Bind(this, [this, &quest](bool completed) {
        if (!completed) return ShowMainMenu();
        PlayUISound(sound::Quest_Complete);
        WebClientController::Notice(TableManager::GetString(801, TableManager::GetString(quest._quest_title)));
        TellCompletion(quest);
      }));
}

Task<> UIPanel_NpcMenu::ShowNpcQuestReward(int32_t quest_id) {
  const Quest* quest = Table_NpcQuest::GetItem(quest_id);
  Ref<UIPanel_NpcQuestReward> popup;
  if (std::ranges::any_of(quest->_reward_item_id, std::identity()))
    popup = co_await UIManager::Instance()->GetPanel<UIPanel_NpcQuestReward>(EUIPanelType::Panel_NpcQuestReward);
  if (!popup) co_return ShowNextQuest(*quest);
  GameSoundManager::Instance().PlaySFX(sound::Quest_Reward, 1, 1, /*delay=*/1);
  popup->_quest = quest;
  popup->eventHide_End = Bind(this, [this, popup, quest] {
    popup->eventHide_End = nullptr;
    Handler::Broadcast(Msg::OnHUDNotice(Msg::OnHUDNotice::Mail));
    ShowNextQuest(*quest);
  });
  popup->Show();
}

void UIPanel_NpcMenu::ShowNextQuest(const Quest& quest) {
  const Offer* offer = quest._next_quest_id != 0 ? OfferOfQuest(quest._next_quest_id) : nullptr;
  if (!offer) return ShowMainMenu();
  NpcTalk(quest._next_quest_message, [this, offer] { OfferQuest(*offer); });
}
