#pragma once
#include "core/Handler.h"
#include "core/Singleton.h"

class Character;
class MapRoom;

// The rules that hold in every frame, whatever is played. Journeys and the monkey look at them after each one; a player's
// own game never does.
class Invariants final : public GenericSingleton<Invariants>, public ObserverSystem::Listener {
 public:
  // Gives a line for each rule that was broken since the last look. Each breach is told once.
  std::string Check();
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;

 private:
  void Expect(bool holds, std::string_view breach, const auto&... details);
  void ListenToBlows();
  void CheckSums();
  void CheckBags();
  void CheckHero();
  void CheckFighter(const Character& fighter, const MapRoom& room);
  // Whether something has held in every look for that many seconds of the game. `subject` tells who it is about.
  bool HasLasted(const std::string& subject, bool holds, float seconds);

  std::string _breaches;
  std::set<std::string> _told;
  struct Span {
    double from, last;
  };
  std::map<std::string, Span> _spans;  // what holds, since when, and when that was last looked at
};
