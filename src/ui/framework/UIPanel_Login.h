#pragma once
#include "ui/framework/panels/UIPanel_Login.h"
