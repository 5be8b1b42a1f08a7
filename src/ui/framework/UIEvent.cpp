/*
 * Registers both UIEvent and UIButtonEvent with the component system.
 */
#include "ui/framework/UIEvent.h"

REGISTER_COMPONENT(UIEvent);
REGISTER_COMPONENT(UIButtonEvent);
