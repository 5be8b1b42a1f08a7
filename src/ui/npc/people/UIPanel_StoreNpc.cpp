// The menus that lead to a store of the villages.
#include "ui/npc/people/UIPanel_StoreNpc.h"

#include "data/PlayedHero.h"
#include "game/commands/Command.h"
#include "game/commands/items/StoreCommands.h"
#include "game/items/inventory/Inventory.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "records/Shop.h"
#include "ui/framework/Screens.h"
#include "ui/npc/NpcSounds.h"
#include "ui/npc/people/UIPanel_ItemMerchant.h"

// The merchant and the goblin show their shelves even when they are empty.
static bool IsSoldOut(EStoreType store) {
  const StoreItems& goods = *TheHero().store_items;
  switch (store) {
    case EStoreType::Foods: return goods.foods.empty();
    case EStoreType::BasicSkillBook: return goods.basic_skillbook.empty();
    case EStoreType::NormalSkillBook: return goods.normal_skillbook.empty();
    // For the other stores only a failed load brings the excuse.
    default: return false;
  }
}

void UIPanel_StoreNpc::Show() {
  UIPanel_NpcMenu::Show();
  // The inventory is shared by all menus, so each Show has to set the permission anew; otherwise
  // that of the menu before would still hold.
  Inventory::Instance()._storePermission = StorePermission::BuyOnly;
}

// Nothing opens before the server has answered. A failed load and an empty shelf end in the same
// excuse. The category decides which goods are asked for, the store which list is checked and
// which store opens, so the two have to match.
void UIPanel_StoreNpc::OpenStock(Stock stock) {
  NpcSounds::Touch();
  const auto loaded = [this, stock](bool is_loaded) {
    is_loaded && !IsSoldOut(stock.store) ? OpenStore(stock.store) : NpcTalk(stock.excuse);
  };
  WebClientController::GetStoreItems(stock.seller_id, Bind(this, loaded), stock.category);
}

// ---- The merchant ----

REGISTER_COMPONENT(UIPanel_ItemMerchant);
OPERATIONS(UIPanel_ItemMerchant, OnClick_Shop, OnClick_ShopEtc, OnClick_ShopWeapon, OnClick_ShopEquipments,
           OnClick_Market);

void UIPanel_ItemMerchant::Show() {
  // Passes over UIPanel_StoreNpc::Show, which would allow buying only; the permission for both is
  // set below.
  UIPanel_NpcMenu::Show();
  // Each button belongs to one shop front, so no more than one of the three is visible.
  _btn_weapons->SetActive(_store_type == EStoreType::Weapons);
  _btn_equipments->SetActive(_store_type == EStoreType::Equipments);
  _btn_market->SetActive(_store_type == EStoreType::Market);
  Inventory::Instance()._storePermission = StorePermission::All;
}

// He sells only to who has taken his first errand, and tells others so.
bool UIPanel_ItemMerchant::RequireErrand() {
  constexpr int32_t kFirstPurchase = 3010;
  const auto quest = TheHero().GetNpcQuest(kFirstPurchase);
  // The errand has to be begun, not finished. A hero without the quest is turned away too.
  if (quest && quest->is_begin) return true;
  NpcTalk(790 /* I'm still unpacking */);
  return false;
}

void UIPanel_ItemMerchant::OnClick_Shop() {
  if (!RequireErrand()) return;
  // Only the goods that are loaded depend on the shop front: at that of weapons "weapons" is asked
  // for, yet OpenShelves opens Consumable_items as it does elsewhere.
  OpenShelves(_store_type == EStoreType::Equipments ? "equipments"
              : _store_type == EStoreType::Weapons  ? "weapons"
                                                    : "consumable_items");
}

void UIPanel_ItemMerchant::OnClick_ShopEtc() {
  if (!RequireErrand()) return;
  // Weapons and armour may still lie there from an earlier OnClick_Shop. They go before the
  // consumables are loaded, and only once the errand is checked.
  TheHero().store_items->weapons.clear();
  TheHero().store_items->equipments.clear();
  OpenShelves("consumable_items");
}

void UIPanel_ItemMerchant::OpenShelves(const char* category) {
  // The slots are set up before the goods are asked for, so they are ready when the answer opens
  // the store.
  Inventory::Instance().Init_StoreSlots_WithDB();
  OpenStock({category, EStoreType::Consumable_items, 791 /* Now where are my keys? */});
}

std::function<void(bool)> UIPanel_ItemMerchant::ThenStall(EStoreType stall) {
  return Bind(this, [this, stall](bool is_loaded) {
    // Unlike OpenStock, this doesn't look at the goods: a stall with nothing on offer opens as
    // well.
    is_loaded ? OpenStore(stall) : NpcTalk(791 /* Now where are my keys? */);
  });
}

void UIPanel_ItemMerchant::OnClick_ShopWeapon() {
  NpcSounds::Touch();
  // Here the lessons count, not the errand. Who fails that check causes no request to the server.
  if (RequireLessons()) WebClientController::GetPlayerShopWeapons(ThenStall(EStoreType::Weapons));
}

void UIPanel_ItemMerchant::OnClick_ShopEquipments() {
  NpcSounds::Touch();
  if (RequireLessons()) WebClientController::GetPlayerShopDefense(ThenStall(EStoreType::Equipments));
}

void UIPanel_ItemMerchant::OnClick_Market() {
  NpcSounds::Touch();
  // The market opens without loading goods first.
  if (RequireLessons()) OpenPanel(EUIPanelType::Panel_Market);
}

// ---- Coalhearth ----

namespace {

class UIPanel_Dwarf_PubHost final : public UIPanel_StoreNpc {
 public:
  // Foods is one of the stores that IsSoldOut checks, so an empty kitchen brings the excuse even
  // after a good load.
  void OnClick_Buy() { OpenStock({"foods", EStoreType::Foods, 759 /* Kitchen's closed */}); }
};
REGISTER_COMPONENT(UIPanel_Dwarf_PubHost);
OPERATIONS(UIPanel_Dwarf_PubHost, OnClick_Buy);

class UIPanel_Dwarf_Scholar final : public UIPanel_StoreNpc {
 public:
  void OnClick_BuySkillBook() {
    OpenStock({"normal_skillbook", EStoreType::NormalSkillBook, 760 /* No books right now */});
  }
};
REGISTER_COMPONENT(UIPanel_Dwarf_Scholar);
OPERATIONS(UIPanel_Dwarf_Scholar, OnClick_BuySkillBook);

}  // namespace
