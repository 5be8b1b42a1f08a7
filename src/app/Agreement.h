#pragma once

namespace server {
class LocalServer;
}

// Compares the client's mirror of the hero being played with what the local server has: gold, soul stones, attributes,
// skins, and every piece in bags, cases and warehouse. Gives a line for each difference; nothing when they agree, or no
// hero is played.
std::string DifferencesFromServer(server::LocalServer& server);
// The same for everything that the server tells of a hero, also what only its screens keep up: quests, stages, letters …
std::string AllDifferencesFromServer(server::LocalServer& server);

// Has the server read its files again, and gives a line for each thing that it then tells the hero being played otherwise.
// Nobody else may play there, and its clock must stand still.
std::string LossesAtRestart(server::LocalServer& server);
