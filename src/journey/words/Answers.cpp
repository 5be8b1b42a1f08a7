// Whether whatever takes a finger also gives it an answer.
#include <iostream>

#include "engine/ui/Image.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Toggle.h"
#include "engine/value/TextFormat.h"
#include "journey/Fingers.h"
#include "journey/Sight.h"
#include "net/http/WebClient.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"

using namespace engine;

namespace journey {
namespace {

// The cells of a list have one path, and so count as one.
std::string PathTo(const SceneObject* object) {
  if (!object) return "";
  std::string name = object->name;
  std::erase_if(name, [](char letter) { return std::isdigit(static_cast<unsigned char>(letter)); });
  return PathTo(object->Parent()) + "/" + name;
}

// Taps everything on a screen once, and comes back to it after each tap.
class Tapper {
 public:
  explicit Tapper(Journey& journey) : _journey(journey), _home(Screens()) {}

  void TapAll() {
    while (const std::optional<Target> next = Untried()) {
      const std::string path = PathTo(next->object);
      _tried.insert(path);
      std::cout << (GetsAnswer(next->point) ? "answers: " : "is silent: ") << path << std::endl;
      if (!ComeBack()) return;
    }
  }

 private:
  // Texts, pictures and panels, as often as they are there.
  using Scenery = std::multiset<std::string>;

  static std::vector<UIPanel_Base*> Screens() {
    std::vector<UIPanel_Base*> panels = UIManager::Instance()->GetShowingPanels<UIPanel_Base>();
    std::erase_if(panels, [](const UIPanel_Base* panel) { return panel->IsBackdrop(); });
    return panels;
  }

  // An empty cell, a choice that is made already, a field to write in.
  static bool IsSilentByNature(const SceneObject& object) {
    const auto* toggle = object.GetComponent<Toggle>();
    return object.name == "NoItem" || (toggle && toggle->IsOn() && toggle->Group()) || object.GetComponent<TextInput>();
  }

  // The first cell of a row is often chosen already, so it begins from behind. What may close the screen comes last.
  std::optional<Target> Untried() {
    std::optional<Target> last;
    std::vector<Target> targets = Tappables();
    std::ranges::reverse(targets);
    for (const Target& target : targets) {
      const std::string& name = target.object->name;
      if (name == "Leave" || IsSilentByNature(*target.object) || _tried.contains(PathTo(target.object))) continue;
      if (!name.ends_with("lose") && !name.ends_with("lose(Main)") && !name.ends_with("ack")) return target;
      last = target;
    }
    return last;
  }

  Scenery Look() {
    Scenery scenery{_journey.engine().SceneName()};
    for (std::string& label : Labels()) scenery.insert(std::move(label));
    for (std::string& panel : OpenPanels()) scenery.insert(std::move(panel));
    for (const Image* image : _journey.engine().FindAll<Image>())
      scenery.insert(
          Format("{0} {1}", reinterpret_cast<uintptr_t>(image), image->GetSprite() ? image->GetSprite()->name : ""));
    return scenery;
  }

  static Scenery Changes(const Scenery& before, const Scenery& after) {
    Scenery changes;
    std::ranges::set_symmetric_difference(before, after, std::inserter(changes, changes.end()));
    return changes;
  }

  // A request is an answer, too. What has changed by itself before is none.
  bool GetsAnswer(Vec2 point) {
    const Scenery earlier = Look();
    _journey.Wait(0.5);
    const Scenery before = Look(), restless = Changes(earlier, before);
    Press(_journey, point);
    for (int32_t tenths = 0; tenths < 10; ++tenths) {
      if (!WebClient::Instance().IsIdle() || !std::ranges::includes(restless, Changes(before, Look()))) return true;
      _journey.Wait(0.1);
    }
    return false;
  }

  // By the back key, or by a button if there is one that leads back and the key does not.
  bool ComeBack() {
    constexpr int32_t kMostWays = 8;
    for (int32_t ways = 0; ways < kMostWays; ++ways) {
      _journey.Wait(1.2);  // what has just opened may still fade in
      if (Screens() == _home) return true;
      const Target button = FindTarget(ways == 3 ? "_btnCancel" : "Back");
      ways >= 3 && button.lack.empty() ? Press(_journey, button.point) : Hold(_journey, Key::Back);
    }
    return false;
  }

  Journey& _journey;
  std::vector<UIPanel_Base*> _home;  // only compared
  std::set<std::string> _tried;
};

}  // namespace

AT_START {
  AddWord("tap-all", [](Journey& journey, Arguments) { Tapper(journey).TapAll(); });
}

}  // namespace journey
