#include "ui/stages/UIPanel_AskEnterBossRush.h"

#include "core/ToCome.h"

void UIPanel_AskEnterBossRush::Init(bool /*isReEnter*/, std::function<void(bool)> /*onAnswer*/) {
  ToCome("the question before a boss rush");
}
