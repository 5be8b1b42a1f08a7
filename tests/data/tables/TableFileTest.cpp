/*
 * Follows table files from TableWriter's bytes through the cipher into the loaders and back, and
 * checks the error texts for damaged ones. A loader needs pCryptokey before it reads or writes;
 * the rows go into the static list of its table, where they stay after the loader is gone and into
 * the next test. The last tests cover how TableList stores rows, the order of the loaders, and the
 * names of enum members.
 */
#include <filesystem>
#include <unistd.h>

#include "data/tables/AESCrypto.h"
#include "data/tables/TableLoaderList.h"
#include "engine/core/Log.h"
#include "tables/Character.h"
#include "tables/Item.h"
#include "tables/Reinforce.h"
#include "tables/Stage.h"
#include "tables/Text.h"

namespace {

constexpr char kKey[] = "OnlyForTestsOnlyForTestsOnlyTest";

engine::Bytes Encipher(const engine::Bytes& plain) {
  return *AESCrypto::AESEncrypt(plain, AESCrypto::GenerateKey(kKey));
}

// What a loader makes of a file with these deciphered bytes: its error, or nothing.
template <class Loader>
std::string Load(const engine::Bytes& plain) {
  // A fresh loader for each call, yet the rows can be looked at afterwards because they belong to
  // the table and not to the loader.
  Loader loader;
  loader.pCryptokey = kKey;
  try {
    loader.ReadTbl(Encipher(plain));
  } catch (const TableError& error) {
    return error.what();
  }
  return {};
}

TEST(TableFile, ColumnsLieAsTheFormatSays) {
  TableWriter file;
  file.Numbers(int32_t{7}, true);
  file.Texts(std::string("abc"));
  // The number takes four bytes, lowest first, the bool one byte, and the text its length followed
  // by its bytes.
  EXPECT_EQ(file.Written(), (engine::Bytes{7, 0, 0, 0, 1, 3, 'a', 'b', 'c'}));

  TableWriter long_text;
  long_text.Texts(std::string(200, 'x'));
  EXPECT_EQ(long_text.Written().size(), 202u);
  // Lengths are stored seven bits at a time, lowest first, with the top bit set while more follow.
  // 200 is 72 + 1 * 128, so the bytes are 0x48 with the top bit, which is 0xC8, and then 1. With
  // the 200 letters that makes 202.
  EXPECT_EQ(long_text.Written()[0], 0xC8);
  EXPECT_EQ(long_text.Written()[1], 0x01);
}

TEST(TableFile, WhatIsWrittenComesBack) {
  Table_Character_Skin::Values skin;
  // The values lie at the edges: a negative key, an enum number without a name, a float beyond the
  // int32_t range, text of several bytes per letter, and a text long enough for a two-byte length.
  skin._key = -5;
  skin.__is_sound_walk = true;
  skin._buff = {EBufType::Shield, EBufType::None, EBufType::Skin_ReduceCastMp, static_cast<EBufType>(9999)};
  skin._buff3_p = {0.5f, -1, 0, 3e9f};
  skin._image = texture::skin_empty;
  skin._hair_front = "머리";
  skin._shoes_back = std::string(300, 's');
  Table_Stage_Stage::Values stage;
  stage._cell_max = -300;
  stage._criDodRate = 1.25f;
  Table_ItemReinforceRatio::Values ratio;
  ratio._gold = 5'000'000'000;
  ratio._merge = 1;
  Table_Character_Skin::Add(skin);
  Table_Stage_Stage::Add(stage);
  Table_ItemReinforceRatio::Add(ratio);

  const std::string folder = testing::TempDir() + "tables_" + std::to_string(getpid());
  Table_Character_Skin_Loader skins;
  Table_Stage_Stage_Loader stages;
  Table_ItemReinforceRatio_Loader ratios;
  const std::initializer_list<TableLoaderBase*> loaders = {&skins, &stages, &ratios};
  for (TableLoaderBase* loader : loaders) {
    loader->pCryptokey = kKey;
    loader->WriteTbl(folder);
  }
  // Empties the skins so that what is found below must come from the file. The other two tables
  // rely on a read replacing their rows.
  Table_Character_Skin::Clear();
  for (TableLoaderBase* loader : loaders) loader->ReadTbl(folder);

  ASSERT_EQ(Table_Character_Skin::_list.size(), 1u);
  const auto& read = *Table_Character_Skin::GetItem(-5);
  EXPECT_TRUE(read.__is_sound_walk);
  EXPECT_EQ(read._buff, skin._buff);
  EXPECT_EQ(read._buff3_p, skin._buff3_p);
  EXPECT_EQ(read._image, texture::skin_empty);
  EXPECT_EQ(read._hair_front, "머리");
  EXPECT_EQ(read._shoes_back, skin._shoes_back);
  EXPECT_EQ(Table_Stage_Stage::_list[0]->_cell_max, -300);
  EXPECT_EQ(Table_Stage_Stage::_list[0]->_criDodRate, 1.25f);
  // The key of this row was not set, so it is found under 0.
  EXPECT_EQ(Table_ItemReinforceRatio::GetItem(0)->_gold, 5'000'000'000);
  EXPECT_EQ(Table_ItemReinforceRatio::GetItem(0)->_merge, 1);

  EXPECT_THROW(skins.ReadTbl(folder + "/nowhere"), TableError);
  std::filesystem::remove_all(folder);
}

TEST(TableFile, AReadReplacesTheRowsAndKeepsTheirOrder) {
  engine::LogCapture log;
  // Two rows: key 9 with the text "no", then key 3 with an empty text. The last four bytes belong
  // to no row; they are logged but are no error.
  const engine::Bytes two = {2, 0, 0, 0, 9, 0, 0, 0, 2, 'n', 'o', 3, 0, 0, 0, 0, 'r', 'e', 's', 't'};
  EXPECT_EQ(Load<Table_StringFilter_Name_Loader>(two), "");
  // The second read must neither double the rows nor take the keys of the first for repeated ones.
  EXPECT_EQ(Load<Table_StringFilter_Name_Loader>(two), "");
  EXPECT_TRUE(log.Contains("Table_StringFilter_Name.bytes: 4 bytes after the last row"));
  ASSERT_EQ(Table_StringFilter_Name::_list.size(), 2u);
  EXPECT_EQ(Table_StringFilter_Name::_list[0]->_from, "no");
  // The list keeps the order of the file, 9 before 3, and a search by key gives the very same row
  // object.
  EXPECT_EQ(Table_StringFilter_Name::GetItem(3), Table_StringFilter_Name::_list[1]);
  EXPECT_EQ(Table_StringFilter_Name::GetItem(0), nullptr);

  // As a signed number this count is -1. It is read as no rows, and the earlier ones are gone.
  EXPECT_EQ(Load<Table_StringFilter_Name_Loader>({0xFF, 0xFF, 0xFF, 0xFF}), "");
  EXPECT_TRUE(Table_StringFilter_Name::_list.empty());
}

TEST(TableFile, ABadFileSaysWhatIsWrongAndKeepsWhatWasRead) {
  struct Case {
    const char* what;
    engine::Bytes plain;
    size_t rows;
  };
  const engine::Bytes row = {1, 0, 0, 0, 1, 'a'};
  // Builds a file that announces count rows, holds one good row with key 1 and text "a", and ends
  // with the given bytes.
  const auto file = [&](uint8_t count, engine::Bytes more) {
    engine::Bytes bytes = {count, 0, 0, 0};
    bytes.insert(bytes.end(), row.begin(), row.end());
    bytes.insert(bytes.end(), more.begin(), more.end());
    return bytes;
  };
  // FF FF FF FF 07 is the length 2147483647, a proper one that the file is too short for. With 0F
  // as last byte it becomes -1, and five bytes of 80 still promise more after the fifth, so
  // neither is a proper length.
  const Case cases[] = {
      {"the file ends within a row", {1, 0}, 0},
      {"the file ends within a row", file(9, {}), 1},
      {"the file ends within a row", file(2, {2, 0, 0, 0, 5, 'b'}), 1},
      {"the file ends within a row", file(2, {2, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0xFF, 7}), 1},
      {"a text has no proper length", file(2, {2, 0, 0, 0, 0xFF, 0xFF, 0xFF, 0xFF, 0x0F}), 1},
      {"a text has no proper length", file(2, {2, 0, 0, 0, 0x80, 0x80, 0x80, 0x80, 0x80, 0}), 1},
      {"two rows have the key 1", file(3, {1, 0, 0, 0, 1, 'b', 2, 0, 0, 0, 0}), 2},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(Load<Table_StringFilter_Name_Loader>(c.plain), "Table_StringFilter_Name.bytes: " + std::string(c.what));
    EXPECT_EQ(Table_StringFilter_Name::_list.size(), c.rows) << c.what;
  }
  // In the last case the second row with key 1 stays in the list, hence two rows, but the search
  // still gives the first one. The row with key 2 is not reached.
  EXPECT_EQ(Table_StringFilter_Name::GetItem(1)->_from, "a");

  Table_StringFilter_Name_Loader loader;
  loader.pCryptokey = "another key";
  EXPECT_THROW(loader.ReadTbl(Encipher(file(1, {}))), TableError);
  EXPECT_THROW(loader.ReadTbl(engine::ByteView()), TableError);
  EXPECT_EQ(Table_StringFilter_Name::_list.size(), 2u) << "what cannot be deciphered changes nothing";
}

TEST(TableList, RowsStayWhereTheyAre) {
  TableList<Table_StringFilter_Name::Values> list;
  std::map<int32_t, const void*> places;
  for (int32_t i = 0; i < 3000; ++i) {
    // The key has to be set between Make and Enter, because Enter files the row under it.
    auto& row = list.Make();
    row._key = i % 3 == 0 ? i << 20 : i * 1000;  // many share their lowest bits
    list.Enter(row);
    places[row._key] = &row;
  }
  // The addresses were noted as the rows were made, so this fails if the list moves any row while
  // it grows to 3000.
  for (const auto& [key, place] : places) EXPECT_EQ(list.Find(key), place);
  EXPECT_EQ(list.Find(7), nullptr);
}

TEST(TableLoaderList, HasEveryTableInItsOrder) {
  const auto& tables = TableLoaderList::Instance().Tables();
  ASSERT_GE(tables.size(), 2u);
  EXPECT_EQ(tables[0]->pFileName, "Table_AttendanceReward_Daily.bytes");
  EXPECT_EQ(tables[1]->pFileName, "Table_AttendanceReward.bytes");
  std::set<std::string> names;
  for (const auto& table : tables) names.insert(table->pFileName);
  // The set drops repeated names, so equal sizes mean that no file is listed twice.
  EXPECT_EQ(names.size(), tables.size()) << "each once";
  EXPECT_FALSE(names.contains("Table_CashShop_Basic.bytes")) << "that one is never loaded";
}

TEST(EnumMembers, NamesAndNumbers) {
  EXPECT_EQ(EnumName(EItemType::Material), "Material");
  EXPECT_EQ(EnumName(sound::UI_Popup_Btn_Common), "UI_Popup_Btn_Common");
  // A number without a member is given as its digits.
  EXPECT_EQ(EnumName(static_cast<sound>(5)), "5");
  EXPECT_EQ(EnumFromName<EMapObjectType>("Shop_Wepone"), EMapObjectType::Shop_Wepone);
  // Upper and lower case matter, and an unknown name gives nullopt rather than a default member.
  EXPECT_EQ(EnumFromName<EMapObjectType>("shop_wepone"), std::nullopt);
  EXPECT_EQ(EnumMembers<EBufType>().front().name, "None");
}

}  // namespace
