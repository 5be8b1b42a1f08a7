#pragma once
#include "engine/skeleton/SkeletonRenderer.h"
#include "enums/Resource.h"
#include "tables/Character.h"
#include "ui/framework/Widgets.h"

class Hero;
class Slot_Equip;
struct DBGame_tb_player;

// A live hero among widgets, dressed, and on request with its pet. It moves on while the game is paused. Layouts have it
// as the widget <Portrait>.
class UIPortrait : public Component {
 public:
  // Shows a hero of the server's lists.
  void Refresh(const DBGame_tb_player& player, bool hideHelmet, bool hideSkin, bool isPet = false,
               bool isPetFrontAtPlayer = false);
  // Shows a hero that is yet to be made.
  void Refresh(std::vector<int32_t> customizingKeys, std::vector<int32_t> equipKeys, bool hideHelmet);
  // Shows the bare body with its looks.
  void Refresh(std::vector<int32_t> customizingKeys);
  // Shows a hero of the scene as it is, or in another skin.
  void Refresh(Hero* hero, bool isPet = false, bool isPetFrontAtPlayer = false);
  void Refresh(Hero* hero, const Table_Character_Skin::Values* skinInfo, bool isPet, bool isPetFrontAtPlayer);
  void Refresh(Hero* hero, int32_t skinKey, bool hideSkin, bool isPet, bool isPetFrontAtPlayer);
  // Gives hero and pet back to their pools. Owners call it when they hide.
  void Release();
  // Releases all portraits below an object that is about to be emptied.
  static void ReleaseAll(const SceneObject& parent);

  void ShowLevelEffect();
  // Greys and freezes the figure.
  void SetGrayScale(bool on);
  void SetLight(bool on);
  void StopAnim();

  FIELDS(Component, _stage)

 private:
  using Skin = Table_Character_Skin::Values;
  // All that there is to show, wherever it is known from.
  struct Look {
    const Skin* skin = nullptr;  // none: only the bare body
    std::vector<int32_t> customizingKeys, equipKeys, skinKeys;
    bool hideHelmet = false;
    std::shared_ptr<Slot_Equip> weapon;
    int32_t petKey = 0;
    bool isPetFrontAtPlayer = false;
  };

  void Show(Look look);
  Task<> CoShow(Look look);
  Task<> LoadPetResource(int32_t petKey, bool isFrontAtPlayer);
  Task<> CoShowLevelEffect();
  engine::SkeletonRenderer* Anim() const;
  void ApplyGrey();

  Ref<SceneObject> _stage;  // the place of the feet, scaled from the world's units to those of the UI
  engine::Spawned<SceneObject> _body, _pet;
  Job<> _showing;
  bool _is_grey = false;
};

// The portrait on a class's button, with a glow for the class that is chosen.
class UIPortraitClass final : public UIPortrait {
 public:
  Ref<SceneObject> backGroundEffect;
  FIELDS(UIPortrait, backGroundEffect)
};

// A live monster among widgets, as large as fits the portrait's rectangle.
class UIPortrait_Monster final : public Component {
 public:
  void Init(prefab id);
  void Release();

  FIELDS(Component, _figure)

 private:
  Task<> CoShow(std::string look);

  Ref<engine::SkeletonRenderer> _figure;
  std::string _look;  // that was asked for last
};
