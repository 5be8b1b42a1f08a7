/*
 * Drives the hero, its pet and the monsters at three speeds while the hero walks in a shared
 * place. TakeHero must come first, because the ticks do nothing without a hero. The slowest tick
 * also looks for somebody to call after the hero, and a routine shows the line.
 */
#include "game/village/WalkingState.h"

#include "data/PlayedHero.h"
#include "data/lookups/NpcChat.h"
#include "game/field_pvp/field/FieldStageManager.h"
#include "game/hero/Player.h"
#include "game/hero/pets/PetManager.h"
#include "game/items/ItemCoolTimeManager.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/monsters/RegionMonsterManager.h"
#include "game/village/RegionManager.h"
#include "records/Player.h"

// Needs a selected hero. Its level is noted so that the first slow tick sees no change.
template <class EState>
void WalkingState<EState>::TakeHero() {
  _me = Player::Instance();
  _player_level = TheHero().stat->level;
}

template <class EState>
bool WalkingState<EState>::IsPlaying() const {
  return _me && HeroOrNull();
}

template <class EState>
MapObject* WalkingState<EState>::ObjectAtHero() const {
  const MapRoom* room = _me->FindRoom();
  return room ? room->GetCollisionMapObj_WithPlayer() : nullptr;
}

// ---- Ticks ----

template <class EState>
void WalkingState<EState>::Tick() {
  if (!IsPlaying()) return;
  _me->Tick();
  ItemCoolTimeManager::Instance()->Tick(1);
  PetManager::Instance()->Tick();
  RegionMonsterManager::Instance()->Tick();
}

template <class EState>
void WalkingState<EState>::Tick_Slow() {
  if (!IsPlaying()) return;
  _me->Tick_Slow();
  PetManager::Instance()->Tick_Slow();
}

template <class EState>
void WalkingState<EState>::Tick_VerySlow() {
  if (!IsPlaying()) return;
  MapObjectManager::Instance()->CountDownSounds(1);
  // The exchange stores the new level and gives back the old one, so the name is redrawn only
  // after a change, as from 9 to 10.
  if (std::exchange(_player_level, TheHero().stat->level) != TheHero().stat->level) _me->RefreshNameText();
  SharedPlaceManager::CheckPetExpiry();
  _me->Tick_VerySlow();
  PetManager::Instance()->Tick_VerySlow();
  RegionMonsterManager::Instance()->Tick_VerySlow();
  ShowNPCChatWhenWalk();
}

// ---- Villagers call after the hero ----

template <class EState>
void WalkingState<EState>::ShowNPCChatWhenWalk() {
  constexpr double kSecondsBetweenCalls = 3;
  MapObject* npc = WhoCalls();
  if (!npc || npc->pType() == EMapObjectType::None || _me->CurAnimType() != ECharacterAnimType::Walk) return;
  // A call at second 10 bars the next until after second 13.
  if (_last_map_object_chat_time >= this->engine().clock.real_time) return;
  _last_map_object_chat_time = this->engine().clock.real_time + kSecondsBetweenCalls;
  this->StopRoutine("walk chat");
  this->StartRoutine(CoShowNPCChatWhenWalk(npc), "walk chat");
}

template <class EState>
engine::Task<> WalkingState<EState>::CoShowNPCChatWhenWalk(engine::Ref<MapObject> npc) {
  const std::string line = WalkLine(TheHero(), npc->pType(), this->engine().random);
  if (!line.empty()) co_await npc->ShowChat(line);
  // Either may be gone after the wait, or the hero may have left the room.
  if (npc && _me && npc->pRoomID() != _me->pRoomID()) npc->HideChat();
}

// The bodies stand here and not in the header, so each state type must be named.
template class WalkingState<ERegionState>;
template class WalkingState<EFieldStageState>;
