// What skills place in a room, and the pull of such things.
#include "app/camera/CameraManager.h"
#include "core/AtStart.h"
#include "game/buffs/BuffActions.h"
#include "game/buffs/Buff_Creator.h"
#include "game/combat/CollisionManager.h"
#include "game/combat/areas/ColliderEntityManager.h"
#include "game/combat/areas/ColliderEntity_Cannonry.h"
#include "game/combat/areas/ColliderEntity_Obstacle_TheOtherSelf.h"
#include "game/combat/areas/ColliderEntity_Obstacle_Totem.h"
#include "game/combat/areas/ColliderEntity_Obstacle_Wall.h"
#include "game/combat/areas/ColliderEntity_PoisonCloud.h"
#include "game/combat/areas/ColliderEntity_Pulling.h"
#include "game/hero/Hero.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/monsters/MonsterManager.h"
#include "game/party/Together.h"

using namespace BuffActions;
using namespace engine;

namespace {

int32_t FacingOf(const Character& fighter) { return fighter.GetDirection() > 0 ? 1 : -1; }

// ---- Monsters ----

struct MonsterCall {
  int32_t count, key, level, roomID;
  float x;
  int32_t direction;
  std::string summoner;
};

// Calls monsters to its owner's place, one after the other. Parameters: 0 how many, 1 their key.
class Buff_Summon final : public InstantBuff {
 public:
  explicit Buff_Summon(const BuffOrigin& origin) : InstantBuff(origin) {
    MonsterManager* monsters = MonsterManager::Instance();
    if (!monsters) return;
    const Character& owner = Owner();
    Detach(InitBuff(monsters, {_monsterCount, _monsterKey, _status._level, owner.pRoomID(), owner.GetPosV2().x,
                               FacingOf(owner), owner.pClientID()}));
  }

 private:
  // Goes on without the buff.
  static Task<> InitBuff(Ref<MonsterManager> monsters, MonsterCall call) {
    for (int32_t i = 0; i < call.count; ++i) {
      const auto spawning =
          monsters->Spawn(call.key, call.level, call.roomID, call.x, call.direction, true, call.summoner);
      co_await spawning;
    }
  }

  const int32_t _monsterCount = WholeParam(0), _monsterKey = WholeParam(1);
};

// ---- Areas and obstacles ----

// Places something in its owner's room, which it forgets. The world effects of its row are the looks of that thing.
class Buff_Placing : public Buff {
 protected:
  Buff_Placing(const BuffOrigin& origin, Entrance entrance) : Buff(origin, entrance) { SetTime(0); }

  // None where there is no room to place it in.
  template <class Area>
  Area* SpawnArea() const {
    ColliderEntityManager* areas = ColliderEntityManager::Instance();
    return areas && Owner().FindRoom() ? &areas->Spawn<Area>(EEntityType::Player) : nullptr;
  }

  // The place `distance` ahead of the owner, moved back until something of that width fits into the room.
  Vec3 PlaceAhead(float distance, float half_width, bool stopsAtObstacles) const {
    const auto direction = static_cast<float>(FacingOf(Owner()));
    Vec3 place = Owner().object().Position();
    place.x += direction * distance;
    CollisionManager::CorrectPosition(place.x, Owner().pTeam(), direction, Owner().FindRoom(),
                                      {-half_width, 0, half_width, 1}, stopsAtObstacles, true, EEntityType::None);
    return place;
  }

  prefab Look() const { return pTableInfo()->_eff_world[0]; }
  prefab LookOfEnd() const { return pTableInfo()->_eff_world[1]; }
};

// Raises a wall before its owner. Parameters: 0 seconds, 1 hit points, 2 the obstacle's key.
class Buff_Summon_Wall final : public Buff_Placing {
 public:
  explicit Buff_Summon_Wall(const BuffOrigin& origin) : Buff_Placing(origin, Entrance::Heard) {
    auto* wall = SpawnArea<ColliderEntity_Obstacle_Wall>();
    if (!wall) return;
    wall->Init(WholeParam(2), Owner().pTeam(), Owner().pRoomID(), PlaceAhead(0.5f, 0.15f, false), Param(0),
               WholeParam(1), static_cast<float>(FacingOf(Owner())), Look(), LookOfEnd());
  }
};

// Leaves a hero's double behind. Parameters: 0 seconds, 1 its dodge chance, 2 the obstacle's key.
class Buff_Summon_TheOtherSelf final : public Buff_Placing {
 public:
  explicit Buff_Summon_TheOtherSelf(const BuffOrigin& origin) : Buff_Placing(origin, Entrance::Heard) {
    auto* hero = dynamic_cast<Hero*>(&Owner());
    auto* twin = hero ? SpawnArea<ColliderEntity_Obstacle_TheOtherSelf>() : nullptr;
    if (!twin) return;
    twin->Init(hero, WholeParam(2), Param(0), Param(1), Look(), LookOfEnd(), sound::Buff_TheOtherSelf_Damage);
    twin->SetPassableTeams({hero->pTeam()});
    twin->SetUndestroyableTeams({hero->pTeam()});
    twin->SetImpassableEntityTypes({EEntityType::Projectile});
  }
};

// Leaves a cloud where its owner stands. Parameters: 0 seconds, 1 its damage a second, as a part of the owner's attack.
class Buff_Summon_PoisonCloud final : public Buff_Placing {
 public:
  explicit Buff_Summon_PoisonCloud(const BuffOrigin& origin) : Buff_Placing(origin, Entrance::Heard) {
    auto* cloud = SpawnArea<ColliderEntity_PoisonCloud>();
    if (!cloud) return;
    cloud->Init(pCaster() ? *pCaster() : Owner(), Owner().pRoomID(), Owner().object().Position(), Param(0),
                PartOf(_status.pAttMin_Calculated(), Param(1)), PartOf(_status.pAttMax_Calculated(), Param(1)), Look());
  }
};

// Sets up the totem of a living monster. Parameters: 0 its hit points, as a part of the caster's, 2 its skill,
// 3 its sight, 4 seconds to its first shot, 5 between the others, 6 the obstacle's key, 7 its x.
class Buff_Summon_Totem final : public Buff_Placing {
 public:
  explicit Buff_Summon_Totem(const BuffOrigin& origin) : Buff_Placing(origin, Entrance::Heard) {
    auto* caster = dynamic_cast<Monster*>(pCaster());
    if (!caster || caster->IsDied_EnterPortal()) {
      SetTime(-1);  // it ends at its first tick
      return;
    }
    auto* totem = SpawnArea<ColliderEntity_Obstacle_Totem>();
    if (!totem) return;
    Vec3 place = Owner().object().Position();
    place.x = Param(7);
    totem->Init(WholeParam(6), *caster, Owner().pTeam(), Owner().pRoomID(), place,
                PartOf(caster->pStatus().pHpMax_Calculated(), Param(0)), WholeParam(2), Param(3), Param(4), Param(5));
  }
};

// Opens a spiral that grows stronger with its owner's maximum mana. Parameters: 0 seconds, 1 how far ahead, 2 range,
// 3 its pull, 4 more pull for each full 100 mana, 5 its damage, as a part of the mana.
class Buff_Summon_HolySpiral final : public Buff_Placing {
 public:
  explicit Buff_Summon_HolySpiral(const BuffOrigin& origin) : Buff_Placing(origin, Entrance::Silent) {
    constexpr float kStrongestPull = 0.2f;
    auto* spiral = SpawnArea<ColliderEntity_HolySpiral>();
    if (!spiral) return;
    const int32_t mana = _hero ? _hero->pMpMax_Calculated() : 0;
    const float force = std::min(kStrongestPull, Param(3) + Param(4) * static_cast<float>(mana / 100));
    const int32_t damage = IsLocalHero(Owner()) ? PartOf(mana, Param(5)) : 0;
    spiral->Init(Owner(), Owner().pRoomID(), PlaceAhead(Param(1), 0.1f, true), Param(0), Param(2), damage, force,
                 Look(), LookOfEnd(), pTableInfo()->_sound);
  }
};

// Calls a cannon blast down somewhere in the room. Parameters: 1 and 2 the least and the most seconds until it falls,
// 3 its damage, as a part of the owner's attack, 4 and 5 the seconds and the rate of its slow.
class Buff_Summon_Cannonry final : public Buff_Placing {
 public:
  explicit Buff_Summon_Cannonry(const BuffOrigin& origin) : Buff_Placing(origin, Entrance::Silent) {
    constexpr float kMargin = 0.2f;
    const NetPlayerClient& party = Together::Room();
    const MapRoom* room = Owner().FindRoom();
    if (!room || Owner().IsDied_EnterPortal() || (party.pJoinedRoom() && !party.VerifyPartyGameMarster())) return;

    Random& random = Engine::Current().random;
    const float x = random.Range(room->pLeft() + kMargin, room->pRight() - kMargin);
    const float delay = random.Range(Param(1), Param(2));
    const Character& caster = pCaster() ? *pCaster() : Owner();
    if (Together::Tell(&RoomSender::Add_RP_BigGolemCannonry, caster.pClientID(), Owner().pRoomID(), delay, x, Param(3),
                       Param(4), Param(5)))
      return;
    if (auto* blast = SpawnArea<ColliderEntity_Cannonry>())
      blast->Init(Owner(), Owner().pRoomID(), delay, x, Param(3), Param(4), Param(5));
  }
};

// ---- Being pulled ----

// Draws its owner to the middle of an area, until that area lets go; walls stop it. Parameter 0 is the area's room.
class Buff_Pulled : public Buff {
 public:
  explicit Buff_Pulled(const BuffOrigin& origin) : Buff(origin) {
    Share(&CharacterStatus::_move_speed_rate, -_moveSpeedRate);
    if (const Map* map = Map::Instance()) _room = map->GetRoom(WholeParam(0));
  }

  bool Tick() override {
    Character& owner = Owner();
    const Vec3 from = owner.object().Position();
    Vec3 to{StepTowards(from.x, _pullingPos.x), StepTowards(from.y, _pullingPos.y), from.z};
    if (to.x != from.x && _room) {
      CollisionManager::CorrectPosition(to.x, owner.pTeam(), to.x > from.x ? 1 : -1, _room.get(), owner.pBox_Body(),
                                        true, true, EEntityType::None);
    }
    owner.object().SetPosition(to);
    return false;
  }

 private:
  float StepTowards(float from, float goal) const {
    const float step = FrameTime() * _force;
    return from < goal ? std::min(from + step, goal) : std::max(from - step, goal);
  }

  Ref<MapRoom> _room;
  const Vec2 _pullingPos{Param(1), Param(2)};
  const float _force = Param(3);          // units a second
  const float _moveSpeedRate = Param(4);  // what the owner loses of its own speed
};
using Buff_PulledByHolySpiral = BuffOf<EBufType::PulledByHolySpiral, Buff_Pulled>;

// The camera stays on the local hero meanwhile.
struct Buff_PulledByBlackHole final : BuffOf<EBufType::PulledByBlackHole, Buff_Pulled> {
  using BuffOf::BuffOf;
  bool Tick() override {
    Buff_Pulled::Tick();
    if (CameraManager* camera = CameraManager::Instance(); camera && IsLocalHero(Owner())) camera->FollowPlayer_PosX();
    return false;
  }
};

}  // namespace

AT_START {
  using enum EBufType;
  Buff_Creator::Register<Buff_Summon>(Summon);
  Buff_Creator::Register<Buff_Summon_Wall>(Summon_Wall);
  Buff_Creator::Register<Buff_Summon_TheOtherSelf>(Summon_TheOtherSelf);
  Buff_Creator::Register<Buff_Summon_PoisonCloud>(Summon_PoisonCloud);
  Buff_Creator::Register<Buff_Summon_Totem>(Summon_Totem);
  Buff_Creator::Register<Buff_Summon_HolySpiral>(Summon_HolySpiral);
  Buff_Creator::Register<Buff_Summon_Cannonry>(Summon_Cannonry);
  Buff_Creator::RegisterEach<Buff_PulledByHolySpiral, Buff_PulledByBlackHole>();
}
