#pragma once

namespace server {
class LocalServer;
}

// Compares the client's mirror of the hero being played with what the local server has: gold, soul stones, level,
// experience, equipment and bags. Gives a line for each difference; nothing when they agree, or no hero is played.
std::string DifferencesFromServer(server::LocalServer& server);
