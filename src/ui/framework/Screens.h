#pragma once
#include "data/tables/TableManager.h"

class UIPanel_Base;
enum class EUIPanelType : int32_t;

// What rules and screens say to the player.

// Shows one line that rises and fades: feedback that needs no answer. Instead of the line one may give the key of a
// text, followed by what goes into its {0}, {1} …
void Tell(const std::string& line);
template <class... Arguments>
void Tell(int32_t text, const Arguments&... arguments) {
  Tell(TableManager::GetString(text, arguments...));
}

// Shows the same in a box that the player has to confirm.
void TellInBox(std::string message);
template <class... Arguments>
void TellInBox(int32_t text, const Arguments&... arguments) {
  TellInBox(TableManager::GetString(text, arguments...));
}

// Tells that the bags have no room, in a box that leads to them.
void TellOfFullBags(int32_t text);

// Turns a new hero away, and tells why, if it answers false: what stands behind it opens after the first lessons.
bool RequireLessons();

// Asks a question, and goes on if the player says yes.
void AskThen(std::string question, std::function<void()> yes);

// ---- Panels. What stands around one says its layout; UIManager sees to it that the frontmost has it. ----

// Opens a panel in front of the other screens, then hands it to `fill`.
void OpenPanel(EUIPanelType type, std::function<void(UIPanel_Base&)> fill = {});
// Loads a panel and hands it to `use`, for those who have something to say before they show it.
void UsePanel(EUIPanelType type, std::function<void(UIPanel_Base&)> use);

// Both do so with a panel of a class of its own.
template <class Panel>
std::function<void(UIPanel_Base&)> ForPanel(std::function<void(Panel&)> use) {
  return [use = std::move(use)](UIPanel_Base& panel) {
    if (auto* as_itself = dynamic_cast<Panel*>(&panel)) use(*as_itself);
  };
}
template <class Panel>
void OpenPanel(EUIPanelType type, std::function<void(Panel&)> fill) {
  OpenPanel(type, ForPanel(std::move(fill)));
}
template <class Panel>
void UsePanel(EUIPanelType type, std::function<void(Panel&)> use) {
  UsePanel(type, ForPanel(std::move(use)));
}
