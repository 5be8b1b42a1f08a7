// A player who knows nothing and tries everything.
#include <iostream>

#include "journey/Fingers.h"
#include "journey/Sight.h"

using namespace engine;

namespace journey {
namespace {

// Draws its choices from one seeded generator, so the same seed repeats the same play as long as
// the game shows the same things.
class Monkey {
 public:
  Monkey(Journey& journey, uint64_t seed) : _journey(journey) { _random.Seed(seed); }

  void Play(uint64_t frames) {
    const uint64_t end = _journey.engine().clock.frame + frames;
    // Checked between actions, so the last action and its pause may run past the end.
    while (_journey.engine().clock.frame < end) {
      DoSomething();
      // One pause in ten lasts a second, the others 0 to 11 sixtieths of one.
      _journey.Wait(_random.Range(0, 10) == 0 ? 1 : _random.Range(0, 12) / 60.0);
      for (std::string& panel : OpenPanels()) _reached.insert(std::move(panel));
    }
    std::cout << "the monkey has played " << frames << " frames and reached " << _reached.size() << " panels:";
    for (const std::string& panel : _reached) std::cout << ' ' << panel;
    std::cout << std::endl;
  }

 private:
  template <class List>
  auto OneOf(const List& list) {
    // Range leaves out its upper end, so the size fits as the limit. The list must not be empty.
    return std::data(list)[_random.Range(0, static_cast<int32_t>(std::size(list)))];
  }

  void DoSomething() {
    static constexpr const char* kTexts[] = {"Pip",  "12", "0",  "-1", "99999999999", "<color=red>{0}",
                                             "달빛", " ",  "'\\"};
    // Right stands here twice and is therefore drawn two times in five.
    static constexpr Key kKeys[] = {Key::Left, Key::Right, Key::Right, Key::Up, Key::Down};
    if (_journey.engine().Get<Input>().text_line.IsOpen()) {
      Write(_journey, OneOf(kTexts));
      return Hold(_journey, Key::Enter);
    }
    std::vector<Target> targets = Tappables();
    std::erase_if(targets, EndsTheGame);
    // Of 100 rolls, 6 go back, 14 hold a key, 10 drag, 4 press for 0.7 seconds and 66 tap. With
    // nothing to tap, those from 6 up hold a key.
    const int32_t roll = _random.Range(0, 100);
    if (roll < 6) return Hold(_journey, Key::Back);
    if (roll < 20 || targets.empty()) return Hold(_journey, OneOf(kKeys), _random.Range(0, 10) / 10.0);
    const Vec2 point = OneOf(targets).point;
    if (roll < 30) return Drag(_journey, point, OneOf(targets).point);
    Press(_journey, point, roll < 34 ? 0.7 : 0);
  }

  // Taking such an object out spares the run the Failure that Frame throws once the game has
  // ended.
  static bool EndsTheGame(const Target& target) { return target.object->name == "Leave"; }

  Journey& _journey;
  Random _random;
  std::set<std::string> _reached;
};

}  // namespace

AT_START {
  AddWord("monkey", [](Journey& journey, Arguments arguments) {
    // The seed comes first in the line, then the frames: `monkey 7 3000` plays 3000 frames with
    // seed 7.
    Monkey monkey(journey, static_cast<uint64_t>(arguments.Number()));
    monkey.Play(static_cast<uint64_t>(arguments.Number()));
  });
}

}  // namespace journey
