/*
 * Handles taps on the places and villages of the map and passes them on through eventClick, which
 * the map has to set. A stage point reacts fully only after Init, and before passing a tap on it
 * may explain the place to a newcomer. Locks are a matter of looks for a stage point, which
 * forwards the tap anyway, while a locked village has its button turned off.
 */
#include "ui/stages/map/UIDungeonEnterancePoint.h"

#include "core/EditorDebug.h"
#include "data/PlayedHero.h"
#include "engine/storage/Preferences.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/framework/panels/UIPanel_ContentsInformation.h"
#include "ui/items/ItemScreens.h"
#include "ui/stages/StageWidgets.h"

REGISTER_COMPONENT(UIDungeonEnterancePoint_Stage);
OPERATIONS(UIDungeonEnterancePoint_Stage, OnClick_ShowDungeonMapList);
REGISTER_COMPONENT(UIDungeonEnterancePoint_Village);
OPERATIONS(UIDungeonEnterancePoint_Village, OnClick);

void UIDungeonEnterancePoint_Stage::OnCreated() {
  if (!_go_lock) EditorDebug::LogError("no assigned lock obj");
  ItemScreens::ShowPart(_go_chest, false);
  // The argument means open, so a new point starts without a lock until the map sets the real
  // state.
  SetLock(true);
}

void UIDungeonEnterancePoint_Stage::SetLock(bool open) {
  ItemScreens::ShowPart(_go_lock, !open);
  if (_icon) _icon->effects.grey = open ? 0 : 1;
}

void UIDungeonEnterancePoint_Stage::OnClick_ShowDungeonMapList() {
  PlayButtonSound();
  // Before Init a tap leads nowhere; only a place announced for later gives an answer.
  if (_isOpen)
    StartRoutine(CoClick());
  else if (afterUpdate)
    Tell(3102 /* Not open yet */);
}

Task<> UIDungeonEnterancePoint_Stage::CoClick() {
  const bool is_locked = _go_lock && _go_lock->IsActive();
  // Asking can use up the mark of a first visit, so a locked place does not ask and keeps its text
  // for later.
  const int32_t title = is_locked ? 0 : TakeFirstVisitText();
  // Text follows title by one: 90000 goes with 90001. The tap is passed on only after this wait.
  if (title != 0) co_await UIPanel_ContentsInformation::ShowInformation(UIManager::Instance(), title, title + 1);
  if (eventClick) eventClick(*this);
}

int32_t UIDungeonEnterancePoint_Stage::TakeFirstVisitText() const {
  using namespace StageRules;
  // For these places no mark is stored; the text returns at each tap until the hero has cleared
  // one of the stages.
  const auto never_cleared = [](int32_t dungeon, std::initializer_list<int32_t> stages) {
    return std::ranges::none_of(stages, [&](int32_t no) { return TheHero().GetStageClearCount(dungeon, no) > 0; });
  };
  const auto is_new_on_device = [&preferences = engine().Get<engine::Preferences>()](const char* key) {
    // Testing also sets the mark, so this is true just once for a key, whichever hero is played.
    // It is saved at once, so that it survives an abrupt end.
    if (preferences.GetInt(key) == 1) return false;
    preferences.SetInt(key, 1);
    preferences.Save();
    return true;
  };
  switch (type) {
    case EDungeonType::Field: return never_cleared(kFirstFieldId, {1, 2, 3, 4, 5}) ? 90000 /* The Fields */ : 0;
    case EDungeonType::Dungeon: return never_cleared(kFirstDungeonId, {1, 2, 3, 4, 5}) ? 90002 /* The Dungeons */ : 0;
    case EDungeonType::Boss: return never_cleared(kFirstDungeonId, {4, 8, 12, 16}) ? 90004 /* The Bosses */ : 0;
    case EDungeonType::Raid:
      // The mark is tested first and is therefore set even for a hero who has cleared the raid and
      // gets no text.
      return is_new_on_device("RAIDINFO") && never_cleared(kRaidId, {1}) ? 90006 /* Colossus */ : 0;
    case EDungeonType::Mine: return never_cleared(kMineId, {1, 2, 3}) ? 90008 /* The Whistling Mine */ : 0;
    case EDungeonType::PVP: return is_new_on_device("PVPNORMALINFO") ? 90018 /* The Arena */ : 0;
    default: return 0;
  }
}

void UIDungeonEnterancePoint_Village::OnCreated() {
  Lock(true);
  // Lock has just turned the button off; this has to come after it. The village then hides its
  // icon and name but can be tapped until the map calls Lock.
  _btn->interactable = true;
}

void UIDungeonEnterancePoint_Village::Lock(bool isLock) {
  _btn->interactable = !isLock;
  ItemScreens::ShowPart(_gbjIcon, !isLock);
  ItemScreens::ShowPart(_gbjName, !isLock);
}

void UIDungeonEnterancePoint_Village::OnClick() {
  PlayButtonSound();
  if (eventClick) eventClick(*this);
}
