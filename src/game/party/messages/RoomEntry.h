#pragma once
#include "engine/value/Value.h"

class MapRoom;

namespace NetRooms {

// Reads a number, its decimal text, or a truth value as 0 or 1. None for anything else, and for what is not finite.
std::optional<double> NumberOf(const engine::Value& value);

// One map of a room's message, which another player's client has written. A reading that fails throws `Malformed`, and
// the message's parser then skips the entry: so read all that is needed first, and act afterwards.
class RoomEntry {
 public:
  struct Malformed : std::runtime_error {
    using runtime_error::runtime_error;
  };

  explicit RoomEntry(const engine::ValueMap& map) : _map(map) {}
  const engine::ValueMap& Whole() const { return _map; }

  // Rounds a fraction to the nearest whole number, halves to the even one.
  int32_t Int(std::string_view key) const;
  template <class E>
  E As(std::string_view key) const {
    return static_cast<E>(Int(key));
  }
  // Reads a whole number that must not be negative.
  int32_t Amount(std::string_view key) const;
  float Float(std::string_view key) const;
  bool Bool(std::string_view key) const { return Number(key) != 0; }
  std::string Text(std::string_view key) const;
  const engine::ValueList& List(std::string_view key) const;
  RoomEntry Map(std::string_view key) const;
  // Finds the room of the map that has this id.
  MapRoom& Room(std::string_view key) const;

 private:
  const engine::Value& At(std::string_view key) const;
  double Number(std::string_view key) const;

  const engine::ValueMap& _map;
};

}  // namespace NetRooms
