/*
 * Shows the hero's experience and currencies in one of several forms, each a choice from the same
 * six groups of widgets. Show starts a repeating job that reads all the amounts afresh from the
 * hero, the account and the inventory, so nobody has to report a change. Show with a form opens
 * the bar if needed and then switches groups, with _form remembering the last one asked for. The
 * plus buttons open the cash shop at a matching page.
 */
#include "ui/hud/UIPanel_HudTop.h"

#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "game/combat/HeroStatus.h"
#include "game/hero/Player.h"
#include "game/items/inventory/Inventory.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"
#include "records/Stage.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/hud/AddFields.h"
#include "ui/hud/widgets/UIHUD_Status.h"
#include "ui/shop/UIPanel_CashShop.h"

REGISTER_COMPONENT(UIPanel_HudTop);
OPERATIONS(UIPanel_HudTop, OnClick_GoldPlus, OnClick_SoulStonePlus, OnClick_StageTicketPlus, OnClick_MopupTicketPlus,
           OnClick_Option);

// The cast also gives null if the panel shown under this type is of another class.
UIPanel_HudTop* UIPanel_HudTop::_Instance() {
  const UIManager* panels = UIManager::Instance();
  return panels ? dynamic_cast<UIPanel_HudTop*>(panels->GetShowingPanel(EUIPanelType::Panel_HUDTop)) : nullptr;
}

void UIPanel_HudTop::ListFields(engine::FieldList& fields) {
  UIPanel_Base::ListFields(fields);
  ADD_FIELDS(fields, expObject, soulObject, goldObject, stageTicketObject, mopupTicketObject, raidStoneObject);
}

void UIPanel_HudTop::Show() {
  UIPanel_Base::Show();
  ShowNormal();
  _form = ETopBar::Purse;
  // Stopped before a new job takes its place, so that calling Show again does not leave two of
  // them running.
  _polling.Stop();
  // Most screens pause the game, and spend all the same.
  _polling = engine().scheduler.Repeat(engine::Segment::Slow, this, [this] { Refresh(); },
                                       {.tag = {}, .ends_with_deactivation = true, .real_time = true});
  // Fills in the amounts at once instead of waiting for the first turn of the job.
  Refresh();
}

void UIPanel_HudTop::Show(ETopBar form) {
  if (form == ETopBar::None) {
    if (IsOpen()) Hide();
    return;
  }
  // Opening resets _form to Purse. From closed, Show(Tickets) therefore finds Purse in the
  // exchange below and switches groups, while Show(Purse) finds its own form and returns with the
  // work already done.
  if (!IsOpen()) Show();
  if (std::exchange(_form, form) == form) return;
  if (form == ETopBar::Tickets) return ShowTicketOnly();
  form == ETopBar::Raid ? ShowRaid() : ShowNormal();
}

void UIPanel_HudTop::Refresh() {
  SetCurrentExp();
  SetCurrentSoul();
  SetCurrentGold();
  SetCurrentStageTicket();
  SetCurrentMopupTicket();
  SetCurrentRaidStoneTicket();
}

// Without a hero or a status the widget keeps what it last showed; the other setters that need a
// record do the same.
void UIPanel_HudTop::SetCurrentExp() {
  const Player* hero = Player::Instance();
  if (hero && hero->pHeroStatus()) expObject->Show(*hero->pHeroStatus());
}

void UIPanel_HudTop::SetCurrentSoul() {
  if (const auto& account = GlobalData::Instance()._database->account) soulObject->Show(account->Cash());
}

void UIPanel_HudTop::SetCurrentGold() {
  if (auto* hero = HeroOrNull()) goldObject->Show(hero->gold);
}

void UIPanel_HudTop::SetCurrentStageTicket() {
  auto* hero = HeroOrNull();
  if (hero && hero->stages_extra_enter_ticket)
    stageTicketObject->Show(hero->stages_extra_enter_ticket->stage_limit_ticket);
}

void UIPanel_HudTop::SetCurrentMopupTicket() {
  auto* hero = HeroOrNull();
  if (hero && hero->stages_mopping_ticket) mopupTicketObject->Show(hero->stages_mopping_ticket->stage_mopping_ticket);
}

void UIPanel_HudTop::SetCurrentRaidStoneTicket() {
  constexpr int32_t kRaidStone = 1343;
  raidStoneObject->Show(Inventory::Instance().GetItemCountInInventory(kRaidStone));
}

// Every group is switched either on or off, so the result does not depend on the form before. A
// new group must also join this list, or it would stay as it was.
void UIPanel_HudTop::ShowOnly(std::initializer_list<Ref<Component>> groups) {
  const Ref<Component> all[] = {expObject,         soulObject,        goldObject,
                                stageTicketObject, mopupTicketObject, raidStoneObject};
  for (const Ref<Component>& group : all) group->object().SetActive(std::ranges::count(groups, group) > 0);
}

// These three change the groups but not _form, which only the two Show methods keep.
void UIPanel_HudTop::ShowNormal() { ShowOnly({expObject, soulObject, goldObject}); }
void UIPanel_HudTop::ShowTicketOnly() { ShowOnly({stageTicketObject, mopupTicketObject}); }
void UIPanel_HudTop::ShowRaid() { ShowOnly({soulObject, raidStoneObject}); }

// turn_page is run with the shop panel, so each button only has to name its page.
static void OpenCashShop(std::function<void(UIPanel_CashShop&)> turn_page) {
  PlayButtonSound();
  OpenPanel<UIPanel_CashShop>(EUIPanelType::Panel_CashShop, std::move(turn_page));
}

void UIPanel_HudTop::OnClick_GoldPlus() {
  OpenCashShop([](UIPanel_CashShop& shop) { shop.GoToGold(); });
}
void UIPanel_HudTop::OnClick_SoulStonePlus() {
  OpenCashShop([](UIPanel_CashShop& shop) { shop.GoToSoul(); });
}
// Both kinds of ticket lead here, since the mop-up button calls this too.
void UIPanel_HudTop::OnClick_StageTicketPlus() {
  OpenCashShop([](UIPanel_CashShop& shop) { shop.GoToTicket(); });
}

void UIPanel_HudTop::OnClick_Option() {
  PlayButtonSound();
  OpenPanel(EUIPanelType::Panel_Option);
}
