/*
 * Keeps values in a map that the constructor fills from a JSON file and that the getters and
 * setters work on in memory. Save turns the map into text at once and hands it to a thread, which
 * first waits for the write before it, so that the file is written in the order of the calls.
 */
#include "engine/storage/Preferences.h"

#include "engine/core/Log.h"
#include "engine/storage/Files.h"
#include "engine/value/Json.h"

namespace engine {

Preferences::Preferences(std::string path) : _path(std::move(path)) {
  const std::optional<Bytes> bytes = ReadFile(_path);
  // Having no file yet is no damage: the map just stays empty.
  if (!bytes) return;
  std::string error = "no map";
  std::optional<Value> value = ReadJson(AsText(*bytes), {}, &error);
  if (value && value->Map()) {
    _entries = std::move(*value->Map());
    return;
  }
  const std::string aside = _path + ".damaged";
  // Left in place, the damaged file would be overwritten by the next Save.
  std::rename(_path.c_str(), aside.c_str());
  LogError("preferences", _path + " is damaged and was moved to " + aside + ": " + error);
}

int32_t Preferences::GetInt(std::string_view key, int32_t missing) const {
  const Value* value = _entries.Find(key);
  const int64_t* whole = value ? value->Int() : nullptr;
  // A whole number beyond 32 bits, such as 3000000000, counts as missing instead of being cut
  // down.
  return whole && std::in_range<int32_t>(*whole) ? static_cast<int32_t>(*whole) : missing;
}

float Preferences::GetFloat(std::string_view key, float missing) const {
  const Value* value = _entries.Find(key);
  const bool real = value && (value->Kind() == ValueKind::Float || value->Kind() == ValueKind::Double);
  return real ? static_cast<float>(*value->Number()) : missing;
}

std::string Preferences::GetString(std::string_view key, std::string_view missing) const {
  const Value* value = _entries.Find(key);
  return std::string(value && value->Text() ? std::string_view(*value->Text()) : missing);
}

void Preferences::SetInt(std::string_view key, int32_t value) { _entries[key] = value; }
void Preferences::SetFloat(std::string_view key, float value) { _entries[key] = value; }
void Preferences::SetString(std::string_view key, std::string_view value) { _entries[key] = value; }

bool Preferences::HasKey(std::string_view key) const { return _entries.Contains(key); }
void Preferences::DeleteKey(std::string_view key) { _entries.Remove(key); }
void Preferences::DeleteAll() { _entries.Clear(); }

void Preferences::Save() {
  if (_path.empty()) return;
  // The old future moves into the new task. Left in `_writing`, it would make this assignment
  // block until its write is done.
  _writing =
      std::async(std::launch::async, [before = std::move(_writing), path = _path, text = WriteJson(_entries) + "\n"] {
        if (before.valid()) before.wait();  // the newest comes last
        WriteFile(path, AsBytes(text));
      });
}

}  // namespace engine
