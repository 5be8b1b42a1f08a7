#pragma once
#include "engine/core/Task.h"

// Reads all that the coming stage may show, on workers, and lets go of the rooms and monsters of earlier stages. Await it
// behind the loading screen, before anything of the stage is made.
engine::Task<> PrepareStageAssets(engine::Unowned);
