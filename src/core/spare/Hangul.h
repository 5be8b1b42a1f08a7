#pragma once

namespace HangulLibrary {

// Composes Korean syllables at the end of a text from the keys of a Korean keyboard, given as Latin letters.
// What is being composed is the text's last letter; it may be taken up again after a backspace.
class Hangul {
 public:
  // The next key starts a new syllable.
  void InitState() { _composing = false; }
  // Backspace is the key 8. What is no letter ends the syllable and is added as it is.
  void Input(std::string& source, char ch);

 private:
  void Backspace(std::u32string& text);
  void Type(std::u32string& text, char key);
  bool _composing = false;
};

}  // namespace HangulLibrary
