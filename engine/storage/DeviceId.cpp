/*
 * Gives the device a random id and keeps it in a file, which is read again at each call. If it
 * can't be written, the id stays in memory and the next call tries again.
 */
#include "engine/storage/DeviceId.h"

#include <filesystem>

#include "engine/crypto/Digest.h"
#include "engine/crypto/SecureRandom.h"
#include "engine/storage/Files.h"
#include "engine/value/Unicode.h"

namespace engine {

static std::string PathIn(const std::string& folder) { return folder + "/device_id"; }

// Empty when there is none.
static std::string ReadId(const std::string& folder) {
  const Bytes bytes = ReadFile(PathIn(folder)).value_or(Bytes());
  const std::string id(Trim(AsText(bytes)));  // an editor ends the line
  // Anything but 32 lower-case hex digits counts as no id, so a damaged file is replaced.
  return id.size() == 32 && id.find_first_not_of("0123456789abcdef") == std::string::npos ? id : std::string();
}

std::string DeviceId(const std::string& folder) {
  if (std::string id = ReadId(folder); !id.empty()) return id;
  static std::string unwritten;
  // 16 bytes make 32 hex digits.
  if (unwritten.empty()) unwritten = HexText(SecureRandomBytes(16));
  std::error_code none;
  const std::string path = PathIn(folder);
  const bool is_unreadable = std::filesystem::exists(path, none) && !ReadFile(path);  // such as root's copy of a backup
  const bool is_written = !is_unreadable && WriteFile(path, AsBytes(unwritten), FileAccess::OnlyUser);
  // Once written, the file alone holds the id, and another folder would get a new one.
  return is_written ? std::exchange(unwritten, {}) : unwritten;
}

bool KeepsDeviceId(const std::string& folder) {
  const std::string id = DeviceId(folder);  // which writes it
  return id == ReadId(folder);
}

}  // namespace engine
