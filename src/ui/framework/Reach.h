#pragma once

namespace engine {
class SceneObject;
}

// Tells whether a tap on the middle of a widget would reach its own panel, and no other that lies over it.
bool IsWithinReach(const engine::SceneObject& widget);
