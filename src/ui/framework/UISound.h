#pragma once
#include "enums/Resource.h"

// What a press on a button sounds like; its handlers call it first.
void PlayButtonSound();
void PlayUISound(sound id);
