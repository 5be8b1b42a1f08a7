#pragma once
#include "core/FSM.h"
#include "engine/ui/PointerEvents.h"
#include "game/combat/Character.h"
#include "game/monsters/EMonsterState.h"
#include "game/monsters/MonsterStatus.h"

class ItemInfo;
class MapRoom;
class MonsterInfo;
class SkillInfo_Monster;
struct MonsterSpawn;
namespace engine {
class AudioSource;
}

// An item that falls when a monster dies.
struct MonsterDropInfo {
  std::string _itemUID;
  std::shared_ptr<ItemInfo> _itemInfo;
  int32_t _count = 0;
  bool _vested = false;
};

// An enemy. What it does is the business of its states; here are what they share, its eyes, and the doors by which
// blows and crowd control come in. docs/monsters.md tells how a boss derives from it.
class Monster : public Character, public engine::PressListener {
 public:
  using SkillPointer = std::shared_ptr<SkillInfo_Monster>;

  // ---- Life ----

  using Character::Init;
  // Sets it up for one spawn: gives it its body, puts it somewhere in its room and lets it arrive. One that cannot be
  // set up is despawned when this ends.
  virtual engine::Task<> Init(MonsterSpawn spawn);
  // Begins the fight of a boss, after its entrance.
  virtual void StartAI() {}
  void OnSpawn() override;
  // Tells OnCharacterDie, unless its death has done so.
  void Despawn() override;

  void Tick() override;
  void Tick_Slow();
  // Once a second.
  void Tick_VerySlow();

  // ---- Who it is ----

  MonsterStatus& pStatus() const { return static_cast<MonsterStatus&>(*_status); }
  const std::string& UID() const { return _uid; }
  bool pIsBoss() const { return _isBoss; }
  // Called by another monster, split off one, or a ghost: its death is not reported.
  bool pIsSummoned() const { return _isSummoned; }
  // The client id of whoever called it; empty for ghosts.
  const std::string& pSummonerUniqueKey() const { return _summonerUniqueKey; }
  bool pIsShowExpText() const { return _isShowExpText; }
  // Makes it a boss that damage over time and crowd control hardly touch.
  void SetRaidBoss();

  // ---- Its states ----

  FSMSystem<EMonsterState>& pFsm() { return _fsm; }
  FSMSystem<EMonsterGuideState>& pFsmGuide() { return _fsm_guide; }
  FSMState<EMonsterState>* GetCurrentState() const { return _fsm.GetCurrentState(); }
  EMonsterState GetCurrentStateId() const;
  bool IsDied() const;
  // Dead for good: it will neither rise again nor split.
  bool IsGone() const;
  // Dead, or not yet quite there.
  bool IsDied_EnterPortal() const override;
  // Lets it stand until it is told otherwise. Without the force, one that is arriving goes on doing so.
  void ChangeStateWaiting(bool isForce = false);
  // Gives it the states in which a party's game master decides for it.
  virtual void InitGuideStates();

  // ---- What it sees ----

  // Finds the nearest target within sight: the hero, or something that draws monsters to it. None if there is none.
  Entity* FindNearestEnemy_InSight() const;
  // Whether the hero is so far away that it may as well sleep.
  bool IsFarFromPlayer() const;
  // None while the map has no such room.
  MapRoom* Room() const;
  // Whether a buff ties it to its place.
  bool IsRestrained() const;

  // ---- Being fought ----

  void Damage(int32_t damage) override;
  void Kill(bool isDeathSound) override { Kill_2(isDeathSound); }
  // Kills it the plain way, whatever its class makes of Kill.
  void Kill_2(bool isDeathSound);
  void ControlCC() override;
  void Knockback(float distance, float direction) override;
  void Grab(float time, engine::Ease easeType, float direction, engine::Vec2 targetPos) override;
  void Airborne(engine::Vec2 force, float percentDamage, float direction) override;
  void ChangePolymorph(bool isPolymorph, bool isDieCheck = true) override;

  // ---- What the game master of a party has decided ----

  virtual void SynchronizeHP(int32_t hp);
  void DoRevive(bool isSuccess, int32_t hp);
  void DoSkill(int32_t skillKey, int32_t direction);

  // ---- Looks and sounds ----

  void SetAlpha(float a) override;
  void ResetSetSortingLayerAndOrder() override;
  // Does nothing without a name plate.
  void ShowName(bool show);
  // Shows or hides all of it. In a room that is out of view it stays hidden.
  void EnableRenderer(bool enable);
  // Cuts the sounds of its skills short.
  void ClearSkillSounds();
  void OnPointerClick(const engine::PointerEvent&) override;

  // Takes the body that its row names, and its bar, from the pools. Says so in the log when there is no such body.
  engine::Task<> LoadMonsterResource(int32_t characterKey, int32_t questId = 0);

  std::vector<SkillPointer> _skills;  // the active ones, in the order of its row
  SkillPointer _skillSelected;        // the one that it is walking up to use; may be none
  float _leftTimeSkillSelect = 0;     // seconds until it thinks of another
  std::vector<MonsterDropInfo> _dropInfos;
  std::vector<engine::Ref<engine::AudioSource>> _skillSounds;
  engine::Spawned<MonsterInfo> _monsterInfo;  // the bar over its head
  engine::Ref<engine::SceneObject> _uiName;   // its name plate, which only field monsters have

 protected:
  // Gives it the states of a plain monster, in place of any that it has.
  virtual void InitStates();
  // Puts a boss's own state in place of the plain one, or adds it.
  template <class State>
  void SetState(EMonsterState id) {
    if (_fsm.GetState(id)) _fsm.RemoveState(id);
    _fsm.AddState<State>(&object(), id);
  }
  // Takes over its name, its team and who has called it.
  void TakeIdentity(const MonsterSpawn& spawn);
  // Goes into its room, and stands on the floor at `x`.
  void StandAt(int32_t roomID, float x);
  // False, and perhaps a word over its head, when blows do nothing to it now.
  bool TakesDamage();
  // Leaves its states and goes back to the pool without a word.
  void Release();

  FSMSystem<EMonsterState> _fsm;
  FSMSystem<EMonsterGuideState> _fsm_guide;  // empty unless a party plays
  float _sight = 1.3f;                       // the widest gap over which it notices a target
  bool _isBoss = false;
  bool _isSummoned = false;
  bool _isShowExpText = false;
  std::string _summonerUniqueKey;
  std::string _uid;

 private:
  bool CanAggro(const Entity& entity, const MapRoom& room, float& gap) const;
  // Enters a state of crowd control, if it is there to suffer it and is of a kind that does.
  template <class... Parameters>
  void React(EMonsterState id, Parameters... parameters) {
    if (!IsDied_EnterPortal() && _fsm.GetState(id)) _fsm.ChangeState(id, true, parameters...);
  }
  float SightNow() const;
  void Tick_Justics();
  void Tick_AddHpWithoutPlayer();

  float _addHp_withoutPlayer = 0;  // the part of a hit point that it has regained
};

// Ticks the monsters of a manager in the order of their ids. A tick may spawn and despawn them.
template <class M>
void TickMonsters(const std::map<int32_t, engine::Ref<M>>& monsters, void (Monster::*tick)()) {
  for (auto next = monsters.begin(); next != monsters.end();) {
    const int32_t id = next->first;
    if (Monster* monster = next->second.get()) (monster->*tick)();
    next = monsters.upper_bound(id);
  }
}
