/*
 * Holds the language in use and picks, from a table row found by key, the text column that fits
 * it. Each text getter goes through the TEXT macro to InLanguage, which gives a reference into the
 * row or to the shared kNoText. SetLanguage alone can choose a language other than English;
 * Load_Language and Save_Language both put English back.
 */
#include "core/EditorDebug.h"
#include "data/tables/TableManager.h"
#include "engine/core/Engine.h"
#include "engine/storage/Preferences.h"
#include "tables/Buff.h"
#include "tables/Equipment.h"
#include "tables/Skill.h"
#include "tables/Text.h"

namespace {

ELanguage g_language = ELanguage::English;

// Its address marks that no text was picked, so return this very object and not another empty
// string.
const std::string kNoText;

// The text of a row in the player's language, from its columns in the order of ELanguage.
template <class Row>
const std::string& InLanguage(const Row* row, std::string Row::*korean, std::string Row::*english,
                              std::string Row::*japanese, std::string Row::*simplified, std::string Row::*traditional) {
  if (!row) return kNoText;
  switch (g_language) {
    case ELanguage::Korean: return row->*korean;
    case ELanguage::English: return row->*english;
    case ELanguage::Japanese: return row->*japanese;
    case ELanguage::Chinese_Simplified: return row->*simplified;
    case ELanguage::Chinese_Traditional: return row->*traditional;
    default: return kNoText;
  }
}

// The columns of one text share the start of their names.
#define TEXT(Table, start, korean)                                                               \
  InLanguage(Table::GetItem(key), &Table::Values::start##korean, &Table::Values::start##english, \
             &Table::Values::start##japanese, &Table::Values::start##chinese_simplified,         \
             &Table::Values::start##chinese_traditional)

}  // namespace

ELanguage TableManager::pLanguageType() { return g_language; }
void TableManager::SetLanguage(ELanguage type) { g_language = type; }
void TableManager::Load_Language() { g_language = ELanguage::English; }

void TableManager::Save_Language(ELanguage) {
  g_language = ELanguage::English;
  auto& preferences = engine::Engine::Current().Get<engine::Preferences>();
  preferences.SetInt("LANGUAGE", static_cast<int32_t>(g_language));
  preferences.Save();
}

// LoadBanner adds these codes to banner URLs, and so to the names of saved pictures; under a
// changed code the saved ones are no longer found.
const char* TableManager::GetLanguageCode() {
  switch (g_language) {
    case ELanguage::Korean: return "ko";
    case ELanguage::Japanese: return "jp";
    case ELanguage::German: return "ge";
    case ELanguage::Chinese_Simplified: return "chs";
    case ELanguage::Chinese_Traditional: return "cht";
    default: return "en";
  }
}

const std::string& TableManager::GetString(int32_t key) {
  const std::string& text = TEXT(Table_String, _, korean);
  // Compares addresses, not contents: an empty column is still a text, while kNoText itself means
  // that none was picked. When the row is there, that is due to a language without columns, such
  // as German.
  if (&text == &kNoText && Table_String::GetItem(key)) {
    EditorDebug::Log("string not found, key = " + std::to_string(key));
  }
  return text;
}

const std::string& TableManager::GetItemName(int32_t key) { return TEXT(Table_String_Item, _name_, korean); }
const std::string& TableManager::GetItemDesc(int32_t key) { return TEXT(Table_String_Item, _desc_, korean); }
const std::string& TableManager::GetSkillDesc_1(int32_t key) {
  return TEXT(Table_Skill_Active, _description_1_, korean);
}
const std::string& TableManager::GetSkillDesc_2(int32_t key) {
  return TEXT(Table_Skill_Active, _description_2_, korean);
}
const std::string& TableManager::GetPassiveDesc(int32_t key) {
  return TEXT(Table_Skill_Passive, _description_, korean);
}
const std::string& TableManager::GetPassiveDescShort(int32_t key) {
  return TEXT(Table_Skill_Passive, _desc_short_, korea);
}
const std::string& TableManager::GetPerkDesc(int32_t key) { return TEXT(Table_Perk, _description_, korean); }
const std::string& TableManager::GetLegendOptionDesc(int32_t key) {
  return TEXT(Table_Item_LegendOption, _desc_, korean);
}
const std::string& TableManager::GetLegendSetOptionDesc(int32_t key) {
  return TEXT(Table_Item_LegendOption_Set, _desc_, korean);
}
