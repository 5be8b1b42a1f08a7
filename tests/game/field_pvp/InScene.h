#pragma once
#include "app/scenes/SceneController.h"
#include "core/Messages.h"
#include "data/tables/TableManager.h"
#include "game/hero/Player.h"
#include "tests/game/OnServer.h"
#include "ui/framework/UIMessageBox.h"

// The real scenes of both duels on the local server, and an empty village to come home to.
struct InScene : OnServer {
  InScene() {
    for (const std::string name : {"PVPNormal", "FriendlyPVP"})
      engine.DefineScene(name, [this, name] { engine.Get<engine::LayoutFiles>().Make("Scene_" + name); });
    engine.DefineScene("WorldRegion", [this] { engine.Create("UI").AddComponent<UIManager>(); });
  }

  static Player& player() { return *Player::Instance(); }
  static void Tell(const ObserverSystem::Msg::Base& msg) { ObserverSystem::Handler::Broadcast(msg); }

  void Pass(double seconds) {
    for (; seconds > 0; seconds -= 0.05) engine.Advance(0.05);
  }
  // Runs frames, longer ones than Until, for as long as it takes.
  void PassUntil(const std::function<bool()>& condition) {
    Until([&] { return condition() || (engine.Advance(0.05), condition()); });
  }
  bool IsShown(std::string_view words) {
    return std::ranges::any_of(engine.FindAll<engine::Text>(), [&](const engine::Text* text) {
      return text->GetText().find(words) != std::string::npos;
    });
  }
  void UntilTold(int32_t text_key) {
    PassUntil([&] { return IsShown(TableManager::GetString(text_key)); });
  }
  // Closes whatever message comes up, until the village is there.
  void UntilHome() {
    PassUntil([&] {
      auto* box = engine.FindFirst<UIMessageBox>();
      if (box && box->IsShow()) engine::Start(box->HideByBackButton());
      return engine.SceneName() == "WorldRegion";
    });
  }
};
