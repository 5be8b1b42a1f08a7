#pragma once
#include "ui/items/ItemButton.h"

// Names how far a piece is reinforced: "+3", or from the first grade on "Grade 1 +3". Badges show the step alone, in the
// colour of the grade.
std::string NameOfLevel(int32_t level);

// What a question names before pieces are sold, melted or risked.

// Tells whether a player would miss it: it is epic or better, or reinforced.
bool IsPrecious(const Slot& slot);
// Names them one below the other in the colours of their rarity, the rarest first; of more than a few, how many more.
std::string NamesOf(std::vector<SlotPointer> slots);
