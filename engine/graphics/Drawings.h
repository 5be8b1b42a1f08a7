#pragma once
#include "engine/core/Task.h"
#include "engine/graphics/Sprite.h"

namespace engine {

// The drawings that come with the game, by file name: NAME.svg or NAME.png in any folder below `content`.
// Layouts name them. A service: engine.Get<Drawings>().
//
// An SVG may say more of itself, in attributes of its root and in its own units:
//   data-border="12"       how wide the borders are that keep their size, or "left, top, right, bottom"
//   data-unit="400"        how much of it is a unit of the world; 100 unless it says so
//   data-pivot="0.5, 0"    the point that stands at its object's place, from the lower left corner
class Drawings : public TaskOwner {
 public:
  explicit Drawings(std::string folder = "content") : _folder(std::move(folder)) {}

  // Read when first asked for. A name with slashes in it is a path below `content`, without its ending. None, and a
  // log line, if there is no such drawing.
  SpritePointer Find(std::string_view name);
  // Reads a whole folder below `content` ahead, aside from the game: its drawings are then found at once.
  Task<> Load(std::string folder);
  // Reads these aside from the game, and makes them ready to be drawn. Large drawings of the world stay only while
  // somebody holds them.
  Task<std::vector<SpritePointer>> Load(std::vector<std::string> names);

 private:
  std::string PathOf(std::string_view name);

  std::string _folder;
  std::map<std::string, std::string, std::less<>> _paths;
  std::set<std::string, std::less<>> _missing;
};

}  // namespace engine
