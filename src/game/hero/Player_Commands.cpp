// What the player's buttons ask of the hero.
#include "data/tables/TableManager.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/skills/SkillManager.h"
#include "game/hero/Player.h"
#include "game/hero/skills/HeroSkills.h"
#include "game/hero/states/PlayerState_Skill.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/objects/Door.h"
#include "ui/framework/Screens.h"
#include "ui/hud/UIPanel_Log.h"

using namespace engine;

void Player::ChangeMoveType(EMoveType moveType) {
  // A new direction drops a waiting skill, search or portal, while letting go of the button (None)
  // leaves them. The direction is set afterwards because ClearInputInfo resets it as well.
  if (moveType != EMoveType::None) ClearInputInfo();
  _clickedMoveType = moveType;
}

float Player::HeldDirection() const {
  if (_clickedMoveType == EMoveType::None) return 0;
  return _clickedMoveType == EMoveType::Right ? 1 : -1;
}

void Player::ClearInputInfo() {
  _clickedMoveType = EMoveType::None;
  _clickedSkillInfo = nullptr;
  _isClickedInteraction = _isClickedCreatePortal = false;
}

void Player::DoSkill(SkillQuick* quick) {
  if (IsDied_EnterPortal() || IsIn({EPlayerState::Waiting, EPlayerState::Door})) return;
  const auto* casting = dynamic_cast<const PlayerState_Skill*>(_fsm.GetCurrentState());
  // A learned skill runs to its end and the press is lost, but the default attack may be followed
  // by a skill.
  if (casting && !SkillInfo::IsDefaultSkill(casting->GetSkillKey())) return;

  // Done before the checks below, so even a press that is refused for its level calls off a
  // waiting search or portal.
  _isClickedInteraction = _isClickedCreatePortal = false;
  if (!quick || !quick->Skill()) return;
  if (HeroSkills::IsAboveLevel(*quick->Skill())) return Tell(3138 /* Your level is too low */);
  SkillProcess(quick->_linkedSlot->_skillInfo);
}

void Player::DOSkillDefault() {
  // Unlike DoSkill, this also refuses during the default attack itself.
  if (IsDied_EnterPortal() || IsIn({EPlayerState::Waiting, EPlayerState::Door, EPlayerState::Skill})) return;
  if (!_skillmanager) return;
  _isClickedInteraction = _isClickedCreatePortal = false;
  SkillProcess(_skillmanager->GetDefaultSkill());
}

// Casts nothing: it leaves the skill in _clickedSkillInfo as a request. While one waits,
// IsFreeToCast keeps automatic skills back.
void Player::SkillProcess(std::shared_ptr<SkillInfo> skillInfo) {
  constexpr int32_t kLastDefaultKey = 1000;
  if (!skillInfo) return;
  if (!Inventory::Instance().GetIsEquipWeapon())
    return UIPanel_Log::Monologue(TableManager::GetString(495 /* I need a weapon for that! */));
  if (skillInfo->_remainTime > 0) {
    // The default attack stays quiet while it cools down; a learned skill gets an answer.
    if (!skillInfo->IsDefaultSkill()) UIPanel_Log::Monologue(TableManager::GetString(496 /* Not yet... */));
    return;
  }
  // Key 1000 still counts as a default attack and works under Silence, 1001 does not.
  const bool is_learned = skillInfo->_baseInfo && skillInfo->_baseInfo->_key > kLastDefaultKey;
  if (is_learned && _buffs->HasBuff(EBufType::Silence)) return;
  _clickedSkillInfo = std::move(skillInfo);
}

void Player::DoInteraction() {
  if (IsDied_EnterPortal() || IsIn({EPlayerState::Waiting, EPlayerState::Interaction})) return;
  if (_buffs->HasBuff(EBufType::GetUpAndGo)) return;
  // The latest request wins: searching, opening a portal and casting replace one another.
  _isClickedInteraction = true;
  _isClickedCreatePortal = false;
  _clickedSkillInfo = nullptr;
}

void Player::DoCreatePortal() {
  if (IsDied_EnterPortal() || IsIn({EPlayerState::Waiting, EPlayerState::CreatePortal})) return;
  _isClickedCreatePortal = true;
  _isClickedInteraction = false;
  _clickedSkillInfo = nullptr;
}

void Player::DoDoor(Door* door) {
  if (IsDied_EnterPortal()) return;
  // Ends an earlier wait first, so that the last door asked for is the one entered.
  StopRoutine("CoChangeStateDoor");
  StartRoutine(CoChangeStateDoor(door), "CoChangeStateDoor");
}

Task<> Player::CoChangeStateDoor(Ref<Door> door) {
  while (IsDoor()) co_await NextFrame();
  // Asked again because the door may be gone, or the hero dead, after the frames spent waiting.
  if (door && !IsDied_EnterPortal()) _fsm.ChangeState(EPlayerState::Door, true, door);
}
