#pragma once
#include "core/Handler.h"
#include "core/Singleton.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/tween/Tween.h"

namespace engine {
class Light;
class ParticleSystem;
}  // namespace engine

// The hero's lantern in a dungeon. The less oil it has, the lower it hangs and the closer the dark comes. Oil is spent
// on searching and digging, never by time. It stands in the scene, and stays over the hero.
class Lantern final : public Singleton<Lantern>, public ObserverSystem::Listener {
 public:
  enum class EDarknessLevel : int32_t { None, Level_0, Level_1, Level_2, Level_3, Level_4, Level_5 };
  static constexpr int32_t _oilMax = 300;

  // Lights it with nearly all its oil; only the first call counts. It does that by itself once the hero has entered.
  void Init();

  float pOil() const { return _oil; }
  float pOilPercent() const { return _oil / _oilMax; }
  // Too full for another flask.
  bool IsFull() const { return _oil > 240; }
  // Pours in one flask.
  void AddOil(bool isUpdateSprites = true);
  // Spends `value` times the rate. A hermit's perk spares the oil unless it is spent `withObstacle`.
  void SubOil(float value, bool withObstacle);
  float pConsumeRate() const { return _consumeRate; }
  void pConsumeRate(float rate) { _consumeRate = rate; }

  EDarknessLevel pDarknessLevel() const { return _darknessLevel; }
  // The level that the oil calls for.
  EDarknessLevel GetDarknessLevel() const;
  void UpdateDarknessLevel(bool isUpdateSprites);

  // Brings light, height, view and flame in line with the level.
  void UpdateSprites();
  // Only hangs it as high as for another level.
  void UpdateSprites(EDarknessLevel darknessLevel);
  void SetLanternIntensity(EDarknessLevel darknessLevel);
  // Sizes flame and glow, from 0 to 1.
  void SetLightIntensity(float v);
  void KillTween();

  // Pulls it up out of sight.
  void StopLantern();
  void StopLanternConsume(bool isStop) { _isStopLantern = isStop; }
  void HideLantern();
  void ShowLantern();

  float _consumeRate = 1;
  bool _isStopLantern = false;

  void OnCreated() override;
  void OnLateFrame() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  FIELDS(engine::Component, _swing, _container, _partcle_fire, _partcle_light, _playerLight)

 private:
  void SyncOil();
  void SayHowDark(EDarknessLevel level) const;

  engine::Ref<engine::Light> _playerLight;
  engine::Ref<engine::SceneObject> _swing, _container;  // what shakes; below it, what rises and sinks
  engine::Ref<engine::ParticleSystem> _partcle_fire, _partcle_light;
  engine::Vec2 _fire_size, _light_size;  // as authored: the least and the most
  float _oil = _oilMax;
  EDarknessLevel _darknessLevel = EDarknessLevel::None;
  bool _isInit = false;
  bool _isBossRoom = false;
  engine::Tween _sequence;  // the pulse of the light
  int32_t _syncOil = 0;     // what the party was last told
};
