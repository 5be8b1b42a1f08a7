/*
 * Turns made-up server replies, given as ValueMaps, into records and checks what comes out, then
 * writes records back with ToMap and reads them again. The record constructors take a pointer to
 * the reply; the player's also takes a flag that changes what an unreadable part becomes. Early
 * tests feed in odd values, damaged parts and missing keys, later ones check special keys, round
 * trips and freshly made records. Several tests compare whole maps, so a field that is read but
 * not written, or the reverse, shows up there.
 */
#include "data/records/ItemOptions.h"
#include "data/records/NewRecords.h"
#include "data/records/RecordReader.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "enums/Combat.h"
#include "records/Account.h"
#include "records/Channel.h"
#include "records/Guild.h"
#include "records/Item.h"
#include "records/Mail.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "records/Quest.h"
#include "records/Shop.h"
#include "records/Stage.h"

namespace {

using engine::Value;
using engine::ValueList;
using engine::ValueMap;

// One value is put under four keys of different kinds, so each row shows how the same input reads
// as a number, as a flag that wants exactly 1, as a flag that takes any number but 0, and as text.
// For " 42 " these are 42, false, true and the text with its blanks kept.
TEST(RecordReader, ReadsLeniently) {
  struct Case {
    Value value;
    int32_t number;
    bool is_one, is_set;
    const char* text;
  };
  // Anything that is not a whole number within int32_t reads as 0. 2147483648 is one above the
  // largest int32_t and gives 0 instead of wrapping to a negative number, while its text form
  // keeps all digits.
  const Case cases[] = {
      {1, 1, true, true, "1"},
      {2, 2, false, true, "2"},
      {" 42 ", 42, false, true, " 42 "},
      {"-7", -7, false, true, "-7"},
      {12.5, 0, false, false, "12.5"},
      {"1e3", 0, false, false, "1e3"},
      {int64_t{2147483648}, 0, false, false, "2147483648"},
      {true, 0, false, false, "True"},
      {ValueList{1}, 0, false, false, ""},
  };
  for (const Case& c : cases) {
    const ValueMap reply{{"id", c.value}, {"is_begin", c.value}, {"vested", c.value}, {"name", c.value}};
    EXPECT_EQ(DBGame_tb_player_npcquest(&reply).id, c.number) << c.text;
    EXPECT_EQ(DBGame_tb_player_npcquest(&reply).is_begin, c.is_one) << c.text;
    EXPECT_EQ(DBGame_tb_player_equipment(&reply).vested, c.is_set) << c.text;
    EXPECT_EQ(DBGame_tb_player_stage_monster(&reply).name, c.text);
  }
  // A null level reads as 0 and a number sent as text is parsed. 0.25 has an exact float form, so
  // plain equality works. A custom_hp of -250 comes out as 0, and gold needs 64 bits because
  // 5000000000 does not fit in 32.
  const ValueMap nothing{{"level", Value()}, {"progress", "0.25"}, {"custom_hp", -250}, {"gold", "5000000000"}};
  EXPECT_EQ(DBGame_tb_player_stat(&nothing).level, 0);
  EXPECT_EQ(DBGame_tb_player_npcquest(&nothing).progress, 0.25f);
  EXPECT_EQ(DBGame_tb_raid(&nothing).custom_hp, 0);
  EXPECT_EQ(DBGame_tb_player(&nothing).gold, 5'000'000'000);
}

TEST(RecordReader, BadPartsCostOnlyThemselves) {
  engine::Engine engine;
  // The inventory has four entries but three keys: both rows with id 3 share one place, the row
  // with id 4 lacks its item_id and still counts, and the bare 7 takes a place too.
  const ValueMap reply{
      {"name", "Aria"},
      {"skills", "none"},
      {"tutorial", 5},
      {"inventory",
       ValueList{ValueMap{{"id", 3}, {"item_id", 10}}, ValueMap{{"id", 4}}, 7, ValueMap{{"id", 3}, {"item_id", 11}}}},
      {"stat", ValueList{}},
      {"inapp_limit_chatacter", ValueList{ValueMap{{"product_id", "pass_1"}}}},
      {"class", 2},
  };
  const DBGame_tb_player player(&reply);
  EXPECT_EQ(player.name, "Aria");
  EXPECT_EQ(player.player_class, 2);
  EXPECT_TRUE(player.skills.empty());
  EXPECT_TRUE(player.tutorial.empty());
  ASSERT_EQ(player.inventory.size(), 3u);
  EXPECT_EQ(player.inventory.begin()->first, 3);
  EXPECT_EQ(player.inventory.Find(3)->item_id, 11) << "the later of two stays, in the first one's place";
  // An empty list where a map belongs still gives a stat record with its starting values, so
  // callers can follow the pointer.
  EXPECT_EQ(player.stat->level, 0);
  // The reply spells this key "chatacter" while the field is spelt differently, so the key in the
  // reader has to keep the reply's spelling.
  EXPECT_EQ(player.inapp_limit_character.at(0)->product_id, "pass_1");
  // The reply has no admob_goldbox, yet the record exists and its time is the largest int32_t.
  EXPECT_EQ(player.admob_goldbox->remain_time, INT32_MAX);

  // The flag decides what the unreadable tutorial, sent as 5, becomes: fifty ones with it, an
  // empty list without it. A player built from no reply at all starts with fifty zeros.
  const DBGame_tb_player checked(&reply, true);
  EXPECT_EQ(checked.tutorial, std::vector<int32_t>(50, 1));
  EXPECT_EQ(DBGame_tb_player().tutorial, std::vector<int32_t>(50, 0));
  // A null reply fills in nothing, unlike a reply that merely lacks a usable stat.
  EXPECT_EQ(DBGame_tb_player(nullptr).stat, nullptr);
}

// Puts the value in the place of every part of the reply, one after the other.
void Spoil(ValueMap& reply, const Value& bad, const std::function<void()>& read) {
  // Walks over a copy because the reply is changed inside the loop; key and part then refer to the
  // copy and stay intact while the original is spoiled.
  for (const auto& [key, part] : ValueMap(reply)) {
    reply[key] = bad;
    read();
    // The good part goes back before going deeper, so just one place is bad at each read.
    reply[key] = part;
    // Looked up anew, since the value under this key has just been replaced. Of a list only the
    // first element is entered; the other rows stay whole.
    ValueList* list = reply.Find(key)->List();
    Value& first = list && !list->empty() ? list->front() : *reply.Find(key);
    if (first.Map()) Spoil(*first.Map(), bad, read);
  }
}

TEST(RecordReader, NothingThatComesEndsTheGame) {
  engine::Engine engine;
  engine::SetLogLevel(engine::LogLevel::Off);
  ValueMap reply = MakeNewHero(7, "Aria", EClass::Wizard)->ToMap();
  // Spoil enters the first row only, so the second stands for a good neighbour of a broken one.
  reply.Find("inventory")->List()->resize(2);
  // A new hero belongs to no guild, so a guild with one member is added by hand to let Spoil reach
  // those records as well.
  ValueMap guild = DBGame_GuildInfo().ToMap();
  guild["members"] = ValueList{DBGame_tb_guild_member().ToMap()};
  reply["guild_info"] = std::move(guild);
  // Counted after guild_info is added. Whatever is spoiled, the player has to write this same
  // number of fields.
  const size_t fields = reply.size();
  // Holds a well-shaped but impossible date, integers beyond 32 and beyond signed 64 bits, doubles
  // that fit no integer, and containers of the wrong kind.
  const Value kRubbish[] = {"text",
                            "9999-99-99 99:99:99",
                            INT64_MAX,
                            INT64_MIN,
                            UINT64_MAX,
                            NAN,
                            1e300,
                            ValueList{Value(), 1, "x", 2.5},
                            ValueMap{{"id", ValueList{}}},
                            engine::Bytes{},
                            true};
  for (const Value& bad : kRubbish) {
    // The lambda holds the reply by reference and Spoil edits it in place, so each call reads the
    // whole player with the current bad part, however deep it lies.
    Spoil(reply, bad, [&] { EXPECT_EQ(DBGame_tb_player(&reply, true).ToMap().size(), fields); });
  }
  engine::SetLogLevel(engine::LogLevel::Info);
}

TEST(RecordReader, RulesAndScreensFindWhatAReplyOrAnOldWorldLeavesOut) {
  engine::Engine engine;
  // Where one of these is missing, rules and screens know what that means.
  const std::set<std::string_view> may_lack{"tickets",          "attendance_reward", "attendance_reward_loop",
                                            "attendance_event", "roulette",          "pass_right"};
  const ValueMap whole = MakeNewHero(7, "Aria", EClass::Wizard)->ToMap();
  for (const auto& [key, part] : whole) {
    ValueMap rest = whole;
    rest.Remove(key);
    // One key is taken out at a time. If it is there again after reading and writing, the reader
    // filled it in. The two checks together keep may_lack exact: a key must be either filled in or
    // listed, and not both.
    const bool is_filled_in = DBGame_tb_player(&rest).ToMap().Contains(key);
    EXPECT_TRUE(is_filled_in || may_lack.contains(key)) << key << ": name it in FillIn in Player.cpp, or in may_lack";
    EXPECT_FALSE(is_filled_in && may_lack.contains(key)) << key << " is never missing: may_lack is wrong";
  }
}

TEST(Records, SpecialReadings) {
  engine::Engine engine;
  engine.Advance(0.1);
  // Keys and texts differ from the field names: "mana" fills mp, "fixed" fills fixedStatus, and
  // "Acient", spelt just so, means Ego.
  const ValueMap option{{"mana", 15},
                        {"rarity", "Acient"},
                        {"fixed", 1},
                        {"runes", ValueList{ValueMap{{"rune", 7003}}, ValueMap{{"rune", 7017}}}}};
  const DBGame_tb_item_option read(&option);
  EXPECT_EQ(read.mp, 15);
  EXPECT_EQ(read.fixedStatus, 1);
  EXPECT_EQ(read.rarity, EEquipRarity::Ego);
  EXPECT_TRUE(read.is_sealed) << "an item is sealed unless its options say otherwise";
  EXPECT_EQ(read.runes->Cost(), 16);
  EXPECT_TRUE(read.runes->HasRune(7017));
  // An empty map counts as no options at all, so the item is not sealed, while a map with some
  // keys but none about sealing gives a sealed one.
  const ValueMap empty;
  EXPECT_FALSE(DBGame_tb_item_option(&empty).is_sealed);
  EXPECT_EQ(DBGame_tb_item_option(&empty).options, nullptr);

  // With both ids present the account wins, and receiver_id is taken from it.
  const ValueMap mail{{"account_id", 10}, {"player_id", 20}};
  EXPECT_TRUE(DBGame_tb_mail(&mail).is_account_mail);
  EXPECT_EQ(DBGame_tb_mail(&mail).receiver_id, 10);

  // A null slot becomes 0 and keeps its place, so slot5 stays at index 4.
  const ValueMap slots{{"slot1", 1}, {"slot2", 2}, {"slot3", 3}, {"slot4", Value()}, {"slot5", 5}};
  EXPECT_EQ(DBGame_tb_player_skill_quickslot(&slots).slots, (std::vector<int32_t>{1, 2, 3, 0, 5}));

  // One day after the epoch is 24 * 3600 = 86400 seconds, which holds when the text is taken as
  // UTC.
  const ValueMap listing{{"date_start", "1970-01-02 00:00:00"}};
  EXPECT_EQ(DBGame_tb_player_auction(&listing).date_start, 86400);

  // supplydepot comes as a list with one map in it and is read as a single record. The empty news
  // list must not be logged as missing data.
  const ValueMap guild{{"supplydepot", ValueList{ValueMap{{"supply3_guildpoint", 30}}}}, {"news", ValueList{}}};
  engine::LogCapture log;
  EXPECT_EQ(DBGame_GuildInfo(&guild).supplydepot->supply3_guildpoint, 30);
  EXPECT_FALSE(log.Contains("NO DATA"));
}

TEST(Records, WhatIsWrittenIsReadAgain) {
  engine::Engine engine;
  DBGame_tb_player player;
  player.id = 77;
  player.name = "Aria";
  player.redsoulstone = 3'000'000'000;
  player.stat->exp = 12;
  player.friends.Set(5, std::make_shared<DBGame_tb_player_friend>());
  player.friends.Find(5)->friend_id = 5;
  player.today_quest = std::make_shared<DBGame_tb_player_quest>();
  player.today_quest->quest[2] = 4;
  auto item = std::make_shared<DBGame_tb_player_equipment>();
  item->id = 1;
  item->item_options = std::make_shared<DBGame_tb_item_option>();
  item->item_options->rarity = EEquipRarity::Epic;
  player.equipment.Set(1, item);

  const ValueMap reply = player.ToMap();
  const DBGame_tb_player again(&reply);
  EXPECT_EQ(again.name, "Aria");
  EXPECT_EQ(again.redsoulstone, 3'000'000'000);
  EXPECT_EQ(again.stat->exp, 12);
  EXPECT_EQ(again.today_quest->quest[2], 4);
  // The backup was not set on the player above; after reading it holds the same quest numbers as
  // today_quest.
  EXPECT_EQ(again.today_quest_backup->quest[2], 4);
  EXPECT_EQ(again.equipment.Find(1)->item_options->rarity, EEquipRarity::Epic);
  EXPECT_FALSE(again.equipment.Find(1)->item_options->is_sealed);
  EXPECT_TRUE(again.friends.Find(5));
  EXPECT_EQ(DBGame_tb_player(&reply).ToMap(), again.ToMap());
}

TEST(NewRecords, AnswerLikeTheServers) {
  engine::Engine engine;
  ValueMap reply = MakeNewHero(7, "Aria", EClass::Wizard)->ToMap();
  EXPECT_FALSE(reply.Contains("guild_info") || reply.Contains("guild_member"));
  // Capturing starts once the hero is made, so only lines logged by the read count. The message
  // calls front() on the lines only when the check fails, and then there is at least one.
  const engine::LogCapture log;
  const DBGame_tb_player hero(&reply, true);
  EXPECT_TRUE(log.Lines().empty()) << log.Lines().front();
  // Equal maps mean that a new hero already has all the reader would fill in, and that reading
  // loses nothing.
  EXPECT_EQ(hero.ToMap(), reply);
  EXPECT_EQ(hero.inventory.begin()->second->item_id, 1003001);

  const ValueMap account = MakeNewAccount("me")->ToMap();
  EXPECT_EQ(DBGame_tb_account(&account).unique_id, "me");

  const auto servers = MakeServers("127.0.0.1", 8080);
  DBCMS read;
  EXPECT_TRUE(read.ReadConfigs(servers->ConfigsReply()));
  EXPECT_EQ(read.Config("cashshop"), "true");
  EXPECT_TRUE(read.ReadServers(servers->ServersReply()));
  EXPECT_EQ(read.servers->api_servers.at(0)->port, 8080);
  // A server entry without any fields makes the read fail, and no server groups are left behind.
  EXPECT_FALSE(read.ReadServers({{"api_servers", ValueList{ValueMap{}}}}));
  EXPECT_TRUE(read.server_groups.empty());
}

}  // namespace
