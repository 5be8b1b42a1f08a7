/*
 * Holds a quest mark over its anchor, placed anew in each late frame; Show and the anchor each
 * have their own switch.
 */
#include "ui/hud/UIQuestMark.h"

REGISTER_COMPONENT(UIQuestMark);

void UIQuestMark::Init(WorldAnchor anchor, Vec2 offset) {
  _anchor = anchor;
  _offset = offset;
  OnLateFrame();
}

void UIQuestMark::Reset() {
  _anchor = {};
  Show(false);
}

void UIQuestMark::Show(bool show) {
  SceneObject& mark = _image->object();
  // Only a hidden mark pops up, so repeated calls do not restart the tween.
  if (show && !mark.IsActive()) ScaleTo(mark, 1.0f, 0.33f).From(0).With(Ease::OutBack).RealTime();
  mark.SetActive(show);
}

void UIQuestMark::SetColor(Color color) { _image->color = color; }

void UIQuestMark::OnLateFrame() {
  _image->SetEnabled(_anchor.Place(RectTransform::Need(object()), "head_top", _offset));
}
