/*
 * Gives a pile a separate body that blocks and takes blows, and lays out and fades a strip of
 * floor drawings. The pile keeps only a link to its body, so it must pass on its room, its
 * position and its end.
 */
#include "game/map/objects/Obstacle.h"

#include "engine/graphics/SpriteRenderer.h"
#include "engine/tween/Moves.h"
#include "game/combat/areas/ColliderEntityManager.h"
#include "game/combat/areas/ColliderEntity_Obstacle_Shovel.h"
#include "game/map/MapRoom.h"

using namespace engine;

// ---- Obstacle ----

void Obstacle::CreateColliderEntity(int32_t hp) {
  ColliderEntityManager* areas = ColliderEntityManager::Instance();
  if (!areas || !_tableInfo) return;
  _obstacle = &areas->Spawn<ColliderEntity_Obstacle_Shovel>(EEntityType::MapObject);
  _obstacle->Init(this, hp, std::exchange(_gbjResource, nullptr).get(), _tableInfo->_sound_interaction_start);
}

void Obstacle::SetMapRoomID_CellID(int32_t roomID, int32_t cellID) {
  MapObject::SetMapRoomID_CellID(roomID, cellID);
  if (!_obstacle) return;
  _obstacle->SetMapRoom(roomID);
  _obstacle->object().SetPosition(object().Position());
}

void Obstacle::Despawn() {
  // Empties the link before the base despawns; the body is then ended through the local pointer,
  // and only if it is still spawned.
  ColliderEntity_Obstacle_Shovel* body = std::exchange(_obstacle, nullptr).get();
  MapObject::Despawn();
  if (body && body->pIsSpawned()) body->Despawn();
}

// ---- FloorTrap ----

void FloorTrap::OnLookLoaded() {
  if (!_gbjResource) return;
  int32_t cell = 0;
  for (SpriteRenderer* sprite : _gbjResource->GetComponentsInChildren<SpriteRenderer>(true)) {
    sprite->object().SetActive(cell < pCellSize());
    // Centres the strip: with 3 cells the drawings stand at -3, -1 and 1 half widths.
    sprite->object().SetLocalPosition({static_cast<float>(2 * cell - pCellSize()) * MapRoom::CELL_HALF_WIDTH, 0});
    ++cell;
  }
}

void FloorTrap::Despawn() {
  constexpr float kFadeSeconds = 1;
  // A second call during the fade changes nothing, so the timer is not started again.
  if (IsCallPending("vanish")) return;
  if (_gbjResource)
    for (SpriteRenderer* sprite : _gbjResource->GetComponentsInChildren<SpriteRenderer>())
      FadeTo(*sprite, 0, kFadeSeconds);
  CallLater("vanish", kFadeSeconds, [this] { DespawnAtOnce(); });
}
