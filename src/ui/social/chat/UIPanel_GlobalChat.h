#pragma once
#include "core/Handler.h"
#include "ui/framework/UIPanel_Base.h"

// The chat, with a list of lines for the world, the language and the guild. It listens from when it is loaded; its
// lines and the chosen tab outlast it.
class UIPanel_GlobalChat final : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  void Show() override;
  void Hide() override;

  // Adds a finished line to the tab of its ChatMessageGroup. Lines that belong on no tab are dropped.
  void WriteChat(int32_t group, std::string chat);
  // The same for a line with places for values.
  void WriteChat(int32_t group, std::string_view format, const auto& first, const auto&... others) {
    WriteChat(group, engine::Format(format, first, others...));
  }
  // Empties all three lists.
  void ClearChat();

  void OnClick_Global() { ChooseTab(kGlobal); }
  void OnClick_Language() { ChooseTab(kLanguage); }
  void OnClick_Guild() { ChooseTab(kGuild); }
  void OnChange_EndEditChatMessage();

  void OnCreated() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  FIELDS(UIPanel_Base, _rect_chat_wrapper, _listViews, _btn_tabs_off, _go_new, _input_chat)

 private:
  enum Tab : size_t { kGlobal, kLanguage, kGuild, kTabs };
  struct Memory;

  static std::optional<Tab> TabOf(int32_t group);
  Memory& Remembered() const;
  void ChooseTab(Tab tab);
  void UpdateTabState();
  void ShowNewest(size_t tab);
  Task<> COCheckKeypadVisible();

  Ref<RectTransform> _rect_chat_wrapper;
  // One for each tab: its lines, its look while it is not chosen, and its dot for unread lines.
  std::vector<Ref<ListView>> _listViews;
  std::vector<Ref<SceneObject>> _btn_tabs_off, _go_new;
  Ref<TextInput> _input_chat;
};
