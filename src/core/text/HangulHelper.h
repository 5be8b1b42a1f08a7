#pragma once

// Korean syllables: a syllable is an initial consonant (cho), a vowel (jung) and perhaps a final consonant
// (jong), each given by its place in the alphabet's order; jong 0 is none. Texts that name one letter hold
// just that.
class HangulHelper {
 public:
  static constexpr int32_t hangulStartCode = 44032, hangulEndCode = 55199;

  static std::string GetChar(int32_t cho, int32_t jung, int32_t jong);
  static std::string GetChar(int32_t code);
  static bool IsHangul(std::string_view lastChar);
  // The code of the first letter that is no blank or line feed; 0 if there is none.
  static int32_t GetUnicode(std::string_view lastChar);
  // Only for syllables: nothing is checked.
  static int32_t GetCho(std::string_view lastChar);
  static int32_t GetJung(std::string_view lastChar);
  static int32_t GetJong(std::string_view lastChar);

  // The syllable as it is written at the start of a word; empty when it stays as it is.
  static std::string GetDuem(std::string_view lastChar);

  // The particle that follows `str`, behind it or by itself: 으로 or 로, 은 or 는, 이 or 가, 을 or 를. Only
  // when the game speaks Korean.
  static std::string GetPostString1(std::string_view str, bool fullstring);
  static std::string GetPostString2(std::string_view str, bool fullstring);
  static std::string GetPostString3(std::string_view str, bool fullstring);
  static std::string GetPostString4(std::string_view str, bool fullstring);

  // ---- The keyboard: compound vowels and finals are typed as two keys. ----

  static bool IsDoubleJung(int32_t code);
  static bool IsDoubleJong(int32_t code);
  // Of any other code they leave `first` and `last` alone.
  static void DivideDoubleJung(int32_t code, int32_t& first, int32_t& last);
  static void DivideDoubleJong(int32_t code, int32_t& first, int32_t& last);
  // The reverse; -1 if the two make no compound.
  static int32_t JoinJung(int32_t first, int32_t last);
  static int32_t JoinJong(int32_t first, int32_t last);

  // The keys by place; '.' for what has none of its own.
  static constexpr std::string_view kChoKeys = "rRseEfaqQtTdwWczxvg";
  static constexpr std::string_view kJungKeys = "koiOjpuPh...yn...bm.l";
  static constexpr std::string_view kJongKeys{"\0rR.s..ef.......aq.tTdwczxvg", 28};
  static char codeChoToChar(int32_t code) { return Key(kChoKeys, code); }
  static char codeJungToChar(int32_t code) { return Key(kJungKeys, code); }
  static char codeJongToChar(int32_t code) { return Key(kJongKeys, code); }
  // Of a consonant or vowel that stands alone; 0 for everything else.
  static char KrToChar(std::string_view key);

 private:
  static char Key(std::string_view keys, int32_t code) {
    return code >= 0 && code < std::ssize(keys) ? keys[static_cast<size_t>(code)] : '.';
  }
};
