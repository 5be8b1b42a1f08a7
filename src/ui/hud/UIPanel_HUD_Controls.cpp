// Turns touches and keys into the events by which the hero is steered.
#include "app/camera/CameraManager.h"
#include "app/scenes/Scenes.h"
#include "app/sound/GameSoundManager.h"
#include "data/tables/TableManager.h"
#include "engine/tween/Animator.h"
#include "engine/window/Input.h"
#include "game/combat/skills/SkillManager.h"
#include "game/dungeon/ActionTarget.h"
#include "game/hero/Player.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/Props.h"
#include "ui/framework/Reach.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/hud/controls/UIHUD_ActionButton.h"
#include "ui/hud/controls/UIHUD_SkillButton.h"

using ObserverSystem::Handler;
namespace Msg = ObserverSystem::Msg;

OPERATIONS(UIPanel_HUD, OnBtnSkill_1, OnBtnSkill_2, OnBtnSkill_3, OnBtnSkill_4, OnBtnSkill_5, OnBtnFieldSpeed2X);

static constexpr float maxPressActionTime = 1.5f;  // seconds between two actions of a held button

// ---- Walking ----

static void TellDirection(bool right, bool down) {
  if (right) return down ? Handler::Broadcast(Msg::OnBtnRight_Down()) : Handler::Broadcast(Msg::OnBtnRight_Up());
  down ? Handler::Broadcast(Msg::OnBtnLeft_Down()) : Handler::Broadcast(Msg::OnBtnLeft_Up());
}

// Tells of a change: first what is let go, then what is held, be it by a key or by a finger.
static void Poll(auto& state, const auto& other) {
  if (!state.IsChanged(true) || state.IsConflict()) return;
  // Key and finger are joined here, so a finger that lets go of left does not stop a hero whose
  // left key is still held.
  const bool left = state.left || other.left, right = state.right || other.right;
  // With both directions held between them nothing is told, and the last direction told stands.
  if (left && right) return;
  // The pass for false comes first, so a release never follows the press that replaces it. With
  // only left held, this tells right up and then left down; with nothing held, it tells both up
  // and no down.
  for (const bool down : {false, true}) {
    if (left == down) TellDirection(false, down);
    if (right == down) TellDirection(true, down);
  }
}

void UIPanel_HUD::Steer(bool right, bool down) {
  // The lock drops a release as well as a press, so _btn_state keeps what it held; CancelPadEvent
  // is what clears it.
  if (_lock_controller) return;
  (right ? _btn_state.right : _btn_state.left) = down;
  if (const auto& button = right ? aniMoveRight : aniMoveLeft) button->SetBool("press", down);
  TellDirection(right, down);
}

void UIPanel_HUD::PollControls() {
  // Each source is polled with the other at its side, so a change in either one is judged by what
  // both hold.
  Poll(_key_state, _btn_state);
  Poll(_btn_state, _key_state);

  const auto& input = engine().Get<engine::Input>();
  // In the village a key reaches no farther than a finger: no talk begins under a card or a question.
  const auto may_act = [this] { return !IsInVillage() || IsWithinReach(aniAction->object()); };
  // The exchange stands last so that the flag is set only when the key really starts an action. It
  // marks the action as the key's own.
  if (input.IsPressed(engine::Key::Up) && may_act() && !std::exchange(_is_action_by_key, true)) OnBtnActionDown();
  // Fires only if the key began the action, so an idle key does not end a hold that a finger
  // began. Reach is not asked about here: a release counts wherever the button is.
  if (!input.IsHeld(engine::Key::Up) && std::exchange(_is_action_by_key, false)) OnBtnActionUp();

  if (!pressActionButton) return;
  curPressActionTime += engine().clock.frame_time;
  // The first action was sent on the press, and this one sends the repeats. A frame that brings
  // the sum to 1.52 acts and starts again from 0; the 0.02 left over is dropped.
  if (curPressActionTime <= maxPressActionTime) return;
  curPressActionTime = 0;
  Handler::Broadcast(Msg::OnBtnAction());
}

void UIPanel_HUD::CancelPadEvent() {
  // Written directly instead of through Steer, which would broadcast the release and would do
  // nothing under the lock. The state of the keys is not touched.
  _btn_state.left = _btn_state.right = false;
  aniMoveLeft->SetBool("press", false);
  aniMoveRight->SetBool("press", false);
  OnBtnActionUp();
}

// ---- Acting ----

void UIPanel_HUD::OnBtnActionDown() {
  GameSoundManager::Instance().PlaySFX(sound::UI_Hud_Btn_Action);
  // Comes after the sound, so a locked button is still heard but does nothing.
  if (_lock_controller) return;
  pressActionButton = Scene_Base::Is<Scene_Dungeon>();
  // Without this a new hold would inherit the time of the last one, and its first repeat could
  // come too early.
  curPressActionTime = 0;
  aniAction->SetBool("press", true);
  Handler::Broadcast(Msg::OnBtnAction());
}

void UIPanel_HUD::OnBtnActionUp() {
  // The lock is not asked about, so a hold that began before the controls were locked still ends
  // with the finger.
  pressActionButton = false;
  aniAction->SetBool("press", false);
}

void UIPanel_HUD::OnClick_PadKeyA() {
  GameSoundManager::Instance().PlaySFX(sound::UI_Hud_Btn_Action);
  // A single action: pressActionButton stays as it is, so no repeats follow from here.
  Handler::Broadcast(Msg::OnBtnAction());
}

void UIPanel_HUD::OnBtnFieldSpeed2X() {
  PlayButtonSound();
  if (_onBtnFieldSpeed2X) _onBtnFieldSpeed2X();
}

// Looks up or down the stairs at which the hero stands.
static void ViewStairs(EMapObjectType kind, EMapObjectType before) {
  CameraManager* cameras = CameraManager::Instance();
  if (!cameras) return;
  if (kind == EMapObjectType::Door_Up) return cameras->ViewUpStairs();
  if (kind != EMapObjectType::Door_Down) return cameras->ViewStandardStairs();
  // Going straight from stairs up to stairs down leaves the camera as it is; from anything else it
  // turns down.
  if (before != EMapObjectType::Door_Up) cameras->ViewDownStairs();
}

void UIPanel_HUD::Update_ActionInfo(bool force) {
  const MapRoom* room = Map::Instance() ? Map::Instance()->FindRoom(Player::Instance()->pRoomID()) : nullptr;
  if (!room) return;
  const MapObject* thing = room->GetCollisionMapObj_WithPlayer();
  // Doors and these interactive objects can be touched without having anything to offer, and then
  // count as nothing there. Other things are served as soon as the hero touches them.
  const bool may_wait = dynamic_cast<const Door*>(thing) || dynamic_cast<const AvailableInterativeMapObject*>(thing);
  if (!thing || (may_wait && !CallsForAction(thing))) {
    _action_button->ShowAttack();
    // Who walks away from the stairs no longer looks down them.
    if (_mapObjType == EMapObjectType::Door_Down) ViewStairs(EMapObjectType::None, _mapObjType);
    // Both are cleared, so touching the same thing again counts as a change and moves the camera
    // once more.
    _mapObjType = _prev_mapObjType = EMapObjectType::None;
    return;
  }
  _action_button->ShowFor(thing->pType());
  // The button is refreshed on each call, but the camera moves only when the type changes or the
  // caller forces it.
  if (thing->pType() == _mapObjType && !force) return;
  _prev_mapObjType = std::exchange(_mapObjType, thing->pType());
  ViewStairs(_mapObjType, _prev_mapObjType);
}

// ---- Skills ----

// The hero's button of that place; none if it has no skill.
static SkillQuick* FilledQuick(size_t index) {
  const Player* hero = Player::Instance();
  // The bound also covers a negative index from OnBtnSkill, which its cast to size_t turns into a
  // huge number.
  if (!hero || !hero->_skillmanager || index >= hero->_skillmanager->pQuicks().size()) return nullptr;
  SkillQuick* quick = hero->_skillmanager->pQuicks()[index].get();
  return quick->Skill() && quick->Skill()->_baseInfo ? quick : nullptr;
}

void UIPanel_HUD::OnBtnSkill(int32_t index) {
  // Pressed() is asked first, so the button sounds even when its place holds no skill.
  SkillQuick* quick = Pressed() ? FilledQuick(static_cast<size_t>(index)) : nullptr;
  if (!quick) return;
  const Table_Skill_Base::Values& skill = *quick->Skill()->_baseInfo;
  // Only skills that are not passive are sent to be used; for a passive one the player gets a
  // message instead.
  if (skill._skillType != ESkillType::Passive) return Handler::Broadcast(Msg::OnUseSkill(quick));
  Tell(689 /* {0} works all by itself. */, TableManager::GetString(skill._name));
}

void UIPanel_HUD::UpdateSkillSlots() {
  for (size_t i = 0; i < _skill_buttons.size(); ++i) {
    const SkillQuick* quick = FilledQuick(i);
    // A place without a skill is given null, so a skill that was removed does not linger on its
    // button.
    _skill_buttons[i]->SetSkill(quick ? quick->Skill() : nullptr);
  }
  UpdateSkillIcons();
}

void UIPanel_HUD::UpdateSkillIcons() {
  // A filled place implies that there is a hero, which is why Player::Instance() is dereferenced
  // without a test of its own. Empty places are skipped.
  for (size_t i = 0; i < _skill_buttons.size(); ++i)
    if (const SkillQuick* quick = FilledQuick(i)) _skill_buttons[i]->ShowState(*Player::Instance(), *quick->Skill());
}
