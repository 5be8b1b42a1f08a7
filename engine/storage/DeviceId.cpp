#include "engine/storage/DeviceId.h"

#include "engine/crypto/Digest.h"
#include "engine/crypto/SecureRandom.h"
#include "engine/storage/Files.h"

namespace engine {

std::string DeviceId(const std::string& folder) {
  const std::string path = folder + "/device_id";
  if (const std::optional<Bytes> bytes = ReadFile(path)) {
    const std::string_view id = AsText(*bytes);
    if (id.size() == 32 && id.find_first_not_of("0123456789abcdef") == std::string_view::npos) return std::string(id);
  }
  const std::string id = HexText(SecureRandomBytes(16));
  WriteFile(path, AsBytes(id), FileAccess::OnlyUser);
  return id;
}

}  // namespace engine
