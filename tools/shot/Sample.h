#pragma once
#include "ui/framework/UIManager.h"

// How a panel is shown with something in it. One panel may have several, told apart behind a colon; panels without a
// sample are shown as they come.
//
//   static Sample told("Panel_MessageBox:ok", [](UIManager& ui) { ui.ShowMessageBox("Hello!"); });
//
// A panel that needs a hero is shown in the real game, after some lines of a journey:
//
//   static Sample bag("Panel_Inventory", "do village\ntap Button Inventory");
//   static Sample well("Panel_Well", "do village", [](UIManager& ui) { ui.ShowPanel(EUIPanelType::Panel_Well); });
struct Sample {
  using Show = std::function<void(UIManager& ui)>;

  Sample(std::string name, Show show) : Sample(std::move(name), "", std::move(show)) {}
  Sample(std::string name, const char* way, Show show = {}) : way(way), show(std::move(show)) {
    All()[std::move(name)] = this;
  }

  static std::map<std::string, const Sample*>& All() {
    static std::map<std::string, const Sample*> all;
    return all;
  }

  std::string way;  // empty: without the game
  Show show;
};

// Loads a panel and gives it as its class.
template <class T>
T& Get(UIManager& ui, EUIPanelType type) {
  return dynamic_cast<T&>(*ui.GetPanel(type).Result()->get());
}
