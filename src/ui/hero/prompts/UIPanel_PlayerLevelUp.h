#pragma once
#include "engine/skeleton/SkeletonRenderer.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/hero/portraits/UIPortrait.h"

// Celebrates a new level, with the music hushed. Once the tutorial is behind the hero it goes by itself.
class UIPanel_PlayerLevelUp final : public UIPanel_Base {
 public:
  UIPanel_PlayerLevelUp() { pTweenFade(false); }

  void Show() override;
  void Hide() override;
  // Does nothing unless it is shown.
  void OnClick_Close();

  Ref<SceneObject> TutorialStep1;
  Ref<RectTransform> _rect_button_ok;

  FIELDS(UIPanel_Base, _dim, _uiPortrait, _imgPortrait, _effect_1, _effect_2, _text_level, _text_stat, TutorialStep1,
         _rect_button_ok)

 private:
  Task<> CoUpdate();
  void RestoreMusic();

  Ref<Image> _dim;
  Ref<UIPortrait> _uiPortrait;
  Ref<CanvasGroup> _imgPortrait;  // around the portrait
  Ref<engine::SkeletonRenderer> _effect_1;
  Ref<SceneObject> _effect_2;
  Ref<Text> _text_level, _text_stat;
  Job<> _auto_hide;
  bool _is_music_hushed = false;
};
