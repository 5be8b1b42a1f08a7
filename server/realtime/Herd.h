#pragma once
#include "engine/core/Random.h"

namespace google::protobuf {
class Message;
}
namespace PlayerEvent {
class Monster;
class Monsters;
}  // namespace PlayerEvent
enum class PacketEventEnum : int32_t;

namespace server {

// The monsters that all players of one region's channel share. They wander, strike whoever stands near, fall to the
// blows that players report, and come back after a while.
class Herd {
 public:
  using Tell = std::function<void(PacketEventEnum, const google::protobuf::Message&)>;  // to the whole channel

  // One of each key that the tables know.
  Herd(const std::vector<int32_t>& keys, engine::Random& random, Tell tell);

  void ListLiving(PlayerEvent::Monsters& list) const;
  // Notes where a hero stands under the open sky; none: it has gone.
  void Place(int32_t hero, std::optional<float> x);
  bool IsAlive(int32_t monster_id) const;
  // Whether there are monsters, and the hero stands where they can strike it.
  bool CanReach(int32_t hero) const { return !_beasts.empty() && _heroes.contains(hero); }
  void Strike(int32_t monster_id, int32_t damage);
  void Tick(float seconds);

 private:
  struct Beast {
    int32_t id, key, hp;
    float x = 0;
    float rests = 0;  // seconds until it does something, or is back
  };
  static void Describe(const Beast& beast, PlayerEvent::Monster& monster);
  void Act(Beast& beast);
  void Attack(const Beast& beast, int32_t hero);
  float SomePlace();

  engine::Random& _random;
  Tell _tell;
  std::vector<Beast> _beasts;
  std::map<int32_t, float> _heroes;
};

}  // namespace server
