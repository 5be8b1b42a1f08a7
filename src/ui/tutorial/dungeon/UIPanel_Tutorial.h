#pragma once
#include "ui/tutorial/UIPanel_TutorialBase.h"

// How the lines of a talk are told. As it comes, the game stands still behind a dim until each has been tapped away.
struct TalkManner {
  bool isAutoHide = true;      // the box fades after the last line
  bool isLock = true;          // the dim is on
  float timeScale = 0;         // of the game meanwhile
  bool isInput = true;         // a line waits for a tap, and not for three seconds
  bool isStartFade = true;     // a line fades in
  bool checkTimeScale = true;  // `timeScale` is set now, and 1 in the end
};
static_assert(std::is_trivially_destructible_v<TalkManner>, "It is braced within a co_await: engine/core/Task.h");

// What lies over the HUD in the first cellar: the voice that talks, its fingers and hints, the black and the logo. It
// knows nothing of the cellar, and goes on while the game stands still.
class UIPanel_Tutorial final : public UIPanel_TutorialBase {
 public:
  using Talks = std::vector<std::string>;

  // Shows it with all its parts off.
  void Show() override;

  // From black, and to black.
  void StartFadeIn(float fadeTime);
  void StartFadeOut(float fadeTime);
  void LockControl(bool isLock) { _gbjControlLock->SetActive(isLock); }
  void LockControl_2(bool isLock) { _gbjControlLock_2->SetActive(isLock); }
  // Tells whether it keeps fingers off the HUD.
  bool IsBlocking() const;
  void ShowLogo();
  void HideLogo();

  // ---- Talks. Their Job is done after `onEnd`, or when they are stopped. ----

  // One that is running goes on beside it, in the same box.
  Job<> StartTalk(Talks talks, TalkManner manner = {}, std::function<void()> onEnd = {});
  void StopTalk();

  // ---- The hints of the scenes ----

  void HideFinger() { _gbjFinger_1->SetActive(false); }
  void StartScene_200_Lantern(Talks talks);
  Job<> StopScene_2_Lantern(Talks talks, std::function<void()> onEnd = {});
  void StartScene_300_Move(Talks talks);
  Job<> StopScene_300_Move(Talks talks, std::function<void()> onEnd = {});
  void StartScene_400_Shelf(Talks talks);
  void StopScene_400_Shelf() { StopHint(*_gbjScene_400_Shelf); }
  void StartScene_800_Equip_1();
  void StopScene_800_Equip_1();
  // Shows how a weapon is dragged into the hand. `addPos` is what OffsetOfCell tells of its cell.
  void StartScene_800_Equip_2(Vec2 addPos);
  void StopScene_800_Equip_2() { StopDragging(*_gbjScene_800_Equip_2); }
  Vec2 OffsetOfCell(const SceneObject& cell) const;
  void StartScene_900_Map_1();
  void StopScene_900_Map_1() { StopHint(*_gbjScene_900_Map); }
  void StartScene_900_Map_2();
  void StopScene_900_Map_2() { HideFinger(); }
  void StartScene_1300_QuickSlots();
  void StopScene_1300_QuickSlots() { StopDragging(*_gbjScene_1300_QuickSlots); }
  // Stops a dungeon run for a word about the first new level.
  void StartScene_1600_LevelUp() { StartRoutine(CoLevelUp()); }

  void OnCreated() override;
  FIELDS(UIPanel_Base, _fadeInOut, _gbjControlLock, _gbjControlLock_2, _logoDim, _logo, _gbjTalkDim, _gbjTalk,
         _textTalks, _gbjTalkNext, _gbjFinger_1, _gbjFinger_2, _gbjFinger_3, _gbjScene_200_Lantern, _gbjScene_300_Move,
         _gbjScene_400_Shelf, _gbjScene_800_Equip_1, _gbjScene_800_Equip_2, _gbjScene_900_Map,
         _gbjScene_1300_QuickSlots)

 private:
  Task<> CoTalk(Talks talks, TalkManner manner, std::function<void()> onEnd);
  Task<> CoShowLine(Ref<Text> box, std::string line, TalkManner manner);
  // Tells `show` the real seconds that have passed, every frame, until the time is up or a tap comes.
  Task<> CoPass(float seconds, bool ends_by_tap, std::function<void(float)> show);
  Task<> CoLevelUp();
  void EmptyLines();

  // Finds the middle of a widget on the screen, in the panel's units.
  Vec2 PlaceOf(std::string_view widget, Vec2 otherwise) const;
  void Point(SceneObject& finger, Vec2 place);
  void StartHint(SceneObject& hint, Vec2 place);
  void StopHint(SceneObject& hint);
  engine::Tween StartDragging(SceneObject& hint, Vec2 from, Vec2 to);
  void StopDragging(SceneObject& hint);

  Ref<Image> _fadeInOut, _logoDim;
  Ref<CanvasGroup> _logo, _gbjTalk;
  Ref<SceneObject> _gbjControlLock, _gbjControlLock_2, _gbjTalkDim;
  std::vector<Ref<Text>> _textTalks;
  Ref<RectTransform> _gbjTalkNext;
  Ref<SceneObject> _gbjFinger_1, _gbjFinger_2, _gbjFinger_3;
  Ref<SceneObject> _gbjScene_200_Lantern, _gbjScene_300_Move, _gbjScene_400_Shelf, _gbjScene_800_Equip_1,
      _gbjScene_800_Equip_2, _gbjScene_900_Map, _gbjScene_1300_QuickSlots;
  Vec2 _equip_hint_place;            // as authored
  bool _tempCheckTimeScale = false;  // of the latest talk
};
