#pragma once
#include "ui/items/ItemButton.h"

// What it means to let an item go over another slot. The rules look at the kinds of the two slots, not at the screen.
namespace ItemDrops {

inline constexpr int32_t kItIsCursed = 2136;  // a text

// Tells whether anything may go from one such slot to the other.
bool Accepts(const Slot& source, const Slot& target);
// Carries a drop out. Where that is the screen's business, it gives the wish to pass on.
std::optional<EItemButtonType> SwapProcess(SlotPointer source, SlotPointer target);

// Answers true, and tells the player, if the slot holds something cursed.
bool RefuseCursed(const Slot& slot);
// Both trade a single thing at once, and ask how many of a stack.
void Buy(const SlotPointer& product, SlotPointer target);
void Sell(const SlotPointer& slot);
// Both take a curse breaker for what is cursed.
void PutIntoDecocase(const SlotPointer& slot);
void TakeFromDecocase(const SlotPointer& slot);

}  // namespace ItemDrops
