#pragma once
#include "core/Handler.h"
#include "engine/core/Task.h"
#include "game/buffs/BuffParameters.h"
#include "tables/Buff.h"

class Character;
class CharacterBuffs;
class CharacterStatus;
class HeroStatus;
class MonsterStatus;
namespace engine {
class AudioSource;
class SceneObject;
}  // namespace engine

// All that a buff is made from. The factory fills it in.
struct BuffOrigin {
  EBufType type;
  const Table_Buff::Values& row;  // its looks and sounds
  CharacterBuffs& owner;
  Character* caster;  // may be none
  BuffParameters parameters;
  bool isItem = false, isSkin = false;
};

// A number of a fighter's status: `&HeroStatus::_heal_rate`.
using StatField = std::variant<float CharacterStatus::*, int32_t CharacterStatus::*, float HeroStatus::*,
                               int32_t HeroStatus::*, float MonsterStatus::*>;

// A timed or lasting effect on a fighter. It begins to act in its constructor, is ticked by its owner's list, and ends
// in OnDestroy, where this class gives back whatever was taken through it: shares of the status, places on the event
// bus, effects and sounds. docs/buffs.md shows how to add one.
class Buff : public engine::TaskOwner, public ObserverSystem::Listener, public std::enable_shared_from_this<Buff> {
 public:
  // What is seen and heard of its row when it begins.
  enum class Entrance { Shown, Heard, Silent };
  explicit Buff(const BuffOrigin& origin, Entrance entrance = Entrance::Shown);

  // ---- Types. What kind of buff each is stands beside it in schema/enums/Combat.schema. ----

  // The row of a type; none, with a line in the log, when it has none.
  static const Table_Buff::Values* GetBuff(EBufType type);
  static bool IsDot(EBufType type);  // damage over time
  static bool IsCC(EBufType type);   // crowd control
  // The crowd control under which a fighter can do nothing.
  static bool TakesControl(EBufType type);
  // What a cleanse takes away: damage over time, crowd control, and weakened attack or defence.
  static bool IsDebuff(EBufType type);
  static bool IsHeroPassive(EBufType type);

  // ---- Unique keys, by which another party finds a buff again ----

  // Issues the next id; the first is 1.
  static int32_t pNewBuffID();
  static void pNewBuffID(int32_t last_issued);
  static std::string NewUniqueKey() { return std::to_string(pNewBuffID()); }
  const std::string& pUniqueKey() const { return _uniqueKey; }  // empty for most
  void pUniqueKey(std::string key) { _uniqueKey = std::move(key); }

  EBufType Type() const { return _type; }
  const Table_Buff::Values* pTableInfo() const { return _tableInfo; }
  // Who applied it; none if nobody did, or the caster has despawned since.
  Character* pCaster() const { return _caster.get(); }
  bool pIsItem() const { return _isItem; }
  bool pIsSkin() const { return _isSkin; }
  bool pIsShowBuffIcon() const { return _isShowBuffIcon; }                  // over its owner
  bool pIsShowBuffIconWithTime() const { return _isShowBuffIconWithTime; }  // in the HUD's list
  bool pIsRemoveWhenOwnerDied() const { return _isRemoveWhenOwnerDied; }

  // ---- Time ----

  float pRemainTime() const;
  // Lets it last so many seconds. In game time, 0 means for ever.
  void SetTime(float seconds);
  // Ends it at a moment of real time. A buff that runs on game time ignores this.
  void SetEndTime(float real_time);

  // ---- Life. The owner's list calls these. ----

  // Runs once, when it has entered the list.
  virtual void OnAdd() {}
  // Lets a frame pass; true when it has expired.
  virtual bool Tick();
  // Puts its shares into the status again, after that was rebuilt or they were cancelled. None is ever counted twice.
  virtual void Reapply();
  // Takes its shares out of the status until the next Reapply.
  void CancelApplying();
  // Runs once, when it has left the list. Overrides call this one, too.
  virtual void OnDestroy();
  void OnEvent(const ObserverSystem::Msg::Base& msg) final;

  // ---- The effects and sounds of its row. World effects stay where they appear, local ones follow the owner. ----

  // These keep what they show, until it is hidden or the buff ends.
  void ShowEffect();
  void ShowEffect_World(size_t slot);
  void ShowEffect_Local(size_t slot);
  // Lets the kept effects die away.
  void HideEffect();
  // Takes over the kept effects of a buff that this one replaces.
  void BringEffects(Buff& other);
  // These leave what they show to itself.
  void ShowEffectOnce();
  void ShowEffectOnce_World(size_t slot);
  void ShowEffectOnce_Local(size_t slot);
  // Asks the room to show them, instead of showing them here.
  void ShowEffectOnceWithNet();
  void PlaySfx();
  void PlaySfx_Activate();

 protected:
  const BuffParameters& Parameters() const { return _parameters; }
  float Param(size_t index) const { return _parameters[index]; }
  int32_t WholeParam(size_t index) const;  // rounded down
  Character& Owner() const;
  // Game seconds since the last frame.
  static float FrameTime();
  // Counts `seconds` down while `isOn`. True in the frame in which they fall below 0, which switches it off.
  static bool RunsOut(bool& isOn, float& seconds);

  // Sets what this buff adds to a number of its owner's status, in place of what it added there before. An owner whose
  // status has no such number is left alone.
  void Share(StatField field, float amount);
  float ShareOf(StatField field) const;

  // Has React called for every message of that type, whomever it concerns, until the buff ends.
  void Listen(EType type);
  virtual void React(const ObserverSystem::Msg::Base& /*msg*/) {}

  // Takes it out of its owner's list.
  void End();
  // Gives the kept effects back to their pools at once.
  void ReleaseEffects();
  // Asks the room to show the local effects on a member's hero.
  void ShowLocalEffectsWithNet(Character& hero) const;

  CharacterBuffs& _owner;
  CharacterStatus& _status;
  HeroStatus* const _hero;  // the same status, if the owner is a hero
  bool _realTimeCheck = false;
  bool _isItem, _isSkin;
  bool _isShowBuffIcon = false;
  bool _isShowBuffIconWithTime = false;
  bool _isRemoveWhenOwnerDied = true;

 private:
  struct StatShare {
    StatField field;
    float amount;
  };
  struct EffectSlot {
    prefab effect;
    ECharBoneType bone;
    bool follows;
  };
  EffectSlot WorldEffect(size_t slot) const;
  EffectSlot LocalEffect(size_t slot) const;
  std::array<EffectSlot, 4> AllEffects() const;
  void ShowOnce(const EffectSlot& slot);
  void ShowAndKeep(const EffectSlot& slot);
  static engine::Task<> CoKeepSound(engine::Unowned, engine::Ref<Buff> buff);
  void StopSound();
  bool AreSharesInStatus() const;
  void AddToStatus(const StatField& field, float amount);

  const EBufType _type;
  const Table_Buff::Values* const _tableInfo;
  const BuffParameters _parameters;
  const engine::Spawned<Character> _caster;
  std::string _uniqueKey;
  float _secondsLeft = 0;  // of game time
  float _endTime = 0;      // in real time
  bool _hasEnded = false;

  std::vector<StatShare> _shares;
  std::optional<uint32_t> _sharedInRebuild;  // the rebuild of the status that holds them; none while cancelled

  std::vector<engine::Spawned<engine::SceneObject>> _effects;
  engine::Ref<engine::AudioSource> _sound;
};

// A buff that never expires and outlasts its owner's death: it stays until somebody removes it.
class LastingBuff : public Buff {
 public:
  explicit LastingBuff(const BuffOrigin& origin, Entrance entrance = Entrance::Heard) : Buff(origin, entrance) {
    _isRemoveWhenOwnerDied = false;
  }
  bool Tick() final {
    Update();
    return false;
  }

 protected:
  // Runs each frame while the owner lives.
  virtual void Update() {}
};

// A buff that does all its work in its constructor, and leaves the list as soon as it has entered it.
class InstantBuff : public Buff {
 public:
  using Buff::Buff;
  void OnAdd() final { End(); }
};

// Ties a class to its one type, so that `CharacterBuffs::GetBuff<Class>()` finds it.
template <EBufType type, class Base = Buff>
class BuffOf : public Base {
 public:
  static constexpr EBufType kType = type;
  using Base::Base;
};
