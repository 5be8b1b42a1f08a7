#pragma once

namespace engine {

// Tells whether the system's keyboard covers a part of the window. Never where the keys are real ones.
bool IsScreenKeyboardShown();

}  // namespace engine
