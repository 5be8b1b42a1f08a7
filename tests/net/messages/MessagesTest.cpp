/*
 * Pins down the protobuf messages as they go over the wire. ListFields describes the compiled
 * messages for comparison with a list on disk, and Written and Hex turn a freshly filled message
 * into text for comparison with exact bytes. The remaining tests cover unknown fields, refused
 * input, and comparing and hashing.
 */
#include <fstream>
#include <google/protobuf/descriptor.h>
#include <set>
#include <sstream>

#include "engine/core/Log.h"
#include "net/messages/Messages.h"
#include "net/messages/login_proof.pb.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "net/messages/socketCluster.pb.h"

using namespace std::literals;

namespace {

using google::protobuf::Descriptor;

// Adds a line such as "PlayerEvent.Monsters.monsters = 1: repeated PlayerEvent.Monster" for each field.
void ListFields(const Descriptor& message, std::set<std::string>& lines) {
  for (int32_t i = 0; i < message.field_count(); ++i) {
    const google::protobuf::FieldDescriptor& field = *message.field(i);
    std::ostringstream line;
    line << field.full_name() << " = " << field.number() << ": " << (field.is_repeated() ? "repeated " : "");
    // message_type() is null unless the field holds a message, so scalars and enums are listed by
    // the name of their kind.
    field.message_type() ? line << field.message_type()->full_name() : line << field.type_name();
    lines.insert(line.str());
  }
  for (int32_t i = 0; i < message.nested_type_count(); ++i) ListFields(*message.nested_type(i), lines);
}

std::string Hex(std::string_view bytes) {
  std::string hex;
  // The unsigned char matters: as a signed char, a byte from 0x80 up would give a negative index.
  for (unsigned char byte : bytes) hex += {"0123456789ABCDEF"[byte >> 4], "0123456789ABCDEF"[byte & 15]};
  return hex;
}

template <class T, class Fill>
std::string Written(Fill fill) {
  T message;
  fill(message);
  return Hex(ToBytes(message));
}

}  // namespace

// Peers of other versions know a field by its number and type. The list tells what they know.
TEST(Messages, FieldsStayAsOtherVersionsKnowThem) {
  std::set<std::string> known, present;
  // The path is relative, so the tests have to run from the folder that contains it. If the file
  // can't be opened, known stays empty and every present field is reported.
  std::ifstream list("tests/net/messages/fields");
  for (std::string line; std::getline(list, line);) known.insert(line);
  // One message leads to its file descriptor, and through that to all messages of the same file.
  for (const Descriptor* any : {PlayerEvent::Chat::descriptor(), PlayerEvent::LoginProof::descriptor(),
                                socketcluster::builtins::Ack::descriptor()})
    for (int32_t i = 0; i < any->file()->message_type_count(); ++i) ListFields(*any->file()->message_type(i), present);
  for (const std::string& line : known)
    EXPECT_TRUE(present.contains(line)) << "Other versions still send and read this: " << line;
  for (const std::string& line : present)
    EXPECT_TRUE(known.contains(line)) << "If it is new, add it to tests/net/messages/fields: " << line;
}

TEST(Messages, AreWrittenByteForByte) {
  using namespace PlayerEvent;
  // 0A is field 1 with a length, 03 the length, and D209 the varint of 1234: 0x52 + 9 * 128.
  EXPECT_EQ(Written<IntValues>([](auto& m) { m.add_values(7), m.add_values(1234); }), "0A0307D209");
  EXPECT_EQ(Written<FloatValues>([](auto& m) { m.add_values(-0.0f); }), "0A0400000080");
  EXPECT_EQ(Written<PlayerInfo>([](auto& m) { m.mutable_options(); }), "5A00");
  EXPECT_EQ(Written<ItemInfo>([](auto& m) { m.set_fixedstatus(5), m.set_maker("ab"); }), "B00105BA01026162");
  // A negative int32 is extended to 64 bits and takes ten bytes.
  EXPECT_EQ(Written<HitResult>([](auto& m) { m.set_damage(-1); }), "38FFFFFFFFFFFFFFFFFF01");
  // Minus zero in a singular field is left out like zero, but the message around it is still
  // written with length 0. The repeated float above keeps its sign bit.
  EXPECT_EQ(Written<HitResult>([](auto& m) { m.mutable_caster_pos()->set_x(-0.0f); }), "B20100");
  EXPECT_EQ(Written<Monsters>([](auto& m) { m.add_monsters()->set_x(-0.0f); }), "0A00");
  EXPECT_EQ(Hex(ToBytes(MakePacket(PacketEventEnum::MonsterClear, IntValues()))), "088A27");
  EXPECT_EQ(Written<socketcluster::builtins::SetAuthToken>([](auto& m) { m.mutable_data()->set_token("a"); }),
            "12030A0161");
}

TEST(Messages, KeepWhatANewerPeerAdded) {
  // A006 is the tag of field 100, which EventPacket doesn't know, with the value 5. It must
  // survive rewriting and counts in the comparison.
  const auto packet = FromBytes<PlayerEvent::EventPacket>("\x08\x01\xA0\x06\x05"sv);
  ASSERT_TRUE(packet);
  EXPECT_EQ(packet->cmd(), 1);
  EXPECT_EQ(Hex(ToBytes(*packet)), "0801A00605");
  PlayerEvent::EventPacket plain;
  plain.set_cmd(1);
  EXPECT_FALSE(SameMessage(*packet, plain));
}

TEST(Messages, RubbishIsRefusedAndLogged) {
  engine::LogCapture log;
  // A length beyond the end, text that is not UTF-8, and a field number of 0. The sv suffix keeps
  // the zero byte in the last one.
  for (std::string_view bytes : {"\x0A\x05\x01"sv, "\x0A\x02\xFF\xFE"sv, "\x02\x00"sv})
    EXPECT_FALSE(FromBytes<PlayerEvent::StringValues>(bytes)) << Hex(bytes);
  EXPECT_TRUE(log.Contains("3 bytes are no PlayerEvent.StringValues"));
}

TEST(Messages, CompareByBits) {
  PlayerEvent::Monster zero, negative, nan;
  negative.set_x(-0.0f);
  nan.set_x(NAN);
  // The float operator == would give the opposite results: 0 equals -0 and NaN differs from
  // itself.
  EXPECT_FALSE(SameMessage(zero, negative));
  EXPECT_TRUE(SameMessage(nan, PlayerEvent::Monster(nan)));
  EXPECT_EQ(HashMessage(nan), HashMessage(PlayerEvent::Monster(nan)));
  zero.set_monster_id(3);
  EXPECT_EQ(ToLogText(zero), R"({"monsterId":3})");
}
