#pragma once

// What the text helpers in here need of the text tables, which lie above them and put themselves in.
struct Wording {
  using Replace = std::function<void(std::string_view from, std::string_view to)>;

  std::function<std::string(int32_t key)> GetString = [](int32_t) { return std::string(); };
  std::function<bool()> IsKorean = [] { return false; };
  // Each calls `replace` for every row of a filter of bad words, in its order. Bad names have no `to`.
  std::function<void(const Replace& replace)> CursedText = [](const Replace&) {};
  std::function<void(const Replace& replace)> CursedName = [](const Replace&) {};

  static Wording& Instance();
};
