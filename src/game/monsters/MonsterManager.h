#pragma once
#include "game/combat/EntityManager.h"
#include "game/dungeon/DungeonSpawnInfo.h"
#include "game/monsters/Monster.h"
#include "game/monsters/MonsterSpawn.h"

// The monsters of a dungeon run. It plans where they stand, spawns them and their summons, ticks them, and keeps the
// record of those that the hero has killed.
class MonsterManager final : public EntityManager<MonsterManager> {
 public:
  using MonsterRef = engine::Ref<Monster>;
  static constexpr int32_t _monsterTeam = 2;
  static constexpr int32_t kRaidBossKey = 119991;

  struct KillInfo {
    std::string _uid;
    int32_t _key = 0, _level = 0, _rewardExp = 0;
  };

  // Lets monsters of that table key be of a class of their own; all others are plain ones.
  //   AT_START { MonsterManager::RegisterClass<Monster_BigRat>(19991); }
  template <std::derived_from<Monster> C>
  static void RegisterClass(int32_t key) {
    Classes()[key] = [](MonsterManager& manager) -> Monster& { return manager.EntityManager::Spawn<C>(); };
  }

  // ---- The plan ----

  // Deals the run's monsters out to the planned rooms: evenly, or with `shuffle` more by chance.
  void SetSpawnInfos(bool shuffle);
  // Moves planned monsters off the obstacles of their rooms. It runs by itself.
  void CorrectPositionOnObstacle();

  // ---- Spawning. Each runs by itself; a Job's monster is none if there is none. ----

  // Spawns all that are planned, one after the other. So many plain ones more are made for the pool.
  engine::Job<> SpawnMonsters(int32_t preloadCount = 0);
  // Spawns one of the run's monsters.
  engine::Job<MonsterRef> Spawn(const DungeonInfo::MonsterInfo& info, int32_t roomID, int32_t direction, float x,
                                float delay, bool isFade);
  // Spawns one that the server knows nothing of: a summon, or a part of one that has split.
  engine::Job<MonsterRef> Spawn(int32_t monsterKey, int32_t level, int32_t roomID, float x, int32_t direction,
                                bool isSummoned, const std::string& summonedKey, bool summonerAlive = false);
  // Spawns one under the client id that the party's game master has given it, or under the next one if that is empty.
  // With `summonerAlive` it comes only while its summoner lives.
  engine::Job<MonsterRef> SpawnMonster(int32_t monsterKey, const std::string& clientID, int32_t level, int32_t roomID,
                                       float x, int32_t direction, bool isSummoned, const std::string& summonedKey,
                                       bool summonerAlive);
  // Spawns the stage's ghost in some room.
  engine::Job<MonsterRef> SpawnGhost();
  // Sets the id after which the next monster's comes.
  void pNewMonsterID(int32_t id) { _newMonsterID = id; }

  // ---- Who is there ----

  // By monster id, which as a text is their client id; the dying are still among them.
  const std::map<int32_t, MonsterRef>& pMonsters() const { return _monsters; }
  // The first is the boss of the stage.
  const std::vector<MonsterRef>& pBosses() const { return _bosses; }
  Monster* GetMonster(int32_t monsterID) const;
  Monster* GetMonster(std::string_view uid) const;
  std::vector<Monster*> GetMonsterInRoom(int32_t roomID) const;

  // ---- Who was killed ----

  const std::vector<KillInfo>& pKillInfos_Nor() const { return _killInfos_Nor; }
  const std::vector<KillInfo>& pKillInfos_Elite() const { return _killInfos_Elite; }
  const std::vector<KillInfo>& pKillInfos_Boss() const { return _killInfos_Boss; }
  // Those of all ranks together.
  int32_t KillCount() const;
  void ClearKillInfos();

  void Tick();
  void Tick_Slow();
  void Tick_VerySlow();
  // Despawns all monsters and forgets the kills. The living tell OnCharacterDie as they go.
  void Clear();

  void Despawn(Entity* entity) override;
  void OnCreated() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;

 private:
  enum class Origin { Plan, Summon, Party };
  using Maker = Monster& (*)(MonsterManager&);
  static std::map<int32_t, Maker>& Classes();

  void AddSpawnInfo(DungeonSpawnInfo::RoomInfo& room, const DungeonInfo::MonsterInfo& info, float delay,
                    int32_t sector);
  engine::Task<> CoSpawnMonsters();
  engine::Job<MonsterRef> Launch(int32_t monsterID, MonsterSpawn spawn, Origin origin);
  engine::Task<MonsterRef> CoSpawn(int32_t monsterID, MonsterSpawn spawn, Origin origin);
  Monster& TakeFromPool(int32_t key, Origin origin);
  void File(int32_t monsterID, Monster& monster, Origin origin);
  bool IsAlive(std::string_view clientID) const;
  void RecordKill(const Monster& monster);
  void Tick_Ghost();
  engine::Task<> CoUpdateGhost();

  std::map<int32_t, MonsterRef> _monsters;
  std::vector<MonsterRef> _bosses, _ghosts;
  std::vector<KillInfo> _killInfos_Nor, _killInfos_Elite, _killInfos_Boss;
  bool _isSpawningGhosts = false;
  int32_t _newMonsterID = 0;
};
