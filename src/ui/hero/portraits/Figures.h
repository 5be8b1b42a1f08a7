#pragma once
#include "enums/Resource.h"
#include "ui/framework/Widgets.h"

// Bodies of the world that portraits borrow from their pools.
namespace Figures {

// Puts one on a stage, standing still and facing right. It moves on while the game is paused.
Task<Ref<SceneObject>> Spawn(Ref<SceneObject> stage, prefab id);

}  // namespace Figures
