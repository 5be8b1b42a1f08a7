#pragma once
#include "ui/framework/Widgets.h"

// A block of text as high as what it says. It can write itself, letter by letter.
class StoryItem final : public Component {
 public:
  void SetText(std::string text, bool show_effect);
  FIELDS(Component, _text_comment)

 private:
  Ref<Text> _text_comment;
};
