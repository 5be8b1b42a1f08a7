#include "core/text/HangulHelper.h"
#include "core/text/UtilsText.h"
#include "core/time/TimeUtils.h"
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
  EXPECT_EQ(HangulHelper::GetPostString4("검", true), "검");
  TableManager::SetLanguage(ELanguage::Korean);
  EXPECT_EQ(HangulHelper::GetPostString4("검", true), "검을");
  TableManager::SetLanguage(ELanguage::English);
}

}  // namespace
