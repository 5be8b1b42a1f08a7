#pragma once
#include "engine/core/Task.h"

enum class EBossType : int32_t;

// Plays the short scene with which a boss greets the hero who comes into its room, and then begins the fight. The hero
// takes no orders meanwhile. Nothing happens for a type that is no boss's, or when that boss is not there.
engine::Task<> CoEnterBoss(engine::Unowned, EBossType type);
