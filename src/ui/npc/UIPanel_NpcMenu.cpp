/*
 * Runs a visit from greeting to farewell. Show resets the state, says the greeting and brings the
 * main menu once pending requests are done. NpcTalk types each line and queues the step that
 * follows it; a tap completes the typing, and the next one takes the oldest step, which may lead
 * to another line, a menu, a question or Hide. The step queue, the typing tween and the visiting
 * flag are shared by all of this. Hide ends the visit and clears them, after which lines and the
 * main menu are refused.
 */
#include "ui/npc/UIPanel_NpcMenu.h"

#include "app/camera/CameraManager.h"
#include "core/EnumName.h"
#include "core/Messages.h"
#include "data/GlobalColors.h"
#include "data/PlayedHero.h"
#include "data/lookups/NpcChat.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/adventures/QuestCommands.h"
#include "game/map/objects/MapObjectManager.h"
#include "net/http/WebClient.h"
#include "tables/World.h"
#include "ui/framework/UIManager.h"
#include "ui/npc/NpcSounds.h"
#include "ui/quests/UITodayQuest.h"

using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

REGISTER_COMPONENT(UIPanel_NpcMenu);
OPERATIONS(UIPanel_NpcMenu, OnClick_NpcComment, OnClick_NpcPicture, OnClick_Dim, OnClick_Conversation, OnClick_Remark,
           OnClick_Close, OnClick_ShowQuest, OnClick_Quest_Yes, OnClick_Quest_No, OnClick_GetItem, OnClick_PutItem,
           OnClick_OtherVillage);

void UIPanel_NpcMenu::OnCreated() {
  UIPanel_Base::OnCreated();
  _bg_yes_no_menu = object().FindDeep("BG_YesNO");
  _text_cmd_conversation = _bg_mainmenu->FindDeep("Talk")->GetComponentInChildren<Text>(true);
  for (auto* button : _bg_answers->GetComponentsInChildren<UINpcAnswer>(true)) _npc_answers.push_back(button);
  for (auto* button : _bg_quest->GetComponentsInChildren<UINpcQuestAnswer>(true)) _npc_quest.push_back(button);
  // The layout names its map object type as text, and the first table row of that type gives the
  // type and the displayed name. Without a match both stay as they were.
  for (const auto* row : Table_MapObject::_list) {
    if (EnumName(row->_type) != npc) continue;
    _mapObjectType = row->_type;
    return _npc_name->SetText(TableManager::GetString(row->_name));
  }
}

// ---- A visit ----

void UIPanel_NpcMenu::Show() {
  UIManager& ui = *UIManager::Instance();
  ui.HidePanel(EUIPanelType::Panel_HUD, false);
  HideMainMenu();
  HideQuestMenu();
  _bg_answers->SetActive(false);
  UIPanel_Base::Show();
  // Has to be set before the greeting, and after the base has shown the panel: NpcTalk drops a
  // line unless the visit is on and the object is active in the scene.
  _is_visiting = true;
  _keeps_purse = false;
  _has_checked_quests = false;
  _conversation_count = 0;
  ClearTalkQueue();
  TheHero().UpdateRelationshipForConversation(static_cast<int32_t>(_mapObjectType));
  UpdateNewQuestChat();
  if (CameraManager* camera = CameraManager::Instance()) camera->ZoomInForNpcMenu();
  NpcTalk(GetNpcOpenDialogTalk());
  // Taken out before it runs, so it replaces the main menu for one visit only.
  if (const Step instead = std::exchange(_eventShow, nullptr)) return instead();
  WebClient::Instance().WaitForTaskAllDone(Bind(this, [this] {
    if (_eventNpcTalkNextList.empty()) ShowMainMenu();  // else the talk has gone on meanwhile
  }));
}

void UIPanel_NpcMenu::Show_Immediately() {
  pTweenFade(false);
  Show();
  pTweenFade(true);
  // Set after Show, which clears it. It lasts until the next Show.
  _keeps_purse = true;
}

static void UpdateDailyQuestNotification() {
  if (UITodayQuest::CanGetReward()) Handler::Broadcast(Msg::OnHUDNotice(Msg::OnHUDNotice::Quest));
}

void UIPanel_NpcMenu::Hide() {
  // Only the first Hide of a visit takes it down. A repeated call goes straight to the base, so
  // the visit is not reported twice.
  if (!std::exchange(_is_visiting, false)) return UIPanel_Base::Hide();
  UIManager& ui = *UIManager::Instance();
  ui.ShowPanel(EUIPanelType::Panel_HUD, false);
  // Comes before the base's Hide, because the report is sent only while the object is still
  // active.
  ClosePanel();
  UIPanel_Base::Hide();
  UpdateDailyQuestNotification();
  if (MapObjectManager* objects = MapObjectManager::Instance()) objects->UpdateQuestMark();
}

// Reports the visit, and drops whatever the talk was about.
void UIPanel_NpcMenu::ClosePanel() {
  if (object().IsActive())
    WebClientController::UpdateRelationshipWithObjects(static_cast<int32_t>(_mapObjectType), 1, _conversation_count);
  _typing.Kill();
  ClearTalkQueue();
  HideQuestMenu();
  HideMainMenu();
  // Answer prefers an open question to a quest offer, so one left here would catch a Yes meant for
  // an offer in a later visit.
  _eventQuestConfirm = nullptr;
  _new_quest_npcChat = nullptr;
  if (CameraManager* camera = CameraManager::Instance()) camera->ZoomOutForNpcMenu();
}

Task<bool> UIPanel_NpcMenu::HideByBackButton() {
  Hide();
  co_return true;
}

void UIPanel_NpcMenu::OnClick_Close() {
  constexpr int32_t kFarewellPercent = 3;
  NpcSounds::Touch();
  ClearTalkQueue();
  // A draw of 0, 1 or 2 says a farewell and hides at the tap after it; from 3 on the menu hides at
  // once.
  if (engine().random.Range(0, 100) >= kFarewellPercent) return Hide();
  NpcTalk(GetNpcCloseDialogTalk(), ThenHide());
}

UIPanel_NpcMenu::Step UIPanel_NpcMenu::ThenHide() { return Bind(this, &UIPanel_NpcMenu::Hide); }

// ---- Lines ----

void UIPanel_NpcMenu::NpcTalk(int32_t text, Step next) { NpcTalk(TableManager::GetString(text), std::move(next)); }

void UIPanel_NpcMenu::NpcTalk(std::string text, Step next, float delay) {
  if (!_is_visiting || !object().IsActiveInScene()) return;
  if (next) _eventNpcTalkNextList.push_back(std::move(next));
  // Tests the queue and not `next`: a line without a step of its own still has to wait for the tap
  // while an earlier step is queued.
  if (!_eventNpcTalkNextList.empty()) {
    StopRoutine("blink");
    StartRoutine(CoBlinkWaitImage(), "blink");
    HideMainMenu();
  }
  if (delay <= 0) return Type(std::move(text));
  engine().scheduler.CallLater(
      this, delay, [this, text] { Type(text); }, 0, /*real=*/true);
}

void UIPanel_NpcMenu::Type(std::string text) {
  constexpr float kSecondsALetter = 0.025f;
  // HideMainMenu may just have switched the buttons off, and the player needs them to tap the line
  // on.
  SetButtonInteraction(true);
  // The tween of the line before would otherwise go on setting the visible letters of this one.
  _typing.Kill();
  _npc_comment->SetText(std::move(text));
  _npc_comment->visible_letters = 0;
  const auto letters = static_cast<float>(_npc_comment->LetterCount());
  const auto show = [this](float shown) { _npc_comment->visible_letters = static_cast<int32_t>(shown); };
  // The time grows with the length: 40 letters at 0.025 seconds each take one second.
  _typing = engine::TweenValue<float>(this, 0, letters, letters * kSecondsALetter, show).With(Ease::Linear).RealTime();
}

// Blinks for as long as a step waits.
Task<> UIPanel_NpcMenu::CoBlinkWaitImage() {
  // Has no end of its own. ClearTalkQueue stops it by its name and then hides the mark, as the
  // stop may come while it is shown.
  for (bool shown = true;; shown = !shown) {
    _npctalk_next_image->SetActive(shown);
    co_await engine::Seconds(0.66f);
  }
}

void UIPanel_NpcMenu::ClearTalkQueue() {
  _eventNpcTalkNextList.clear();
  StopRoutine("blink");
  _npctalk_next_image->SetActive(false);
}

void UIPanel_NpcMenu::OnClick_NpcComment() {
  NpcSounds::Touch();
  if (_typing.IsRunning()) return _typing.Complete();
  if (_eventNpcTalkNextList.empty()) return;
  const Step next = std::move(_eventNpcTalkNextList.front());
  _eventNpcTalkNextList.pop_front();
  // Done before the step runs, not after: the step may queue a line of its own, whose blinking and
  // next step would be wiped by a later clearing.
  if (_eventNpcTalkNextList.empty()) ClearTalkQueue();
  next();
}

void UIPanel_NpcMenu::OnClick_Dim() {
  PlayUISound(NpcSounds::UI_Npc_DialogBox_Touch);
  OnClick_NpcComment();
}

void UIPanel_NpcMenu::OnClick_Remark(int32_t text) {
  NpcSounds::Touch();
  NpcTalk(text, ThenMainMenu());
}

// ---- How well they know each other ----

std::string UIPanel_NpcMenu::GetNpcOpenDialogTalk() {
  return _custom_open_talk.empty() ? GetNpcDialogTalk(true) : _custom_open_talk;
}

std::string UIPanel_NpcMenu::GetNpcDialogTalk(bool isOpen) const {
  return DialogLine(TheHero(), _mapObjectType, isOpen ? DialogMoment::Open : DialogMoment::Close, engine().random);
}

std::string UIPanel_NpcMenu::GetNpcConversationTalk() const {
  return ConversationLine(TheHero(), _mapObjectType, engine().random);
}

void UIPanel_NpcMenu::OnClick_Conversation() {
  NpcSounds::Touch();
  ShowMainMenu();
  TheHero().UpdateRelationshipForConversation(static_cast<int32_t>(_mapObjectType));
  // Reported by ClosePanel together with the visit; Show starts it again from 0.
  ++_conversation_count;
  NpcTalk(GetNpcConversationTalk());
}

void UIPanel_NpcMenu::UpdateRelationshipText() {
  // Without a score the label is hidden; a score of 42 reads 42/100.
  const std::optional<int32_t> score = RelationshipScore(TheHero(), _mapObjectType);
  _npc_relationship->object().SetActive(score.has_value());
  if (score) _npc_relationship->SetText(engine::Format("{0:N0}/100", *score));
}

void UIPanel_NpcMenu::SetConversationTextColor() {
  const bool runs = !TheHero().GetCompletedNpcQuest(_mapObjectType).empty();
  const bool pays = !TheHero().GetRewardNpcQuest(_mapObjectType).empty();
  _text_cmd_conversation->SetText(TableManager::GetString(runs || pays ? 794 /* Quest */ : 793 /* Talk */));
  // If both hold, the colour follows `runs`; the label is the same for either.
  _text_cmd_conversation->color = runs   ? GlobalColors::Quest_InComplete
                                  : pays ? GlobalColors::Quest_Complete
                                         : GlobalColors::White;
}

// ---- Menus ----

UIPanel_NpcMenu::Step UIPanel_NpcMenu::ThenMainMenu() { return Bind(this, &UIPanel_NpcMenu::ShowMainMenu); }

void UIPanel_NpcMenu::ShowMainMenu() {
  // Reached through queued steps and request callbacks too, which can come after the visit has
  // ended.
  if (!_is_visiting) return;
  _bg_mainmenu->SetActive(true);
  SetButtonInteraction(true);
  // A menu that is already up only gets its buttons back. The quests are looked at again when it
  // comes up from hidden.
  if (std::exchange(_is_shown_mainmenu, true)) return;
  _bg_yes_no_menu->SetActive(false);
  _bg_answers->SetActive(false);
  UpdateRelationshipText();
  CheckQuestNPC(TheHero().GetRelatedNpcQuest(_mapObjectType));
}

void UIPanel_NpcMenu::HideMainMenu() {
  if (!std::exchange(_is_shown_mainmenu, false)) return;
  SetButtonInteraction(false);
  _bg_mainmenu->SetActive(false);
}

void UIPanel_NpcMenu::ShowQuestMenu() {
  _bg_yes_no_menu->SetActive(true);
  SetButtonInteraction(true);
}

void UIPanel_NpcMenu::HideQuestMenu() {
  SetButtonInteraction(false);
  _bg_yes_no_menu->SetActive(false);
}

void UIPanel_NpcMenu::ShowAnswers(const std::vector<Choice>& answers) {
  HideMainMenu();
  for (size_t i = 0; i < _npc_answers.size(); ++i) {
    UINpcAnswer& button = *_npc_answers[i];
    // Clears each button first, so that nothing of a longer earlier list stays. With the texts
    // "A", "" and "C", buttons 0 and 2 show and 1 stays hidden.
    button.Empty();
    if (i >= answers.size() || answers[i].text.empty()) continue;
    button.Init(static_cast<int32_t>(i), answers[i].text);
    button.object().SetActive(true);
    // Holds its own copy of the choice, as `answers` may be gone by the time of the tap. The list
    // is hidden or kept before `chosen` runs, so that `chosen` can put up a new list.
    button.eventClickAnswer = [this, answer = answers[i]](int32_t) {
      ClearTalkQueue();
      _bg_answers->SetActive(answer.keeps_list);
      answer.chosen();
    };
  }
  _bg_answers->SetActive(true);
  SetButtonInteraction(true);
}

void UIPanel_NpcMenu::AwaitYesOrNo(std::function<void(bool)> answered) {
  _eventQuestConfirm = std::move(answered);
  ShowQuestMenu();
}

void UIPanel_NpcMenu::Ask(std::string question, std::function<void(bool)> answered) {
  // The callback travels inside the step, so Yes and No come up only after the question has been
  // read and tapped.
  NpcTalk(std::move(question), [this, answered = std::move(answered)] { AwaitYesOrNo(answered); });
}

void UIPanel_NpcMenu::OnClick_Quest_Yes() {
  PlayButtonSound();
  Answer(true);
}

void UIPanel_NpcMenu::OnClick_Quest_No() {
  PlayUISound(NpcSounds::UI_Npc_Btn_Quest_Decline);
  Answer(false);
}

void UIPanel_NpcMenu::Answer(bool yes) {
  HideQuestMenu();
  // Taken out before it is called, so the callback can open the next question without having it
  // erased here.
  const auto answered = std::exchange(_eventQuestConfirm, nullptr);
  if (!answered) return yes ? Detach(ApplyQuest()) : DenyQuest();
  answered(yes);
  // The answer may have changed which quests there are to offer, so the list is built again.
  UpdateNewQuestChat();
}
