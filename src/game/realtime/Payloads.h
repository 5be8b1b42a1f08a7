#pragma once
#include "core/text/OthersWords.h"
#include "data/PlayedHero.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "records/Player.h"

// What the senders and receivers of events share; only the sources of this folder include it.

// The hero being played; none before one is chosen.
inline int32_t OwnId() { return HeroOrNull() ? TheHero().id : 0; }

inline PlayerEvent::IntValues Numbers(std::initializer_list<int32_t> numbers) {
  PlayerEvent::IntValues list;
  for (const int32_t number : numbers) list.add_values(number);
  return list;
}

inline PlayerEvent::StringValues Texts(std::initializer_list<std::string> texts) {
  PlayerEvent::StringValues list;
  for (const std::string& text : texts) list.add_values(text);
  return list;
}

inline void Put(PlayerEvent::Vector3& to, engine::Vec3 position) {
  to.set_x(position.x);
  to.set_y(position.y);
  to.set_z(position.z);
}
