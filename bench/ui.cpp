/*
 * Compares a frame in which no widget was changed with one in which every text has just got a new
 * size. Both run the same steps, advance, clear and draw, so the difference is the work that the
 * changed texts cause.
 */
#include "engine/ui/Ui.h"

#include "bench/Figure.h"
#include "engine/core/Engine.h"
#include "engine/graphics/DrawList.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/LayoutFiles.h"
#include "engine/ui/Text.h"

using namespace engine;

// A panel full of rows, 1,000 widgets in all.
static const char* const kScreen = R"(
  <Canvas>
    <Node name="Rows" anchor="fill-top" size="0, 0" with="VerticalLayout ContentFitter">
      <Node repeat="200" with="HorizontalLayout" HorizontalLayout.spacing="8">
        <Image size="40, 40" sprite="card"/>
        <Text text="The lantern of the old inn, row {number}" LayoutElement.flexible="1"/>
        <Text text="{number} gold" style="value"/>
        <Image size="60, 40" sprite="button-gold" with="Button"/>
      </Node>
    </Node>
  </Canvas>)";

FIGURE("an idle frame of a screen with 1,000 widgets, against laying it out afresh", 0.05) {
  Engine engine;
  // Each of the 200 rows is one node with four children, which makes the 1,000 widgets.
  const Template screen = engine.Get<LayoutFiles>().Read(kScreen, "bench");
  const SceneObject& root = Instantiate(screen.root());
  const std::vector<Text*> texts = root.GetComponentsInChildren<Text>();
  DrawList list;
  const auto frame = [&] {
    engine.Advance(0.001);
    list.Clear();
    engine.Get<Ui>().Draw(list);
  };
  return bench::Ratio(frame, [&] {
    for (Text* text : texts) {
      TextStyle style = text->Style();
      // Switches between 20 and 21, so that each run really changes the style; any other size
      // first becomes 20.
      style.size = style.size == 20 ? 21 : 20;
      text->SetStyle(style);
    }
    frame();
  });
}
