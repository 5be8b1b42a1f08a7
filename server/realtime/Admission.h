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

struct Speaker {
  const World& world;
  const HeroRecord& hero;
  int32_t server_id;
  const std::set<std::string>& channels;  // those it has subscribed
};

bool MaySubscribe(const Speaker& speaker, const std::string& channel);
// Gives the payload as it is passed on, with the speaker's true name and id in it; none if it may not be published.
std::unique_ptr<google::protobuf::Message> Admit(const Speaker& speaker, const std::string& channel,
                                                 const PlayerEvent::EventPacket& packet);

}  // namespace server
