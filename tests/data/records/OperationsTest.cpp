/*
 * Feeds small replies and hand-made table rows to the records and checks the values they work out.
 * Some records take names and ratios from global tables, so a test adds the rows it needs before
 * it asks and clears those tables before it ends. The game's own tables are not read here, which
 * keeps the expected numbers independent of the content.
 */
#include "data/records/ItemOptions.h"
#include "data/records/RetrieveQueue.h"
#include "engine/core/Engine.h"
#include "records/Account.h"
#include "records/Guild.h"
#include "records/Item.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "records/Quest.h"
#include "records/Stage.h"
#include "tables/Character.h"
#include "tables/Text.h"
#include "tables/World.h"

namespace {

using engine::ValueList;
using engine::ValueMap;

// The row lands in the global Table_String and stays there until the caller clears it.
void AddText(int32_t key, const char* text) {
  Table_String::Values row;
  row._key = key;
  row._english = text;
  Table_String::Add(row);
}

TEST(Account, SpendsWhatWasGivenFirst) {
  const ValueMap reply{{"user_cash", 100}, {"user_cash_bonus", 30}, {"user_outgoings", 5}};
  // The bonus goes first: 50 takes all 30 of it and 20 of the 100, leaving 80. There is no floor,
  // so 200 ends at 100 - 170 = -70.
  for (const auto& [amount, cash, bonus] : {std::array{20, 100, 10}, {30, 100, 0}, {50, 80, 0}, {200, -70, 0}}) {
    DBGame_tb_account account(&reply);
    account.UseCash_ClientOnly(amount);
    EXPECT_EQ(account.user_cash, cash) << amount;
    EXPECT_EQ(account.user_cash_bonus, bonus) << amount;
  }
  const ValueMap old{{"user_outgoings", 5}};
  EXPECT_EQ(DBGame_tb_account(&old).Cash(), 5);
}

TEST(ItemOption, CopiesHaveTheirOwnLists) {
  const DBGame_tb_item_option option(R"({"att_min_phy": 5, "options": [{"value": 3}], "runes": []})");
  EXPECT_EQ(option.att_min_phy, 5);
  DBGame_tb_item_option copy(option);
  // Growing the copy's list must not show in the original, yet the elements in both lists are the
  // same objects.
  copy.options->options.push_back(nullptr);
  EXPECT_EQ(option.options->options.size(), 1u);
  EXPECT_EQ(copy.options->options[0], option.options->options[0]);
  EXPECT_EQ(copy.runes, option.runes);
  for (const char* rubbish : {"", "  ", "[1]", "{", "5"}) {
    EXPECT_EQ(DBGame_tb_item_option(rubbish).options, nullptr) << rubbish;
  }
}

TEST(GuildNews, PutsNamesIntoItsLine) {
  AddText(2230, "{0} lit the lamps");
  AddText(2231, "{0} gave {1}");
  AddText(2235, "a box");
  // A name goes in as plain text: a word joiner after "<" keeps it from forming a tag, and a "{1}"
  // inside it is not filled. News that cannot be parsed leaves the gaps empty.
  for (const auto& [type, news, line] : {
           std::tuple{40, R"({"member_name": "<size=99>Aria"})", "<\u2060size=99>Aria lit the lamps"},
           {30, R"({"member_name": "Aria {1}", "point": 20})", "Aria {1} gave 20"},
           {30, "rubbish", " gave "},
           {100, "", "a box"},
           {11, "{}", ""},
       }) {
    const ValueMap reply{{"news_type", type}, {"news", news}};
    EXPECT_EQ(DBGame_tb_guild_news(&reply).GetNews(), line) << type;
  }
  Table_String::Clear();
}

TEST(RetrieveQueue, AsksOncePerPlayer) {
  RetrieveQueue queue;
  std::vector<int32_t> asked;
  // Player 7 is inserted in all eight passes but asked for only twice; 8, inserted once, comes in
  // between.
  for (int pass = 0; pass < 8; ++pass) {
    queue.Insert(7);
    if (pass == 1) queue.Insert(8);
    queue.Pass([&](int32_t player_id) { asked.push_back(player_id); });
  }
  EXPECT_EQ(asked, (std::vector<int32_t>{7, 8, 7}));
}

TEST(Records, SmallOperations) {
  engine::Engine engine;
  Table_PlayerUpgrade_Effect::Values effect;
  effect._key = 3;
  effect._ratio = 0.025f;
  Table_PlayerUpgrade_Effect::Add(effect);
  // value3 works with the ratio of row 3: 4 * 0.025 = 0.1. The total of 4 shows that "abc" counts
  // as 0 and that level_gold is not added.
  const ValueMap bought{{"value3", 4}, {"value1", "abc"}, {"level_gold", 90}};
  const DBGame_tb_player_upgrade upgrade(&bought);
  EXPECT_FLOAT_EQ(upgrade.OfflineRewardUp(), 0.1f);
  EXPECT_EQ(upgrade.MoveSpeedUp(), 0);
  EXPECT_EQ(upgrade.GetTotalLevel(), 4);
  Table_PlayerUpgrade_Effect::Clear();

  DBGame_tb_player_tomb_raider tomb;
  // Levels go in groups of ten, so 30 still belongs to the group from 21 and 35 to the one from
  // 31; 0 falls back to 1.
  for (const auto& [level, start] : {std::pair{0, 1}, {1, 1}, {10, 1}, {11, 11}, {30, 21}, {35, 31}}) {
    tomb.max_level = level;
    EXPECT_EQ(tomb.GetStartLevelInMaxGroup(), start) << level;
  }

  AddText(500, "Wickhollow");
  Table_World::Values region;
  region._key = 10000;
  region._name = 500;
  Table_World::Add(region);
  DBGame_tb_player_friend friend_;
  EXPECT_EQ(friend_.GetRegionName(), "");
  friend_.region_id = 10000;
  friend_.is_online = true;
  EXPECT_EQ(friend_.GetRegionName(), "Wickhollow");
  EXPECT_EQ(friend_.WithoutPlace()->region_id, 0);
  EXPECT_TRUE(friend_.WithoutPlace()->is_online);
  Table_World::Clear();
  Table_String::Clear();

  engine.clock.SetWallClock(1'000'000'000'000, 0);
  const ValueMap sent{{"remain_seconds", 600}};
  const DBGame_tb_player_buff buff(&sent);
  engine.Advance(10);
  EXPECT_EQ(buff.endTime, 600);
  // Renewed counts the 600 seconds afresh from the present, ten seconds later, and leaves the buff
  // itself alone.
  EXPECT_EQ(buff.Renewed()->endTime, 610);

  const auto dungeon = DBGame_tb_player_dungeon::GetTestData();
  EXPECT_EQ(dungeon->Monsters().size(), 23u);
  EXPECT_EQ(dungeon->MapObjects().at(0)->items.at(0)->id, 1201);
  dungeon->boss = "rubbish";
  EXPECT_TRUE(dungeon->Boss().empty());
}

}  // namespace
