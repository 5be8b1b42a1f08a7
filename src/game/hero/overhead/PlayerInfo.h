#pragma once
#include "engine/core/SceneObject.h"
#include "engine/graphics/SpriteRenderer.h"

class Hero;

// What floats over a hero's head, and stays there when it crouches or leaps. It hangs below the hero's object.
class OverheadSign : public engine::Component {
 public:
  void OnLateFrame() override { Place(); }

 protected:
  void Place();

  engine::Ref<Hero> _player;
};

// The small bars of HP and MP over the hero in a dungeon. They show for three seconds after either has changed. In a
// party the member's number shows instead.
class PlayerInfo final : public OverheadSign {
 public:
  void Init(Hero* hero);
  // Until the next change.
  void Hide();
  void SetAlpha(float alpha);
  float Alpha() const { return _hpProgress->color.a; }

  void OnLateFrame() override;
  FIELDS(engine::Component, _single, _multi, _hpProgress, _mpProgress, _index1, _index2, _index3)

 private:
  // One bar: it eases towards its value.
  struct Bar {
    int32_t seen = -1;
    float drawn = -1;
    // True if the value is another than in the last frame.
    bool Follow(int32_t value, int32_t most, float seconds, engine::SpriteRenderer& fill);
  };

  void Tick_Single();

  engine::Ref<engine::SceneObject> _single, _multi, _index1, _index2, _index3;
  engine::Ref<engine::SpriteRenderer> _hpProgress, _mpProgress;
  Bar _hp, _mp;
  float _fadeTime = 0;  // seconds until they are gone
};

// The mark over the player's own fighter in friendly PvP.
class PlayerInfo_FriendlyPVP final : public OverheadSign {
 public:
  void Init(Hero* player);
  void Show() { _container->SetActive(true); }
  void Hide() { _container->SetActive(false); }
  bool IsShown() const { return _container->IsActive(); }

  FIELDS(engine::Component, _container, _mark)

 private:
  engine::Ref<engine::SceneObject> _container, _mark;
};
