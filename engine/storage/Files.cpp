/*
 * Reads and writes whole files and knows the folders of the user and the program. WriteFile fills
 * a fresh file beside the old one and then renames it, so readers meet either the old or the new
 * content.
 */
#include "engine/storage/Files.h"

#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/core/Log.h"

namespace engine {
namespace {

constexpr const char* kGameFolder = "village-and-dungeon";

// The folder that the environment names, else `below_home`.
std::string UserFolder(const char* variable, const char* below_home) {
  const char* named = std::getenv(variable);
  // A relative path is ignored, as it would depend on where the program was started.
  if (named && named[0] == '/') return std::string(named) + "/" + kGameFolder;
  const char* home = std::getenv("HOME");
  return std::string(home ? home : "/tmp") + below_home + kGameFolder;
}

bool WriteAll(int file, ByteView bytes) {
  while (!bytes.empty()) {
    // May take fewer bytes than asked for, so the loop goes on with the rest.
    const ssize_t written = write(file, bytes.data(), bytes.size());
    if (written < 0) return false;
    bytes = bytes.subspan(static_cast<size_t>(written));
  }
  // The bytes must be on the disk before the rename, or a crash could leave the new name with lost
  // content.
  return fsync(file) == 0;
}

}  // namespace

std::optional<Bytes> ReadFile(const std::string& path) {
  const std::unique_ptr<FILE, int (*)(FILE*)> file(std::fopen(path.c_str(), "rb"), &std::fclose);
  struct stat state;
  // fopen can open a folder too, which has no content to read.
  if (!file || fstat(fileno(file.get()), &state) != 0 || !S_ISREG(state.st_mode)) return std::nullopt;
  Bytes bytes(static_cast<size_t>(state.st_size));
  if (std::fread(bytes.data(), 1, bytes.size(), file.get()) != bytes.size()) return std::nullopt;
  return bytes;
}

std::map<std::string, std::string, std::less<>> FilesByName(const std::string& folder,
                                                            const std::vector<std::string>& endings) {
  std::map<std::string, std::string, std::less<>> files;
  std::error_code ignored;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder, ignored)) {
    const std::string path = file.path().string();
    if (std::ranges::find(endings, file.path().extension().string()) == endings.end()) continue;
    // Keeps the first path found for a name; the order of a folder's entries is not fixed.
    const auto [known, is_new] = files.emplace(file.path().stem().string(), path);
    if (!is_new) LogError("storage", path + " has the same name as " + known->second);
  }
  return files;
}

bool WriteFile(const std::string& path, ByteView bytes, FileAccess access) {
  MakeFolderOf(path);
  // In the same folder, since a rename can't cross file systems.
  std::string fresh = path + ".XXXXXX";
  const int file = mkstemp(fresh.data());  // only the user may read it
  if (file >= 0) {
    // mkstemp lets only the user in; 0644 opens the file for others to read.
    const bool written = WriteAll(file, bytes) && (access == FileAccess::OnlyUser || fchmod(file, 0644) == 0);
    close(file);
    if (written && std::rename(fresh.c_str(), path.c_str()) == 0) return true;
    // Takes away the unfinished file; the old one was not touched.
    unlink(fresh.c_str());
  }
  LogError("storage", "cannot write " + path);
  return false;
}

void MakeFolderOf(const std::string& path) {
  std::error_code ignored;
  std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
}

std::string ProgramFolder() { return std::filesystem::canonical("/proc/self/exe").parent_path(); }
std::string ConfigFolder() { return UserFolder("XDG_CONFIG_HOME", "/.config/"); }
std::string PersistentFolder() { return UserFolder("XDG_DATA_HOME", "/.local/share/"); }

}  // namespace engine
