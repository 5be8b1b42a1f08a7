#pragma once
#include "app/scenes/Scene_Base.h"
#include "core/FSM.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Text.h"

enum class ESceneLogoState : int32_t { Loading, Init, SignIn, Login, SelectServer };

// From launch to a signed-in player on a chosen server: the title, then one state after the other. Every return to the
// start (logout, a fatal error) comes back here and runs it all again.
class Scene_Logo final : public Scene_Base {
 public:
  void OnCreated() override;
  void OnStarted() override;

  // Light passes over the lettering, twice.
  void ShowTitleShinyEffect1();
  void ShowTitleShinyEffect2();

  FIELDS(Scene_Base, _canvas_base, _text_build_version, _img_background, _rect_hero, _rect_title_bg,
         _particle_hero_sword, _titles_shiny1, _titles_shiny2)

 private:
  engine::Task<> CoTitle();
  void TitleAnimation();

  engine::Ref<engine::SceneObject> _canvas_base;
  engine::Ref<engine::Text> _text_build_version;
  engine::Ref<engine::Image> _img_background;
  engine::Ref<engine::RectTransform> _rect_hero, _rect_title_bg;
  engine::Ref<engine::SceneObject> _particle_hero_sword;
  engine::Ref<engine::Graphic> _titles_shiny1, _titles_shiny2;
  FSMSystem<ESceneLogoState> _fsm;
};
