#pragma once
#include "server/World.h"

namespace google::protobuf {
class Message;
}
namespace PlayerEvent {
class EventPacket;
}

// What a logged-in hero may hear and say on the realtime server. Clients believe what they are told, so nothing passes
// in another's name, on a channel where it does not belong, or against what the world knows.
namespace server {

inline constexpr int32_t kMapChannels = 4;  // into which every village is split

// What the others have heard of a hero, or a guild, so far, because some news may be told once only.
struct Told {
  int32_t raid_damage = 0;            // of this week
  int32_t shouts = 0;                 // to the world, as far as megaphones pay for them
  std::array<int32_t, 3> standing{};  // in its guild
  std::array<int32_t, 3> rank{};      // there
  std::string hall;                   // of a guild, which has a place of its own: its blessings, ranks and settings
  std::map<std::pair<int32_t, std::string>, int32_t> boasts;  // how often, of each level and piece
};

struct Speaker {
  const World& world;
  const HeroRecord& hero;
  int32_t server_id;
  const std::set<std::string>& channels;  // those it has subscribed
  std::map<int32_t, Told>& told;          // by hero or guild, of which no two have the same id
};

// Finds what is told of a hero. All that he has done before this is first asked for counts as told.
Told& ToldOf(std::map<int32_t, Told>& told, const World& world, const HeroRecord& hero);

bool MaySubscribe(const Speaker& speaker, const std::string& channel);
// Gives the payload as it is passed on, with the speaker's true name and id in it; none if it may not be published.
std::unique_ptr<google::protobuf::Message> Admit(const Speaker& speaker, const std::string& channel,
                                                 const PlayerEvent::EventPacket& packet);

}  // namespace server
