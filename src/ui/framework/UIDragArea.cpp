/*
 * Registers UIDragArea with the component system, and does nothing else.
 */
#include "ui/framework/UIDragArea.h"

REGISTER_COMPONENT(UIDragArea);
