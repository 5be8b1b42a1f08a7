#pragma once
#include "ui/framework/UIManager.h"

// How a panel is shown with something in it. One panel may have several, told apart behind a colon:
//   static Sample one("Panel_MessageBox", [](UIManager& ui) { ui.ShowMessageBox("Hello!"); });
//   static Sample two("Panel_MessageBox:long", ...);
// Panels without a sample are shown as they come.
struct Sample {
  using Show = std::function<void(UIManager& ui)>;
  Sample(std::string name, Show show) { All()[std::move(name)] = std::move(show); }

  static std::map<std::string, Show>& All() {
    static std::map<std::string, Show> all;
    return all;
  }
};
