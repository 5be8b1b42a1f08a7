/*
 * Runs a monster from spawn to despawn: it loads the look, builds the states, ticks them, and
 * turns blows and orders into state changes. The main state machine also tells whether the monster
 * is alive: having no state counts as dead, just as Die does, so a monster whose look is still
 * loading cannot be hurt. Enter and SpawnDelay count as not yet in play, which Damage, DoSkill and
 * SynchronizeHP check before they act. A second machine holds the guide states and ticks ahead of
 * the main one.
 */
#include "game/monsters/Monster.h"

#include "app/assets/ResourceManager.h"
#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "engine/audio/AudioSource.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/value/Numbers.h"
#include "engine/value/TextFormat.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/legends/LegendBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/areas/ColliderEntity_Obstacle.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/hero/Player.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/monsters/MonsterInfo.h"
#include "game/monsters/MonsterSpawn.h"
#include "game/monsters/guide/MonsterGuideStates.h"
#include "game/monsters/states/MonsterState_Arrival.h"
#include "game/monsters/states/MonsterState_Chase.h"
#include "game/monsters/states/MonsterState_CrowdControl.h"
#include "game/monsters/states/MonsterState_Die.h"
#include "game/monsters/states/MonsterState_Idle.h"
#include "game/monsters/states/MonsterState_Skill.h"
#include "game/party/avatars/NetPlayerManager.h"

using namespace engine;
using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

// ---- Life ----

void Monster::OnSpawn() {
  // Clears what an earlier life may have left in the object. SetRaidBoss has to come after this,
  // or its boss flag is lost.
  Character::OnSpawn();
  _skills.clear();
  _skillSelected = nullptr;
  _leftTimeSkillSelect = _addHp_withoutPlayer = 0;
  _isBoss = false;
}

Task<> Monster::Init(MonsterSpawn spawn) {
  TakeIdentity(spawn);
  float left = 0, right = 0;
  pMap()->GetMinMaxXPos(spawn.roomID, left, right);
  // Keeps one unit away from both edges: a room from 0 to 10 gives a place between 1 and 9.
  StandAt(spawn.roomID, engine().random.Range(left + 1, right - 1));

  // The monster may despawn while its look loads. The handle is tested after the wait, before any
  // member is touched again.
  const Spawned<Monster> self = this;
  co_await LoadMonsterResource(spawn.characterKey);
  if (!self) co_return;
  InitStates();
  _fsm.ChangeState(EMonsterState::Enter, true, spawn);
}

void Monster::TakeIdentity(const MonsterSpawn& spawn) {
  _uid = spawn.uid;
  _team = spawn.team;
  _isShowExpText = spawn.isShowExpText;
  _isSummoned = spawn.isSummoned;
  _summonerUniqueKey = spawn.summonerUniqueKey;
}

void Monster::StandAt(int32_t roomID, float x) {
  SetMapRoom(roomID);
  SetPos(x, pMap()->GetPos_CenterBottom(roomID).y);
}

Task<> Monster::LoadMonsterResource(int32_t characterKey, int32_t questId) {
  const auto* row = Table_Character_Monster::GetItem(characterKey);
  if (!row) co_return;
  ResourceManager& resources = ResourceManager::Instance();
  const Spawned<Monster> self = this;
  const SceneObject* look = co_await resources.LoadAddressable(row->_res);
  // Loaded here so that SpawnNow below can make the bar without another wait.
  co_await resources.LoadAddressable(prefab::MonsterInfo);
  // Comes before the test of the look, because a monster that has gone must not be given children.
  if (!self) co_return;
  if (!look) {
    EditorDebug::LogError(Format("Monster resource not found(key = {0}, res = {1}, quest = {2})", characterKey,
                                 static_cast<int32_t>(row->_res), questId));
    co_return;
  }
  _gbjResource = &resources.SpawnGbj(*look, &object(), 1, false);
  _gbjResource->SetLocalScale(look->LocalScale());
  // The bar may fail to appear; the methods that use _monsterInfo test it first.
  if (SceneObject* bar = resources.SpawnNow(prefab::MonsterInfo, &object()))
    _monsterInfo = bar->GetComponent<MonsterInfo>();
}

void Monster::InitStates() {
  using enum EMonsterState;
  // Starts from an empty machine, so the states can be set up again for the next life. No state is
  // entered here: until the caller changes to one, the monster counts as dead.
  _fsm.RemoveAllState();
  SetState<MonsterState_Enter>(Enter);
  SetState<MonsterState_SpawnDelay>(SpawnDelay);
  SetState<MonsterState_Waiting>(Waiting);
  SetState<MonsterState_Lock>(Lock);
  SetState<MonsterState_Idle>(Idle);
  SetState<MonsterState_Move>(Move);
  SetState<MonsterState_Move_Follow>(Move_Follow);
  SetState<MonsterState_Chase>(Chase);
  SetState<MonsterState_Skill>(Skill);
  SetState<MonsterState_Knockback>(Knockback);
  SetState<MonsterState_Grab>(Grab);
  SetState<MonsterState_Airborne>(Airborne);
  SetState<MonsterState_ControlCC>(ControlCC);
  SetState<MonsterState_Die>(Die);
}

void Monster::InitGuideStates() {
  using enum EMonsterGuideState;
  _fsm_guide.RemoveAllState();
  _fsm_guide.AddState<MonsterGuideState_Nothing>(&object(), Nothing);
  _fsm_guide.AddState<MonsterGuideState_Waiting>(&object(), Waiting);
  _fsm_guide.AddState<MonsterGuideState_Idle>(&object(), Idle);
  _fsm_guide.AddState<MonsterGuideState_Move>(&object(), Move);
  _fsm_guide.AddState<MonsterGuideState_Chase>(&object(), Chase);
  _fsm_guide.AddState<MonsterGuideState_Skill>(&object(), Skill);
  _fsm_guide.AddState<MonsterGuideState_WaitingMainState>(&object(), WaitingMainState);
  // Unlike InitStates, this enters its first state itself.
  _fsm_guide.ChangeState(Waiting);
}

void Monster::Despawn() {
  if (!_isSpawned) return;
  // Looks at the state before Release removes it. The death is broadcast here unless the Die state
  // has already done so, or the monster never got a state. Calling Release directly ends it
  // without that message.
  const auto* death = dynamic_cast<MonsterState_Die*>(GetCurrentState());
  if (GetCurrentState() && !(death && death->pIsSendDieMsg())) Handler::Broadcast(Msg::OnCharacterDie(this));
  Release();
}

void Monster::Release() {
  if (!_isSpawned) return;
  ClearSkillSounds();
  _fsm.RemoveAllState();
  _fsm_guide.RemoveAllState();
  StopAirborne();
  _dropInfos.clear();
  ResourceManager& resources = ResourceManager::Instance();
  if (_monsterInfo) resources.DespawnGbj(&_monsterInfo->object());
  resources.DespawnGbj(std::exchange(_uiName, nullptr));
  // Comes last, after the states, sounds and attached objects have been let go. Both this method
  // and Despawn do nothing for a monster that is no longer spawned.
  Character::Despawn();
}

void Monster::SetRaidBoss() {
  pStatus()._reduce_dot_dmg_rate = 0.999f;
  pStatus()._reduce_CC = 0.9f;
  // Also exempts it from the slowing perks in Tick_Justics.
  _isBoss = true;
}

// ---- Ticks ----

void Monster::Tick() {
  Character::Tick();
  // The guide goes first, and the main state is fetched only afterwards, so a state that the guide
  // changes to is ticked in the same frame.
  if (auto* guide = _fsm_guide.GetCurrentState()) guide->Tick();
  if (auto* state = GetCurrentState()) state->Tick();
  _buffs->Tick();
}

void Monster::Tick_Slow() {
  Tick_Justics();
  // Drops sounds that have ended or no longer exist, so the list holds only those still playing.
  std::erase_if(_skillSounds, [](const auto& sound) { return !sound || !sound->IsPlaying(); });
  Tick_AddHpWithoutPlayer();
  if (auto* state = GetCurrentState()) state->Tick_Slow();
}

void Monster::Tick_VerySlow() {
  // Each call moves the counters by one: a skill's own counter runs up, while the one in the
  // status and the wait before the next selection run down.
  for (const SkillPointer& skill : _skills) skill->_curCoolTime += 1;
  pStatus()._skillCoolTime -= 1;
  _leftTimeSkillSelect -= 1;
  if (auto* state = GetCurrentState()) state->Tick_VerySlow();
}

// Two perks of the sign Justice slow the monsters around a hero; the stronger one takes the place of the weaker.
void Monster::Tick_Justics() {
  const MapRoom* room = Room();
  if (!room || _isBoss) return;
  // Stays empty when no hero with the perk is in range, which later removes the slowing. Only the
  // horizontal distance counts. The strong perk ends the search, since nothing found after it
  // could matter; of several weak ones the last one found is used.
  std::optional<float> weak, strong;
  for (const Hero* hero : room->pPlayers()) {
    if (hero->IsDied_EnterPortal()) continue;
    const HeroStatus& perks = *hero->pHeroStatus();
    const float distance = std::abs(GetPosV2().x - hero->GetPosV2().x);
    if (perks._is_justics_1_1 && distance < perks._justics_1_1_range) {
      strong = perks._justics_1_1_value;
      break;
    }
    if (perks._is_justics_1_0 && distance < perks._justics_1_0_range) weak = perks._justics_1_0_value;
  }
  // Runs on every slow tick, so it adds a buff only when it is missing. One that is already there
  // keeps the value it was added with.
  const auto keep = [this](EBufType type, std::optional<float> value) {
    if (!value)
      _buffs->Remove_WithType(type);
    else if (!_buffs->HasBuff(type))
      _buffs->Add(Buff::NewUniqueKey(), type, {*value}, this);
  };
  // When a strong perk was found, the weak buff is passed no value and is removed, so the two
  // never slow the monster together.
  keep(EBufType::Df_ReduceMoveSpeed_Perk2102, strong ? std::nullopt : weak);
  keep(EBufType::Df_ReduceMoveSpeed_Perk2103, strong);
}

// Left alone, it heals; but not the giant of the raid, whom others go on fighting.
void Monster::Tick_AddHpWithoutPlayer() {
  const Player* hero = Player::Instance();
  const bool is_shared = DungeonInfo::Instance()._dungeonEndType == EDungeonEndType::Raid1;
  // Any of these also discards the fraction saved so far, so healing starts from nothing the next
  // time the monster is left alone.
  if (!hero || hero->pRoomID() == _roomID || _status->pIsHpMax() || IsDied() || is_shared) {
    _addHp_withoutPlayer = 0;
    return;
  }
  // Health is a whole number, so the fraction is carried over to the next tick. If each tick adds
  // 0.75, four ticks heal 0, 1, 1 and 1, and nothing is left over.
  _addHp_withoutPlayer += engine().clock.frame_time * static_cast<float>(_status->pHpMax_Calculated()) * 0.1f;
  const int32_t whole = FloorToInt(_addHp_withoutPlayer);
  _addHp_withoutPlayer -= static_cast<float>(whole);
  _status->AddHp(whole);
}

// ---- Its states ----

EMonsterState Monster::GetCurrentStateId() const {
  const auto* state = GetCurrentState();
  return state ? state->Id() : EMonsterState::None;
}

bool Monster::IsDied() const {
  const EMonsterState state = GetCurrentStateId();
  // Also true before the first state is entered and after the states have been removed, so callers
  // need no separate test for a monster that is not ready.
  return !_isSpawned || state == EMonsterState::None || state == EMonsterState::Die;
}

bool Monster::IsGone() const {
  const auto* death = dynamic_cast<MonsterState_Die*>(GetCurrentState());
  // Narrower than IsDied: a monster in the Die state is gone only once its death has been
  // announced and it is not dividing. Outside that state the two agree.
  return death ? death->pIsSendDieMsg() && !death->pIsDivide() : IsDied();
}

bool Monster::IsDied_EnterPortal() const {
  const EMonsterState state = GetCurrentStateId();
  return IsDied() || state == EMonsterState::Enter || state == EMonsterState::SpawnDelay;
}

void Monster::ChangeStateWaiting(bool isForce) {
  // With isForce, a monster still in Enter or SpawnDelay is sent to wait as well. A dead one is
  // left alone either way.
  if (isForce ? !IsDied() : !IsDied_EnterPortal()) _fsm.ChangeState(EMonsterState::Waiting);
}

// ---- What it sees ----

MapRoom* Monster::Room() const { return pMap() ? pMap()->FindRoom(_roomID) : nullptr; }

Entity* Monster::FindNearestEnemy_InSight() const {
  const MapRoom* room = Room();
  if (!room) return nullptr;
  Entity* nearest = nullptr;
  float nearest_gap = 0;
  const auto consider = [&](Entity& entity) {
    float gap = 0;
    // On equal gaps the first one considered stays. The hero is considered before the obstacles,
    // and so wins a tie against a lure.
    if (!CanAggro(entity, *room, gap) || (nearest && gap >= nearest_gap)) return;
    nearest = &entity;
    nearest_gap = gap;
  };
  // Of the heroes, only the local one is considered, and not while hidden by Bf_Disappear.
  Player* hero = Player::Instance();
  if (hero && hero->pRoomID() == _roomID && !hero->IsDied_EnterPortal() &&
      !hero->pBuffs().HasBuff(EBufType::Bf_Disappear))
    consider(*hero);
  for (ColliderEntity_Obstacle* obstacle : room->pObstacles()) {
    auto* lure = dynamic_cast<ColliderEntity_Obstacle_Damage*>(obstacle);
    if (lure && lure->pIsAggro()) consider(*lure);
  }
  return nearest;
}

// Whether something in its room is near enough, and not hidden behind what it can neither pass nor break.
bool Monster::CanAggro(const Entity& entity, const MapRoom& room, float& gap) const {
  // Set even when the answer is false; the caller may use it only after a true one.
  gap = Gap(&entity);
  // The full sight is tested first, which spares the sum over all heroes in SightNow when the
  // target is too far away anyway.
  if (gap > _sight || gap > SightNow()) return false;
  const float here = GetPosV2().x, there = entity.GetPosV2().x;
  return std::ranges::none_of(room.pObstacles(), [&](const ColliderEntity_Obstacle* obstacle) {
    for (const EEntityType type : {EEntityType::Monster, EEntityType::NetMonster})
      if (obstacle->CanPass(type, _team) || obstacle->CanDestroy(type, _team)) return false;
    const float x = obstacle->GetPosV2().x;
    // Both comparisons are strict, so a lure does not hide itself. From 2 to 8, an obstacle at 5
    // hides the target, but one at 8 does not.
    return std::min(here, there) < x && x < std::max(here, there);
  });
}

// Its sight, less what the legends of the heroes take from it.
float Monster::SightNow() const {
  // A distance, not a share, and the limit for all heroes together: with a sight of 5 and two
  // heroes taking 0.5 each, 0.7 is taken and 4.3 remains.
  constexpr float kMostTaken = 0.7f;
  const auto taken_by = [](const Character* hero) {
    const auto* legend = hero ? hero->pBuffs().GetBuff<Buff_Legend_EnemySight>() : nullptr;
    return legend ? legend->_reduceDistance : 0;
  };
  float taken = taken_by(Player::Instance());
  for (const auto& member : NetPlayerManager::All()) taken += taken_by(member.get());
  return _sight - std::min(taken, kMostTaken);
}

bool Monster::IsFarFromPlayer() const {
  constexpr float kFar = 6;
  const Player* hero = Player::Instance();
  const MapRoom* room = Room();
  const MapRoom* heros_room = hero && room ? pMap()->FindRoom(hero->pRoomID()) : nullptr;
  // Without a hero, or without either room, the answer is false: unknown does not count as far.
  if (!heros_room) return false;
  const Vec2 way = hero->GetPosV2() - GetPosV2();
  // Rooms of different depth are far apart at any distance. Otherwise squares are compared, which
  // needs no root: an offset of (3, 4) gives 25, below 36, so it is near; exactly 6 is already
  // far.
  return room->pDepth() != heros_room->pDepth() || way.x * way.x + way.y * way.y >= kFar * kFar;
}

bool Monster::IsRestrained() const {
  return _buffs->HasBuff(EBufType::Restraint) || _buffs->HasBuff(EBufType::StringTrap);
}

// ---- Being fought ----

bool Monster::TakesDamage() {
  if (IsDied_EnterPortal()) return false;
  // Invincibility is tested first, because it shows a text while a vanished monster refuses the
  // blow silently. Asking therefore has a visible effect, so call this once for each blow.
  if (!_buffs->HasBuff(EBufType::Bf_Invincibility)) return !_buffs->HasBuff(EBufType::Bf_Disappear);
  ShowText(ECharacTextType::Immune);
  return false;
}

void Monster::Damage(int32_t damage) {
  if (!TakesDamage()) return;
  Character::Damage(damage);
  DungeonInfo& run = DungeonInfo::Instance();
  if (run._dungeonEndType == EDungeonEndType::Raid1) {
    // Adds as double, so the sum cannot overflow as an integer before it is converted. The whole
    // blow counts, even beyond the health that was left.
    run._raid_total_damage = ToInt32(static_cast<double>(run._raid_total_damage) + damage);
    Handler::Broadcast(Msg::OnRaid1DamageUpdate());
  }
  // Asks again whether it is dead, since the base call and the broadcast have run in between.
  if (_status->_hp < 1 && !IsDied()) _fsm.ChangeState(EMonsterState::Die);
}

void Monster::Kill_2(bool isDeathSound) {
  if (IsDied()) return;
  // Goes around Damage, so invincibility does not help, nothing is added to the raid total, and a
  // monster that is still entering dies too.
  _status->SetHp(0);
  _fsm.ChangeState(EMonsterState::Die, true, isDeathSound);
}

// Who is pushed, pulled or thrown goes on to the hold by itself afterwards.
void Monster::ControlCC() {
  const EMonsterState state = GetCurrentStateId();
  if (state == EMonsterState::Knockback || state == EMonsterState::Grab || state == EMonsterState::Airborne) return;
  React(EMonsterState::ControlCC);
}

void Monster::Knockback(float distance, float direction) { React(EMonsterState::Knockback, distance, direction); }

void Monster::Grab(float time, Ease easeType, float direction, Vec2 targetPos) {
  React(EMonsterState::Grab, time, easeType, direction, targetPos);
}

void Monster::Airborne(Vec2 force, float percentDamage, float direction) {
  React(EMonsterState::Airborne, force, percentDamage, direction);
}

void Monster::ChangePolymorph(bool isPolymorph, bool isDieCheck) {
  // Without isDieCheck the change is made even on a dead or entering monster.
  if (!isDieCheck || !IsDied_EnterPortal()) Character::ChangePolymorph(isPolymorph);
}

// ---- What the game master of a party has decided ----

void Monster::SynchronizeHP(int32_t hp) {
  if (IsDied_EnterPortal()) return;
  // Sets the health directly, without the checks and the raid total of Damage. Zero still leads to
  // the Die state.
  _status->SetHp(hp);
  if (_status->_hp == 0) _fsm.ChangeState(EMonsterState::Die);
}

void Monster::DoRevive(bool isSuccess, int32_t hp) {
  // Has an effect only while the Die state is current, as that state carries out the decision; an
  // answer that comes at another time is dropped.
  if (auto* death = dynamic_cast<MonsterState_Die*>(GetCurrentState()))
    isSuccess ? death->DoRevive(hp) : death->DoDie();
}

void Monster::DoSkill(int32_t skillKey, int32_t direction) {
  if (IsDied_EnterPortal()) return;
  _fsm.ChangeState(EMonsterState::Skill, true, skillKey, direction);
  // The guide is told only after the main machine has been sent to the skill, and only if it is in
  // its own Skill state.
  if (auto* guide = dynamic_cast<MonsterGuideState_Skill*>(_fsm_guide.GetCurrentState())) guide->OnRecvSkill();
}

// ---- Looks and sounds ----

void Monster::SetAlpha(float a) {
  Character::SetAlpha(a);
  if (_monsterInfo) _monsterInfo->SetAlpha(a);
}

void Monster::ResetSetSortingLayerAndOrder() {
  Character::ResetSetSortingLayerAndOrder();
  if (_monsterInfo) SortRenderers(_monsterInfo->object());
}

void Monster::ShowName(bool show) {
  if (_uiName) _uiName->SetActive(show);
}

void Monster::EnableRenderer(bool enable) {
  const MapRoom* room = Room();
  // The room has the last word: a monster enabled in a room whose renderers are off stays unseen.
  // Without a room, the request alone decides.
  const bool is_seen = enable && (!room || room->IsRendererEnabled());
  for (Renderer* renderer : object().GetComponentsInChildren<Renderer>(true)) renderer->SetEnabled(is_seen);
}

void Monster::ClearSkillSounds() {
  // Empties the list first and walks over what was taken out, so destroying a sound cannot disturb
  // the loop.
  for (const auto& sound : std::exchange(_skillSounds, {}))
    if (sound) SceneObject::DestroyComponent(*sound);
}

void Monster::OnPointerClick(const PointerEvent&) {
  if (!IsDied_EnterPortal()) Handler::Broadcast(Msg::OnClickEntity(this));
}
