/*
 * Does arithmetic on Korean syllables, whose codes run through all finals, then all vowels, then
 * all initials. Taking one apart is division by 588 (21 vowels times 28 finals) and by 28. The
 * particles and the spelling at a word's start are chosen from these numbers, while two tables of
 * compounds serve both dividing and joining for the keyboard.
 */
#include "core/text/HangulHelper.h"

#include "core/text/Wording.h"
#include "engine/value/Unicode.h"

namespace {

// The order must match kChoKeys, since KrToChar uses a place found here as an index there. The
// same holds for the vowels and kJungKeys.
constexpr std::u32string_view CHOSUNG_STRING = U"ㄱㄲㄴㄷㄸㄹㅁㅂㅃㅅㅆㅇㅈㅉㅊㅋㅌㅍㅎ";
constexpr std::u32string_view JUNGSUNG_STRING = U"ㅏㅐㅑㅒㅓㅔㅕㅖㅗㅘㅙㅚㅛㅜㅝㅞㅟㅠㅡㅢㅣ";

struct Compound {
  int32_t whole, first, last;
};
// Numbers are places among the vowels: 9 (ㅘ) is 8 (ㅗ) and 0 (ㅏ). The wholes are the places with a
// '.' in kJungKeys.
constexpr Compound doubleJungList[] = {{9, 8, 0},   {10, 8, 1},   {11, 8, 20}, {14, 13, 4},
                                       {15, 13, 5}, {16, 13, 20}, {19, 18, 20}};
// Places among the finals, where 0 is none: 3 (ㄳ) is 1 (ㄱ) and 19 (ㅅ). ㄲ and ㅆ are absent because
// each has a key of its own.
constexpr Compound doubleJongList[] = {{3, 1, 19},  {5, 4, 22},  {6, 4, 27},  {9, 8, 1},   {10, 8, 16}, {11, 8, 17},
                                       {12, 8, 19}, {13, 8, 25}, {14, 8, 26}, {15, 8, 27}, {18, 17, 19}};

const Compound* Find(std::span<const Compound> compounds, int32_t whole) {
  const auto found = std::ranges::find(compounds, whole, &Compound::whole);
  return found == compounds.end() ? nullptr : &*found;
}
void Divide(std::span<const Compound> compounds, int32_t whole, int32_t& first, int32_t& last) {
  if (const Compound* compound = Find(compounds, whole)) first = compound->first, last = compound->last;
}
int32_t Join(std::span<const Compound> compounds, int32_t first, int32_t last) {
  for (const Compound& compound : compounds)
    if (compound.first == first && compound.last == last) return compound.whole;
  return -1;
}

// The last syllable of the text decides; what comes after it, as a number, is not looked at. Without any
// syllable the first letter decides.
std::string PostString(std::string_view str, bool fullstring, std::string_view after_final,
                       std::string_view after_vowel) {
  std::string text(fullstring ? str : "");
  if (!Wording::Instance().IsKorean()) return text;
  const std::u32string letters = engine::ToCodePoints(engine::Trim(str));
  std::string last;
  // Walks back from the end: for "학교 (2)" it passes the bracket, the digit and the blank and stops
  // at 교, which has no final. An empty `last` is no syllable, so the walk begins.
  for (size_t i = letters.size(); i-- > 0 && !HangulHelper::IsHangul(last);)
    last = engine::FromCodePoints({&letters[i], 1});
  return text.append(HangulHelper::GetJong(last) != 0 ? after_final : after_vowel);
}

}  // namespace

std::string HangulHelper::GetChar(int32_t cho, int32_t jung, int32_t jong) {
  // 18, 0 and 4 give 44032 + 10584 + 0 + 4 = 54620, which is 한.
  return GetChar(hangulStartCode + cho * 588 + jung * 28 + jong);
}
std::string HangulHelper::GetChar(int32_t code) {
  const char32_t letter = static_cast<char32_t>(code) & 0xFFFF;
  return engine::FromCodePoints({&letter, 1});
}

bool HangulHelper::IsHangul(std::string_view lastChar) {
  const int32_t code = GetUnicode(lastChar);
  // The first letter must be a syllable, and the rest syllables or underscores. GetUnicode skips a
  // leading blank but the second test does not, so "가_" passes and " 가" fails.
  return code >= hangulStartCode && code <= hangulEndCode &&
         std::ranges::all_of(engine::ToCodePoints(lastChar),
                             [](char32_t letter) { return letter == '_' || (letter >= U'가' && letter <= U'힣'); });
}

int32_t HangulHelper::GetUnicode(std::string_view lastChar) {
  const size_t start = lastChar.find_first_not_of(" \n");
  if (start == std::string_view::npos) return 0;
  lastChar.remove_prefix(start);
  return static_cast<int32_t>(engine::NextCodePoint(lastChar));
}

// For 한 the distance is 10588: initial 18, and of the remaining 4 the vowel is 0 and the final 4.
int32_t HangulHelper::GetCho(std::string_view lastChar) { return (GetUnicode(lastChar) - hangulStartCode) / 588; }
int32_t HangulHelper::GetJung(std::string_view lastChar) { return (GetUnicode(lastChar) - hangulStartCode) % 588 / 28; }
int32_t HangulHelper::GetJong(std::string_view lastChar) { return (GetUnicode(lastChar) - hangulStartCode) % 588 % 28; }

std::string HangulHelper::GetDuem(std::string_view lastChar) {
  constexpr int32_t kN = 2, kR = 5, kSilent = 11;
  const int32_t distance = GetUnicode(lastChar) - hangulStartCode;
  // Letters before the first syllable, and an empty text, have no other spelling. Letters after
  // the last one give an initial above 18 and match none of the cases below.
  if (distance < 0) return "";
  const int32_t cho = distance / 588, jung = GetJung(lastChar), jong = GetJong(lastChar);
  const auto is_one_of = [jung](std::initializer_list<int32_t> vowels) { return std::ranges::count(vowels, jung) > 0; };
  // ㄴ falls silent before ㅕ, ㅛ, ㅠ and ㅣ: 녀 becomes 여.
  if (cho == kN && is_one_of({6, 12, 17, 20})) return GetChar(kSilent, jung, jong);
  // ㄹ does so before ㅑ, ㅕ, ㅖ, ㅛ, ㅠ and ㅣ: 력 becomes 역.
  if (cho == kR && is_one_of({2, 6, 7, 12, 17, 20})) return GetChar(kSilent, jung, jong);
  // Before ㅏ, ㅐ, ㅗ, ㅚ, ㅜ and ㅡ it turns into ㄴ: 로 becomes 노.
  if (cho == kR && is_one_of({0, 1, 8, 11, 13, 18})) return GetChar(kN, jung, jong);
  return "";
}

std::string HangulHelper::GetPostString1(std::string_view str, bool fullstring) {
  return PostString(str, fullstring, "으로", "로");
}
std::string HangulHelper::GetPostString2(std::string_view str, bool fullstring) {
  // In Korean, "학교" gives "학교는" with `fullstring` and "는" without.
  return PostString(str, fullstring, "은", "는");
}
std::string HangulHelper::GetPostString3(std::string_view str, bool fullstring) {
  return PostString(str, fullstring, "이", "가");
}
std::string HangulHelper::GetPostString4(std::string_view str, bool fullstring) {
  return PostString(str, fullstring, "을", "를");
}

bool HangulHelper::IsDoubleJung(int32_t code) { return Find(doubleJungList, code); }
bool HangulHelper::IsDoubleJong(int32_t code) { return Find(doubleJongList, code); }
void HangulHelper::DivideDoubleJung(int32_t code, int32_t& first, int32_t& last) {
  Divide(doubleJungList, code, first, last);
}
void HangulHelper::DivideDoubleJong(int32_t code, int32_t& first, int32_t& last) {
  Divide(doubleJongList, code, first, last);
}
int32_t HangulHelper::JoinJung(int32_t first, int32_t last) { return Join(doubleJungList, first, last); }
int32_t HangulHelper::JoinJong(int32_t first, int32_t last) { return Join(doubleJongList, first, last); }

char HangulHelper::KrToChar(std::string_view key) {
  const std::u32string letter = engine::ToCodePoints(key);
  // An empty text has to go here, as find would report it at place 0 and give the key of ㄱ.
  if (letter.size() != 1) return 0;
  if (const size_t cho = CHOSUNG_STRING.find(letter); cho != CHOSUNG_STRING.npos) return kChoKeys[cho];
  const size_t jung = JUNGSUNG_STRING.find(letter);
  // ㅘ is at place 9, where the keys have a '.', so it gives 0.
  return jung == JUNGSUNG_STRING.npos || kJungKeys[jung] == '.' ? '\0' : kJungKeys[jung];
}
