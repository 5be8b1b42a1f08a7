/*
 * Edits one UTF-8 text around a caret that counts bytes and stays at the start of a character.
 * Open puts the caret at the end; Insert and Press change the text only while the line is open,
 * and Close records how it ended but leaves the text to be read.
 */
#include "engine/window/TextLine.h"

#include "engine/value/Unicode.h"
#include "engine/window/Input.h"

namespace engine {

void TextLine::Open(std::string text, const Options& options) {
  _state = State::Open;
  _options = options;
  _text = std::move(text);
  _composing.clear();
  _caret = _text.size();
}

void TextLine::Close(State state) {
  _state = state;
  _composing.clear();
}

static bool Continues(char byte) { return (byte & 0xC0) == 0x80; }

// Steps back over bytes of the form 10xxxxxx to a character's first byte: after one letter and a
// two-byte character, from 3 to 1.
size_t TextLine::Before(size_t caret) const {
  while (caret > 0 && Continues(_text[--caret])) continue;
  return caret;
}

size_t TextLine::After(size_t caret) const {
  while (caret < _text.size() && Continues(_text[++caret])) continue;
  return caret;
}

void TextLine::SetCaret(size_t caret) {
  _caret = std::min(caret, _text.size());
  while (_caret > 0 && Continues(_text[_caret])) --_caret;
}

void TextLine::Insert(std::string_view text) {
  if (!IsOpen()) return;
  std::string fitting;
  for (char c : text) {
    const bool breaks = c == '\n' || c == '\r';
    // Line breaks depend on multi_line alone, even with digits_only; a carriage return is dropped
    // either way.
    if (breaks ? _options.multi_line && c == '\n' : !_options.digits_only || (c >= '0' && c <= '9')) fitting += c;
  }
  if (_options.limit) {
    // The new text is cut, not the old: with a limit of 10 and 8 units present, 2 fit. The
    // comparison keeps the unsigned difference from wrapping when Open was given a longer text.
    const size_t length = TextLength(_text);
    fitting = std::string(CutText(fitting, 0, _options.limit > length ? _options.limit - length : 0));
  }
  _text.insert(_caret, fitting);
  _caret += fitting.size();
}

void TextLine::Press(Key key) {
  if (!IsOpen() || !_composing.empty()) return;  // the keys belong to what is being put together
  switch (key) {
    case Key::Back: return Close(State::Cancelled);
    case Key::Enter: return _options.multi_line ? Insert("\n") : Close(State::Submitted);
    case Key::Left: _caret = Before(_caret); break;
    case Key::Right: _caret = After(_caret); break;
    case Key::Up:
    case Key::Home: _caret = 0; break;
    case Key::Down:
    case Key::End: _caret = _text.size(); break;
    case Key::Delete: _text.erase(_caret, After(_caret) - _caret); break;
    case Key::Backspace: {
      const size_t start = Before(_caret);
      _text.erase(start, _caret - start);
      _caret = start;
      break;
    }
    case Key::Count: break;
  }
}

}  // namespace engine
