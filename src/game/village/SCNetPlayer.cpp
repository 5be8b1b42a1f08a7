/*
 * Moves and labels the hero of another player from what was last reported about him. Init copies
 * the description, sets up two states and starts CoDress, which lets the states run only after the
 * skin has loaded. From then on they read _moveType and _serverPosX in each frame: a reported
 * direction is walked with collisions, and a remaining distance is closed without them. The name
 * plate depends on the room of the viewer and is checked again whenever either side changes rooms.
 */
#include "game/village/SCNetPlayer.h"

#include "core/Messages.h"
#include "data/GlobalColors.h"
#include "data/PlayedHero.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/combat/CollisionManager.h"
#include "game/combat/HeroStatus.h"
#include "game/commands/Command.h"
#include "game/hero/Player.h"
#include "game/hero/pets/Pet.h"
#include "game/hero/pets/PetManager.h"
#include "game/village/WorldManager.h"
#include "records/Player.h"
#include "ui/hud/UIPlayerName.h"

using namespace engine;
using namespace ObserverSystem;

namespace {

// The states run in each frame for as long as they are the current one.
class SCNetPlayerState : public FSMState<EPlayerState> {
 public:
  void OnInited() override { _avatar = GetComponent<SCNetPlayer>(); }

 protected:
  bool IsReportedWalking() const { return _avatar->_moveType != EMoveType::None; }
  // Leaves a tolerance, so that small differences don't set it walking: with 5.0 reported, 5.08 is
  // near enough and 5.2 is not. Only x counts.
  bool IsAstray() const { return std::abs(_avatar->GetPosV2().x - _avatar->_serverPosX) > 0.1f; }

  SCNetPlayer* _avatar = nullptr;  // beside it
};

class SCNetPlayerState_Idle final : public SCNetPlayerState {
 public:
  void Enter(const StateParameters&) override { _avatar->PlayAnim(ECharacterAnimType::Idle); }
  void OnFrame() override {
    // While the game's time stands still, distance alone doesn't start a walk, but a reported
    // direction does.
    if (IsReportedWalking() || (engine().clock.time_scale > 0 && IsAstray()))
      pFsm().ChangeState(EPlayerState::Walk, true);
  }
};

class SCNetPlayerState_Move final : public SCNetPlayerState {
 public:
  void Enter(const StateParameters&) override { _is_catching_up = false; }
  // Without this reset the idle animation would go on at the pace of the walk.
  void Exit() override {
    FSMState::Exit();
    SetAnimationSpeed(1);
  }

  void OnFrame() override {
    // Being astray starts the catching up, but the flag keeps it going inside the tolerance: from
    // 4.95 it still walks on to 5.0 instead of stopping short. A newly reported direction clears
    // the flag.
    _is_catching_up = !IsReportedWalking() && (_is_catching_up || IsAstray());
    if (IsReportedWalking()) return Walk(_avatar->_moveType == EMoveType::Left ? -1 : 1);
    if (!_is_catching_up || CatchUp()) pFsm().ChangeState(EPlayerState::Idle, true);
  }

 private:
  // Faces that way, moves its legs, and gives the x that the frame's step leads to.
  float Step(float direction) {
    const CharacterStatus& status = _avatar->pStatus();
    const float speed = status.pMoveSpeed_Calculated();
    _avatar->PlayAnim(ECharacterAnimType::Walk);
    _avatar->SetDirection(direction);
    // The legs keep pace with the ground: speed 3 with a default of 2 plays at 1.5. Very slow
    // walking is held at 0.1, and a default of 0 gives 1 instead of a division by zero.
    SetAnimationSpeed(status._move_anim_default > 0 ? std::max(speed / status._move_anim_default, 0.1f) : 1);
    return _avatar->GetPosV2().x + direction * speed * engine().clock.frame_time;
  }

  void Walk(float direction) {
    const MapRoom* room = _avatar->FindRoom();
    if (!room) return;
    float x = Step(direction);
    CollisionManager::CorrectPosition(x, 0, direction, room, _avatar->pBox_Body(), true, true,
                                      EEntityType::VillagePlayer);
    _avatar->SetPos(x, _avatar->GetPosV2().y);
  }

  // Goes through everything. True once it is there.
  bool CatchUp() {
    const float goal = _avatar->_serverPosX, direction = _avatar->GetPosV2().x < goal ? 1 : -1;
    const float x = Step(direction);
    // Multiplying by the direction makes one test serve both ways: going right from 4.9 to 5.1
    // with the goal at 5 gives 0.1, and going left from 5.1 to 4.9 gives 0.1 too. An overshoot is
    // then set back to the goal exactly.
    const bool has_arrived = (x - goal) * direction >= 0;
    _avatar->SetPos(has_arrived ? goal : x, _avatar->GetPosV2().y);
    return has_arrived;
  }

  void SetAnimationSpeed(float speed) {
    if (SkeletonRenderer* animator = _avatar->pAnimator()) animator->skeleton().speed = speed;
  }

  bool _is_catching_up = false;
};

Pet* PetOf(const Hero& owner) { return PetManager::Instance() ? PetManager::Instance()->Get(&owner) : nullptr; }

}  // namespace

// ---- Life ----

Job<bool> SCNetPlayer::Init(Description description) {
  constexpr int32_t kTeamOfHeroes = 1, kCommonCharacter = 1;
  // An avatar from SCNetPlayerManager already carries its player's id, which a second call with 0
  // would overwrite.
  if (_entityType == EEntityType::None) Init(0, EEntityType::NetPlayer);
  _who = std::move(description);
  _team = kTeamOfHeroes;
  _hideSkin = _who.hide_skin;
  _hideHelm = _who.hide_helm;
  _customizingKeys = _who.customizing_keys;
  pStatus(std::make_unique<HeroStatus>());
  pHeroStatus()->Init(_who.name, kCommonCharacter, _who.stat);

  // Init can run again on an avatar that already has its states, so the old ones go first.
  _fsm.RemoveAllState();
  _fsm.AddState<SCNetPlayerState_Idle>(&object(), EPlayerState::Idle);
  _fsm.AddState<SCNetPlayerState_Move>(&object(), EPlayerState::Walk);
  if (_who.onlyShowUIPanel) {
    // Its goal is the spot where it stands, so it has no distance to close.
    _serverPosX = GetPosV2().x;
  } else {
    object().SetLocalScale({1, 1, 1});
    Handler::RegListner(this, EType::OnChangeEndedPlayerMapRoom);
    AddNamePlate();
  }
  return StartWith({.starter = this, .ends_with_spawn = true}, CoDress());
}

Task<bool> SCNetPlayer::CoDress() {
  // The skin is waited for before anything moves. One in a panel stops after the idle animation,
  // without a touch box or a running state.
  co_await WearSkinItem(_who.item_skin_key);
  PlayAnim(ECharacterAnimType::Idle, true);
  if (_who.onlyShowUIPanel) co_return true;
  FitTouchBox();
  _fsm.ChangeState(EPlayerState::Idle, true);
  co_return true;
}

void SCNetPlayer::Despawn() {
  Handler::RemoveListner(this);
  _fsm.RemoveAllState();
  // An avatar can be used again, and must not set off in the direction its last player was
  // walking.
  _moveType = EMoveType::None;
  RemoteHero::Despawn();
}

void SCNetPlayer::SetMapRoom(int32_t roomID) {
  // The base call comes first because the name plate is judged by the avatar's own room.
  Hero::SetMapRoom(roomID);
  if (const Player* me = Player::Instance()) ShowNamePlateFor(me->pRoomID());
  if (Pet* pet = PetOf(*this)) pet->SetMapRoom(roomID);
}

void SCNetPlayer::SetActive(bool active) {
  object().SetActive(active);
  if (const Player* me = Player::Instance()) ShowNamePlateFor(me->pRoomID());
}

void SCNetPlayer::OnEvent(const Msg::Base& msg) {
  // The cast needs no look at the type as long as Init registers for this one event only.
  ShowNamePlateFor(msg.As<Msg::OnChangeEndedPlayerMapRoom>()._roomID_2);
}

// ---- Numbers ----

void SCNetPlayer::ChangeStat(std::shared_ptr<DBStat> stat) {
  pHeroStatus()->Refresh(std::move(stat));
  WriteNamePlate();
}

// ---- Looks ----

void SCNetPlayer::SetHideSkinAndHelm(bool hideSkin, bool hideHelm) {
  _hideSkin = hideSkin;
  _hideHelm = hideHelm;
  RefreshParts();
}

// ---- The name plate ----

void SCNetPlayer::AddNamePlate() {
  SpawnNamePlate();
  WriteNamePlate();
  if (const Player* me = Player::Instance()) ShowNamePlateFor(me->pRoomID());
}

void SCNetPlayer::WriteNamePlate() {
  // Avatars in panels have no plate, yet their numbers may change as well.
  if (!_ui_name) return;
  WriteName(_who.name, _who.is_gm, _who.is_my_friend, _who.guild_name);
  _ui_name->SetMedal(_who.tombraid_weekly_rank);
  _ui_name->SetColor(_who.has_pass ? GlobalColors::Gold : GlobalColors::White);
}

void SCNetPlayer::ChangeGuildName(std::string guild_name) {
  // The name is kept as well as shown, or the next WriteNamePlate would bring the old guild back.
  _who.guild_name = std::move(guild_name);
  if (_ui_name) _ui_name->SetGuildName(_who.guild_name);
}

void SCNetPlayer::ChangeNameColorToNothing() {
  _who.is_my_friend = false;
  WriteNamePlate();
}

// In the hero's own house there is nobody else to name.
void SCNetPlayer::ShowNamePlateFor(int32_t viewer_room) {
  constexpr int32_t kOwnHouse = 2;
  // The number 2 means the own house only in Wickhollow; elsewhere it is a room like any other,
  // and names stay visible there.
  const bool is_at_home = viewer_room == kOwnHouse && TheHero().region == WorldManager::kWickhollow;
  if (_ui_name) _ui_name->Show(object().IsActive() && _roomID == viewer_room && !is_at_home);
}
