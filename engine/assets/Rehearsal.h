#pragma once

namespace engine {

// Finds out what layouts will need, so that it can be read ahead on workers. While one exists, fields that name a
// drawing or a skeleton stay empty, and their names are noted here. It lives within one call on the game thread.
class Rehearsal {
 public:
  Rehearsal() { _current = this; }
  Rehearsal(const Rehearsal&) = delete;
  ~Rehearsal() { _current = nullptr; }
  static Rehearsal* Current() { return _current; }

  std::vector<std::string> drawings, looks;

 private:
  static inline Rehearsal* _current = nullptr;
};

}  // namespace engine
