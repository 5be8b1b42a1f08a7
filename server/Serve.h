#pragma once

namespace engine {
class Settings;
}

namespace server {

// Runs the local server alone, for others to play on, until this process is told to end (Ctrl+C). Gives the
// exit code.
int Serve(const engine::Settings& settings);

}  // namespace server
