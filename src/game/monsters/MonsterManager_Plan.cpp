/*
 * Plans which room each monster of the run gets and where it stands there. SetSpawnInfos sets the
 * boss room apart, shuffles normal and elite monsters together and deals them out; AddSpawnInfo
 * writes the entries into DungeonSpawnInfo, from which the spawning reads them.
 * CorrectPositionOnObstacle works on those entries, so it needs a finished plan.
 */
#include "app/assets/ResourceManager.h"
#include "core/UtilsChance.h"
#include "engine/value/Numbers.h"
#include "game/monsters/MonsterManager.h"
#include "game/party/Together.h"
#include "tables/World.h"

using namespace engine;

namespace {

using RoomOfPlan = DungeonSpawnInfo::RoomInfo;

// Gives each of `count` monsters the index of its room: in turn from the last, and never the first, where the hero
// comes in, unless there is no other.
std::vector<int32_t> DealToRooms(int32_t count, int32_t rooms, bool shuffle, Random& random) {
  std::vector<int32_t> dealt;
  // With 4 rooms, 5 monsters get 3, 2, 1, 3, 2. A single room takes them all as index 0. Without
  // rooms the index would be -1, so the caller must then pass no monsters.
  for (int32_t i = 0; i < count; ++i) dealt.push_back(rooms - 1 - i % std::max(rooms - 1, 1));
  if (!shuffle || rooms < 2) return dealt;
  // Ten monsters get 3 to 5 moves, as the upper end is left out. A move may draw the same monster
  // again or the room it is already in.
  for (int32_t moves = random.Range(count / 3, 2 * (count / 3)); moves > 0; --moves) {
    const int32_t monster = random.Range(0, count);
    dealt[monster] = random.Range(1, rooms);
  }
  return dealt;
}

// Where a body comes to stand beside an obstacle: on the side that is drawn, unless the room ends there.
float BesideObstacle(const RoomOfPlan& room, const Rect& body, float left, float right, Random& random) {
  // The body is measured from the monster's own position. With a body from -0.2 to 0.3 and an
  // obstacle from 4 to 5, it stands at 3.7 on the left or 5.2 on the right, just touching.
  const float at_left = left - body.Right(), at_right = right - body.x;
  if (random.Range(0, 2) == 1) return at_left + body.x < room.pLeft() ? at_right : at_left;
  return at_right + body.Right() > room.pRight() ? at_left : at_right;
}

// Takes the room's id and an index, not pointers, because the plan can change while the resources
// load.
Task<> CorrectPlannedMonster(Ref<MonsterManager> manager, int32_t roomID, size_t index, prefab look, prefab obstacle) {
  ResourceManager& resources = ResourceManager::Instance();
  const Vec2 scale = co_await resources.GetScale(look);
  const Rect body = Utils::GetBox(co_await resources.GetCollider(look, "Body"), scale);
  const BoxCollider* collider = co_await resources.GetCollider(obstacle, "Body");

  // The plan may be another by now.
  RoomOfPlan* room = DungeonSpawnInfo::Instance().GetRoom(roomID);
  if (!collider || !room || !room->_obstacle || index >= room->_monsters.size()) co_return;
  const Rect box = Utils::GetBox(collider, scale);
  const float middle = room->GetCellPos(room->_obstacle->_cellID).x;
  const float left = middle + box.x, right = middle + box.Right();
  float& x = room->_monsters[index]._x;
  if (x + body.Right() >= left && x + body.x <= right)
    x = BesideObstacle(*room, body, left, right, manager->engine().random);
}

}  // namespace

void MonsterManager::SetSpawnInfos(bool shuffle) {
  const DungeonInfo& run = DungeonInfo::Instance();
  Random& random = engine().random;
  std::vector<RoomOfPlan*> rooms;
  RoomOfPlan* boss_room = nullptr;
  for (RoomOfPlan& room : DungeonSpawnInfo::Instance()._rooms) {
    // Only the first boss room is set apart; further ones are filled like ordinary rooms.
    if (room._isBossRoom && !boss_room)
      boss_room = &room;
    else
      rooms.push_back(&room);
  }

  DungeonInfo::Monsters monsters = run._monsters_normal;
  monsters.insert(monsters.end(), run._monsters_elite.begin(), run._monsters_elite.end());
  // Without an ordinary room there is no index to deal, and the lookup below would run out of
  // range.
  if (rooms.empty()) monsters.clear();
  // The deal goes by position in the list, so this is what mixes the monsters even when `shuffle`
  // is false.
  Utils::Shuffle(monsters);
  const auto dealt =
      DealToRooms(static_cast<int32_t>(monsters.size()), static_cast<int32_t>(rooms.size()), shuffle, random);
  const float delay = run._monsterFirstSpawnDelay + (run._monDelaySpawnMode ? 0.5f : 0);
  for (size_t i = 0; i < monsters.size(); ++i) {
    const int32_t sector = run._dungeonEndType == EDungeonEndType::Endress ? random.Range(1, 3) : 0;
    AddSpawnInfo(*rooms[dealt[i]], *monsters[i], delay, sector);
  }
  if (boss_room)
    for (const auto& boss : run._monsters_bosse) AddSpawnInfo(*boss_room, *boss, 0, 0);
}

// The sectors 0 to 2 begin at three, six and nine tenths of the room.
void MonsterManager::AddSpawnInfo(RoomOfPlan& room, const DungeonInfo::MonsterInfo& info, float delay, int32_t sector) {
  Random& random = engine().random;
  // Spawning draws its ids from the same counter: after 20 planned from 0, the next spawn gets 21
  // unless pNewMonsterID sets it back.
  ++_newMonsterID;
  const int32_t direction = random.Range(0, 2) == 1 ? 1 : -1;
  // Sector 1 gives 0.6 to 0.65. In a room from 0 to 11 the part 0.6 lies at 6.5, since half a unit
  // is kept free at both ends.
  const float part = 0.3f * static_cast<float>(sector + 1) + random.Range(0.0f, 0.05f);
  const double members = Together::IsOn() ? static_cast<double>(Together::Room().pMembers().size()) : 1;
  const int32_t hp = MonsterHpInRun(*info._tableInfo, info._questId != 0 ? StrengthOfLevel(info._level) : 1);
  room._monsters.push_back({._uid = info._uid,
                            ._key = info._tableInfo->_key,
                            ._hp = ToInt32(hp * members),
                            ._roomID = room._id,
                            ._x = std::lerp(room.pLeft() + 0.5f, room.pRight() - 0.5f, part),
                            ._direction = direction,
                            ._delay = delay});
}

// Returns while the corrections may still be loading. CoSpawnMonsters copies the plan when it
// starts, so a correction that ends later no longer moves its monster.
void MonsterManager::CorrectPositionOnObstacle() {
  for (const RoomOfPlan& room : DungeonSpawnInfo::Instance()._rooms) {
    const auto* obstacle = room._obstacle ? Table_MapObject::GetItem(room._obstacle->_key) : nullptr;
    for (size_t i = 0; obstacle && i < room._monsters.size(); ++i)
      if (const auto* row = Table_Character_Monster::GetItem(room._monsters[i]._key))
        Detach(CorrectPlannedMonster(this, room._id, i, row->_res, obstacle->_resource));
  }
}
