/*
 * Sets the engine clock directly, after the base class has done its part.
 */
#include "ui/framework/UIPanel_BaseTimePaused.h"

void UIPanel_BaseTimePaused::Show() {
  UIPanel_Base::Show();
  engine().clock.time_scale = 0;
}

void UIPanel_BaseTimePaused::Hide() {
  UIPanel_Base::Hide();
  engine().clock.time_scale = 1;
}
