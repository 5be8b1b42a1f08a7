/*
 * Plays out a monster's death, from the fall to the despawn, with a possible revival or division
 * in between. Enter lets it fall, then MeetFate rolls the chances and leads either to DoDie or,
 * through CoCheckRevive, to DecideRevival. DoDie and DoRevive each stop the running routines
 * before starting their own, so that one outcome replaces the other. Once Announce has set
 * `_isSendDieMsg`, both return without doing anything.
 */
#include "game/monsters/states/MonsterState_Die.h"

#include "app/sound/GameSoundManager.h"
#include "core/UtilsChance.h"
#include "engine/skeleton/Skeleton.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/passives/PassiveBuffs.h"
#include "game/map/drops/DropItemManager.h"
#include "game/monsters/MonsterInfo.h"
#include "game/monsters/MonsterManager.h"
#include "game/party/Together.h"
#include "ui/framework/UIOneLineNotice.h"

using namespace engine;

void MonsterState_Die::Enter(const StateParameters& parameters) {
  // These must be cleared on every entry: a monster that rose once may die again, and a leftover
  // `_isSendDieMsg` would make DoDie and DoRevive return at once.
  _isSendDieMsg = _isRevive = _isDivide = false;
  Fall(parameters.size() == 0 || parameters.Get<bool>(0));
  _monster->pBuffs().Remove_Debuffs();
  MeetFate();
}

void MonsterState_Die::Exit() {
  MonsterState::Exit();
  _bar_fade.Kill();
}

void MonsterState_Die::Fall(bool with_sound) {
  _monster->ClearSkillSounds();
  _monster->StopChildParticles();
  if (_monster->pGbjPolymorph()) _monster->ChangePolymorph(false, false);
  const auto track = _monster->PlayAnim(ECharacterAnimType::Die, true);
  // Without a track the time is 0, so CoDie goes on without a pause and CoRevive waits just its
  // 1.5 seconds.
  _animTime = track ? track->EndTime() : 0;
  const sound cry = _status->_tableInfo->_snd_dead;
  if (with_sound && cry != sound{}) GameSoundManager::Instance().PlaySFX(cry, 1, 0.33f);
  // The info is looked up on each call, since it may be gone before the fade ends.
  const auto fade = [this](float alpha) {
    if (_monster->_monsterInfo) _monster->_monsterInfo->SetAlpha(alpha);
  };
  _bar_fade = TweenValue<float>(this, 1, 0, 0.3f, fade).With(Ease::Linear).RealTime();
}

void MonsterState_Die::MeetFate() {
  const auto* revive = _monster->pBuffs().GetBuff<Buff_Ps_Revive>();
  const auto* divide = _monster->pBuffs().GetBuff<Buff_Ps_Divide>();
  _isRevive = revive && Utils::IsSuccessInChance(revive->_chance);
  _isDivide = divide && Utils::IsSuccessInChance(divide->_chance);
  // The buff decides here, not the roll: a failed roll takes this way too, so that in a party the
  // refusal is also sent to the room.
  if (revive)
    StartRoutine(CoCheckRevive());
  else
    DoDie();
}

// ---- Rising again ----

// The other members of a party wait for the game master's word, or until it is theirs to decide.
Task<> MonsterState_Die::CoCheckRevive() {
  co_await Until(Together::DecidesHere);
  DecideRevival();
}

void MonsterState_Die::DecideRevival() {
  const auto* revive = _monster->pBuffs().GetBuff<Buff_Ps_Revive>();
  const auto hp_max = static_cast<float>(_status->pHpMax_Calculated());
  // Rounded down: a `_refreshHp` of 0.25 with a maximum of 250 gives 62.5, hence 62.
  const int32_t hp = revive ? FloorToInt(revive->_refreshHp * hp_max) : 0;
  // Alone, the outcome starts right here. In a party this method only sends it, and starts neither
  // DoRevive nor DoDie.
  if (!Together::IsOn()) return _isRevive ? DoRevive(hp) : DoDie();
  if (_isRevive) Together::Tell(&RoomSender::AddPacket_Monster_AdjustHP, _monster->pClientID(), hp);
  Together::Tell(&RoomSender::Add_RP_MonsterRevive, _monster->pClientID(), _monster->pRoomID(), _isRevive, hp);
}

void MonsterState_Die::DoRevive(int32_t hp) {
  if (_isSendDieMsg) return;
  StopRoutines();
  StartRoutine(CoRevive(hp));
}

Task<> MonsterState_Die::CoRevive(int32_t hp) {
  co_await Seconds(_animTime + 1.5f);
  auto* revive = _monster->pBuffs().GetBuff<Buff_Ps_Revive>();
  // The buff is fetched again after the wait; if it has gone meanwhile, the monster dies for good.
  if (!revive) co_return DoDie();
  revive->PlaySfx_Activate();
  // At least 1, because rounding down can give 0: 0.1 of a maximum of 5 is 0.5, which becomes 0.
  _status->AddHp(std::max(hp, 1));
  revive->ShowEffectOnce();
  // Removed last, after its sound and effect have been used. With the buff gone, the next death
  // finds no revival unless it is given again.
  _monster->pBuffs().Remove(revive);
  _monster->SetAlpha(1);
  ChangeTo(EMonsterState::Idle);
}

// ---- Dying ----

void MonsterState_Die::DoDie() {
  if (_isSendDieMsg) return;
  StopRoutines();
  StartRoutine(CoDie());
}

void MonsterState_Die::Announce(bool drops_as_boss) {
  DropItems(drops_as_boss);
  if (_monster->pIsShowExpText() && _status->_rewardExp > 0)
    UIOneLineNotice::Spawn_CollectingExpNotice(_status->_rewardExp);
  // Set before the broadcast, so that a listener that asks pIsSendDieMsg, or calls DoDie, already
  // finds the death told.
  _isSendDieMsg = true;
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnCharacterDie(_monster));
}

Task<> MonsterState_Die::CoDie() {
  // Loot and message come at the start of the fall, not at its end.
  Announce(_monster->pIsBoss());
  co_await Seconds(_animTime);

  // The parts come before the despawn, since CoDivide still reads the level, room, place and
  // direction of the dying monster.
  if (_isDivide && Together::DecidesHere()) co_await CoDivide();
  co_await CoCheckDespawn();
}

// In a party the game master has the room take it away; the others wait for that, or until it is theirs to do.
Task<> MonsterState_Die::CoCheckDespawn() {
  co_await Until(Together::DecidesHere);
  // When Tell answers false, the monster is despawned directly.
  if (!Together::Tell(&RoomSender::Add_RP_MonsterDespawn, _monster->pClientID(), _monster->pRoomID()))
    _monster->Despawn();
}

void MonsterState_Die::DropItems(bool as_boss) {
  DropItemManager* drops = DropItemManager::Instance();
  if (!drops) return;
  float delay = 0;
  for (const MonsterDropInfo& drop : _monster->_dropInfos) {
    drops->Spawn({.uid = drop._itemUID,
                  .item = drop._itemInfo,
                  .count = drop._count,
                  .vested = drop._vested,
                  .roomID = _monster->pRoomID(),
                  .x = X(),
                  .delay = delay,
                  .is_boss_item = as_boss});
    // Staggers the drops: three of them get delays of 0, 0.1 and 0.2.
    delay += 0.1f;
  }
}

Task<> MonsterState_Die::CoDivide() {
  // Held as a Ref because each Spawn suspends this routine, and the buff may vanish in between;
  // the loop tests it again before every part.
  const Ref<Buff_Ps_Divide> divide = _monster->pBuffs().GetBuff<Buff_Ps_Divide>();
  const int32_t direction = _monster->GetDirection() > 0 ? 1 : -1;
  for (int32_t i = 0; divide && i < divide->_divideCount; ++i) {
    const auto part = co_await MonsterManager::Instance()->Spawn(
        divide->_divideMonKey, _status->_level, _monster->pRoomID(), X(), direction, true, _monster->pClientID());
    // Puts the part at the x of the dying monster but keeps the height it was spawned at.
    if (part) part->SetPos(X(), part->GetPosV2().y);
  }
  if (!divide) co_return;
  divide->ShowEffectOnceWithNet();
  Together::PlaySound(divide->pTableInfo()->_sound_activate);
}
