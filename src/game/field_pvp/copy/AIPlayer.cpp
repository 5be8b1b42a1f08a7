/*
 * Drives a hero that no player controls. Init takes the record, fills the state machine and enters
 * the Enter state, which dresses the copy and gives it its status; from then on the ticks are
 * handed to whichever state is current. Blows from outside either change the hit points or force a
 * state, and all of them are ignored once the copy is dead or not spawned. Despawn takes this
 * apart again, beginning with the loading that may still be running.
 */
#include "game/field_pvp/copy/AIPlayer.h"

#include "core/Messages.h"
#include "data/lookups/Constants.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillManager.h"
#include "game/field_pvp/copy/AIPlayerStates.h"
#include "game/field_pvp/copy/DecisionStates.h"
#include "game/hero/HeroSetUp.h"
#include "game/hero/Player.h"
#include "game/hero/pets/Pet.h"
#include "game/hero/pets/PetManager.h"
#include "game/items/inventory/Slot.h"
#include "records/Player.h"

using namespace engine;

// ---- Life ----

void AIPlayer::Init(std::shared_ptr<DBGame_tb_player> player_data, bool enemy) {
  constexpr int32_t kTeamOfEnemies = 0;
  _player_data = std::move(player_data);
  Character::Init(_player_data->id, EEntityType::AIPlayer);
  pHeroStatus()->_class = _player_data->player_class;
  InitSkillManager(_player_data);
  InitPerkManager(_player_data);
  // An ally joins the hero's team. If there is no hero yet, it keeps the team it had.
  if (enemy || Player::Instance()) _team = enemy ? kTeamOfEnemies : Player::Instance()->pTeam();
  _hideSkin = _hideHelm = false;
  InitStates();
  // The Enter state reads `_player_data` and the status, so this must stay the last step.
  _fsm.ChangeState(EPlayerState::Enter);
}

void AIPlayer::InitStates() {
  using enum EPlayerState;
  // Drops the states of an earlier Init, so that each is added just once.
  _fsm.RemoveAllState();
  SceneObject* self = &object();
  _fsm.AddState<AIPlayerState_Enter>(self, Enter);
  _fsm.AddState<AIPlayerState_Idle>(self, Idle);
  _fsm.AddState<AIPlayerState_ChasePlayer>(self, ChasePlayer);
  _fsm.AddState<AIPlayerState_FollowPlayer>(self, FollowPlayer);
  _fsm.AddState<AIPlayerState_PatrolAroundPlayer>(self, PatrolAroundPlayer);
  _fsm.AddState<AIPlayerState_Skill>(self, Skill);
  _fsm.AddState<AIPlayerState_Acrobatics>(self, Acrobatics);
  _fsm.AddState<AIPlayerState_Airborne>(self, Airborne);
  _fsm.AddState<AIPlayerState_Die>(self, Die);
  _fsm.AddState<AIPlayerState_ControlCC>(self, ControlCC);
  _fsm.AddState<AIPlayerState_Knockback>(self, Knockback);
  _fsm.AddState<AIPlayerState_ShadowMove>(self, ShadowMove);
}

void AIPlayer::Despawn() {
  // The loading job works on this copy and ends by changing its state, so it is stopped before the
  // states are removed.
  _entered.Stop();
  _fsm.RemoveAllState();
  // The pet is looked up by its owner, and the manager may already be gone when the scene is torn
  // down.
  if (Pet* pet = PetManager::Instance() ? PetManager::Instance()->Get(this) : nullptr) pet->Despawn();
  Hero::Despawn();
}

void AIPlayer::Tick() {
  Hero::Tick();
  if (auto* state = _fsm.GetCurrentState()) state->Tick();
  _buffs->Tick();
}

void AIPlayer::Tick_Slow() {
  if (auto* state = _fsm.GetCurrentState()) state->Tick_Slow();
}

void AIPlayer::Tick_VerySlow() {
  if (auto* state = _fsm.GetCurrentState()) state->Tick_VerySlow();
}

EPlayerState AIPlayer::GetCurrentStateID() const {
  return _fsm.GetCurrentState() ? _fsm.GetCurrentStateID() : EPlayerState::None;
}

// ---- Skills ----

std::shared_ptr<SkillInfo> AIPlayer::SelectRandomSkill() {
  return _selected_skillinfo = _skillmanager->GetPlayerSkill_Random(pHeroStatus()->pClass());
}

std::vector<int32_t> AIPlayer::pSkills() const {
  std::vector<int32_t> keys;
  // Buttons without a skill are skipped, so the list can be shorter than the row of buttons.
  for (const auto& quick : _skillmanager->pQuicks())
    if (const SkillInfo* skill = quick->Skill()) keys.push_back(skill->_baseInfo->_key);
  return keys;
}

void AIPlayer::RefreshPassiveAllSkills() { HeroSetUp::RefreshPassiveSkills(*this); }

// ---- Blows ----

bool AIPlayer::IsDied_EnterPortal() const { return !_isSpawned || GetCurrentStateID() == EPlayerState::Die; }

void AIPlayer::Damage(int32_t damage) {
  if (IsDied_EnterPortal()) return;
  // Invincibility answers the blow with a text, while a copy that has disappeared swallows it
  // silently.
  if (_buffs->HasBuff(EBufType::Bf_Invincibility)) return ShowText_Type1(ECharacTextType::Immune);
  if (_buffs->HasBuff(EBufType::Bf_Disappear)) return;
  Hero::Damage(damage);
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnPlayerDamaged());
  // Below 1 is also where PVPSystemManager counts a fighter as down. Death is checked again
  // because the blow or a listener to the broadcast may already have changed the state.
  if (_status->_hp < 1 && !IsDied_EnterPortal()) _fsm.ChangeState(EPlayerState::Die);
}

void AIPlayer::ControlCC() {
  const EPlayerState state = GetCurrentStateID();
  // A copy that is being pushed or thrown is not interrupted by crowd control. Knockback and
  // Airborne have no such exception and may replace any state but death.
  if (!IsDied_EnterPortal() && state != EPlayerState::Knockback && state != EPlayerState::Airborne)
    _fsm.ChangeState(EPlayerState::ControlCC);
}

void AIPlayer::Knockback(float distance, float direction) {
  if (!IsDied_EnterPortal()) _fsm.ChangeState(EPlayerState::Knockback, true, distance, direction);
}

void AIPlayer::Airborne(Vec2 force, float percentDamage, float direction) {
  if (!IsDied_EnterPortal()) _fsm.ChangeState(EPlayerState::Airborne, true, force, percentDamage, direction);
}

// ---- Status and looks ----

void AIPlayer::SetEquips(EquipMap equips, bool refresh) {
  _equips = std::move(equips);
  // Without a refresh the equipment is only stored. The Enter state uses this, as it loads the
  // looks and works out the status itself later.
  if (!refresh) return;
  RefreshParts();
  RefreshStatus();
}

HeroSetUp::Equips AIPlayer::GetEquipsForDouble() const { return HeroSetUp::WornItems(_equips); }

void AIPlayer::RefreshStatus(std::shared_ptr<DBStat> /*dbStat*/) {
  if (!pHeroStatus()) return LogError("pvp", "ERROR");
  const HeroSetUp::Equips worn = HeroSetUp::WornItems(_equips);
  // The order matters: the buffs of the old equipment go, the status is rebuilt from the worn
  // items and the record, the buffs of the worn items are added, and then the buffs are applied to
  // the fresh values. Without the removal, those of equipment taken off would linger.
  _buffs->Remove_ItemBuffs();
  pHeroStatus()->Refresh(worn, _player_data.get());
  HeroSetUp::AddEquipBuffs(*this, worn);
  _buffs->Reapply();
  // Set last, so that neither the rebuilt status nor a buff overwrites the value for PvP.
  _status->_reduce_CC = Constants::PvpCrowdControlReduction.Get();
}

void AIPlayer::RefreshParts() {
  const HeroSetUp::Equips worn = HeroSetUp::WornItems(_equips);
  // Dress wants the weapon as a slot, so one is made up that lives only for this call. Without a
  // weapon it gets null.
  Slot_Equip hand;
  hand._itemInfo = HeroSetUp::WeaponAmong(worn);
  hand._item_count = 1;
  Dress(worn, hand._itemInfo ? &hand : nullptr);
}
