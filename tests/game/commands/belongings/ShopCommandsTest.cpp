/*
 * Plays the shops, the heroes' market, the cash shop and the roulette through the client's own
 * request functions, and checks what becomes of gold, cash, bags, stock and mail. Requests are
 * answered later, so a test waits with Hear or Settle before it compares, and loads the records
 * again where it wants the server's word. In the market tests, Offer puts goods up as one hero,
 * Play changes to the other, and Search fills the list from which Buy takes its listing. SkipTime
 * moves the days and hours on, and Arrange changes the server's records directly when a test needs
 * a state that would be tedious to play.
 */
#include "data/tables/TableManager.h"
#include "game/commands/account/ServiceCommands.h"
#include "game/commands/items/ItemCommands.h"
#include "game/commands/items/MarketCommands.h"
#include "game/commands/items/StoreCommands.h"
#include "game/commands/rewards/CashCommands.h"
#include "game/commands/rewards/RouletteCommands.h"
#include "game/commands/social/MailCommands.h"
#include "records/Mail.h"
#include "records/Shop.h"
#include "server/rules/Bags.h"
#include "server/shops/Market.h"
#include "tests/game/commands/belongings/Belongings.h"

using namespace WebClientController;

namespace {

struct ShopCommands : BelongingsTest {
  static UsersMarket& market() { return *GlobalData::Instance()._userMarket; }
  // The item must be in the store's list, as the result of the search is dereferenced unchecked.
  // The slot is shared with the list, so whoever keeps it sees its stock fall.
  static std::shared_ptr<Slot_Store> OfferOf(int32_t item_id) {
    return *std::ranges::find(bags()._store_slots, item_id, &Slot::ItemKey);
  }
  // Asks for 20 listings from the offset on. No item ids means goods of any kind, and a page at
  // offset 20 is added to the one before: two calls leave 40 entries in buy_itemlist.
  void Search(const std::vector<int32_t>& item_ids, int32_t order = 3, int32_t offset = 0) {
    EXPECT_TRUE(Hear<bool>([&](auto done) {
      Market_GetListAll(offset, 20, 1, 100, item_ids, true, true, true, true, true, true, true, true, true, true, true,
                        true, order, done);
    }));
  }
  // As the market's screen does, with a look into the bags afterwards.
  void Buy(const std::shared_ptr<DBGame_tb_player_auction>& listing, int32_t count) {
    // The answer is ignored on purpose: several tests want a refusal here and recognize it by gold
    // that stays the same.
    Hear<bool>([&](auto done) { Market_BuyItem(listing, count, done); });
    Hear<bool>([](auto done) { Item_GetPlayerInventory(done); });
  }
  // The price is for the whole lot and not for a piece: 5 pieces for 6250 are offered at 1250
  // each.
  void Offer(int32_t item_id, int32_t count, int64_t price) {
    EXPECT_TRUE(Hear<bool>([&](auto done) { Market_AddItem(SlotOf(item_id)->_id, item_id, count, price, done); }));
    // The request names the slot by its id, so the pieces leave the client's bags only after it
    // has been answered.
    bags().ReduceInvenItem(*SlotOf(item_id), count);
    // Fills sell_itemlist, from which tests take the id of what they have just offered.
    Hear<bool>([](auto done) { Market_GetMyItemList(0, 20, done); });
  }
};

TEST_F(ShopCommands, NpcsSellFromTheDaysStockAndBuy) {
  const int64_t gold = hero().gold;
  // The last place of the bags is named as the target, which is why the count is read there and
  // not searched for.
  bags().RequestPacket_BuyStoreItem(OfferOf(1001), 3, bags()._inven_slots.back());
  bags().RequestPacket_SellMyInventory(SlotOf(kPotion), 2);
  Settle();
  EXPECT_EQ(bags()._inven_slots.back()->_item_count, 3);
  // Three pieces at 20 cost 60 and two potions at 60 bring 120, so the purse ends 60 higher.
  EXPECT_EQ(hero().gold, gold - 3 * 20 + 2 * 60);

  // Loads the list before looking at it, so that the number is the server's and not one the client
  // has counted down by itself.
  const auto books_left = [&] {
    Hear<bool>([](auto done) { GetStoreItems(0, done, "basic_skillbook"); });
    return OfferOf(8001)->_remain;
  };
  const int32_t stock = books_left();
  bags().RequestPacket_BuyStoreItem(OfferOf(8001), 2);
  Settle();
  EXPECT_EQ(books_left(), stock - 2);
  // Two books are gone from the day's stock; a day later the list must show the full number again,
  // though nobody has brought any back.
  SkipTime(server::kDay);
  EXPECT_EQ(books_left(), stock);
}

TEST_F(ShopCommands, WhatFitsExactlyIsSold) {
  constexpr int32_t kSmallPotion = 1001;
  FillBags();
  // Empties one place in the full bags, the last one, so that there is room for exactly one stack.
  Arrange([](server::World&, server::HeroRecord& hero) { std::prev(hero.inventory.end())->second->Discard(); });
  ASSERT_EQ(Count(kSmallPotion), 0);
  const int32_t stack = server::StackSize(kSmallPotion);
  // The first round fills the free place with a whole stack. The second finds no room and must be
  // refused, so the count is one stack after both rounds.
  for (int32_t times = 0; times < 2; ++times) {
    bags().RequestPacket_BuyStoreItem(OfferOf(kSmallPotion), stack);
    Settle();
    EXPECT_EQ(Count(kSmallPotion), stack);
  }
}

TEST_F(ShopCommands, AStockFallsUntilItIsBoughtUp) {
  Give(1, 1'000'000);
  Hear<bool>([](auto done) { GetStoreItems(0, done, "normal_skillbook"); });
  const auto is_book = [](const auto& slot) { return slot->_store_type == EStoreType::NormalSkillBook; };
  const auto book = *std::ranges::find_if(bags()._store_slots, is_book);
  // The key is noted before buying, because the slot loses it with the last piece and Count still
  // needs it afterwards.
  const int32_t key = book->ItemKey(), before = Count(key);
  ASSERT_EQ(book->_remain, 2);
  // Both purchases go through the same slot without loading the list in between, so it is the
  // client that must count from 2 to 1 and then empty the place.
  bags().RequestPacket_BuyStoreItem(book, 1);
  Settle();
  EXPECT_EQ(book->_remain, 1);
  bags().RequestPacket_BuyStoreItem(book, 1);
  Settle();
  EXPECT_EQ(book->ItemKey(), 0) << "an empty place can't be tapped";
  EXPECT_EQ(Count(key), before + 2);
}

TEST_F(ShopCommands, TheHerosOwnStockIsRenewedByTimeOrForSoulStones) {
  const int32_t cash = account().Cash();
  EXPECT_TRUE(Hear<bool>([](auto done) { RefreshPlayerShopWeapons(done); }));
  const int32_t first = hero().store_items->weapons.at(0)->id;
  // Loads the hero anew. The weapons must be the same ones as before and the cash untouched, or a
  // player could get a new choice for nothing by coming back.
  Play("Aldric");
  EXPECT_TRUE(Hear<bool>([](auto done) { RefreshPlayerShopWeapons(done); }));
  EXPECT_EQ(hero().store_items->weapons.at(0)->id, first) << "loading the hero anew renews nothing";
  EXPECT_EQ(account().Cash(), cash);

  const int32_t remains = hero().store_items->renew_player_shop->weapon_remains;
  // 200 steps of 0.02 are four seconds, enough for the remaining time to fall visibly but not for
  // it to run out, so the next renewal costs 100.
  for (int32_t frames = 0; frames < 200; ++frames) engine.Advance(0.02);
  EXPECT_LT(hero().store_items->renew_player_shop->weapon_remains, remains);
  EXPECT_TRUE(Hear<bool>([](auto done) { RefreshPlayerShopWeapons(done); }));
  EXPECT_EQ(account().Cash(), cash - 100);

  const auto offer = OfferOf(hero().store_items->weapons.at(0)->item_id);
  EXPECT_TRUE(Hear<bool>([&](auto done) { BuyItemInPlayerShopWeapons(*offer, 1, done); }));
  // The offer is used up by the first purchase, so the same request is refused the second time.
  EXPECT_FALSE(Hear<bool>([&](auto done) { BuyItemInPlayerShopWeapons(*offer, 1, done); }));
  // What is bought here arrives by mail and not in the bags, so the letters are loaded and the
  // last one is compared.
  Hear<bool>([](auto done) { GetPlayerMail(done); });
  EXPECT_EQ(hero().mails.back()->item_id, offer->ItemKey());
}

TEST_F(ShopCommands, TheCashShopKeepsItsLimitsAndFreeDraws) {
  const int32_t cash = account().Cash();
  const auto buy = [&](const char* product) { return Hear<bool>([&](auto done) { Buy_NonCashItem(product, done); }); };
  EXPECT_FALSE(buy("soul_7")) << "that costs money";
  EXPECT_TRUE(buy("equipment_1"));
  EXPECT_TRUE(buy("equipment_1"));
  Reload();
  // Two draws were made and one was paid for: the first cost nothing and the second 60.
  EXPECT_EQ(account().Cash(), cash - 60) << "the first was free";

  // A purchase for money takes two steps: the announcement yields a number, and the credit must
  // name that number together with the same product. Another product under this number is refused.
  const auto announce = [](auto done) { RequestPurchaseInAppItem("package_week", done); };
  const int32_t request = Hear<std::optional<int32_t>>(announce).value_or(0);
  EXPECT_FALSE(Hear<bool>([&](auto done) { CreditInAppPurchase(request, "soul_7", done); }));
  // The same credit is reported twice, as may happen when an answer gets lost. Both are accepted,
  // but the cash below rises by 250 once: 60 less for the draw and 250 more make 190.
  for (int32_t times = 0; times < 2; ++times)
    EXPECT_TRUE(Hear<bool>([&](auto done) { CreditInAppPurchase(request, "package_week", done); }));
  Inapp_Get_Limits({});
  Reload();
  EXPECT_EQ(account().Cash(), cash - 60 + 250);
  EXPECT_EQ(hero().inapp_limit_week.size(), 1u);
  const int32_t second =
      Hear<std::optional<int32_t>>([](auto done) { RequestPurchaseInAppItem("package_anvil", done); }).value_or(0);
  Hear<bool>([&](auto done) { CreditInAppPurchase(second, "package_anvil", done); });
  // The limits are asked for again after the purchase, as the checks below read the client's copy
  // of them.
  Inapp_Get_Limits({});
  Reload();
  EXPECT_EQ(hero().inapp_limit_account.size(), 1u) << "one of three";
  EXPECT_TRUE(Hear<bool>([](auto done) { CanBuyCashItem("package_anvil", done); }));
  const auto may_buy = [](auto done) { CanBuyCashItem("package_week", done); };
  EXPECT_FALSE(Hear<bool>(may_buy));
  // The week's limit belongs to the hero, so another hero of the same account may still buy, while
  // the first has to wait until the week is over.
  Play("Maren");
  EXPECT_TRUE(Hear<bool>(may_buy)) << "each hero has a week's package";
  Play("Aldric");
  SkipTime(server::kWeek);
  EXPECT_TRUE(Hear<bool>(may_buy));
}

TEST_F(ShopCommands, DrawsHoldWhatTheBuyerCanUse) {
  using Goods = std::vector<std::shared_ptr<DBGame_tb_data_purchased_item>>;
  // The answer is written into a local variable, so Settle must come before the return: a later
  // answer would write to a variable that is gone.
  const auto draw = [&](const char* product) {
    Goods goods;
    Buy_NonCashItem(product, [&](bool, const auto& items) { goods = items; });
    Settle();
    return goods;
  };
  const Goods grand = draw("equipment_5");
  EXPECT_EQ(grand.size(), 10u);
  for (const auto& piece : grand) {
    EXPECT_EQ(Table_Item_Base::GetItem(piece->item_id)->_equip_level, 60) << piece->item_id;
    EXPECT_TRUE(IsForClass(piece->item_id, hero().player_class)) << piece->item_id;
  }
  // The ids count in groups of five from 1380 on, and the remainder tells the place within a
  // group: 1382 and 1387 both give 2, while 1383 gives 3 and would fail.
  for (const auto& stone : draw("resources_2"))
    EXPECT_EQ((stone->item_id - 1380) % 5, 2) << "for items of level 41 to 60";
  // This draw is paid for in gold and not in cash, so the purse is noted before it and compared
  // after the reload.
  const int64_t gold = hero().gold;
  EXPECT_EQ(draw("resources_3").at(0)->item_id, 1377) << "a protection scroll";
  Reload();
  EXPECT_EQ(hero().gold, gold - 30'000);
  constexpr int32_t kWizard = 3;
  // This product is checked against a fixed class and not against the class of the hero who buys
  // it, unlike the draw of ten above.
  for (const auto& piece : draw("equipment_4")) EXPECT_TRUE(IsForClass(piece->item_id, kWizard)) << piece->item_id;
  Reload();
}

TEST_F(ShopCommands, AFreeDrawComesBackAfterItsPause) {
  // Draws once and returns what it cost in cash. The free draws are asked for first and the cash
  // is loaded again afterwards, so the difference is 0 for a free draw and 60 for a paid one.
  const auto price = [&] {
    Get_FreeCashItem({});
    const int32_t cash = account().Cash();
    EXPECT_TRUE(Hear<bool>([](auto done) { Buy_NonCashItem("equipment_1", done); }));
    Reload();
    return cash - account().Cash();
  };
  EXPECT_EQ(price(), 0);
  EXPECT_EQ(price(), 60);
  SkipTime(server::kDay);
  EXPECT_EQ(price(), 0);
}

TEST_F(ShopCommands, AHeroBuysBagsUntilItHasNine) {
  const auto buy = [this] { return Hear<bool>([](auto done) { Buy_NonCashItem("ticket_bag", done); }); };
  // The hero begins with five bags, so four purchases succeed and the fifth is refused. The loop's
  // variable hides the function of the same name only inside the loop.
  for (int32_t bags = 5; bags < 9; ++bags) EXPECT_TRUE(buy());
  EXPECT_FALSE(buy());
  Reload();
  EXPECT_EQ(bags().pInvenBagIDs().size(), 9u);
  // A bag has 18 places, so nine of them make 162.
  EXPECT_EQ(bags()._inven_slots.size(), 9u * 18);
}

TEST_F(ShopCommands, APriceMayRunIntoBillions) {
  constexpr int32_t kRune = 7003;
  // Lies above the largest 32-bit number, 2,147,483,647, so a price or a sum that passes through
  // int32_t anywhere on the way shows up as wrong gold.
  constexpr int64_t kUnitPrice = 3'000'000'000;
  Offer(kRune, 3, 3 * kUnitPrice);
  Play("Maren");
  Arrange([](server::World& world, server::HeroRecord& hero) { server::AddGold(world, hero, kUnitPrice); });
  const int64_t gold = hero().gold;
  Search({kRune}, 2);
  const auto listing = market().buy_itemlist.at(0);
  Buy(listing, 1);
  EXPECT_EQ(hero().gold, gold - kUnitPrice);
  // The listing that the buyer holds is brought up to date by the purchase: two of three pieces
  // are left, for 6,000,000,000 together.
  EXPECT_EQ(listing->price, 2 * kUnitPrice);

  Play("Aldric");
  const int64_t proceeds = Hear<std::optional<int64_t>>([](auto done) { Market_GetAllPayments(done); }).value_or(0);
  // Bounded on both sides: above what 32 bits can hold, so nothing was cut off, and below the full
  // price, so the fee was taken.
  EXPECT_TRUE(proceeds > INT32_MAX && proceeds < kUnitPrice) << "less the fee";
  // The test books the proceeds in the client's purse itself, as it does wherever payments are
  // collected.
  hero().gold += proceeds;
  const auto best = Hear<std::shared_ptr<DBGame_tb_stats_market>>([](auto done) { LoadStatistics_Market(0, done); });
  EXPECT_EQ(std::ranges::count(best->_best_buyer, "Maren", &DBGame_tb_stats_market_best_buyer::player_name), 1);
}

TEST_F(ShopCommands, OneHeroBuysWhatAnotherOffers) {
  constexpr int32_t kRune = 7003;
  Search({});
  Search({}, 3, 20);
  ASSERT_EQ(market().buy_itemlist.size(), 40u) << "the inhabitants trade";
  // Compares the price of one piece and not of the lot, and does so across the border between the
  // two pages.
  EXPECT_TRUE(
      std::ranges::is_sorted(market().buy_itemlist, {}, [](auto& each) { return each->price / each->item_count; }));

  Offer(kRune, 5, 6250);
  // Lowers the lot from 6250 to 5000, so a piece now costs 1000 instead of 1250.
  EXPECT_TRUE(Hear<bool>([](auto done) { Market_ModifyItemPrice(market().sell_itemlist.at(0)->id, 5, 5000, done); }));
  Play("Maren");
  const int64_t gold = hero().gold;
  Search({kRune}, 2);
  const auto listing = market().buy_itemlist.at(0);
  EXPECT_FALSE(Hear<bool>([&](auto done) { Market_DiscardItem(listing->id, done); })) << "not hers";
  // Nine pieces are asked for and five are there. The request is refused as a whole, not cut down
  // to what is left.
  Buy(listing, 9);
  EXPECT_EQ(hero().gold, gold);
  Buy(listing, 2);
  EXPECT_EQ(hero().gold, gold - 2000);
  // Three pieces are left at 1000 each, while the original price keeps to the first offer: 3 times
  // 1250 is 3750.
  EXPECT_EQ(std::tuple(listing->item_count, listing->price, listing->price_origin), std::tuple(3, 3000, 3750));

  Play("Aldric");
  // The new price is for the five pieces that the seller still believes in, 900 each. It is
  // applied to the three that are left, which gives 2700.
  EXPECT_TRUE(Hear<bool>([&](auto done) { Market_ModifyItemPrice(listing->id, 5, 4500, done); })) << "for all five";
  Hear<bool>([](auto done) { Market_GetMyItemList(0, 20, done); });
  EXPECT_EQ(market().sell_itemlist.at(0)->price, 3 * 900) << "though two are sold";
  const int64_t proceeds = Hear<std::optional<int64_t>>([](auto done) { Market_GetAllPayments(done); }).value_or(0);
  EXPECT_TRUE(proceeds >= 1800 && proceeds < 2000) << "less the fee";
  // Collecting empties the account, so a second request brings 0 and not the same sum again.
  EXPECT_EQ(Hear<std::optional<int64_t>>([](auto done) { Market_GetAllPayments(done); }), 0);
  hero().gold += proceeds;

  // Goods can't be taken back while the offer runs. After an hour this is refused; after three
  // more days the offer is over and the three unsold pieces return to the bags.
  const auto take_back = [&](auto done) { Market_CancelItem(listing->id, done); };
  SkipTime(server::kHour);
  EXPECT_FALSE(Hear<bool>(take_back));
  SkipTime(3 * server::kDay);
  EXPECT_TRUE(Hear<bool>(take_back));
  EXPECT_EQ(Count(kRune), 3);
}

TEST_F(ShopCommands, EachSaleIsPaidByItself) {
  Offer(kPotion, 10, 1000);
  Offer(kPotion, 10, 1500);
  // Within the hour the inhabitants buy both lots, which cost 100 and 150 a piece.
  SkipTime(server::kHour);
  Hear<bool>([](auto done) { Market_GetMyItemList(0, 20, done); });
  // Loads the sold lots again at each call and returns a copy of the list. The payment below takes
  // its entry from the list that the call before it has loaded.
  const auto unpaid = [&] {
    Hear<bool>([](auto done) { Market_GetMySoldItemList(0, 20, done); });
    return market().sold_itemlist;
  };
  ASSERT_EQ(unpaid().size(), 2u);
  hero().gold += Hear<int64_t>([&](auto done) { Market_GetPayments(market().sold_itemlist[0], done); });
  ASSERT_EQ(unpaid().size(), 1u);
  EXPECT_EQ(unpaid()[0]->price, 1500);
}

TEST_F(ShopCommands, AStallHasTenPlacesAndThreeDays) {
  constexpr int32_t kDear = 100'000'000;
  Arrange([](server::World&, server::HeroRecord& hero) { hero.perks.Clear(); });  // two of them widen it
  for (int32_t place = 0; place < 10; ++place) Offer(kPotion, 1, kDear);
  const auto offer = [&](auto done) { Market_AddItem(SlotOf(kPotion)->_id, kPotion, 1, kDear, done); };
  EXPECT_FALSE(Hear<bool>(offer));
  Play("Maren");
  // She gets enough gold for the purchase, so that a refusal can't come from an empty purse.
  Arrange([](server::World& world, server::HeroRecord& hero) { server::AddGold(world, hero, kDear); });
  Search({kPotion}, 2);
  // Searched for by its price, since the inhabitants may offer the same potion for less.
  const auto listing = *std::ranges::find(market().buy_itemlist, kDear, &DBGame_tb_player_auction::price);
  // The offer was open when she found it and has run out when she buys, so her gold must stay as
  // it is.
  SkipTime(3 * server::kDay);
  const int64_t gold = hero().gold;
  Buy(listing, 1);
  EXPECT_EQ(hero().gold, gold);
}

TEST_F(ShopCommands, NobodyPaysADearerPieceThanHeHasSeen) {
  constexpr int32_t kRune = 7003;
  Offer(kRune, 5, 5000);
  Play("Maren");
  Search({kRune}, 2);
  const auto seen = market().buy_itemlist.at(0);
  ASSERT_EQ(seen->price, 5000);

  Play("Aldric");
  // Sells four pieces directly on the server, so the listing that she has seen still says five for
  // 5000.
  local->Visit([&](server::World& world) { server::Sell(world, seen->id, *world.Heroes().front(), 4); });
  // The last piece now costs 5000 by itself. The sum is the one she has seen, but she expects to
  // pay 1000 for a piece, so the purchase must be refused.
  EXPECT_TRUE(Hear<bool>([&](auto done) { Market_ModifyItemPrice(seen->id, 1, 5000, done); }));
  Play("Maren");
  const int64_t gold = hero().gold;
  Buy(seen, 1);
  EXPECT_EQ(hero().gold, gold) << "one for the price of five";
}

TEST_F(ShopCommands, APriceIsTheSameAfterOthersHaveBoughtSomeOfThePieces) {
  constexpr int32_t kRune = 7003;
  Give(kRune, 8);
  Offer(kRune, 8, 8000);
  Play("Maren");
  Search({kRune}, 2);
  const auto seen = market().buy_itemlist.at(0);
  const auto sell = [&](int32_t pieces) {
    local->Visit([&](server::World& world) { server::Sell(world, seen->id, *world.Heroes().front(), pieces); });
  };
  const int64_t gold = hero().gold;
  // In each round one piece is sold behind her back before she buys one herself. The price of a
  // piece stays 1000, so her outdated number of pieces must not stop her.
  for (int32_t bought = 1; bought <= 2; ++bought) {
    sell(1);
    Buy(seen, 1);
    EXPECT_EQ(hero().gold, gold - bought * 1000);
  }
  // Four are left, and she still sees six. Eight would now cost as much as those did, and four as much as three.
  Play("Aldric");
  // At 750 each, eight pieces come to 6000, which is what she sees for her six, and four come to
  // 3000, which is what she sees for three. Sums alone would not reveal the change; the price of a
  // piece does.
  EXPECT_TRUE(Hear<bool>([&](auto done) { Market_ModifyItemPrice(seen->id, 4, 4 * 750, done); }));
  sell(1);
  Play("Maren");
  for (const int32_t pieces : {6, 3}) Buy(seen, pieces);
  EXPECT_EQ(hero().gold, gold - 2000) << "it has changed";
}

TEST_F(ShopCommands, InhabitantsBuyWhatIsCheap) {
  Offer(kPotion, 10, 1000);
  // Ten potions at 100 each find a buyer within the hour, while ten at 10,000 each stay on the
  // stall.
  Offer(kPotion, 10, 100'000);
  SkipTime(server::kHour);
  Hear<bool>([](auto done) { Market_GetMyItemList(0, 20, done); });
  Hear<bool>([](auto done) { Market_GetMySoldItemList(0, 20, done); });
  EXPECT_EQ(market().sell_itemlist.size(), 1u);
  hero().gold += Hear<int64_t>([](auto done) { Market_GetPayments(market().sold_itemlist.at(0), done); });
  // The list is not loaded again here: the payment itself must take the entry out of the client's
  // list.
  EXPECT_TRUE(market().sold_itemlist.empty());
  Hear<bool>([](auto done) { GetAuctionLogs(0, 6, done); });
  EXPECT_EQ(market().logs.at(0)->price, 1000);
}

TEST_F(ShopCommands, TheRouletteTurnsAfterItsPause) {
  // A turn has two steps: the spin settles the prize and the second request hands it out. The
  // prize can be taken once, and a new spin has to wait for the pause.
  const auto spin = [](auto done) { Roulette_ClaimGift(false, done); };
  const auto take = [](auto done) { Roulette_GetGift(false, done); };
  EXPECT_TRUE(Hear<bool>(spin));
  EXPECT_TRUE(Hear<bool>(take));
  EXPECT_FALSE(Hear<bool>(take));
  EXPECT_FALSE(Hear<bool>(spin));
  EXPECT_EQ(hero().roulette->total_claim_count, 1);
  EXPECT_GT(hero().roulette->remain_nexttime, 0);

  const auto letters = [&] {
    Hear<bool>([](auto done) { GetPlayerMail(done); });
    return hero().mails.size();
  };
  const size_t before = letters();
  // Neither of these prizes is taken. The second spin sends the prize of the first by mail, while
  // its own is still waiting, so two spins make one letter.
  for (int32_t spins = 0; spins < 2; ++spins) {
    SkipTime(server::kHour);
    EXPECT_TRUE(Hear<bool>(spin));
  }
  EXPECT_EQ(letters(), before + 1) << "the prize of a wheel that nobody saw stop is sent with the next spin";
}

}  // namespace
