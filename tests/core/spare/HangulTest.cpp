/*
 * Tests taking Korean syllables apart, choosing the particle that follows a word, and composing
 * syllables from the keys of a Korean keyboard. Syllables are handled as three indices, for first
 * consonant, vowel and final consonant, where a final of 0 means none. The composer remembers the
 * unfinished syllable between keys and edits the text in place, so keys must reach it in the order
 * typed.
 */
#include "core/spare/Hangul.h"
#include "core/text/HangulHelper.h"
#include "core/text/Wording.h"

namespace {

using Helper = HangulHelper;

TEST(HangulTest, SyllablesComeApartAndTogether) {
  // Unicode places a syllable at 0xAC00 + (first * 21 + vowel) * 28 + final; (18 * 21 + 0) * 28 +
  // 4 leads to 0xD55C, which is 한.
  EXPECT_EQ(std::tuple(Helper::GetCho("한"), Helper::GetJung("한"), Helper::GetJong("한")), std::tuple(18, 0, 4));
  EXPECT_EQ(Helper::GetChar(18, 0, 4), "한");
  for (const char* syllable : {"가", "\xED\x9E\x9F"}) EXPECT_TRUE(Helper::IsHangul(syllable)) << syllable;
  for (const char* other : {"힣", "ㄱ", "_", "a", "", "가a"}) EXPECT_FALSE(Helper::IsHangul(other)) << other;
  // An empty result means that there is no other form for the start of a word: 력 becomes 역, but 나
  // and 가 have none.
  for (const auto& [syllable, duem] : std::map<std::string, std::string>{{"녀", "여"},
                                                                         {"니", "이"},
                                                                         {"력", "역"},
                                                                         {"로", "노"},
                                                                         {"뢰", "뇌"},
                                                                         {"나", ""},
                                                                         {"뤄", ""},
                                                                         {"가", ""},
                                                                         {"a", ""}})
    EXPECT_EQ(Helper::GetDuem(syllable), duem) << syllable;
}

TEST(HangulTest, ParticlesFollowTheLastSyllable) {
  EXPECT_EQ(Helper::GetPostString4("아이템", true), "아이템");
  EXPECT_EQ(Helper::GetPostString4("아이템", false), "");
  // Until this hook says Korean, no particle is added.
  Wording::Instance().IsKorean = [] { return true; };
  EXPECT_EQ(Helper::GetPostString4("아이템", true), "아이템을");
  // Digits, brackets and spaces at the end stay in the text but don't affect the choice: 개 has no
  // final consonant, so 를 follows.
  EXPECT_EQ(Helper::GetPostString4("물약 3개 (5) ", true), "물약 3개 (5) 를");
  EXPECT_EQ(Helper::GetPostString1("하늘", false), "으로");
  EXPECT_EQ(Helper::GetPostString1("바다", false), "로");
  // With no Korean syllable to judge by, the form used after a final consonant is taken.
  EXPECT_EQ(Helper::GetPostString2("", false), "은");
  EXPECT_EQ(Helper::GetPostString3("Elf", false), "이");
  Wording::Instance() = {};
}

TEST(HangulTest, EachLetterHasItsKey) {
  EXPECT_EQ(Helper::codeChoToChar(10), 'T');
  EXPECT_EQ(Helper::codeJungToChar(5), 'p');
  EXPECT_EQ(Helper::codeJongToChar(0), '\0');
  // Index 3 is ㄳ, which takes two keys and so has no single letter; 28 is one past the last final.
  EXPECT_EQ(Helper::codeJongToChar(3), '.');
  EXPECT_EQ(Helper::codeJongToChar(27), 'g');
  EXPECT_EQ(Helper::codeJongToChar(28), '.');
  EXPECT_EQ(Helper::KrToChar("ㅃ"), 'Q');
  EXPECT_EQ(Helper::KrToChar("ㅣ"), 'l');
  for (const char* other : {"가", "ㅘ", ""}) EXPECT_EQ(Helper::KrToChar(other), '\0') << other;
}

// A consonant joins the syllable before it as a final until a vowel claims it: rks is 간, rksk is
// 가나, and a backspace gives 간 back. From a final of two consonants just the second moves on, so 닭
// and k make 달가, but ㅆ is one letter and moves whole, as in 가싸. ㄸ can't be a final and starts a
// new syllable, and K, which has no shifted letter, counts as k.
TEST(HangulTest, KeysBecomeSyllables) {
  // '<' is a backspace.
  const std::pair<const char*, const char*> cases[] = {{"rk", "가"},      {"rks", "간"},
                                                       {"rksk", "가나"},  {"rksk<", "간"},
                                                       {"rhk", "과"},     {"ekfr", "닭"},
                                                       {"ekfrk", "달가"}, {"ekfrk<", "닭"},
                                                       {"ekfr<r", "닭"},  {"rhk<k", "과"},
                                                       {"rK", "가"},      {"Rk", "까"},
                                                       {"rk1s", "가1ᄂ"}, {"rkkr", "가ᅡᄀ"},
                                                       {"rkE", "가ᄄ"},   {"rk<", "ᄀ"},
                                                       {"rk<<", ""},      {"<", ""},
                                                       {"rkTk", "가싸"},  {"gksrmf", "한글"},
                                                       {"dkTdj", "았어"}, {"dkssudgktpdy", "안녕하세요"},
                                                       {"rkqtr", "값ᄀ"}};
  for (const auto& [keys, text] : cases) {
    // A new composer for each case, or the unfinished syllable of one would run into the next.
    HangulLibrary::Hangul hangul;
    std::string source;
    for (const char key : std::string_view(keys)) hangul.Input(source, key == '<' ? '\b' : key);
    EXPECT_EQ(source, text) << keys;
  }
}

}  // namespace
