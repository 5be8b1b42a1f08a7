/*
 * Decides whether a skill of the local player may be cast, takes its price and then leaves the
 * blow to the base class. Enter runs the checks in order and goes to Idle at the first refusal, so
 * mana and scroll are spent only on a cast that goes ahead. A default attack also starts
 * CoCancelCheck, which watches frame by frame for a step or another requested skill. The small
 * states at the end adapt movement skills to the player.
 */
#include "game/hero/states/PlayerState_Skill.h"

#include "app/scenes/Scenes.h"
#include "core/GameOption.h"
#include "data/tables/TableManager.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/perks/PerkBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/hero/Player.h"
#include "game/hero/overhead/PlayerInfo.h"
#include "game/hero/skills/HeroSkills.h"
#include "game/hero/travel/QuestProbe.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/MapObject.h"
#include "tables/Item.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPanel_Log.h"

using namespace engine;

// Uses up the scroll that the skill is read from, if it is none of the hero's own.
static void SpendScrollOf(const SkillInfo& skill) {
  for (const auto* scroll : Table_Item_Scroll::_list)
    if (skill._baseInfo && scroll->_skill_key == skill._baseInfo->_key)
      Inventory::Instance().RequestPacket_UseItem(scroll->_key, 1);
}

void PlayerState_Skill::Enter(const StateParameters& parameters) {
  _skillInfo = parameters.Get<std::shared_ptr<SkillInfo>>(0);
  // Every plain blow digs: nothing else gets the hero past a heap.
  _isAttackShovelObstacle = parameters.Get<bool>(2) || (_skillInfo && _skillInfo->IsDefaultSkill());
  if (!_skillInfo || !_skillInfo->_activeInfo) {
    // A passive skill has no active part to cast, so it gets its own remark; a missing skill ends
    // silently.
    if (_skillInfo && _skillInfo->_passiveInfo)
      UIPanel_Log::Monologue(TableManager::GetString(488 /* This skill works all by itself */));
    return Go(EPlayerState::Idle);
  }
  if (HeroSkills::IsAboveLevel(*_skillInfo)) {
    Tell(3129 /* Your level is too low */);
    return Go(EPlayerState::Idle);
  }
  const int32_t cost = HeroSkills::ManaCost(*_player, *_skillInfo);
  if (!Allows(*_skillInfo, cost)) return Go(EPlayerState::Idle);

  PayMana(cost);
  SpendScrollOf(*_skillInfo);
  Cast();
  // Cast may already have led to another state, in which this watch has no business.
  if (IsCurrent() && _skillInfo->IsDefaultSkill()) StartRoutine(CoCancelCheck());
}

PlayerState_Skill::ECanSkillResult PlayerState_Skill::IsCanSkill(const Table_Skill_Active::Values* activeInfo,
                                                                 int32_t mana_cost) const {
  using enum ECanSkillResult;
  if (!activeInfo) return DontCan;
  // In a village neither mana nor need is checked.
  if (IsInVillage()) return Can;
  const HeroStatus& status = *_player->pHeroStatus();
  // The cost may take the last point: 30 MP pay for a cost of 30, 29 do not. With _mana_zero set
  // the amount is not looked at.
  if (!status._mana_zero && status._mp < mana_cost) return NoMana;
  // Only the first self buff decides whether the cast would be wasted; a skill with healing in a
  // later place is let through.
  switch (activeInfo->_self_buf[0]) {
    case EBufType::Heal_Immediately:
    case EBufType::Heal_PerSecond: return status.pIsHpMax() ? MaxHp : Can;
    case EBufType::Shield: return HeroSkills::IsShieldWhole(*_player, *activeInfo) ? MaxShield : Can;
    case EBufType::RemoveDebuff:
      return HeroSkills::IsNearPlayerInDebuff(*_player, activeInfo->_self0_p[0]) ? Can : HasNotDebuff;
    default: return Can;
  }
}

bool PlayerState_Skill::Allows(const SkillInfo& skill, int32_t mana_cost) const {
  using enum ECanSkillResult;
  switch (IsCanSkill(skill._activeInfo, mana_cost)) {
    case Can: return true;
    case DontCan: break;
    case NoMana: Tell(489 /* Not enough MP */); break;
    case MaxHp: UIPanel_Log::Monologue(TableManager::GetString(490 /* I'm in the best of health */)); break;
    case MaxShield: UIPanel_Log::Monologue(TableManager::GetString(491 /* My shield still holds */)); break;
    case HasNotDebuff: UIPanel_Log::Monologue(TableManager::GetString(492 /* There's nothing to cure */)); break;
  }
  return false;
}

void PlayerState_Skill::PayMana(int32_t cost) {
  if (cost <= 0) return;
  // Default attacks do not count towards the perk, nor does a cast that costs nothing, as that has
  // returned above.
  auto* perk = _skillInfo->IsDefaultSkill() ? nullptr : _player->pBuffs().GetBuff<Buff_Perk_03_Empress_2_1>();
  if (perk && perk->CountCast()) _player->ShowText_Type2(_player->pClientID(), ECharacTextType::Sapience);
  _player->pHeroStatus()->AddMp(-cost);
  _player->ShowText_Type2(_player->pClientID(), ECharacTextType::Mp, std::to_string(cost));
}

Task<> PlayerState_Skill::CoCancelCheck() {
  for (;;) {
    co_await NextFrame();
    if (ShouldWalkInstead()) co_return Go(EPlayerState::Walk);
    if (!_player->_clickedSkillInfo || !_player->_clickedSkillInfo->_activeInfo) continue;
    // Taking the request out of the player means that a refused skill is reported once, not in
    // every frame.
    const std::shared_ptr<SkillInfo> next = std::exchange(_player->_clickedSkillInfo, nullptr);
    // Asked before leaving, although Enter asks again: a refusal there ends in Idle, while here
    // the blow goes on.
    if (Allows(*next, HeroSkills::ManaCost(*_player, *next))) co_return Go(EPlayerState::Skill, next);
  }
}

// A shot that was begun standing and has not left yet is given up for a step.
bool PlayerState_Skill::ShouldWalkInstead() const {
  // A shot begun from any state but Idle is kept, and so is every shot while _isMoveAttack is on.
  return !_isHited && _player->HeldDirection() != 0 && _skillInfo->_activeInfo->_hit_type == EHitType::Projectile &&
         pFsm().GetPreviousStateID() == EPlayerState::Idle && !GameOption::Instance()._isMoveAttack;
}

void PlayerState_Skill::Aim() {
  // Without a held direction the hero keeps facing as it did.
  if (_player->HeldDirection() != 0) _player->SetDirection(_player->HeldDirection());
}

float PlayerState_Skill::AttackSeconds() const {
  const auto weapon = Inventory::Instance().GetWeaponItem();
  return weapon ? weapon->GetAttSpeed() : 0;
}

void PlayerState_Skill::OnDefaultAttackLands() {
  MapObject* thing = Room() ? Room()->GetCollisionMapObj_WithPlayer() : nullptr;
  if (!thing) return;
  thing->Take();
  CompleteQuestProbe(*thing);
}

void PlayerState_Acrobatics::Enter(const StateParameters& parameters) {
  if (_player->_playerInfo) _player->_playerInfo->Hide();
  HeroState_Acrobatics::Enter(parameters);
}

float PlayerState_ShadowMove::Direction() const { return _player->HeldDirection(); }
