/*
 * Keeps a room and an x in the device's preferences, under keys made from the selected hero's
 * region and unique id.
 */
#include "game/village/VillagePlace.h"

#include "data/PlayedHero.h"
#include "engine/storage/Preferences.h"
#include "engine/value/TextFormat.h"
#include "records/Player.h"

namespace {

constexpr std::string_view kRoomKey = "RoomID_InVillage_{0}_{1}", kXKey = "pPositionX_InVillage_{0}_{1}";

engine::Preferences& PlaceStore() { return engine::Engine::Current().Get<engine::Preferences>(); }

// Region 10000 and id abc give RoomID_InVillage_10000_abc. Without a hero, a region of 0 and an
// empty id fill the key.
std::string OfSelectedHero(std::string_view key) {
  auto* hero = HeroOrNull();
  return hero ? engine::Format(key, hero->region, hero->unique_id) : engine::Format(key, 0, "");
}

}  // namespace

int32_t VillagePlace::Room() { return PlaceStore().GetInt(OfSelectedHero(kRoomKey)); }
float VillagePlace::X(float otherwise) { return PlaceStore().GetFloat(OfSelectedHero(kXKey), otherwise); }
void VillagePlace::SaveRoom(int32_t room) { PlaceStore().SetInt(OfSelectedHero(kRoomKey), room); }

// Both values go under the same hero and region, so they belong together when read back.
void VillagePlace::Save(int32_t room, float x) {
  SaveRoom(room);
  PlaceStore().SetFloat(OfSelectedHero(kXKey), x);
}
