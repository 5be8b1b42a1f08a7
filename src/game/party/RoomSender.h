/*
 * Declares the reports that fight, monster and party code makes to a room, with bodies that do
 * nothing or answer true. Most callers come through `Together::Tell`, which takes a pointer to one
 * of these methods and its values, and then skips the local action if a game with others is on.
 * The signatures therefore matter even with empty bodies: they decide what callers must supply and
 * how it is converted. Parameter names are kept for the reader, which is why the warning about
 * unused ones is switched off, and restored at the end for whoever includes this.
 */
#pragma once
#include "app/sound/GameSound.h"
#include "enums/Combat.h"
#include "enums/Resource.h"
#include "enums/World.h"
#include "game/buffs/BuffParameters.h"

// Declarations are enough here: the two classes are passed only by reference or pointer, and an
// enum with a fixed underlying type can be passed by value before its values are known.
class DungeonSpawnInfo;
class HeroStatus;
enum class ECharacTextType : int32_t;
enum class EDodgeType : int32_t;
enum class EEntityType : int32_t;

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"

namespace NetRooms {

// How the game reports to the other members of a room, so that they can replay it. Reach it through
// `NetPlayerClient::Instance()`, as a rule after asking `pIsNetPlaying`. The client has no room transport, so a report
// goes nowhere: each of these returns at once.
class RoomSender {
 public:
  // Sends what was reported since the last time; with `timeCheck`, at most once in `_sendTimeGap` seconds.
  void SendPackets(bool timeCheck = true) {}
  // A gap of 0.1 seconds allows ten sends a second at most.
  static constexpr float _sendTimeGap = 0.1f;

  // ---- The state of the local hero, and of the monsters that this client runs ----

  void AddPacket_Player_SetPositionX(const std::string& id, float value) {}
  // `Adjust` takes a difference and `Set` the new value itself, here and in the methods below.
  void AddPacket_Player_AdjustPositionX(const std::string& id, float value) {}
  // Without an id it is about the local hero. Because the name is overloaded, its address cannot
  // go through `Together::Tell`, which has to deduce the parameters from the pointer alone;
  // `Together::TellStep` calls it directly.
  void AddPacket_Player_AdjustPositionX(float value) {}
  void AddPacket_Player_SetHP(const std::string& id, int32_t value) {}
  // The sign matters: `NetPlayer::Damage` reports 30 points of damage as -30, while
  // `Together::GiveHp` passes the amount it gives.
  void AddPacket_Player_AdjustHP(const std::string& id, int32_t value) {}
  // `Together::FitHp` sends the calculated maximum, not the current points.
  void AddPacket_Player_SetHPMax(const std::string& id, int32_t value) {}
  void AddPacket_Player_AdjustMP(const std::string& id, int32_t value) {}
  void AddPacket_Player_SetMP(const std::string& id, int32_t value) {}
  void AddPacket_Player_SetMPMax(const std::string& id, int32_t value) {}
  void AddPacket_Player_SetShield(const std::string& id, int32_t value) {}
  void AddPacket_Player_SetShieldMax(const std::string& id, int32_t value) {}
  void AddPacket_Player_SetShield_Perk1406(const std::string& id, int32_t value) {}
  void AddPacket_Player_SetShieldMax_Perk1406(const std::string& id, int32_t value) {}
  void AddPacket_Player_SetLanternOil(int32_t value) {}
  void AddPacket_Player_SetMoveSpeed(float value) {}
  void AddPacket_Player_SetDirection(int32_t value) {}
  // `hp` comes before `hpMax`. Both are `int32_t`, so swapping them still compiles.
  void AddPacket_Monster_AddMonster(const std::string& uid, float x, int32_t hp, int32_t hpMax) {}
  void AddPacket_Monster_RemoveMonster(const std::string& uid) {}
  // A difference as well: `ShrinkMonstersToParty` sends the new points minus the old, and only
  // when that is negative.
  void AddPacket_Monster_AdjustHP(const std::string& uid, int32_t value) {}
  void AddPacket_Monster_SetHPMax(const std::string& uid, int32_t value) {}
  void AddPacket_Monster_SetPositionX(const std::string& uid, float value) {}
  // The small `p` in `Addpacket` is part of the name, and callers have to spell it so.
  void Addpacket_Monster_AdjustPositionX(const std::string& uid, float value) {}
  void AddPacket_Monster_SetMoveSpeed(const std::string& uid, float value) {}
  void AddPacket_Monster_SetDirection(const std::string& uid, int32_t value) {}

  // ---- What happens in the game ----

  void Send_SpawnInfo(const DungeonSpawnInfo& plan) {}
  void Add_RP_MonsterSpawn(const std::string& monsterClientId) {}
  // The key, level, room and direction are all plain `int32_t`, so only their position tells them
  // apart.
  void Add_RP_MonsterSpawn_2(int32_t monsterKey, const std::string& mid, int32_t level, int32_t room_id, float x,
                             int32_t direction, bool isSummoned, const std::string& summonedKey, bool summonerAlive) {}
  void Add_RP_Emoji(EEmoji emoji) {}
  void Add_RP_StageClearAsk(int32_t type) {}
  void Add_RP_StageClearAnswer(int32_t type) {}
  // The flag comes before the type. A bool and an integer convert into each other silently, so a
  // swapped call would compile.
  void Add_RP_StageClear(bool cancel, int32_t type) {}
  void Add_RP_Door(int32_t room_id, int32_t cell_id) {}
  void Add_RP_BossRoom(int32_t room_id, int32_t cell_id) {}
  void Add_RP_Warp(int32_t room_id, float x, float y) {}
  void Add_RP_Revive_UseReviveScroll() {}
  void Add_RP_Revive_Perk3005() {}
  void Add_RP_PortalIcon(bool isShow) {}
  void Add_RP_InteractionIcon(bool isShow) {}
  void Add_RP_Skill_TheOtherSelf(float disappearDuration, const BuffParameters& buffParameters) {}
  // Carries the same four values, in the same order, as `NetPlayer::DoSkill` takes.
  void Add_RP_Skill(int32_t skillKey, int32_t direction, bool skillCanceled, float animSpeedRate) {}
  void Add_RP_Skill_Cancel() {}
  void Add_RP_Projectile(EEntityType caster_type, const std::string& caster_id, int32_t room_id,
                         const std::string& projectileUid, int32_t skillKey, int32_t direction, float x, float y,
                         bool isAttackShovelObstacle) {}
  void Add_RP_ProjectileDestroy(const std::string& projectileUid) {}
  // `ignoreClientID` is empty when the text comes from `Character::ShowText_Type1`;
  // `ShowText_Type2` fills it in and also shows the text on its own client.
  void Add_RP_CharacterText(EEntityType targetType, const std::string& targetID, int32_t room_id,
                            const std::string& ignoreClientID, ECharacTextType type, const std::string& str,
                            float duration, float direction_x) {}
  void Add_RP_ColliderEntityDodge(int32_t unique_id, int32_t room_id) {}
  // The key has to be the one the buff was added under, since nothing else here tells two buffs on
  // the same target apart.
  void Add_RP_Buff_Remove(EEntityType target_type, const std::string& target_id, int32_t target_room_id,
                          const std::string& uniqueKey) {}
  // The caster comes before the target, the reverse of `Together::TellBuff`, which puts them in
  // this order and passes false for `withoutCaster`. The key is made by the sender, so that a
  // later removal can name the same buff.
  void Add_RP_Buff(EEntityType caster_type, const std::string& caster_id, int32_t caster_room_id,
                   EEntityType target_type, const std::string& target_id, int32_t target_room_id, bool withoutCaster,
                   const std::string& uniqueKey, EBufType buff_key, const BuffParameters& parameters) {}
  // `Together::Hurt` passes the damage as a positive number here, unlike the signed difference
  // that `AddPacket_Player_AdjustHP` takes.
  void Add_RP_Damage(EEntityType character_type, const std::string& character_id, int32_t room_id, int32_t damage,
                     ECharacTextType dmgText_Type, float dmgText_Duration, float dmgText_Direction, bool shake) {}
  // `damage`, `criType` and `absorbHp` are neighbours of one type, so their order needs care. Of
  // the three sounds, only the two `GameSound` ones have a volume, and both volumes stand at the
  // end.
  void Add_RP_Damage_Skill(EEntityType casterType, const std::string& caster_id, int32_t caster_room_id,
                           EEntityType targetType, const std::string& target_id, int32_t target_room_id, int32_t damage,
                           int32_t criType, int32_t absorbHp, bool isBlock, bool isWithstand,
                           ECharacTextType dmgText_Type, float dmgText_Duration, float dmgText_Direction,
                           prefab eff_hit, ECharBoneType eff_hit_pos, sound snd_hit, GameSound snd_hit_2,
                           GameSound snd_hit_3, float snd_hit_2_valume, float snd_hit_3_valume) {}
  // The target is named by a numeric id and its room, without the entity type and client id that
  // the reports on characters use.
  void Add_RP_Damage_ColliderEntity(int32_t unique_id, int32_t room_id, int32_t damage, bool shake, prefab effKey) {}
  void Add_RP_CharacterDodge(EEntityType casterType, const std::string& caster_id, int32_t caster_room_id,
                             EEntityType targetType, const std::string& target_id, int32_t target_room_id,
                             EDodgeType dodgeType) {}
  // The default volume serves direct calls only. A pointer to a method carries no default
  // arguments, so through `Together::Tell` the volume must be given.
  void Add_RP_Sfx_1(sound soundKey, float volume = 1) {}
  void Add_RP_Sfx_2(GameSound soundKey, float volume) {}
  void Add_RP_CharacterEffect(EEntityType target_type, const std::string& target_id, int32_t target_room_id,
                              prefab effKey, ECharBoneType boneType, bool isFollow) {}
  void Add_RP_UseItem(int32_t itemKey) {}
  void Add_RP_ChoicingReviveScroll(bool isChoicing) {}
  void Add_RP_MonsterDespawn(const std::string& unique_id, int32_t room_id) {}
  // `isSuccess` comes before `hp`, and swapping the two would compile.
  void Add_RP_MonsterRevive(const std::string& unique_id, int32_t room_id, bool isSuccess, int32_t hp) {}
  void Add_RP_MonsterChase(const std::string& unique_id, int32_t room_id, int32_t direction) {}
  void Add_RP_MonsterSkill(const std::string& unique_id, int32_t room_id, int32_t skillKey, int32_t direction) {}
  void Add_RP_SpiderAppear(const std::string& unique_id, int32_t room_id, bool isRePosition, float x) {}
  void Add_RP_SpiderDisappear(const std::string& unique_id, int32_t room_id) {}
  void Add_RP_BigBatJump(const std::string& unique_id, int32_t room_id) {}
  // Here `x` comes before `direction`, but in `Add_RP_ChimeraJump` and `Add_RP_GhostLadyWarp` the
  // direction comes first. An integer and a float convert silently, so a call copied from one to
  // the other compiles with the values swapped.
  void Add_RP_BigBatFallingAtt(const std::string& unique_id, int32_t room_id, float x, int32_t direction) {}
  void Add_RP_FascinatorBlink(const std::string& unique_id, int32_t room_id, float x, int32_t direction) {}
  void Add_RP_BigEyeWarp(const std::string& unique_id, int32_t room_id, float x) {}
  void Add_RP_ObserverFallAtt(const std::string& unique_id, int32_t room_id, float x, int32_t direction) {}
  void Add_RP_AssassinFallAtt(const std::string& unique_id, int32_t room_id, float x, int32_t direction) {}
  void Add_RP_NagarajaAppear(const std::string& unique_id, int32_t room_id, float x) {}
  void Add_RP_NagarajaDisappear(const std::string& unique_id, int32_t room_id) {}
  void Add_RP_NagarajaLightning(const std::string& unique_id, int32_t room_id, int32_t skillIndex, float x, float y) {}
  void Add_RP_ChimeraJump(const std::string& unique_id, int32_t room_id, int32_t direction, float x) {}
  // The damage is a range, with the lower bound first.
  void Add_RP_CreationistTrapElectric(const std::string& unique_id, int32_t room_id, float x, int32_t damageMin,
                                      int32_t damageMax) {}
  void Add_RP_CreationistTrapElectricExplosion(const std::string& unique_id) {}
  void Add_RP_CreationistTrapBurn(const std::string& unique_id, int32_t room_id, float x, int32_t damageMin,
                                  int32_t damageMax) {}
  void Add_RP_CreationistPoisonCloud(const std::string& unique_id, int32_t room_id, int32_t direction,
                                     float poisonPercent) {}
  // Five floats in a row, which the compiler cannot tell apart: delay, place, attack rate, then
  // the time and the rate of the slowing.
  void Add_RP_BigGolemCannonry(const std::string& unique_id, int32_t room_id, float delay, float x, float attRate,
                               float slowTime, float slowRate) {}
  void Add_RP_MiraBloodSandStorm(const std::string& unique_id, int32_t room_id, float x, int32_t skillKey,
                                 float lifeTime) {}
  void Add_RP_MiraBloodSandStormDespawn(const std::string& unique_id) {}
  void Add_RP_MiraBloodSandStormMove(const std::string& unique_id, int32_t direction, float speed, float targetX) {}
  void Add_RP_GhostLadyWarp(const std::string& unique_id, int32_t room_id, int32_t direction, float x) {}
  void Add_RP_DarkKnightKingBlack(const std::string& unique_id, int32_t room_id, float x) {}

  // ---- What the player does in a room or a party ----

  bool PlayerEvent_Register() { return true; }
  // Answers true at once, whatever is asked, as do the other two that return a bool. For that
  // return type they cannot go through `Together::Tell`, which accepts only methods that return
  // nothing.
  bool PlayerEvent_SetMatch(bool match) { return true; }
  bool PlayerEvent_SetReady(bool ready) { return true; }
  void PlayerEvent_Leave() {}
  void PlayerEvent_StageOver(bool isStageOver) {}
  void PlayerEvent_UpdateMaxPlayer(int32_t max_players) {}
  void PlayerEvent_Party_GetItem(int32_t item_id) {}
  void PlayerEvent_Party_Chat(const std::string& chat) {}
  void PlayerEvent_Party_Leave() {}
  void PlayerEvent_Party_Mandate(int32_t member_id) {}
  void PlayerEvent_Party_KickOut(int32_t member_id) {}
  void PlayerEvent_Party_Change_Title(const std::string& room_title) {}
  void PlayerEvent_Party_Change_Password(const std::string& room_password) {}
  void PlayerEvent_Party_RequestEnterStage(int32_t dungeon_id, int32_t stage_no) {}
  void PlayerEvent_Party_ReStartStage() {}
  void PlayerEvent_Party_ResetStage() {}
  // Takes no value, unlike `PlayerEvent_ChangeSkin`: the call says only that the skills have
  // changed, not what they are now. The same holds for the decos, equips, perks and the skin and
  // helm option.
  void PlayerEvent_ChangeSkills() {}
  void PlayerEvent_ChangeDecos() {}
  void PlayerEvent_ChangeEquips() {}
  void PlayerEvent_SetPerks() {}
  void PlayerEvent_ChangeSkin(int32_t skin_id) {}
  void PlayerEvent_ChangePet(int32_t pet_id) {}
  // The one report here that takes a pointer. It is not dereferenced, so null does no harm in this
  // body.
  void PlayerEvent_ChangeStatus(const HeroStatus* status) {}
  void PlayerEvent_ChangeSkinAndHelmOption() {}
  void PlayerEvent_Chat(const std::string& message) {}
  void PlayerEvent_Emoji(EEmoji emoji) {}
};

}  // namespace NetRooms

#pragma GCC diagnostic pop
