// Draws a panel, or any other layout (a room too), into a picture: shot Panel_MessageBox out.png [WIDTH HEIGHT]
// "shot all FOLDER" draws every panel that has a layout, and every sample.
#include <filesystem>
#include <iostream>

#include "core/EnumName.h"
#include "data/tables/TableFolder.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/storage/Files.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/LayoutFiles.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Theme.h"
#include "engine/window/Window.h"
#include "tools/shot/Sample.h"

using namespace engine;

static std::optional<EUIPanelType> PanelNamed(const std::string& name) {
  for (int32_t i = 1; i <= static_cast<int32_t>(EUIPanelType::Panel_LetterBox); ++i)
    if (EnumName(static_cast<EUIPanelType>(i)) == name) return static_cast<EUIPanelType>(i);
  return {};
}

static void Show(const std::string& name, Engine& engine) {
  UIManager& ui = engine.Create("UI").AddComponent<UIManager>();
  if (const auto sample = Sample::All().find(name); sample != Sample::All().end()) {
    sample->second(ui);
  } else if (const auto panel = PanelNamed(name)) {
    ui.ShowPanel(*panel);
  } else {
    const SceneObject* layout = engine.Get<LayoutFiles>().Find(name);
    const bool is_panel = layout && RectTransform::Of(*layout) && !layout->GetComponent<Canvas>();
    if (layout) Instantiate(*layout, is_panel ? &ui.object() : nullptr);
  }
}

static void Draw(const std::string& name, const std::string& file, Window& window, Vec2 size) {
  Engine engine;
  Screen& screen = engine.Get<Screen>();
  screen.SetPainter(window.painter());
  screen.SetSize(size);
  // Behind a panel there is the night; a room is seen by this one too.
  engine.Create("Camera").AddComponent<Camera>().background = engine.Get<Theme>().GetColor("night");
  Show(name, engine);
  for (int frame = 0; frame < 60; ++frame) engine.Advance(1.0 / 60);
  WriteFile(file, EncodePng(screen.Shot()));
}

static std::set<std::string> AllNames() {
  std::set<std::string> names;
  for (const auto& file : std::filesystem::directory_iterator("content/ui/panels")) names.insert(file.path().stem());
  for (const auto& [name, show] : Sample::All()) names.insert(name);
  return names;
}

int main(int count, char** arguments) {
  if (count < 3) {
    std::cerr << "usage: shot LAYOUT PICTURE.png [WIDTH HEIGHT], or shot all FOLDER\n";
    return 2;
  }
  const std::string name = arguments[1], target = arguments[2];
  const int width = count > 4 ? std::atoi(arguments[3]) : 720, height = count > 4 ? std::atoi(arguments[4]) : 1280;
  Window window({.title = "shot", .width = width, .height = height, .visible = false});
  if (!window.painter()) {
    std::cerr << "there is no OpenGL here\n";
    return 1;
  }
  TableFolder::ReadAll();
  const Vec2 size{static_cast<float>(width), static_cast<float>(height)};
  if (name != "all") {
    Draw(name, target, window, size);
    return 0;
  }
  for (std::string one : AllNames()) {
    const std::string picture = one;
    std::replace(one.begin(), one.end(), ':', '-');
    Draw(picture, target + "/" + one + ".png", window, size);
  }
}
