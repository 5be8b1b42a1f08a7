/*
 * Holds the player's fighter in a friendly match, whose hit points and lives are set from outside
 * through SynchronizeHP and SynchronizeLife. Init readies the skills and then begins play, and
 * InitStates swaps several of Player's states for friendly ones. DoSkill casts nothing itself; it
 * only notes the skill that was asked for.
 */
#include "game/field_pvp/friendly/Player_FriendlyPVP.h"

#include "core/Messages.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/skills/SkillManager.h"
#include "game/field_pvp/friendly/FriendlyPlayerStates.h"
#include "game/hero/HeroSetUp.h"
#include "game/hero/overhead/PlayerInfo.h"
#include "game/items/inventory/Slot.h"
#include "ui/hud/UIPanel_Log.h"

REGISTER_COMPONENT(Player_FriendlyPVP);

void Player_FriendlyPVP::Init(int32_t index, EEntityType entityType) {
  // Goes straight to Character, past the Init of Player that takes a hero record.
  Character::Init(index, entityType);
  // Must come before BeginPlay, since the states ask the skill manager for the default skill.
  InitSkillManager(GlobalData::Instance()._selected_player);
  BeginPlay();
}

void Player_FriendlyPVP::InitStates() {
  using enum EPlayerState;
  Player::InitStates();
  // The old states are removed before others take their keys. AskBossDoor, Warp, RunTo and
  // LoginWarp get no successor, so the fighter must not be sent into them.
  for (const EPlayerState state : {Enter, Idle, Walk, Acrobatics, Die, AskBossDoor, Warp, RunTo, LoginWarp})
    _fsm.RemoveState(state);
  _fsm.AddState<PlayerState_FriendlyPVP_Enter>(&object(), Enter);
  _fsm.AddState<PlayerState_FriendlyPVP_Idle>(&object(), Idle);
  _fsm.AddState<PlayerState_FriendlyPVP_Move>(&object(), Walk);
  _fsm.AddState<PlayerState_FriendlyPVP_Acrobatics>(&object(), Acrobatics);
  _fsm.AddState<PlayerState_FriendlyPVP_Down>(&object(), Down);
  _fsm.AddState<PlayerState_FriendlyPVP_Die>(&object(), Die);
}

void Player_FriendlyPVP::SynchronizeHP(int32_t hp) {
  _status->SetHp(hp);
  // No hit points alone is not death. With `_life` 1, a report of 0 changes only the status; with
  // `_life` 0, it leads to Die.
  if (hp < 1 && _life < 1) _fsm.ChangeState(EPlayerState::Die);
}

void Player_FriendlyPVP::SynchronizeLife(int32_t life) {
  // The new number is stored in any case. From 2 to 1 the fighter goes down, a repeated 1 does
  // nothing, and a number below 0 is kept without a fall.
  if (std::exchange(_life, life) != life && life >= 0) _fsm.ChangeState(EPlayerState::Down);
}

void Player_FriendlyPVP::DoSkill(SkillQuick* quick) {
  if (IsDied_EnterPortal() || IsWaiting()) return;
  // Cleared before the slot is looked at, so even a tap on an empty slot drops a pending
  // interaction or portal.
  _isClickedInteraction = _isClickedCreatePortal = false;
  if (!quick || !quick->Skill()) return;
  if (quick->Skill()->_remainTime > 0) return UIPanel_Log::Monologue(TableManager::GetString(506 /* Not yet... */));
  // Under Silence the tap is dropped without a word, unlike that of a skill that is still cooling
  // down.
  if (!_buffs->HasBuff(EBufType::Silence)) _clickedSkillInfo = quick->_linkedSlot->_skillInfo;
}

std::shared_ptr<EquipInfo> Player_FriendlyPVP::Weapon() const { return HeroSetUp::WeaponAmong(_equips); }

void Player_FriendlyPVP::RefreshParts() {
  Slot_Equip hand;
  // The hand is filled only when there is exactly one weapon; with none or with two it stays
  // empty.
  if (std::ranges::count(_equips, EItemType::Weapon, &ItemInfo::Type) == 1) hand._itemInfo = Weapon();
  Dress(_equips, &hand);
}

void Player_FriendlyPVP::ResetSetSortingLayerAndOrder() {
  Player::ResetSetSortingLayerAndOrder();
  if (_playerInfoPVP) SortRenderers(_playerInfoPVP->object());
}

// A ready-made character always shows its skin.
void Player_FriendlyPVP::OnEvent(const ObserverSystem::Msg::Base& msg) {
  if (msg._type != EType::OnChangedSkinOption) Player::OnEvent(msg);
}
