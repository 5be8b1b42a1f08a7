#include "game/dungeon/DungeonClearManager.h"

#include "core/EditorDebug.h"
#include "data/lookups/Constants.h"
#include "game/dungeon/DungeonManager.h"
#include "game/hero/Player.h"
#include "game/items/ItemTool.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/drops/DropItemManager.h"
#include "game/monsters/MonsterManager.h"
#include "game/monsters/states/MonsterState_Die.h"

using namespace engine;

namespace {

constexpr char kRaidTimer[] = "CoRaidTimer";

int32_t CountOf(const DungeonInfo::Monsters& monsters) { return static_cast<int32_t>(monsters.size()); }
int32_t RoomsOfMap() { return Map::Instance() ? Map::Instance()->pRoomCount() : 0; }

int32_t PercentOf(float percent, int32_t count) {
  return percent == 100 ? count : FloorToInt(percent * static_cast<float>(count) * 0.01f);
}

bool IsAnyMonsterAlive(const std::function<bool(const Monster&)>& is_meant) {
  const MonsterManager* manager = MonsterManager::Instance();
  return manager && std::ranges::any_of(manager->pMonsters(), [&](const auto& entry) {
           return !entry.second->IsDied() && is_meant(*entry.second);
         });
}

// Ghosts come with the dark, summoned by nobody, and count for no goal.
bool IsGhost(const Monster& monster) { return monster.pIsSummoned() && monster.pSummonerUniqueKey().empty(); }

// Lets a raid stone fall from the boss.
void DropRaidStone(float delay) {
  const DungeonInfo::Monsters& bosses = DungeonInfo::Instance()._monsters_bosse;
  const Monster* boss = bosses.empty() ? nullptr : MonsterManager::Instance()->GetMonster(bosses.front()->_uid);
  if (!boss || !Player::Instance()) return;
  DropItemManager::Instance()->Spawn({.item = ItemTool::CreateItem(Constants::RaidStone.Whole()),
                                      .roomID = Player::Instance()->pRoomID(),
                                      .x = boss->GetPosV2().x,
                                      .delay = delay,
                                      .force_auto_take = false,
                                      .spawn_only = true});
}

}  // namespace

void DungeonClearManager::OnCreated() {
  Singleton::OnCreated();
  for (const EType type : {EType::OnDungeonStarted, EType::OnCharacterDie, EType::OnChangeEndedPlayerMapRoom})
    ObserverSystem::Handler::RegListner(this, type);
  Init();
}

void DungeonClearManager::Init() {
  const DungeonInfo& run = DungeonInfo::Instance();
  if (run._dungeonType == EDungeonType::BossRush) return;
  const DungeonInfo::ClearConditionInfo& goal = run._clearCondition;
  _condition = goal._type;
  _kills_completed = _kill_cur = _kill_cur_elite = _kill_cur_boss = _kill_target = 0;
  _monster_kill_rate = 0;
  switch (_condition) {
    using enum EDungeonClearCondition;
    case MonsterKillRate:
    case EliteKillRate: _monster_kill_rate = goal._monster_kill_rate; break;
    case BossKill: _kill_target = CountOf(run._monsters_bosse); break;
    case MonsterKillCount: _kill_target = PercentOf(goal._monster_kill_rate, CountOf(run._monsters)); break;
    case EliteKillCount: _kill_target = PercentOf(goal._elite_monster_kill_rate, CountOf(run._monsters_elite)); break;
    case ExploringRate:
      _explorerRate = goal._explorer_rate;
      BeginExploring();
      break;
    case Survive:
    case BossRaid1: break;
    default: EditorDebug::LogError("Dungeon clear condition not found");
  }
}

void DungeonClearManager::BeginExploring() {
  _rooms = {Player::Instance() ? Player::Instance()->pRoomID() : 0};
  if (_condition == EDungeonClearCondition::ExploringRate) _room_target = PercentOf(_explorerRate, RoomsOfMap());
}

void DungeonClearManager::OnEvent(const ObserverSystem::Msg::Base& msg) {
  using namespace ObserverSystem::Msg;
  if (msg._type == EType::OnDungeonStarted) {
    _time_began = engine().clock.real_time;
    BeginExploring();
  } else if (msg._type == EType::OnChangeEndedPlayerMapRoom) {
    _rooms.insert(msg.As<OnChangeEndedPlayerMapRoom>()._roomID_2);
  } else if (const Character* dead = msg.As<OnCharacterDie>()._character) {
    if (dead->pEntityType() == EEntityType::Monster) CountDeath(static_cast<const Monster&>(*dead));
  }
}

void DungeonClearManager::CountDeath(const Monster& monster) {
  using enum EDungeonClearCondition;
  const EMonsterType type = monster.pStatus().MonsterType();
  if (_condition == BossKill && type == EMonsterType::Boss) ++_kill_cur_boss;
  if (!AllDie(monster)) return;
  _kill_cur = ++_kills_completed;
  const MonsterManager* records = MonsterManager::Instance();
  if (_condition == BossKill || !records) return;

  // The records also know those whose parts still live.
  const auto elites = static_cast<int32_t>(records->pKillInfos_Elite().size());
  _kill_cur = std::max(_kill_cur, static_cast<int32_t>(records->pKillInfos_Nor().size()) + elites);
  if (_condition == EliteKillRate || _condition == EliteKillCount)
    _kill_cur_elite = std::max(_kill_cur_elite + (type == EMonsterType::Elite), elites);
}

bool DungeonClearManager::AllDie(const Monster& monster) const {
  const auto* death = dynamic_cast<const MonsterState_Die*>(monster.GetCurrentState());
  if (IsGhost(monster) || (death && death->pIsDivide())) return false;
  if (!monster.pIsSummoned() && !monster.pIsBoss()) return true;
  const std::string& head = monster.pIsSummoned() ? monster.pSummonerUniqueKey() : monster.pClientID();
  return !IsAnyMonsterAlive([&](const Monster& other) {
    return &other != &monster && (other.pIsSummoned() ? other.pSummonerUniqueKey() : other.pClientID()) == head;
  });
}

bool DungeonClearManager::GetIsPerfect() const {
  using enum EDungeonClearCondition;
  const DungeonInfo& run = DungeonInfo::Instance();
  if (_condition == BossRaid1) return false;
  if (run._dungeonType == EDungeonType::BossRush || _condition == BossKill)
    return _kill_cur_boss >= CountOf(run._monsters_bosse);
  if (_condition == ExploringRate) return pRoom_Cur() >= RoomsOfMap();
  return _condition != Survive && _kill_cur >= CountOf(run._monsters);
}

bool DungeonClearManager::IsNeededForGoal(const MapRoom& room) const {
  using enum EDungeonClearCondition;
  if (GetIsSuccess() || _condition == Survive) return false;
  if (_condition == ExploringRate) return !_rooms.contains(room.pID());
  const bool wants_bosses = _condition == BossKill || _condition == BossRaid1;
  return std::ranges::any_of(room.pMonsters(), [&](const Monster* monster) {
    return !monster->IsGone() && (wants_bosses ? monster->pIsBoss() : !IsGhost(*monster));
  });
}

// ---- The raid ----

// It goes on for a hero who comes back into the boss's room.
void DungeonClearManager::StartRaidTimer() {
  if (!IsCallPending(kRaidTimer)) StartRoutine(CoRaidTimer(), kRaidTimer);
}

static bool IsHeroDown() {
  const DungeonManager* run = DungeonManager::Instance();
  return run && run->GetCurrentStateId() == EDungeonState::PlayerDead;
}

// The boss sheds a stone for each so much damage, at most three a second, and three more by the clock.
Task<> DungeonClearManager::CoRaidTimer() {
  constexpr int32_t kSeconds = 32, kMostAtOnce = 3;
  DungeonInfo& run = DungeonInfo::Instance();
  const double unit = Constants::RaidDamagePerStone.Get();
  int32_t seen = 0;
  double unpaid = 0;
  co_await Seconds(1);
  for (int32_t second = 0; second < kSeconds; ++second) {
    co_await RealSeconds(1);
    while (IsHeroDown()) co_await NextFrame();  // the clock stands, and the end is heard
    run._raid_timer = second;
    if (run._raid_total_damage != seen && unit > 0) {
      unpaid += run._raid_total_damage - static_cast<double>(std::exchange(seen, run._raid_total_damage));
      for (int32_t stone = 0; stone < kMostAtOnce && unpaid >= unit; ++stone, unpaid -= unit)
        DropRaidStone(0.5f * static_cast<float>(stone));
    }
    if (second % 10 == 5) DropRaidStone(0);
  }
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnClearDungeon());
}
