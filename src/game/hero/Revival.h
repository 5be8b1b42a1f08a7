#pragma once
#include "engine/core/Task.h"

// What puts a fallen hero back on its feet where it fell: a feather out of the bags, or once in a run a film.
namespace Revival {

bool IsFeather(int32_t item_key);
// Gives the key of the feather that would be spent, 0 for none. One that is bound to the hero goes first.
int32_t FeatherInBags();
// Whether there is a film to watch, and the hero has not been raised by one in this run.
bool IsFilmReady();
// Whether the stage being played lets a fallen hero go on: not the first ones, in which guided play teaches to try
// again, and no party's.
bool IsAllowedHere();

// Spends a feather. False if there is none, or the server does not agree: then it is still there.
engine::Task<bool> CoSpendFeather();
// Stands the fallen hero up, in full health.
void GetUp();

}  // namespace Revival
