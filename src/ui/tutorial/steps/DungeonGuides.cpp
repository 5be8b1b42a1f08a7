// The guides through a first dungeon, and out of it.
#include "game/dungeon/DungeonClearManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Door.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/tutorial/Lesson.h"
#include "ui/tutorial/steps/GuideMark.h"
#include "ui/tutorial/steps/StepPanels.h"

using namespace Lesson;
using engine::Until;

namespace {

bool IsEndlessRun() { return DungeonInfo::Instance()._dungeonEndType == EDungeonEndType::Endress; }

// Points at the door that leads on, room after room, up to the last.
class UIPanel_Tutorial_Door_InDungeon final : public LessonPanel {
 public:
  void Show() override {
    constexpr int32_t kHighestLevel = 29;
    LessonPanel::Show();
    if (IsEndlessRun() || Level() > kHighestLevel) return Hide();
    StartRoutine(CoGoToInnDoor());
  }

  FIELDS(UIPanel_Base, _gbjGoToInnDoor, _gbjGoActionBtn)

 private:
  // Finds the first door of the hero's room that leads deeper; none where the guidance ends.
  static const Door* WayOn() {
    using enum EMapObjectType;
    const MapRoom* room = Player::Instance() ? Player::Instance()->FindRoom() : nullptr;
    if (!room || room->pIsBoss() || room->pIsLastRoom()) return nullptr;
    for (const Door* door : room->pDoors()) {
      const bool is_plain = door->pType() == Door_Up || door->pType() == Door_Down || door->pType() == Door_Inside;
      if (is_plain && door->pLinkedRoomID() > room->pID()) return door;
    }
    return nullptr;
  }

  Task<> CoGoToInnDoor() {
    co_await engine::Seconds(1);
    _gbjGoToInnDoor->object().SetActive(true);
    for (; const Door* door = WayOn(); co_await engine::NextFrame()) {
      _gbjGoToInnDoor->Follow(door->GetPosV2(), GuidePointer::kMargin);
      _gbjGoActionBtn->SetActive(door->FindRoom()->GetCollisionMapObj_WithPlayer() == door);
    }
    Hide();
    Complete(ETutorialMission::Quest1010_DoorInDungeon);
  }

  Ref<GuidePointer> _gbjGoToInnDoor;
  Ref<SceneObject> _gbjGoActionBtn;
};
REGISTER_COMPONENT(UIPanel_Tutorial_Door_InDungeon);

// Points at the way home once the pantry is cleared. It does not hide by itself.
class UIPanel_Tutorial_Portal final : public LessonPanel {
 public:
  void Show() override {
    LessonPanel::Show();
    if (DungeonInfo::Instance()._dungeonID == DungeonInfo::kTutorialDungeon) StartRoutine(CoCheckClear());
  }

  FIELDS(UIPanel_Base, _gbjCursor)

 private:
  Task<> CoCheckClear() {
    co_await Until([] { return DungeonClearManager::Instance() && DungeonClearManager::Instance()->GetIsSuccess(); });
    co_await engine::Seconds(1);
    _gbjCursor->SetActive(true);
    if (UIPanel_HUD* hud = UIPanel_HUD::_Instance()) hud->ShowHudMenuItem(UIPanel_HUD::EHudMenuItem::BattleHome, true);
    if (IsEndlessRun()) {
      co_await engine::Seconds(2);
    } else {
      co_await Until([] { return !Player::Instance() || Player::Instance()->IsDied_EnterPortal(); });
    }
    _gbjCursor->SetActive(false);
    Complete(ETutorialMission::PortalToVillage);
  }

  Ref<SceneObject> _gbjCursor;
};
REGISTER_COMPONENT(UIPanel_Tutorial_Portal);

}  // namespace
