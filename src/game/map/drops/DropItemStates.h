#pragma once
#include "game/map/drops/DropItem.h"
