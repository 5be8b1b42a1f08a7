#pragma once

namespace engine {

// How this installation is set up: servers, keys, platform. One file in the content documents every setting
// with its meaning and its default; the user's own file and then `--set NAME=VALUE` go over it.
//
//   # Where the channel server listens.
//   channel_host = 127.0.0.1
//   # A secret is never shown.
//   secret payload_vector = ABCDEFGH
//   # This one too is secret: the first start makes 16 random letters and keeps them in the user's file.
//   made payload_key = 16
class Settings {
 public:
  Settings() = default;
  // Mistakes in either file are logged with their line and skipped.
  Settings(const std::string& list, const std::string& user_file);

  // An unknown name is a mistake of the program: it is logged and gives the empty text, 0 or false.
  const std::string& Text(std::string_view name) const;
  int Int(std::string_view name) const;    // in place of what is no number, the default, with a line in the log
  bool Bool(std::string_view name) const;  // true for "1", "true", "yes" and "on"

  // For this run only. False, with a line in the log, when there is no such setting.
  bool Set(std::string_view name, std::string_view value);
  // The same from "NAME=VALUE".
  bool Set(std::string_view assignment);

  // Every setting with its meaning and its value, secrets as dots: what `--help` shows.
  std::string Describe() const;

 private:
  struct Setting {
    std::string name, value, meaning, usual;  // that is the default
    bool secret = false;
    int letters = 0;  // how many random ones to make at the first start; 0 for a plain setting
  };

  void ReadList(const std::string& path);
  void ReadUserFile(const std::string& path);
  void MakeMissing(const std::string& path);
  const Setting* Find(std::string_view name) const;

  std::vector<Setting> _settings;
};

}  // namespace engine
