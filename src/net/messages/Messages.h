#pragma once

#include "net/messages/PacketEventEnum.h"

namespace google::protobuf {
class Message;
}
namespace PlayerEvent {
class EventPacket;
}

// What the generated message classes of "net/messages/player_event.proto.txt.pb.h" lack.

// The bytes as peers expect them: a number that equals 0 is left out, -0.0 too.
std::string ToBytes(const google::protobuf::Message& message);

// Fills `message` from bytes that came from outside. Rubbish gives false and a line in the log.
bool FromBytes(std::string_view bytes, google::protobuf::Message& message);

template <class T>
std::optional<T> FromBytes(std::string_view bytes) {
  T message;
  if (!FromBytes(bytes, message)) return std::nullopt;
  return message;
}

// Puts a payload into its envelope.
PlayerEvent::EventPacket MakePacket(PacketEventEnum cmd, const google::protobuf::Message& payload);

// Equal in every field, the unknown ones included. Floats count by their bits: a NaN equals itself, 0.0 is
// not -0.0.
bool SameMessage(const google::protobuf::Message& a, const google::protobuf::Message& b);
// Equal messages have equal hashes.
size_t HashMessage(const google::protobuf::Message& message);

// One line of JSON for the log.
std::string ToLogText(const google::protobuf::Message& message);
