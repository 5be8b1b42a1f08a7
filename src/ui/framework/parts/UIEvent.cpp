/*
 * Registers both pointer relays, whose code is all in the header.
 */
#include "ui/framework/parts/UIEvent.h"

REGISTER_COMPONENT(UIEvent);
REGISTER_COMPONENT(UIButtonEvent);
