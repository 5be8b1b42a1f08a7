#pragma once
#include "game/monsters/Monster.h"

// What all bosses share. One waits at its place until its entrance calls StartAI, fights with the plain states, calls
// minions at intervals, and takes every other monster with it when it dies. Its numbers are the `_param` of its row in
// Table_Boss; each class says what they mean. Those of a plain boss: 0 seconds between summons, 1 the minion's key.
class BossMonster : public Monster {
 public:
  static constexpr float kNever = 2147483648.0f;  // seconds

  using Monster::Init;
  engine::Task<> Init(MonsterSpawn spawn) final;
  // Every skill but the first begins its cool-down. Nothing happens in the middle of a fight.
  void StartAI() final;
  // Ends the fight of one who lives: it waits for the hero as it did at first, and what it has called or laid goes.
  void StopAI();
  // Tells whether its entrance has let it begin.
  bool IsFighting() const { return _is_fighting; }
  void InitGuideStates() final;

  // ---- Its row. Without one, all is 0. ----

  float Param(size_t index) const { return _row && index < _row->_param.size() ? _row->_param[index] : 0; }
  // Gives a key, a count or a weight.
  int32_t WholeParam(size_t index) const { return FloorToInt(Param(index)); }
  // Gives the seconds between two of something; `kNever` where the row names none.
  float Interval(size_t index) const { return Param(index) > 0 ? Param(index) : kNever; }
  // Draws seconds between the interval at `index` and that after it.
  float DrawInterval(size_t index) const { return Between(Interval(index), Interval(index + 1)); }
  // Finds a skill by its place in the monster's row. None, with a line in the log, when it has fewer.
  SkillPointer SkillAt(size_t index) const;

  // ---- Places ----

  float X() const { return GetPosV2().x; }
  void SetX(float x) { SetPos(x, GetPosV2().y); }
  // Puts it at `x`, so high above the floor of its room.
  void PutAt(float x, float height = 0);
  // Draws a place in its room, at least `margin` from the walls.
  float DrawX(float margin) const;
  // Its own x while there is no hero.
  float HeroX() const;
  // 1 when `x` is to its right, else -1.
  int32_t DirectionTo(float x) const { return X() < x ? 1 : -1; }
  void Face(int32_t direction) { SetDirection(direction < 1 ? -1 : 1); }

  // ---- Chance ----

  float Between(float low, float high) const;
  float Around(float middle, float spread) const { return Between(middle - spread, middle + spread); }
  bool TossCoin() const;

  // Plays a movement from its beginning, and gives the seconds that it takes.
  float Perform(ECharacterAnimType movement);

 protected:
  // ---- What a class may do its own way, in the order in which it happens ----

  void InitStates() override;
  virtual void SetGuideStates();
  // Puts it where it waits; it is in its room by then.
  virtual void TakePlace(const MonsterSpawn& /*spawn*/) { StandAtCell(4); }
  virtual void Arrive(const MonsterSpawn& spawn);
  // Lets it face left and wait for its entrance.
  virtual void Wait();
  virtual void BeginFight() { _fsm.ChangeState(EMonsterState::Chase); }
  virtual engine::Task<> CoSummon() { return CoSummonEvery(0.5f); }
  // Calls those that come at one time.
  virtual engine::Task<> Summon() { return SummonOne(WholeParam(1)); }

  // ---- What those are made of ----

  // A room that is too small for that cell gives its last.
  void StandAtCell(int32_t cell);
  using Monster::SetState;
  template <class State>
  void SetState(EMonsterGuideState id) {
    if (_fsm_guide.GetState(id)) _fsm_guide.RemoveState(id);
    _fsm_guide.AddState<State>(&object(), id);
  }

  // Waits so many seconds of the fight: it stands still while all heroes lie dead.
  engine::Task<> SecondsOfFight(float seconds);
  // Does something again and again while it lives, each time after `interval` seconds, give or take `spread`.
  engine::Task<> CoEvery(float interval, float spread, std::function<void()> act);
  // The same with Summon, at the interval of parameter 0.
  engine::Task<> CoSummonEvery(float spread);
  engine::Task<> SummonOne(int32_t key, int32_t level = 1);
  engine::Task<> SummonWave(int32_t key, int32_t fewest, int32_t most, int32_t level = 1);
  // Summons one of the keys in the parameters 1 and 2.
  engine::Task<> SummonEither() { return SummonOne(WholeParam(TossCoin() ? 2 : 1)); }
  // Summons one of the keys in the parameters 2 and 4, by the weights in 1 and 3.
  engine::Task<> SummonByWeight();

  const Table_Boss::Values* _row = nullptr;

 private:
  engine::Vec2 _waits_at;
  bool _is_fighting = false;
};
