#include "core/GameOption.h"
#include "game/commands/account/SkillCommands.h"
#include "game/commands/account/StatCommands.h"
#include "game/commands/items/CollectionCommands.h"
#include "game/commands/items/CraftingCommands.h"
#include "game/commands/items/HouseCommands.h"
#include "game/commands/items/ImprovementCommands.h"
#include "game/commands/items/ItemCommands.h"
#include "game/commands/items/MarketCommands.h"
#include "game/commands/items/StoreCommands.h"
#include "game/commands/rewards/CashCommands.h"
#include "game/commands/rewards/RouletteCommands.h"
#include "game/commands/social/MailCommands.h"
#include "records/Mail.h"
#include "records/Shop.h"
#include "tests/game/commands/BadReplies.h"

using namespace WebClientController;

namespace {

constexpr bool kCredulous = true;

#define COMMAND(name, ...) #name, [=](Heard heard) { name(__VA_ARGS__ __VA_OPT__(, ) heard); }

TEST_F(BadReplies, OfAccountAndHeroes) {
  const int32_t id = hero().id;
  Try({
      {COMMAND(GetAccount)},
      {COMMAND(GetAccountCash)},
      {"TermAgreement", [](Heard heard) { TermAgreement(), heard(); }},
      {COMMAND(GetConfigFromDataDB, "server_notice")},
      {COMMAND(LoadTableData)},
      {COMMAND(Inapp_Get_Limits)},
      {COMMAND(GetRemainTime)},
      {COMMAND(CreatePlayer, engine::ValueMap())},
      {COMMAND(DeletePlayer, id, "hero")},
      {COMMAND(CustomizePlayer, engine::ValueMap())},
      {COMMAND(SelectAndLoadPlayer, id)},
      {COMMAND(GetPlayers)},
      {COMMAND(GetPlayer, id)},
      {COMMAND(SelectViewPlayer, id)},
      {COMMAND(Player_WriteSelfIntroduction, "Hello"), kCredulous},
      {COMMAND(ChangePlayerName, "Osric")},
      {"Player_UpdateRegion", [](Heard heard) { Player_UpdateRegion(10000), heard(); }},
      {COMMAND(Player_GetTickets)},
      {COMMAND(TutorialComplete), kCredulous},
      {COMMAND(Player_GetDailyQuest, EDailyQuestType::All)},
      {COMMAND(AddPlayerStat, 1, 0, 0, 0, 0, 0)},
      {COMMAND(GetPlayerStat)},
      {COMMAND(GetPlayerStatByName, "Maren")},
      {COMMAND(PlayingStat_Get)},
      {COMMAND(PlayingStatReward_Claim, 0)},
      {COMMAND(GetPlayerSkin)},
      {COMMAND(SetPlayerSkin, 2001), kCredulous},
      {COMMAND(GetPlayerPets)},
      {COMMAND(SetPlayerPet, 9102)},
      {COMMAND(GetPlayerBuffs)},
      {COMMAND(GetPlayerBuff, 18)},
      {COMMAND(SetPlayerBuff, EBuffOverwriteMode::Overwrite, 5, 1, 2, 3, 4, 5, 60)},
      {COMMAND(SetSkillToQuickslot, 0, 0)},
      {COMMAND(SwapSkillToQuickslot, 0, 1)},
      {COMMAND(ReadSkillBook, 1, -1)},
      {COMMAND(RemoveSkill_ByNPC, 0)},
      {COMMAND(RemoveAll_Skill_ByNPC, 0)},
      {COMMAND(UsePerkPoint, 101), kCredulous},
      {COMMAND(Login)},
  });
}

TEST_F(BadReplies, OfItems) {
  const Slot_Inven slot = *bags()._inven_slots.front();
  const int32_t row = bags()._inven_slots.front()->_id;
  Try({
      {COMMAND(Item_GetPlayerInventory)},
      {COMMAND(Item_GetPlayerEquipments)},
      {COMMAND(Item_Discard, row, 1)},
      {COMMAND(Item_RemoveSoldItem, row, 1)},
      {COMMAND(Item_use, row, 1003, 1)},
      {COMMAND(Item_use_scroll, row, 1, 0)},
      {COMMAND(Item_UseGiftBox, slot)},
      {COMMAND(Item_Wear, row, 1, 11000, 0), kCredulous},
      {COMMAND(Item_ChangePosition, row, row + 1, 0, 0, 0, 0), kCredulous},
      {COMMAND(Item_SwapQuickslot, 1, 2), kCredulous},
      {COMMAND(Item_ResetQuickslot, 1), kCredulous},
      {COMMAND(SetInventoryItemToQuickslot, row, 1), kCredulous},
      {COMMAND(SetEquipmentItemToQuickslot, row, 1), kCredulous},
      {COMMAND(CombineInventoryItem, row, row + 1)},
      {COMMAND(Item_Fix, 0, row)},
      {COMMAND(Item_Legend_Identify, 0, row)},
      {COMMAND(Item_Unseal, 0, row)},
      {COMMAND(Item_Reinforce, 0, row, 0, 0, 0, 0, -1), kCredulous},
      {COMMAND(Item_Reinforce_Grade_Up, 0, row, 0, row + 1), kCredulous},
      {COMMAND(item_change_to_redsoulstone, slot)},
      {COMMAND(item_soulstone_to_redsoulstone, 10)},
      {COMMAND(Item_Disassemble_Many, row, -1, -1, -1, -1)},
      {COMMAND(TakeDisassembleItem, 1)},
      {COMMAND(ClearDisassembleItem)},
      {COMMAND(InventoryOrdering_ASC)},
      {COMMAND(Item_Reform, row, 0, 0)},
      {COMMAND(Item_Engrave, row, 0, 7003)},
      {COMMAND(Item_Produce_One, 11100)},
      {COMMAND(Item_Produce, 11100, 2)},
      {COMMAND(Item_UpgradeRarity, 1, 2, 3, 4, 5)},
      {COMMAND(Item_Make_Legend, 1, 2, 3)},
      {COMMAND(Item_ToggleTransferableItamStore, slot)},
      {COMMAND(GetCollectionItem)},
      {COMMAND(CollectionItemGradeup, 11000)},
      {COMMAND(CollectionStatLevelUp, EItemType::Ring)},
  });
}

TEST_F(BadReplies, OfMailAndHouse) {
  const int32_t letter = hero().mails.front()->id;
  const auto rested = [](auto sleep) {
    return [sleep](Heard heard) { GameOption::Instance()._sleep_time = 0, sleep(heard); };
  };
  Try({
      {COMMAND(GetAccountMail)},
      {COMMAND(GetPlayerMail)},
      {COMMAND(GetPlayerSendedMail)},
      {COMMAND(ReadAccountMail, letter)},
      {COMMAND(ReadPlayerMail, letter)},
      {COMMAND(DeleteAccountMail, letter)},
      {COMMAND(DeletePlayerMail, letter)},
      {COMMAND(DeletePlayerSendedMail, letter)},
      {COMMAND(GetItem_InAccountMail, letter)},
      {COMMAND(GetItem_InPlayerMail, letter)},
      {COMMAND(ClearMailBox, true, true, true)},
      {COMMAND(SendMail, "Maren", "Hello", "Soup?")},
      {COMMAND(House_BuyHouse, 0)},
      {COMMAND(House_BuyBookcase)},
      {COMMAND(House_BuyDecocase)},
      {"House_Sleep", rested(House_Sleep)},
      {"Inn_Sleep", rested(Inn_Sleep)},
      {COMMAND(RequestToSleep)},
      {COMMAND(Hose_Decocase_ChangePosition, 1, 2, 0, 0, 0, 0), kCredulous},
      {COMMAND(Hose_Bookcase_ChangePosition, 1, 2, 0, 0, 0, 0), kCredulous},
      {COMMAND(RequestToGetItemInWarehouse, 1, 1003, 1)},
      {COMMAND(RequestToPutItemInWarehouse, 1, 1003, 1)},
      {COMMAND(RequestToGetItemInBookcase, 1)},
      {COMMAND(RequestToGetItemInDecocase, 1)},
      {COMMAND(RequestToPutItemInBookcase, 1)},
      {COMMAND(RequestToPutItemInDecocase, 1)},
  });
}

TEST_F(BadReplies, OfShops) {
  const Slot_Store offer = *bags()._store_slots.front();
  const auto sale = std::make_shared<DBGame_tb_player_auction_sold>();
  const auto buy_listing = [](Heard heard) {
    const auto listing = std::make_shared<DBGame_tb_player_auction>();
    listing->item_count = listing->price = listing->price_origin = 10;
    Market_BuyItem(listing, 3, [heard](bool, int32_t result) { heard(result == 1); });
  };
  Try({
      {COMMAND(GetPlayerShopWeapons)},
      {COMMAND(GetPlayerShopDefense)},
      {COMMAND(RefreshPlayerShopWeapons)},
      {COMMAND(RefreshPlayerShopDefense)},
      {COMMAND(BuyItemInPlayerShopWeapons, offer, 1)},
      {COMMAND(BuyItemInPlayerShopDefense, offer, 1)},
      {"GetStoreItems", [](Heard heard) { GetStoreItems(0, heard, "foods"); }},
      {COMMAND(SellItemInStore, 1, 1003, 1)},
      {COMMAND(BuyItemInStore, offer, 1, nullptr)},
      {COMMAND(Get_FreeCashItem)},
      {COMMAND(CanBuyCashItem, "gold_1")},
      {COMMAND(Buy_NonCashItem, "gold_1")},
      {COMMAND(RequestPurchaseInAppItem, "soul_1")},
      {COMMAND(CreditInAppPurchase, 1, "soul_1")},
      {COMMAND(BuySoulPaidItem, 9101, 6)},
      {COMMAND(Market_GetListAll, 0, 6, 1, 100, {}, true, true, true, true, true, true, true, true, true, true, true,
               true, 0)},
      {COMMAND(Market_GetMyItemList, 0, 20)},
      {COMMAND(Market_GetMySoldItemList, 0, 20)},
      {COMMAND(GetAuctionLogs, 0, 6)},
      {COMMAND(Market_AddItem, 1, 1003, 1, 10)},
      {COMMAND(Market_ModifyItemPrice, 1, 1, 10)},
      {COMMAND(Market_CancelItem, 1)},
      {COMMAND(Market_DiscardItem, 1)},
      {"Market_BuyItem", buy_listing},
      {COMMAND(Market_GetAllPayments)},
      {COMMAND(Market_GetPayments, sale)},
      {COMMAND(Roulette_GetInfo)},
      {COMMAND(Roulette_ClaimGift, false)},
      {COMMAND(Roulette_GetGift, false)},
  });
}

#undef COMMAND

}  // namespace
