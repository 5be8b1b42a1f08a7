#pragma once
#include "core/time/TimeScaler.h"
#include "enums/Tutorial.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"

struct DBGame_tb_player;

// The words in which lessons and guides are written; only source files include this.
namespace Lesson {

// How far before somebody a hero stops who is led there: near enough to talk.
inline constexpr float kHalfStep = 0.16f;

// The quests that the missions lead through, in their order.
inline constexpr int32_t kPantryQuest = 1010, kPurchaseQuest = 3010, kUndercroftQuest = 4020, kAnvilQuest = 3080;

// ---- The hero and its progress. Records are looked up at each call: a reply may have replaced them. ----

int32_t Level();
bool IsDone(ETutorialMission mission);
// Notes the step that a mission has reached, unless it is done. Neither of these saves.
void Reach(ETutorialMission mission, int32_t step);
void Complete(ETutorialMission mission);
void Save();
void CompleteAndSave(ETutorialMission mission);

bool HasBegun(int32_t quest_id);
bool HasCompleted(int32_t quest_id);
bool WasPaid(int32_t quest_id);
bool HasCleared(int32_t dungeon_id, int32_t stage_no);
// Whether the stage that a quest asks for has ever been cleared.
bool HasClearedStageOf(int32_t quest_id);

// ---- The screen ----

inline UIManager& Screens() { return *UIManager::Instance(); }
bool IsInDungeon();
// Whether the missions are leading the player, who may then not back out of their screens.
bool IsLed();
// Whether a panel is on screen, also while it fades in or out.
bool IsUp(EUIPanelType panel);
inline bool IsSeen(const Ref<SceneObject>& object) { return object && object->IsActiveInScene(); }
// Whether the player has a letter open.
bool IsReadingLetter();
// Whether a request waits, or is on its way.
bool IsAsking();
// Finds the button by which a talk, a celebration or a result goes on; none if nothing waits for a tap.
SceneObject* WaitingButton();

// ---- Locks. Each lasts as long as its scope, however the routine ends. ----

class [[nodiscard]] Lock {
 public:
  // `set` is told true now, and false in the end.
  explicit Lock(std::function<void(bool locked)> set) : _set(std::move(set)) { _set(true); }
  Lock(const Lock&) = delete;
  ~Lock() { _set(false); }

 private:
  std::function<void(bool)> _set;
};
Lock LockControls();
Lock LockBackKey();
// Gives the back key back within the missions, and with it all ways out of screens, while nothing can be guided.
Lock LetRoam();
Lock LockButton(Ref<Button> button);
Lock StopTheGame(TimeScaler::EPauseOwnerType owner);
// Lets one screen ignore the back key.
template <class Panel>
Lock LockBackKeyOf(Ref<Panel> panel) {
  return Lock([panel](bool locked) {
    if (panel) panel->pIsBackButton(!locked);
  });
}

}  // namespace Lesson
