#include "ui/shop/UIPanel_CashShop.h"

#include "core/ToCome.h"

void UIPanel_CashShop::GoToGold() { ToCome("the cash shop's page of gold"); }
