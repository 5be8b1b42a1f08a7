/*
 * Teaches the first fight on the live HUD: a blow, a skill, then a potion. Show starts CoRunSteps,
 * which takes three lessons in turn. A lesson waits for the right moment in the room, then
 * Spotlight stops the game until the player taps, and the lesson carries out the button's action
 * itself. Meanwhile OnFrame steers the cool-downs, going by the saved step and the heal flag, so
 * both must be set in step with the lessons. Hide removes the window and the listener and puts the
 * clock's fixed step back.
 */
#include "ui/tutorial/panels/UIPanel_Tutorial_AttDisc.h"

#include "core/Analytics.h"
#include "core/GameOption.h"
#include "core/ScriptExtensions.h"
#include "core/time/TimeScaler.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "engine/core/Finisher.h"
#include "engine/storage/Preferences.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillManager.h"
#include "game/hero/Player.h"
#include "game/map/MapRoom.h"
#include "game/monsters/Monster.h"
#include "records/Player.h"
#include "tables/Tutorial.h"
#include "ui/framework/UISound.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/hud/controls/UIHUD_QuickSlots.h"
#include "ui/tutorial/Lesson.h"

using namespace Lesson;
using engine::NextFrame;
using engine::Until;

REGISTER_COMPONENT(UIPanel_Tutorial_AttDisc);
OPERATIONS(UIPanel_Tutorial_AttDisc, OnBtnComment);

namespace {

using Corner = TutorialButtonGuideWindow::EHelperPosition;
constexpr ETutorialMission kFightLesson = ETutorialMission::Quest1010_AttDesc;

// The blow reaches step 1 and the skill step 2, so anything above 1 means the skill has been
// shown.
bool IsPastTheSkill() { return TheHero().GetTutorialStep(kFightLesson) > 1; }

// Empty without a hero or a room, so loops over it simply do nothing. It is a view and not a copy:
// ask for it afresh after each wait, as the loops below do.
std::span<Monster* const> MonstersAround() {
  const MapRoom* room = Player::Instance() ? Player::Instance()->FindRoom() : nullptr;
  if (!room) return {};
  return room->pMonsters();
}

// Used with three values: 999 keeps the skills from being ready, -1 makes them ready, and a
// skill's own _coolTime starts an ordinary cool-down. Quick slots without a skill are skipped.
void SetCoolDowns(float (*seconds)(const SkillInfo&)) {
  const Player* hero = Player::Instance();
  if (!hero || !hero->_skillmanager) return;
  for (const auto& quick : hero->_skillmanager->pQuicks())
    if (SkillInfo* skill = quick->Skill()) skill->_remainTime = seconds(*skill);
}

}  // namespace

void UIPanel_Tutorial_AttDisc::OnCreated() {
  UIPanel_Base::OnCreated();
  _gbjFingerAction->SetActive(false);
  _panel_hud = UIPanel_HUD::_Instance();
}

void UIPanel_Tutorial_AttDisc::Show() {
  UIPanel_Base::Show();
  // Show may come again while lessons are running. The old routines and window must go first, or
  // two runs would point at the HUD at once.
  StopRoutines();
  DestroyWindow();
  _tutorial_guide_window = &TutorialButtonGuideWindow::Make();
  for (const EType event : {EType::OnBtnAction, EType::OnUseSkill}) ObserverSystem::Handler::RegListner(this, event);
  HideContent();
  StartRoutine(CoRunSteps());
}

void UIPanel_Tutorial_AttDisc::Hide() {
  UIPanel_Base::Hide();
  DestroyWindow();
  heal = false;
  ObserverSystem::Handler::RemoveListner(this);
  // OnFrame sets the other step length in every frame, so it has to be undone here.
  engine().clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_1;
}

void UIPanel_Tutorial_AttDisc::DestroyWindow() {
  // The pointer is cleared before the window goes, so calling this twice, or without a window,
  // does nothing.
  if (const auto window = std::exchange(_tutorial_guide_window, nullptr)) window->object().Destroy();
}

void UIPanel_Tutorial_AttDisc::HideContent() {
  for (const auto& child : object().Children()) child->SetActive(false);
}

void UIPanel_Tutorial_AttDisc::OnBtnComment() {
  PlayButtonSound();
  // Taking the callback out first makes a second tap harmless, and lets whoever was waiting put in
  // a new one.
  if (const auto read = std::exchange(_onTalk, nullptr)) read();
}

SceneObject* UIPanel_Tutorial_AttDisc::InHud(std::string_view name) const {
  return ScriptExtensions::FindObject(_panel_hud->object(), name, true);
}

void UIPanel_Tutorial_AttDisc::OnFrame() {
  engine().clock.fixed_step = GlobalData::Instance()._fixedDeltaTime_2;
  // Cleared in every frame, so the potion is ready whenever the player gets round to tapping it.
  if (heal)
    for (UIHUD_QuickSlot* slot : InHud("QuickSlots")->GetComponentsInChildren<UIHUD_QuickSlot>()) slot->ResetCoolTime();
  // Holds the skills back until the skill step is reached. The exception for a stopped game keeps
  // the -1 that CoHowToAttack sets from being overwritten while the finger points at the skill.
  if (!IsDone(kFightLesson) && !IsPastTheSkill() && !TimeScaler::Instance()->IsPoase())
    SetCoolDowns([](const SkillInfo&) { return 999.0f; });
}

// ---- Steps ----

void UIPanel_Tutorial_AttDisc::BeginStep(const char* event) {
  Analytics::LogEvent(event);
  _gbjFingerAction->SetActive(false);
}

// Looks ten times a second for a living monster within reach and turns the hero towards it. At a
// distance of 1.0 a Knight still waits, while the other classes turn at once. The hero can be used
// unchecked in the loop because without one there are no monsters to go through.
Task<> UIPanel_Tutorial_AttDisc::FaceMonster() {
  const float reach = TheHero().player_class == static_cast<int32_t>(EClass::Knight) ? 0.72f : 1.44f;
  for (;; co_await engine::Seconds(0.1f)) {
    for (const Monster* monster : MonstersAround()) {
      Player& hero = *Player::Instance();
      const Vec2 way = monster->GetPosV2() - hero.GetPosV2();
      if (!monster->IsDied() && way.Length() < reach && !hero.IsDoor()) co_return hero.SetDirection(way.x < 0 ? -1 : 1);
    }
  }
}

// Waits until so many monsters have died, in whichever rooms.
Task<> UIPanel_Tutorial_AttDisc::AwaitDeaths(size_t count) {
  // A body is seen in many frames but counts once, by its id and spawn number. The set outlives a
  // change of room, so deaths add up across rooms. Bodies already lying there at the start count
  // too.
  for (std::set<std::pair<uint64_t, uint32_t>> dead; dead.size() < count; co_await NextFrame())
    for (const Monster* monster : MonstersAround())
      if (monster->IsDied()) dead.emplace(monster->Id(), monster->SpawnNumber());
}

// Waits until the hero needs a potion, or until the fight is nearly over.
Task<> UIPanel_Tutorial_AttDisc::AwaitWounds() {
  constexpr float kNeedsPotion = 0.6f;
  // Five deaths end the wait even for a hero who has not dropped below 60% health, so a skilled
  // player gets the potion lesson as well.
  Job<> late = StartRoutine(AwaitDeaths(5));
  const auto is_hurt = [] { return Player::Instance()->pStatus().pHpPercent() < kNeedsPotion; };
  co_await Until([&] { return late.Done() || is_hurt(); });
  late.Stop();
}

Task<> UIPanel_Tutorial_AttDisc::Spotlight(std::string name, TutorialButtonGuideWindow::Hint hint, int32_t step) {
  // Pointing makes the hero stand still, which must not happen in a doorway or in the portal.
  co_await Until([] { return !Player::Instance()->IsDoor() && !Player::Instance()->IsDied_EnterPortal(); });
  // Held until this routine ends, so the game runs again by the time the caller carries out the
  // tapped action.
  const Lock pause = StopTheGame(TimeScaler::EPauseOwnerType::Tutorial_AttDesc);
  _panel_hud->CancelPadEvent();
  Player::Instance()->ClearInputInfo();
  co_await _tutorial_guide_window->AwaitTap(InHud(name), hint);
  Reach(kFightLesson, step);
}

Task<> UIPanel_Tutorial_AttDisc::AwaitComment(std::string text) {
  _gbjLock->SetActive(true);
  _gbjComment->SetActive(true);
  _textComment->SetText(std::move(text));
  Job<> read;
  // Hands OnBtnComment the means to finish this wait: a tap on the comment ends the job, and the
  // lines below clear up.
  _onTalk = engine::Finisher(read);
  co_await read;
  _textComment->SetText("");
  _gbjComment->SetActive(false);
  _gbjLock->SetActive(false);
}

// ---- The lessons ----

Task<> UIPanel_Tutorial_AttDisc::CoRunSteps() {
  if (IsDone(kFightLesson)) co_return;
  co_await CoHowToAttack();
  co_await CoHowToUseHPPotion();
  co_await CoHowToUseMPPotion();
}

Task<> UIPanel_Tutorial_AttDisc::CoHowToAttack() {
  BeginStep("tuto_1010_step6");
  // After a restart with the skill already shown, the lesson is only marked as done and nothing is
  // pointed at again.
  if (IsPastTheSkill()) co_return Complete(ETutorialMission::HowToAttack);
  co_await Until([this] { return _panel_hud && _panel_hud->IsShow() && Player::Instance(); });
  // Keeps the skills out of reach during the lesson on plain blows. Later only the first slot is
  // given back for its own lesson.
  engine::SetButtonsInteractable(*InHud("Skills"), false);
  co_await engine::Seconds(0.1f);
  co_await FaceMonster();
  co_await Spotlight("Button_Action", {16392 /* Tap here to strike! */, Corner::RightTop}, 1);
  Player::Instance()->DOSkillDefault();

  const int32_t first_room = Player::Instance()->pRoomID();
  // Waits for a room with a higher number than that of the first blow: from room 2, room 3 will do
  // but room 1 will not.
  co_await Until([&] { return Player::Instance()->pRoomID() > first_room; });
  co_await FaceMonster();
  SetCoolDowns([](const SkillInfo&) { return -1.0f; });
  _panel_hud->UpdateSkillSlotsPublic();
  InHud("SkillButton_Slot0")->GetComponentInChildren<Button>()->interactable = true;
  co_await Spotlight("SkillButton_Slot0", {16394 /* Tap here for something stronger */, Corner::LeftTop}, 2);
  _panel_hud->OnBtnSkill_1();
  co_await engine::RealSeconds(1);
  // Step 2 has been reached by now, so OnFrame leaves the skills alone and these ordinary
  // cool-downs can run out.
  SetCoolDowns([](const SkillInfo& skill) { return skill._coolTime; });
  _panel_hud->UpdateSkillSlotsPublic();
  co_await AwaitDeaths(1);
  Complete(ETutorialMission::HowToAttack);
}

Task<> UIPanel_Tutorial_AttDisc::CoHowToUseHPPotion() {
  BeginStep("tuto_1010_step7");
  if (IsDone(ETutorialMission::HowToUseHPPotion)) co_return;
  co_await AwaitWounds();
  // Must be set before the finger appears, or a potion still cooling down might not answer the
  // tap. It is dropped again right after use.
  heal = true;
  co_await Spotlight("QuickSlot_Source0", {3418 /* Hurt? Tap the potion */, Corner::LeftTop}, 3);
  InHud("QuickSlot_Source0")->GetComponent<UIHUD_QuickSlot>()->OnBtn();
  heal = false;
  for (UIHUD_QuickSlot* slot : InHud("QuickSlots")->GetComponentsInChildren<UIHUD_QuickSlot>()) slot->OffTutorial();
  co_await engine::RealSeconds(1);
  Complete(ETutorialMission::HowToUseHPPotion);
  // Closes the whole fight lesson, so CoRunSteps returns at once the next time.
  Complete(kFightLesson);
}

// Points at nothing; it is marked as done once the two lessons before it are.
Task<> UIPanel_Tutorial_AttDisc::CoHowToUseMPPotion() {
  BeginStep("tuto_1010_step8");
  co_await Until([] { return IsDone(ETutorialMission::HowToAttack) && IsDone(ETutorialMission::HowToUseHPPotion); });
  Complete(ETutorialMission::HowToUseMPPotion);
}

Task<> UIPanel_Tutorial_AttDisc::CoHowToUseQuickSlot() {
  using enum ETutorialMission;
  BeginStep("tuto_1010_step10");
  co_await Until([] { return IsDone(HowToAttack) && IsDone(HowToUseMPPotion) && IsDone(HowToUseHPPotion); });
  co_await engine::RealSeconds(1);
  // Also true for an empty room.
  co_await Until([] { return std::ranges::all_of(MonstersAround(), &Monster::IsGone); });
  co_await Spotlight(
      "QuickSlots",
      {3419 /* What you put here is always at hand */, Corner::LeftTop, TutorialButtonGuideWindow::Tap::Anywhere}, 4);
  Complete(kFightLesson);
  Complete(HowToUseQuickSlot);
}

// It comes again whenever the player switches the option off.
Task<> UIPanel_Tutorial_AttDisc::CoHowToSwitchOnAutoBattle() {
  BeginStep("tuto_1010_step9");
  co_await AwaitDeaths(6);
  for (;;) {
    {
      // The inner block ends this pause as soon as the option is on; the wait for it to be
      // switched off runs with the game going.
      const Lock pause = StopTheGame(TimeScaler::EPauseOwnerType::Tutorial_AttDesc);
      TweenTo(*RectTransform::Of(*_gbjComment), &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition,
              {0, 180}, 0.5f)
          .From({0, -180})
          .With(Ease::OutBack)
          .RealTime();
      _gbjLock->SetActive(true);
      _gbjComment->SetActive(true);
      _textComment->SetText(TableManager::GetString(3115 /* That's all there is to it */));
      // No callback is set during this second, so a hasty tap cannot close the comment.
      // AwaitComment then shows the same text and takes the tap.
      co_await engine::RealSeconds(1);
      co_await AwaitComment(_textComment->GetText());
      _gbjFingerAction->SetActive(true);
      AimFinger(*_gbjFingerAction, RectTransform::Of(*InHud("Auto_Battle"))->ScreenRect());
      co_await Until([] { return GameOption::Instance()._isAutoBattle; });
      _gbjFingerAction->SetActive(false);
    }
    auto& preferences = engine().Get<engine::Preferences>();
    preferences.SetInt("TUTORIAL_STEP_4", 1);
    preferences.Save();
    co_await Until([] { return !GameOption::Instance()._isAutoBattle; });
  }
}

Task<> UIPanel_Tutorial_AttDisc::CoNoticeAttackSettings() {
  _gbjBattleSetCursor->SetActive(true);
  AimFinger(*_gbjBattleSetCursor, RectTransform::Of(*InHud("Auto_Battle"))->ScreenRect());
  const auto* line = Table_Tutorial_Talk::GetItem(1502);
  // A missing row falls back to text 0.
  const int32_t text = line ? line->_talk : 0;
  co_await AwaitComment(TableManager::GetString(text));
  Hide();
}
