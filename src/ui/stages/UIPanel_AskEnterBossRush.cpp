/*
 * Asks the player to confirm a boss rush ticket and hands the yes or no to the callback given to
 * Init. The ticket line is redrawn on each fixed step from the hero's ticket record. A yes is
 * passed on only with at least one ticket and outside any joined room, and it leaves the panel
 * open; a no also hides it.
 */
#include "ui/stages/UIPanel_AskEnterBossRush.h"

#include "core/time/TimeUtils.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/party/NetPlayerClient.h"
#include "records/Player.h"
#include "records/Stage.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UISound.h"
#include "ui/hero/HeroScreens.h"
#include "ui/shop/UIPanel_CashShop.h"
#include "ui/stages/StageRules.h"

REGISTER_COMPONENT(UIPanel_AskEnterBossRush);
OPERATIONS(UIPanel_AskEnterBossRush, OnBtnConfrim, OnBtnCancel, OnBtnBuy);

void UIPanel_AskEnterBossRush::Init(bool isReEnter, std::function<void(bool)> onAnswer) {
  _onBtn = std::move(onAnswer);
  _textDesc->SetText(TableManager::GetString(isReEnter ? 1969 /* On to the next door? */ : 1960 /* Go in? */));
  _textTicketDesc->SetText(TableManager::GetString(isReEnter ? 1970 : 1962 /* Each boss costs a ticket. */));
  ShowTickets();
}

void UIPanel_AskEnterBossRush::ShowTickets() {
  const auto& tickets = TheHero().tickets;
  // Without a ticket record the texts keep what they last showed; OnBtnConfrim treats that case as
  // having no tickets.
  if (!tickets) return;
  _textRemainTicket->SetText(engine::Format("{0:N0} / {1:N0}", tickets->bossrush_remains, tickets->bossrush_capacity));
  // The wait shows only below capacity: visible at 3 of 5, hidden at 5 of 5.
  _textRemainTIme->object().SetActive(tickets->bossrush_remains < tickets->bossrush_capacity);
  _textRemainTIme->SetText(engine::Format("({0})", Utils::GetRemainTimeString_5(tickets->remainsec)));
}

void UIPanel_AskEnterBossRush::OnBtnConfrim() {
  PlayButtonSound();
  const auto refuse = [](int32_t text) { TellInBox(text); };
  const auto& tickets = TheHero().tickets;
  if (!tickets || tickets->bossrush_remains < 1) return refuse(1963 /* You have no tickets left. */);
  const NetPlayerClient& room = NetPlayerClient::Instance();
  if (room.pJoinedRoom())
    return refuse(room.pChannelType() == EChannelType::Party ? 837 /* not in a party */ : 838 /* not in the arena */);
  // A copy is called, so an answer that runs Init again and replaces _onBtn does not destroy the
  // function being run.
  if (const auto answer = _onBtn) answer(true);
}

void UIPanel_AskEnterBossRush::OnBtnCancel(bool isSound) {
  if (isSound) PlayButtonSound();
  if (const auto answer = _onBtn) answer(false);
  Hide();
}

void UIPanel_AskEnterBossRush::OnBtnBuy() {
  PlayButtonSound();
  OpenPanel<UIPanel_CashShop>(EUIPanelType::Panel_CashShop,
                              [](UIPanel_CashShop& shop) { shop.GoToEtc(1339 /* a ticket */); });
}

Task<bool> UIPanel_AskEnterBossRush::HideByBackButton() {
  OnBtnCancel(false);
  co_return true;
}
