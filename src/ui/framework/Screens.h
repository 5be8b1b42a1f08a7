#pragma once
#include "data/tables/TableManager.h"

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

// Asks a question, and goes on if the player says yes.
void AskThen(std::string question, std::function<void()> yes);
