#include "ui/quests/UIPanel_QuestGuide.h"

#include "core/ToCome.h"

void UIPanel_QuestGuide::SetTarget(EMapObjectType) { ToCome("whom the arrows lead to"); }
void UIPanel_QuestGuide::ShowGoToNpc() { ToCome("the arrows to an NPC"); }
