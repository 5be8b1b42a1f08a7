#include "ui/stages/results/UIPanel_InfiniteDungeonClear.h"

#include "core/ToCome.h"

void UIPanel_InfiniteDungeonClear::Init(int32_t, int32_t, int64_t, int64_t, bool) { ToCome("what a floor gave"); }
