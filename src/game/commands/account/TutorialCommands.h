#pragma once
#include "game/commands/Callbacks.h"

struct DBGame_tb_tutorial_reward;

// The progress of the tutorial, and what it gives.
namespace WebClientController {

void Save_Tutorial(Callback<bool> callback = {});

// The three rewards on offer for a step.
void TutorialLoadReward(int32_t step, Callback<bool, std::shared_ptr<DBGame_tb_tutorial_reward>> callback = {});
// Takes the first, second or third of them, and answers once the bags are reloaded.
void TutorialGetReward(int32_t step, int32_t select, Callback<bool> callback = {});

// Asks whether the tutorial's soul stones can still be had.
void Tutorial_LoadFreeCash(Callback<bool> callback = {});
// The callback also gets their number, which the caller adds to the account.
void Tutorial_ClaimFreeCash(Callback<bool, int32_t> callback = {});

}  // namespace WebClientController
