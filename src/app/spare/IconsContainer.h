#pragma once
#include "engine/core/Component.h"
#include "engine/graphics/Sprite.h"

enum class texture : int32_t;

// Hands out the sprites that a layout set on it, by texture id: each belongs to the ids that name its file, whatever the
// folder and the case of its letters. For the game's own icons ask ResourceManager::LoadSprite.
class IconsContainer final : public engine::Component {
 public:
  std::vector<engine::SpritePointer> items;  // empty once it has started
  std::function<void(float progress, const std::string& text)> onComplete;
  float progress = 0;  // 1 when all are sorted in

  // None, and a line in the log, for an id that no table knows.
  engine::SpritePointer GetSprite(texture id) const;

  void OnStarted() override { StartRoutine(CoSort()); }
  FIELDS(engine::Component, items)

 private:
  engine::Task<> CoSort();
  std::map<texture, engine::SpritePointer> dicItems;
};

// Switches the image beside it on once its sprite is there, and lets go of the sprite a little later. An Image that shows
// from the beginning needs none of this: it has a sprite of its own.
class AddressableImage final : public engine::Component {
 public:
  engine::SpritePointer _sprite;

  void OnStarted() override { StartRoutine(CoShow()); }
  FIELDS(engine::Component, _sprite)

 private:
  engine::Task<> CoShow();
};
