#pragma once
#include "game/combat/areas/ColliderEntity.h"

// Something that stands in a room and bars the way, by the kind or the team of whoever comes.
class ColliderEntity_Obstacle : public ColliderEntity {
 public:
  static constexpr int32_t kNoRoom = -1;  // its owner puts it into one

  // Places it; without a `resource` it has no visual, and no boxes until it is given some.
  void Init(int32_t roomID, engine::Vec3 pos, prefab resource);
  using ColliderEntity::Init;
  void OnSpawn() override;

  // An empty list changes nothing.
  void SetImpassableEntityTypes(std::vector<EEntityType> types);
  // From now on only these teams pass, whatever their kind.
  void SetPassableTeams(std::vector<int32_t> teams) { _PassableTeams = std::move(teams); }
  virtual bool CanPass(EEntityType entityType, int32_t team) const;
  bool CanPass(EEntityType entityType) const;
  virtual bool CanDestroy(EEntityType /*entityType*/, int32_t /*team*/) const { return false; }

  float pLeft() const { return pBoxWorld_Body().min_x; }
  float pRight() const { return pBoxWorld_Body().max_x; }

 private:
  static inline int32_t _last_sorting_order = 0;
  std::vector<EEntityType> _impassableEntityTypes;
  std::optional<std::vector<int32_t>> _PassableTeams;
};

// An obstacle with hit points and a lifetime, which strikes can destroy.
class ColliderEntity_Obstacle_Damage : public ColliderEntity_Obstacle {
 public:
  static constexpr float kForever = std::numeric_limits<float>::max();

  virtual void Init(int32_t obstacleUniqueKey, int32_t roomID, engine::Vec3 pos, float lifeTime, int32_t hp,
                    float direction, prefab resource, prefab destroyEffectKey, sound sfxDamage, sound sfxDestroy);
  using ColliderEntity_Obstacle::Init;
  void OnSpawn() override;
  // Shows and sounds its destruction.
  void Despawn() override;

  // An empty list changes nothing.
  void SetDestructibleEntityTypes(std::vector<EEntityType> types);
  void SetUndestroyableTeams(std::vector<int32_t> teams) { _undestroyableTeams = std::move(teams); }
  bool CanDestroy(EEntityType entityType, int32_t team) const override;

  // Takes a strike; false when it dodges. In a party the room applies it.
  virtual bool Damage(int32_t damage, float accuracy);
  // Applies a strike here.
  void Damage(int32_t damage, prefab effectKey, bool isShake);
  void ShowDamageText(int32_t damage);
  void ShowDodgeText();

  // Its number in messages of the room.
  int32_t pObstacleUniqueKey() const { return _obstacleUniqueKey; }
  int32_t pHP() const { return _hp; }
  int32_t pMaxHP() const { return _maxHP; }
  // Tells whether monsters take it for a target.
  bool pIsAggro() const { return _isAggro; }
  float GetDirection() const override { return _direction; }

 protected:
  void ApplyOrSendDamage(int32_t damage, prefab effectKey, bool isShakeInRoom);

  int32_t _obstacleUniqueKey = 0;
  int32_t _maxHP = 0, _hp = 0;
  prefab _destroyEffectKey{};
  sound _sfxDamage{}, _sfxDestroy{};
  engine::Ref<engine::SceneObject> _shakeObj;
  bool _showDamageText = true;
  bool _isAggro = false;
  float _direction = 1;

 private:
  std::vector<EEntityType> _destructibleEntityTypes;  // empty: any kind
  std::vector<int32_t> _undestroyableTeams;
};
