/*
 * Cleans typed texts and prepares them for comparing. One table of signs is used in both
 * directions: narrow signs become wide ones on the way in, and PlainSigns turns them back with
 * regard to the script. The cursed words come from Wording and are replaced by BadWords, which in
 * turn gets its outlines from Skeleton.
 */
#include "core/text/UtilsText.h"

#include "core/text/BadWords.h"
#include "core/text/Wording.h"
#include "engine/core/Log.h"
#include "engine/value/Json.h"
#include "engine/value/Lookalikes.h"
#include "engine/value/Unicode.h"

using engine::ReplaceAll;

namespace Utils {

std::string ClearEmoji(std::string_view text) {
  std::string kept;
  while (!text.empty()) {
    // Takes the letter off the front, which is what brings the loop to its end.
    const char32_t letter = engine::NextCodePoint(text);
    // 0xFFFD is Unicode's replacement character for what could not be decoded.
    if ((letter < 0x1F000 || letter > 0x1F7FF) && letter != 0xFFFD) engine::AppendCodePoint(kept, letter);
  }
  return kept;
}

static constexpr std::pair<char, std::string_view> kLookalikes[] = {
    {'\'', "＇"}, {'"', "〃"}, {'\\', "￦"}, {'`', "｀"}, {',', "，"}, {'.', "．"}, {'=', "＝"},
    {'(', "（"},  {')', "）"}, {'@', "＠"},  {'#', "＃"}, {'$', "＄"}, {'!', "！"}};

std::string ReplaceSpecialCharacter(std::string_view text, bool except_comma) {
  std::string replaced;
  for (const char letter : text) {
    // Going byte by byte is enough: the signs are ASCII, and no byte of a longer UTF-8 letter has
    // such a value.
    const auto found = std::ranges::find(kLookalikes, letter, [](const auto& pair) { return pair.first; });
    if (found == std::end(kLookalikes) || (except_comma && letter == ','))
      replaced += letter;
    else
      replaced += found->second;
  }
  return replaced;
}

// The signs whose wide form is the usual one in the script of a text, by their narrow form.
static std::string_view WideSignsOf(std::string_view text) {
  const auto is_between = [](char32_t letter, char32_t first, char32_t last) {
    return letter >= first && letter <= last;
  };
  // The first letter from one of these scripts decides for the whole text.
  while (const char32_t letter = engine::NextCodePoint(text)) {
    if (is_between(letter, 0xAC00, 0xD7A3)) return "\\";                                          // Korean: the won
    if (is_between(letter, 0x3040, 0x30FF) || is_between(letter, 0x3400, 0x9FFF)) return ",!()";  // kana, Han
  }
  return {};
}

std::string PlainSigns(std::string_view text) {
  const std::string_view wide = WideSignsOf(text);
  std::string plain(text);
  // In "가격 ￦100！" the won sign stays, and only the exclamation mark becomes narrow.
  for (const auto& [sign, lookalike] : kLookalikes)
    if (wide.find(sign) == wide.npos) plain = ReplaceAll(plain, lookalike, std::string_view(&sign, 1));
  // Numbers are written alike everywhere.
  constexpr std::string_view comma = "，";
  const auto is_digit = [&plain](size_t at) { return plain[at] >= '0' && plain[at] <= '9'; };
  // "1，000" becomes "1,000" in a Japanese text too. Starting at 1 keeps at - 1 valid, and behind
  // the last letter a string yields a zero, which is no digit.
  for (size_t at = 1; (at = plain.find(comma, at)) != plain.npos; ++at)
    if (is_digit(at - 1) && is_digit(at + comma.size())) plain.replace(at, comma.size(), ",");
  return plain;
}

std::string CleanWords(std::string_view typed) {
  // The signs are already wide when the words are searched, which is why BadWords also reads ＄ and
  // ＠ as letters.
  return ReplaceCursedText(ClearEmoji(ReplaceSpecialCharacter(engine::Trim(typed))));
}

std::string ReplaceWrongCharacter(std::string_view text, bool except_comma, bool except_space) {
  std::string clean = ClearEmoji(ReplaceSpecialCharacter(engine::Trim(text), except_comma));
  if (except_space) std::erase(clean, ' ');
  // Also cut out of longer words: "tablet" leaves "t".
  for (const char* word : {"select", "update", "delete", "alter", "create", "truncate", "drop", "table"})
    clean = ReplaceAll(clean, word, "");
  return clean;
}

std::string Skeleton(std::string_view name) {
  // Once more in lower case, where other letters look alike.
  std::string skeleton = engine::Outline(engine::LowerCase(engine::Outline(name)));
  std::ranges::replace(skeleton, 'i', 'l');  // a capital "I" has become an "l"
  return skeleton;
}

std::string ReplaceCursedText(std::string_view text) {
  BadWords words(text);
  // The pairs work on the same text in turn, so a later one sees what an earlier one has put in.
  Wording::Instance().CursedText([&](std::string_view from, std::string_view to) { words.Replace(from, to); });
  return words.Text();
}

std::string ReplaceCursedName(std::string_view text) {
  BadWords words(text);
  // The replacement is ignored: a name just loses the word and may end up empty.
  Wording::Instance().CursedName([&](std::string_view from, std::string_view) { words.Replace(from, ""); });
  return words.Text();
}

bool IsValidJson(std::string_view strInput) {
  strInput = engine::Trim(strInput);
  const auto between = [&](char first, char last) { return strInput.starts_with(first) && strInput.ends_with(last); };
  // Only objects and arrays count; a bare number or an empty text is refused without a line in the
  // log.
  if (!between('{', '}') && !between('[', ']')) return false;
  std::string error;
  if (engine::ReadJson(strInput, {}, &error)) return true;
  engine::LogInfo("json", error);
  return false;
}

}  // namespace Utils
