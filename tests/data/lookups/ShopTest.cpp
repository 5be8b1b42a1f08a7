/*
 * Checks shop products, the prize wheel, rank bands, market fees and guild supplies. Each test
 * clears the tables it fills, adds a few rows with gaps or odd values, and compares the keys,
 * texts or states that come back. The rank band test needs no table, since its rows are passed in
 * directly.
 */
#include "data/lookups/CashShop.h"
#include "data/lookups/Guild.h"
#include "data/lookups/RankRewards.h"
#include "tables/Text.h"
#include "tests/data/lookups/Keys.h"

namespace {

TEST(CashShop, FindsProductsByTheirNameInTheStore) {
  Table_CashShop_Basic_Gold::Clear();
  Table_CashShop_Basic_Soul::Clear();
  Table_CashShop_Package::Clear();
  Table_CashShop_Basic_Gold::Add({._key = 1, ._product_id = "gold_1", ._price_soul = 10});
  Table_CashShop_Basic_Gold::Add({._key = 2, ._product_id = "gold_2"});
  Table_CashShop_Basic_Soul::Add({._key = 3, ._product_id = "soul_1", ._price_cash = 5});
  Table_CashShop_Basic_Soul::Add({._key = 4, ._product_id = "soul_2", ._price_soul = 5});
  Table_CashShop_Package::Add({._key = 5, ._product_id = "gold_1", ._price_cash = 5});
  Table_CashShop_Package::Add({._key = 6, ._product_id = "package_1"});
  // The name gold_1 stands in both the gold table and the package table; the basic product wins.
  // Names are compared with case, so Gold_1 finds nothing.
  EXPECT_EQ(FindProduct("gold_1")->basic->_key, 1);
  EXPECT_EQ(FindProduct("package_1")->sale->_key, 6);
  EXPECT_EQ(FindProduct("package_1")->section, ShopSection::Package);
  EXPECT_FALSE(FindProduct("Gold_1"));
  // A section leaves out products that lack the right price. Gold is bought with soul, so 2 drops
  // out for having none, and soul is bought with cash, so 4 drops out although it has a soul
  // price.
  EXPECT_EQ(Keys(ProductsOfSection(ShopSection::Gold)), std::vector{1});
  EXPECT_EQ(Keys(ProductsOfSection(ShopSection::Soul)), std::vector{3});
  // The store list holds what costs cash, basic products before packages. Here gold_1 comes from
  // the package, as the basic product of that name has no cash price.
  EXPECT_EQ(StoreProducts(), (std::vector<std::string>{"soul_1", "gold_1"}));
}

TEST(CashShop, TheWheelHasSixPrizesASpin) {
  Table_Roulette::Clear();
  // Integer division gives keys 1 to 6 the count 0, 7 to 12 the count 1, and so on up to 4.
  for (int32_t key = 1; key <= 30; ++key) Table_Roulette::Add({._key = key, ._claim_count = (key - 1) / 6});
  EXPECT_EQ(RoulettePrizes(1).front()->_key, 7);
  // No row has count 5, so after the last spin the last six prizes stay on show, even though no
  // spin is left.
  EXPECT_EQ(RoulettePrizes(5).back()->_key, 30);
  EXPECT_TRUE(CanSpinRoulette(4));
  EXPECT_FALSE(CanSpinRoulette(5));
}

TEST(RankRewards, NameTheirBand) {
  struct Case {
    RankRewardRow row;
    const char* text;
  };
  // A maximum not above the minimum names a single rank. Ratios become percentages, and a lower
  // bound above 0 is shown one higher so that bands do not overlap: 0.1 reads 11%. A ratio above 1
  // stops at 100%, and a minimum alone gives no text.
  for (const Case& test : {Case{{._rank_min = 1, ._rank_max = 1}, "1"},
                           {{._rank_min = 10, ._rank_max = 5}, "10"},
                           {{._rank_min = 1000, ._rank_max = 5000}, "1,000 ~ 5,000"},
                           {{._rank_ratio_max = 0.1f}, "0% ~ 10%"},
                           {{._rank_ratio_min = 0.1f, ._rank_ratio_max = 0.3f}, "11% ~ 30%"},
                           {{._rank_ratio_min = 0.5f, ._rank_ratio_max = 2}, "51% ~ 100%"},
                           {{._rank_min = 3}, ""}}) {
    EXPECT_EQ(RankBandText(test.row), test.text);
  }
}

TEST(Guild, SkillsLowerTheMarketFee) {
  Table_Guild_GuildSkill::Clear();
  Table_String::Clear();
  Table_String::Add({._key = 1, ._english = "{0} %"});
  Table_Guild_GuildSkill::Add({._key = 1, ._description_key = 1, ._value = 0.01f});
  Table_Guild_GuildSkill::Add({._key = 4, ._description_key = 1, ._value = 0.02f});
  // The fee is 10% less one point per skill level. A tenth of 1005 is 100.5, which goes to 100. At
  // level 3 the fee is 7%, and at level 10 it is gone.
  EXPECT_EQ(MarketFeeOf(1005, 0).gold, 100) << "a half goes to the even number";
  EXPECT_EQ(MarketFeeOf(10'000'000'000, 3).gold, 700'000'000);
  EXPECT_EQ(MarketFeeOf(10'000'000'000, 10).gold, 0);
  EXPECT_EQ(MarketFeeOf(1, 3).percent, 7);
  EXPECT_EQ(GuildSkillText(*Table_Guild_GuildSkill::GetItem(1), 3), "7 %");
  // Skill 1 describes the fee that remains, 10 - 3 = 7. At level 0 it shows what the first level
  // would bring, hence 9 and not 10. Skill 4 shows its plain effect, 3 * 2%.
  EXPECT_EQ(GuildSkillText(*Table_Guild_GuildSkill::GetItem(1), 0), "9 %");
  EXPECT_EQ(GuildSkillText(*Table_Guild_GuildSkill::GetItem(4), 3), "6 %");
}

TEST(Guild, SuppliesAreCollectedAndTaken) {
  Table_Guild_SupplyBox_ItemCount::Clear();
  Table_Guild_SupplyBox_ItemCount::Add({._key = 1, ._need_guild_point = 100, ._need_guild_level = 2});
  // The order of the checks shows here: a guild level below 2 locks the box even when the third
  // argument says it was taken. That argument is 1 for taken and 0 for not taken, and -1 also
  // locks.
  EXPECT_EQ(StateOfSupply(1, 1, 1, 100, 10), SupplyState::Locked);
  EXPECT_EQ(StateOfSupply(1, 2, -1, 100, 10), SupplyState::Locked);
  EXPECT_EQ(StateOfSupply(1, 2, 1, 0, 10), SupplyState::Taken);
  EXPECT_EQ(StateOfSupply(1, 2, 0, 99, 10), SupplyState::Collecting);
  // Enough guild points do not suffice; with 0 as the last argument the box is still collecting. A
  // box without a row, like 2, is locked.
  EXPECT_EQ(StateOfSupply(1, 2, 0, 100, 0), SupplyState::Collecting);
  EXPECT_EQ(StateOfSupply(1, 2, 0, 100, 10), SupplyState::Ready);
  EXPECT_EQ(StateOfSupply(2, 2, 0, 100, 10), SupplyState::Locked);
}

}  // namespace
