/*
 * Checks how ItemTool turns records, JSON and network messages into equipment, and how it words
 * and compares options. The expected numbers follow from the rows of ItemRows: a stat is scaled by
 * its condition, raised by its reinforcement and then multiplied by 1.5 if the item is cursed.
 * Most tests are tables of cases that feed one input and read one field, so a new rule usually
 * needs just another row.
 */
#include "engine/text/Markup.h"
#include "engine/value/Json.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "tests/game/items/ItemRows.h"

namespace {

using ItemModel = ItemRows;
using enum EEquipOption;

// With condition 7 and level 5, an attack of 100 becomes 100 * 1.25 + 20 = 145, and a curse makes
// that 217.5. Halves go to the even neighbour, so 217.5 gives 218 while 3 * 1.5 = 4.5 gives 4. Two
// cursing runes on a cursed sword still multiply once: 150, not 225 or more.
TEST_F(ItemModel, StatsFollowFromTheRecord) {
  const struct {
    const char* what;
    int32_t key;
    const char* record;
    // A pointer to member lets one table check different fields of EquipInfo.
    int32_t EquipInfo::*field;
    int32_t expected;
  } kCases[] = {
      {"condition, then reinforcement", kSword, R"({"att_min_phy":100,"status":7,"reinforce_level":5})",
       &EquipInfo::_att_min_phy, 145},
      {"the roll is kept", kSword, R"({"att_min_phy":100,"status":7,"reinforce_level":5})",
       &EquipInfo::_att_min_phy_WhenStarted, 100},
      {"217.5 goes to the even", kSword, R"({"att_min_phy":100,"status":7,"reinforce_level":5,"cursed":1})",
       &EquipInfo::_att_min_phy, 218},
      {"so does 4.5", kSword, R"({"att_min_phy":3,"cursed":1})", &EquipInfo::_att_min_phy, 4},
      {"level 0 adds nothing", kSword, R"({"att_min_phy":100})", &EquipInfo::_att_min_phy, 100},
      {"nothing stays nothing", kSword, R"({"reinforce_level":5})", &EquipInfo::_att_min_mag, 0},
      {"a weapon's condition spares its defence", kSword, R"({"def_phy":100,"status":7})", &EquipInfo::_def_phy, 100},
      {"armour's does not", kHelm, R"({"def_phy":100,"status":7,"reinforce_level":5})", &EquipInfo::_def_phy, 129},
      {"armour gains no HP", kHelm, R"({"hp":100,"reinforce_level":5})", &EquipInfo::_hp, 100},
      {"an accessory does", kRing, R"({"hp":100,"status":7,"reinforce_level":5})", &EquipInfo::_hp, 103},
      {"a rune curses", kSword, R"({"runes":[{"rune":7017}]})", &EquipInfo::_cursed, 2},
      {"once", kSword, R"({"att_min_phy":100,"cursed":1,"runes":[{"rune":7017},{"rune":7012}]})",
       &EquipInfo::_att_min_phy, 150},
      {"room for runes by rarity", kSword, R"({"rarity":"Legend"})", &EquipInfo::_rune_cost, 8},
      {"none beyond legends", kSword, R"({"rarity":"Acient"})", &EquipInfo::_rune_cost, 0},
      {"unless the record says so", kSword, R"({"rarity":"Rare","rune_cost":9})", &EquipInfo::_rune_cost, 9},
  };
  for (const auto& each : kCases) EXPECT_EQ((*Make(each.key, each.record)).*each.field, each.expected) << each.what;

  // The same record gives 218 above, where the JSON names no runes either. Only the null list
  // differs, and it leaves the stat at 145.
  const auto without_runes = Record(R"({"att_min_phy":100,"status":7,"reinforce_level":5,"cursed":1})");
  without_runes->runes = nullptr;
  EXPECT_EQ(ItemTool::CreateEquip(kSword, without_runes)->_att_min_phy, 145)
      << "the curse comes with the list of runes";
}

TEST_F(ItemModel, OptionsGrowAndDifferInTheirScale) {
  // The _effect_stats of 2 at level 3 is counted in the unit of the option: Str is kept in
  // thousandths and gains 2000, Accuracy in ones and gains 2. Hp does not grow.
  for (const auto& [option, start, reinforced] :
       {std::tuple{StrRate, 50, 53}, {Str, 2000, 4000}, {Accuracy, 50, 52}, {Hp, 7, 7}})
    EXPECT_EQ(ItemTool::CalculateReinforceOption(option, start, 3), reinforced) << int(option);
  // Both values are cut to whole units before they are subtracted. For Str 4999 and 1000 that is 4
  // - 1 = 3, given back as 3000; for StrRate 55 and 40 it is 5 - 4 = 1, given back as 10. Att
  // yields 0 whatever the values are.
  for (const auto& [option, first, second, difference] :
       {std::tuple{Str, 4999, 1000, 3000}, {StrRate, 55, 40, 10}, {CriChance, 7, 3, 4}, {Att, 9, 1, 0}})
    EXPECT_EQ(ItemTool::SubtractionOption(option, first, second), difference) << int(option);
}

// Runes of the same kind and option merge into one entry: the two 7004 runes with id 104 add up to
// 10 + 30 = 40 with a count of 2. Level 3 adds 3 for each merged rune, hence 46 there and 23 for
// the single one.
TEST_F(ItemModel, RunesAddUpAndAmplify) {
  const auto sword = Make(kSword, R"({"reinforce_level":3, "runes":[
      {"rune":7016,"value":50}, {"rune":7004,"id":104,"value":10}, {"rune":7015,"id":102,"value":97},
      {"rune":7004,"id":102,"value":20}, {"rune":7004,"id":104,"value":30}]})");
  std::vector<std::tuple<int32_t, EEquipOption, int32_t, int32_t, int32_t>> runes;
  for (const RuneOption& rune : sword->_rune_options)
    runes.emplace_back(rune._rune, rune._option, rune._valueWhenStarted, rune._value, rune._runeCount);
  // The result is ordered by rune and then by option, not by the record. The 7016 rune, though it
  // comes first in the record, lifts the 97 of 7015 to 150 and leaves the 7004 runes as they were.
  EXPECT_EQ(runes, (decltype(runes){{7004, StrRate, 20, 23, 1},
                                    {7004, DexRate, 40, 46, 2},
                                    {7015, StrRate, 150, 153, 1},
                                    {7016, None, 50, 50, 1}}));

  EXPECT_TRUE(Make(kSword, R"({"runes":[{"rune":7016,"value":50}]})")->HasRune(7016)) << "with nothing to amplify";
}

TEST_F(ItemModel, ACurseSparesWhatCraftingGaveAndIsNeverAppliedTwice) {
  const char* record =
      R"({"hp":10,"cursed":1,"options":[{"id":101,"value":1000},{"id":999,"value":1}],"produce_options":[{"id":101,"value":1000}]})";
  const auto ring = Make(kRing, record);
  // The item is already cursed when the same record is applied again. The values must start over
  // from the record: 10 gives 15 and 1000 gives 1500, where a second curse on top would give 2250
  // for the option. The crafted option keeps its 1000.
  ItemTool::ChangeItemOption(*ring, Record(record));
  ASSERT_EQ(ring->_options.size(), 1u) << "an option without a row is left out";
  EXPECT_EQ(std::tuple(ring->_hp, ring->_options[0]._value, ring->_produce_options[0]._value),
            std::tuple(15, 1500, 1000));

  const auto json =
      engine::ReadJson(R"({"key":33,"hp":10,"cursed":1,"options":[{"id":1,"value":1000}],"runes":[{"rune":7001}]})");
  // Here an option's id is its kind, so 1 is Str, whereas the record above names the key of a row,
  // 101.
  const auto told = ItemTool::GetEquipItem_ByJson(json->Map());
  EXPECT_EQ(std::tuple(told->_hp, told->_options[0]._option, told->_options[0]._value), std::tuple(15, Str, 1500));
}

TEST_F(ItemModel, WhatOthersWearIsReadByKindAndBounded) {
  PlayerEvent::PlayerEquipChanged message;
  // A message can name far more places than a hero has, so the result must stay small however many
  // entries arrive.
  for (int32_t place = 0; place < 1000; ++place) {
    PlayerEvent::EquipInfo& worn = *message.add_equips();
    worn.set_equip_slot_no(place);
    // Place 1 gets an apple, which is no equipment. The place stays in the map, but with a null
    // pointer that callers must expect.
    worn.mutable_item_info()->set_key(place == 1 ? kApple : kLegend);
  }
  PlayerEvent::ItemInfo& first = *message.mutable_equips(0)->mutable_item_info();
  first.set_reinforce_level(3);
  first.add_options()->set_id(static_cast<int32_t>(Luk));
  // A thousand equal runes of INT32_MAX would overflow a plain 32-bit sum. The merged value has to
  // stay positive.
  for (int32_t i = 0; i < 1000; ++i) {
    PlayerEvent::RuneItemOption& rune = *first.add_runes();
    rune.set_rune(7004), rune.set_id(static_cast<int32_t>(Str)), rune.set_value(INT32_MAX);
  }
  const EquipMap worn = ItemTool::ConvertToEquipInfos(message.equips());
  EXPECT_LE(worn.size(), 16u);
  EXPECT_EQ(worn.at(0)->_options.at(0)._option, Luk);
  EXPECT_GT(worn.at(0)->_rune_options.at(0)._value, 0);
  EXPECT_EQ(worn.at(1), nullptr);
}

// The kind of item decides which columns are used: a sword shows only the attack of 11, a helm
// only the defence of 12, and a ring the defence of 12 and the HP of 13, although each row holds
// all three.
TEST_F(ItemModel, PreviewsTakeTheTablesBest) {
  const auto preview = [](int32_t key) {
    return ItemTool::DefaultEquipItemInfo(std::make_shared<EquipInfo>(key), key);
  };
  for (const auto& [key, attack, defence, hp] : {std::tuple{kSword, 11, 0, 0}, {kHelm, 0, 12, 0}, {kRing, 0, 12, 13}})
    EXPECT_EQ(std::tuple(preview(key)->_att_min_phy, preview(key)->_def_phy_WhenStarted, preview(key)->_hp),
              std::tuple(attack, defence, hp));
  // A base row alone is not enough for a preview, and a key without any row makes no item.
  EXPECT_EQ(preview(kPants), nullptr);
  EXPECT_EQ(ItemTool::CreateItem(12345), nullptr);
}

// The list includes an empty place and a plain sword, neither of which adds a buff. Levels 4, 5
// and 15 pick the parameters 2, 3 and 5, and the complete set adds 9 at the end.
TEST_F(ItemModel, LegendsGiveTheirBuffsAndThenTheirSets) {
  std::vector<std::shared_ptr<EquipInfo>> worn = {nullptr, Make(kSword, R"({"sealed":0})")};
  for (const auto& [key, level] : {std::pair{kLegend, 4}, {kLegend + 1, 5}, {kLegend + 2, 15}}) {
    worn.push_back(Make(key, R"({"sealed":0})"));
    // The level is written after the item is made, because the buffs are looked up from _reinforce
    // each time they are asked for.
    worn.back()->_reinforce = level;
  }
  const auto strengths = [&] {
    std::vector<float> all;
    for (const ItemTool::EquipBuff& buff : ItemTool::GetEquipBuffs(worn)) all.push_back(buff._parameters[0]);
    return all;
  };
  EXPECT_EQ(strengths(), (std::vector<float>{2, 3, 5, 9}));
  // Sealing the middle legend takes away its own 3 and also the set's 9, as the set is no longer
  // complete.
  worn[3]->_is_sealed = true;
  EXPECT_EQ(strengths(), (std::vector<float>{2, 5}));
  worn.assign(100, worn[2]);
  EXPECT_EQ(strengths().size(), 30u);
}

TEST_F(ItemModel, OptionsInWords) {
  using namespace ItemTool;
  // Strips the markup, for cases where the words matter and the colours do not.
  const auto plain = [](const std::string& text) { return engine::ParseMarkup(text).plain; };
  const std::string strength = GetOptionString_Title(Str);
  // Values are cut, not rounded: Str 2999 reads 2 and CriChance 7.9 reads 7. A legend's text
  // multiplies its parameter by _desc_param: at level 4 that is 2 * 0.5 = 1, and the bracket shows
  // the full value at level 5, 3 * 0.5 = 1.5, not the gain.
  const std::pair<std::string, std::string> kCases[] = {
      {GetOptionString_Value(Str, 2999), "2"},
      {GetOptionString_Value(StrRate, 55), "5.5%"},
      {GetOptionString_Value(CriChance, 7.9f), "7"},
      {GetOptionString_Value(Att, 100), ""},
      {GetOptionString(StrRate, 55, 55), strength + " <color=#a0a0ff>5.5 %</color>"},
      {plain(GetOptionString(StrRate, 55, 40)), strength + " 5.5 % (+1.5%)"},
      {plain(GetOptionString(Str, 5000, 3000, 4000)), strength + " 3 (+1)(5)"},
      {plain(GetRuneOptionString(Str, 5000, 3000)), strength + " 3 (+ 5)"},
      {GetRuneOptionString(None, 50), ""},
      {GetLegendOptionString(kLegend, false, 4, 5, "red", "grey", "gold"),
       "<color=red>Up 1<color=gold>(+1.5)</color></color>"},
      {plain(GetLegendOptionString(kLegend, true, 5, 5, "red", "grey", "gold")).substr(0, 8), "[Sealed]"},
  };
  for (const auto& [text, expected] : kCases) EXPECT_EQ(text, expected);
  // A title must be missing exactly where the scale is Hidden. The range runs past the 42 kinds
  // that have a row, so kinds without one are held to the same rule.
  for (int32_t kind = 0; kind <= 46; ++kind) {
    const auto option = static_cast<EEquipOption>(kind);
    EXPECT_EQ(GetOptionString_Title(option).empty(), ScaleOf(option) == OptionScale::Hidden) << kind;
  }
}

}  // namespace
