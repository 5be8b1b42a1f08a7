/*
 * Builds a table of named settings from the list, then lets the user's file and later calls of Set
 * go over it. The list has to come first, because Set only changes names that the table already
 * has. Secrets to be made that are still empty then get random letters, which are added to the
 * user's file under a lock on its folder. Lookups by name go through Find, which logs unknown
 * ones.
 */
#include "engine/storage/Settings.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "engine/core/Log.h"
#include "engine/crypto/SecureRandom.h"
#include "engine/storage/Files.h"
#include "engine/value/Numbers.h"
#include "engine/value/Unicode.h"

namespace engine {
namespace {

struct Assignment {
  std::string_view name, value;
};

// Cuts at the first '=', so "a = b=c" gives the name "a" and the value "b=c". Both point into
// `line` and must not outlive its text.
std::optional<Assignment> Split(std::string_view line) {
  const size_t equals = line.find('=');
  if (equals == std::string_view::npos) return std::nullopt;
  return Assignment{Trim(line.substr(0, equals)), Trim(line.substr(equals + 1))};
}

// Calls `take` for every line; false from it means a mistake in that line.
template <class Take>
void EachLine(const std::string& path, const Take& take) {
  const Bytes bytes = ReadFile(path).value_or(Bytes());
  std::string_view rest = AsText(bytes);
  for (int number = 1; !rest.empty(); ++number) {
    // The last line may lack its newline: `end` is then the size of the rest, and the cut below
    // must not go past it.
    const size_t end = std::min(rest.find('\n'), rest.size());
    const std::string_view line = Trim(rest.substr(0, end));
    rest.remove_prefix(std::min(end + 1, rest.size()));
    if (!take(line))
      LogWarning("settings", path + ":" + std::to_string(number) + ": this line is no setting and is skipped");
  }
}

// Keeps other processes from making the same values while it lives.
class FolderLock {
 public:
  explicit FolderLock(const std::string& file) {
    MakeFolderOf(file);
    // Closing the descriptor gives the lock back. O_CLOEXEC keeps a program started meanwhile from
    // inheriting it and holding the lock on.
    _folder = open(file.substr(0, file.rfind('/') + 1).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (_folder >= 0) flock(_folder, LOCK_EX);
  }
  ~FolderLock() {
    if (_folder >= 0) close(_folder);
  }

 private:
  int _folder;
};

}  // namespace

Settings::Settings(const std::string& list, const std::string& user_file) {
  ReadList(list);
  ReadUserFile(user_file);
  MakeMissing(user_file);
}

void Settings::ReadList(const std::string& path) {
  std::string meaning;
  EachLine(path, [&](std::string_view line) {
    if (line.starts_with('#')) {
      (meaning += meaning.empty() ? "" : " ") += Trim(line.substr(1));
      return true;
    }
    // An empty line cuts the comments above it off, so a heading does not become part of the next
    // setting's meaning.
    if (line.empty()) {
      meaning.clear();
      return true;
    }
    std::optional<Assignment> read = Split(line);
    if (!read) return false;
    Setting setting;
    const bool made = read->name.starts_with("made ");
    setting.secret = made || read->name.starts_with("secret ");
    if (setting.secret) read->name = Trim(read->name.substr(read->name.find(' ')));
    // For a made setting the number is a length and no value: "made payload_key = 16" sets
    // `letters` to 16 and leaves the value empty, which marks it as missing. A length that can't
    // be read gives 32.
    if (made)
      setting.letters = std::clamp(ParseInt32(read->value).value_or(32), 1, 1000);
    else
      setting.value = setting.usual = read->value;
    setting.name = read->name;
    setting.meaning = std::exchange(meaning, {});
    _settings.push_back(std::move(setting));
    return true;
  });
  if (_settings.empty()) LogError("settings", "no list of settings at " + path);
}

void Settings::ReadUserFile(const std::string& path) {
  EachLine(path, [&](std::string_view line) {
    if (line.empty() || line.starts_with('#')) return true;
    const std::optional<Assignment> read = Split(line);
    return read && Set(read->name, read->value);
  });
}

void Settings::MakeMissing(const std::string& path) {
  const auto missing = [](const Setting& setting) { return setting.letters > 0 && setting.value.empty(); };
  if (std::none_of(_settings.begin(), _settings.end(), missing)) return;
  // Held until the function ends, so that reading again, making and writing are one step for other
  // processes that take this lock.
  const FolderLock lock(path);
  ReadUserFile(path);  // another process may just have made them
  // The whole file is written back with the new lines behind it, so the user's own lines and
  // comments stay.
  std::string text(AsText(ReadFile(path).value_or(Bytes())));
  if (!text.empty() && !text.ends_with('\n')) text += '\n';
  for (Setting& setting : _settings) {
    if (!missing(setting)) continue;
    setting.value = SecureRandomText(setting.letters, "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz");
    // An earlier line that left this value empty does no harm: the file is read from the top, and
    // the later line wins.
    text += setting.name + " = " + setting.value + "\n";
  }
  WriteFile(path, AsBytes(text), FileAccess::OnlyUser);
}

const Settings::Setting* Settings::Find(std::string_view name) const {
  const auto found =
      std::find_if(_settings.begin(), _settings.end(), [&](const Setting& setting) { return setting.name == name; });
  if (found != _settings.end()) return &*found;
  LogError("settings", "there is no setting \"" + std::string(name) + "\"");
  return nullptr;
}

const std::string& Settings::Text(std::string_view name) const {
  static const std::string kNone;
  const Setting* setting = Find(name);
  return setting ? setting->value : kNone;
}

int Settings::Int(std::string_view name) const {
  const Setting* setting = Find(name);
  if (!setting) return 0;
  if (const std::optional<int32_t> number = ParseInt32(setting->value)) return *number;
  LogWarning("settings", setting->name + " is no number that can be read, so " + setting->usual + " counts");
  return ParseInt32(setting->usual).value_or(0);
}

bool Settings::Bool(std::string_view name) const {
  const std::string& text = Text(name);
  return text == "1" || text == "true" || text == "yes" || text == "on";
}

bool Settings::Set(std::string_view name, std::string_view value) {
  // Find only adds the const; the table belongs to this object, which may be changed here.
  Setting* setting = const_cast<Setting*>(Find(name));
  if (setting) setting->value = value;
  return setting != nullptr;
}

bool Settings::Set(std::string_view assignment) {
  const std::optional<Assignment> read = Split(assignment);
  if (!read) LogError("settings", "NAME=VALUE is expected, not \"" + std::string(assignment) + "\"");
  return read && Set(read->name, read->value);
}

std::string Settings::Describe() const {
  std::string text;
  // A secret without a value is shown as empty, not as dots, so that one can see it is not set.
  for (const Setting& setting : _settings)
    text += setting.name + " = " + (setting.secret && !setting.value.empty() ? "..." : setting.value) + "\n    " +
            setting.meaning + "\n";
  return text;
}

}  // namespace engine
