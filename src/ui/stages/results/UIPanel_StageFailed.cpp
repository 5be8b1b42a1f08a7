#include "ui/stages/results/UIPanel_StageFailed.h"

#include "core/ToCome.h"

void UIPanel_StageFailed::Show() { ToCome("the choice between trying again and giving up"); }
