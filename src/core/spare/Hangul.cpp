/*
 * Turns single key presses into Korean letters at the end of a text. The text is decoded, changed
 * at its tail and encoded back into the caller's string. Typing and deleting both take the last
 * letter apart into numbers, change one and put the letter together again. Type changes that
 * letter only while _composing is set, so the flag must be right before Type runs.
 */
#include "core/spare/Hangul.h"

#include "core/text/HangulHelper.h"
#include "engine/value/Unicode.h"

namespace HangulLibrary {
namespace {

constexpr char32_t KIYEOK = 0x1100, A = 0x1161, GA = 0xAC00;  // the first initial, vowel and syllable
constexpr int32_t CHO_COUNT = 19, JUNG_COUNT = 21, JONG_COUNT = 28;
constexpr int32_t kOfOneInitial = JUNG_COUNT * JONG_COUNT;

int32_t Place(std::string_view keys, char key) {
  const size_t place = keys.find(key);
  return place == keys.npos ? -1 : static_cast<int32_t>(place);
}
int32_t ChoOf(char key) { return Place(HangulHelper::kChoKeys, key); }
int32_t JungOf(char key) { return Place(HangulHelper::kJungKeys, key); }
// Place 0 means no final, so a real one is above 0; -1 marks a key such as E that cannot end a
// syllable.
int32_t JongOf(char key) { return Place(HangulHelper::kJongKeys, key); }

// The parts of one letter of a text: -1 for what it lacks.
struct Syllable {
  int32_t cho = -1, jung = -1, jong = 0;

  Syllable() = default;
  // 한 is 54620, which is 10588 above GA: initial 10588 / 588 = 18, vowel 10588 % 588 / 28 = 0,
  // final 10588 % 28 = 4. A vowel standing alone gets no parts, so nothing joins it.
  explicit Syllable(char32_t letter) {
    const auto code = static_cast<int32_t>(letter - GA);
    if (letter >= GA && code < CHO_COUNT * kOfOneInitial)
      cho = code / kOfOneInitial, jung = code % kOfOneInitial / JONG_COUNT, jong = code % JONG_COUNT;
    else if (letter >= KIYEOK && letter < KIYEOK + CHO_COUNT)
      cho = static_cast<int32_t>(letter - KIYEOK);
  }
  char32_t Letter() const {
    if (jung < 0) return KIYEOK + static_cast<char32_t>(cho);
    return GA + static_cast<char32_t>(cho * kOfOneInitial + jung * JONG_COUNT + jong);
  }
};

// Capitals that stand for no letter of their own count as small ones.
char Filter(char key) {
  // With these seven capitals kept, each Latin letter is an initial or a vowel; Type relies on
  // that when it adds a consonant by its number.
  const bool is_plain = key >= 'A' && key <= 'Z' && std::string_view("EOPQRTW").find(key) == std::string_view::npos;
  return is_plain ? static_cast<char>(key - 'A' + 'a') : key;
}

}  // namespace

void Hangul::Input(std::string& source, char ch) {
  const char key = Filter(ch);
  std::u32string text = engine::ToCodePoints(source);
  if (key == 8)
    Backspace(text);
  else if ((key >= 'a' && key <= 'z') || (key >= 'A' && key <= 'Z'))
    Type(text, key);
  else
    text += static_cast<unsigned char>(key), _composing = false;
  source = engine::FromCodePoints(text);
}

void Hangul::Type(std::u32string& text, char key) {
  const int32_t cho = ChoOf(key), jung = JungOf(key), jong = JongOf(key);
  Syllable last = _composing && !text.empty() ? Syllable(text.back()) : Syllable();
  _composing = true;
  const auto replace = [&] { text.back() = last.Letter(); };

  if (jung >= 0) {
    const int32_t both = last.jong == 0 ? HangulHelper::JoinJung(last.jung, jung) : -1;
    if (last.cho >= 0 && last.jung < 0) {
      last.jung = jung;
      replace();
    } else if (both > 0) {
      last.jung = both;
      replace();
    } else if (last.jong > 0) {  // the final consonant, or its second half, begins the next syllable
      // A single final moves as a whole, because the division leaves both numbers alone: 간 and ㅏ
      // give 가나. Of 닭 (final 9), 8 stays and 1 moves: 달가.
      int32_t stays = 0, moves = last.jong;
      HangulHelper::DivideDoubleJong(last.jong, stays, moves);
      last.jong = stays;
      replace();
      Syllable next;
      // Finals and initials are numbered differently (ㄴ is 4 and 2), so the key links the two.
      next.cho = ChoOf(HangulHelper::codeJongToChar(moves));
      next.jung = jung;
      text += next.Letter();
    } else {
      text += A + static_cast<char32_t>(jung);
    }
    return;
  }
  const int32_t both = last.jong > 0 ? HangulHelper::JoinJong(last.jong, jong) : jong;
  if (last.jung >= 0 && both > 0) {
    last.jong = both;
    replace();
  } else {
    text += KIYEOK + static_cast<char32_t>(cho);
  }
}

void Hangul::Backspace(std::u32string& text) {
  if (text.empty()) return;
  Syllable last(text.back());
  text.pop_back();
  int32_t first = 0, second = 0;
  if (last.jong > 0) {
    HangulHelper::DivideDoubleJong(last.jong, first, second);
    // Still 0 after a single final, which thus disappears; 닭 becomes 달.
    last.jong = first;
  } else if (HangulHelper::IsDoubleJung(last.jung)) {
    HangulHelper::DivideDoubleJung(last.jung, first, second);
    last.jung = first;
  } else {
    // The consonant stays, and joins the syllable before as it did when it was typed.
    _composing = last.jung >= 0;
    // Taking the vowel from 가나 leaves ㄴ, which makes 간.
    if (_composing) Type(text, HangulHelper::codeChoToChar(last.cho));
    return;
  }
  _composing = true;
  text += last.Letter();
}

}  // namespace HangulLibrary
