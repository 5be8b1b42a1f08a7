#include "bench/Figure.h"
#include "engine/core/Engine.h"
#include "engine/ui/LayoutFiles.h"
#include "ui/framework/UIManager.h"

// A loaded panel shows in the same frame: no file is read and no layout is parsed for it.
FIGURE("showing and hiding a loaded panel, against making another copy of it", 0.5) {
  engine::Engine engine;
  UIManager& ui = engine.Create("UI").AddComponent<UIManager>();
  auto& layouts = engine.Get<engine::LayoutFiles>();
  ui.GetPanel(EUIPanelType::Panel_MessageBox);
  return bench::Ratio(
      [&] {
        ui.ShowPanel(EUIPanelType::Panel_MessageBox);
        ui.HidePanel(EUIPanelType::Panel_MessageBox);
      },
      [&] {
        layouts.Make("Panel_MessageBox", &ui.object())->Destroy(true);
        engine.Advance(0);
      });
}
