/*
 * Keeps the first scene script to be created as the current one until it is destroyed, and runs
 * the back key loop for it.
 */
#include "app/scenes/Scene_Base.h"

#include "app/AppInitializer.h"
#include "app/scenes/Brightness.h"
#include "app/scenes/Scenes.h"
#include "engine/core/Engine.h"
#include "engine/window/Input.h"
#include "game/dungeon/DungeonInfo.h"
#include "ui/framework/UIManager.h"

using namespace engine;

namespace {
struct Current {
  Ref<Scene_Base> script;
};
Ref<Scene_Base>& TheCurrent() { return Engine::Current().Get<Current>().script; }
}  // namespace

Scene_Base* Scene_Base::Instance() { return TheCurrent().get(); }

void Scene_Base::OnCreated() {
  // A second script changes nothing here, and OnDestroyed ignores it too.
  if (TheCurrent()) return;
  TheCurrent() = this;
  // Is() reads TheCurrent(), so this test works only after the assignment above.
  if (!Is<Scene_Dungeon>()) DungeonInfo::Destroy();
  engine().clock.time_scale = 1;
  AppInitializer::Instance().Init();
}

void Scene_Base::OnStarted() {
  Brightness::Begin();
  StartRoutine(COSupportBackButton());
}

void Scene_Base::OnDestroyed() {
  if (TheCurrent() != this) return;
  TheCurrent() = nullptr;
  Brightness::End();
}

Task<> Scene_Base::COSupportBackButton() {
  for (;;) {
    // Gives up the frame first, so that the loop cannot spin while there is no UIManager.
    co_await NextFrame();
    co_await Until([this] { return engine().Get<Input>().IsPressed(Key::Back); });
    if (!UIManager::Instance()) continue;
    const bool is_taken = co_await UIManager::Instance()->HideByBackButton();
    // The panels may have gone during the wait, so the instance is asked for again.
    if (!is_taken && UIManager::Instance())
      UIManager::Instance()->ShowPanel(EUIPanelType::Panel_AskEscape, true, false);
  }
}
