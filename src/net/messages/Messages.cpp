/*
 * Converts protobuf messages to and from bytes, and compares, hashes and prints them. MakePacket
 * puts the bytes from ToBytes into an envelope, and FromBytes is the way back.
 */
#include "net/messages/Messages.h"

#include <google/protobuf/util/json_util.h>

#include "engine/core/Log.h"
#include "net/messages/player_event.proto.txt.pb.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

namespace {

// The library writes a -0.0 that stands alone; peers take it for nothing, as they do 0.0.
void ClearNegativeZeros(Message& message) {
  const google::protobuf::Reflection& fields = *message.GetReflection();
  std::vector<const FieldDescriptor*> present;
  fields.ListFields(message, &present);
  // Only fields that are set are listed, so MutableMessage below does not create empty messages
  // that would then be sent.
  for (const FieldDescriptor* field : present) {
    // Repeated floats keep their -0.0, because leaving one out would shift those after it.
    if (field->cpp_type() == FieldDescriptor::CPPTYPE_FLOAT && !field->is_repeated()) {
      if (fields.GetFloat(message, field) == 0) fields.ClearField(&message, field);
    } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE && field->is_repeated()) {
      for (int i = 0; i < fields.FieldSize(message, field); ++i)
        ClearNegativeZeros(*fields.MutableRepeatedMessage(&message, field, i));
    } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
      ClearNegativeZeros(*fields.MutableMessage(&message, field));
    }
  }
}

}  // namespace

std::string ToBytes(const Message& message) {
  // Works on a copy, as the caller's message must keep its values.
  const std::unique_ptr<Message> copy(message.New());
  copy->CopyFrom(message);
  ClearNegativeZeros(*copy);
  return copy->SerializeAsString();
}

bool FromBytes(std::string_view bytes, Message& message) {
  // ParseFromArray takes an int, so a larger size is turned down before the cast. After a failed
  // parse the message may be partly filled.
  if (bytes.size() <= INT_MAX && message.ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) return true;
  engine::LogWarning("messages", std::to_string(bytes.size()) + " bytes are no " + message.GetTypeName());
  return false;
}

PlayerEvent::EventPacket MakePacket(PacketEventEnum cmd, const Message& payload) {
  PlayerEvent::EventPacket packet;
  packet.set_cmd(static_cast<int32_t>(cmd));
  packet.set_data(ToBytes(payload));
  return packet;
}

bool SameMessage(const Message& a, const Message& b) {
  // The types are compared too, because two empty messages of different types both give no bytes.
  return a.GetDescriptor() == b.GetDescriptor() && a.SerializeAsString() == b.SerializeAsString();
}

size_t HashMessage(const Message& message) { return std::hash<std::string>{}(message.SerializeAsString()); }

std::string ToLogText(const Message& message) {
  std::string text;
  const auto status = google::protobuf::util::MessageToJsonString(message, &text);
  return status.ok() ? text : message.ShortDebugString();
}
