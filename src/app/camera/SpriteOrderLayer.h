#pragma once

// On which layer things of the game are drawn: the higher ones cover the lower ones.
class SpriteOrderLayer {
 public:
  static constexpr int32_t Default = 0;
  static constexpr int32_t Map = 1;
  static constexpr int32_t MapObject = 3;
  static constexpr int32_t Particle_In_MapObject = 4;
  static constexpr int32_t Door = 5;
  static constexpr int32_t Obstacle = 6;
  static constexpr int32_t Others_Pet = 7;
  static constexpr int32_t My_Pet = 8;
  static constexpr int32_t Monster = 9;
  static constexpr int32_t NetPlayer = 15;
  static constexpr int32_t VillagePlayer = 15;
  static constexpr int32_t Player = 25;
  static constexpr int32_t DropItem = 28;
  static constexpr int32_t Front_MapObject = 29;
  static constexpr int32_t ParticleInGame = 30;
  static constexpr int32_t UseItemEffect = 31;
  static constexpr int32_t Lantern = 32;

  // Gives the layers the names "Depth1" to "Depth32", for layouts.
  static void NameLayers();

  // A sorting order for the next one: it covers all before it.
  static int32_t ParticleOrder() { return ++_particle_order; }
  static int32_t DropItemOrder() { return ++_dropitem_order; }

 private:
  static inline int32_t _particle_order = 0, _dropitem_order = 0;
};
