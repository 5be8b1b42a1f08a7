#pragma once
#include "ui/framework/Widgets.h"

// A row of a log or of the chat: one text, of as many lines as it takes.
class Log_TextElement final : public Component {
 public:
  // Makes the text as high as its lines, at once.
  void UpdateSizeFitter() { _text_log->rect().SetHeight(_text_log->PreferredHeight(_text_log->rect().Width())); }

  Ref<Text> _text_log;
  FIELDS(Component, _text_log)
};
