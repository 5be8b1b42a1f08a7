// A player who knows nothing and tries everything.
#include <iostream>

#include "game/hero/Player.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/MapObject.h"
#include "journey/Fingers.h"
#include "journey/Sight.h"

using namespace engine;

namespace journey {
namespace {

// It is curious: what it has tapped least it taps most likely, so that it gets to the bottom of every screen.
class Monkey {
 public:
  Monkey(Journey& journey, uint64_t seed) : _journey(journey) { _random.Seed(seed); }

  void Play(uint64_t frames) {
    const uint64_t end = _journey.engine().clock.frame + frames;
    while (_journey.engine().clock.frame < end) {
      NotePanels();
      DoSomething();
      _journey.Wait(_random.Range(0, 10) == 0 ? 1 : _random.Range(0, 12) / 60.0);
    }
    std::cout << "the monkey has played " << frames << " frames and reached " << _reached.size() << " panels:";
    for (const std::string& panel : _reached) std::cout << ' ' << panel;
    std::cout << std::endl;
  }

 private:
  template <class List>
  auto OneOf(const List& list) {
    return std::data(list)[_random.Range(0, static_cast<int32_t>(std::size(list)))];
  }

  void NotePanels() {
    for (std::string& panel : OpenPanels()) _reached.insert(std::move(panel));
  }

  void DoSomething() {
    static constexpr const char* kTexts[] = {"Pip",  "12", "0",  "-1", "99999999999", "<color=red>{0}",
                                             "달빛", " ",  "'\\"};
    static constexpr Key kKeys[] = {Key::Left, Key::Right, Key::Right, Key::Up, Key::Down};
    // The chat keeps its keyboard open, so it does not always write.
    if (_journey.engine().Get<Input>().text_line.IsOpen() && _random.Range(0, 2) == 0) {
      Write(_journey, OneOf(kTexts));
      return Hold(_journey, Key::Enter);
    }
    std::vector<Target> targets = Tappables();
    std::erase_if(targets, EndsTheGame);
    const int32_t roll = _random.Range(0, 100);
    if (roll < 4) return Hold(_journey, Key::Back);
    if (roll < 10 || targets.empty()) return Hold(_journey, OneOf(kKeys), _random.Range(0, 10) / 10.0);
    if (roll < 18 && std::ranges::any_of(targets, IsActionButton)) return VisitSomething();
    if (const Vec2 from = OneOf(targets).point; roll < 26) return Drag(_journey, from, OneOf(targets).point);
    Press(_journey, LeastTried(targets).point, roll < 30 ? 0.7 : 0);
  }

  static bool EndsTheGame(const Target& target) { return target.object->name == "Leave"; }
  static bool IsActionButton(const Target& target) { return target.object->name == "Button_Action"; }

  // The cells of a list have one path, and so count as one.
  static std::string PathOf(const SceneObject* object) {
    return object ? PathOf(object->Parent()) + "/" + object->name : "";
  }

  Target LeastTried(const std::vector<Target>& targets) {
    constexpr int32_t kGlances = 6;
    Target least = OneOf(targets);
    for (int32_t glance = 1; glance < kGlances; ++glance)
      if (const Target other = OneOf(targets); _taps[PathOf(other.object)] < _taps[PathOf(least.object)]) least = other;
    ++_taps[PathOf(least.object)];
    return least;
  }

  // Walks towards a thing or somebody in the hero's room, for a few seconds at most, and presses the action key.
  void VisitSomething() {
    constexpr int32_t kMostFrames = 240;
    const Ref<Player> hero = Player::Instance();
    const MapRoom* room = hero ? hero->FindRoom() : nullptr;
    if (!room || room->pMapObjects().empty()) return;
    const float goal = OneOf(room->pMapObjects())->GetPosV2().x;
    const bool is_left = goal < hero->GetPosV2().x;
    Input& input = _journey.engine().Get<Input>();
    input.Press(is_left ? Key::Left : Key::Right);
    for (int32_t frame = 0; frame < kMostFrames && hero && (goal < hero->GetPosV2().x) == is_left; ++frame)
      _journey.Frame();
    input.Release(is_left ? Key::Left : Key::Right);
    _journey.Wait(0.1);
    Hold(_journey, Key::Up);
  }

  Journey& _journey;
  Random _random;
  std::map<std::string, int32_t> _taps;  // by path
  std::set<std::string> _reached;
};

}  // namespace

AT_START {
  AddWord("monkey", [](Journey& journey, Arguments arguments) {
    Monkey monkey(journey, static_cast<uint64_t>(arguments.Number()));
    monkey.Play(static_cast<uint64_t>(arguments.Number()));
  });
}

}  // namespace journey
