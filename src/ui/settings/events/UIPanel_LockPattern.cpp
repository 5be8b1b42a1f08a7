#include "ui/settings/events/UIPanel_LockPattern.h"

#include "data/tables/TableManager.h"
#include "engine/storage/Preferences.h"
#include "engine/value/DateTime.h"
#include "ui/framework/UISound.h"
#include "ui/framework/parts/UIEvent.h"

using engine::DateTime;

// The nine dots, the path to trace over them, and the minute's lock after three wrong traces in a row.
class UILockPatternManager final : public Component {
 public:
  // Draws a new path. `on_verdict` hears of each trace whether it was right.
  void LockPatternInitializing(std::function<void(bool)> on_verdict) {
    activeButtonConfirm = std::move(on_verdict);
    pass = isMatchDrag = false;
    MakeMatchPattern();
    ClearTrace();
    inputNumberText->SetText(TableManager::GetString(3048 /* Draw the path */));
    failTime = DateTime::Parse(Store().GetString(kFailTimeKey)).value_or(DateTime());
    if (Now() < failTime) SetFailTime(Now());  // the clock has been set back
    failDim->SetActive(true);
    CheckFailTime();
  }

  // Shows the help, the first time only.
  void LockPatternHelpShow() {
    lockPatternHelp->SetActive(Store().GetInt("LOCK_PATTERN_HELP", 1) == 1);
    Store().SetInt("LOCK_PATTERN_HELP", 0);
  }

  void OnCreated() override {
    for (int32_t dot = 0; dot < std::ssize(gridPattern); ++dot) {
      UIEvent& finger = *gridPattern[static_cast<size_t>(dot)];
      finger.onPointerDown = [this, dot](auto&, auto&) { StartMatchPattern(dot); };
      finger.onPointerEnter = [this, dot](auto&, auto&) { InsertPattern(dot); };
      finger.onDrag = [this](auto&, const engine::PointerEvent& event) { DrawPattern(event.position); };
      finger.onPointerUp = [this](auto&, auto&) { EndMatchPattern(); };
    }
  }
  void OnFrame() override { CheckFailTime(); }

  FIELDS(Component, gridPattern, correctMatchPatternNumberText, inputNumberText, failDimText, _strokes, lockPatternHelp,
         failDim)

 private:
  static constexpr int32_t gridPatternSize = 3, minPatternLenght = 3, maxPatternLenght = 6, failCount = 2;
  static constexpr double kLockSeconds = 60;
  static constexpr char kFailTimeKey[] = "LOCK_PATTERN_FAILTIME";

  // Wrong traces in a row; it outlives the panel.
  struct Tries {
    int32_t tryCount = 0;
  };
  int32_t& tryCount() const { return engine().Get<Tries>().tryCount; }
  engine::Preferences& Store() const { return engine().Get<engine::Preferences>(); }
  DateTime Now() const {
    return DateTime(1970, 1, 1).AddSeconds(static_cast<double>(engine().clock.LocalMilliseconds() / 1000));
  }

  static std::string Digits(const std::vector<int32_t>& dots) {
    std::string digits;
    for (const int32_t dot : dots) digits += std::to_string(dot + 1);
    return digits;
  }

  // ---- The path ----

  void MakeMatchPattern() {
    const int32_t patternLenght = engine().random.Range(minPatternLenght, maxPatternLenght);
    correctMatchPattern = {engine().random.Range(0, gridPatternSize * gridPatternSize)};
    while (std::ssize(correctMatchPattern) < patternLenght)
      correctMatchPattern.push_back(ChoicePattern(correctMatchPattern.back()));
    correctMatchPatternNumberText->SetText(Digits(correctMatchPattern));
  }

  // Draws a neighbour: above, below, left or right.
  int32_t ChoicePattern(int32_t dot) const {
    const int32_t row = dot / gridPatternSize, column = dot % gridPatternSize, last = gridPatternSize - 1;
    std::vector<int32_t> neighbours;
    if (row > 0) neighbours.push_back(dot - gridPatternSize);
    if (row < last) neighbours.push_back(dot + gridPatternSize);
    if (column > 0) neighbours.push_back(dot - 1);
    if (column < last) neighbours.push_back(dot + 1);
    return neighbours[engine().random.Below(neighbours.size())];
  }

  // ---- Tracing ----

  SceneObject& Dot(int32_t dot) const { return gridPattern[static_cast<size_t>(dot)]->object(); }

  void StartMatchPattern(int32_t dot) {
    if (pass) return;
    ClearTrace();
    isMatchDrag = true;
    InsertPattern(dot);
  }

  void InsertPattern(int32_t dot) {
    if (!isMatchDrag || (!inputMatchPattern.empty() && inputMatchPattern.back() == dot)) return;
    DrawPattern(Dot(dot).Position().xy());
    inputMatchPattern.push_back(dot);
    Dot(dot).Find("patternOn")->SetActive(true);
    inputNumberText->SetText(Digits(inputMatchPattern));
  }

  // Draws the stroke from the last dot to a point of the screen.
  void DrawPattern(Vec2 to) {
    if (!isMatchDrag || inputMatchPattern.empty()) return;
    RectTransform& stroke = *_strokes[(inputMatchPattern.size() - 1) % _strokes.size()];
    SceneObject& from = Dot(inputMatchPattern.back());
    const Vec2 way = from.ToLocal(to);
    stroke.SetActive(true);
    stroke.object().SetPosition(from.Position());
    stroke.SetWidth(way.Length());
    stroke.object().SetLocalRotation(std::atan2(way.y, way.x) * 57.29578f);
  }

  void EndMatchPattern() {
    if (!std::exchange(isMatchDrag, false)) return;
    _strokes[(inputMatchPattern.size() - 1) % _strokes.size()]->SetActive(false);
    pass = inputMatchPattern == correctMatchPattern;
    activeButtonConfirm(pass);
    inputNumberText->SetText(TableManager::GetString(pass ? 3044 /* Right! */ : 3045 /* Not quite. */));
    tryCount() = pass ? 0 : tryCount() + 1;
    if (!pass) ClearTrace();
    if (tryCount() <= failCount) return;
    SetFailTime(Now());
    failDim->SetActive(true);
  }

  void ClearTrace() {
    inputMatchPattern.clear();
    for (const auto& dot : gridPattern) dot->object().Find("patternOn")->SetActive(false);
    for (const auto& stroke : _strokes) stroke->SetActive(false);
  }

  // ---- The lock ----

  void SetFailTime(DateTime time) {
    failTime = time;
    Store().SetString(kFailTimeKey, time.Format());
    Store().Save();
  }

  void CheckFailTime() {
    if (!failDim->IsActive()) return;
    const double passed = Now() - failTime;
    if (passed <= kLockSeconds)
      return failDimText->SetText(TableManager::GetString(3046 /* Wait {0} seconds. */, kLockSeconds - passed));
    failDim->SetActive(false);
    tryCount() = 0;
    SetFailTime({});
  }

  std::vector<Ref<UIEvent>> gridPattern;  // row by row
  std::vector<Ref<RectTransform>> _strokes;
  Ref<Text> correctMatchPatternNumberText, inputNumberText, failDimText;
  Ref<SceneObject> lockPatternHelp, failDim;

  std::vector<int32_t> correctMatchPattern, inputMatchPattern;
  bool isMatchDrag = false, pass = false;
  DateTime failTime;
  std::function<void(bool)> activeButtonConfirm;
};
REGISTER_COMPONENT(UILockPatternManager);
OPERATIONS(UILockPatternManager, LockPatternHelpShow);

REGISTER_COMPONENT(UIPanel_LockPattern);
OPERATIONS(UIPanel_LockPattern, OnClick_Confirm, OnClick_Hide);

void UIPanel_LockPattern::Show() {
  UIPanel_Base::Show();
  btnPassConfirm->interactable = false;
  lockPattern->LockPatternInitializing([this](bool is_right) { btnPassConfirm->interactable = is_right; });
}

void UIPanel_LockPattern::Hide() {
  UIPanel_Base::Hide();
  btnPassConfirm->interactable = false;
}

void UIPanel_LockPattern::OnClick_Confirm() {
  PlayButtonSound();
  if (AfterPassAction) AfterPassAction();
  Hide();
}

void UIPanel_LockPattern::OnClick_Hide() {
  PlayButtonSound();
  Hide();
}

void UIPanel_LockPattern::ListFields(engine::FieldList& fields) {
  UIPanel_Base::ListFields(fields);
  fields.Add("btnPassConfirm", btnPassConfirm);
  fields.Add("lockPattern", lockPattern);
}
