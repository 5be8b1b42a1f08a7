/*
 * Plays on this client what the server and other players' clients tell of the field monsters. A
 * map from the server's id to the monster is shared by all of it: Spawn fills it, the handlers
 * look their monster up in it, and Despawn and Clear take entries out. Blows at the hero are
 * started as real hits here, while blows at other players are only replayed from the result that
 * was told.
 */
#include "game/monsters/RegionMonsterManager.h"

#include "data/PlayedHero.h"
#include "data/lookups/Rows.h"
#include "data/lookups/Skills.h"
#include "game/combat/hits/Blow.h"
#include "game/combat/hits/HitManager.h"
#include "game/combat/projectiles/ProjectileManager.h"
#include "game/hero/Player.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/field/NetMonster.h"
#include "game/village/SCNetPlayer.h"
#include "game/village/SCNetPlayerManager.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "records/Player.h"
#include "tables/Resource.h"

using namespace engine;

namespace {

bool IsOwnPlayerId(int32_t player_id) {
  auto* hero = HeroOrNull();
  return hero && hero->id == player_id;
}

Hero* OtherPlayer(int32_t player_id) {
  return SCNetPlayerManager::Instance() ? SCNetPlayerManager::Instance()->GetPlayer(player_id) : nullptr;
}

void StrikeHero(NetMonster& caster, const Table_Skill_Active::Values& skill) {
  // The two are looked at separately, so a skill that has both a range and a projectile starts
  // both.
  const SkillHit hit = FindSkillHit(skill);
  if (hit.range && HitManager::Instance()) HitManager::Instance()->AddHitRange(caster, skill, *hit.range);
  if (hit.projectile && ProjectileManager::Instance())
    ProjectileManager::Instance()->Spawn(caster, skill, *hit.projectile, false);
}

// ---- A blow at another player. That player's client tells of it, and nothing that it says is taken on trust. ----

float Bounded(float value, float low, float high) { return value > low ? std::min(value, high) : low; }

// Whether some skill shows this template where it lands.
bool IsHitEffect(prefab effect) {
  // Projectile rows are compared by their usual effect alone, the other two kinds by the critical
  // one as well. None is refused first, because it would match a row whose field is None.
  const auto shows = [effect](const auto* row) { return row->_eff_hit == effect; };
  const auto shows_critical = [&](const auto* row) { return shows(row) || row->_eff_hit_cri == effect; };
  return effect != prefab::None && (std::ranges::any_of(Table_Skill_HitRange::_list, shows_critical) ||
                                    std::ranges::any_of(Table_Skill_HitBody::_list, shows_critical) ||
                                    std::ranges::any_of(Table_Skill_HitProjectile::_list, shows));
}

// The range is checked on the number, before the cast: 0, negative keys and those past
// `voice_male_stand` give None.
GameSound KnownSound(int32_t key) {
  return key > 0 && key <= static_cast<int32_t>(GameSound::voice_male_stand) ? static_cast<GameSound>(key)
                                                                             : GameSound::None;
}

// Damage below 0 becomes 0, and an effect or a sound without a row becomes none. Bounded asks
// whether the value is above the low limit, which is false for NaN, so a text duration of NaN
// lasts 0.1 seconds, and one of 9 lasts 3.
Blow ReadBlow(const PlayerEvent::HitResult& result) {
  const auto effect = static_cast<prefab>(result.eff_hit());
  const auto of_skill = static_cast<sound>(result.snd_hit());
  return {.damage = std::max(result.damage(), 0),
          .absorbed = result.absorbhp(),
          .critical = ToldCritical(result.cri_type()),
          .is_blocked = result.is_block(),
          .is_withstood = result.is_withstand(),
          .text = static_cast<ECharacTextType>(result.dmg_txt_type()),
          .text_seconds = Bounded(result.dmg_text_duration(), 0.1f, 3),
          .text_direction = Bounded(result.dmg_text_direction(), -1, 1),
          .effect = IsHitEffect(effect) ? effect : prefab::None,
          .bone = static_cast<ECharBoneType>(result.eff_hit_pos()),
          .of_skill = Table_Resource_Sound::GetItem(of_skill) ? of_skill : sound::None,
          .voice = KnownSound(result.snd_hit_2()),
          .thud = KnownSound(result.snd_hit_3()),
          .voice_volume = Bounded(result.snd_hit_2_volume(), 0, 1),
          .thud_volume = Bounded(result.snd_hit_3_volume(), 0, 1)};
}

}  // namespace

void RegionMonsterManager::OnCreated() {
  pEntityType(EEntityType::NetMonster);
  EntityManager::OnCreated();
}

// Uses find and not the index operator, which would add an empty entry for each unknown id.
NetMonster* RegionMonsterManager::GetMonster(int32_t id) const {
  const auto found = _monsters.find(id);
  return found == _monsters.end() ? nullptr : found->second.get();
}

void RegionMonsterManager::Spawn(const PlayerEvent::Monster& told) {
  // Comes before the earlier monster is touched, so a message that is refused leaves the one with
  // that id in place.
  if (!FindMonsterRow(told.monster_id()) || !std::isfinite(told.x())) return;
  // Must go before its entry is overwritten; afterwards the map would no longer lead to it, and
  // neither Killed nor Clear could reach it.
  if (NetMonster* earlier = GetMonster(told.id())) earlier->DespawnForce();
  NetMonster& monster = EntityManager::Spawn<NetMonster>();
  _monsters[told.id()] = &monster;
  // The told hit points travel as raid values, since those replace what the row gives. They count
  // only from 1 up, so a told 0 is raised to 1; otherwise the monster would get the full hit
  // points of its row.
  monster.Init(told.id(), {.uid = std::to_string(told.id()),
                           .team = MonsterManager::_monsterTeam,
                           .characterKey = told.monster_id(),
                           .level = told.level(),
                           .x = told.x(),
                           .isSummoned = true,
                           .isFade = true,
                           .raid_hp = std::max(told.hp(), 1),
                           .raid_hp_max = std::max(told.hp(), 1)});
}

void RegionMonsterManager::Move(const PlayerEvent::MonsterMove& move) {
  NetMonster* monster = GetMonster(move.id());
  if (monster && std::isfinite(move.x())) monster->Move(move.x());
}

void RegionMonsterManager::Skill(const PlayerEvent::MonsterSkill& skill) {
  NetMonster* monster = GetMonster(skill.id());
  // The hero's own id leads to the local Player while there is one; any other id is looked up
  // among the other players.
  Hero* target = IsOwnPlayerId(skill.target()) && Player::Instance() ? Player::Instance() : OtherPlayer(skill.target());
  if (monster && target) monster->DoSkill(skill.skill_id(), *target);
}

void RegionMonsterManager::AttackToPlayer(const PlayerEvent::HitInfos& hits) {
  if (!Player::Instance()) return;
  for (const PlayerEvent::HitInfo& hit : hits.hits()) {
    NetMonster* caster = GetMonster(hit.caster_id());
    if (!caster || !IsOwnPlayerId(hit.target_id())) return;
    // A skill without a row is passed over, and the loop goes on with the next hit.
    if (const auto* skill = Table_Skill_Active::GetItem(hit.skill_id())) StrikeHero(*caster, *skill);
  }
}

void RegionMonsterManager::AttackToNetPlayer(const PlayerEvent::HitResult& result) {
  NetMonster* caster = GetMonster(result.caster_id());
  Hero* target = OtherPlayer(result.target_id());
  // The damage in the message is shown as told, whereas AttackToPlayer takes only the skill from
  // its message and has the hit worked out here.
  if (caster && target) ReplayBlow(caster, *target, ReadBlow(result));
}

void RegionMonsterManager::Killed(int32_t id) {
  if (NetMonster* monster = GetMonster(id)) monster->Kill(true);
}

void RegionMonsterManager::Clear() {
  // The map is emptied first and the loop runs over the old content, so a Despawn that comes out
  // of DespawnForce cannot erase the entry that the loop stands on.
  for (const auto& [id, monster] : std::exchange(_monsters, {}))
    if (monster) monster->DespawnForce();
}

void RegionMonsterManager::Despawn(Entity* entity) {
  EntityManager::Despawn(entity);
  if (!entity || entity->pEntityType() != EEntityType::NetMonster) return;
  // The entry is erased only while it still leads to this entity. If id 7 has been given to a new
  // monster meanwhile, the late end of the old one leaves the new one in the map. The key is
  // needed for this, so it is reset afterwards.
  if (GetMonster(entity->pUniqueKey()) == entity) _monsters.erase(entity->pUniqueKey());
  entity->pUniqueKey(0);  // when it is used again, that id may be another monster's
}

void RegionMonsterManager::Tick() { TickMonsters(_monsters, &Monster::Tick); }

void RegionMonsterManager::Tick_Slow() { TickMonsters(_monsters, &Monster::Tick_Slow); }

void RegionMonsterManager::Tick_VerySlow() { TickMonsters(_monsters, &Monster::Tick_VerySlow); }
