/*
 * Measures the text at the label's width to set the block's height, then shows it at once or
 * tweens the number of visible letters.
 */
#include "ui/spare/StoryItem.h"

REGISTER_COMPONENT(StoryItem);

static constexpr float kMargin = 60, kSecondsALetter = 0.075f;

void StoryItem::SetText(std::string text, bool show_effect) {
  _text_comment->SetText(std::move(text));
  const RectTransform& area = _text_comment->rect();
  RectTransform::Need(object()).SetHeight(_text_comment->PreferredHeight(area.Width()) + kMargin);

  const int32_t letters = _text_comment->LetterCount();
  // A reveal still running for an earlier text would overwrite the count set next.
  KillTweens(*_text_comment);
  _text_comment->visible_letters = show_effect ? 0 : letters;
  if (!show_effect || letters == 0) return;
  // 40 letters take 3 seconds.
  TweenTo(*_text_comment, &Text::visible_letters, letters, static_cast<float>(letters) * kSecondsALetter)
      .With(Ease::Linear);
}
