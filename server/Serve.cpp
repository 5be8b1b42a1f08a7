#include "server/Serve.h"

#include <csignal>

#include "data/tables/TableFolder.h"
#include "engine/core/Log.h"
#include "engine/storage/Settings.h"
#include "server/LocalServer.h"

namespace server {

int Serve(const engine::Settings& settings) {
  // Before any thread starts, so that none of them is interrupted.
  sigset_t ends;
  sigemptyset(&ends);
  sigaddset(&ends, SIGINT);
  sigaddset(&ends, SIGTERM);
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);
  try {
    TableFolder::ReadAll();
    LocalServer::Options options = LocalServer::From(settings);
    options.address = settings.Text("serve_address");
    options.folder = LocalServer::WorldFolder(settings);
    options.port = static_cast<uint16_t>(settings.Int("serve_port"));
    const LocalServer server(options);
    int signal = 0;
    sigwait(&ends, &signal);
    return 0;
  } catch (const std::exception& error) {
    engine::LogError("server", error.what());
    return 1;
  }
}

}  // namespace server
