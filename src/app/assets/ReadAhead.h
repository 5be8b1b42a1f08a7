#pragma once
#include "engine/core/Task.h"

// Calls `read`, which reads layouts and throws them away, and loads on workers the drawings and skeletons that they
// name. These stay while the result is held: read the layouts for good meanwhile, and the game waits for nothing.
engine::Task<std::shared_ptr<void>> LoadWhatLayoutsName(engine::Unowned, std::function<void()> read);

// Reads all pets and costumes, then the layouts of all screens, one a frame, so that none stutters when it first shows.
// It rests while no frames are drawn, and a later call goes on where an earlier one ended.
engine::Task<> ReadScreensAhead(engine::Unowned);
// Reads the few largest of them, for which a loading screen is the time. It does nothing while no frames are drawn.
engine::Task<> ReadLargeScreens(engine::Unowned);
bool AreScreensRead();
