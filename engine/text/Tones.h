#pragma once
#include "engine/core/Geometry.h"

namespace engine::tones {

// From now on letters for which `asked` is wanted are drawn in `shown`, however they came by it. So rules and tables may
// name their plain colours, and the theme still has its own.
void Define(Color asked, Color shown);

// Keeps how transparent it is.
Color Shown(Color asked);

}  // namespace engine::tones
