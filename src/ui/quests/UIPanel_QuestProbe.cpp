#include "ui/quests/UIPanel_QuestProbe.h"

#include "core/ToCome.h"

void UIPanel_QuestProbe::Init(int32_t /*questProbeKey*/) { ToCome("the message of a quest's probe"); }
