#pragma once

namespace engine {
class Settings;
}

namespace server {

// Runs the local server alone, for others to play on, until this process is told to end (Ctrl+C). Gives the
// exit code.
int Serve(const engine::Settings& settings);
// Writes a whole copy of each world into that folder, also while a server runs on them, and of what else is needed to go
// on elsewhere: the device's id and the settings. Gives the exit code.
int BackUp(const engine::Settings& settings, const std::string& settings_file, const std::string& folder);

}  // namespace server
