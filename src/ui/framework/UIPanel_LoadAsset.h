#pragma once
#include "ui/framework/panels/UIPanel_LoadAsset.h"
