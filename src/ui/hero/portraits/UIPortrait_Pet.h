#pragma once
#include "enums/Resource.h"
#include "ui/framework/Widgets.h"

// A live pet among widgets. Layouts have it as the widget <PetPortrait>.
class UIPortrait_Pet final : public Component {
 public:
  // Shows the pet of that key; one without a row changes nothing.
  void Init(int32_t petKey);
  void Init(prefab id);
  // Gives the pet back to its pool.
  void Release();

  FIELDS(Component, _stage)

 private:
  Task<> CoShow(prefab id);

  Ref<SceneObject> _stage;  // the place of the feet, scaled from the world's units to those of the UI
  engine::Spawned<SceneObject> _resource;
  Job<> _showing;
};
