/*
 * Checks that the cost of scrolling depends on the rows passed and not on the length of the list,
 * by taking a long and a short list through the same fifty rows.
 */
#include "bench/Figure.h"
#include "engine/core/Engine.h"
#include "engine/ui/LayoutFiles.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"

using namespace engine;

static const char* const kListScreen = R"(
  <Canvas>
    <RowList size="640, 900">
      <Text anchor="fill-top" size="0, 100"/>
    </RowList>
  </Canvas>)";

// Gives the work of scrolling through the first fifty rows of a list.
static std::function<void()> ScrollingOf(Engine& engine, const Template& screen, int32_t rows) {
  ListView* list = Instantiate(screen.root()).GetComponentInChildren<ListView>();
  list->Init(rows, [](ListView& view, int32_t index) {
    SceneObject* row = view.NewRow();
    row->GetComponent<Text>()->SetText(std::to_string(index));
    return row;
  });
  // Each run starts at row 0 again, which jumps back from row 49. The engine and the list are only
  // borrowed, so both must outlive the returned work.
  return [&engine, list] {
    for (int32_t row = 0; row < 50; ++row) {
      list->MoveTo(row);
      engine.Advance(0.001);
    }
  };
}

FIGURE("list-growth: scrolling a list of 10,000 rows, against one of 100", 1.2) {
  Engine engine;
  const Template screen = engine.Get<LayoutFiles>().Read(kListScreen, "bench");
  return bench::Ratio(ScrollingOf(engine, screen, 10'000), ScrollingOf(engine, screen, 100));
}
