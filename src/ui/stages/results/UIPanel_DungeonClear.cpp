#include "ui/stages/results/UIPanel_DungeonClear.h"

#include "core/ToCome.h"

void UIPanel_DungeonClear::Show() { ToCome("the result of a stage"); }
