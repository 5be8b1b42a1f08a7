#pragma once
#include "core/Handler.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/shop/cells/PackageItems.h"
#include "ui/shop/cells/UICashShopBasicItem.h"

struct DBGame_tb_data_cashshop_event;

// The cash shop: one long page with a banner of the main events, a section for each kind of product, and below it a menu
// that scrolls to them. It opens only to heroes who have been out in the first field.
class UIPanel_CashShop final : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  void Show() override;
  void Hide() override;
  void OnBtnClose(bool isSound = true);

  // ---- Ways in: each turns the open page to its section. Tickets, helpers and bags share one. ----

  void GoToSoul(std::function<void()> action = {});
  void OpenForHudTop(std::function<void()> action) { hideAction = std::move(action); }
  void GoToPackage() { SnapTo(*_header_package); }
  void GoToGold() { SnapTo(*_header_golds); }
  void GoToEtc(int32_t /*item_id*/) { GoToTicket(); }
  void GoToBag() { GoToTicket(); }
  void GoToSkin() { OnClick_BottomMenu_Package(); }  // events bring them
  void GoToEvent() { SnapTo(*_header_event); }
  void GoToTicket() { SnapTo(*_header_ticket); }

  std::function<void()> hideAction;  // runs when it closes; set it after Show

  // ---- Sections ----

  void SetBasicItems();
  void SetEventItems();
  void SetPackageItems();
  void SetFreeItems();
  void OnClick_ShowMoreEvents();
  void OnClick_ShowMorePackages();
  // Leaves for the showcase of packages, which leads back here.
  Task<> OnClick_ShowPackages();

  // ---- The menu. Its first three buttons lead to the banner, the events and the packages. ----

  void OnClick_BottomMenu_Package();
  void OnClick_BottomMenu_Special() { SnapTo(*_header_event); }
  void OnClick_BottomMenu_Event() { SnapTo(*_header_package); }
  void OnClick_BottomMenu_Gotcha() { SnapTo(*_header_gotcha_equipment); }
  void OnClick_BottomMenu_Goods() { SnapTo(*_header_souls); }
  void OnClick_BottomMenu_Ticket() { SnapTo(*_header_ticket); }
  void OnClick_BottomMenu_Free() { SnapTo(*_header_free); }
  void SnapTo(const SceneObject& target);
  // Whether the page is on its way to a section.
  bool IsScrolling() const { return _scrolling.IsRunning(); }
  // Switches the menu and the close button on or off.
  void SettingActiveButtonInTutorial(bool settingActive);

  // ---- The banner ----

  void SetMainEventItems();
  void RollingMainEventItem();
  // Both stop the pages' turning.
  void OnClick_ShowMainEventItems(int32_t idx);
  void OnClick_ShowMainEventItemInfo();

  // ---- Buying ----

  void BuyBasicItem(const CashShopItem& item, bool is_free);
  void BuyEventItem(const CashShopItem& item, bool is_free);
  void BuyPackageItem(const CashShopItem& item, bool is_free) { BuyEventItem(item, is_free); }
  void OnClick_BuyMainEventItem();
  void ClaimFreeItemWithAd(const CashShopItem& item);
  void GetFreeCashForTutorial();
  // These sell nothing at present.
  void BuyDailyCashItem() {}
  void GetFreeGotchForTutorial() {}
  void BuyPet(UICashShopBasicItem& /*item*/, int32_t /*duration_hour*/) {}

  // Lessons point at these.
  using Tiles = std::vector<Ref<UICashShopBasicItem>>;
  Ref<ScrollView> _scrollrect;
  Tiles _gotcha_equiupment_items;
  Ref<SceneObject> _wrapper_free, _go_wrapper_menu, _go_close;

  void OnCreated() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  void ListFields(engine::FieldList& fields) override;

 private:
  using Bundles = std::vector<Ref<UICashShop_PackageItem>>;
  // What belongs to the events, or to the packages.
  struct BundleSection {
    const Bundles& cells;
    SceneObject &header, &wrapper, &menu_button, &show_all;
  };

  bool MayOpen() const;
  BundleSection Events() const;
  BundleSection Packages() const;
  void Fill(const BundleSection& section, const std::vector<const SaleProductRow*>& rows);
  void Unfold(const BundleSection& section);
  void RecountPackages();
  void ScrollTo(float y);

  // None if there is no such page.
  std::shared_ptr<DBGame_tb_data_cashshop_event> CurrentMainEvent() const;
  void ShowBannerPage();
  void TurnBannerTo(int32_t page);

  void ShowFreeItem(int32_t key, int32_t remains);
  void OnWatchedForFreeItem(int32_t key);

  Ref<SceneObject> _header_event, _header_package, _header_gotcha_equipment, _header_gotcha_resource;
  Ref<SceneObject> _header_ticket, _header_souls, _header_golds, _header_free;
  Ref<SceneObject> _wrapper_event, _wrapper_package, _wrapper_gotcha_equipment, _wrapper_gotcha_resource;
  Ref<SceneObject> _wrapper_ticket, _wrapper_souls, _wrapper_golds;
  Tiles _soul_items, _gold_items, _gotcha_resources_items, _ticket_items, _item_free_with_ad;
  Bundles _item_events, _item_packages;
  Ref<SceneObject> _go_button_show_all_event, _go_button_show_all_package;
  Ref<SceneObject> _go_menu_layout, _go_bottommenubtn_package, _go_bottommenubtn_special, _go_bottommenubtn_event;

  Ref<SceneObject> _wrapper_npc, _wrapper_main_events, _main_event_contents;
  std::vector<Ref<UICashShop_EventButton>> _btns_main_event;
  Ref<RawImage> _rawimg_main_event_back, _rawimg_main_event_front;
  Ref<Image> _main_event_icon;  // in place of a picture that has not come
  Ref<RectTransform> _rect_btn_buy_main_events;
  Ref<Text> _text_eventitem_limit_info, _text_item_name, _text_in_btn_buy_main_events;
  int32_t _current_main_event = 0;
  Job<> _rolling;

  engine::Tween _scrolling;
  bool _has_basic_items = false;
  bool _claiming_free_item = false;
};
