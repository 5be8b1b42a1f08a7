// Draws a panel, or any other layout (a room too), into a picture: shot Panel_MessageBox out.png [WIDTH HEIGHT]
// or a figure in all its skins: shot MONSTER_DOG out.png
// "shot all FOLDER" draws every panel that has a layout, and every sample; "shot 'Panel_Player*' FOLDER" some of them.
#include <filesystem>
#include <iostream>
#include <sstream>

#include "data/tables/TableFolder.h"
#include "engine/assets/Assets.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/storage/Files.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/LayoutFiles.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Theme.h"
#include "engine/value/Unicode.h"
#include "engine/window/Window.h"
#include "journey/Journey.h"
#include "journey/Journeys.h"
#include "journey/Sight.h"
#include "tools/shot/Sample.h"

using namespace engine;

// Lays out one figure for each skin of the skeleton, two abreast, all sharing the same skeleton
// data.
static void ShowFigure(const std::string& name, Engine& engine) {
  constexpr int32_t kAbreast = 2;
  const SkeletonLook look = SkeletonLook::Find(name);
  // For two abreast this comes to 16 / 9, about 1.78, and it grows with kAbreast so that wider
  // rows still fit.
  engine.FindFirst<Camera>()->size = kAbreast * 8.0f / 9;
  int32_t count = 0;
  for (const auto& [skin, parts] : look.data->skins) {
    SceneObject& figure = engine.Create(skin);
    // The division is between integers, so figures 0 and 1 stand at y = 0.6 and figure 2 starts
    // the next row at x = -0.5, y = -0.4.
    figure.SetPosition({static_cast<float>(count % kAbreast) - 0.5f, 0.6f - static_cast<float>(count / kAbreast)});
    auto& renderer = figure.AddComponent<SkeletonRenderer>();
    renderer.SetLook({.name = name, .data = look.data, .skin = skin});
    // Cells are 1 apart, so a box of 0.9 leaves a gap between neighbours.
    renderer.FitInto({0.9f, 0.9f});
    ++count;
  }
}

// Tries the name as a sample, a panel, a skeleton and at last any layout. The order matters, since
// a sample often bears its panel's name and must win to bring its own content.
static void Show(const std::string& name, Engine& engine) {
  UIManager& ui = engine.Create("UI").AddComponent<UIManager>();
  if (const auto sample = Sample::All().find(name); sample != Sample::All().end()) {
    sample->second->show(ui);
  } else if (const auto panel = journey::PanelNamed(name)) {
    ui.ShowPanel(*panel);
  } else if (engine.Get<Assets>().Has("skeletons/" + name)) {
    ShowFigure(name, engine);
  } else {
    const SceneObject* layout = engine.Get<LayoutFiles>().Find(name);
    // A layout with a RectTransform but no Canvas of its own needs the UI as its parent; anything
    // else, such as a room, stands at the root of the scene.
    const bool is_panel = layout && RectTransform::Of(*layout) && !layout->GetComponent<Canvas>();
    if (layout) Instantiate(*layout, is_panel ? &ui.object() : nullptr);
  }
}

static bool DrawAlone(const std::string& name, const std::string& file, Vec2 size) {
  // Declared before the engine and so destroyed after it, because the engine's screen uses the
  // window's painter.
  Window window(
      {.title = "shot", .width = static_cast<int>(size.x), .height = static_cast<int>(size.y), .visible = false});
  TableFolder::ReadAll();
  Engine engine;
  Screen& screen = engine.Get<Screen>();
  screen.SetPainter(window.painter());
  screen.SetSize(size);
  // Behind a panel there is the night; a room is seen by this one too.
  engine.Create("Camera").AddComponent<Camera>().background = engine.Get<Theme>().GetColor("night");
  // Advancing draws nothing from here on; the single DrawFrame below makes the picture.
  screen.draws_frames = false;
  Show(name, engine);
  // Sixty steps make one second of engine time. While assets are loading, a step first waits up to
  // a second for the inbox, so slow files get real time to arrive.
  for (int frame = 0; frame < 60; ++frame) {
    if (engine.Get<Assets>().IsLoading()) engine.inbox.Wait(std::chrono::seconds(1));
    engine.Advance(1.0 / 60);
  }
  screen.DrawFrame();
  return window.painter() && WriteFile(file, EncodePng(screen.Shot()));
}

// What goes wrong on the way is told, and the picture shows how far it came.
static bool DrawInGame(const Sample& sample, const std::string& file) {
  // Comes before the journey, so the folders outlive the game that uses them.
  const journey::FreshFolders folders;
  journey::Journey journey("shot", {.headless = true, .settings = {"log_level=warning"}, .in_step = true});
  journey.expected_errors = {""};
  bool has_arrived = true;
  try {
    std::istringstream way(sample.way);
    for (std::string line; std::getline(way, line);) journey.Do(line);
    // A sample that is reached by its way alone has no function to run. If a step throws, this is
    // skipped along with the wait.
    if (sample.show) sample.show(*UIManager::Instance());
    journey.Wait(1.5);
  } catch (const std::exception& failure) {
    std::cerr << file << ": " << failure.what() << '\n';
    has_arrived = false;
  }
  journey.game().SavePicture(file);
  return has_arrived;
}

// The size counts just for pictures drawn alone; in a game the journey decides it.
static bool Draw(const std::string& name, const std::string& file, Vec2 size) {
  const auto sample = Sample::All().find(name);
  const bool is_in_game = sample != Sample::All().end() && !sample->second->way.empty();
  return is_in_game ? DrawInGame(*sample->second, file) : DrawAlone(name, file, size);
}

// The set merges a panel and a sample of the same name into one picture and sorts the names. The
// path is relative, so the tool must be started in the folder that holds content.
static std::set<std::string> AllNames() {
  std::set<std::string> names;
  for (const auto& file : std::filesystem::recursive_directory_iterator("content/ui/panels"))
    if (!file.is_directory()) names.insert(file.path().stem());
  for (const auto& [name, sample] : Sample::All()) names.insert(name);
  return names;
}

int main(int count, char** arguments) {
  if (count < 3) {
    std::cerr << "usage: shot LAYOUT PICTURE.png [WIDTH HEIGHT], or shot all FOLDER\n";
    return 2;
  }
  const std::string name = arguments[1], target = arguments[2];
  // The size is taken when both numbers are given; a width without a height is ignored.
  const int width = count > 4 ? std::atoi(arguments[3]) : 720, height = count > 4 ? std::atoi(arguments[4]) : 1280;
  const Vec2 size{static_cast<float>(width), static_cast<float>(height)};
  if (!name.ends_with("*") && name != "all") return Draw(name, target, size) ? 0 : 1;
  // "Panel_Player*" becomes "Panel_Player", and "all" becomes empty text, with which any name
  // starts.
  const std::string beginning = name == "all" ? "" : name.substr(0, name.size() - 1);
  // The &= below calls Draw whatever came before, so one failed picture does not stop the rest but
  // still makes the exit code 1.
  bool is_well = true;
  for (const std::string& one : AllNames())
    if (one.starts_with(beginning)) is_well &= Draw(one, target + "/" + ReplaceAll(one, ":", "-") + ".png", size);
  return is_well ? 0 : 1;
}
