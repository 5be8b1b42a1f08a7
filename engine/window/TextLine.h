#pragma once

namespace engine {

enum class Key : uint8_t;

// The one text that the keyboard writes into: a text field opens it, shows it while it is open, and reads how
// it ended. On a phone this is where the system's keyboard comes up.
class TextLine {
 public:
  struct Options {
    bool digits_only = false;
    bool multi_line = false;  // Enter begins a new line instead of submitting
    size_t limit = 0;         // longest text, in UTF-16 units; 0: any
  };
  enum class State { Closed, Open, Submitted, Cancelled };

  void Open(std::string text, const Options& options);
  void Close(State state = State::Closed);
  bool IsOpen() const { return _state == State::Open; }
  State GetState() const { return _state; }

  const std::string& Text() const { return _text; }
  size_t Caret() const { return _caret; }  // in bytes
  void SetCaret(size_t caret);
  // What is still being put together, as Hangul is: shown at the caret, not yet part of the text.
  const std::string& Composing() const { return _composing; }

  // From the keyboard.
  void Insert(std::string_view text);
  void Compose(std::string text) { _composing = std::move(text); }
  void Press(Key key);

 private:
  size_t Before(size_t caret) const;
  size_t After(size_t caret) const;

  State _state = State::Closed;
  Options _options;
  std::string _text, _composing;
  size_t _caret = 0;
};

}  // namespace engine
