#include "game/dungeon/DungeonInfo.h"

#include "data/PlayedHero.h"
#include "data/lookups/DungeonIds.h"
#include "data/lookups/MapObjects.h"
#include "data/lookups/Quests.h"
#include "data/lookups/Rows.h"
#include "data/lookups/Stages.h"
#include "data/tables/TableManager.h"
#include "engine/value/Json.h"
#include "game/dungeon/DungeonSpawnInfo.h"
#include "game/items/ItemTool.h"
#include "records/Item.h"
#include "records/Pvp.h"
#include "records/Stage.h"
#include "tables/Item.h"

using namespace engine;

// What the tables say about one stage. A boss rush has neither `normal` nor `surroundings`, and only a boss stage has
// a `boss_room`.
struct DungeonInfo::Rows {
  // False, with a line in the log, when one is missing that the stage needs.
  bool Find(int32_t dungeon_id, int32_t stage_no) {
    if (!(dungeon = RowOf<Table_Stage_Dungeon>(dungeon_id))) return false;
    if (!(stage = FindStage(dungeon_id, stage_no))) {
      EditorDebug::LogError(
          Format("Table_Stage_Stage not found(dungeon_id = {0}, stage_no = {1})", dungeon_id, stage_no));
      return false;
    }
    if (!(condition = RowOf<Table_Stage_Clear_Condition>(stage->_key))) return false;
    if (dungeon->_type != EDungeonType::BossRush) {
      if (!(normal = RowOf<Table_Stage_Monster_Normal>(stage->_key))) return false;
      if (!(surroundings = RowOf<Table_Stage_MapEnv>(stage->_key))) return false;
    }
    if (!EndsWithBoss(condition->_clear_condition)) return true;
    return (boss_room = RowOf<Table_Stage_Boss_Room>(stage->_key)) != nullptr;
  }

  const Table_Stage_Dungeon::Values* dungeon = nullptr;
  const Table_Stage_Stage::Values* stage = nullptr;
  const Table_Stage_Clear_Condition::Values* condition = nullptr;
  const Table_Stage_Monster_Normal::Values* normal = nullptr;
  const Table_Stage_MapEnv::Values* surroundings = nullptr;
  const Table_Stage_Boss_Room::Values* boss_room = nullptr;
};

namespace {

constexpr int32_t kDoorKeyItem = 999;
constexpr int32_t kPerkShowsExperience = 2806;

template <class Item>
std::vector<Item> ItemsOfRun(const std::vector<std::shared_ptr<DBGame_tb_player_stage_item>>& items) {
  std::vector<Item> copies;
  for (const auto& item : items)
    copies.push_back({item->item_uid, item->item_id, item->item_count, item->vested, item->item_options});
  return copies;
}

// None, with a line in the log, for a monster that the tables don't know.
std::shared_ptr<DungeonInfo::MonsterInfo> MonsterOfRun(const DBGame_tb_player_stage_monster& monster) {
  const auto* row = RowOf<Table_Character_Monster>(monster.id);
  if (!row) return nullptr;
  const std::string* own_name = monster.quest_id != 0 ? NameOfQuestMonster(monster.quest_id) : nullptr;
  return std::make_shared<DungeonInfo::MonsterInfo>(DungeonInfo::MonsterInfo{
      ._uid = monster.uid,
      ._name = own_name ? *own_name : TableManager::GetString(row->_name),
      ._questId = monster.quest_id,
      ._questOwnerId = monster.quest_owner_id,
      ._tableInfo = row,
      ._level = monster.level,
      ._exp = monster.exp,
      ._gold = monster.gold,
      ._showExpText = std::ranges::count(monster.perks, kPerkShowsExperience) > 0,
      ._items = ItemsOfRun<DungeonInfo::MonsterInfo::ItemInfo>(monster.items),
  });
}

std::vector<DungeonInfo::RewardItemInfo> RewardsOfRun(const Table_Stage_Clear_Condition::Values& row, bool is_first) {
  std::vector<DungeonInfo::RewardItemInfo> rewards;
  for (const StageReward& reward : StageRewards(row, is_first)) {
    const std::optional<Value> json = reward.options.empty() ? std::nullopt : ReadJson(reward.options);
    const auto options = json && json->Map() ? std::make_shared<DBGame_tb_item_option>(json->Map()) : nullptr;
    if (auto item = ItemTool::CreateItem(reward.item_id, options)) rewards.push_back({std::move(item), reward.count});
  }
  return rewards;
}

}  // namespace

bool DungeonInfo::Init(const DBGame_tb_player_stage& stageInfo, bool isParty, bool useInstantPet) {
  Rows rows;
  if (!rows.Find(stageInfo.dungeon_id, stageInfo.stage_no)) return false;
  _isPartyEnterd = isParty;
  _useInstantPet = useInstantPet;
  _isSpawnLockDoor = _haveDoorKey = _isReEnter = _finish_dungeon = _is_reported = false;
  _roomId = 0;

  TakeStage(rows, stageInfo);
  TakeRates(rows, stageInfo);
  TakeMonsters(stageInfo);
  TakeMapObjects(rows, stageInfo);
  TakeClearCondition(rows);
  if (_dungeonID == kTutorialDungeon && _stage_no == 2) RemoveSkillBooks();
  if (_dungeonEndType == EDungeonEndType::Raid1) PrepareRaid();
  const bool was_cleared = HeroOrNull() && TheHero().IsStageCleared(_dungeonID, _stage_no);
  _rewardItems = RewardsOfRun(*rows.condition, !was_cleared);
  return true;
}

void DungeonInfo::InitFieldRound(int32_t) {
  _field_round = 1;
  _field_round_max = FieldRoundMax;
}

void DungeonInfo::Destroy() { Instance() = {}; }

bool DungeonInfo::IsForBeginners() const {
  constexpr int32_t kLessons = 4;
  return _dungeonID == kTutorialDungeon || (_dungeonID == kFirstDungeonId && _stage_no <= kLessons);
}

bool DungeonInfo::IsTower() const {
  return _dungeonEndType == EDungeonEndType::Infinite_Instance ||
         _dungeonEndType == EDungeonEndType::Infinite_Weekly_Instance ||
         _dungeonEndType == EDungeonEndType::Timelimit_Instance;
}

void DungeonInfo::TakeStage(const Rows& rows, const DBGame_tb_player_stage& stageInfo) {
  const auto& stage = *rows.stage;
  _dungeonID = stageInfo.dungeon_id;
  _dungeonType = rows.dungeon->_type;
  _dungeonEndType = rows.dungeon->_end_type;
  _dungeonName = TableManager::GetString(stage._stage_name);
  _stage_no = stage._stage_no;
  _stage_level = stage._stage_level;
  _cover_level = stage._cover_level;
  _randomSeed = stageInfo.seed;
  _bgm_nor = stage._bgm_normal;
  _bgm_boss = stage._bgm_bossroom;

  _monsterFirstSpawnDelay = static_cast<float>(stage._first_spawn_delay);
  _monDelaySpawnMode = stage._delay_spawn_mode;
  _monsterSpawnDelay = stage._delay_spawn_time;
  _reinforce_hp_by_level = _dungeonID == kMineId;
  if (rows.normal) _ghostKey = rows.normal->_ghost;

  _mapCellMin = stage._cell_min;
  _mapCellMax = stage._cell_max;
  _mapRoomCount = std::clamp(stageInfo.room_count, 0, DungeonSpawnInfo::kMostRooms / 2);
  _extraRoomCount = std::clamp(stageInfo.extra, 0, DungeonSpawnInfo::kMostRooms / 4);
  _mapPrefab = stage._prefab_nor;
  _mapBackPrefab = stage._prefab_back;
  if (const auto* room = rows.boss_room) {
    _bossRoomInfo = {room->_room_prefab, room->_cell_count, room->_door_cell_id, room->_mapobj_count_min,
                     room->_mapobj_count_max};
    std::ranges::remove_copy(room->_mapobj, std::back_inserter(_bossRoomInfo._mapObjs), 0);
  }
}

// ---- How strong the monsters are ----

void DungeonInfo::TakeRates(const Rows& rows, const DBGame_tb_player_stage& stageInfo) {
  const int32_t level = stageInfo.stage_level;
  if (_dungeonType == EDungeonType::BossRush) {
    TakeBossRushRates(stageInfo);
  } else if (_dungeonEndType == EDungeonEndType::Infinite_Weekly_Instance) {
    _isSpawnLockDoor = true;
    TakeTowerRates(static_cast<float>(level) * 10 + 95);
  } else if (IsTower()) {
    _isSpawnLockDoor = level % 10 == 0;
    TakeTowerRates(static_cast<float>(50 + level / 10 + (level % 10 > 0)));
  } else {
    TakeRatesOf(*rows.stage);
  }
}

void DungeonInfo::TakeRatesOf(const Table_Stage_Stage::Values& stage) {
  _monPowerRate = stage._PowerRate;
  _monDefRate = stage._DefRate;
  _monStandRate = stage._StandRate;
  _monAccuracyRate = stage._AccuracyRate;
  _monDodgeRate = stage._DodgeRate;
  _monCriRate = stage._criRate;
  _monCriDodRate = stage._criDodRate;
}

// Whichever boss comes, it has half the hit points of the one that rules a stage of the hero's level. It hits harder
// than that, but never harder than the bosses that such a hero still defeats at home.
void DungeonInfo::TakeBossRushRates(const DBGame_tb_player_stage& stageInfo) {
  constexpr int32_t kLevelsAhead = 12;
  _stage_level = HeroOrNull() ? TheHero().stat->level : 1;
  const auto* stage = StageForLevel(_stage_level);
  TakeRatesOf(stage ? *stage : *Table_Stage_Stage::_list[0]);
  _monStandRate *= 0.5f;
  _monPowerRate *= static_cast<float>(_stage_level) * 0.01f + 1;
  if (const auto* ahead = StageForLevel(_stage_level + kLevelsAhead))
    _monPowerRate = std::min(_monPowerRate, ahead->_PowerRate);
  if (stageInfo.monster_boss.empty()) return;
  const auto* boss = Table_Character_Monster::GetItem(stageInfo.monster_boss.front()->id);
  const auto* ruler = Table_Character_Monster::GetItem(BossForLevel(_stage_level));
  if (boss && ruler && boss->_hp != 0 && ruler->_hp != 0) _monStandRate *= ruler->_hp / boss->_hp;
}

void DungeonInfo::TakeTowerRates(float strength) {
  const float more = 2 * strength + 10;
  const float part = std::clamp(strength / 100, 0.0f, 1.0f);
  _monPowerRate = strength + more * static_cast<float>(strength * 0.01 + 0.1);
  _monDefRate = strength + more;
  _monStandRate = (0.5f * strength + more) * (3 + 35 * part * part);
  _monAccuracyRate = _monDodgeRate = _monCriRate = _monCriDodRate = 1;
}

// ---- Who and what is there ----

void DungeonInfo::TakeMonsters(const DBGame_tb_player_stage& stageInfo) {
  _monsters = _monsters_normal = _monsters_elite = _monsters_bosse = {};
  for (const auto* list : {&stageInfo.monster_normal, &stageInfo.monster_elite, &stageInfo.monster_boss,
                           &stageInfo.monster_quest, &stageInfo.named_monster_quest}) {
    for (const auto& record : *list) {
      const auto monster = MonsterOfRun(*record);
      if (!monster) continue;
      _monsters.push_back(monster);
      switch (monster->_tableInfo->_monster_type) {
        case EMonsterType::Normal: _monsters_normal.push_back(monster); break;
        case EMonsterType::Elite: _monsters_elite.push_back(monster); break;
        case EMonsterType::Boss: _monsters_bosse.push_back(monster); break;
        case EMonsterType::None: break;
      }
    }
  }
  if (_isSpawnLockDoor && !_monsters.empty()) _monsters.back()->_items.push_back({._key = kDoorKeyItem, ._count = 1});
}

void DungeonInfo::TakeMapObjects(const Rows& rows, const DBGame_tb_player_stage& stageInfo) {
  _mapObjs.clear();
  for (const auto& object : stageInfo.map_object)
    _mapObjs.push_back(
        {._uid = object->uid, ._key = object->id, ._items = ItemsOfRun<MapObjectInfo::ItemInfo>(object->items)});
  if (HeroOrNull()) {
    for (const auto* probe : DrawProbes(TheHero(), {_dungeonID, _stage_no}, Engine::Current().random)) {
      const auto* row = FindMapObject(probe->_mapobject_id);
      _mapObjs.push_back({._uid = "-1", ._key = row ? row->_key : 0, ._questProbeKey = probe->_key});
    }
  }

  _commonMapObjInfos.clear();
  const auto* surroundings = rows.surroundings;
  if (!surroundings) return;
  _doorKey_up = surroundings->_door_up;
  _doorKey_down = surroundings->_door_down;
  _doorKey_in = surroundings->_door_in;
  _doorKey_out = surroundings->_door_out;
  _commMapObjectCount_min = surroundings->_count_min;
  _commMapObjectCount_max = surroundings->_count_max;
  for (const auto [key, weight] : CommonMapObjects(*surroundings)) _commonMapObjInfos.push_back({key, weight});
}

// In a boss rush the server has picked the boss, which brings its entrance and its music along.
void DungeonInfo::TakeClearCondition(const Rows& rows) {
  const auto& row = *rows.condition;
  _clearCondition = {row._clear_condition, static_cast<float>(row._explorer_rate),
                     static_cast<float>(row._monster_kill_rate), static_cast<float>(row._elite_monster_kill_rate)};
  _bossType = row._boss_type;
  if (_dungeonType != EDungeonType::BossRush || _monsters.empty()) return;
  if (const auto* boss = Table_Boss::GetItem(_monsters.front()->_tableInfo->_key)) _bossType = boss->_boss_type;
  if (const auto* home = Table_Stage_Stage::GetItem(StageOfBoss(_bossType))) _bgm_boss = home->_bgm_bossroom;
}

// The raid boss gives nothing, and comes with the wounds that all players have dealt it.
void DungeonInfo::PrepareRaid() {
  const auto raid = HeroOrNull() ? TheHero().raid : nullptr;
  for (const auto& boss : _monsters_bosse) {
    boss->_items.clear();
    boss->_exp = boss->_gold = 0;
    boss->_raid_custom_hp = raid ? raid->custom_hp : 0;
    boss->_raid_custom_hp_max = raid ? raid->custom_hp_max : 0;
  }
  _raid_total_damage = _raid_timer = 0;
}

void DungeonInfo::RemoveSkillBooks() {
  const auto is_book = [](const auto& item) {
    const auto* row = Table_Item_Base::GetItem(item._key);
    return row && row->_item_type == EItemType::SkillBook;
  };
  for (const auto& monster : _monsters) std::erase_if(monster->_items, is_book);
  for (MapObjectInfo& object : _mapObjs) std::erase_if(object._items, is_book);
}
