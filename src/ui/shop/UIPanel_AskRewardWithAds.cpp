#include "ui/shop/UIPanel_AskRewardWithAds.h"

#include "core/ToCome.h"

void UIPanel_AskRewardWithAds::Init(std::string, std::function<void(bool)>) { ToCome("the question about a film"); }
