#pragma once
#include "engine/core/Log.h"

// Stands for the body of what is called but not built yet: one line in the log, and a word to search for.
inline void ToCome(std::string_view what) { engine::LogInfo("to come", what); }
