/*
 * Cleans and judges the names that players type. The two Clean functions strip a text while it is
 * being typed, and the two Check functions then decide on the result through the shared Check,
 * which differs between them in the longest length and its message. A refusal shows its message
 * box from here, so a caller has nothing to do on false but stop.
 */
#include "ui/hero/making/HeroNames.h"

#include <pugixml.hpp>

#include "core/text/BadWords.h"
#include "core/text/UtilsText.h"
#include "data/tables/TableManager.h"
#include "engine/core/Log.h"
#include "engine/value/Unicode.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"

using engine::ReplaceAll;

namespace HeroNames {
namespace {

constexpr size_t kShortest = 2, kLongestAtCreation = 8, kLongestAtRenaming = 16;

// A list of words that no name may hold: <filter><word from="…"/></filter>.
class Filter {
 public:
  explicit Filter(const std::string& path) {
    pugi::xml_document list;
    if (!list.load_file(("content/" + path + ".xml").c_str())) engine::LogError("game", path + " cannot be read");
    for (const pugi::xml_node word : list.child("filter").children("word"))
      if (*word.attribute("from").value()) _words.emplace_back(word.attribute("from").value());
  }
  bool IsIn(const std::string& name) const {
    // The name is prepared as BadWords once, in the capture, and then compared with each word.
    return std::ranges::any_of(_words, [typed = BadWords(name)](const std::string& word) { return typed.Has(word); });
  }

 private:
  std::vector<std::string> _words;
};

std::string WithoutBadWords(std::string_view text) {
  return Utils::ReplaceCursedName(Utils::ReplaceCursedText(Utils::ReplaceWrongCharacter(text)));
}

bool Refuse(int32_t text) {
  TellInBox(text);
  return false;
}

// The first rule broken decides the message, so an empty name is asked for rather than called too
// short.
bool Check(const std::string& name, size_t longest, int32_t too_long) {
  // Both lists are read at the first check and kept until the program ends.
  static const Filter userids("XML/userid@ko"), curses("XML/curse@ko");
  if (name.empty()) return Refuse(1017 /* Enter a name */);
  if (engine::TextLength(name) < kShortest) return Refuse(1018 /* At least 2 characters */);
  if (engine::TextLength(name) > longest) return Refuse(too_long);
  if (userids.IsIn(name) || curses.IsIn(name)) return Refuse(1020 /* That name cannot be used */);
  return true;
}

}  // namespace

std::string CleanForCreation(std::string_view typed) {
  const std::string name = WithoutBadWords(ReplaceAll(engine::Trim(typed), " ", ""));
  // The cut comes last, so spaces and other removed characters do not use up the 8 letters.
  return std::string(engine::CutText(name, 0, kLongestAtCreation));
}

std::string CleanForRenaming(std::string_view typed) {
  std::string name(engine::Trim(typed));
  // Each part goes out wherever it stands, even inside a word: "tablets" becomes "ts".
  for (const char* part :
       {"'", "`", "\\", "\"", ",", "select", "update", "delete", "alter", "create", "truncate", "drop", "table"})
    name = ReplaceAll(name, part, "");
  return WithoutBadWords(name);
}

bool CheckForCreation(const std::string& name) { return Check(name, kLongestAtCreation, 1019 /* At most 8 letters */); }

bool CheckForRenaming(const std::string& name, const std::string& old_name) {
  // An empty name is left to Check, because old_name is empty too when no hero is known.
  if (!name.empty() && name == old_name) return Refuse(1022 /* That is your name already */);
  return Check(name, kLongestAtRenaming, 1023 /* At most 16 letters */);
}

}  // namespace HeroNames
