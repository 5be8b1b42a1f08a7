// What the showroom's pages do beyond what their layouts say.
#include "engine/core/Engine.h"
#include "engine/graphics/Camera.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Event.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/window/Input.h"

using namespace engine;

namespace {

// Fills the list on its object with a thousand rows of two heights, and travels through them.
class ListDemo final : public Component {
 public:
  void OnStarted() override {
    ListView& list = *GetComponent<ListView>();
    list.Init(1000, Bind(this, [](ListView& rows, int32_t index) -> SceneObject* {
                // Every fifth row is a shelf. Indexes count from 0 and labels from 1: index 0
                // reads "no. 1", index 4 "Shelf 1", index 5 "no. 6" and index 9 "Shelf 2".
                const bool is_shelf = index % 5 == 4;
                SceneObject* row = rows.NewRow(is_shelf ? "Chapter" : "Entry");
                row->GetComponentInChildren<Text>()->SetText(is_shelf ? "Shelf " + std::to_string(index / 5 + 1)
                                                                      : "Jar of pickled moonlight, no. " +
                                                                            std::to_string(index + 1));
                return row;
              }));
    StartRoutine(Travel());
  }

  Task<> Travel() {
    ListView& list = *GetComponent<ListView>();
    while (!list.IsDragged()) {
      // Set anew each frame, so the pace holds until the list is dragged. The loop then ends for
      // good, as OnStarted is what starts it.
      list.velocity = {0, 160};
      co_await NextFrame();
    }
  }
};
REGISTER_COMPONENT(ListDemo);

// Writes one sentence after the other, letter by letter, into the text on its object.
class StoryDemo final : public Component {
 public:
  std::vector<std::string> sentences;

  void OnStarted() override { StartRoutine(Tell()); }
  void ListFields(FieldList& fields) override { fields.Add("sentences", sentences); }

  Task<> Tell() {
    Text& text = *GetComponent<Text>();
    // The condition comes before each round, so an empty list ends the routine before `%
    // sentences.size()` could divide by zero. After the last sentence the index returns to 0.
    for (size_t i = 0; !sentences.empty(); i = (i + 1) % sentences.size()) {
      text.SetText(sentences[i]);
      // Hides the new sentence at once, in the same step that sets it, so that it does not appear
      // whole before its first letter.
      text.visible_letters = 0;
      const int32_t letters = text.LetterCount();
      // The time grows with the length, 0.03 seconds a letter: 40 letters take 1.2 seconds. Linear
      // easing keeps the pace even.
      co_await TweenTo(text, &Text::visible_letters, letters, static_cast<float>(letters) * 0.03f).With(Ease::Linear);
      co_await Seconds(1.2);
    }
  }
};
REGISTER_COMPONENT(StoryDemo);

// Goes from one camera to the other and back.
class CameraDemo final : public Component {
 public:
  Ref<Camera> here, there;

  void Pass() {
    CameraTransition& transition = *GetComponent<CameraTransition>();
    // A call during a transition changes nothing; otherwise the swap below would turn the
    // direction round while the first passage is still under way.
    if (transition.IsPassing()) return;
    transition.Run(*here, *there);
    // After the swap `here` is the camera just travelled to, so the next call goes back.
    std::swap(here, there);
  }
  void OnStarted() override { CallLater("Pass", 1.9, Bind(this, &CameraDemo::Pass), 4); }
  void ListFields(FieldList& fields) override {
    fields.Add("here", here);
    fields.Add("there", there);
  }
};
REGISTER_COMPONENT(CameraDemo);
OPERATION(CameraDemo, Pass);

// Tells what the fingers and keys do.
class TouchDemo final : public Component {
 public:
  void OnFrame() override {
    const Input& input = engine().Get<Input>();
    // Built from nothing each frame, so a finger or key that is let go drops out of the text by
    // itself.
    std::string told;
    for (const Pointer& pointer : input.Pointers())
      told += "Finger " + std::to_string(pointer.id) + " at " + std::to_string(std::lround(pointer.position.x)) + ", " +
              std::to_string(std::lround(pointer.position.y)) + "\n";
    // The sign tells the direction, and 0 means there is no pinch to report.
    if (input.Pinch() != 0) told += input.Pinch() > 0 ? "Fingers move apart\n" : "Fingers come together\n";
    constexpr std::array<std::pair<Key, const char*>, 4> keys{
        {{Key::Up, "Up"}, {Key::Down, "Down"}, {Key::Enter, "Enter"}, {Key::Backspace, "Backspace"}}};
    for (const auto& [key, name] : keys)
      if (input.IsHeld(key)) told += std::string(name) + " is held\n";
    GetComponent<Text>()->SetText(told.empty() ? "Touch the screen, or hold a key" : told);
  }
};
REGISTER_COMPONENT(TouchDemo);

}  // namespace
