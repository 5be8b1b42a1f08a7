#include "ui/settings/events/UIPanel_LockPattern.h"

#include "data/tables/TableManager.h"
#include "engine/storage/Preferences.h"
#include "engine/value/DateTime.h"
#include "ui/framework/UISound.h"
#include "ui/settings/events/LockPatternParts.h"

using engine::DateTime;

// The nine dots, the path to trace over them, and the minute's lock after three wrong traces in a row.
class UILockPatternManager final : public Component {
 public:
  // Draws a new path. `on_verdict` hears of each trace whether it was right.
  void LockPatternInitializing(std::function<void(bool)> on_verdict) {
    ResetVariable();
    MakeMatchPattern();
    GridItemInitializing();
    LineInitializing();
    activeButtonConfirm = std::move(on_verdict);
  }

  // Shows the help, the first time only.
  void LockPatternHelpShow() {
    if (Store().GetInt("LOCK_PATTERN_HELP", 1) != 1) return;
    lockPatternHelp->SetActive(true);
    Store().SetInt("LOCK_PATTERN_HELP", 0);
  }

  // Forgets the path and the trace.
  void Panel_Hide() {
    patternLenght = 0;
    correctMatchPattern.clear();
    inputMatchPattern.clear();
  }

  void OnFrame() override { CheckFailTime(); }

  FIELDS(Component, gridPattern, correctMatchPatternNumberText, inputNumberText, failDimText, _strokes, lockPatternHelp,
         failDim)

 private:
  using Dot = UILockPatternGridItem;

  static constexpr int32_t gridPatternSize = 3, minPatternLenght = 3, maxPatternLenght = 6, failCount = 2;
  static constexpr double unlockFailTimeMinutes = 1;
  static constexpr double unlockFail = unlockFailTimeMinutes * 60;  // seconds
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

  void ResetVariable() {
    Panel_Hide();
    patternLenght = engine().random.Range(minPatternLenght, maxPatternLenght);
    currentItem = nextItem = nullptr;
    pass = isMatchDrag = false;
    inputNumberText->SetText(TableManager::GetString(3048 /* Draw the path */));
    ResumeLock();
  }

  void MakeMatchPattern() {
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

  void GridItemInitializing() {
    const Dot::Handlers handlers{.down = Bind(this, &UILockPatternManager::StartMatchPattern),
                                 .up = Bind(this, [this](Dot&, int32_t) { EndMatchPattern(); }),
                                 .enter = Bind(this, &UILockPatternManager::InsertPattern),
                                 .exit = Bind(this, [this](Dot& dot, int32_t) { PassedItem(dot); }),
                                 .drag = Bind(this, &UILockPatternManager::DrawPattern)};
    for (int32_t number = 0; const auto& dot : gridPattern) dot->Initializing(number++, handlers);
  }

  void LineInitializing() {
    for (const auto& stroke : _strokes) stroke->object().SetActive(false);
  }

  void StartMatchPattern(Dot& dot, int32_t number) {
    if (pass) return;
    isMatchDrag = true;
    inputMatchPattern.clear();
    AddToTrace(dot, number);
    BeginStroke(dot);
  }

  void InsertPattern(Dot& dot, int32_t number) {
    nextItem = &dot;
    if (!isMatchDrag) return;
    AddToTrace(dot, number);
    DrawPattern(dot.Center());
  }

  // The dot that was just left cannot be entered again before another has been.
  void PassedItem(Dot& dot) {
    for (const auto& other : gridPattern)
      if (other != &dot) other->ResetItem();
    if (isMatchDrag) BeginStroke(dot);
  }

  void DrawPattern(Vec2 finger) {
    if (isMatchDrag) LineImage->DrawLine(currentItem->Center(), nextItem ? nextItem->Center() : finger);
  }

  void EndMatchPattern() {
    if (!std::exchange(isMatchDrag, false)) return;
    LineImage->EndDrawLine();
    LineImage->object().SetActive(bool(nextItem));  // one that ends between the dots goes
    nextItem = nullptr;
    CheckPass();
    if (tryCount() <= failCount) return;
    SetFailTime(Now());
    failDim->SetActive(true);
  }

  void CheckPass() {
    pass = inputMatchPattern == correctMatchPattern;
    activeButtonConfirm(pass);
    inputNumberText->SetText(TableManager::GetString(pass ? 3044 /* Right! */ : 3045 /* Not quite. */));
    tryCount() = pass ? 0 : tryCount() + 1;
    if (pass) return;
    LineInitializing();
    for (const auto& dot : gridPattern) dot->EndDragPattern();
  }

  void AddToTrace(Dot& dot, int32_t number) {
    dot.ShowPatternOn();
    inputMatchPattern.push_back(number);
    inputNumberText->SetText(Digits(inputMatchPattern));
  }

  // Each step has a stroke of its own, so that the whole trace stays in sight.
  void BeginStroke(Dot& from) {
    currentItem = &from;
    nextItem = nullptr;
    LineImage = _strokes[(inputMatchPattern.size() - 1) % _strokes.size()];
    LineImage->object().SetActive(true);
    LineImage->ResetLine();
    LineImage->StartDrawLine();
    LineImage->ChangeLinePosition(from.Center());
  }

  // ---- The lock ----

  // Takes up a lock of an earlier showing, or of an earlier run of the game.
  void ResumeLock() {
    failTime = DateTime::Parse(Store().GetString(kFailTimeKey)).value_or(DateTime());
    if (Now() < failTime) SetFailTime(Now());  // the clock has been set back
    failDim->SetActive(true);
    CheckFailTime();
  }

  void SetFailTime(DateTime time) {
    failTime = time;
    Store().SetString(kFailTimeKey, time.Format());
    Store().Save();
  }

  void CheckFailTime() {
    if (!failDim->IsActive()) return;
    const double passed = Now() - failTime;
    if (passed <= unlockFail)
      return failDimText->SetText(TableManager::GetString(3046 /* Wait {0} seconds. */, unlockFail - passed));
    failDim->SetActive(false);
    tryCount() = 0;
    SetFailTime({});
  }

  std::vector<Ref<Dot>> gridPattern;  // row by row
  std::vector<Ref<UILineImage>> _strokes;
  Ref<Text> correctMatchPatternNumberText, inputNumberText, failDimText;
  Ref<SceneObject> lockPatternHelp, failDim;

  Ref<UILineImage> LineImage;      // the stroke that follows the finger
  Ref<Dot> currentItem, nextItem;  // where it begins, and the dot that the finger is on
  int32_t patternLenght = 0;
  std::vector<int32_t> correctMatchPattern, inputMatchPattern;
  bool isMatchDrag = false, pass = false;
  DateTime failTime;
  std::function<void(bool)> activeButtonConfirm;
};
REGISTER_COMPONENT(UILockPatternManager);
OPERATIONS(UILockPatternManager, LockPatternHelpShow, Panel_Hide);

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
