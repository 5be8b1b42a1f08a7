/*
 * Carries the shared life of lesson overlays. Show clears old routines and content, then a
 * subclass starts its own coroutine. A LeadInPanel shows its cursor until the target screen is up,
 * opens the next panel and hides. A StepPanel runs CoSteps and hides, and its Hide records the
 * mission and logs the end, whether the steps ran out or the back button was used.
 */
#include "ui/tutorial/steps/StepPanels.h"

#include "core/Analytics.h"
#include "data/GlobalData.h"
#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "tables/Tutorial.h"
#include "ui/framework/UISound.h"
#include "ui/tutorial/Lesson.h"

using namespace Lesson;
using engine::Until;

OPERATIONS(StepPanel, OnBtnComment);

// ---- LessonPanel ----

void LessonPanel::Show() {
  UIPanel_Base::Show();
  // Subclasses start their routines after this call, since it would stop those started earlier.
  StopRoutines();
  HideContent();
}

void LessonPanel::Hide() {
  UIPanel_Base::Hide();
  engine().clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_1;
}

void LessonPanel::HideContent() {
  for (const auto& child : object().Children()) child->SetActive(false);
}

void LessonPanel::OnFrame() { engine().clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_2; }

// ---- LeadInPanel ----

void LeadInPanel::Show() {
  if (Screens().IsShowingTutorialPanel()) return Hide();
  LessonPanel::Show();
  StartRoutine(CoCheck());
}

Task<> LeadInPanel::AwaitEndOfTalk() {
  co_await Until([] { return !Screens().IsShowNpcMenu(); });
}

Task<> LeadInPanel::AwaitMoment() {
  co_await engine::Seconds(1);
  co_await AwaitEndOfTalk();
}

Task<> LeadInPanel::CoCheck() {
  co_await AwaitMoment();
  _gbjCursor->SetActive(true);
  co_await Until([this] { return Screens().IsShowingPanel(_row.target); });
  Screens().ShowPanel(_row.opens);
  if (!_row.start_event.empty()) Analytics::LogEvent(_row.start_event);
  Hide();
}

// ---- StepPanel ----

void StepPanel::Show() {
  LessonPanel::Show();
  StartRoutine(CoRun());
}

Task<> StepPanel::CoRun() {
  co_await CoSteps();
  Hide();
}

void StepPanel::Hide() {
  LessonPanel::Hide();
  // A tap that comes after hiding then finds nothing to call.
  _onTalk = nullptr;
  if (_row.mission) {
    Reach(*_row.mission, 1);
    Save();
  }
  LogEvent("finish");
}

Task<bool> StepPanel::HideByBackButton() {
  Hide();
  co_return true;
}

void StepPanel::LogEvent(const std::string& ending) const {
  // With events "a", the second step logs "a_step2" and hiding logs "a_finish".
  if (!_row.events.empty()) Analytics::LogEvent(_row.events + "_" + ending);
}

Task<> StepPanel::Take(int32_t number, Task<> step) {
  LogEvent("step" + std::to_string(number));
  co_await std::move(step);
}

void StepPanel::OnBtnComment() {
  PlayButtonSound();
  // The exchange empties _onTalk before the call, which is what the waiting Comment looks for.
  if (const auto read = std::exchange(_onTalk, nullptr)) read();
}

Task<> StepPanel::Comment(std::string text) {
  _textComment->SetText(text);
  // The empty lambda does nothing when called; being set is what marks the text as unread.
  _onTalk = [] {};
  co_await PointUntil(_gbjComment, [this] { return !_onTalk; });
  _textComment->SetText("");
}

Task<> StepPanel::Explain(int32_t talk, Ref<SceneObject> part) {
  const auto* row = RowOf<Table_Tutorial_Talk>(talk);
  const std::string text = row ? TableManager::GetString(row->_talk) : "";
  _gbjLock->SetActive(true);
  if (part) part->SetActive(true);
  co_await Comment(text);
  if (part) part->SetActive(false);
  _gbjLock->SetActive(false);
}

Task<> StepPanel::PointUntil(Ref<SceneObject> part, std::function<bool()> is_done) {
  part->SetActive(true);
  // Both parameters are held by value in the coroutine, so the captured reference stays valid
  // through the wait.
  co_await Until([&] { return is_done(); });
  part->SetActive(false);
}
