/*
 * Spawns the monsters of a run, keeps them by id and records the kills that count for the hero.
 * Each way of spawning leads through Launch to CoSpawn, which takes an object from the pool, waits
 * for its Init and files it only if it is still there. From then on the ticks reach it through
 * _monsters, until Despawn takes it out of the lists. Kills come in as OnCharacterDie events, and
 * the slowest tick also starts and stops the routine that brings ghosts.
 */
#include "game/monsters/MonsterManager.h"

#include "core/EditorDebug.h"
#include "engine/value/Numbers.h"
#include "game/hero/Player.h"
#include "game/map/Lantern.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/monsters/bosses/BossMonster.h"
#include "game/party/Together.h"

using namespace engine;

namespace {

constexpr char kGhostRoutine[] = "CoUpdateGhost";

// Answers a spawn that is refused. The job is closed by hand because no task stands behind it that
// could finish it.
Job<MonsterManager::MonsterRef> NoMonster() {
  Job<MonsterManager::MonsterRef> none;
  none.Close();
  return none;
}

MonsterSpawn UnplannedSpawn(int32_t key, int32_t level, int32_t roomID, float x, int32_t direction, bool isSummoned,
                            const std::string& summoner) {
  return {.characterKey = key,
          .level = level,
          .direction = direction,
          .roomID = roomID,
          .x = x,
          .isSummoned = isSummoned,
          .summonerUniqueKey = summoner,
          .isFade = true};
}

}  // namespace

// The map is made on first use, so classes that register at program start find it ready whatever
// the order in which their files are initialised.
std::map<int32_t, MonsterManager::Maker>& MonsterManager::Classes() {
  static std::map<int32_t, Maker> classes;
  return classes;
}

void MonsterManager::OnCreated() {
  pEntityType(EEntityType::Monster);
  EntityManager::OnCreated();
  ObserverSystem::Handler::RegListner(this, EType::OnCharacterDie);
  ObserverSystem::Handler::RegListner(this, EType::OnBossRoomExit);
}

// ---- Spawning ----

Job<> MonsterManager::SpawnMonsters(int32_t preloadCount) {
  if (preloadCount > 0) InitPool<Monster>(preloadCount);
  return Start(CoSpawnMonsters());
}

Task<> MonsterManager::CoSpawnMonsters() {
  const DungeonInfo& run = DungeonInfo::Instance();
  // Of several entries with the same uid the first is kept, and the normal monsters are entered
  // before the elites and bosses.
  std::map<std::string, std::shared_ptr<DungeonInfo::MonsterInfo>> by_uid;
  for (const auto* list : {&run._monsters_normal, &run._monsters_elite, &run._monsters_bosse})
    for (const auto& info : *list) by_uid.emplace(info->_uid, info);
  // The loop below waits between monsters, and the plan may be changed meanwhile. It therefore
  // walks over a copy, as iterators into the rooms' own lists could become invalid.
  std::vector<DungeonSpawnInfo::MonsterInfo> planned;
  for (const auto& room : DungeonSpawnInfo::Instance()._rooms)
    planned.insert(planned.end(), room._monsters.begin(), room._monsters.end());

  for (const auto& plan : planned) {
    // A planned delay also makes the monster fade in. An unknown uid costs only that one monster;
    // the rest still come.
    if (const auto found = by_uid.find(plan._uid); found != by_uid.end())
      co_await Spawn(*found->second, plan._roomID, plan._direction, plan._x, plan._delay, plan._delay > 0);
    else
      EditorDebug::Log("monster spawn error, uid not found, uid = " + plan._uid);
  }
}

Job<MonsterManager::MonsterRef> MonsterManager::Spawn(const DungeonInfo::MonsterInfo& info, int32_t roomID,
                                                      int32_t direction, float x, float delay, bool isFade) {
  if (!info._tableInfo) {
    EditorDebug::Log("Table_Character_Monster not found");
    return NoMonster();
  }
  MonsterSpawn spawn{.uid = info._uid,
                     .name = info._name,
                     .questId = info._questId,
                     .questOwnerId = info._questOwnerId,
                     .characterKey = info._tableInfo->_key,
                     .level = info._level,
                     .rewardGold = info._gold,
                     .rewardExp = info._exp,
                     .isShowExpText = info._showExpText,
                     .direction = direction,
                     .dropItems = info._items,
                     .roomID = roomID,
                     .x = x,
                     .spawnDelay = delay,
                     .isFade = isFade,
                     .raid_hp = info._raid_custom_hp,
                     .raid_hp_max = info._raid_custom_hp_max};
  return Launch(++_newMonsterID, std::move(spawn), Origin::Plan);
}

Job<MonsterManager::MonsterRef> MonsterManager::Spawn(int32_t monsterKey, int32_t level, int32_t roomID, float x,
                                                      int32_t direction, bool isSummoned,
                                                      const std::string& summonedKey, bool) {
  return Launch(++_newMonsterID, UnplannedSpawn(monsterKey, level, roomID, x, direction, isSummoned, summonedKey),
                Origin::Summon);
}

Job<MonsterManager::MonsterRef> MonsterManager::SpawnMonster(int32_t monsterKey, const std::string& clientID,
                                                             int32_t level, int32_t roomID, float x, int32_t direction,
                                                             bool isSummoned, const std::string& summonedKey,
                                                             bool summonerAlive) {
  // The summoner is looked up only when the caller asks for it and names one. Ghosts have no
  // summoner and pass.
  if (isSummoned && summonerAlive && !summonedKey.empty() && !IsAlive(summonedKey)) return NoMonster();
  // An empty id takes the next number. A text that is no number becomes 0 and is refused below.
  const int32_t id = clientID.empty() ? _newMonsterID + 1 : ParseInt32(clientID).value_or(0);
  // The largest number is refused because the next spawn adds one to the counter, which would
  // overflow. An id that is already filed is refused so that its monster is not replaced in the
  // map.
  if (id < 1 || id == std::numeric_limits<int32_t>::max() || _monsters.contains(id)) {
    EditorDebug::LogError("A monster cannot have the id " + clientID);
    return NoMonster();
  }
  // Keeps later ids clear of the given one: with the counter at 5, an id of 12 makes the next 13,
  // while an id of 3 leaves the counter at 5.
  _newMonsterID = std::max(_newMonsterID, id);
  return Launch(id, UnplannedSpawn(monsterKey, level, roomID, x, direction, isSummoned, summonedKey), Origin::Party);
}

// Being in the map is not enough, since the dying stay there until they are despawned.
bool MonsterManager::IsAlive(std::string_view clientID) const {
  return std::ranges::any_of(_monsters, [&](const auto& entry) {
    return entry.second->pClientID() == clientID && !entry.second->IsDied_EnterPortal();
  });
}

// An unknown table key is turned away here, before an object is taken from the pool. The team is
// set here for all origins, so callers need not fill it in.
Job<MonsterManager::MonsterRef> MonsterManager::Launch(int32_t monsterID, MonsterSpawn spawn, Origin origin) {
  if (!FindMonsterRow(spawn.characterKey)) return NoMonster();
  spawn.team = _monsterTeam;
  return Start(CoSpawn(monsterID, std::move(spawn), origin));
}

// The spawn data comes by value because the coroutine outlives the call that started it. Init may
// despawn the monster while this waits; the reference is then empty, nothing is filed and the
// caller gets none.
Task<MonsterManager::MonsterRef> MonsterManager::CoSpawn(int32_t monsterID, MonsterSpawn spawn, Origin origin) {
  const Spawned<Monster> monster = &TakeFromPool(spawn.characterKey, origin);
  monster->pClientID(std::to_string(monsterID));
  co_await monster->Init(spawn);
  if (!monster) co_return nullptr;
  File(monsterID, *monster, origin);
  co_return monster.get();
}

// The raid boss has its own class only as a summon; in a raid it is a plain monster.
Monster& MonsterManager::TakeFromPool(int32_t key, Origin origin) {
  const auto own = Classes().find(key);
  const bool is_plain = own == Classes().end() || (key == kRaidBossKey && origin != Origin::Summon);
  return is_plain ? EntityManager::Spawn<Monster>() : own->second(*this);
}

void MonsterManager::File(int32_t monsterID, Monster& monster, Origin origin) {
  const int32_t key = monster.pStatus()._tableInfo->_key;
  _monsters[monsterID] = &monster;
  // This comes before the question whether it is a boss, because SetRaidBoss is what makes a plain
  // monster one; in the other order it would be missing from _bosses.
  if (origin == Origin::Plan && key == kRaidBossKey) monster.SetRaidBoss();
  if (origin == Origin::Plan && monster.pIsBoss()) _bosses.push_back(&monster);
  // Ghosts carry the origin Party even when the hero plays alone, because SpawnGhost goes through
  // SpawnMonster.
  if (origin == Origin::Party && key == DungeonInfo::Instance()._ghostKey) _ghosts.push_back(&monster);
  if (Together::IsOn()) monster.InitGuideStates();
}

void MonsterManager::Despawn(Entity* entity) {
  // The base goes first, so whatever it sets off still finds the monster in the lists. The entity
  // is read again afterwards and must outlive this call.
  EntityManager::Despawn(entity);
  if (!entity || entity->pEntityType() != EEntityType::Monster) return;
  const auto is_it = [entity](const MonsterRef& monster) { return monster.get() == entity; };
  std::erase_if(_monsters, [&](const auto& entry) { return is_it(entry.second); });
  std::erase_if(_bosses, is_it);
  std::erase_if(_ghosts, is_it);
}

void MonsterManager::Clear() {
  // Monsters that are despawned alive report their death, which can add kills. The records are
  // therefore cleared last.
  DespawnAll();
  _monsters.clear();
  _bosses.clear();
  _ghosts.clear();
  ClearKillInfos();
}

// ---- Who is there ----

Monster* MonsterManager::GetMonster(int32_t monsterID) const {
  const auto found = _monsters.find(monsterID);
  return found == _monsters.end() ? nullptr : found->second.get();
}

Monster* MonsterManager::GetMonster(std::string_view uid) const {
  for (const auto& [id, monster] : _monsters)
    if (monster && monster->UID() == uid) return monster.get();
  return nullptr;
}

std::vector<Monster*> MonsterManager::GetMonsterInRoom(int32_t roomID) const {
  std::vector<Monster*> monsters;
  for (const auto& [id, monster] : _monsters)
    if (monster && monster->pRoomID() == roomID) monsters.push_back(monster.get());
  return monsters;
}

// ---- Who was killed ----

void MonsterManager::OnEvent(const ObserverSystem::Msg::Base& msg) {
  if (msg._type == EType::OnCharacterDie) {
    // Characters of other kinds report here too, so the type is checked before the cast.
    const Character* dead = msg.As<ObserverSystem::Msg::OnCharacterDie>()._character;
    if (dead && dead->pEntityType() == EEntityType::Monster) RecordKill(static_cast<const Monster&>(*dead));
  }
  // A boss on the list may be a plain Monster, as the raid boss is; the cast skips those, for they
  // have no StopAI.
  if (msg._type == EType::OnBossRoomExit && !Together::IsOn())
    for (const MonsterRef& one : _bosses)
      if (auto* boss = dynamic_cast<BossMonster*>(one.get())) boss->StopAI();
  EntityManager::OnEvent(msg);
}

// Alone a hero earns also what dies of its poison while it lies dead: the goal counts that, too.
static bool EarnsBounties(const Player& hero) {
  const EPlayerState state = hero.GetCurrentStatePlayer();
  const bool lies_dead = hero.pIsSpawned() && (state == EPlayerState::Down || state == EPlayerState::Die);
  return !hero.IsDied_EnterPortal() || (lies_dead && !Together::IsOn());
}

void MonsterManager::RecordKill(const Monster& monster) {
  const Player* hero = Player::Instance();
  const MonsterStatus& status = monster.pStatus();
  // Summons do not count, so a monster that keeps calling others cannot raise the number of kills.
  if (monster.pIsSummoned() || !status._tableInfo || !hero || !EarnsBounties(*hero)) return;
  KillInfo kill{status._uid, status._tableInfo->_key, status._level, status._rewardExp};
  switch (status.MonsterType()) {
    case EMonsterType::Normal: return _killInfos_Nor.push_back(std::move(kill));
    case EMonsterType::Elite: return _killInfos_Elite.push_back(std::move(kill));
    case EMonsterType::Boss: return _killInfos_Boss.push_back(std::move(kill));
    case EMonsterType::None: return;
  }
}

int32_t MonsterManager::KillCount() const {
  return static_cast<int32_t>(_killInfos_Nor.size() + _killInfos_Elite.size() + _killInfos_Boss.size());
}

void MonsterManager::ClearKillInfos() { _killInfos_Nor = _killInfos_Elite = _killInfos_Boss = {}; }

// ---- Ticks ----

void MonsterManager::Tick() { TickMonsters(_monsters, &Monster::Tick); }

void MonsterManager::Tick_Slow() { TickMonsters(_monsters, &Monster::Tick_Slow); }

void MonsterManager::Tick_VerySlow() {
  TickMonsters(_monsters, &Monster::Tick_VerySlow);
  Tick_Ghost();
}

// ---- Ghosts come while the lantern is out, and go with the first light ----

void MonsterManager::Tick_Ghost() {
  const Lantern* lantern = Lantern::Instance();
  if (!lantern) return;
  // Ghosts come at this level only; at any other the code below stops the routine and kills those
  // that are left.
  if (lantern->pDarknessLevel() == Lantern::EDarknessLevel::Level_5) {
    // The routine sets the flag itself. In a stage without a ghost key it ends before doing so,
    // and is simply started again at the next tick.
    if (!_isSpawningGhosts) StartRoutine(CoUpdateGhost(), kGhostRoutine);
    return;
  }
  // Clearing the flag lets the routine start afresh when darkness returns.
  if (std::exchange(_isSpawningGhosts, false)) StopRoutine(kGhostRoutine);
  // Runs from the back because a kill may lead to Despawn, which erases from this list; the
  // entries still to come keep their places. Of three ghosts the order is 2, 1, 0.
  for (size_t i = _ghosts.size(); i-- > 0;) _ghosts[i]->Kill(false);
}

Task<> MonsterManager::CoUpdateGhost() {
  if (DungeonInfo::Instance()._ghostKey == 0) co_return;
  _isSpawningGhosts = true;
  // Has no end of its own: StopRoutine has to break it off. The pause begins once the last ghost
  // is there, and does not ask whether it still lives.
  for (;;) {
    co_await SpawnGhost();
    co_await Seconds(engine().random.Range(30.0f, 45.0f));
  }
}

Job<MonsterManager::MonsterRef> MonsterManager::SpawnGhost() {
  const MapRoom* room = Map::Instance() ? Map::Instance()->GetRandomRoom() : nullptr;
  if (!room) return NoMonster();
  const int32_t direction = engine().random.Range(0, 2) == 0 ? 1 : -1;
  // Keeps half a unit from either wall: in a room from 0 to 10 it stands between 0.5 and 9.5.
  const float x = engine().random.Range(room->pLeft() + 0.5f, room->pRight() - 0.5f);
  // The empty client id draws the next number. Counting as summoned keeps the ghost out of the
  // kill records.
  return SpawnMonster(DungeonInfo::Instance()._ghostKey, {}, 1, room->pID(), x, direction, true, {}, false);
}
