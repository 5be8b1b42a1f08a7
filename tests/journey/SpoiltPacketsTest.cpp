/*
 * Sends randomly damaged packets to the realtime parsers of a running headless game and checks
 * that the village survives them. Each round builds sound messages anew, has the vandal damage a
 * copy of one for every command code, and hands the packet to three parsers. Before each packet a
 * stranger is added to the village, or taken out of it, so that the packet meets an avatar in the
 * wanted state. The game draws a frame after each payload, and after each round the avatars must
 * still stand at sensible places.
 */
#include "engine/core/Random.h"
#include "game/realtime/Events.h"
#include "game/realtime/Payloads.h"
#include "game/realtime/QvClient.h"
#include "game/village/RegionManager.h"
#include "game/village/SCNetPlayer.h"
#include "game/village/SCNetPlayerManager.h"
#include "journey/Journey.h"
#include "journey/Journeys.h"
#include "net/messages/Messages.h"

namespace {

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

// The id of the one other player in the village; messages, lists and random numbers use it so that
// many packets hit an avatar that exists.
constexpr int32_t kStranger = 77;

// Spoils messages: with numbers at their limits or of the wrong table, long lists, markup and stray bytes.
class Vandal {
 public:
  // Works on a copy, so the caller's message stays sound for its other codes. Damage comes in two
  // layers: first the fields, which still gives a readable message, then at times the bytes
  // themselves, which may not parse.
  std::string Spoil(const Message& sound) {
    const std::unique_ptr<Message> message(sound.New());
    message->CopyFrom(sound);
    SpoilFields(*message);
    std::string bytes = message->SerializeAsString();
    // A message with nothing set can serialize to no bytes at all, and then there is no place to
    // draw.
    if (!bytes.empty() && OneIn(8)) bytes[_random.Below(bytes.size())] = static_cast<char>(_random.Below(256));
    if (OneIn(16)) bytes.resize(bytes.size() / 2);
    return bytes;
  }

 private:
  bool OneIn(uint64_t count) { return _random.Below(count) == 0; }
  template <class T>
  T OneOf(std::initializer_list<T> values) {
    // Every entry has the same chance, so a value that is listed several times comes up more
    // often.
    return std::data(values)[_random.Below(values.size())];
  }

  // Three of the twenty entries are the stranger, so an id hits the avatar in 15 percent of the
  // draws; the others are ids of several ranges and the limits of the type.
  int32_t Number() {
    return OneOf<int32_t>({kStranger, kStranger, kStranger, OwnId(), 0,    1,     2,     3,     10,        -1,
                           15,        1003,      2001,      7015,    7016, 10001, 11700, 16010, INT32_MAX, INT32_MIN});
  }
  float Fraction() { return OneOf<float>({0, 3, -5, 1e30f, -INFINITY, NAN}); }
  std::string Text() {
    return OneOf<std::string>(
        {"", "get", "reinforce", "change_grade", "<size=9999>{0}{9:N99}", "\n\n달빛", std::string(5000, 'W')});
  }

  // A field that is set is spoilt once in four times, an unset one every other time. So a player
  // id set beforehand stays untouched in three of four packets, and most of those get as far as
  // the avatar.
  void SpoilFields(Message& message) {
    for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
      const FieldDescriptor* field = message.GetDescriptor()->field(i);
      // Has to be asked first: reflection allows HasField only for fields that are not repeated.
      if (field->is_repeated())
        SpoilList(message, field);
      else if (OneIn(message.GetReflection()->HasField(message, field) ? 4 : 2))
        SpoilField(message, field);
    }
  }

  void SpoilField(Message& message, const FieldDescriptor* field) {
    const auto& fields = *message.GetReflection();
    switch (field->cpp_type()) {
      case FieldDescriptor::CPPTYPE_INT32: return fields.SetInt32(&message, field, Number());
      case FieldDescriptor::CPPTYPE_INT64:
        return fields.SetInt64(&message, field, OneOf<int64_t>({-1, INT64_MAX, INT64_MIN}));
      case FieldDescriptor::CPPTYPE_FLOAT: return fields.SetFloat(&message, field, Fraction());
      case FieldDescriptor::CPPTYPE_BOOL: return fields.SetBool(&message, field, OneIn(2));
      case FieldDescriptor::CPPTYPE_STRING: return fields.SetString(&message, field, Text());
      // Takes whatever is left to be a message, and creates it if it was unset. A field of another
      // scalar type, such as a double or an enum, needs a case of its own above, for
      // MutableMessage accepts message fields only.
      default: return SpoilFields(*fields.MutableMessage(&message, field));
    }
  }

  void SpoilList(Message& message, const FieldDescriptor* field) {
    const auto& fields = *message.GetReflection();
    // Half of the draws add three entries and one in eight adds 40. They are appended, so a list
    // of two may end up with 42.
    for (int32_t more = OneOf<int32_t>({0, 1, 2, 3, 3, 3, 3, 40}); more > 0; --more) {
      if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT32) fields.AddInt32(&message, field, Number());
      if (field->cpp_type() == FieldDescriptor::CPPTYPE_STRING) fields.AddString(&message, field, Text());
      if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) fields.AddMessage(&message, field);
    }
    if (field->cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) return;
    // New messages were added empty; this pass fills them and also spoils those that were there
    // before.
    for (int i = 0; i < fields.FieldSize(message, field); ++i)
      SpoilFields(*fields.MutableRepeatedMessage(&message, field, i));
  }

  engine::Random _random;
};

// The message that a command carries, and the command codes that carry it.
struct Payload {
  // Held as the base type so that one list can carry every kind; Spoil gets the real type back
  // through New().
  std::shared_ptr<Message> message;
  std::vector<int32_t> codes;
};

// It names the stranger wherever it names a player.
template <class Kind>
Payload Carried(std::vector<int32_t> codes) {
  const auto message = std::make_shared<Kind>();
  // Decided at compile time, so a kind without such a setter is accepted too and simply stays
  // empty.
  if constexpr (requires { message->set_player_id(0); }) message->set_player_id(kStranger);
  return {message, std::move(codes)};
}

// Numbers go out in two forms: as an empty list, and as a list that begins with the stranger. Code
// 3004 is sent with both.
std::vector<Payload> PayloadsOfAllHandlers(const PlayerEvent::PlayerInfo& stranger) {
  using namespace PlayerEvent;
  return {Carried<IntValues>({1005, 1006, 2001, 2003, 3004, 3009, 3021, 3022, 3026, 3027, 3029, 3032, 5002, 5006}),
          {std::make_shared<IntValues>(Numbers({kStranger})), {3004, 3015, 3018, 3019}},
          {std::make_shared<PlayerEvent::PlayerInfo>(stranger), {3008}},
          Carried<StringValues>({1001, 1002, 2002, 3024}),
          Carried<BoastItem>({1003}),
          Carried<BoastItemReinforce>({1004}),
          Carried<GuildCmd>({1007}),
          Carried<RaidRecord>({1008}),
          Carried<Chat>({3002, 3006}),
          Carried<PlayerMove>({3003}),
          Carried<OldChat>({3005}),
          Carried<PlayerSkillChanged>({3010}),
          Carried<PlayerDecoChanged>({3011}),
          Carried<PlayerEquipChanged>({3012}),
          Carried<PlayerPerkChanged>({3013}),
          Carried<PlayerPerkChangedOne>({3014}),
          Carried<PlayerStatusChanged>({3016}),
          Carried<PlayerOptionChanged>({3017}),
          Carried<PlayerGuildChanged>({3020}),
          Carried<PlayerLocaiton>({3025, 3028}),
          Carried<HitResult>({3030}),
          Carried<FieldRecord>({3031, 3033}),
          Carried<MapChannels>({4001}),
          Carried<MapChannel>({4002}),
          Carried<Monsters>({5001}),
          Carried<PlayerEvent::Monster>({5007}),
          Carried<MonsterMove>({5003}),
          Carried<MonsterSkill>({5004}),
          Carried<HitInfos>({5005}),
          Carried<Login>({3001})};
}

// Unknown keys are logged as errors; what must not happen is for the sanitizers to say.
TEST(SpoiltPacketsTest, LeaveTheVillageStanding) {
  // The payloads name 52 codes, so 20 rounds make 1,040 packets, each of them read by three
  // parsers.
  constexpr int kRounds = 20;
  const journey::FreshFolders folders;
  journey::Journey journey("spoilt-packets", {.headless = true, .in_step = true});
  journey.Do("do village");
  PlayerEvent::PlayerInfo stranger;
  journey.Until("a channel", [&] { return QvClient::Instance()->GetPlayerInfo(stranger); });
  // Everything else remains as in the own hero's description, which makes the stranger a complete
  // player.
  stranger.set_id(kStranger);

  const engine::LogCapture complaints;
  Vandal vandal;
  for (int round = 0; round < kRounds; ++round) {
    for (const Payload& payload : PayloadsOfAllHandlers(stranger)) {
      for (const int32_t code : payload.codes) {
        // Code 3008 brings the stranger's whole description, so the stranger must be absent to
        // come in anew; every other code should find the avatar there. The cast gives both
        // branches the type void, as the conditional operator demands.
        code == 3008 ? RegionManager::Instance()->RemoveVillagePlayer(kStranger)
                     : void(RegionManager::Instance()->AddVillagePlayer(stranger));
        PlayerEvent::EventPacket packet;
        packet.set_cmd(code);
        packet.set_data(vandal.Spoil(*payload.message));
        // Each parser gets every code, also those meant for another one, so codes unknown to it
        // are tried as well.
        for (const auto parse : {Events::ParseData, Events::ParseWorldData, Events::ParseGuildData}) parse(packet);
      }
      // Once per payload and not per code, so the packets of one payload pile up within a single
      // frame.
      ASSERT_TRUE(journey.game().Frame(0.05));
    }
    for (const auto& avatar : SCNetPlayerManager::Instance()->pEntities())
      EXPECT_LT(std::abs(avatar->GetPosV2().x), 100);
  }
  EXPECT_EQ(RegionManager::Instance()->GetState(), ERegionState::Play);
}

}  // namespace
