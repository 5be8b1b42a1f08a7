#include "server/Serve.h"

#include <csignal>
#include <filesystem>
#include <sys/resource.h>
#include <sys/stat.h>

#include "data/tables/TableFolder.h"
#include "engine/core/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "server/LocalServer.h"
#include "server/Storage.h"

namespace server {

// Each player takes two, and the usual limit is a thousand.
static void AllowManyOpenFiles() {
  rlimit files{};
  if (getrlimit(RLIMIT_NOFILE, &files) != 0) return;
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
}

int Serve(const engine::Settings& settings) {
  AllowManyOpenFiles();
  // Before any thread starts, so that none of them is interrupted.
  sigset_t ends;
  sigemptyset(&ends);
  sigaddset(&ends, SIGINT);
  sigaddset(&ends, SIGTERM);
  // Its terminal has been closed. `nohup` ignores that, and so does the server then.
  struct sigaction hangup {};
  if (sigaction(SIGHUP, nullptr, &hangup) == 0 && hangup.sa_handler != SIG_IGN) sigaddset(&ends, SIGHUP);
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);
  try {
    TableFolder::ReadAll();
    LocalServer::Options options = LocalServer::From(settings);
    options.address = settings.Text("serve_address");
    options.folder = LocalServer::WorldFolder(settings);
    options.port = static_cast<uint16_t>(settings.Int("serve_port"));
    options.keeps_logins = true;
    const LocalServer server(options);
    int signal = 0;
    sigwait(&ends, &signal);
    return 0;
  } catch (const std::exception& error) {
    engine::LogError("server", error.what());
    return 1;
  }
}

int BackUp(const engine::Settings& settings, const std::string& settings_file, const std::string& folder) {
  umask(S_IRWXG | S_IRWXO);  // whoever can read a device's id can play its heroes
  const std::filesystem::path worlds = LocalServer::WorldFolder(settings), backups = std::filesystem::absolute(folder);
  std::error_code error;
  if (std::filesystem::equivalent(worlds, backups, error)) {
    engine::LogError("server", "the worlds themselves lie in " + folder + ": name another folder");
    return 1;
  }
  int32_t found = 0, saved = 0;
  const auto save = [&](const std::filesystem::path& file, const std::function<bool(const std::string& copy)>& write) {
    const std::filesystem::path copy = backups / file.filename();
    ++found;
    if (!write(copy)) return;
    ++saved;
    engine::LogInfo("server", "saved " + file.string() + " as " + copy.string());
  };
  for (const auto& entry : std::filesystem::directory_iterator(worlds, error))
    if (entry.path().extension() == ".sqlite")
      save(entry.path(), [&](const std::string& copy) { return Storage::BackUp(entry.path(), copy); });
  if (found == 0) {
    engine::LogError("server", "there are no worlds in " + worlds.string());
    return 1;
  }
  // Without these, heroes have no player on another machine, and friends are locked out.
  for (const std::string& path : {engine::PersistentFolder() + "/device_id", settings_file})
    if (const auto bytes = engine::ReadFile(path))
      save(path,
           [&](const std::string& copy) { return engine::WriteFile(copy, *bytes, engine::FileAccess::OnlyUser); });
  return saved == found ? 0 : 1;
}

}  // namespace server
