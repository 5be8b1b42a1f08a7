#pragma once

// Takes the hero to another map channel of the village, behind a black screen. If the server does not let it in within
// ten seconds, the player is told so, and the hero goes back to any channel that has room.
void MoveToChannel(int32_t channel_id);
