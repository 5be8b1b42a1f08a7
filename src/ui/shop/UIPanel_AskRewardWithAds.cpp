/*
 * Puts a yes-or-no question and hands the answer to the function given to Init. A no is passed on
 * at once, while a yes first goes through the lock pattern panel. Both use Answer, which lets the
 * function go as it calls it.
 */
#include "ui/shop/UIPanel_AskRewardWithAds.h"

#include "data/PlayedHero.h"
#include "data/lookups/CashShop.h"
#include "records/Player.h"
#include "ui/items/ItemScreens.h"
#include "ui/settings/events/UIPanel_LockPattern.h"

REGISTER_COMPONENT(UIPanel_AskRewardWithAds);
OPERATIONS(UIPanel_AskRewardWithAds, OnBtnConfrim, OnBtnDouble, OnBtnCancel);

void UIPanel_AskRewardWithAds::Init(std::string text, std::function<void(bool)> onAnswer) {
  _onBtn = std::move(onAnswer);
  _textMessage->SetText(std::move(text));
  OfferDouble();
}

void UIPanel_AskRewardWithAds::OfferDouble() { _gbjBtnDouble->SetActive(IsOffered(kDoubleFromFilms, TheHero())); }

void UIPanel_AskRewardWithAds::Answer(bool confirmed) {
  // Emptied before the call, so it hears one answer at most, and an Init made from inside the call
  // isn't wiped afterwards.
  if (const auto answer = std::exchange(_onBtn, nullptr)) answer(confirmed);
}

Task<> UIPanel_AskRewardWithAds::OnBtnConfrim() {
  PlayButtonSound();
  if (const auto lock =
          co_await UIManager::Instance()->GetPanel<UIPanel_LockPattern>(EUIPanelType::Panel_LockPattern)) {
    lock->Show();
    // The yes is only left with the lock here. This panel hides without answering, and _onBtn
    // stays set until the pattern is traced.
    lock->SetAction(Bind(this, [this] { Answer(true); }));
  }
  Hide();
}

Task<> UIPanel_AskRewardWithAds::OnBtnDouble() {
  PlayButtonSound();
  const Ref<UIPanel_Base> shop = co_await UIManager::Instance()->GetPanel(EUIPanelType::Panel_CashShop);
  if (!shop) co_return;
  shop->Show();
  while (shop && shop->object().IsActive()) co_await engine::NextFrame();
  // The shop is watched frame by frame until it closes or is gone, because a purchase there can
  // decide whether the double is still on offer.
  OfferDouble();
}

void UIPanel_AskRewardWithAds::OnBtnCancel(bool isSound) {
  if (isSound) PlayButtonSound();
  Answer(false);
  Hide();
}

Task<bool> UIPanel_AskRewardWithAds::HideByBackButton() {
  OnBtnCancel(false);
  co_return true;
}
