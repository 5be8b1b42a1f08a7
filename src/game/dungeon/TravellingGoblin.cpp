/*
 * Decides whether a goblin visits the run, and puts him into a room. The first is worked out from
 * the run's seed and the hero's record, without changing either. The second spawns him, looks for
 * the free cell nearest to the hero, and takes him back if there is none.
 */
#include "game/dungeon/TravellingGoblin.h"

#include "app/assets/ResourceManager.h"
#include "data/PlayedHero.h"
#include "data/lookups/NpcChat.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/map/objects/Props.h"
#include "game/party/Together.h"

using namespace engine;

bool TravellingGoblin::IsOnHisWay() {
  constexpr int32_t kRunsForAVisit = 8;
  const DungeonInfo& run = DungeonInfo::Instance();
  // The seed settles it, so asking again during a run gives the same answer: 16 brings him, 17
  // does not.
  return run._dungeonType == EDungeonType::Dungeon && run._randomSeed % kRunsForAVisit == 0 && !run.IsForBeginners() &&
         TheHero().tutorial_complete && !Together::IsOn();
}

// Finds the free cell that is nearest to x.
static std::optional<int32_t> FreeCellNear(float x, const MapRoom& room) {
  const auto way = [&](int32_t cell) { return std::abs(room.GetCellPos(cell).x - x); };
  const auto is_free = [&](int32_t cell) {
    const float middle = room.GetCellPos(cell).x;
    // A cell is taken only if its middle lies strictly inside a thing; one that merely touches the
    // middle leaves it free.
    return std::ranges::none_of(room.pMapObjects(), [&](const MapObject* thing) {
      return thing->pLeft() < middle && middle < thing->pRight();
    });
  };
  std::optional<int32_t> nearest;
  // Of two free cells equally far away the lower one wins, since a later one must be strictly
  // nearer.
  for (int32_t cell = 0; cell < room.pCellCount(); ++cell)
    if (is_free(cell) && (!nearest || way(cell) < way(*nearest))) nearest = cell;
  return nearest;
}

Task<bool> TravellingGoblin::CoTurnUpIn(Ref<MapRoom> room) {
  constexpr auto kKey = static_cast<int32_t>(EMapObjectKey::GoblinShop);
  const Spawned<MapObject> goblin = co_await MapObjectManager::Instance()->Spawn(kKey, 1);
  const Player* hero = Player::Instance();
  if (!goblin) co_return false;
  // Looked at after the spawn, because room and hero may have gone during the wait.
  const auto cell = room && hero ? FreeCellNear(hero->GetPosV2().x, *room) : std::nullopt;
  if (!cell) {
    // He has been spawned already, so he must be given back before failing.
    goblin->Despawn();
    co_return false;
  }
  goblin->SetMapRoomID_CellID(room->pID(), *cell);
  if (auto* keeper = dynamic_cast<AvailableInterativeMapObject*>(goblin.get())) keeper->SetUse(false);
  ResourceManager::Instance().SpawnInGameEffectWithoutReturn(prefab::Effect_Portal_Gold, goblin->object().Position());
  goblin->ShowChat(WalkLine(TheHero(), goblin->pType(), Engine::Current().random));
  co_return true;
}
