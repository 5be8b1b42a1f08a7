#pragma once
#include "ui/framework/panels/UIPanel_NoticeBox.h"
