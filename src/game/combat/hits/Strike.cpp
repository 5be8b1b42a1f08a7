/*
 * Turns one recorded hit on one target into its outcome: cancelled, avoided or landed, with
 * damage, effects, sounds and a network message. Resolve drives the steps in a fixed order, and
 * the damage passes from helper to helper as a plain float. The critical kind and the two guard
 * flags are members, set by early rolls and read again by Describe. Describe freezes the result
 * into a Blow, which Land applies, shows and may publish. What outlasts the strike sits elsewhere:
 * in buffs that are armed or cooling down, and in the record's stop-time fields.
 */
#include "game/combat/hits/Strike.h"

#include "app/camera/CameraManager.h"
#include "app/sound/GameSoundManager.h"
#include "core/GameOption.h"
#include "core/Messages.h"
#include "core/UtilsChance.h"
#include "core/time/TimeScaler.h"
#include "data/lookups/Constants.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/buffs/effects/CrowdControlBuffs.h"
#include "game/buffs/effects/ProtectionBuffs.h"
#include "game/buffs/effects/StatBuffs.h"
#include "game/buffs/legends/LegendBuffs.h"
#include "game/buffs/perks/PerkBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/hero/Player.h"
#include "game/map/MapRoom.h"
#include "game/monsters/Monster.h"
#include "game/party/Together.h"
#include "game/realtime/QvClient.h"
#include "net/messages/player_event.proto.txt.pb.h"

using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

namespace {

// Skills with rules of their own, by their groups. Each has a twin for PvP, 10000 above it.
constexpr int32_t kUndodgeableDash = 1101, kFromTheFloor = 3031, kThrowingDagger = 5001;

bool IsOfGroup(const HitManager::HitInfo& info, int32_t group) {
  return info._activeInfo->_base_id == group || info._activeInfo->_base_id == group + 10000;
}

// Succeeds with the probability chance / (chance + resistance).
bool OpposedRoll(float chance, float resistance) { return Utils::IsSuccessInChance(chance, chance + resistance); }

// Finds the character's buff of that class, if its roll succeeds.
template <class T>
const T* Triggered(const Character& character) {
  const T* buff = character.pBuffs().GetBuff<T>();
  return buff && Utils::IsSuccessInChance(buff->_chance) ? buff : nullptr;
}

// A perk of the wheel of fortune is armed by one strike, and spent on a later one.
template <class T>
void Arm(const Character& character) {
  if (T* perk = character.pBuffs().GetBuff<T>()) perk->_isActivated = true;
}

// Reads the flag and clears it in one step, so one arming gives one true answer, and arming twice
// before that still yields a single use.
template <class T>
bool Spend(const Character& character) {
  T* perk = character.pBuffs().GetBuff<T>();
  return perk && std::exchange(perk->_isActivated, false);
}

}  // namespace

// The critical is rolled before avoidance because RollDodge asks for it. The camera shakes before
// avoidance too, so even a dodged strike can shake it. KillsInstantly precedes the test for
// EAttType::None, so a strike without damage can still kill, and it skips the damage steps and
// Land.
bool Strike::Resolve() {
  if (IsCancelled()) return false;
  _critical = RollCritical();
  HitCameraShake();
  if (const EDodgeType dodge = RollAvoidance(); dodge != EDodgeType::None) {
    TellAvoidance(dodge);
    return false;
  }
  if (KillsInstantly()) return true;
  if (_info._attType == EAttType::None) return false;

  const float dagger_factor = DaggerFactor();  // before this dagger leaves its own mark
  const bool is_range = _info._hitType == EHitType::Range;
  // The cast relies on _hitType to tell that the record is a HitRangeInfo; other records report
  // index 0.
  const int32_t hit_index = is_range ? static_cast<HitManager::HitRangeInfo&>(_info)._curHit : 0;
  Handler::Broadcast(Msg::OnSkillHit(&_caster, &_target, hit_index, _info._activeInfo->_key));
  HitManager::AddHitBuffs(_caster, _target, _info._buffs);
  StopTime();

  float damage = AfterDefence(_info._damage);
  damage = WithCritical(damage);
  damage = WithBonuses(damage, dagger_factor);
  damage = AfterPlayersGuard(damage);
  damage = AfterProtections(damage);
  damage = WithLegends(damage);
  // The floor of 1 comes last, so guards and protections can't bring a landed strike down to
  // nothing: 0.3 becomes 1, while Describe rounds 7.9 down to 7.
  Land(Describe(std::max(1.0f, damage)));
  return true;
}

bool Strike::IsDefaultAttack() const { return SkillInfo::IsDefaultSkill(_info._activeInfo->_key); }

Monster* Strike::StruckMonster() const { return _target.IsMonster() ? dynamic_cast<Monster*>(&_target) : nullptr; }

// ---- Whether it lands ----

bool Strike::IsCancelled() {
  if (_target.IsDied_EnterPortal()) return true;
  const CharacterBuffs& buffs = _target.pBuffs();
  // Invincibility goes straight to the Immune word and leaves the legend unused, while a vanished
  // target cancels the strike silently. The legend is ready once _remainTime is below zero, not at
  // 0, and each block restarts its wait.
  if (!buffs.HasBuff(EBufType::Bf_Invincibility)) {
    if (buffs.HasBuff(EBufType::Bf_Disappear)) return true;
    auto* legend = buffs.GetBuff<Buff_Legend_ImmunePerTime>();
    if (!legend || legend->_remainTime >= 0) return false;
    legend->RestartCoolDown();
  }
  ShowWord(ECharacTextType::Immune);
  return true;
}

ECriType Strike::RollCritical() {
  // WithCritical arms this perk after an ordinary critical of a default attack. Spending it here
  // makes the next default attack a lucky critical without a roll, and the perk is used up even if
  // that attack is then avoided.
  if (IsByLivingPlayer() && IsDefaultAttack() && Spend<Buff_Perk_10_WOF_1_1>(_caster)) {
    _target.ShowText_Type1(ECharacTextType::Already);
    return ECriType::LukCritical;
  }
  // A lucky critical preset in the record holds for a living hero and becomes a plain hit for
  // anyone else. Other preset kinds are taken as they are, so the rolls below run just for
  // ECriType::None.
  if (_info._criType == ECriType::LukCritical && !(_caster.IsHero() && IsCasterAlive())) return ECriType::Normal;
  if (_info._criType != ECriType::None) return _info._criType;

  float chance = _info._tot_criChance;
  if (const auto* perk = IsOnPlayer() ? _target.pBuffs().GetBuff<Buff_Perk_11_Justics_2_0>() : nullptr)
    chance *= 1 - perk->_value;
  const CharacterStatus& status = _target.pStatus();
  // The lucky roll follows a failed ordinary one, which shrinks its share. With 30 against 70, and
  // lucky 10 against 10, ordinary criticals make 30% and lucky ones half of the remaining 70%, so
  // 35%.
  if (OpposedRoll(chance, status.pCriDodChance_Calculated())) return ECriType::Critical;
  if (_caster.IsHero() && OpposedRoll(_info._tot_lukCriChance, status._resistLukCri)) return ECriType::LukCritical;
  return ECriType::Normal;
}

EDodgeType Strike::RollAvoidance() {
  if (_target.pBuffs().HasControlCC() || _target.pIsAirborne()) return EDodgeType::None;
  if (IsOnPlayer() && Spend<Buff_Perk_10_WOF_1_0>(_target)) {
    _target.ShowText_Type1(ECharacTextType::Already);
    return EDodgeType::Dodge;
  }
  const ECharacTextType missed = _target.IsMonster() ? ECharacTextType::Miss : ECharacTextType::Dodge;
  if (Utils::IsSuccessInChance(_info._blind_miss_chance)) {
    ShowWord(missed);
    return EDodgeType::LukDodge;
  }
  if (RollDodge()) {
    // Just the ordinary dodge arms the perk. The guaranteed one returned earlier, so it can't arm
    // the next.
    if (IsOnPlayer()) Arm<Buff_Perk_10_WOF_1_0>(_target);
    ShowWord(missed);
    return EDodgeType::Dodge;
  }
  const HeroStatus* hero = _target.pHeroStatus();
  if (hero && OpposedRoll(hero->pLukDodChance(), hero->_resistLukDodge)) {
    ShowWord(ECharacTextType::LukDodge);
    return EDodgeType::LukDodge;
  }
  return EDodgeType::None;
}

// Rolls the ordinary dodge alone: the two exemptions here don't stop a blind miss, an armed dodge
// or a lucky one. Reflexes add to the chance before it meets accuracy, so 20 with reflexes of 5
// and 5 against 70 gives 30 / 100.
bool Strike::RollDodge() const {
  if (IsOfGroup(_info, kUndodgeableDash)) return false;
  if (IsCritical() && IsByLivingPlayer() && IsDefaultAttack() && _caster.pBuffs().HasBuff(EBufType::Perk_10_WOF_2_1))
    return false;
  float chance = _target.pStatus().pDodChance_Calculated();
  if (const HeroStatus* hero = _target.pHeroStatus())
    for (const HeroStatus::ReflexInfo& reflex : hero->_reflexInfos) chance += reflex._dodChance;
  return OpposedRoll(chance, _info._tot_accuracy);
}

void Strike::TellAvoidance(EDodgeType dodge) {
  Monster* monster = StruckMonster();
  if (monster && IsDefaultAttack()) Handler::Broadcast(Msg::OnMonsterDodgedDefaultSkill(monster));
  GameSoundManager::Instance().PlaySFX(GameSound::sfx_character_miss);
  if (auto* player = monster && IsCasterAlive() ? dynamic_cast<Player*>(&_caster) : nullptr)
    player->Monologue_Horror(Player::EHorrorMonologueType::EnemyDodge);
  if (!Together::Tell(&RoomSender::Add_RP_CharacterDodge, _caster.pEntityType(), _caster.pClientID(), _caster.pRoomID(),
                      _target.pEntityType(), _target.pClientID(), _target.pRoomID(), dodge))
    Handler::Broadcast(Msg::OnCharacterDodge(dodge, &_caster, &_target));
}

bool Strike::KillsInstantly() {
  const Monster* monster = IsDefaultAttack() && IsByLivingPlayer() ? StruckMonster() : nullptr;
  // The roll stands last, so it is made just for a living player's default attack on a monster
  // that is no boss.
  if (!monster || monster->pIsBoss() || !Triggered<Buff_Perk_17_Star_2_0>(_caster)) return false;
  Together::ShowHitEffect(_target, _info._look.critical_effect, _info._look.bone);
  Together::PlaySound(DrawCry(true), Blow::kVoiceVolume);
  _target.ShowText_Type1(ECharacTextType::InstanceKill);
  _target.Kill(true);
  return true;
}

// ---- How hard ----

float Strike::DaggerFactor() const {
  const auto* mark = IsOfGroup(_info, kThrowingDagger) ? _target.pBuffs().GetBuff<Buff_Df_ThrowingDagger>() : nullptr;
  return mark ? 1 + mark->_attRate : 1;
}

// Defence can take off no more than the damage itself, and pierce cancels its share of that. With
// damage 100, defence 30 and pierce 0.5 the loss is 15, leaving 85; with defence 150 the loss is
// 50. A hero's reduction of 0.1 turns 85 into 76.5. Whatever isn't Physics is met by magic
// defence.
float Strike::AfterDefence(float damage) const {
  const CharacterStatus& status = _target.pStatus();
  const CharacterBuffs& buffs = _target.pBuffs();
  const bool physical = _info._attType == EAttType::Physics;

  auto defence = static_cast<float>(std::max(0, physical ? status.pDefPhy_Calculated() : status.pDefMag_Calculated()));
  if (const auto* chicken = buffs.GetBuff<Buff_Polymorph>()) defence *= 1 - chicken->_value;

  float pierce = _info._tot_pieRate - (physical ? status._pie_rate_reduce_phy : status._pie_rate_reduce_mag);
  // Without this floor, a resistance above the pierce rate would make defence count for more than
  // its full worth.
  pierce = std::max(0.0f, pierce);
  if (const auto* legend = buffs.GetBuff<Buff_Legend_ReducePieRate>())
    pierce = std::max(0.0f, pierce * (1 - legend->_reduceRate));

  const float reduction = _target.pHeroStatus() ? _target.pHeroStatus()->_reduce_dmg_rate : 0;
  return (1 - reduction) * (damage - std::min(defence, damage) * (1 - pierce));
}

float Strike::WithCritical(float damage) {
  if (!IsCritical()) return damage;
  const bool lucky = _critical == ECriType::LukCritical;
  if (!Together::IsOn()) _target.ShowText(lucky ? ECharacTextType::LukCri : ECharacTextType::Cri);

  // The lucky rate is a bonus on top of 1, while the ordinary one is the whole factor: a rate of
  // 1.5 means 2.5 times for lucky and 1.5 times for ordinary.
  float factor = lucky ? _info._tot_lukCriDmgRate + 1 : _info._tot_criDmgRate;
  factor -= _target.pStatus().pCriDmgReduceRate_Calculated();
  if (const auto* perk = !lucky && IsCasterAlive() ? Triggered<Buff_Perk_17_Star_1_0>(_caster) : nullptr) {
    _caster.ShowText_Type1(ECharacTextType::Super);
    factor += perk->_value;
  }
  // A lucky critical doesn't arm the perk, so one that was granted by spending it can't grant
  // another.
  if (!lucky && IsByLivingPlayer() && IsDefaultAttack()) Arm<Buff_Perk_10_WOF_1_1>(_caster);

  const bool by_monster = _caster.pEntityType() == EEntityType::Monster;
  return damage * std::max(factor, (by_monster ? Constants::LeastCriticalOfMonsters : Constants::LeastCritical).Get());
}

float Strike::WithBonuses(float damage, float dagger_factor) const {
  const CharacterStatus& status = _target.pStatus();
  // Each bonus builds on the one before: 100 with a dagger factor of 1.2, a cruel rate of 0.5 and
  // an electric rate of 0.1 grows to 120, 180 and 198. The cruel one needs health strictly below
  // its limit.
  damage *= dagger_factor;
  if (_info._buffCruelDmgRate > 0 && status.pHpPercent() < _info._buffCruelTargetHpPercent)
    damage += damage * _info._buffCruelDmgRate;
  if (_info._buffChaseDmgRate > 0 && _target.pBuffs().HasControlCC()) damage += damage * _info._buffChaseDmgRate;
  return damage + damage * status._electricDmgRate;
}

float Strike::AfterPlayersGuard(float damage) {
  constexpr float kLeftAfterBlock = 0.1f;
  const HeroStatus* hero = IsOnPlayer() ? _target.pHeroStatus() : nullptr;
  if (!hero) return damage;
  if (hero->_transcendence_reduceDmgRate) damage -= damage * hero->_transcendence_reduceDmgRate_value;
  if (hero->_judgement_2_0_reduceDmgRate) damage -= damage * hero->_judgement_2_0_reduceDmgRate_value;

  // The two need different attack types, so one strike can't be both blocked and withstood. The
  // flags stay set for Describe. A block leaves 10 of 100, and a withstand with a rate of 0.4
  // leaves 60.
  _isWithstood = _info._attType == EAttType::Magic && Utils::IsSuccessInChance(hero->_withstand_chance);
  _isBlocked = _info._attType == EAttType::Physics && Utils::IsSuccessInChance(hero->_defence_chance);
  if (!_isWithstood && !_isBlocked) return damage;
  _target.ShowText(_isBlocked ? ECharacTextType::Block : ECharacTextType::Withstand);
  Together::PlaySound(_isBlocked ? GameSound::voice_defence : GameSound::voice_stand);
  return damage * (_isBlocked ? kLeftAfterBlock : 1 - hero->_withstand_reduce_dmg_rate);
}

float Strike::AfterProtections(float damage) {
  const CharacterStatus& status = _target.pStatus();
  const CharacterBuffs& buffs = _target.pBuffs();
  // Changes the captured damage, so the second perk judges what the first one left. With 100
  // health of 200, a hit of 120 is deadly; softened by 0.5 it is 60, which still meets a heavy
  // limit of 0.3 times 200. The mana shield comes before both tests, so they see the damage it has
  // reduced.
  const auto try_to_soften = [&](const auto& perk, ECharacTextType word) {
    if (!Utils::IsSuccessInChance(perk._chance)) return;
    _target.ShowText_Type1(word);
    GameSoundManager::Instance().PlaySFX(GameSound::voice_defence);
    damage *= 1 - perk._reduce_dmg;
  };
  if (const auto* shield = buffs.GetBuff<Buff_ManaShield>()) damage *= 1 - shield->_reduceDmgRate;

  const auto* against_deadly = buffs.GetBuff<Buff_Perk_14_Temperance_2_0>();
  if (against_deadly && damage >= static_cast<float>(status._hp))
    try_to_soften(*against_deadly, ECharacTextType::Persist);

  const auto* against_heavy = buffs.GetBuff<Buff_Perk_14_Temperance_2_1>();
  if (against_heavy && damage >= against_heavy->_hp_percent * static_cast<float>(status.pHpMax_Calculated()))
    try_to_soften(*against_heavy, ECharacTextType::Vague);
  return damage;
}

float Strike::WithLegends(float damage) {
  const CharacterBuffs& buffs = _caster.pBuffs();
  const Monster* monster = StruckMonster();
  const EMonsterType rank = monster ? monster->pStatus().MonsterType() : EMonsterType::None;

  const auto* when_unhurt = buffs.GetBuff<Buff_Legend_DamageWhenMaxHP>();
  if (when_unhurt && _caster.pStatus().pHpPercent() >= 1) damage *= 1 + when_unhurt->_dmgRate;

  const auto* against_elites = buffs.GetBuff<Buff_Legend_EliteMonDamageRate>();
  if (against_elites && rank == EMonsterType::Elite) damage *= 1 + against_elites->_dmgRate;

  const auto* when_wounded = buffs.GetBuff<Buff_Legend_SkillPowerMyHpPer>();
  // Uses the caster's health as stored in the record, whereas the bonus for full health above
  // reads the present value.
  if (when_wounded && _info._casterHpPercent <= when_wounded->_hpPercent) damage *= 1 + when_wounded->_dmgRate;

  auto* by_size = buffs.GetBuff<Buff_Legend_DamagePerHp>();
  // The wait restarts just when the bonus is paid, so a boss or a skill doesn't use it up. Being
  // added after the factors, it isn't changed by defence or criticals: a rate of 0.05 on 1010
  // health adds 50.
  if (by_size && by_size->_remainTime < 0 && IsDefaultAttack() && monster && rank != EMonsterType::Boss) {
    damage += std::floor(by_size->_dmgRate * static_cast<float>(monster->pStatus().pHpMax_Calculated()));
    by_size->RestartCoolDown();
  }
  return damage;
}

// ---- What comes of it ----

void Strike::HitCameraShake() const {
  CameraManager* camera = CameraManager::Instance();
  if (!camera || !GameOption::Instance()._shake_camera) return;
  const bool is_heroic = IsCritical() && _caster.IsHero(), is_skill = !IsDefaultAttack();
  if (is_heroic && is_skill)
    camera->Shake(0.5f, 0.05f);
  else if (is_heroic || is_skill)
    camera->Shake(0.15f, 0.015f);
}

// A record stops the game once a frame, however many it strikes, and for less each time.
void Strike::StopTime() {
  const uint64_t frame = _caster.engine().clock.frame;
  // With 0.10 and a reduction of 0.04, the stops last 0.10, 0.06 and 0.02; then the value is below
  // zero and no more follow. Both fields live in the record because the strike is gone after one
  // call.
  if (_info._stiffenTime <= 0 || _info._lastFrameCount_Stiffen == frame) return;
  if (TimeScaler* time = TimeScaler::Instance()) time->Stiffen(_info._stiffenTime);
  _info._stiffenTime -= _info._stiffenReduceTime;
  _info._lastFrameCount_Stiffen = frame;
}

void Strike::ChooseSounds(Blow& blow) const {
  blow.of_skill = _info._look.sfx;
  if (blow.of_skill != sound::None) return;
  blow.voice = IsOnPlayer() ? DrawCry(IsCritical()) : GameSound::None;
  blow.thud = IsCritical() ? GameSound::sfx_character_critical : GameSound::sfx_character_hit;
}

Blow Strike::Describe(float damage) const {
  using enum ECharacTextType;
  Blow blow{.damage = FloorToInt(damage),
            .critical = _critical,
            .is_blocked = _isBlocked,
            .is_withstood = _isWithstood,
            .effect = IsCritical() ? _info._look.critical_effect : _info._look.effect,
            .bone = _info._look.bone};
  if (_info._room && IsOfGroup(_info, kFromTheFloor)) blow.effect_y = _info._room->GetPos_Bottom();
  ChooseSounds(blow);
  if (_target.IsMonster())
    blow.text = IsCritical() ? MonsterDamage_Cri : MonsterDamage;
  else
    blow.text = IsCritical() ? PlayerDamage_Cri : PlayerDamage;
  if (!IsCasterAlive()) return blow;
  blow.text_seconds = Character::kDamageTextSeconds;
  blow.text_direction = _caster.GetPosV2().x - _target.GetPosV2().x;
  // A nonzero rate heals at least 1: damage 10 at 0.05 is 0.5, which rounds down to 0 and is
  // raised to 1. A caster who has died returned above and absorbs nothing.
  if (_info._dmgAbsorbHp != 0) blow.absorbed = std::max(1, FloorToInt(damage * _info._dmgAbsorbHp));
  return blow;
}

void Strike::Land(const Blow& blow) {
  if (_critical == ECriType::Critical && _caster.pEntityType() == EEntityType::Player)
    Handler::Broadcast(Msg::OnPlayerSkillCri());
  // The kill is judged after the damage is dealt. The blow was described beforehand, so its
  // contents don't depend on what this call or its listeners change.
  _target.Damage(blow.damage);
  if (_target.IsDied_EnterPortal()) Handler::Broadcast(Msg::OnCharacterKill(&_caster, &_target));
  if (blow.absorbed > 0) _caster.pStatus().AddHp(blow.absorbed);
  ShowBlow(&_caster, _target, blow);
  if (_info._publish_damaged || _target.pEntityType() == EEntityType::NetMonster) Publish(blow);
}

// Sends finished results, so the receiver has no need to roll again. Enums travel as bare
// integers, so renumbering one changes the meaning of the message.
void Strike::Publish(const Blow& blow) const {
  QvClient* client = QvClient::Instance();
  if (!client) return;
  const auto number = [](auto id) { return static_cast<int32_t>(id); };
  PlayerEvent::HitResult hit;
  hit.set_caster_type(number(_caster.pEntityType()));
  hit.set_caster_id(_caster.pUniqueKey());
  hit.set_caster_room_id(_caster.pRoomID());
  hit.mutable_caster_pos()->set_x(_caster.GetPosV2().x);
  hit.mutable_caster_pos()->set_y(_caster.GetPosV2().y);
  hit.set_target_type(number(_target.pEntityType()));
  hit.set_target_id(_target.pUniqueKey());
  hit.set_target_room_id(_target.pRoomID());
  hit.set_damage(blow.damage);
  hit.set_cri_type(number(blow.critical) - number(ECriType::Normal));  // 0 plain, 1 critical, 2 lucky
  hit.set_absorbhp(blow.absorbed);
  hit.set_is_block(blow.is_blocked);
  hit.set_is_withstand(blow.is_withstood);
  hit.set_dmg_txt_type(number(blow.text));
  hit.set_dmg_text_duration(blow.text_seconds);
  hit.set_dmg_text_direction(blow.text_direction);
  hit.set_eff_hit(number(blow.effect));
  hit.set_eff_hit_pos(number(blow.bone));
  hit.set_snd_hit(number(blow.of_skill));
  hit.set_snd_hit_2(number(blow.voice));
  hit.set_snd_hit_3(number(blow.thud));
  hit.set_snd_hit_2_volume(blow.voice_volume);
  hit.set_snd_hit_3_volume(blow.thud_volume);
  client->PlayerEvent_Damaged(hit);
}

// Shows it here at once, and in a party lets the others show it too.
void Strike::ShowWord(ECharacTextType word) const {
  const Player* player = Player::Instance();
  _target.ShowText_Type2(player ? player->pClientID() : std::string(), word);
}
