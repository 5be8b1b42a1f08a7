/*
 * Fills the cash shop's page from the product tables and moves it to the section asked for. Show
 * tests whether the shop may open, fills the basic sections the first time only, and sets the
 * events, packages and free items anew each time. Between Show and Hide the panel listens for shop
 * updates, which refresh what a purchase may have changed. Events and packages share Fill and
 * Unfold: the first tiles show at once, the rest after a click.
 */
#include "ui/shop/UIPanel_CashShop.h"

#include "app/scenes/Scenes.h"
#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/CashShop.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Ui.h"
#include "records/Channel.h"
#include "records/Database.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "ui/framework/Screens.h"
#include "ui/hud/AddFields.h"
#include "ui/items/ItemScreens.h"
#include "ui/shop/UIPanel_PopupProducts.h"
#include "ui/stages/StageWidgets.h"

REGISTER_COMPONENT(UIPanel_CashShop);
OPERATIONS(UIPanel_CashShop, OnBtnClose, OnClick_ShowMoreEvents, OnClick_ShowMorePackages, OnClick_ShowPackages,
           OnClick_BottomMenu_Package, OnClick_BottomMenu_Special, OnClick_BottomMenu_Event, OnClick_BottomMenu_Gotcha,
           OnClick_BottomMenu_Goods, OnClick_BottomMenu_Ticket, OnClick_BottomMenu_Free, OnClick_ShowMainEventItems,
           OnClick_ShowMainEventItemInfo, OnClick_BuyMainEventItem, GetFreeCashForTutorial);

static constexpr size_t kBundlesAtFirst = 3;

void UIPanel_CashShop::ListFields(engine::FieldList& fields) {
  UIPanel_Base::ListFields(fields);
  ADD_FIELDS(fields, _scrollrect, _go_wrapper_menu, _go_close, _go_menu_layout, _go_bottommenubtn_package,
             _go_bottommenubtn_special, _go_bottommenubtn_event, _go_button_show_all_event,
             _go_button_show_all_package);
  ADD_FIELDS(fields, _header_event, _header_package, _header_gotcha_equipment, _header_gotcha_resource, _header_ticket,
             _header_souls, _header_golds, _header_free);
  ADD_FIELDS(fields, _wrapper_event, _wrapper_package, _wrapper_gotcha_equipment, _wrapper_gotcha_resource,
             _wrapper_ticket, _wrapper_souls, _wrapper_golds, _wrapper_free);
  ADD_FIELDS(fields, _item_events, _item_packages, _gotcha_equiupment_items, _gotcha_resources_items, _ticket_items,
             _soul_items, _gold_items, _item_free_with_ad);
  ADD_FIELDS(fields, _wrapper_npc, _wrapper_main_events, _main_event_contents, _btns_main_event,
             _rawimg_main_event_back, _rawimg_main_event_front, _main_event_icon, _rect_btn_buy_main_events,
             _text_eventitem_limit_info, _text_item_name, _text_in_btn_buy_main_events);
}

void UIPanel_CashShop::OnCreated() {
  UIPanel_Base::OnCreated();
  // Tiles are reused and only their items change, so these handlers are bound once. The tiles of
  // the basic sections get theirs in SetBasicItems.
  for (const auto& cell : _item_events) cell->eventClick = Bind(this, &UIPanel_CashShop::BuyEventItem);
  for (const auto& cell : _item_packages) cell->eventClick = Bind(this, &UIPanel_CashShop::BuyPackageItem);
  for (const auto& cell : _item_free_with_ad)
    cell->eventClick = Bind(this, [this](const CashShopItem& item, int32_t, bool) { ClaimFreeItemWithAd(item); });
}

// ---- Opening and closing ----

bool UIPanel_CashShop::MayOpen() const {
  const auto* hero = HeroOrNull();
  if (!hero || !hero->IsTutorialCompleted(ETutorialMission::FirstField) || Scene_Base::Is<Scene_Tutorial>()) {
    TellInBox(715 /* After the lessons */);
    return false;
  }
  const auto& configs = GlobalData::Instance()._database->cmsDB->configs;
  // Only the exact text "true" opens the shop; a missing entry counts as a no. Here the player
  // gets no message, unlike above.
  if (const auto mode = configs.find("cashshop"); mode != configs.end() && mode->second == "true") return true;
  EditorDebug::LogError(
      "캐시샵 사용 모드가 true 가 아님. logo 씬부터 시작할 것.");  // the shop is not in use: begin at the logo
  return false;
}

void UIPanel_CashShop::Show() {
  if (!MayOpen()) return Hide();
  UseMenuStep(true);
  _claiming_free_item = false;
  // The exchange sets the flag and returns its old value, so only the first opening that gets past
  // MayOpen fills these sections.
  if (!std::exchange(_has_basic_items, true)) SetBasicItems();
  SetEventItems();
  SetMainEventItems();
  SetPackageItems();
  SetFreeItems();
  // Every opening starts without an action, so one for this visit has to be set after Show, as
  // GoToSoul does.
  hideAction = nullptr;
  UIPanel_Base::Show();
  // A scroll still running from the last visit would pull the page away from the top again.
  _scrolling.Kill();
  _scrollrect->content->SetAnchoredPosition({_scrollrect->content->AnchoredPosition().x, 0});
  ObserverSystem::Handler::RegListner(this, EType::OnCashShopUpdate);
}

void UIPanel_CashShop::Hide() {
  ObserverSystem::Handler::RemoveListner(this);
  _rolling.Stop();
  // Called through a copy, because the action may open the shop again, and Show clears hideAction
  // while the function is still running.
  if (const auto action = hideAction) action();
  UseMenuStep(false);
  UIPanel_Base::Hide();
}

// Call it after Show, which would clear the action; on a closed shop SnapTo doesn't move the page
// either.
void UIPanel_CashShop::GoToSoul(std::function<void()> action) {
  hideAction = std::move(action);
  SnapTo(*_header_souls);
}

void UIPanel_CashShop::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  Hide();
}

void UIPanel_CashShop::OnEvent(const ObserverSystem::Msg::Base&) {
  SetEventItems();
  SetMainEventItems();
  // The packages aren't set anew, because SetPackageItems would shuffle them and the tiles would
  // change places before the player's eyes.
  RecountPackages();
}

// ---- Sections ----

void UIPanel_CashShop::SetBasicItems() {
  const std::tuple<ShopSection, const Tiles&, SceneObject&, SceneObject&> sections[] = {
      {ShopSection::Soul, _soul_items, *_header_souls, *_wrapper_souls},
      {ShopSection::Gold, _gold_items, *_header_golds, *_wrapper_golds},
      {ShopSection::Equipment, _gotcha_equiupment_items, *_header_gotcha_equipment, *_wrapper_gotcha_equipment},
      {ShopSection::Resources, _gotcha_resources_items, *_header_gotcha_resource, *_wrapper_gotcha_resource},
      {ShopSection::Ticket, _ticket_items, *_header_ticket, *_wrapper_ticket}};
  const auto buy = Bind(this, [this](const CashShopItem& item, int32_t, bool is_free) { BuyBasicItem(item, is_free); });
  for (const auto& [section, cells, header, wrapper] : sections) {
    const auto rows = ProductsOfSection(section);
    // The shorter side decides: 6 products on 4 tiles show the first 4. A section with no products
    // loses its header and its wrapper too.
    const size_t count = std::min(rows.size(), cells.size());
    header.SetActive(count > 0);
    wrapper.SetActive(count > 0);
    for (size_t i = 0; i < count; ++i) {
      cells[i]->object().SetActive(true);
      cells[i]->object().name = rows[i]->_product_id;
      cells[i]->SetItem(rows[i], false);
      cells[i]->eventClick = buy;
    }
  }
  // These wait until the server tells which are due, but have their place on the page at once.
  for (const auto* row : Table_CashShop_FreeWithAD::_list) ShowFreeItem(row->_key, 1);
}

// It gathers references to the panel's own parts and copies no tiles, so Fill and Unfold can work
// on either section without knowing which.
UIPanel_CashShop::BundleSection UIPanel_CashShop::Events() const {
  return {_item_events, *_header_event, *_wrapper_event, *_go_bottommenubtn_special, *_go_button_show_all_event};
}

UIPanel_CashShop::BundleSection UIPanel_CashShop::Packages() const {
  return {_item_packages, *_header_package, *_wrapper_package, *_go_bottommenubtn_event, *_go_button_show_all_package};
}

// An offer whose id has no row in the table is left out, so there can be fewer rows than offers.
// Their order stays.
template <class Table>
static std::vector<const SaleProductRow*> RowsOfOffers(const auto& offers) {
  std::vector<const SaleProductRow*> rows;
  for (const auto& offer : offers)
    if (const SaleProductRow* row = Table::GetItem(offer->id)) rows.push_back(row);
  return rows;
}

void UIPanel_CashShop::SetEventItems() {
  Fill(Events(), RowsOfOffers<Table_CashShop_Event>(TableManager::GetEventItems_InDuration()));
}

void UIPanel_CashShop::SetPackageItems() {
  auto rows = RowsOfOffers<Table_CashShop_Package>(TableManager::GetPackageItems_InDuration());
  // Only the first three show before unfolding, so the shuffle gives each package a chance at
  // those places.
  engine().shuffle_random.Shuffle(rows);
  Fill(Packages(), rows);
}

// After a purchase, each says anew how often it may be bought, and what is bought up goes. The rest stays in its order.
void UIPanel_CashShop::RecountPackages() {
  // Read before Fill, which sets this button again. It is also off when there were three packages
  // or fewer, and unfolding then shows no more than Fill did.
  const bool is_unfolded = !_go_button_show_all_package->IsActive();
  std::vector<const SaleProductRow*> rows;
  // The tiles themselves hold the shuffled order, so the rows are gathered from them before Fill
  // clears them.
  for (const auto& cell : _item_packages)
    if (cell->IsItemValid() && TableManager::IsCanBuyPackageItem(cell->GetKey()))
      rows.push_back(Table_CashShop_Package::GetItem(cell->GetKey()));
  Fill(Packages(), rows);
  if (is_unfolded) Unfold(Packages());
}

// The button that shows the rest lies in the room left below the section's tiles.
static void OfferMore(SceneObject& wrapper, SceneObject& button, bool has_more) {
  auto& grid = *wrapper.GetComponent<engine::GridLayout>();
  grid.padding.bottom = has_more ? 100 : 16;
  grid.Refresh();
  button.SetActive(has_more);
}

// Rows beyond the third are put into their tiles too, but hidden, so that Unfold has only to
// switch them on. With 5 rows and 8 tiles, 0 to 2 show, 3 and 4 wait filled, and 5 to 7 are empty.
// Rows without a tile are dropped.
void UIPanel_CashShop::Fill(const BundleSection& section, const std::vector<const SaleProductRow*>& rows) {
  for (SceneObject* part : {&section.header, &section.wrapper, &section.menu_button}) part->SetActive(!rows.empty());
  for (size_t i = 0; i < section.cells.size(); ++i) {
    UICashShop_PackageItem& cell = *section.cells[i];
    cell.object().SetActive(i < std::min(rows.size(), kBundlesAtFirst));
    // Cleared even when no new row follows, since Unfold and RecountPackages go by IsItemValid and
    // would bring back an old item.
    cell.ClearItem();
    if (i >= rows.size()) continue;
    cell.object().name = rows[i]->_product_id;
    cell.SetItem(*rows[i], false);
    cell.Refresh();
  }
  OfferMore(section.wrapper, section.show_all, rows.size() > kBundlesAtFirst);
}

void UIPanel_CashShop::Unfold(const BundleSection& section) {
  for (const auto& cell : section.cells) cell->object().SetActive(cell->IsItemValid());
  OfferMore(section.wrapper, section.show_all, false);
}

void UIPanel_CashShop::OnClick_ShowMoreEvents() {
  PlayButtonSound();
  Unfold(Events());
}

void UIPanel_CashShop::OnClick_ShowMorePackages() {
  PlayButtonSound();
  Unfold(Packages());
}

Task<> UIPanel_CashShop::OnClick_ShowPackages() {
  // The shop closes before the wait for the other panel, not after it.
  Hide();
  PlayButtonSound();
  const auto showcase =
      co_await UIManager::Instance()->GetPanel<UIPanel_PopupProducts>(EUIPanelType::Panel_PopupProducts);
  if (!showcase) co_return;
  showcase->ShowForce();
  // Closing the showcase leads back here through the whole of Show, so the entry test runs again,
  // the packages are shuffled anew and the page starts at the top.
  showcase->AtClose(Bind(this, &UIPanel_CashShop::Show));
}

// ---- The menu ----

void UIPanel_CashShop::ScrollTo(float y) {
  RectTransform& page = *_scrollrect->content;
  // The furthest the page may move: a page of 3000 in a view of 1200 gives 1800, so a wish for
  // 2500 ends there. A page shorter than its view gives 0 and stays put.
  const float lowest = std::max(page.Height() - _scrollrect->rect().Height(), 0.0f);
  const Vec2 place{page.AnchoredPosition().x, std::round(std::clamp(y, 0.0f, lowest))};
  // The list's own movement and the last tween both set the page's position, and either would
  // fight the new tween.
  _scrollrect->Stop();
  _scrolling.Kill();
  _scrolling =
      TweenTo(page, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition, place, 0.33f).RealTime();
}

void UIPanel_CashShop::OnClick_BottomMenu_Package() { ScrollTo(0); }

void UIPanel_CashShop::SnapTo(const SceneObject& target) {
  constexpr float kRoomAbove = 50;
  if (!target.IsActiveInScene()) return;  // the shop or the section is closed
  // Sections may just have been shown, hidden or resized, so the layout is brought up to date
  // before the target's position is read.
  engine().Get<engine::Ui>().Layout();
  // Places on the page count downwards as negative y, while scrolling down raises the page's y. A
  // header at -800 gives 800 - 50 = 750, which leaves 50 units free above it.
  ScrollTo(-_scrollrect->content->object().ToLocal(target.Position().xy()).y - kRoomAbove);
}

// Only the menu and the close button are switched; the product tiles aren't touched here.
void UIPanel_CashShop::SettingActiveButtonInTutorial(bool settingActive) {
  engine::SetButtonsInteractable(*_go_menu_layout, settingActive, true);
  engine::SetButtonsInteractable(*_go_close, settingActive, true);
}
