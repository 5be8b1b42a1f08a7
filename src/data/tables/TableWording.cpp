/*
 * Sets four callbacks of the shared wording object while static variables are initialised; each
 * looks up the tables or the language only when it is called, so what is loaded later is found as
 * well.
 */
#include "core/text/Wording.h"
#include "data/tables/TableManager.h"
#include "tables/Text.h"

// The text helpers below the tables find their words here.
[[maybe_unused]] static const bool has_words = [] {
  Wording& wording = Wording::Instance();
  wording.GetString = [](int32_t key) { return TableManager::GetString(key); };
  wording.IsKorean = [] { return TableManager::pLanguageType() == ELanguage::Korean; };
  wording.CursedText = [](const Wording::Replace& replace) {
    for (const auto* row : Table_StringFilter_Curse::_list) replace(row->_from, row->_to);
  };
  wording.CursedName = [](const Wording::Replace& replace) {
    // A name gets an empty replacement, while a text gets the row's own `_to`.
    for (const auto* row : Table_StringFilter_Name::_list) replace(row->_from, "");
  };
  return true;
}();
