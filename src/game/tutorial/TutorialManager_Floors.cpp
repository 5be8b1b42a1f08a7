// The scenes that lead from the first words to the village.
#include "app/camera/CameraManager.h"
#include "app/sound/GameSoundManager.h"
#include "core/EditorDebug.h"
#include "data/lookups/Tools.h"
#include "engine/core/Finisher.h"
#include "game/combat/CharacterStatus.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/hero/Player.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Lantern.h"
#include "game/map/Map.h"
#include "game/map/drops/DropItemManager.h"
#include "game/map/objects/Props.h"
#include "game/monsters/Monster.h"
#include "game/motion/Motion.h"
#include "game/tutorial/TutorialManager.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/tutorial/dungeon/UIPanel_Tutorial.h"

using namespace engine;

static constexpr sound BGM_Tutorial{252002};

// The two scenes at the shelf run side by side, until one of them stops the other.
static constexpr char kPastTheShelf[] = "CoUpdate_Scene_Floor01_400_Shelf",
                      kAtTheShelf[] = "CoUpdate_Scene_Floor01_500_Shelf";

// ---- What scenes wait for ----

Job<> TutorialManager::Talk(int32_t scene) { return _uiTutorial->StartTalk(GetTalks(scene)); }

// There is room for one waiting action only: a second call replaces the handler of the first.
// Scenes that wait for the button must therefore not overlap.
Job<> TutorialManager::NextAction() {
  Job<> pressed;
  _onAction = Finisher(pressed);
  return pressed;
}

// The press that ends the wait with true is held back: the thing has not been used yet, so the
// caller must call DoInteraction itself once its lines are read.
Task<bool> TutorialManager::AwaitActionAt(EMapObjectType type) {
  const int32_t room = _me->pRoomID();
  for (;;) {
    const Job<> pressed = NextAction();
    co_await Until([&] { return pressed.Done() || _me->pRoomID() != room; });
    // Cleared on both ways out. Otherwise, after a change of room, the next press would go to a
    // job that nobody awaits instead of doing its usual work.
    _onAction = nullptr;
    if (!pressed.Done()) co_return false;
    if (Touched() && Touched()->pType() == type) co_return true;
    // The press was meant for something else, such as a door, so it takes its usual effect and the
    // loop waits for another.
    _me->DoInteraction();
  }
}

Task<> TutorialManager::AwaitRoom(int32_t roomID) {
  // A later room counts as well, so a scene that starts late does not get stuck: waiting for room
  // 1 ends at once for a hero already in room 2.
  co_await Until([&] { return _me->pRoomID() >= roomID; });
}

// ---- The first room ----

Task<> TutorialManager::CoUpdate_Scene_Floor01_100() {
  _uiTutorial->LockControl(true);
  co_await Seconds(2.5f);
  _uiTutorial->LockControl(false);
  co_await _uiTutorial->StartTalk(GetTalks(100), {.isAutoHide = false});
  _uiTutorial->StopTalk();
  StartRoutine(CoUpdate_Scene_Floor01_300_Move());
}

Task<> TutorialManager::CoUpdate_Scene_Floor01_200_Lantern() {
  const auto oil = [] { return Inventory::Instance().GetItemCountInInventory(ItemId::kLanternOil); };
  _uiTutorial->StartScene_200_Lantern(GetTalks(200));
  if (Lantern* lantern = Lantern::Instance()) lantern->ShowLantern();
  // The exchange yields the count of the frame before and stores the present one. With 3 known and
  // 2 left it compares 3 with 2 and shows the lines; on the next frame 2 meets 2 and nothing
  // happens. The loop ends at zero.
  for (int32_t known = oil(); oil() > 0; co_await NextFrame())
    if (std::exchange(known, oil()) != oil())
      _uiTutorial->StartTalk(GetTalks(210), {.isLock = false, .timeScale = 1, .isInput = false, .isStartFade = false});
  co_await Seconds(0.3f);
  _uiTutorial->StopTalk();
  co_await _uiTutorial->StopScene_2_Lantern(GetTalks(220));
  StartRoutine(CoUpdate_Scene_Floor01_300_Move());
}

Task<> TutorialManager::CoUpdate_Scene_Floor01_300_Move() {
  co_await Seconds(0.3f);
  _uiTutorial->StartScene_300_Move(GetTalks(300));
  // Only ground gained to the right counts. From x = 2.0 the hero must reach 2.7, and steps to the
  // left merely lengthen the way.
  const float checkX = _me->GetPosV2().x + 0.7f;
  co_await Until([&] { return _me->GetPosV2().x >= checkX; });
  co_await _uiTutorial->StopScene_300_Move(GetTalks(310));
  // Both scenes go on to the chest, so just one may survive; otherwise that scene would run twice.
  // The names are what each uses to stop the other.
  StartRoutine(CoUpdate_Scene_Floor01_500_Shelf(), kAtTheShelf);
  StartRoutine(CoUpdate_Scene_Floor01_400_Shelf(), kPastTheShelf);
}

Task<> TutorialManager::CoUpdate_Scene_Floor01_400_Shelf() {
  const Ref<LootProp> shelf = static_cast<LootProp*>(FindMapObject(EMapObjectType::Shelf));
  // This scene wins when the hero comes level with the shelf or passes it before having used the
  // action button there.
  co_await Until([&] { return _me->GetPosV2().x >= shelf->GetPosV2().x; });
  StopRoutine(kAtTheShelf);
  _uiTutorial->StartScene_400_Shelf(GetTalks(400));
  co_await NextAction();
  // Must be read before DoInteraction, which may open the shelf. If the press was for something
  // else, or the shelf was open already, no drop is to be expected and the wait below would have
  // nothing to end it.
  const bool will_drop = Touched() == shelf.get() && !shelf->pIsOpen();
  _me->ChangeMoveType(EMoveType::None);
  _me->DoInteraction();
  _uiTutorial->StopScene_400_Shelf();
  if (will_drop) {
    _uiTutorial->LockControl_2(true);
    co_await Until([] { return !DropItemManager::Instance()->pEntities().empty(); });
    _uiTutorial->LockControl_2(false);
    co_await Seconds(0.5f);
    co_await Talk(410);
  }
  StartRoutine(CoUpdate_Scene_Floor02_700_TreasureBox());
}

Task<> TutorialManager::CoUpdate_Scene_Floor01_500_Shelf() {
  co_await AwaitActionAt(EMapObjectType::Shelf);
  StopRoutine(kPastTheShelf);
  co_await Talk(500);
  _me->DoInteraction();
  StartRoutine(CoUpdate_Scene_Floor02_700_TreasureBox());
}

// ---- The chest and the monster ----

Task<> TutorialManager::CoUpdate_Scene_Floor02_700_TreasureBox() {
  co_await AwaitRoom(1);
  const bool is_at_chest = co_await AwaitActionAt(EMapObjectType::TreasureBox);
  if (is_at_chest) {
    co_await Talk(700);
    _me->DoInteraction();
  }
  // Reached with or without the chest: a hero who leaves the room first misses the lines, but the
  // script goes on.
  StartRoutine(CoUpdate_Scene_Floor06_1400_Monster());
}

Task<> TutorialManager::CoUpdate_Scene_Floor04_1100_Obstacle() {
  co_await AwaitRoom(kLastRoom);
  co_await Talk(1100);
  StartRoutine(CoUpdate_Scene_Floor06_1400_Monster());
}

Task<> TutorialManager::CoUpdate_Scene_Floor06_1400_Monster() {
  co_await AwaitRoom(kMonsterRoom);
  // Not awaited, so the watch on the monster begins at once. A monster that no longer exists
  // counts as beaten, just like one that reports its death.
  Talk(1400);
  co_await Until([this] { return !_monster || _monster->IsDied_EnterPortal(); });
  co_await Seconds(0.5f);
  co_await Talk(1410);
  StartRoutine(CoUpdate_Scene_Last());
}

// ---- The road to the village ----

Task<> TutorialManager::CoUpdate_Scene_Last() {
  co_await AwaitRoom(kLastRoom);
  co_await Talk(1500);
  const float speed = BeginLastWalk();
  // The walk is the clock of the ending: 13 seconds pass before the logo, which stays for 5 + 5,
  // then 2 without it and 4 during the fade, 29 in all.
  co_await CoWalk(speed, 13);
  _uiTutorial->ShowLogo();
  co_await CoWalk(speed, 5);
  GameSoundManager::Instance().StopAllMusic(5);
  co_await CoWalk(speed, 5);
  _uiTutorial->HideLogo();
  co_await CoWalk(speed, 2);
  UIManager& ui = *UIManager::Instance();
  ui.FadeOut(3, false);
  co_await CoWalk(speed, 4);

  // Map and panels vanish behind the faded screen, and only then is the fade lifted, so that the
  // prologue opens on an empty scene.
  Map::Instance()->HideAll();
  ui.HideAllPanel(false, true);
  ui.FadeIn(0, false);
  const Ref<UIPanel_Base> prologue = co_await ui.GetPanel(EUIPanelType::Panel_Prologue);
  prologue->Show();
  // The server is told once the prologue has closed, and Exit waits for its answer. The value of
  // the answer is not looked at, so false leads to the village too.
  prologue->AfterClose(Bind(this, [this] {
    EditorDebug::Log("prologue.pOnFinished");
    WebClientController::TutorialComplete(Bind(this, [this](bool) { Exit(); }));
  }));
}

float TutorialManager::BeginLastWalk() {
  _panel_hud->HideExitButton();
  if (_playerLight) _playerLight->Destroy();
  GameSoundManager::Instance().PlayMusic(BGM_Tutorial, 0.5f, true, 12);
  _me->ChangeStateWaiting();
  ObserverSystem::Handler::RemoveListner(this);
  _uiTutorial->LockControl_2(true);
  _me->PlayAnim(ECharacterAnimType::Walk, true);
  _me->SetDirection(1);
  // Half the hero's own speed, so 3 would give 1.5. The same number goes to MatchPace and, through
  // the return value, to CoWalk, which keeps the steps in line with the ground covered.
  const float speed = _me->pStatus().pMoveSpeed_Calculated() * 0.5f;
  Motion::MatchPace(*_me, speed, 0.1f);
  _uiTutorial->StartFadeIn(2);
  return speed;
}

Task<> TutorialManager::CoWalk(float speed, float seconds) {
  for (float time = 0; time < seconds; co_await NextFrame()) {
    // Real time drives both the count and the shift, so a changed game speed does not alter the
    // distance. At speed 1.5, 5 seconds move the hero about 7.5 to the right, overrunning by less
    // than one frame; the height stays.
    const float step = engine().clock.real_frame_time;
    time += step;
    _me->object().SetPosition(_me->GetPosV2() + Vec2{speed * step, 0});
    CameraManager::Instance()->FollowPlayer_PosX();
  }
}
