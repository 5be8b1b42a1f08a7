/*
 * Registers the drop area, whose methods are all inline in the header.
 */
#include "ui/framework/parts/UIDragArea.h"

REGISTER_COMPONENT(UIDragArea);
