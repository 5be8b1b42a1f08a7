#pragma once
#include "core/Singleton.h"
#include "enums/Combat.h"
#include "enums/Resource.h"
#include "enums/World.h"
#include "tables/Monster.h"
#include "tables/Stage.h"

class ItemInfo;
struct DBGame_tb_item_option;
struct DBGame_tb_player_stage;

// Whether a stage with that goal has a boss room.
constexpr bool EndsWithBoss(EDungeonClearCondition condition) {
  return condition == EDungeonClearCondition::BossKill || condition == EDungeonClearCondition::BossRaid1;
}

// The run being played: what the server has put into the stage, and what the tables say about it. It is filled before
// its scene is loaded, and empty in scenes of other kinds; a few fields follow the run's progress.
class DungeonInfo : public GenericSingleton<DungeonInfo> {
 public:
  static constexpr int32_t FieldRoundMax = 100;
  static constexpr int32_t kTutorialDungeon = 100, kFirstField = 1000;

  struct BossRoomInfo {
    prefab _mapPrefab{};
    int32_t _cellCount = 0, _doorCellID = 0;
    int32_t _mapObjCount_min = 0, _mapObjCount_max = 0;  // how many of `_mapObjs` stand in it
    std::vector<int32_t> _mapObjs;
  };

  struct MonsterInfo {
    // Something that it drops.
    struct ItemInfo {
      std::string _uid;
      int32_t _key = 0, _count = 0;
      bool _vested = false;                             // bound to the hero
      std::shared_ptr<DBGame_tb_item_option> _options;  // may be none
    };
    std::string _uid;  // the server's name for this very monster
    std::string _name;
    int32_t _questId = 0, _questOwnerId = 0;  // the quest that asked for it, 0 for none, and whose it is
    const Table_Character_Monster::Values* _tableInfo = nullptr;
    int32_t _level = 0, _exp = 0, _gold = 0;
    bool _showExpText = false;
    int32_t _raid_custom_hp = 0, _raid_custom_hp_max = 0;  // what a raid boss has left from earlier runs; 0 for none
    std::vector<ItemInfo> _items;
  };
  using Monsters = std::vector<std::shared_ptr<MonsterInfo>>;

  struct MapObjectInfo {
    // Something that it holds.
    struct ItemInfo {
      std::string _uid;
      int32_t _key = 0, _count = 0;
      bool _vasted = false;                             // bound to the hero
      std::shared_ptr<DBGame_tb_item_option> _options;  // may be none
    };
    std::string _uid;  // "-1" for what a quest has put there
    int32_t _key = 0;
    int32_t _questProbeKey = 0;  // 0 for none
    std::vector<ItemInfo> _items;
  };

  struct CommonMapObjectInfo {
    int32_t _key = 0, _weight = 0;
  };

  struct ClearConditionInfo {
    EDungeonClearCondition _type{};
    float _explorer_rate = 0, _monster_kill_rate = 0, _elite_monster_kill_rate = 0;  // percent
  };

  struct RewardItemInfo {
    std::shared_ptr<::ItemInfo> _itemInfo;
    int32_t _count = 0;
  };

  // Sets the record up for the stage that the server has let the hero enter. False, with nothing changed, when the
  // tables do not know that stage: its scene must not be loaded then.
  [[nodiscard]] bool Init(const DBGame_tb_player_stage& stageInfo, bool isParty, bool useInstantPet);
  // Begins a field at its first round. It has `FieldRoundMax` rounds, whatever is asked for.
  void InitFieldRound(int32_t max);
  // Forgets the run.
  static void Destroy();

  // Whether guided play teaches here: in its pantry, and the first stages of the Undercroft.
  bool IsForBeginners() const;
  // Whether the run goes on floor after floor in one scene, as both towers do.
  bool IsTower() const;

  // ---- The stage ----
  EDungeonType _dungeonType{};
  EDungeonEndType _dungeonEndType{};
  int32_t _dungeonID = 0, _stage_no = 0;
  std::string _dungeonName;
  int32_t _stage_level = 0;  // in a boss rush the hero's
  int32_t _cover_level = 0;  // recommended for the hero
  int32_t _randomSeed = 0;
  sound _bgm_nor{}, _bgm_boss{};
  ClearConditionInfo _clearCondition;
  EBossType _bossType{};
  std::vector<RewardItemInfo> _rewardItems;  // what a clear will give
  bool _isPartyEnterd = false, _useInstantPet = false;

  // ---- Its rooms ----
  int32_t _mapCellMin = 0, _mapCellMax = 0;
  int32_t _mapRoomCount = 0, _extraRoomCount = 0;  // along the way, and beside it
  prefab _mapPrefab{}, _mapBackPrefab{};
  BossRoomInfo _bossRoomInfo;
  int32_t _doorKey_up = 208, _doorKey_down = 209, _doorKey_in = 210, _doorKey_out = 211;  // map objects
  bool _isSpawnLockDoor = false;  // the way on is locked, and a monster has the key
  std::vector<MapObjectInfo> _mapObjs;
  std::vector<CommonMapObjectInfo> _commonMapObjInfos;
  int32_t _commMapObjectCount_min = 0, _commMapObjectCount_max = 0;

  // ---- Its monsters ----
  Monsters _monsters;  // all, in the server's order; the other three lists hold the same by rank
  Monsters _monsters_normal, _monsters_elite, _monsters_bosse;
  int32_t _ghostKey = 0;                                      // who haunts the dark; 0 for nobody
  float _monsterFirstSpawnDelay = 0, _monsterSpawnDelay = 0;  // seconds
  bool _monDelaySpawnMode = false;
  // Factors on attack, defence, hit points, and the four chances.
  float _monPowerRate = 1, _monDefRate = 1, _monStandRate = 1;
  float _monAccuracyRate = 1, _monDodgeRate = 1, _monCriRate = 1, _monCriDodRate = 1;
  bool _reinforce_hp_by_level = false;  // every monster's level is its strength in percent, as in the mine

  // ---- Its progress ----
  int32_t _roomId = 0, _cellId = 0;  // where the party has last come through a door
  bool _haveDoorKey = false;
  bool _isReEnter = false;  // the player wants the next boss of a boss rush
  int32_t _raid_total_damage = 0;
  int32_t _raid_timer = 0;       // seconds gone
  bool _finish_dungeon = false;  // the end is being reported: pick-ups no longer are
  bool _is_reported = false;     // the server has heard how it has ended
  int32_t _field_round = 1, _field_round_max = FieldRoundMax;

 private:
  struct Rows;
  void TakeStage(const Rows& rows, const DBGame_tb_player_stage& stageInfo);
  void TakeRates(const Rows& rows, const DBGame_tb_player_stage& stageInfo);
  void TakeBossRushRates(const DBGame_tb_player_stage& stageInfo);
  void TakeRatesOf(const Table_Stage_Stage::Values& stage);
  void TakeTowerRates(float strength);
  void TakeMonsters(const DBGame_tb_player_stage& stageInfo);
  void TakeMapObjects(const Rows& rows, const DBGame_tb_player_stage& stageInfo);
  void TakeClearCondition(const Rows& rows);
  void PrepareRaid();
  void RemoveSkillBooks();
};
