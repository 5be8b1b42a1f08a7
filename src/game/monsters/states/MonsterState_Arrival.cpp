/*
 * Brings a monster into its room and holds it there until it may act. Enter fills in numbers,
 * skills, passive buffs and drops, then fits the body, then lets it appear: after a delay, with a
 * fade, or at once. Both arriving states pass _nextState along and end by changing to it, and
 * their Exit undoes a fade that was cut short. Lock freezes the animation until the player is no
 * longer far away, then goes to Idle.
 */
#include "game/monsters/states/MonsterState_Arrival.h"

#include "app/camera/SpriteOrderLayer.h"
#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "engine/core/BoxCollider.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/value/TextFormat.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/items/ItemTool.h"
#include "game/monsters/MonsterInfo.h"

using namespace engine;

void MonsterState_Arriving::Exit() {
  MonsterState::Exit();
  _monster->SetAlpha(1);
}

// Takes about a second: 0.3 unseen, 0.5 fading in, 0.2 fully visible. After 0.25 seconds of the
// fade the alpha is 0.5.
Task<> MonsterState_Arriving::CoChangeStateWithFadeIn() {
  constexpr float kFade = 0.5f;
  _monster->PlayAnim(ECharacterAnimType::Idle);
  _monster->SetAlpha(0);
  co_await Seconds(0.3f);
  for (float elapsed = 0; elapsed < kFade; elapsed += engine().clock.frame_time) {
    _monster->SetAlpha(elapsed / kFade);
    co_await NextFrame();
  }
  // The loop stops before the alpha reaches 1, so the last bit is set here.
  _monster->SetAlpha(1);
  _monster->ShowName(true);
  co_await Seconds(0.2f);
  ChangeTo(_nextState);
}

// ---- Enter ----

void MonsterState_Enter::Enter(const StateParameters& parameters) {
  const auto spawn = parameters.Get<MonsterSpawn>(0);
  // Each half despawns the monster itself when it fails, so nothing more may be done with it then.
  // The mind comes first, since it can be set up without a body.
  if (SetUpMind(spawn) && SetUpBody(spawn)) Appear(spawn);
}

bool MonsterState_Enter::SetUpMind(const MonsterSpawn& spawn) {
  _status->Init(spawn);
  if (!_status->_tableInfo) {
    _monster->Despawn();
    return false;
  }
  LearnActiveSkills();
  AddPassiveSkills();
  // The monster may be used again after a death, so what it carried before must go.
  _monster->_dropInfos.clear();
  for (const auto& drop : spawn.dropItems) {
    auto item = ItemTool::CreateItem(drop._key, drop._options);
    // A drop is kept only if its item could be made and its count is above 0; the item then
    // belongs to the list.
    if (item && drop._count > 0)
      _monster->_dropInfos.push_back({drop._uid, std::move(item), drop._count, drop._vested});
  }
  return true;
}

void MonsterState_Enter::LearnActiveSkills() {
  const auto& row = *_status->_tableInfo;
  _monster->_skills.clear();
  // Becomes the shortest range of the skills learned: ranges 2 and 6 give 2, where both can reach.
  // With no skill it stays at the maximum, so a chase finds itself near enough at any gap and does
  // not walk.
  _status->_chaseDistance = std::numeric_limits<float>::max();
  for (size_t i = 0; i < row._aSkill.size(); ++i) {
    const int32_t key = row._aSkill[i];
    const auto* base = key != 0 ? Table_Skill_Base::GetItem(key) : nullptr;
    if (!base || !base->_use) continue;
    if (base->_skillType != ESkillType::Active) {
      EditorDebug::Log(Format("Active skill slot contains passive skill value.(monsterKey = {0})", row._key));
    } else if (const auto* active = Table_Skill_Active::GetItem(key)) {
      // The weight is looked up by the slot's index, so slots skipped above do not shift the
      // weights of later ones.
      _monster->_skills.push_back(std::make_shared<SkillInfo_Monster>(key, row._aSkill_w[i]));
      _status->_chaseDistance = std::min(_status->_chaseDistance, active->_range);
    }
  }
}

void MonsterState_Enter::AddPassiveSkills() {
  for (const int32_t key : _status->_tableInfo->_pSkill) {
    if (key == 0) continue;
    const SkillInfo skill(key);
    // A passive skill without a base row still counts, unlike an active one; only a row that says
    // it is not in use rules it out.
    if (skill._passiveInfo && (!skill._baseInfo || skill._baseInfo->_use))
      _monster->pBuffs().Add({}, skill._passiveInfo->_buf[0], skill._passiveInfo->_buf0_p, _monster);
  }
}

bool MonsterState_Enter::SetUpBody(const MonsterSpawn& spawn) {
  SceneObject* body = _monster->pGbjResource();
  auto* animator = body ? body->GetComponentInChildren<SkeletonRenderer>(true) : nullptr;
  if (!animator) {
    if (body) EditorDebug::Log("SkeletonRenderer not found, name = " + body->name);
    _monster->Despawn();
    return false;
  }
  animator->skeleton().SetToSetupPose();  // it may have died in its last life
  _monster->pAnimator(animator);
  // A direction of 0 becomes -1, since the monster must face one side.
  _monster->SetDirection(spawn.direction < 1 ? -1 : 1);
  _monster->PlayAnim(ECharacterAnimType::Idle, true);
  _monster->RefreshBoxes(body->LocalScale().xy());
  // Comes after RefreshBoxes, because the touch box is copied from the body box worked out there.
  FitTouchBox();
  if (_monster->_monsterInfo) _monster->_monsterInfo->Init(*_monster);
  _monster->SetAlpha(1);
  _monster->EnableRenderer(true);
  _monster->SetSortingLayerAndOrder(SpriteOrderLayer::Monster, _monster->pUniqueKey());
  return true;
}

// Where a finger finds it.
void MonsterState_Enter::FitTouchBox() {
  BoxCollider* collider = GetComponent<BoxCollider>();
  if (!collider) collider = &object().AddComponent<BoxCollider>();
  const Box body = _monster->pBox_Body();
  collider->offset = body.Center();
  collider->size = {body.Width(), body.Height()};
  // A collider left from an earlier life may have been switched off.
  collider->SetEnabled(true);
}

void MonsterState_Enter::Appear(const MonsterSpawn& spawn) {
  Monster* monster = _monster;
  // Where the machine has no SpawnDelay state the delay is ignored, and the monster fades in or
  // stands there at once.
  if (spawn.spawnDelay > 0 && pFsm().GetState(EMonsterState::SpawnDelay)) {
    ChangeTo(EMonsterState::SpawnDelay, spawn.spawnDelay, _nextState);
  } else if (spawn.isFade) {
    monster->ShowName(false);
    StartRoutine(CoChangeStateWithFadeIn());
  } else {
    monster->ShowName(true);
    ChangeTo(_nextState);
  }
  // Goes out as soon as the arrival has begun, so listeners may hear of a monster that is still
  // hidden or fading.
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnMonsterSpawned(monster));
}

// ---- SpawnDelay ----

void MonsterState_SpawnDelay::Enter(const StateParameters& parameters) {
  _nextState = parameters.Get<EMonsterState>(1);
  _monster->SetAlpha(0);
  SetThere(false);
  StartRoutine(CoDelay(parameters.Get<float>(0)));
}

void MonsterState_SpawnDelay::Exit() {
  MonsterState_Arriving::Exit();
  // Leaving before the delay is over must still make the monster visible and touchable.
  SetThere(true);
}

void MonsterState_SpawnDelay::SetThere(bool is_there) {
  _monster->EnableRenderer(is_there);
  _monster->ShowName(is_there);
  if (auto* collider = GetComponent<BoxCollider>()) collider->SetEnabled(is_there);
}

Task<> MonsterState_SpawnDelay::CoDelay(float delay) {
  for (float elapsed = 0; elapsed < delay; elapsed += engine().clock.frame_time) {
    _monster->ShowName(false);  // a room that comes into view shows the names in it
    co_await NextFrame();
  }
  SetThere(true);
  // Waits within the same routine, so the fade's change to _nextState also ends this state.
  co_await CoChangeStateWithFadeIn();
}

// ---- Lock ----

void MonsterState_Lock::Enter(const StateParameters&) {
  Freeze(true);
  StartRoutine(CoUpdate());
}

void MonsterState_Lock::Exit() {
  MonsterState::Exit();
  Freeze(false);
}

void MonsterState_Lock::Freeze(bool frozen) {
  // With by_hand set, the animation no longer runs on by itself. A monster without an animator is
  // left as it is.
  if (SkeletonRenderer* animator = _monster->pAnimator()) animator->by_hand = frozen;
}

Task<> MonsterState_Lock::CoUpdate() {
  // At least one frame passes before the distance is asked, so the lock is not left inside its own
  // Enter.
  do {
    co_await NextFrame();
  } while (_monster->IsFarFromPlayer());
  ChangeTo(EMonsterState::Idle);
}
