/*
 * Decides what happens when each scene opens. The start scene tells its story once and goes on to
 * the logo by time, touch or key. The overrides of the Scene_Base classes call its version first,
 * so that the base has done its part before they report a screen, open a panel or load another
 * scene.
 */
#include "app/scenes/Scenes.h"

#include "app/scenes/SceneController.h"
#include "core/Analytics.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "engine/core/Engine.h"
#include "engine/storage/Preferences.h"
#include "engine/tween/Moves.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/window/Input.h"
#include "game/realtime/QvClient.h"
#include "ui/framework/UIManager.h"

using namespace engine;

REGISTER_COMPONENT(Scene_Start);
REGISTER_COMPONENT(Scene_WorldRegion);
REGISTER_COMPONENT(Scene_Dungeon);
REGISTER_COMPONENT(Scene_FieldStage);
REGISTER_COMPONENT(Scene_PVPNormal);
REGISTER_COMPONENT(Scene_FriendlyPVP);
REGISTER_COMPONENT(Scene_Tutorial);
REGISTER_COMPONENT(Scene_Maintenance);
REGISTER_COMPONENT(Scene_Restart);
REGISTER_COMPONENT(Scene_LoadVillage);

// ---- Scene_Start ----

void Scene_Start::OnStarted() { StartRoutine(CoFirstRun()); }

// The times fit together: the story fades in over 1.2 seconds, starts to fade out at 3.8 and is
// gone at 5.0, just when the waits of 2 and 3 seconds are over.
Task<> Scene_Start::CoFirstRun() {
  Preferences& preferences = engine().Get<Preferences>();
  if (preferences.GetInt("IsFirstOpen") == 0) {
    // Written before the story begins, so a story cut short by a touch still counts as told.
    preferences.SetInt("IsFirstOpen", 1);
    if (SceneObject* story = _first_story.Make(&object())) {
      auto& light = *story->GetComponent<CanvasGroup>();
      FadeTo(light, 1, 1.2f).From(0);
      FadeTo(light, 0, 1.2f).Delay(3.8f);
    }
    co_await Seconds(2);
    engine().Get<LayoutFiles>().Find("Scene_Logo");  // while nothing moves, so that the title comes at once
    co_await Seconds(3);
  }
  LoadLogo();
}

// A touch or key leads to the logo even while CoFirstRun is still waiting.
void Scene_Start::OnFrame() {
  const Input& input = engine().Get<Input>();
  if (input.TouchCount() > 0 || input.AnyKeyPressed()) LoadLogo();
}

// Nothing is there yet that would have to be taken down.
void Scene_Start::LoadLogo() { engine().LoadScene("Logo"); }

// ---- The modes of play ----

void Scene_WorldRegion::OnCreated() {
  Scene_Base::OnCreated();
  Analytics::SetCurrentScreen("WorldRegion", "Awake");
}
void Scene_WorldRegion::OnStarted() {
  Scene_Base::OnStarted();
  // Scene_Base::OnCreated has set this already; here it undoes a change made between creation and
  // start.
  engine().clock.time_scale = 1;
}

void Scene_FieldStage::OnCreated() {
  Scene_Base::OnCreated();
  Analytics::SetCurrentScreen("Field", "Awake");
}
void Scene_FieldStage::OnStarted() {
  Scene_Base::OnStarted();
  engine().clock.time_scale = 1;
  const QvClient* client = QvClient::Instance();
  // The field needs a hero and a client that is both logged in and connected. Without any one of
  // them the player goes to WorldRegion instead.
  if (!HeroOrNull() || !client || !client->AuthStatus() || !client->IsConnected())
    SceneController::LoadScene("WorldRegion");
}

void Scene_PVPNormal::OnCreated() {
  Scene_Base::OnCreated();
  Analytics::SetCurrentScreen("Scene_PVPNormal", "Awake");
}

void Scene_FriendlyPVP::OnCreated() {
  Scene_Base::OnCreated();
  Analytics::SetCurrentScreen("FriendlyPVP", "Awake");
}

void Scene_Tutorial::OnStarted() {
  Scene_Base::OnStarted();
  Analytics::SetCurrentScreen("Tutorial", "Start");
  engine().clock.time_scale = 1;
}

// ---- The others ----

void Scene_Maintenance::OnStarted() {
  Scene_Base::OnStarted();
  Analytics::SetCurrentScreen("Maintenance", "Start");
  if (UIManager* panels = UIManager::Instance()) panels->ShowPanel(EUIPanelType::Panel_Maintenance);
}

void Scene_Restart::OnStarted() {
  Scene_Base::OnStarted();
  engine().clock.time_scale = 1;
  SceneController::LoadScene("WorldRegion");
}

// This class is no Scene_Base, so it never becomes the current script.
void Scene_LoadVillage::OnCreated() { Analytics::SetCurrentScreen("LoadVillage", "Awake"); }
void Scene_LoadVillage::OnStarted() { SceneController::LoadScene("WorldRegion"); }
