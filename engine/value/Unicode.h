#pragma once

// Texts are UTF-8. Where the game counts characters, it counts UTF-16 units, as its servers do.
namespace engine {

// Takes the first code point off `rest`; what is no UTF-8 gives U+FFFD. 0 at the end.
char32_t NextCodePoint(std::string_view& rest);
void AppendCodePoint(std::string& text, char32_t code_point);
std::u32string ToCodePoints(std::string_view text);
std::string FromCodePoints(std::u32string_view code_points);

// UTF-16 units: a character beyond U+FFFF counts two.
size_t TextLength(std::string_view text);
// `length` units from unit `start` on, or what there is of them. A character that would be cut in two stays
// out.
std::string_view CutText(std::string_view text, size_t start, size_t length = std::string_view::npos);

// Puts U+FFFD for what is no UTF-8.
std::string RepairText(std::string_view text);

std::string_view Trim(std::string_view text);  // white space of all scripts
std::string LowerCase(std::string_view text);
std::string UpperCase(std::string_view text);
// One pass from the left; an empty `from` changes nothing.
std::string ReplaceAll(std::string_view text, std::string_view from, std::string_view to);

// A regular expression over code points. One that cannot be read is logged and matches nothing.
class TextPattern {
 public:
  explicit TextPattern(std::string_view expression);
  ~TextPattern();
  TextPattern(TextPattern&&) noexcept;

  bool Matches(std::string_view text) const;  // the whole text
  bool Occurs(std::string_view text) const;   // anywhere in it
  // `replacement` may name groups: $1.
  std::string Replace(std::string_view text, std::string_view replacement) const;

 private:
  struct Compiled;
  std::unique_ptr<Compiled> _compiled;
};

}  // namespace engine
