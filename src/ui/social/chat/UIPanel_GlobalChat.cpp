/*
 * Sorts chat lines into three tabs and sends what the player types to the group of the chosen tab.
 * An incoming message goes through OnEvent to WriteChat, which finds its tab, stores the line and
 * refreshes that list if it can be seen. The lines and the chosen tab live in Memory, which the
 * engine holds, while the panel has only the views on them. The views, dots and logs are all
 * indexed by Tab.
 */
#include "ui/social/chat/UIPanel_GlobalChat.h"

#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "engine/window/ScreenKeyboard.h"
#include "game/realtime/QvClient.h"
#include "ui/framework/Screens.h"
#include "ui/social/SocialScreens.h"
#include "ui/social/chat/ChatLines.h"

using namespace Social;
using ChatMessage = ObserverSystem::Msg::OnNetwork_ChatMessage;

REGISTER_COMPONENT(UIPanel_GlobalChat);
OPERATIONS(UIPanel_GlobalChat, OnClick_Global, OnClick_Language, OnClick_Guild, OnChange_EndEditChatMessage);

// Kept with the engine and not in the panel, so that a newly loaded panel finds the old lines and
// tab again.
struct UIPanel_GlobalChat::Memory {
  static constexpr size_t _logMax = 100;
  std::array<ChatLines, kTabs> _logs{ChatLines(_logMax), ChatLines(_logMax), ChatLines(_logMax)};
  Tab _tab_state = kGlobal;
};

// Those who speak another language write to everybody.
static ChatMessage::ChatMessageGroup GroupOfOwnLanguage() {
  switch (TableManager::pLanguageType()) {
    case ELanguage::English: return ChatMessage::Language_Eng;
    case ELanguage::Korean: return ChatMessage::Language_Kor;
    case ELanguage::Japanese: return ChatMessage::Language_Jap;
    case ELanguage::Chinese_Simplified: return ChatMessage::Language_CHS;
    case ELanguage::Chinese_Traditional: return ChatMessage::Language_CHT;
    default: return ChatMessage::Global;
  }
}

std::optional<UIPanel_GlobalChat::Tab> UIPanel_GlobalChat::TabOf(int32_t group) {
  switch (group) {
    case ChatMessage::Global: return kGlobal;
    case ChatMessage::Guild: return kGuild;
    case ChatMessage::Language_BEGIN:
    case ChatMessage::Language_Ger:
    case ChatMessage::Language_FINISH: return kLanguage;
    // Of the languages not named above, only the player's own has a tab. With English set, a line
    // for the Korean group gives no tab and is dropped.
    default: return group == GroupOfOwnLanguage() ? std::optional(kLanguage) : std::nullopt;
  }
}

UIPanel_GlobalChat::Memory& UIPanel_GlobalChat::Remembered() const { return engine().Get<Memory>(); }

void UIPanel_GlobalChat::OnCreated() {
  UIPanel_Base::OnCreated();
  for (size_t tab = 0; tab < kTabs; ++tab) {
    Remembered()._logs[tab].ShowIn(*_listViews[tab]);
    _go_new[tab]->SetActive(false);
  }
  ObserverSystem::Handler::RegListner(this, EType::OnNetwork_ChatMessage);
}

void UIPanel_GlobalChat::Show() {
  UIPanel_Base::Show();
  UpdateTabState();
  // Ends the loop of an earlier Show, so that a second call does not leave two of them running.
  StopRoutines();
  StartRoutine(COCheckKeypadVisible());
}

void UIPanel_GlobalChat::Hide() {
  UIPanel_Base::Hide();
  StopRoutines();
}

Task<> UIPanel_GlobalChat::COCheckKeypadVisible() {
  constexpr float kKeyboardHeight = 450;
  // Looks at the keyboard twice a second and lifts the chat above it while it is up. Hide stops
  // this loop.
  for (;;) {
    _rect_chat_wrapper->SetAnchoredPosition({0, engine::IsScreenKeyboardShown() ? kKeyboardHeight : 0});
    co_await engine::RealSeconds(0.5);
  }
}

// ---- Tabs ----

void UIPanel_GlobalChat::ChooseTab(Tab tab) {
  PlayButtonSound();
  Remembered()._tab_state = tab;
  UpdateTabState();
  _go_new[tab]->SetActive(false);
}

void UIPanel_GlobalChat::UpdateTabState() {
  const Tab chosen = Remembered()._tab_state;
  for (size_t tab = 0; tab < kTabs; ++tab) {
    ShowPart(_listViews[tab], tab == chosen);
    _btn_tabs_off[tab]->SetActive(tab != chosen);
  }
  ShowNewest(chosen);
}

// A list that nobody sees is brought up to date when it is shown.
void UIPanel_GlobalChat::ShowNewest(size_t tab) {
  ListView& list = *_listViews[tab];
  // Lines that come in meanwhile are in the log already; UpdateTabState calls this again once the
  // list is on show.
  if (!list.object().IsActiveInScene()) return;
  list.SetCount(Remembered()._logs[tab].Count(), false);
  list.MoveTo(list.Count() - 1);
}

// ---- Lines ----

void UIPanel_GlobalChat::OnEvent(const ObserverSystem::Msg::Base& msg) {
  if (msg._type == EType::OnNetwork_ChatMessage)
    WriteChat(msg.As<ChatMessage>().chat_group, msg.As<ChatMessage>().message);
}

void UIPanel_GlobalChat::WriteChat(int32_t group, std::string chat) {
  const auto tab = TabOf(group);
  if (!tab || !Remembered()._logs[*tab].Add(std::move(chat))) return;
  ShowNewest(*tab);
  // Goes by the chosen tab alone: a line for that tab sets no dot, even while the panel is closed.
  if (*tab != Remembered()._tab_state) _go_new[*tab]->SetActive(true);
}

void UIPanel_GlobalChat::ClearChat() {
  for (size_t tab = 0; tab < kTabs; ++tab) {
    Remembered()._logs[tab].Clear();
    _listViews[tab]->SetCount(0);
  }
}

void UIPanel_GlobalChat::OnChange_EndEditChatMessage() {
  const std::string line = CleanSpeech(_input_chat->GetText());
  // In the order of Tab, since the chosen tab is the index.
  const std::array<int32_t, kTabs> groups{ChatMessage::Global, GroupOfOwnLanguage(), ChatMessage::Guild};
  const int32_t group = groups[Remembered()._tab_state];
  QvClient* realtime = QvClient::Instance();
  // What nobody would hear stays in the field.
  if (!line.empty() && group == ChatMessage::Guild && !TheHero().HasMyGuild())
    return Tell(2200 /* You aren't in a guild. */);
  if (!line.empty() && !(realtime && realtime->PlayerEvent_Chat(group, line)))
    return Tell(335 /* The line to the village was cut. */);
  // Reached after sending, or with nothing to send. Only a sent line gives the field the focus
  // again, ready for the next one; an empty one lets it go.
  _input_chat->SetText("");
  if (!line.empty()) _input_chat->Focus();
}
