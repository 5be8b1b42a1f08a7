#pragma once
#include "engine/core/Geometry.h"
#include "engine/graphics/Picture.h"

namespace engine {

// A large rectangle of a picture, in pixels from its lower left corner, that
// hides all below it, however the picture is scaled. Empty if there is none.
Rect SolidPart(const Picture& picture);

}  // namespace engine
