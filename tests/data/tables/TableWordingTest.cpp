/*
 * Checks that the text helpers take their words from the tables: time units, replacements for bad
 * words, and Korean particles. The tables and the language are static, so the first test fills its
 * own rows and sets the language back.
 */
#include "core/text/HangulHelper.h"
#include "core/text/UtilsText.h"
#include "core/time/TimeUtils.h"
#include "data/tables/TableFolder.h"
#include "data/tables/TableManager.h"
#include "tables/Text.h"

namespace {

TEST(TableWordingTest, TheTextHelpersSpeakByTheTables) {
  Table_String::Clear();
  Table_StringFilter_Curse::Clear();
  Table_StringFilter_Name::Clear();
  Table_String::Add({._key = 538, ._english = "seconds"});
  Table_StringFilter_Curse::Add({1, "darn", "dear"});
  Table_StringFilter_Name::Add({1, "Master"});
  EXPECT_EQ(TimeUtils::GetRemainTimeString(5, ""), "5 seconds");
  EXPECT_EQ(Utils::ReplaceCursedText("darn it"), "dear it");
  EXPECT_EQ(Utils::ReplaceCursedName("MasterMind"), "Mind");
  // In English the word comes back bare. In Korean it gets its particle, which is 을 because 검 ends
  // in a consonant.
  EXPECT_EQ(HangulHelper::GetPostString4("검", true), "검");
  TableManager::SetLanguage(ELanguage::Korean);
  EXPECT_EQ(HangulHelper::GetPostString4("검", true), "검을");
  TableManager::SetLanguage(ELanguage::English);
}

TEST(TableWordingTest, BadWordsAreFoundInDisguiseAndInnocentOnesKept) {
  TableFolder::ReadAll();
  struct Case {
    const char *typed, *kept;
  };
  // Curses are replaced first and forbidden names are then cut from the result. Disguises include
  // digits, signs and Cyrillic look-alikes, and the rest of the word stays: "Bigidiots" gives
  // "Biggooses".
  for (const auto& [typed, kept] :
       {Case{"IDIOT!", "Goose!"}, Case{"1d10t", "goose"}, Case{"Bigidiots", "Biggooses"}, Case{"іdіоt", "goose"},
        Case{"DarkMoron", "DarkGoblin"}, Case{"two morons", "two goblins"}, Case{"a$$", "donkey"},
        Case{"gAmEmAsTeR Pip", " Pip"}, Case{"닥쳐", "쉿"}, Case{"닥쳐온다", "닥쳐온다"}, Case{"Oxymoron", "Oxymoron"},
        Case{"Cassandra", "Cassandra"}, Case{"Therapist", "Therapist"}, Case{"Dickens", "Dickens"},
        Case{"Peacock", "Peacock"}, Case{"Raccoon", "Raccoon"}, Case{"Closer", "Closer"}, Case{"Yoshito", "Yoshito"},
        Case{"Burnham", "Burnham"}})
    EXPECT_EQ(Utils::ReplaceCursedName(Utils::ReplaceCursedText(typed)), kept) << typed;
}

}  // namespace
