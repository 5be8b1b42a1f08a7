#pragma once

namespace server {

// What is to go wrong, to see how the game takes it. Written as KIND:PATH*TIMES, with commas between several;
// without a path it is every request, without a number it goes on for ever:
//
//   403          answers with that status          stall     never answers
//   rubbish      answers with nonsense             drop      breaks the line, and does nothing
//   maintenance  lets nobody in                    lose      does what is asked, and breaks the line
//   version      asks for a newer client
//
// What was lost is answered when it is asked for again: "lose" alone loses the first reply to everything.
//
//   "drop:/players*1, 401:/account"
class Troubles {
 public:
  enum class Kind { Status, Stall, Rubbish, Drop, Lose };
  struct Trouble {
    Kind kind;
    int status = 0;
    std::string path;
    int times = -1;  // less than 0: always
  };

  Troubles() = default;
  // What cannot be read is logged and left out.
  explicit Troubles(std::string_view text);

  // What happens to this request, if anything; it counts.
  std::optional<Trouble> Take(std::string_view path);

  bool maintenance = false;
  bool version = false;

 private:
  std::vector<Trouble> _troubles;
  std::set<std::string, std::less<>> _lost;  // paths whose last reply was
};

}  // namespace server
