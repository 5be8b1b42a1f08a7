/*
 * Loads groups of tables through TableManager from a source that can hold back, delay or damage
 * files, then checks the texts it picks by language. The loading coroutines wait between calls of
 * engine.Advance, so a test can change the source and let them go on. The loader list needs its
 * key before anything is loaded. Language, rows and results are static and outlast a test, so
 * tests here clear or set what they depend on.
 */
#include "data/tables/TableFolder.h"
#include "data/tables/TableLoaderList.h"
#include "data/tables/TableManager.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/storage/Preferences.h"
#include "tables/Item.h"
#include "tables/Resource.h"
#include "tables/Skill.h"
#include "tables/Text.h"

namespace {

// The packed tables, some of which come late, are damaged or belong to nobody.
class SlowAssets : public TableAssets {
 public:
  const std::vector<std::string>* Names(TableGroup group) const override {
    // Null means that the list has not come yet, and the loaders go on waiting. The group serves
    // as index, so the order of _names must follow TableGroup.
    return listed ? &_names[static_cast<size_t>(group)] : nullptr;
  }
  engine::Job<File> Load(const std::string& name) override {
    // All callers get the same job, so one Arrive finishes it for everyone who waits.
    if (name == "Table_String") return late;
    engine::Job<File> job;
    if (name == "Table_Item_Base" && damaged) {
      // 32 zero bytes are two whole AES blocks, so the length is right and the failure comes from
      // deciphering.
      job.Finish(std::make_shared<const engine::Bytes>(32));
    } else {
      // The list has this name in lower case while the folder is asked for it with capitals; its
      // table must be found all the same.
      job = _folder.Load(name == "table_string_item" ? "Table_String_Item" : name);
    }
    return job;
  }

  void Arrive() { late.Finish(*_folder.Load("Table_String").Result()); }

  bool listed = false, damaged = true;
  engine::Job<File> late;

 private:
  TableFolder _folder;
  std::vector<std::string> _names[3] = {{"Table_String", "table_string_item"},
                                        {"Table_Resource_Sound"},
                                        {"Table_Nobody", "Table_Item_Base", "Table_Tip", "Table_String"}};
};

TEST(TableManager, GroupsLoadWhenTheirFilesCome) {
  engine::Engine engine;
  engine::LogCapture log;
  TableLoaderList::Instance().SetKey(TableFolder().Key());
  auto assets = std::make_shared<SlowAssets>();
  auto strings = engine::Start(TableManager::CoLoad_StringTable(assets));
  auto all = engine::Start(TableManager::CoLoadAllTable(assets));
  engine.Advance(0.1);
  // Both coroutines are held up, since the source has no lists yet.
  EXPECT_FALSE(all.Done());

  assets->listed = true;
  engine.Advance(0.1);
  EXPECT_FALSE(strings.Done()) << "Table_String is still on its way";
  EXPECT_TRUE(log.Contains("string table handle is not ready"));
  // Loading all does not wait for Table_String: it logs that the table is not ready and finishes.
  // Loading the strings does wait.
  EXPECT_TRUE(all.Done());
  EXPECT_TRUE(log.Contains("Table_Nobody.bytes is skipped"));
  EXPECT_TRUE(log.Contains("Table_Item_Base.bytes: cannot be deciphered"));
  EXPECT_FALSE(TableManager::pIsLoad_AllTable_Success());
  // The damaged table counts as failed, while the one without a loader is just skipped.
  EXPECT_EQ(TableManager::pFailedFiles(), std::vector<std::string>{"Table_Item_Base.bytes"});

  assets->Arrive();
  engine.Advance(0.1);
  EXPECT_TRUE(TableManager::pIsLoad_StringTable_Success());
  EXPECT_FALSE(Table_String::_list.empty());

  assets->damaged = false;
  // No Advance is needed here: all files have arrived, so the coroutine runs to its end within
  // Start.
  engine::Start(TableManager::CoLoadAllTable(assets));
  EXPECT_TRUE(TableManager::pIsLoad_AllTable_Success()) << "a second try reads what failed";
  EXPECT_TRUE(TableManager::pFailedFiles().empty());
}

TEST(TableManager, LoadingAllAtOnceTellsOfEachFault) {
  engine::Engine engine;
  TableLoaderList::Instance().SetKey(TableFolder().Key());
  auto assets = std::make_shared<SlowAssets>();
  assets->listed = true;
  // Table_String has to arrive first here, so that the faults reported are just those of the other
  // files.
  assets->Arrive();
  std::vector<bool> told;
  engine::Start(TableManager::LoadAll({}, assets, [&](bool success) { told.push_back(success); }));
  // Each fault is told as false when it is met, and the final true says that loading has ended,
  // even though there were faults.
  EXPECT_EQ(told, (std::vector<bool>{false, false, true})) << "nobody's table, a damaged one, the end";
}

TEST(TableManager, TextsComeInThePlayersLanguage) {
  Table_String::Clear();
  Table_Skill_Passive::Clear();
  Table_String::Add({._key = 7, ._korean = "일", ._english = "{1} of {0:N0}", ._japanese = "七"});
  Table_Skill_Passive::Values passive;
  passive._key = 1;
  passive._desc_short_korea = "짧다";
  passive._desc_short_english = "short";
  Table_Skill_Passive::Add(passive);

  // Without arguments the text comes as it stands, marks included. With them, {0:N0} writes 1200
  // with a thousands comma and {1} takes the second argument, wherever they lie in the text.
  EXPECT_EQ(TableManager::GetString(7), "{1} of {0:N0}");
  EXPECT_EQ(TableManager::GetString(7, 1200, "many"), "many of 1,200");
  EXPECT_EQ(TableManager::GetString(8), "");
  EXPECT_EQ(TableManager::GetPassiveDescShort(1), "short");
  EXPECT_EQ(TableManager::GetPerkDesc(1), "");

  TableManager::SetLanguage(ELanguage::Korean);
  EXPECT_EQ(TableManager::GetString(7), "일");
  EXPECT_EQ(TableManager::GetPassiveDescShort(1), "짧다");
  TableManager::SetLanguage(ELanguage::German);
  // The row has no German text, and the result is empty instead of falling back to English.
  EXPECT_EQ(TableManager::GetString(7), "");
  EXPECT_STREQ(TableManager::GetLanguageCode(), "ge");

  engine::Engine engine;
  // Saving needs the engine for its preferences. It stores 2 for Korean, while the language in use
  // becomes English and not the saved one.
  TableManager::Save_Language(ELanguage::Korean);
  EXPECT_EQ(TableManager::pLanguageType(), ELanguage::English);
  EXPECT_EQ(engine.Get<engine::Preferences>().GetInt("LANGUAGE"), 2);
  EXPECT_STREQ(TableManager::GetLanguageCode(), "en");
}

TEST(TableFolder, EveryPackedTableCanBeRead) {
  TableFolder::ReadAll();
  // Ties the packed files to the loaders: a table added on one side alone makes the counts differ.
  EXPECT_EQ(TableFolder().Names(TableGroup::All)->size(), TableLoaderList::Instance().Tables().size());
  EXPECT_EQ(TableFolder().Names(TableGroup::Strings)->size(), 5u);
  EXPECT_EQ(TableFolder().Names(TableGroup::Resources)->size(), 5u);
  EXPECT_FALSE(Table_String::_list.empty());
}

}  // namespace
