/*
 * Runs the field while the hero walks about in it, turning button, skill and guild messages into
 * calls on the hero. Enter hears the messages of kEventsOfPlay and Exit drops just those, while
 * steering and skills are registered in RegEvent, which also runs each time a camera transition
 * ends. The slow tick goes on to the monsters while play is on. The flags for the first entry and
 * the one-time set-up live in the state, so they hold over repeated entries.
 */
#include "app/camera/CameraManager.h"
#include "core/EditorDebug.h"
#include "data/PlayedHero.h"
#include "game/commands/Command.h"
#include "game/field_pvp/field/FieldStageStates.h"
#include "game/hero/Player.h"
#include "game/hero/overhead/PlayerUIHelper.h"
#include "game/map/MapRoom.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/modes/Modes.h"
#include "game/monsters/RegionMonsterManager.h"
#include "game/village/SCNetPlayerManager.h"
#include "records/Guild.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPlayerName.h"

using namespace engine;
using namespace ObserverSystem;

// What it hears only while it is the current state. Directions and skills are heard beyond that.
static constexpr EType kEventsOfPlay[] = {EType::OnBtnAction, EType::OnBtnChat, EType::OnPlayerGuildChanged,
                                          EType::OnBtnKeyPadA};

// ---- Coming and going ----

void FieldStageState_Play::Enter(const StateParameters& parameters) {
  UIManager& ui = *UIManager::Instance();
  Initialize();
  ui.ShowWait(false);
  ui.ShowWaitGlobal(false);
  ui.HidePanel(EUIPanelType::Panel_Loading);
  TakeHero();
  TheHero().current_stage = nullptr;
  for (const EType type : kEventsOfPlay) Handler::RegListner(this, type);
  // The exchange stands first, so the first entry clears the flag whatever the parameters are. The
  // first entry always announces the start; a later one finds false and announces it only when it
  // was given true.
  if (std::exchange(_is_first_enter, false) || parameters.Get<bool>(0)) {
    Handler::Broadcast(Msg::OnPlayStart());
    ui.HidePanel(EUIPanelType::Panel_Black);
  }
  OnFinishCameraTransition();
}

void FieldStageState_Play::Exit() {
  StopRoutines();
  for (const EType type : kEventsOfPlay) Handler::RemoveListner(this, type);
}

void FieldStageState_Play::Initialize() {
  // Entering again must not start the message routine a second time, so all but the first call end
  // here.
  if (std::exchange(_isInit, true)) return;
  CameraManager::Instance()->pCameraTransition().on_end = Bind(this, &FieldStageState_Play::OnFinishCameraTransition);
  engine().scheduler.Run(Segment::Slow, this, FieldStageManager::Instance()->CoShowBoastReinforceMessage());
}

void FieldStageState_Play::RegEvent() {
  Modes::ListenToSteering(this);
  Handler::RegListner(this, EType::OnUseSkill);
}

void FieldStageState_Play::OnFinishCameraTransition() {
  RegEvent();
  if (_me) _me->AddNameText();
  // The avatars may be missing, but the MapObjectManager is used unchecked: the Enter state has
  // created it in CreatePools.
  if (SCNetPlayerManager* avatars = SCNetPlayerManager::Instance()) avatars->object().SetActive(true);
  MapObjectManager::Instance()->UpdateQuestMark();
}

// ---- Events ----

void FieldStageState_Play::OnEvent(const Msg::Base& msg) {
  if (!_me)
    return EditorDebug::Log("ERROR EVENT. 플레이어가 null 인데 이벤트를 받았따.");  // an event came without a hero
  switch (msg._type) {
    case EType::OnBtnLeft_Down: return _me->ChangeMoveType(EMoveType::Left);
    case EType::OnBtnRight_Down: return _me->ChangeMoveType(EMoveType::Right);
    // Letting go of either button asks for None, even while the other is still held: left down,
    // right down, left up ends in None. The action button asks for the same.
    case EType::OnBtnLeft_Up:
    case EType::OnBtnRight_Up:
    case EType::OnBtnAction: return _me->ChangeMoveType(EMoveType::None);
    case EType::OnUseSkill: return _me->DoSkill(msg.As<Msg::OnUseSkill>()._quick);
    case EType::OnBtnKeyPadA: return _me->DOSkillDefault();
    case EType::OnBtnChat: return _me->pUIHelper().ShowChatKeyboard();
    case EType::OnPlayerGuildChanged: return ShowGuildName(msg.As<Msg::OnPlayerGuildChanged>()._guild_info.get());
    default: return;
  }
}

// Who has only applied to a guild does not wear its name.
void FieldStageState_Play::ShowGuildName(const DBGame_GuildInfo* guild) {
  // The pointers are tested before the grade is read, so a message without a guild or without a
  // member record counts as not being a member. Grade 0 is the applicant.
  const bool is_member = guild && guild->member_me && guild->member_me->grade != 0;
  if (UIPlayerName* plate = _me->pPlayerName()) plate->SetGuildName(is_member ? guild->guild->guild_name : "");
}

// ---- Ticks ----

void FieldStageState_Play::Tick_Slow() {
  WalkingState::Tick_Slow();
  // The walking part ticks in any case; the monsters stand still unless IsPlaying holds.
  if (IsPlaying()) RegionMonsterManager::Instance()->Tick_Slow();
}

// Nobody calls after one who was just at another of the same kind.
MapObject* FieldStageState_Play::WhoCalls() {
  MapObject* object = ObjectAtHero();
  // The kind is stored only when there is an object, so walking away does not reset it. Standing
  // at kind A after None returns the object; the next tick, or a return to A after open ground,
  // returns null; B returns its object, and then A does so again.
  return object && std::exchange(_mapObjType, object->pType()) != object->pType() ? object : nullptr;
}
