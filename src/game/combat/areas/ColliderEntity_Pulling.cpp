/*
 * Draws enemies to a point through buffs, then bursts. Each kind fills in a Pull and calls Open,
 * which starts CoUpdate. While the time runs, PullCharacters catches those who enter and releases
 * those who leave; at the end everyone is released before DoDamage strikes. The list _buffs
 * remembers who has been caught, and Despawn releases whoever is still held.
 */
#include "game/combat/areas/ColliderEntity_Pulling.h"

#include "game/buffs/BuffActions.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/map/MapRoom.h"
#include "game/monsters/bosses/movers/Monster_Spider.h"
#include "game/party/Together.h"

using engine::Vec2;

// The spider boss hangs on its thread.
static bool CanBePulled(const Character& character) { return !dynamic_cast<const Monster_Spider*>(&character); }

// ---- Pulling ----

void ColliderEntity_Pulling::Open(const Character& caster, int32_t roomID, engine::Vec3 pos, const Pull& pull,
                                  bool pulls) {
  // What is needed of the caster is copied, so the area can go on when the caster is gone.
  _casterType = caster.pEntityType();
  _casterClientID = caster.pClientID();
  _casterRoomID = caster.pRoomID();
  _team = caster.pTeam();
  _pull = pull;
  JoinRoom(roomID);
  object().SetPosition(pos);
  LoadResource(pull.effect);
  StartRoutine(CoUpdate(pulls));
}

engine::Task<> ColliderEntity_Pulling::CoUpdate(bool pulls) {
  constexpr float kSecondsAfterBurst = 3;
  for (float passed = 0; passed < _pull.seconds; passed += engine().clock.frame_time) {
    if (pulls) PullCharacters();
    co_await engine::NextFrame();
  }
  DespawnResource();
  ShowEffect(_pull.explosion);
  PlaySound(_pull.explosion_sound);
  // On a client that does not pull, the list is empty and this does nothing. Where it does pull,
  // the enemies are free before the damage arrives.
  ReleaseAll();
  if (pulls) DoDamage();
  co_await engine::Seconds(kSecondsAfterBurst);
  Despawn();
}

void ColliderEntity_Pulling::PullCharacters() {
  if (!_room) return;
  // Giving and taking these buffs moves nobody out of the room, so its own list can be walked.
  for (size_t i = _room->pCharacters().size(); i-- > 0;) {
    Character& character = *_room->pCharacters()[i];
    if (character.pTeam() == _team) continue;
    const Vec2 way = character.GetPosV2() - GetPosV2();
    // Squares are compared, which saves a root: an offset of 3 and 4 gives 25, which is just
    // inside a range of 5.
    const bool is_inside = way.x * way.x + way.y * way.y <= _pull.range * _pull.range;
    const auto known = std::ranges::find_if(_buffs, [&](const Caught& one) { return one.character == &character; });
    // The entry stays in the list after the release, only without its buff. That is how one who
    // got out is known and not caught a second time.
    if (known != _buffs.end()) {
      if (!is_inside) Release(*known);
    } else if (is_inside && CanBePulled(character)) {
      Catch(character);
    }
  }
}

void ColliderEntity_Pulling::Catch(Character& character) {
  const std::string key = Buff::NewUniqueKey();
  // The middle of the area travels inside the buff, room number included, as the buff does the
  // moving without asking this area.
  const BuffParameters parameters{static_cast<float>(_roomID), GetPosV2().x, GetPosV2().y, _pull.force, _pull.slow};
  const std::shared_ptr<Buff> buff = character.pBuffs().Add(key, _pull.buff, parameters, &character);
  // The entry is added even when no buff came back, so that the attempt is not repeated in every
  // frame.
  _buffs.push_back({&character, buff});
  if (!buff) return;
  // The room gets the same key as the local buff, and Release later uses that key to call it off.
  Together::Tell(&RoomSender::Add_RP_Buff, _casterType, _casterClientID, _casterRoomID, character.pEntityType(),
                 character.pClientID(), character.pRoomID(), _pull.withoutCaster, key, _pull.buff, parameters);
}

void ColliderEntity_Pulling::Release(Caught& caught) {
  // Taking the buff out first makes a second call for the same entry harmless: it finds none and
  // returns.
  const std::shared_ptr<Buff> buff = std::exchange(caught.buff, nullptr);
  Character* character = caught.character.get();
  if (!buff || !character) return;
  Together::TellBuffGone(*character, buff->pUniqueKey());
  character->pBuffs().Remove(buff.get());
}

void ColliderEntity_Pulling::ReleaseAll() {
  // The list is emptied before the walk, which then runs over a separate copy that nothing else
  // can change.
  for (Caught& caught : std::exchange(_buffs, {})) Release(caught);
}

void ColliderEntity_Pulling::Despawn() {
  // After a normal burst the list is already empty. The release matters when the area is despawned
  // early, as the buffs would otherwise outlast it.
  ColliderEntity::Despawn();
  ReleaseAll();
}

// ---- The two kinds ----

void ColliderEntity_BlackHole::Init(const Character& caster, int32_t roomID, engine::Vec3 pos) {
  const Pull pull{.buff = EBufType::PulledByBlackHole,
                  .seconds = 3,
                  .range = 1,
                  .force = 0.7f,
                  .effect = prefab::EffectBuff_BlackHole,
                  .explosion = prefab::EffectBuff_BlackHole_Explosion,
                  .explosion_sound = sound::Buff_BlackHole_Explosion};
  // The client that decides for the party does the pulling, whichever client that is.
  Open(caster, roomID, pos, pull, Together::DecidesHere());
}

void ColliderEntity_HolySpiral::Init(const Character& caster, int32_t roomID, engine::Vec3 pos, float lifeTime,
                                     float range, int32_t damage, float force, prefab effectKey,
                                     prefab effectExplosionKey, sound sfxExplosionKey) {
  _damage = damage;
  const Pull pull{.buff = EBufType::PulledByHolySpiral,
                  .seconds = lifeTime,
                  .range = range,
                  .force = force,
                  .slow = 0.8f,
                  .withoutCaster = true,
                  .effect = effectKey,
                  .explosion = effectExplosionKey,
                  .explosion_sound = sfxExplosionKey};
  // Here the pulling belongs to the client whose own player cast the spiral, not to the one that
  // decides for the party.
  Open(caster, roomID, pos, pull, caster.pEntityType() == EEntityType::Player);
}

void ColliderEntity_HolySpiral::DoDamage() {
  if (_damage <= 0 || _casterType != EEntityType::Player) return;
  // The strike goes by the body box and not by the circle of the pull, so an enemy can be struck
  // without having been caught, such as the spider boss.
  const Box burst = pBoxWorld_Body();
  for (const engine::Ref<Character>& enemy : CharactersInRoom()) {
    // The references are checked at each step, since an entry may be gone by the time its turn
    // comes.
    if (!enemy || enemy->pTeam() == _team || !burst.Overlaps(enemy->pBoxWorld_Def())) continue;
    Hurt(*enemy, _damage, Together::IsOn() ? BuffActions::DamageText(*enemy) : ECharacTextType::MonsterDamage);
  }
}
