// The lessons about the mailbox and the quest log.
#include "ui/hud/UIPanel_HUD.h"
#include "ui/quests/UIPanel_QuestLog.h"
#include "ui/social/mail/UIPanel_PlayerMailbox.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/steps/StepPanels.h"

using namespace Lesson;
using engine::Until;
using enum EUIPanelType;

namespace {

// ---- The mailbox ----

class UIPanel_Tutorial_PostBox_1 final : public LeadInPanel {
 public:
  UIPanel_Tutorial_PostBox_1() : LeadInPanel({Panel_PlayerMailbox, Panel_Tutorial_PostBox_2}) {}

 private:
  Task<> AwaitMoment() override {
    co_await LeadInPanel::AwaitMoment();
    co_await engine::EndOfFrame();
    if (UIPanel_HUD* hud = UIPanel_HUD::_Instance()) hud->ShowHudMenuItem(UIPanel_HUD::EHudMenuItem::Mail, true);
    co_await engine::EndOfFrame();
  }
};
REGISTER_COMPONENT(UIPanel_Tutorial_PostBox_1);

class UIPanel_Tutorial_PostBox_2 final : public StepPanel {
 public:
  UIPanel_Tutorial_PostBox_2() : StepPanel({ETutorialMission::Mail}) {}
  void OnBtnComment() override { Hide(); }

 private:
  Task<> CoSteps() override {
    const auto mailbox = co_await Screens().GetPanel<UIPanel_PlayerMailbox>(Panel_PlayerMailbox);
    const Lock back_key = LockBackKeyOf(mailbox);
    co_await Explain(1101 /* Presents travel by post as well. */);
  }
};
REGISTER_COMPONENT(UIPanel_Tutorial_PostBox_2);

// ---- The quest log ----

class UIPanel_Tutorial_TrackingQuest_1 final : public LeadInPanel {
 public:
  UIPanel_Tutorial_TrackingQuest_1() : LeadInPanel({Panel_QuestLog, Panel_Tutorial_TrackingQuest_2}) {}
};
REGISTER_COMPONENT(UIPanel_Tutorial_TrackingQuest_1);

// A lesson over the quest log: three steps, of which the last lasts until the log is closed.
class QuestLogLesson : public StepPanel {
 public:
  using StepPanel::StepPanel;

 protected:
  virtual Task<> CoStep_1() = 0;
  virtual Task<> CoStep_2() = 0;
  virtual Task<> CoStep_3() = 0;
  Task<> PointUntilLogCloses(Ref<SceneObject> finger) {
    return PointUntil(finger, [this] { return !_uiQuestLog->IsShow(); });
  }

  Ref<UIPanel_QuestLog> _uiQuestLog;

 private:
  Task<> CoSteps() override {
    _uiQuestLog = co_await Screens().GetPanel<UIPanel_QuestLog>(Panel_QuestLog);
    co_await CoStep_1();
    co_await CoStep_2();
    co_await CoStep_3();
  }
};

// Shows the button that leads to the main quest. Its blocker leaves that button free.
class UIPanel_Tutorial_TrackingQuest_2 final : public QuestLogLesson {
 public:
  UIPanel_Tutorial_TrackingQuest_2() : QuestLogLesson({ETutorialMission::TrackingQuest}) {}
  // The button does not close the log where the story is over, and the log's own lies below the blocker.
  void OnClick_Blocker() {
    if (_gbjCursor->IsActive()) Screens().HidePanel(Panel_QuestLog);
  }
  FIELDS(StepPanel, _gbjCursor)

 private:
  Task<> CoStep_1() override {
    _gbjLock->SetActive(true);
    co_await engine::NextFrame();
  }
  Task<> CoStep_2() override { return Comment(TableManager::GetString(256006 /* "Follow the story" */)); }
  Task<> CoStep_3() override { return PointUntilLogCloses(_gbjCursor); }

  Ref<SceneObject> _gbjCursor;
};
REGISTER_COMPONENT(UIPanel_Tutorial_TrackingQuest_2);
OPERATIONS(UIPanel_Tutorial_TrackingQuest_2, OnClick_Blocker);

class UIPanel_Tutorial_TrackingQuestDetail_1 final : public LeadInPanel {
 public:
  UIPanel_Tutorial_TrackingQuestDetail_1() : LeadInPanel({Panel_QuestLog, Panel_Tutorial_TrackingQuestDetail_2}) {}
};
REGISTER_COMPONENT(UIPanel_Tutorial_TrackingQuestDetail_1);

// Has the player open the details of a quest, and shows the button there that leads to it. Its finger goes on from the
// quest to that button by itself.
class UIPanel_Tutorial_TrackingQuestDetail_2 final : public QuestLogLesson {
 public:
  UIPanel_Tutorial_TrackingQuestDetail_2() : QuestLogLesson({ETutorialMission::QuestDetail}) {}
  FIELDS(StepPanel, _gbjCursorParent)

 private:
  Task<> CoStep_1() override {
    _gbjLock->SetActive(true);
    co_await PointUntil(_gbjCursorParent, [this] {
      return _uiQuestLog->Tutorial_TrackingDetail_DetailWindowActive() || !_uiQuestLog->IsShow();
    });
  }
  Task<> CoStep_2() override {
    _gbjLock->SetActive(false);
    if (_uiQuestLog->IsShow()) co_await Comment(TableManager::GetString(256007 /* Through each step */));
  }
  Task<> CoStep_3() override { return PointUntilLogCloses(_gbjCursorParent); }

  Ref<SceneObject> _gbjCursorParent;
};
REGISTER_COMPONENT(UIPanel_Tutorial_TrackingQuestDetail_2);

// Has a type of panel, but is none: the lesson ends with the second.
class UIPanel_Tutorial_TrackingQuestDetail_3 final : public Component {};
REGISTER_COMPONENT(UIPanel_Tutorial_TrackingQuestDetail_3);

}  // namespace
