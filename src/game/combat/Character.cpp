// A fighter's life and what befalls it. Its body and what is shown at it stand in Character_Looks.cpp.
#include "game/combat/Character.h"

#include "app/assets/ResourceManager.h"
#include "data/GlobalDefines.h"
#include "data/lookups/Constants.h"
#include "engine/value/Numbers.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/hits/HitManager.h"
#include "game/combat/skills/PerkManager.h"
#include "game/combat/skills/SkillManager.h"
#include "game/field_pvp/PVPSystemManager.h"
#include "game/map/MapRoom.h"
#include "game/monsters/MonsterStatus.h"

namespace {
// StartAirborne and StopAirborne find the running fall by this name, so a fighter has one at most.
constexpr char kAirborneRoutine[] = "CoUpdateAirborne";
}

// ---- Life ----

Character::Character()
    : _status(std::make_unique<CharacterStatus>()), _buffs(std::make_unique<CharacterBuffs>(*this)) {}

Character::~Character() = default;

void Character::OnCreated() { Entity::OnCreated(); }

// The base goes first, since IsHero and IsMonster read _entityType. An entity of neither kind
// keeps the plain status from the constructor.
void Character::Init(int32_t uniqueKey, EEntityType entityType) {
  Entity::Init(uniqueKey, entityType);
  if (IsHero()) pStatus(std::make_unique<HeroStatus>());
  if (IsMonster()) pStatus(std::make_unique<MonsterStatus>());
  _isAirborne = false;
}

void Character::OnSpawn() {
  Entity::OnSpawn();
  // Assigned in place, so the object and its address stay; for a hero the cast fails and its
  // status is left alone.
  if (auto* status = dynamic_cast<MonsterStatus*>(_status.get())) *status = MonsterStatus();
}

void Character::InitSkillManager(const std::shared_ptr<DBGame_tb_player>& playerDB) {
  _skillmanager = std::make_unique<SkillManager>(playerDB.get());
}

void Character::InitPerkManager(const std::shared_ptr<DBGame_tb_player>& playerDB) {
  _perkmanager = std::make_unique<PerkManager>(playerDB);
}

void Character::Despawn() {
  DespawnProcess1();
  Entity::Despawn();
}

// Buffs go first, while the status and the body that they may have changed are still there.
void Character::DespawnProcess1() {
  _buffs->Clear();
  StopAirborne();
  // The shake's end callback holds a reference to the body, so the tween has to be over before the
  // body is given back.
  _tween_shake.Complete();
  ResourceManager& resources = ResourceManager::Instance();
  for (const auto& effect : std::exchange(_listParticles, {})) resources.DespawnGbj(effect.get());
  // This makes the body opaque again through _animator, so it must come before both are dropped.
  ReleasePolymorph();
  resources.DespawnGbj(std::exchange(_gbjResource, nullptr));
  _animator = nullptr;
  // Otherwise PlayAnim would take the same movement on the next body for the current one and not
  // start it.
  _curAnimType = ECharacterAnimType::None;
}

void Character::Tick() {
  std::erase_if(_listParticles, [](const auto& effect) { return !effect || !effect->IsActive(); });
  _status->TickDetermination(engine().clock.frame_time);
  if (_skillmanager) _skillmanager->Tick();
}

// ---- Who it is ----

bool Character::IsHero() const {
  return _entityType == EEntityType::Player || _entityType == EEntityType::VillagePlayer ||
         _entityType == EEntityType::NetPlayer || _entityType == EEntityType::AIPlayer;
}

void Character::pStatus(std::unique_ptr<CharacterStatus> status) {
  _buffs->Clear();  // they have their shares in the old one
  _status->OnDestroy();
  _status = std::move(status);
  _heroStatus = dynamic_cast<HeroStatus*>(_status.get());
}

// ---- Being fought ----

void Character::DamageProcess(int32_t damage) {
  const HitManager* hits = HitManager::Instance();
  if (hits && hits->DamageProcessMode() == HitManager::EDamageProcessMode::PVP_Normal) {
    const float multiplier = PVPSystemManager::Instance()._damage_multipler;
    // Halves go to the even neighbour: a scaled 2.5 becomes 2, and 3.5 becomes 4.
    damage = engine::ToInt32(engine::RoundToEven(multiplier * static_cast<float>(damage) * Constants::PvpDamage.Get()));
  }
  if (damage <= 0) return;
  // Summed in 64 bits, as hit points and shields together may exceed an int32_t. With 30 hit
  // points and 20 of shield, a blow of 80 counts as 50.
  const int64_t most = int64_t{_status->_hp} + (_heroStatus ? _heroStatus->pShieldTot() : 0);
  _status->Damage(static_cast<int32_t>(std::min<int64_t>(damage, most)));
}

void Character::StartAirborne(float force_y) {
  // A new throw replaces the one under way instead of adding to it.
  StopRoutine(kAirborneRoutine);
  StartRoutine(CoUpdateAirborne(force_y), kAirborneRoutine);
}

void Character::StopAirborne() {
  // A routine that is stopped never reaches its own last line, so the flag is cleared here.
  _isAirborne = false;
  StopRoutine(kAirborneRoutine);
}

// Moves by the speed, then lowers the speed by gravity, once a frame. With speed 10, gravity 20
// and frames of 0.1 s it rises 1, then 0.8. The floor is read once, at the start; without a room
// nothing happens.
engine::Task<> Character::CoUpdateAirborne(float speed) {
  _isAirborne = FindRoom() != nullptr;
  if (!_isAirborne) co_return;
  const float floor = FindRoom()->GetPos_Bottom();
  for (;;) {
    const float seconds = engine().clock.frame_time;
    const float y = GetPosV2().y + speed * seconds;
    SetPos(GetPosV2().x, std::max(y, floor));
    // Strictly below: a throw that starts on the floor must outlast a frame in which no time
    // passes.
    if (y < floor) break;
    speed -= GlobalDefines::_gravity * seconds;
    co_await engine::NextFrame();
  }
  _isAirborne = false;
}
