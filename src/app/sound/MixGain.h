#pragma once

// All sound together is made so much louder. The game asks for its blows at 0.3, and they are to be felt; tools/sounds
// gives each file the level that this leaves right.
constexpr float kMixGain = 2;
