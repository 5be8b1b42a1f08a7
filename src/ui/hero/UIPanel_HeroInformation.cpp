/*
 * Calls ToCome with a label for the sheet, whatever the arguments are.
 */
#include "ui/hero/UIPanel_HeroInformation.h"

#include "core/ToCome.h"

void UIPanel_HeroInformation::Init(Hero*, const EquipMap*, std::function<void()>) { ToCome("the sheet of a hero"); }
