// The words of journeys that know nothing of this game's rules; docs/journeys.md tells what each does.
#include <iostream>

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/storage/Preferences.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/Ui.h"
#include "journey/Fingers.h"
#include "journey/Sight.h"
#include "net/http/Requests.h"
#include "server/LocalServer.h"

using namespace engine;

namespace journey {

// ---- Setting the stage ----

static void Set(Journey& journey, Arguments arguments) {
  // The setting is noted in the options in any case; a game that runs already gets it directly as
  // well.
  const std::string setting = arguments.Rest();
  journey.options.settings.push_back(setting);
  if (journey.HasStarted()) journey.engine().Get<Settings>().Set(setting);
}

// Called before anything is changed, so a word that comes too late throws and leaves the options
// as they were.
static void MustComeFirst(const Journey& journey) {
  if (journey.HasStarted()) throw Failure("the game has been launched already");
}

static void FallOutOfStep(Journey& journey, Arguments) {
  MustComeFirst(journey);
  journey.options.in_step = false;
}

static void TakeScreen(Journey& journey, Arguments size) {
  MustComeFirst(journey);
  // Each Number() takes the next argument, so the width has to be read first: "screen 1280 720" is
  // 1280 wide.
  journey.options.width = static_cast<int>(size.Number());
  journey.options.height = static_cast<int>(size.Number());
}

static void MoveEast(Journey& journey, Arguments hours) {
  MustComeFirst(journey);
  const auto offset = static_cast<int32_t>(hours.Number());
  journey.utc_offset = offset * server::kHour;
  // The sign is turned round because POSIX counts the hours west of UTC: "time-zone 9" sets
  // "UTC-9", which is nine hours east.
  setenv("TZ", Format("UTC{0}", -offset).c_str(), 1);
  // Makes the C library read TZ again; until then it may go on with the old zone.
  tzset();
}

static void Prefer(Journey& journey, Arguments arguments) {
  // The key is read in a statement of its own, since C++ does not fix the order in which the
  // arguments of one call are evaluated.
  const std::string key = arguments.Word();
  journey.engine().Get<Preferences>().SetInt(key, static_cast<int32_t>(arguments.Number()));
}

static void CheckPreference(Journey& journey, Arguments arguments) {
  const std::string key = arguments.Word();
  const int32_t stored = journey.engine().Get<Preferences>().GetInt(key);
  // The failure tells the stored value, not the one that was expected.
  if (stored != static_cast<int32_t>(arguments.Number())) throw Failure(key + " is " + std::to_string(stored));
}

// Throws when the journey plays without a local server, so the words that use it need no check of
// their own.
static server::LocalServer& LocalServerOf(Journey& journey) {
  if (!journey.game().localServer()) throw Failure("only the local server can be told to fail");
  return *journey.game().localServer();
}

// Points the channel at port 1 of this machine, where normally nobody listens. PlugIn puts the
// local server's address back.
static void Unplug(Journey& journey, Arguments) { journey.engine().Get<Settings>().Set("channel_host", "127.0.0.1:1"); }
static void PlugIn(Journey& journey, Arguments) {
  journey.engine().Get<Settings>().Set("channel_host", LocalServerOf(journey).Address());
}

// A frame rate is kept as its inverse: "frame-rate 50" makes each frame 0.02 long.
AT_START {
  AddWord("set", Set);
  AddWord("prefer", Prefer);
  AddWord("preferred", CheckPreference);
  AddWord("trouble", [](Journey& journey, Arguments what) { LocalServerOf(journey).Misbehave(what.Rest()); });
  AddWord("lag", [](Journey& journey, Arguments frames) {
    journey.game().requests().longest_lag = static_cast<int32_t>(frames.Number());
  });
  AddWord("out-of-step", FallOutOfStep);
  AddWord("screen", TakeScreen);
  AddWord("time-zone", MoveEast);
  AddWord("unplug", Unplug);
  AddWord("plug", PlugIn);
  AddWord("expect", [](Journey& journey, Arguments error) { journey.expected_errors.push_back(error.Rest()); });
  AddWord("patience", [](Journey& journey, Arguments seconds) { journey.patience = seconds.Number(); });
  AddWord("do", [](Journey& journey, Arguments name) { journey.Play("journeys/steps/" + name.Word() + ".steps"); });
  AddWord("frame-rate", [](Journey& journey, Arguments rate) { journey.frame_time = 1 / rate.Number(); });
  AddWord("restart", [](Journey& journey, Arguments) { journey.End(); });
}

// ---- Waiting ----

static bool IsOpen(const std::string& panel) { return std::ranges::count(OpenPanels(), panel) > 0; }

// A part of a label is enough and case matters: "Gold" is found in "Gold: 300", "gold" is not.
static bool IsWritten(const std::string& text) {
  return std::ranges::any_of(Labels(), [&](const std::string& label) { return label.find(text) != label.npos; });
}

// A source's kind is the tag of its object; the clip has the name of its file.
static bool Sounds(const std::string& what) {
  // A source that plays muted or at volume zero is not heard. The word may be a tag or a file:
  // "door" also fits the clip "sounds/door.ogg".
  return std::ranges::any_of(Engine::Current().FindAll<AudioSource>(), [&](const AudioSource* source) {
    return source->IsPlaying() && source->volume > 0 && !source->mute &&
           (source->object().tag == what || (source->clip && source->clip->Name() == "sounds/" + what + ".ogg"));
  });
}

static bool IsScene(const std::string& name) { return Engine::Current().SceneName() == name; }

// The test is a template argument, so that each instance is a plain function that AddWord can
// take. With `wanted` false it waits until the test no longer holds, and the wait is named "... to
// go".
template <bool (*holds)(const std::string&), bool wanted = true>
static void WaitFor(Journey& journey, Arguments arguments) {
  const std::string what = arguments.Rest();
  journey.Until(wanted ? what : what + " to go", [&] { return holds(what) == wanted; });
}

static void WaitForLog(Journey& journey, Arguments arguments) {
  const std::string part = arguments.Rest();
  journey.Until("the log to say so", [&] { return journey.FindInLog(part); });
}

static void WaitForEnd(Journey& journey, Arguments) {
  // The loop is left when TryFrame() has no more frames to give; the clock only decides when to
  // give up. The deadline is set once, so frames do not push it back.
  for (const double end = journey.engine().clock.real_time + journey.patience; journey.TryFrame();)
    if (journey.engine().clock.real_time > end) throw Failure("waited in vain for the game to end");
  journey.End();
}

static void CheckReached(Journey& journey, Arguments arguments) {
  while (!arguments.IsEmpty()) {
    std::string name = arguments.Word();
    // A dungeon takes two words, to match the form in which WaysIn notes it: "reaches dungeon 6000
    // Panel_Map" looks for "dungeon 6000" and then for "Panel_Map".
    if (name == "dungeon") name += " " + arguments.Word();
    if (!journey.ways.Reached().contains(name)) throw Failure("no finger has led to " + name);
  }
}

static void Look(Journey& journey, Arguments) {
  // One frame first, so that the description includes what the last word has set going.
  journey.Frame();
  std::cout << DescribeScreen() << "reached:";
  for (const std::string& name : journey.ways.Reached()) std::cout << ' ' << name;
  std::cout << std::endl;
}

AT_START {
  AddWord("scene", WaitFor<IsScene>);
  AddWord("panel", WaitFor<IsOpen>);
  AddWord("gone", WaitFor<IsOpen, false>);
  AddWord("see", WaitFor<IsWritten>);
  AddWord("unsee", WaitFor<IsWritten, false>);
  AddWord("hear", WaitFor<Sounds>);
  AddWord("log", WaitForLog);
  AddWord("ends", WaitForEnd);
  AddWord("wait", [](Journey& journey, Arguments seconds) { journey.Wait(seconds.Number()); });
  AddWord("shot", [](Journey& journey, Arguments name) { journey.Shoot(name.Word()); });
  AddWord("reaches", CheckReached);
  AddWord("look", Look);
}

// ---- Fingers and keys ----

static void PressFor(Journey& journey, Arguments arguments) {
  // The name is taken before the number, which is why the point has a line of its own.
  const Vec2 point = Reach(journey, arguments.Word());
  Press(journey, point, arguments.Number());
}

// The last argument is the panel or label to come: no tap falls once it is there.
static void TapUntil(Journey& journey, Arguments arguments) {
  // The name is a single word and the goal is all the rest, so the name must be read first.
  const std::string name = arguments.Word(), goal = arguments.Rest();
  journey.Until(goal, [&] {
    if (IsOpen(goal) || IsScene(goal) || IsWritten(goal)) return true;
    // A target out of reach is no failure here: this round goes without a tap, and the next one
    // looks again until Until() gives up.
    if (const Target target = FindTarget(name); target.lack.empty()) Press(journey, target.point);
    journey.Wait(0.25);
    return false;
  });
}

static void DragOnto(Journey& journey, Arguments arguments) {
  const Vec2 from = Reach(journey, arguments.Word());
  // What is dragged has to take a press; the place where it is dropped need not.
  Drag(journey, from, Reach(journey, arguments.Word(), false));
}

static void Swipe(Journey& journey, Arguments arguments) {
  const Vec2 from = Reach(journey, arguments.Word(), false);
  // Braces evaluate from left to right, so the first number is surely x. With round brackets the
  // order would be open.
  const Vec2 way{static_cast<float>(arguments.Number()), static_cast<float>(arguments.Number())};
  // The numbers are a distance from the starting point, not a place on the screen.
  Drag(journey, from, from + way);
}

// One stroke through the dots whose numbers a label shows.
static void Trace(Journey& journey, Arguments arguments) {
  // The second word is the beginning of the dots' names: with the label "147" and "Dot" the stroke
  // goes through Dot1, Dot4 and Dot7. Each character is one dot, so a number of two digits cannot
  // be meant.
  const std::string label = arguments.Word(), dot = arguments.Word();
  // Called for its check alone, as the point is not used. The next line relies on it when it
  // dereferences the object.
  Reach(journey, label, false);
  const std::string path = FindTarget(label, false).object->GetComponent<Text>()->GetText();
  Input& input = journey.engine().Get<Input>();
  Vec2 place;
  for (size_t i = 0; i < path.size(); ++i) {
    place = Reach(journey, dot + path[i]);
    // The finger goes down on the first dot and stays down for the others. It gets a frame at
    // each, so that the game sees every place and not just the last.
    i == 0 ? input.Press(0, place) : input.Move(0, place);
    journey.Frame();
  }
  // `place` lives outside the loop so that the finger is lifted where it stopped; one more frame
  // lets the game notice.
  input.Release(0, place);
  journey.Frame();
}

static void Type(Journey& journey, Arguments arguments) {
  Press(journey, Reach(journey, arguments.Word()));
  // The field gets a frame to take the focus before any text arrives.
  journey.Frame();
  Write(journey, arguments.Rest());
  Hold(journey, Key::Enter);
}

static void HoldKey(Journey& journey, Arguments arguments) {
  static const std::map<std::string, Key> keys{
      {"left", Key::Left}, {"right", Key::Right}, {"up", Key::Up}, {"down", Key::Down}, {"enter", Key::Enter}};
  const auto key = keys.find(arguments.Word());
  // The back key is not in the map, as it has a word of its own.
  if (key == keys.end()) throw Failure("there is no such key");
  // Without a number the key is held for 0.
  Hold(journey, key->second, arguments.IsEmpty() ? 0 : arguments.Number());
}

// "tap" takes everything after it as one name, while "press", "drag" and "swipe" read theirs word
// by word because more arguments follow.
AT_START {
  AddWord("tap", [](Journey& journey, Arguments name) { Press(journey, Reach(journey, name.Rest())); });
  AddWord("press", PressFor);
  AddWord("keep-tapping", TapUntil);
  AddWord("drag", DragOnto);
  AddWord("swipe", Swipe);
  AddWord("trace", Trace);
  AddWord("type", Type);
  AddWord("hold", HoldKey);
  AddWord("back", [](Journey& journey, Arguments) { Hold(journey, Key::Back); });
}

}  // namespace journey
