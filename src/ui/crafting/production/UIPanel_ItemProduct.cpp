#include "ui/crafting/production/UIPanel_ItemProduct.h"

#include "core/ToCome.h"

void UIPanel_ItemProduct::Show(EOwnerType) { ToCome("the list of recipes"); }
