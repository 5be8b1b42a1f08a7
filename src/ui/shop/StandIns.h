#pragma once

namespace engine {
class Engine;
}

// Gives the stand-ins for the store and for the networks of films a screen, on which they say what they are and the
// player chooses how they end.
void PutStandInsOnScreen(engine::Engine& engine);
