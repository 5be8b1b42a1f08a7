/*
 * Carries out the shared effects of a fight either on this client or through the room. Most
 * functions first offer the report to `Tell`: if it answers true, a game with others is on and
 * nothing more is done here; if false, the effect is applied at once. `TellBuff`, `TellBuffGone`
 * and `TellStep` only report, and `PlayHere` only acts locally. A new effect should keep to one of
 * these patterns, or it would happen twice or not at all.
 */
#include "game/party/Together.h"

#include "app/scenes/Scenes.h"
#include "app/sound/GameSoundManager.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/hits/Blow.h"

namespace Together {

bool IsFighting() { return IsOn() && !IsInVillage(); }

// A monster is decided by the game master or by who plays alone. The local hero, of type `Player`,
// is always decided here; any other fighter that is not a monster only while no game with others
// is on.
bool DecidesFor(const Character& fighter) {
  return fighter.IsMonster() ? DecidesHere() : !IsOn() || fighter.pEntityType() == EEntityType::Player;
}

// ---- Here, or by the room ----

bool Hurt(Character& target, int32_t damage, const DamageNumber& number) {
  // Once told, the target's points stay untouched here, and false warns the caller that the damage
  // has not been done yet.
  if (Tell(&RoomSender::Add_RP_Damage, target.pEntityType(), target.pClientID(), target.pRoomID(), damage, number.type,
           number.seconds, number.direction, number.shakes_in_room))
    return false;
  target.ShowText(number.type, std::to_string(damage), number.seconds, number.direction);
  target.Damage(damage);
  return true;
}

void GiveHp(Character& hero, int32_t amount) {
  if (!Tell(&RoomSender::AddPacket_Player_AdjustHP, hero.pClientID(), amount)) hero.pStatus().AddHp(amount);
}

void GiveMp(Character& hero, int32_t amount) {
  if (Tell(&RoomSender::AddPacket_Player_AdjustMP, hero.pClientID(), amount)) return;
  // A fighter without a hero status is passed over, but only here: the report above goes out
  // without asking.
  if (HeroStatus* status = hero.pHeroStatus()) status->AddMp(amount);
}

// Setting the points to their own value looks idle, but `SetHp` holds them to the maximum: 450
// points under a new maximum of 400 become 400.
void FitHp(Character& hero) {
  CharacterStatus& status = hero.pStatus();
  if (!Tell(&RoomSender::AddPacket_Player_SetHPMax, hero.pClientID(), status.pHpMax_Calculated()))
    status.SetHp(status._hp);
}

// The target must have a hero status, which is dereferenced unchecked, unlike in `GiveMp`.
void FitMp(Character& hero) {
  HeroStatus& status = *hero.pHeroStatus();
  if (!Tell(&RoomSender::AddPacket_Player_SetMPMax, hero.pClientID(), status.pMpMax_Calculated()))
    status.SetMp(status._mp);
}

void AddBuff(Character& target, EBufType type, const BuffParameters& parameters, Character& caster) {
  // Made before it is known who adds the buff, so that the report and the local buff use the same
  // key.
  const std::string key = Buff::NewUniqueKey();
  if (!TellBuff(target, key, type, parameters, caster)) target.pBuffs().Add(key, type, parameters, &caster);
}

void ShowEffect(Character& target, prefab effect, ECharBoneType bone, bool follows) {
  // Checked before `Tell`, so that an empty effect is not reported either.
  if (effect == prefab::None) return;
  if (!Tell(&RoomSender::Add_RP_CharacterEffect, target.pEntityType(), target.pClientID(), target.pRoomID(), effect,
            bone, follows))
    target.ShowEffectWithoutReturn(effect, bone, follows);
}

void ShowHitEffect(Character& target, prefab effect, ECharBoneType bone) {
  // The leading `::` picks the global function; without it this one would call itself. The cast to
  // void gives both branches the same type.
  IsOn() ? ShowEffect(target, effect, bone) : void(::ShowHitEffect(target, effect, bone));
}

void PlaySound(sound key, float volume) {
  if (key != sound::None && !Tell(&RoomSender::Add_RP_Sfx_1, key, volume)) PlayHere(key, volume);
}

void PlaySound(GameSound key, float volume) {
  if (key != GameSound::None && !Tell(&RoomSender::Add_RP_Sfx_2, key, volume)) PlayHere(key, volume);
}

// ---- Anything else ----

bool TellBuff(const Character& target, const std::string& key, EBufType type, const BuffParameters& parameters,
              const Character& caster) {
  return Tell(&RoomSender::Add_RP_Buff, caster.pEntityType(), caster.pClientID(), caster.pRoomID(),
              target.pEntityType(), target.pClientID(), target.pRoomID(), false, key, type, parameters);
}

void TellBuffGone(const Character& fighter, const std::string& key) {
  // The answer is dropped, because nothing is left to do here when there is no room.
  Tell(&RoomSender::Add_RP_Buff_Remove, fighter.pEntityType(), fighter.pClientID(), fighter.pRoomID(), key);
}

void TellStep(const Character& fighter, float dx) {
  // Only the game master reports a monster's steps, while a hero's step is reported whenever a
  // game with others is on. The step itself is the caller's work.
  if (fighter.IsMonster() ? IsGameMaster() : IsOn()) {
    fighter.IsMonster() ? Room().Addpacket_Monster_AdjustPositionX(fighter.pClientID(), dx)
                        : Room().AddPacket_Player_AdjustPositionX(dx);
  }
}

void PlayHere(sound key, float volume) {
  if (key != sound::None) GameSoundManager::Instance().PlaySFXWithTableNoTask(key, {.multi_volume_ratio = volume});
}

void PlayHere(GameSound key, float volume) {
  if (key != GameSound::None) GameSoundManager::Instance().PlaySFX(key, 0, 1, volume);
}

}  // namespace Together

// ---- Texts ----

void Character::ShowText_Type1(ECharacTextType type, std::string_view str, float duration, float direction_x) {
  // The view is turned into a string because the report takes one, and a view does not convert by
  // itself.
  if (!Together::Tell(&RoomSender::Add_RP_CharacterText, _entityType, _clientID, _roomID, "", type, std::string(str),
                      duration, direction_x))
    ShowText(type, str, duration, direction_x);
}

void Character::ShowText_Type2(const std::string& ignoreClientID, ECharacTextType type, std::string_view str,
                               float duration, float direction_x) {
  // The answer is ignored on purpose: the text is shown here whether or not there is a room.
  Together::Tell(&RoomSender::Add_RP_CharacterText, _entityType, _clientID, _roomID, ignoreClientID, type,
                 std::string(str), duration, direction_x);
  ShowText(type, str, duration, direction_x);
}
