#pragma once

namespace PlayerEvent {
class MapChannel;
}

// Takes the hero to another map channel of the village, behind a black screen. If the server does not let it in within
// ten seconds, the player is told so, and the hero goes back. Does nothing while another move is under way.
void MoveToChannel(const PlayerEvent::MapChannel& channel);
// The same for a channel of which only the number is known.
void MoveToChannel(int32_t channel_id);
