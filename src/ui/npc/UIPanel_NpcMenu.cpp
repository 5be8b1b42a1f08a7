#include "ui/npc/UIPanel_NpcMenu.h"

#include "app/camera/CameraManager.h"
#include "core/EnumName.h"
#include "core/Messages.h"
#include "data/lookups/NpcChat.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/QuestCommands.h"
#include "game/items/Inventory.h"
#include "game/map/objects/MapObjectManager.h"
#include "net/http/WebClient.h"
#include "tables/World.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/items/screens/UIPanel_Inventory_WithStore.h"
#include "ui/quests/UITodayQuest.h"

using ObserverSystem::Handler;
using WebClientController::TheHero;
namespace Msg = ObserverSystem::Msg;

REGISTER_COMPONENT(UIPanel_NpcMenu);
OPERATIONS(UIPanel_NpcMenu, OnClick_NpcComment, OnClick_Conversation, OnClick_Close, OnClick_Quest_Yes,
           OnClick_Quest_No, OnClick_GetItem, OnClick_PutItem, OnClick_OtherVillage, OnClick_Remark);

// ---- A visit ----

void UIPanel_NpcMenu::OnCreated() {
  UIPanel_Base::OnCreated();
  for (const auto* row : Table_MapObject::_list) {
    if (EnumName(row->_type) != npc) continue;
    _mapObjectType = row->_type;
    return _npc_name->SetText(TableManager::GetString(row->_name));
  }
}

void UIPanel_NpcMenu::Show() {
  UIManager& ui = *UIManager::Instance();
  ui.HidePanel(EUIPanelType::Panel_HUD, false);
  UIPanel_Base::Show();
  if (_has_dim) ui.ShowPanel(EUIPanelType::Panel_Dim);
  _is_visiting = true;
  _has_checked_quests = false;
  _conversation_count = 0;
  _eventNpcTalkNextList.clear();
  _bg_yes_no_menu->SetActive(false);
  ShowAnswers({});
  TheHero().UpdateRelationshipForConversation(static_cast<int32_t>(_mapObjectType));
  if (CameraManager* camera = CameraManager::Instance()) camera->ZoomInForNpcMenu();
  NpcTalk(DialogLine(TheHero(), _mapObjectType, DialogMoment::Open, engine().random));
  WebClient::Instance().WaitForTaskAllDone(ThenMainMenu());
}

void UIPanel_NpcMenu::Show_Immediately() {
  pTweenFade(false);
  Show();
  pTweenFade(true);
  UIManager::Instance()->ShowPanel(EUIPanelType::Panel_HUDTop);
}

void UIPanel_NpcMenu::Hide() {
  if (!std::exchange(_is_visiting, false)) return UIPanel_Base::Hide();
  UIManager& ui = *UIManager::Instance();
  ui.HidePanel(EUIPanelType::Panel_HUDTop);
  ui.ShowPanel(EUIPanelType::Panel_HUD, false);
  WebClientController::UpdateRelationshipWithObjects(static_cast<int32_t>(_mapObjectType), 1, _conversation_count);
  _typing.Kill();
  _eventNpcTalkNextList.clear();
  _eventQuestConfirm = nullptr;
  if (CameraManager* camera = CameraManager::Instance()) camera->ZoomOutForNpcMenu();
  UIPanel_Base::Hide();
  ui.HidePanel(EUIPanelType::Panel_Dim);
  if (UITodayQuest::CanGetReward()) Handler::Broadcast(Msg::OnHUDNotice(Msg::OnHUDNotice::Quest));
  if (MapObjectManager* objects = MapObjectManager::Instance()) objects->UpdateQuestMark();
}

void UIPanel_NpcMenu::OnClick_Close() {
  constexpr int32_t kFarewellPercent = 3;
  PlayUISound(sound::UI_Npc_Btn_Touch);
  _eventNpcTalkNextList.clear();
  if (engine().random.Range(0, 100) >= kFarewellPercent) return Hide();
  NpcTalk(DialogLine(TheHero(), _mapObjectType, DialogMoment::Close, engine().random), [this] { Hide(); });
}

// ---- Lines ----

void UIPanel_NpcMenu::NpcTalk(int32_t text, Step next) { NpcTalk(TableManager::GetString(text), std::move(next)); }

void UIPanel_NpcMenu::NpcTalk(std::string text, Step next) {
  constexpr float kSecondsALetter = 0.025f;
  if (!_is_visiting || !object().IsActiveInScene()) return;
  if (next) _eventNpcTalkNextList.push_back(std::move(next));
  StopRoutine("blink");
  _npctalk_next_image->SetActive(false);
  if (!_eventNpcTalkNextList.empty()) {
    StartRoutine(CoBlinkWaitImage(), "blink");
    HideMainMenu();
  }
  _typing.Kill();
  _npc_comment->SetText(std::move(text));
  _npc_comment->visible_letters = 0;
  const auto letters = static_cast<float>(_npc_comment->LetterCount());
  const auto type = [this](float shown) { _npc_comment->visible_letters = static_cast<int32_t>(shown); };
  _typing = engine::TweenValue<float>(this, 0, letters, letters * kSecondsALetter, type).With(Ease::Linear).RealTime();
}

Task<> UIPanel_NpcMenu::CoBlinkWaitImage() {
  for (bool shown = true;; shown = !shown) {
    _npctalk_next_image->SetActive(shown);
    co_await engine::Seconds(0.66f);
  }
}

void UIPanel_NpcMenu::OnClick_NpcComment() {
  PlayUISound(sound::UI_Npc_Btn_Touch);
  if (_typing.IsRunning()) return _typing.Complete();
  if (_eventNpcTalkNextList.empty()) return;
  StopRoutine("blink");
  _npctalk_next_image->SetActive(false);
  const Step next = std::move(_eventNpcTalkNextList.front());
  _eventNpcTalkNextList.pop_front();
  next();
}

void UIPanel_NpcMenu::OnClick_Conversation() {
  PlayUISound(sound::UI_Npc_Btn_Touch);
  TheHero().UpdateRelationshipForConversation(static_cast<int32_t>(_mapObjectType));
  ++_conversation_count;
  NpcTalk(ConversationLine(TheHero(), _mapObjectType, engine().random));
}

void UIPanel_NpcMenu::OnClick_Remark(int32_t text) {
  PlayUISound(sound::UI_Npc_Btn_Touch);
  NpcTalk(text, ThenMainMenu());
}

void UIPanel_NpcMenu::UpdateRelationshipText() {
  const auto known = TheHero().GetRelationship(_mapObjectType);
  if (!known) return;
  float score = 0;
  for (const int32_t count : {known->interaction_count, known->open_dialog_count, known->conversation_count})
    score += std::clamp(static_cast<float>(count) / 100 * 25, 0.0f, 25.0f);
  const size_t related = TheHero().GetRelatedNpcQuest(_mapObjectType).size();
  if (related > 0 && TheHero().GetCompletedNpcQuest(_mapObjectType).size() >= related) score += 25;
  _npc_relationship->SetText(engine::Format("{0:N0}/100", engine::RoundToEven(score)));
}

// ---- Menus ----

UIPanel_NpcMenu::Step UIPanel_NpcMenu::ThenMainMenu() { return Bind(this, &UIPanel_NpcMenu::ShowMainMenu); }

void UIPanel_NpcMenu::ShowMainMenu() {
  if (!_is_visiting || _bg_mainmenu->IsActive()) return;
  _bg_mainmenu->SetActive(true);
  _bg_yes_no_menu->SetActive(false);
  UpdateRelationshipText();
  ListQuests();
  if (!std::exchange(_has_checked_quests, true) && TheHero().GetRelatedNpcQuest(_mapObjectType).size() <= 1)
    CheckQuestReward(nullptr);
}

void UIPanel_NpcMenu::HideMainMenu() { _bg_mainmenu->SetActive(false); }

void UIPanel_NpcMenu::Fill(const std::vector<Ref<SceneObject>>& buttons, const std::vector<Choice>& choices) {
  for (size_t i = 0; i < buttons.size(); ++i) {
    buttons[i]->SetActive(i < choices.size());
    if (i >= choices.size()) continue;
    buttons[i]->GetComponentInChildren<Text>(true)->SetText(choices[i].text);
    if (SceneObject* mark = buttons[i]->Find("Mark")) mark->GetComponent<Image>()->color = choices[i].mark;
    buttons[i]->GetComponent<Button>()->clicked.Set([chosen = choices[i].chosen] {
      PlayUISound(sound::UI_Npc_Btn_Touch);
      chosen();
    });
  }
}

void UIPanel_NpcMenu::ShowAnswers(const std::vector<Choice>& answers) {
  HideMainMenu();
  std::vector<Choice> closing = answers;
  for (Choice& answer : closing) answer.chosen = [this, chosen = answer.chosen] { ShowAnswers({}), chosen(); };
  Fill(_npc_answers, closing);
}

void UIPanel_NpcMenu::Ask(std::string question, std::function<void(bool)> answered) {
  NpcTalk(std::move(question), [this, answered = std::move(answered)] {
    _eventQuestConfirm = answered;
    _bg_yes_no_menu->SetActive(true);
  });
}

void UIPanel_NpcMenu::OnClick_Quest_Yes() {
  PlayUISound(sound::UI_Popup_Btn_Common);
  _bg_yes_no_menu->SetActive(false);
  if (const auto answered = std::exchange(_eventQuestConfirm, nullptr)) answered(true);
}

void UIPanel_NpcMenu::OnClick_Quest_No() {
  PlayUISound(sound::UI_Npc_Btn_Touch);
  _bg_yes_no_menu->SetActive(false);
  if (const auto answered = std::exchange(_eventQuestConfirm, nullptr)) answered(false);
}

// ---- Services that several offer ----

void UIPanel_NpcMenu::OnClick_GetItem() {
  PlayUISound(sound::UI_Npc_Btn_Touch);
  if (Inventory::Instance()._warehouse_slots.empty()) return NpcTalk(771 /* Nothing is kept here */);
  StartRoutine(CoOpenAbove(EUIPanelType::Panel_Warehouse_Get));
}

void UIPanel_NpcMenu::OnClick_PutItem() {
  PlayUISound(sound::UI_Npc_Btn_Touch);
  StartRoutine(CoOpenAbove(EUIPanelType::Panel_Warehouse_Put));
}

// The panel takes the dim away with it, which the menu still needs.
Task<> UIPanel_NpcMenu::CoOpenAbove(EUIPanelType type) {
  const Ref<UIPanel_Base> panel = co_await UIManager::Instance()->GetPanel(type);
  if (!panel) co_return;
  panel->Show();
  panel->eventHide_Start = [panel] {
    panel->eventHide_Start = nullptr;
    UIManager::Instance()->ShowPanel(EUIPanelType::Panel_Dim);
  };
}

Task<> UIPanel_NpcMenu::CoOpenStore(EStoreType type) {
  const auto store =
      co_await UIManager::Instance()->GetPanel<UIPanel_Inventory_WithStore>(EUIPanelType::Panel_Inventory_WithStore);
  if (!store || !_is_visiting) co_return;
  store->Init(type);
  store->Show();
  store->eventHide_Start = Bind(this, [this, store] {
    store->eventHide_Start = nullptr;
    Show_Immediately();
  });
  object().SetActive(false);
}

void UIPanel_NpcMenu::OnClick_OtherVillage() {
  constexpr std::pair<int32_t /*region*/, int32_t /*name*/> kVillages[] = {{10000, 1365}, {20000, 1366}, {30000, 1367}};
  PlayUISound(sound::UI_Npc_Btn_Touch);
  std::vector<Choice> answers;
  for (const auto& [id, name] : kVillages) {
    const auto travel = [region = id] { Handler::Broadcast(Msg::OnChangeRegion(region, 0)); };
    if (id != TheHero().region) answers.push_back({TableManager::GetString(name), travel});
  }
  answers.push_back({TableManager::GetString(892 /* Leave */), ThenMainMenu()});
  ShowAnswers(answers);
}
