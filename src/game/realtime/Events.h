#pragma once

namespace PlayerEvent {
class EventPacket;
}

// Hands what the realtime client has received to whom it concerns, by its command code; one for each queue. All of it is
// outside input: a payload that cannot be read, or a list that is too short, does nothing at all.
namespace Events {

void ParseData(const PlayerEvent::EventPacket& packet);
void ParseWorldData(const PlayerEvent::EventPacket& packet);
void ParseGuildData(const PlayerEvent::EventPacket& packet);

}  // namespace Events
