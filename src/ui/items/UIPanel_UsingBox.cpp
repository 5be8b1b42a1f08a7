#include "ui/items/UIPanel_UsingBox.h"

#include "core/ToCome.h"

void UIPanel_UsingBox::DoProgress() { ToCome("the opening of a gift box"); }
