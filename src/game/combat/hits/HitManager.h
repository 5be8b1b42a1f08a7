#pragma once
#include "core/Singleton.h"
#include "game/buffs/BuffParameters.h"
#include "game/combat/Character.h"
#include "tables/Skill.h"

class ColliderEntity_Obstacle_Damage;
class MapRoom;
class Projectile;

// How critical a strike is. Before it, None leaves that to the dice.
enum class ECriType : int32_t { None, Normal, Critical, LukCritical };

// Turns the hits of skills into strikes, once a frame.
//
// A skill registers a record, which freezes the caster's attack as it is then. The mode's late tick finds what each
// record touches, and strikes it. A record ends with its strikes, its skill, its projectile or its caster's spawn.
class HitManager final : public Singleton<HitManager> {
 public:
  using ActiveRow = Table_Skill_Active::Values;
  using RangeRow = Table_Skill_HitRange::Values;
  using BodyRow = Table_Skill_HitBody::Values;
  enum class EDamageProcessMode : int32_t { None, PVP_Normal };

  // A buff that a strike hands to its target.
  struct HitBuff {
    EBufType type{};  // None for an empty place
    std::span<const float> parameters;
  };
  // What is seen and heard where a strike lands.
  struct HitLook {
    prefab effect{}, critical_effect{};
    ECharBoneType bone{};
    sound sfx{};
  };

  struct HitInfo {
    virtual ~HitInfo() = default;

    EHitType _hitType{};
    engine::Spawned<Character> _caster;
    engine::Ref<MapRoom> _room;  // the caster's, at registration
    const ActiveRow* _activeInfo = nullptr;
    float _casterHpPercent = 0;
    ECriType _criType = ECriType::None;
    EAttType _attType{};
    float _damage = 0;       // as rolled, before the target's defence
    float _dmgAbsorbHp = 0;  // the share of the damage that heals the caster
    float _tot_criChance = 0;
    float _tot_criDmgRate = 0;  // the factor of a critical hit
    float _tot_lukCriChance = 0, _tot_lukCriDmgRate = 0;
    float _tot_pieRate = 0;
    float _tot_accuracy = 0;
    float _blind_miss_chance = 0;
    float _buffCruelDmgRate = 0, _buffCruelTargetHpPercent = 0;  // extra damage against those below that health
    float _buffChaseDmgRate = 0;                                 // extra damage against those under crowd control
    std::array<HitBuff, 3> _buffs{};
    HitLook _look;
    float _stiffenTime = 0;        // real seconds of its next hit-stop
    float _stiffenReduceTime = 0;  // by which each hit-stop shortens the next
    uint64_t _lastFrameCount_Stiffen = 0;
    bool _isAttackShovelObstacle = false;
    bool _publish_damaged = false;  // a strike that lands is told on the realtime channel
    bool _isOver = false;           // it strikes no more, and goes at the end of the pass
  };
  // Strikes one character, once.
  struct HitTargetInfo : HitInfo {
    engine::Spawned<Character> _target;
  };
  // Strikes all in a box that stays where it is, after a delay and perhaps several times.
  struct HitRangeInfo : HitInfo {
    const RangeRow* _hitRangeInfo = nullptr;
    float _leftStartDelay = 0, _leftTime = 0;  // seconds to the first strike, and to the next
    int32_t _curHit = 0;                       // strikes made
    Box _attBox;                               // in the world
  };
  // Strikes each that a box of the moving caster touches, once.
  struct HitBodyInfo : HitInfo {
    const BodyRow* _hitBodyInfo = nullptr;
    BoxName _hitColliderName;
    std::vector<engine::Spawned<Entity>> _collidedEntities;
  };
  // Strikes each that a projectile touches, once.
  struct HitProjectileInfo : HitInfo {
    engine::Spawned<Projectile> _owner;
    std::vector<engine::Spawned<Entity>> _collidedEntities;
    bool _forceThrough = false;  // pierces, whatever its row says
  };

  EDamageProcessMode DamageProcessMode() const { return _damage_process_mode; }
  void InitDamageProcessMode(EDamageProcessMode mode) { _damage_process_mode = mode; }

  // ---- Registering. A record that is returned may be changed until the next pass. ----

  // Strikes in the caster's box that the range row names.
  HitRangeInfo& AddHitRange(Character& caster, const ActiveRow& activeInfo, const RangeRow& rangeInfo,
                            ECriType criType = ECriType::None, bool isAttackShovelObstacle = false,
                            bool publish_damaged = false);
  HitRangeInfo& AddHitRange(Character& caster, const ActiveRow& activeInfo, const RangeRow& rangeInfo,
                            const Box& attBox, bool isAttackShovelObstacle = false);
  void AddHitBody(Character& caster, const ActiveRow& activeInfo, const BodyRow& bodyInfo);
  void RemoveHitBody(const Character& caster);
  void AddhitProjectile(Character& caster, const ActiveRow& activeInfo, Projectile& projectile,
                        bool isAttackShovelObstacle);
  void RemoveHitProjectile(const Projectile& projectile);
  HitTargetInfo& AddHitTarget(Character& caster, const ActiveRow& activeInfo, Character& target);
  void Clear();
  size_t CountRecords() const;

  // ---- Striking ----

  // Lets every record strike, the newest first. Nothing happens while time stands still.
  void LateTick();
  // Strikes a character or an obstacle; true when it landed on a character.
  bool Hit(HitInfo& info, Entity* entity);
  bool Hit_Character(HitInfo& info, Character& target);
  bool Hit_Obstacle(const HitInfo& info, ColliderEntity_Obstacle_Damage& obstacle);
  // Digs the heap that the box touches, or only looks for one; true if there is one.
  bool HitObstacle_Shovel(MapRoom* room, Character& caster, const Box& attBox, bool isOnlyCheckHit);

  // ---- Buffs of hits ----

  // Gives each to the target, which may throw crowd control back.
  static void AddHitBuffs(Character& caster, Character& target, std::span<const HitBuff> buffs);
  // Gives one to the target, aimed by where the two stand; false when it resists.
  static bool AddHitBuff(Character& caster, Character& target, EBufType type, BuffParameters parameters);
  static void AddHitBuff_ReflexCC(Character& caster, Character& target, EBufType type, BuffParameters parameters);
  // Finds the place beside the caster to which a target is pulled that moves in `direction`.
  static engine::Vec2 GetGrabPosition(const Character& caster, const Character& target, float direction);

 private:
  template <class Info>
  Info& AddhitInfo(EHitType hitType, Character& caster, const ActiveRow& activeInfo, bool isAttackShovelObstacle);
  template <class F>
  void EndRecordsIf(F ends);
  void DropEndedRecords();
  // Each lets one record act, and tells whether it is over then.
  bool Step(HitInfo& info);
  bool StepRange(HitRangeInfo& info, Character& caster);
  bool StepBody(HitBodyInfo& info, Character& caster);
  bool StepProjectile(HitProjectileInfo& info, Character& caster);
  bool StrikeWithProjectile(HitProjectileInfo& info, Character& caster, Projectile& projectile);
  void Explode(HitProjectileInfo& info, Character& caster, Projectile& projectile, Entity& first);
  // Fills `_candidates` with what the record can strike in the box.
  void FindCandidates(const HitInfo& info, const Character& caster, const Box& box);

  std::vector<std::unique_ptr<HitInfo>> _hitInfos;  // in the order of their registration
  std::vector<Entity*> _candidates;
  bool _isLateTick = false;
  EDamageProcessMode _damage_process_mode = EDamageProcessMode::None;
};
