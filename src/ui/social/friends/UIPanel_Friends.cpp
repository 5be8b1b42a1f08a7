#include "ui/social/friends/UIPanel_Friends.h"

#include "core/ToCome.h"

void UIPanel_Friends::Show() { ToCome("the friends"); }
Task<bool> UIPanel_Friends::HideByBackButton() { co_return false; }
void UIPanel_Friends::Refresh(bool) { ToCome("the friends"); }
