#include "ui/stages/results/UIPanel_InfiniteDungeonResult.h"

#include "core/ToCome.h"

void UIPanel_InfiniteDungeonResult::Init(int32_t, bool, int32_t, int64_t, int32_t, int64_t) {
  ToCome("the result of a climb");
}
