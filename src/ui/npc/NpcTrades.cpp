// The menus of those whose trade needs more than the common commands.
#include "data/lookups/NpcChat.h"
#include "data/tables/TableManager.h"
#include "engine/text/Markup.h"
#include "game/commands/Command.h"
#include "game/commands/ServiceCommands.h"
#include "game/commands/StoreCommands.h"
#include "game/items/Inventory.h"
#include "records/Shop.h"
#include "ui/framework/UISound.h"
#include "ui/npc/UIPanel_InnHost.h"
#include "ui/npc/UIPanel_ItemMerchant.h"
#include "ui/npc/UIPanel_Vagabond.h"

REGISTER_COMPONENT(UIPanel_InnHost);

REGISTER_COMPONENT(UIPanel_Vagabond);
OPERATIONS(UIPanel_Vagabond, OnClick_ShowMap);

void UIPanel_Vagabond::OnClick_ShowMap() {
  PlayUISound(sound::UI_Npc_Btn_Touch);
  eventHide_End = nullptr;  // the map sees to the music
  Hide();
  // Comes after Hide, so the visit is already over when the map opens.
  if (eventShowMap) eventShowMap();
}

REGISTER_COMPONENT(UIPanel_ItemMerchant);
OPERATIONS(UIPanel_ItemMerchant, OnClick_Shop);

void UIPanel_ItemMerchant::Show() {
  UIPanel_NpcMenu::Show();
  // Each visit sets this back to All, whatever an earlier store has left there.
  Inventory::Instance()._storePermission = StorePermission::All;
}

void UIPanel_ItemMerchant::OnClick_Shop() {
  constexpr int32_t kFirstPurchase = 3010;
  const auto quest = WebClientController::TheHero().GetNpcQuest(kFirstPurchase);
  // The shop stays shut until quest 3010 has begun. The refusal queues no step, so it leaves the
  // main menu up and the player can go on from there.
  if (!quest || !quest->is_begin) return NpcTalk(790 /* Not open to you yet */);
  PlayUISound(sound::UI_Npc_Btn_Touch);
  // Runs when the stock request is answered. Without stock it ends in a line; otherwise the slots
  // are set up before the store opens on them.
  const auto loaded = [this](bool has_stock) {
    if (!has_stock) return NpcTalk(791 /* Nothing to sell */);
    Inventory::Instance().Init_StoreSlots_WithDB();
    StartRoutine(CoOpenStore(EStoreType::Consumable_items));
  };
  WebClientController::GetStoreItems(0, Bind(this, loaded), "consumable_items");
}

// Tells what is said about the famous.
class UIPanel_Bard final : public UIPanel_NpcMenu {
 public:
  void OnClick_Rumor() {
    PlayUISound(sound::UI_Npc_Btn_Touch);
    // The statistics are fetched once and then kept by this menu. A null reply is not kept, so the
    // next press asks again.
    if (_tb_stat_famous) return ShowFamousPlayer();
    WebClientController::LoadStatistics_Famous(Bind(this, [this](std::shared_ptr<DBGame_tb_stats_famous> famous) {
      _tb_stat_famous = std::move(famous);
      if (_tb_stat_famous) ShowFamousPlayer();
    }));
  }

 private:
  void ShowFamousPlayer() {
    // The draw may yield no rumor, and then nothing is said. The name is escaped so that markup
    // typed into it shows as plain letters; only the colour around it is meant to work.
    if (const auto rumor = DrawRumor(*_tb_stat_famous, engine().random))
      NpcTalk(TableManager::GetString(rumor->text,
                                      "<color=#00ccff>" + engine::EscapeMarkup(rumor->player_name) + "</color>"));
  }
  std::shared_ptr<DBGame_tb_stats_famous> _tb_stat_famous;
};
REGISTER_COMPONENT(UIPanel_Bard);
OPERATIONS(UIPanel_Bard, OnClick_Rumor);
