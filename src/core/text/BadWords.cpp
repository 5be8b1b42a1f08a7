/*
 * Splits a text into signs that hold both the letter as typed and an outline for comparing. Words
 * to look for go through the same Read, so both sides are compared by outline. Replace changes the
 * signs in place, and a later search sees the result of earlier ones; Text joins the typed
 * letters, so whatever was not replaced comes back unchanged.
 */
#include "core/text/BadWords.h"

#include "core/text/UtilsText.h"
#include "engine/value/Unicode.h"

BadWords::BadWords(std::string_view text) : _signs(Read(text)) {}

BadWords::Sign BadWords::Look(char32_t sign) {
  Sign look;
  engine::AppendCodePoint(look.typed, sign);
  const std::string lower = engine::LowerCase(look.typed);
  // A letter is what has two cases; Korean has none and gets its own flag.
  look.is_letter = lower != engine::UpperCase(look.typed);
  look.is_hangul = sign >= U'가' && sign <= U'힣';
  look.is_capital = lower != look.typed;
  look.outline = sign == U'$' || sign == U'＄'   ? "s"
                 : sign == U'@' || sign == U'＠' ? "a"
                                                 : Utils::Skeleton(look.typed);
  return look;
}

BadWords::Signs BadWords::Read(std::string_view text) {
  // Worked out once, at the first call. The index is the code itself, so the order from 0 must
  // stay.
  static const Signs kPlain = [] {
    Signs plain;
    for (char32_t sign = 0; sign < 128; ++sign) plain.push_back(Look(sign));
    return plain;
  }();
  Signs signs;
  for (const char32_t sign : engine::ToCodePoints(text)) signs.push_back(sign < 128 ? kPlain[sign] : Look(sign));
  return signs;
}

// Words end at whatever is no letter, and "BadWolf" has two. A Korean one ends only where the script does.
bool BadWords::IsEdge(size_t at) const {
  if (at == 0 || at == _signs.size()) return true;
  const Sign &before = _signs[at - 1], &after = _signs[at];
  if (before.is_hangul || after.is_hangul) return before.is_hangul != after.is_hangul;
  return !before.is_letter || !after.is_letter || (!before.is_capital && after.is_capital);
}

bool BadWords::Matches(size_t at, const Signs& word, bool alone) const {
  const size_t end = at + word.size();
  // Needs at + word.size() to lie within the text, which Find ensures.
  if (!std::ranges::equal(word, std::span(_signs).subspan(at, word.size()), {}, &Sign::outline, &Sign::outline))
    return false;
  // A plural counts too: "=cat" is found in "cats!" but not in "catsup". If the word ends the
  // text, IsEdge(end) is true and _signs[end] is not read.
  return !alone || (IsEdge(at) && (IsEdge(end) || (_signs[end].outline == "s" && IsEdge(end + 1))));
}

size_t BadWords::Find(const Signs& word, bool alone, size_t from) const {
  // An empty word would match everywhere, and Replace would not come to an end.
  if (word.empty()) return _signs.size();
  for (size_t at = from; at + word.size() <= _signs.size(); ++at)
    if (Matches(at, word, alone)) return at;
  return _signs.size();
}

bool BadWords::Has(std::string_view word) const {
  const bool alone = word.starts_with('=');
  return Find(Read(word.substr(alone)), alone, 0) < _signs.size();
}

void BadWords::Replace(std::string_view word, std::string_view by) {
  const bool alone = word.starts_with('=');
  const Signs bad = Read(word.substr(alone)), good = Read(by);
  // Goes on behind the inserted word, so a replacement that contains the bad word is not replaced
  // again.
  for (size_t at = Find(bad, alone, 0); at < _signs.size(); at = Find(bad, alone, at + good.size())) {
    // Read before the sign is erased.
    const bool is_capital = _signs[at].is_capital;
    const auto place = _signs.begin() + static_cast<std::ptrdiff_t>(at);
    _signs.insert(_signs.erase(place, place + std::ssize(bad)), good.begin(), good.end());
    if (is_capital && !good.empty()) _signs[at] = Read(engine::UpperCase(good[0].typed))[0];
  }
}

std::string BadWords::Text() const {
  std::string text;
  for (const Sign& sign : _signs) text += sign.typed;
  return text;
}
