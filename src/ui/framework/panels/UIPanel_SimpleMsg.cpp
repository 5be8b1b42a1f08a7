/*
 * Uses its lines as a ring: a message takes the next line, pops in, and fades out after three
 * seconds.
 */
#include "ui/framework/panels/UIPanel_SimpleMsg.h"

REGISTER_COMPONENT(UIPanel_SimpleMsg);

static constexpr Color kYellow{1, 0.92f, 0.016f, 1};

void UIPanel_SimpleMsg::OnCreated() {
  for (const auto& line : _texts) line->object().SetActive(false);
}

void UIPanel_SimpleMsg::Show(std::string msg, std::optional<Color> text_color) {
  // Also keeps the remainder below from dividing by 0.
  if (_texts.empty()) return;
  object().SetActive(true);
  CanvasGroup& line = *_texts[_index];
  _index = (_index + 1) % _texts.size();
  // The old fade of a reused line would otherwise go on dimming the new message.
  KillTweensOn(line.object());
  line.object().SetActive(true);
  auto& text = *line.object().GetComponentInChildren<Text>();
  text.SetText(std::move(msg));
  text.color = text_color.value_or(kYellow);
  ScaleTo(line.object(), 1, 0.3f).From(0.5f).With(Ease::OutBounce).RealTime();
  FadeTo(line, 0, 0.5f).From(1).Delay(3).RealTime();
}
