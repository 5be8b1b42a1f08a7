#pragma once

#include <future>

#include "engine/value/Value.h"

namespace engine {

// What the player chose on this device: numbers and texts under text keys. Changes reach the file with
// `Save`.
class Preferences {
 public:
  Preferences() = default;  // kept in memory only, as tests want it
  // Reads `path`. A damaged file is logged and set aside under a name of its own; the player starts anew.
  explicit Preferences(std::string path);

  // The default is given back when the key is missing or holds something of another kind.
  int32_t GetInt(std::string_view key, int32_t missing = 0) const;
  float GetFloat(std::string_view key, float missing = 0) const;
  std::string GetString(std::string_view key, std::string_view missing = {}) const;
  void SetInt(std::string_view key, int32_t value);
  void SetFloat(std::string_view key, float value);
  void SetString(std::string_view key, std::string_view value);

  bool HasKey(std::string_view key) const;
  void DeleteKey(std::string_view key);
  void DeleteAll();
  // Writes them as they are now, while the game goes on: a busy disk may take seconds. The end of this object waits for
  // the file. What cannot be written is logged.
  void Save();

 private:
  std::string _path;
  ValueMap _entries;
  std::future<void> _writing;
};

}  // namespace engine
