#pragma once
#include "game/commands/Callbacks.h"

struct RouletteClaimData;

// The daily roulette. A failure shows its code in a message box.
namespace WebClientController {

// Replaces the hero's `roulette`. If nobody has tapped for it, play goes on meanwhile.
void Roulette_GetInfo(Callback<bool> callback = {}, bool is_tapped_for = true);
// Spins: the server picks the prize, which waits to be taken. None on failure.
void Roulette_ClaimGift(bool reward_ad, Callback<bool, std::shared_ptr<RouletteClaimData>> callback);
// Takes the prize, which comes by mail, and refreshes the hero's `roulette` afterwards.
void Roulette_GetGift(bool reward_ad, Callback<bool> callback);

}  // namespace WebClientController
