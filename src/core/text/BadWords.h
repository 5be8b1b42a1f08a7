#pragma once

// A typed text in which bad words are found however they are written: in any case, and with signs that look alike.
// A word is also found inside of others, unless it stands in its list as "=word": "=ass" spares the classes.
class BadWords {
 public:
  explicit BadWords(std::string_view text);

  bool Has(std::string_view word) const;
  // A capital stays one.
  void Replace(std::string_view word, std::string_view by);
  std::string Text() const;

 private:
  struct Sign {
    std::string typed, outline;
    bool is_letter = false, is_capital = false, is_hangul = false;
  };
  using Signs = std::vector<Sign>;

  static Sign Look(char32_t sign);
  static Signs Read(std::string_view text);
  bool IsEdge(size_t at) const;
  bool Matches(size_t at, const Signs& word, bool alone) const;
  size_t Find(const Signs& word, bool alone, size_t from) const;

  Signs _signs;
};
