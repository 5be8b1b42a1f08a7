/*
 * Gives a test an engine with one UIManager whose panels can be written as XML. TestTemplates
 * answers TryGetPrefab from that XML and passes types without an entry on to its base class; with
 * holds set, the jobs stay open until Release.
 */
#pragma once
#include "app/assets/AssetRefContainer.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/ui/LayoutFiles.h"
#include "engine/ui/UiDriver.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"

using namespace engine;
using enum EUIPanelType;

// Panels of a test's own beside those of the game; a load can be held back.
class TestTemplates : public AssetRefContainer_UIPanel {
 public:
  std::map<EUIPanelType, std::string> xml;
  bool holds = false;
  int loads = 0;
  std::vector<std::function<void()>> held;

  Job<const SceneObject*> TryGetPrefab(EUIPanelType type) override {
    ++loads;
    const auto own = xml.find(type);
    if (own == xml.end()) return AssetRefContainer_UIPanel::TryGetPrefab(type);
    // Read once per type and kept, because jobs hand out a pointer to its root; a map does not
    // move its elements as it grows.
    if (!_made.contains(type)) _made.emplace(type, Engine::Current().Get<LayoutFiles>().Read(own->second, "test"));
    Job<const SceneObject*> job;
    held.push_back([job, root = &_made.at(type).root()]() mutable { job.Finish(root); });
    if (!holds) Release();
    return job;
  }
  void Release() {
    // The list is emptied first, so a load requested by a finishing job does not disturb the loop.
    for (const auto& finish : std::exchange(held, {})) finish();
  }

 private:
  std::map<EUIPanelType, Template> _made;
};

// A scene with nothing but a panel manager.
struct PanelTest : testing::Test {
  Engine engine;
  UiDriver player{engine};
  // Declared before ui, so the templates are provided by the time the manager is made.
  TestTemplates& templates = [this]() -> TestTemplates& {
    auto made = std::make_unique<TestTemplates>();
    TestTemplates& raw = *made;
    engine.Provide<AssetRefContainer_UIPanel>(std::move(made));
    return raw;
  }();
  UIManager& ui = engine.Create("UI").AddComponent<UIManager>();

  void Wait(double seconds) { player.Wait(seconds); }
};
