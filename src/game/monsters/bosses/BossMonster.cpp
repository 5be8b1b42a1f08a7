/*
 * Runs a boss from its loading to its fight and back to waiting. Init places it and loads its
 * resources before the states are built; StartAI then starts the fight and the summoning routine,
 * and StopAI undoes both. The timed routines share one clock, SecondsOfFight, and draw their
 * intervals and keys from the boss's row.
 */
#include "game/monsters/bosses/BossMonster.h"

#include "core/EditorDebug.h"
#include "engine/skeleton/Skeleton.h"
#include "engine/value/TextFormat.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/hero/Player.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/bosses/BossGuideStates.h"
#include "game/monsters/bosses/BossStates.h"

using namespace engine;

// ---- Life ----

// A boss is always of level 1, and is there at once.
Task<> BossMonster::Init(MonsterSpawn spawn) {
  constexpr float kSeesAll = 100;
  spawn.level = spawn.direction = 1;
  spawn.spawnDelay = 0;
  spawn.isFade = false;
  // Raid values count only from 1 up, so with 0 the boss keeps the hit points worked out from its
  // row.
  spawn.raid_hp = spawn.raid_hp_max = 0;
  TakeIdentity(spawn);
  _sight = kSeesAll;
  _isBoss = true;
  _row = Table_Boss::GetItem(spawn.characterKey);
  if (!_row) EditorDebug::Log(Format("Table_Boss not found(key = {0})", spawn.characterKey));
  // The room comes before the place, since StandAtCell looks its cell up there. The place is then
  // kept, because StopAI puts the boss back on it.
  SetMapRoom(spawn.roomID);
  TakePlace(spawn);
  _waits_at = GetPosV2();
  _is_fighting = false;

  const Spawned<Monster> self = this;
  co_await LoadMonsterResource(spawn.characterKey);
  // The boss may be gone by the time loading ends, and then none of its members may be touched.
  if (!self) co_return;
  InitStates();
  Arrive(spawn);
}

void BossMonster::InitStates() {
  Monster::InitStates();
  _fsm.RemoveState(EMonsterState::SpawnDelay);
  SetState<MonsterState_Boss_Die>(EMonsterState::Die);
}

void BossMonster::InitGuideStates() {
  Monster::InitGuideStates();
  SetGuideStates();
  // Comes after SetGuideStates, so that the guide enters the class's own Waiting and not the one
  // that it replaced.
  _fsm_guide.ChangeState(EMonsterGuideState::Waiting);
}

void BossMonster::SetGuideStates() { SetState<MonsterGuideState_Boss_Waiting>(EMonsterGuideState::Waiting); }

void BossMonster::Arrive(const MonsterSpawn& spawn) {
  _fsm.ChangeState(EMonsterState::Enter, true, spawn);
  if (_isSpawned) Wait();
}

void BossMonster::Wait() {
  Face(-1);
  _fsm.ChangeState(EMonsterState::Waiting);
  PlayAnim(ECharacterAnimType::Idle);
}

void BossMonster::StartAI() {
  // Sets the flag and reads the old one in one step, so a second call neither resets the
  // cool-downs nor starts another summoning routine.
  if (std::exchange(_is_fighting, true)) return;
  for (size_t i = 1; i < _skills.size(); ++i) _skills[i]->_curCoolTime = 0;
  if (IsDied()) return;
  BeginFight();
  StartRoutine(CoSummon(), "CoSummon");
}

void BossMonster::StopAI() {
  if (IsDied()) return;
  _is_fighting = false;
  // The routines end before the minions are removed below, or a summons still under way could
  // bring a new one afterwards.
  StopRoutines();
  ClearSkillSounds();
  Wait();
  StopAirborne();  // it may have been stopped in mid-air
  SetPos(_waits_at);
  SetAlpha(1);

  if (auto* death = dynamic_cast<MonsterState_Boss_Die*>(_fsm.GetState(EMonsterState::Die))) death->ClearHazards();
  for (Monster* minion : MonsterManager::Instance()->GetMonsterInRoom(_roomID))
    if (minion->pIsSummoned()) minion->Despawn();
}

Monster::SkillPointer BossMonster::SkillAt(size_t index) const {
  if (index < _skills.size()) return _skills[index];
  EditorDebug::Log(Format("The boss {0} has no skill at place {1}", pStatus()._tableInfo->_key, index));
  return nullptr;
}

float BossMonster::Perform(ECharacterAnimType movement) {
  // Without a track it gives 0, so a caller that waits for the movement goes on at once.
  const Track track = PlayAnim(movement, true);
  return track ? track->EndTime() : 0;
}

// ---- Places and chance ----

void BossMonster::StandAtCell(int32_t cell) {
  // Cells count from 0: in a room of 3, cell 4 becomes cell 2. Without a room the boss stays where
  // it is.
  if (const MapRoom* room = Room()) SetPos(pMap()->GetPos(_roomID, std::min(cell, room->pCellCount() - 1)));
}

void BossMonster::PutAt(float x, float height) { SetPos(x, pMap()->GetPos_CenterBottom(_roomID).y + height); }

float BossMonster::DrawX(float margin) const {
  const MapRoom* room = Room();
  return room ? Between(room->pLeft() + margin, room->pRight() - margin) : X();
}

float BossMonster::HeroX() const { return Player::Instance() ? Player::Instance()->GetPosV2().x : X(); }

float BossMonster::Between(float low, float high) const { return engine().random.Range(low, high); }

// The upper end is left out, so the draw is 0 or 1.
bool BossMonster::TossCoin() const { return engine().random.Range(0, 2) == 1; }

// ---- What it does at intervals ----

Task<> BossMonster::SecondsOfFight(float seconds) {
  const auto lives = [](const Character* hero) { return !hero->IsDied_EnterPortal(); };
  // Time is taken off only in frames in which some hero lives; with no heroes at all it stands
  // still too. `kNever` does not run out, because a float of that size is too coarse to change by
  // the length of a frame.
  for (; seconds > 0; co_await NextFrame())
    if (std::ranges::any_of(BossMoves::Heroes(), lives)) seconds -= engine().clock.frame_time;
}

Task<> BossMonster::CoEvery(float interval, float spread, std::function<void()> act) {
  for (;;) {
    // An interval of 10 with a spread of 2 waits 8 to 12 seconds, drawn anew each time. The boss
    // may have died during the wait, hence the check before acting.
    co_await SecondsOfFight(Around(interval, spread));
    if (IsDied_EnterPortal()) co_return;
    act();
  }
}

Task<> BossMonster::CoSummonEvery(float spread) {
  for (;;) {
    co_await SecondsOfFight(Around(Interval(0), spread));
    if (IsDied_EnterPortal()) co_return;
    // The next interval begins only when the whole wave has been called.
    co_await Summon();
  }
}

Task<> BossMonster::SummonOne(int32_t key, int32_t level) {
  const float x = DrawX(0.3f);
  const int32_t direction = x < HeroX() ? 1 : -1;
  const auto minion =
      co_await MonsterManager::Instance()->Spawn(key, level, _roomID, x, direction, true, pClientID(), true);
  if (minion) minion->SetPos(x, minion->GetPosV2().y);
}

Task<> BossMonster::SummonWave(int32_t key, int32_t fewest, int32_t most, int32_t level) {
  for (int32_t left = engine().random.RangeInclusive(fewest, most); left > 0; --left) co_await SummonOne(key, level);
}

Task<> BossMonster::SummonByWeight() {
  // With weights of 30 and 70 the lot is 0 to 99: below 30 it takes the key in parameter 2, from
  // 30 up that in 4.
  const int32_t lot = engine().random.Range(0, WholeParam(1) + WholeParam(3));
  return SummonOne(WholeParam(lot < WholeParam(1) ? 2 : 4));
}
