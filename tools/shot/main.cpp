// Draws a layout into a picture: shot Panel_MessageBox out.png [WIDTH HEIGHT]
#include <fstream>
#include <iostream>

#include "engine/core/Engine.h"
#include "engine/graphics/Painter.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/LayoutFiles.h"
#include "engine/ui/Theme.h"
#include "engine/ui/Ui.h"
#include "engine/window/Window.h"

using namespace engine;

int main(int count, char** arguments) {
  if (count < 3) {
    std::cerr << "usage: shot LAYOUT PICTURE.png [WIDTH HEIGHT]\n";
    return 2;
  }
  const int width = count > 4 ? std::atoi(arguments[3]) : 720,
            height = count > 4 ? std::atoi(arguments[4]) : 1280;
  Window window({.title = "shot", .width = width, .height = height, .visible = false});
  if (!window.painter()) {
    std::cerr << "there is no OpenGL here\n";
    return 1;
  }
  Engine engine;
  Ui& ui = engine.Get<Ui>();
  ui.SetScreenSize({static_cast<float>(width), static_cast<float>(height)});
  SceneObject& canvas = engine.Create("Canvas");
  canvas.AddComponent<Canvas>();
  if (!engine.Get<LayoutFiles>().Make(arguments[1], &canvas)) return 1;
  for (int frame = 0; frame < 3; ++frame) engine.Advance(0.1);

  DrawList list;
  ui.Draw(list);
  View view;
  view.to_clip = {2.0f / static_cast<float>(width), 0, 0, 2.0f / static_cast<float>(height), -1, -1};
  view.clear = engine.Get<Theme>().GetColor("night-deep");
  window.painter()->Draw(list, view);
  const std::vector<uint8_t> png = EncodePng(window.painter()->Read());
  std::ofstream(arguments[2], std::ios::binary)
      .write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
}
