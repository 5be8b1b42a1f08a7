/*
 * Turns the loosely typed values of a room's message into checked C++ values. Every reader starts
 * at `At`, which demands that the key is present, and then narrows the value step by step:
 * `Number` feeds `Int`, and `Int` feeds `Amount` and `Room`. The first check that fails throws
 * `Malformed` with the key in its text.
 */
#include "game/party/messages/RoomEntry.h"

#include "engine/value/Numbers.h"
#include "engine/value/TextFormat.h"
#include "game/map/Map.h"

using namespace engine;

namespace NetRooms {

static void Require(bool is_met, std::string_view key, std::string_view otherwise) {
  if (!is_met) throw RoomEntry::Malformed(Format("\"{0}\" {1}", key, otherwise));
}

// Text counts as a truth value only in the exact spellings "True" and "False"; other text must
// parse as a decimal.
std::optional<double> NumberOf(const Value& value) {
  if (const bool* truth = value.Bool()) return *truth;
  const std::string* text = value.Text();
  if (text && (*text == "True" || *text == "False")) return *text == "True";
  const std::optional<double> number = text ? ParseDouble(*text) : value.Number();
  return number && std::isfinite(*number) ? number : std::nullopt;
}

const Value& RoomEntry::At(std::string_view key) const {
  const Value* value = _map.Find(key);
  Require(value && !value->IsNothing(), key, "is missing");
  return *value;
}

double RoomEntry::Number(std::string_view key) const {
  const std::optional<double> number = NumberOf(At(key));
  Require(number.has_value(), key, "is no number");
  return *number;
}

// 2.5 gives 2 and 3.5 gives 4, while 3000000000 cannot equal any `int32_t` and throws.
int32_t RoomEntry::Int(std::string_view key) const {
  const double whole = RoundToEven(Number(key));
  Require(whole == ToInt32(whole), key, "is too large");
  return ToInt32(whole);
}

int32_t RoomEntry::Amount(std::string_view key) const {
  const int32_t amount = Int(key);
  Require(amount >= 0, key, "is negative");
  return amount;
}

float RoomEntry::Float(std::string_view key) const {
  const double number = Number(key);
  // Checked before the cast, because converting a double beyond the float range is undefined.
  Require(std::abs(number) <= std::numeric_limits<float>::max(), key, "is too large");
  return static_cast<float>(number);
}

std::string RoomEntry::Text(std::string_view key) const {
  const Value& value = At(key);
  Require(!value.List() && !value.Map() && !value.Bytes(), key, "is no text");
  return value.ToText();
}

const ValueList& RoomEntry::List(std::string_view key) const {
  const ValueList* list = At(key).List();
  Require(list, key, "is no list");
  return *list;
}

// The result refers to the nested map without copying it, so it must not outlive the message.
RoomEntry RoomEntry::Map(std::string_view key) const {
  const ValueMap* map = At(key).Map();
  Require(map, key, "is no map");
  return RoomEntry(*map);
}

MapRoom& RoomEntry::Room(std::string_view key) const {
  // `::Map` is the game's map; plain `Map` would name the method here.
  MapRoom* room = ::Map::Instance() ? ::Map::Instance()->FindRoom(Int(key)) : nullptr;
  Require(room, key, "names no room");
  return *room;
}

}  // namespace NetRooms
