#pragma once
#include "ui/tutorial/UIPanel_TutorialBase.h"

enum class ETutorialMission : int32_t;

// A small overlay that points at other screens. Its parts are its children, which are off until a step shows them; its
// routines end when it hides. While it shows the fixed step is the slow one.
class LessonPanel : public UIPanel_TutorialBase {
 public:
  void Show() override;
  void Hide() override;
  void HideContent();
  void OnFrame() override;
};

// Points at a button of the HUD until the screen behind it opens, and hands over to the StepPanel for that screen.
class LeadInPanel : public LessonPanel {
 public:
  struct Row {
    EUIPanelType target, opens;
    std::string start_event{};  // for analytics; may be empty
  };
  explicit LeadInPanel(Row row) : _row(std::move(row)) {}

  // Hides it instead while a lesson is on, also its own.
  void Show() override;
  FIELDS(UIPanel_Base, _gbjCursor)

 protected:
  // Waits for the moment to point: a second, and the end of a talk.
  virtual Task<> AwaitMoment();
  Task<> AwaitEndOfTalk();

 private:
  Task<> CoCheck();

  Row _row;
  Ref<SceneObject> _gbjCursor;
};

// Leads through a screen step by step, and hides after the last. However it ends, its mission counts as begun.
class StepPanel : public LessonPanel {
 public:
  struct Row {
    std::optional<ETutorialMission> mission{};
    std::string events{};  // how the names of its analytics events begin; empty for none
  };
  explicit StepPanel(Row row) : _row(std::move(row)) {}

  void Show() override;
  void Hide() override;
  // Ends the lesson: the screen below it answers the next press.
  Task<bool> HideByBackButton() override;
  virtual void OnBtnComment();
  FIELDS(UIPanel_Base, _gbjComment, _textComment, _gbjLock)

 protected:
  // The steps. What they lock in other screens they hold as a Lesson::Lock.
  virtual Task<> CoSteps() = 0;

  // Tells analytics that the step of this number begins, and runs it.
  Task<> Take(int32_t number, Task<> step);
  // Shows the comment box with a text until it is tapped.
  Task<> Comment(std::string text);
  // Does so with a row of Table_Tutorial_Talk, in front of the blocker and beside a part that may be none.
  Task<> Explain(int32_t talk, Ref<SceneObject> part = {});
  Task<> PointUntil(Ref<SceneObject> part, std::function<bool()> is_done);

  Ref<SceneObject> _gbjComment, _gbjLock;

 private:
  Task<> CoRun();
  void LogEvent(const std::string& ending) const;

  Row _row;
  Ref<Text> _textComment;
  std::function<void()> _onTalk;
};

// The first active skill that the hero can use and has on no button; 0 for none.
int32_t SpareSkill();
