/*
 * Shows the title and drives the states of the login. OnCreated hides everything, OnStarted
 * registers the states, and CoTitle plays the opening before it enters Loading; from there the
 * states change by themselves.
 */
#include "app/logo/Scene_Logo.h"

#include "app/logo/LoginState.h"
#include "app/logo/LogoStates.h"
#include "engine/core/Engine.h"
#include "engine/device/Device.h"
#include "engine/tween/Moves.h"

using namespace engine;

REGISTER_COMPONENT(Scene_Logo);

void Scene_Logo::OnCreated() {
  Scene_Base::OnCreated();
  _img_background->color = {0, 0, 0, 1};
  // Hero and title start at no size, so that TitleAnimation can make them grow out of nothing.
  _rect_hero->object().SetLocalScale({0, 0, 0});
  _rect_title_bg->object().SetLocalScale({0, 0, 0});
  _canvas_base->SetActive(false);
  _text_build_version->SetText("Version " + engine().Get<Device>().AppVersion());
}

// The back key does nothing here, so the base's routine is not started.
void Scene_Logo::OnStarted() {
  // All states must be added before CoTitle makes the first change.
  _fsm.AddState<Scene_LogoState_Loading>(&object(), ESceneLogoState::Loading);
  _fsm.AddState<Scene_LogoState_Init>(&object(), ESceneLogoState::Init);
  _fsm.AddState<Scene_LogoState_InitSignIn>(&object(), ESceneLogoState::SignIn);
  _fsm.AddState<Scene_LogoState_Login>(&object(), ESceneLogoState::Login);
  _fsm.AddState<Scene_LogoState_SelectServer>(&object(), ESceneLogoState::SelectServer);
  StartRoutine(CoTitle());
}

Task<> Scene_Logo::CoTitle() {
  co_await EndOfFrame();
  _canvas_base->SetActive(true);
  TitleAnimation();
  // As long as the background takes to turn from black to its full colour.
  co_await Seconds(1);
  _fsm.ChangeState(ESceneLogoState::Loading);
}

// The hero starts 0.1 seconds late and grows for 0.2, so it is done at 0.3, together with the
// title behind it.
void Scene_Logo::TitleAnimation() {
  ColorTo(*_img_background, {1, 1, 1, 1}, 1);
  _particle_hero_sword->SetActive(false);
  ScaleTo(_rect_title_bg->object(), 3, 0.3f).With(Ease::OutBack);
  ScaleTo(_rect_hero->object(), 3, 0.2f).With(Ease::OutCubic).Delay(0.1f);
  _particle_hero_sword->SetActive(true);
}

static void Shine(Graphic& title) {
  title.effects.shine = 0;
  TweenValue<float>(&title, 0, 1, 0.8f, [&title](float place) { title.effects.shine = place; }).OnEnd([&title] {
    title.effects.shine = 0;
  });
}

// A pass takes 0.8 seconds and the second starts after 0.5, so they overlap for 0.3 and end at
// 1.3.
void Scene_Logo::ShowTitleShinyEffect1() {
  Shine(*_titles_shiny1);
  CallLater("ShowTitleShinyEffect2", 0.5, [this] { ShowTitleShinyEffect2(); });
}

void Scene_Logo::ShowTitleShinyEffect2() { Shine(*_titles_shiny2); }
