#pragma once
#include "engine/tween/Tween.h"
#include "game/combat/CharacterStatus.h"
#include "game/combat/Entity.h"

class CharacterBuffs;
class HeroStatus;
class PerkManager;
class SkillManager;
struct DBGame_tb_player;
enum class ECharBoneType : int32_t;
enum class prefab : int32_t;
namespace engine {
struct SkeletonData;
class SkeletonRenderer;
class SkeletonTrack;
}  // namespace engine

enum class ECharacterAnimType : int32_t {
  None,
  Freeze,
  Idle,
  Walk,
  Skill,
  Run,
  Die,
  JumpUp,
  JumpDown,
  Spider_Appear,
  Spider_Disappear,
  BigBat_Jump,
  Fascinator_Blink_1,
  Fascinator_Blink_2,
  BigEye_Warp_1,
  BigEye_Warp_2,
  Observer_FallAtt_1,
  Observer_FallAtt_2,
  Assassin_FallAtt_1,
  Assassin_FallAtt_2,
  Nagaraja_Appear,
  Nagaraja_Disappear,
  Chimera_Jump_Begin,
  Chimera_Jump_Ing,
  Chimera_Jump_Landing,
  DarkKnightKing_Enter_Run
};

// The texts that rise over a fighter. The numbers travel in messages.
enum class ECharacTextType : int32_t {
  None,
  PlayerDamage,
  PlayerDamage_Cri,
  MonsterDamage,
  MonsterDamage_Cri,
  Cri,
  Hp,
  Mp,
  LukHit,
  LukCri,
  Dodge,
  Miss,
  Block,
  Withstand,
  LukDodge,
  InstanceKill,
  Resist,
  Immune,
  Blood,
  Burn,
  Poison,
  Stun,
  Horror,
  Freeze,
  Electric,
  Slow,
  Silence,
  Blind,
  Revive,
  SecondWind,
  Sapience,
  Recognize,
  Shatter,
  Already,
  Persist,
  Vague,
  Reflex,
  Repay,
  Super,
  Perfect
};

enum class EDodgeType : int32_t { None, Dodge, LukDodge };

// A fighter: an entity with hit points, buffs and a skeleton. Heroes and monsters derive from it, attach their body
// and decide what being struck, thrown or killed means for them.
class Character : public Entity {
 public:
  using Track = std::shared_ptr<engine::SkeletonTrack>;
  static constexpr float kTextSeconds = 1.25f, kDamageTextSeconds = 1.65f;

  Character();
  ~Character() override;

  // ---- Life ----

  void OnCreated() override;
  // Also makes the status: a HeroStatus or a MonsterStatus, by the kind.
  void Init(int32_t uniqueKey, EEntityType entityType) override;
  // A monster's status begins anew with each spawn.
  void OnSpawn() override;
  void Despawn() override;
  // Releases buffs, bodies and attached effects, but stays in its room.
  void DespawnProcess1();
  // Does what every fighter needs each frame. Subclasses call it first in their own.
  virtual void Tick();
  Character* AsCharacter() final { return this; }

  void InitSkillManager(const std::shared_ptr<DBGame_tb_player>& playerDB);
  void InitPerkManager(const std::shared_ptr<DBGame_tb_player>& playerDB);

  // ---- Who it is ----

  // Its name in messages of the room and the realtime channel.
  virtual const std::string& pClientID() const { return _clientID; }
  virtual void pClientID(std::string id) { _clientID = std::move(id); }
  // Nobody strikes its own team.
  int32_t pTeam() const { return _team; }
  void pTeam(int32_t team) { _team = team; }
  // Tells whether it is a Hero of any kind, or a Monster of any kind.
  bool IsHero() const;
  bool IsMonster() const { return _entityType == EEntityType::Monster || _entityType == EEntityType::NetMonster; }

  CharacterStatus& pStatus() const { return *_status; }
  void pStatus(std::unique_ptr<CharacterStatus> status);
  // The same status, if it is a hero's; else none.
  HeroStatus* pHeroStatus() const { return _heroStatus; }
  CharacterBuffs& pBuffs() const { return *_buffs; }

  // Only heroes that fight on this device have them.
  std::unique_ptr<SkillManager> _skillmanager;
  std::unique_ptr<PerkManager> _perkmanager;

  // ---- Being fought ----

  // Tells whether it is dead or leaving through a portal: every step of a fight passes over it then.
  virtual bool IsDied_EnterPortal() const { return false; }
  virtual void ControlCC() {}
  virtual void Knockback(float /*distance*/, float /*direction*/) {}
  virtual void Grab(float /*time*/, engine::Ease /*easeType*/, float /*direction*/, engine::Vec2 /*targetPos*/) {}
  virtual void Airborne(engine::Vec2 /*force*/, float /*percentDamage*/, float /*direction*/) {}
  virtual void Damage(int32_t damage) { DamageProcess(damage); }
  virtual void Kill(bool /*isDeathSound*/) {}
  // Takes the damage off shields and hit points, scaled as normal PvP asks.
  void DamageProcess(int32_t damage);

  // Throws it upwards at so many units a second; it falls back to the floor of its room.
  void StartAirborne(float force_y);
  void StopAirborne();
  bool pIsAirborne() const { return _isAirborne; }

  // ---- Its body. All of these are none until the subclass has attached one. ----

  engine::SceneObject* pGbjResource() const { return _gbjResource.get(); }
  void pGbjResource(engine::Ref<engine::SceneObject> body) { _gbjResource = body; }
  engine::SceneObject* pTransResource() const { return _gbjResource.get(); }
  engine::SkeletonRenderer* pAnimator() const { return _animator.get(); }
  void pAnimator(engine::SkeletonRenderer* animator);

  // Starts a movement, unless it is the current one and not forced. None when nothing was started.
  Track PlayAnim(ECharacterAnimType animType, bool isForce = false, std::string_view animName = {});
  ECharacterAnimType CurAnimType() const { return _curAnimType; }

  // Turns it into a chicken, or back.
  virtual void ChangePolymorph(bool isPolymorph, bool isDieCheck = true);
  engine::SceneObject* pGbjPolymorph() const { return _gbjPolymorph.get(); }
  engine::SceneObject* pTransPolymorph() const { return _gbjPolymorph.get(); }
  engine::SkeletonRenderer* pAnimatorPolymorph() const { return _animatorPolymorph.get(); }
  Track PlayAnimPolymorph(ECharacterAnimType animType, bool isForce = false);
  ECharacterAnimType CurPolymorphAnimType() const { return _curPolymorphAnimType; }

  // Boxes turn with the skeleton, and rise with its bone "bottom".
  Box GetBox(BoxName key) const override;
  Box GetBoxWorld(BoxName key) const override;
  // Finds a bone in the skeleton's own space; the origin when there is no such bone.
  static engine::Vec3 GetBonePos(const engine::SkeletonRenderer* animator, ECharBoneType boneType);
  engine::Vec3 GetBonePos(ECharBoneType boneType) const { return GetBonePos(pAnimator(), boneType); }
  engine::Vec2 GetBoneWorldPos(ECharBoneType boneType) const;
  engine::Vec2 GetPositionV2() const { return GetPosV2(); }

  float GetDirection() const override;
  void SetDirection(float dir);
  void SetAlpha(float a) override;
  void ResetSetSortingLayerAndOrder() override;
  // Jolts the body sideways for a moment.
  void Shake();

  // ---- Texts and effects ----

  // Lets a text rise over its head. Words bring their own text; `direction_x` is where the blow came from.
  void ShowText(ECharacTextType type, std::string_view str = {}, float duration = kTextSeconds, float direction_x = 0);
  // Shows it here, or in a party sends it to the room, which shows it to all.
  void ShowText_Type1(ECharacTextType type, std::string_view str = {}, float duration = kTextSeconds,
                      float direction_x = 0);
  // Shows it here, and in a party also sends it to all but `ignoreClientID`.
  void ShowText_Type2(const std::string& ignoreClientID, ECharacTextType type, std::string_view str = {},
                      float duration = kTextSeconds, float direction_x = 0);

  // Spawns an effect at a bone; one that follows ends when the fighter is despawned. None for the id 0.
  engine::Job<engine::Ref<engine::SceneObject>> ShowEffect(prefab effect, ECharBoneType boneType, bool isFollow);
  void ShowEffectWithoutReturn(prefab effect, ECharBoneType boneType, bool isFollow) {
    ShowEffectNow(effect, boneType, isFollow);
  }
  // The same, with the effect as the result of the call.
  engine::SceneObject* ShowEffectNow(prefab effect, ECharBoneType boneType, bool isFollow);
  // Puts an effect at a bone and plays it. None without a skeleton.
  engine::SceneObject* ShowEffect(engine::SceneObject* effect, ECharBoneType boneType, bool isFollow);
  // Lets the effects that follow it die out.
  void StopChildParticles();

 protected:
  std::string _clientID;
  std::unique_ptr<CharacterStatus> _status;
  std::unique_ptr<CharacterBuffs> _buffs;
  engine::Ref<engine::SceneObject> _gbjResource, _gbjPolymorph;
  engine::Ref<engine::SkeletonRenderer> _animator, _animatorPolymorph;
  ECharacterAnimType _curAnimType = ECharacterAnimType::None;
  ECharacterAnimType _curPolymorphAnimType = ECharacterAnimType::None;
  bool _isAirborne = false;
  int32_t _team = 0;

 private:
  engine::Task<> CoUpdateAirborne(float speed);
  void ReleasePolymorph();
  float BottomHeight() const;

  HeroStatus* _heroStatus = nullptr;
  std::vector<engine::Spawned<engine::SceneObject>> _listParticles;  // the effects that follow it
  engine::Tween _tween_shake;
  // The index of the bone "bottom", and the skeleton for which it was looked up.
  mutable const engine::SkeletonData* _bottom_of = nullptr;
  mutable int _bottom_bone = -1;
};
