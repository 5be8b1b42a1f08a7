/*
 * Runs the life of the local player's hero: set-up, ticks, state changes, blows, death and
 * revival. Init fills the hero from its record and ends in BeginPlay, which joins the events,
 * registers the states and enters the first one. From then on the ticks drive the current state,
 * and blows from outside become changes of state. Two checks guard many of these changes:
 * IsDied_EnterPortal protects death and the portal, and CanBeMoved also lets doors and warps
 * finish.
 */
#include "game/hero/Player.h"

#include "app/scenes/Scenes.h"
#include "core/GameOption.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/looks/HeroPartsChanger.h"
#include "game/hero/states/BasicStates.h"
#include "game/hero/states/CrowdControlStates.h"
#include "game/hero/states/PlayerState_Auto.h"
#include "game/hero/states/PlayerState_Die.h"
#include "game/hero/states/PlayerState_Skill.h"
#include "game/hero/travel/DoorStates.h"
#include "game/hero/travel/PlayerState_Interaction.h"
#include "game/hero/travel/PortalStates.h"
#include "game/hero/travel/WarpStates.h"
#include "game/party/Together.h"
#include "records/Player.h"

using namespace engine;
using ObserverSystem::Handler;

REGISTER_COMPONENT(Player);

namespace {
// Kept by the engine rather than in a static pointer, so that each engine has its own local
// player.
struct TheLocalPlayer {
  Ref<Player> _me;
};
}  // namespace

// ---- Life ----

Player* Player::Instance() { return Engine::Current().Get<TheLocalPlayer>()._me.get(); }

void Player::OnCreated() {
  Hero::OnCreated();
  // The Player created last is the one that Instance() returns.
  engine().Get<TheLocalPlayer>()._me = this;
}

void Player::Init(const std::shared_ptr<DBGame_tb_player>& playerDB, EEntityType entityType) {
  Character::Init(playerDB->id, entityType);
  pHeroStatus()->_class = playerDB->player_class;
  InitSkillManager(playerDB);
  InitPerkManager(playerDB);
  // The face and the hide options must be set before BeginPlay, because that enters the first
  // state, in which the hero gets dressed.
  _customizingKeys = playerDB->GetDeco();
  _hideSkin = GameOption::Instance()._hide_skin;
  _hideHelm = GameOption::Instance()._hide_helm;
  BeginPlay();
  AddNameText();
}

void Player::BeginPlay() {
  _team = 1;
  _parent = object().Parent();
  // OnDestroyed takes these registrations back.
  for (const EType type :
       {EType::OnChangedHelmOption, EType::OnChangedSkinOption, EType::OnChangedPlayerExp, EType::OnChangedInven,
        EType::OnChangedPerkSlot, EType::OnClearedPerkSlot, EType::OnChangedSkillQuick, EType::OnReceivedBuffs,
        EType::OnChangedAutoOption, EType::PlayerUpdateGuildBuff, EType::OnPlayerGuildChanged, EType::OnGetItem,
        EType::OnStageClear, EType::OnStageRestart})
    Handler::RegListner(this, type);
  // The first frightened lines about dodges and hits come after 20 to 40 seconds at the earliest,
  // those of the third type after 3.
  _remainTime_HorrorMonologue_EnemyDodge = engine().random.Range(20.0f, 40.0f);
  _remainTime_HorrorMonologue_Attacked = engine().random.Range(20.0f, 40.0f);
  _remainTime_HorrorMonologue_Other = 3;
  OnSpawn();
  // The states have to be registered before the first of them can be entered.
  InitStates();
  _fsm.ChangeState(EPlayerState::Enter);
}

void Player::InitStates() {
  using enum EPlayerState;
  // Starts from an empty machine, so that a hero set up a second time does not register its states
  // twice. Some ids, such as Load, UseItem and Down, get no state here.
  _fsm.RemoveAllState();
  SceneObject* self = &object();
  _fsm.AddState<PlayerState_Enter>(self, Enter);
  _fsm.AddState<PlayerState_Waiting>(self, Waiting);
  _fsm.AddState<PlayerState_Idle>(self, Idle);
  _fsm.AddState<PlayerState_Auto>(self, Auto);
  _fsm.AddState<PlayerState_Move>(self, Walk);
  _fsm.AddState<PlayerState_Interaction>(self, Interaction);
  _fsm.AddState<PlayerState_Door>(self, Door);
  _fsm.AddState<PlayerState_AskBossDoor>(self, AskBossDoor);
  _fsm.AddState<PlayerState_CreatePortal>(self, CreatePortal);
  _fsm.AddState<PlayerState_EnterPortal>(self, EnterPortal);
  _fsm.AddState<PlayerState_Skill>(self, Skill);
  _fsm.AddState<PlayerState_Acrobatics>(self, Acrobatics);
  _fsm.AddState<PlayerState_ShadowMove>(self, ShadowMove);
  _fsm.AddState<PlayerState_Knockback>(self, Knockback);
  _fsm.AddState<PlayerState_Grab>(self, Grab);
  _fsm.AddState<PlayerState_Airborne>(self, Airborne);
  _fsm.AddState<PlayerState_ControlCC>(self, ControlCC);
  _fsm.AddState<PlayerState_Die>(self, Die);
  _fsm.AddState<PlayerState_Warp>(self, Warp);
  _fsm.AddState<PlayerState_RunTo>(self, RunTo);
  _fsm.AddState<PlayerState_LoginWarp>(self, LoginWarp);
}

void Player::OnSpawn() {
  Hero::OnSpawn();
  ShowNameText(true);
}

void Player::Despawn() {
  RemoveNameText();
  Hero::Despawn();
}

void Player::OnDestroyed() {
  // Comes first, so that no event reaches a hero that is half taken down.
  Handler::RemoveListner(this);
  HeroPartsChanger::ClearWeaponEffect(pAnimator());
  _fsm.RemoveAllState();
  RemoveNameText();
  // The hero can be destroyed before it has entered, so the job handed out by Entered() is ended
  // here.
  _entered.Close();
  Hero::OnDestroyed();
}

// ---- Ticks ----

void Player::Tick() {
  Hero::Tick();
  // Automatic skills go before the state's tick, so that the state can take up what they request
  // in the same frame. Healing and cleansing come before attacks.
  RefreshAutoSkills();
  Tick_AutoSkill();
  Tick_AutoSkill_Late();
  // There is no current state before the first change, hence the check.
  if (auto* state = _fsm.GetCurrentState()) state->Tick();
  _buffs->Tick();
}

void Player::Tick_Slow() {
  if (auto* state = _fsm.GetCurrentState()) state->Tick_Slow();
  Tick_AutoFood();
  Tick_AutoPotion();
}

void Player::Tick_VerySlow() {
  if (auto* state = _fsm.GetCurrentState()) state->Tick_VerySlow();
  // In party play the hero keeps up with the party's room; the frightened lines belong to playing
  // alone.
  if (Together::IsOn())
    FollowPartyRoom();
  else
    TickHorror();
}

void Player::FollowPartyRoom() {
  // With the hero in room 3 and the dungeon at room 4, it warps. If it is passing a door or
  // already warping, nothing happens and the next very slow tick looks again.
  const bool is_left_behind = Scene_Base::Is<Scene_Dungeon>() && _roomID != DungeonInfo::Instance()._roomId;
  if (is_left_behind && CanBeMoved()) _fsm.ChangeState(EPlayerState::Warp);
}

// ---- States ----

EPlayerState Player::GetCurrentStatePlayer() const {
  const auto* state = _fsm.GetCurrentState();
  return state ? state->Id() : EPlayerState::None;
}

bool Player::IsIn(std::initializer_list<EPlayerState> states) const {
  return std::ranges::find(states, GetCurrentStatePlayer()) != states.end();
}

// A hero that is not spawned counts as dead here, so the guarded commands do nothing for it.
bool Player::IsDied_EnterPortal() const {
  return !_isSpawned || IsIn({EPlayerState::Down, EPlayerState::Die, EPlayerState::EnterPortal});
}

bool Player::CanBeMoved() const { return !IsDied_EnterPortal() && !IsIn({EPlayerState::Door, EPlayerState::Warp}); }

float Player::GetInteractionProgress() const {
  // The cast gives null in any other state, and the progress is then 0.
  const auto* portal = dynamic_cast<const PlayerState_CreatePortal*>(_fsm.GetCurrentState());
  return portal ? portal->pProgress() : 0;
}

void Player::ChangeStateLoginWarp() {
  if (!IsDied_EnterPortal()) _fsm.ChangeState(EPlayerState::LoginWarp);
}

void Player::ChangeStateWaiting() {
  if (!IsDied_EnterPortal()) _fsm.ChangeState(EPlayerState::Waiting);
}

void Player::ChangeStateIdle(bool force) {
  // For a dead hero ChangeStateIdle() does nothing, while ChangeStateIdle(true) makes it stand up.
  if (force || !IsDied_EnterPortal()) _fsm.ChangeState(EPlayerState::Idle);
}

void Player::ChangeStateEnterPortal(EPortalEndType endType) {
  // Has no guard of its own, like the two methods below: the caller must know that the hero may
  // leave its present state.
  _fsm.ChangeState(EPlayerState::EnterPortal, true, endType);
}

void Player::ChangeStateCreatePortal() { _fsm.ChangeState(EPlayerState::CreatePortal); }

void Player::RunToPos(Vec3 position) { _fsm.ChangeState(EPlayerState::RunTo, true, position); }

// ---- Blows, death and revival ----

void Player::ControlCC() {
  // A hero that is being thrown or held is not interrupted by this, whereas Knockback, Grab and
  // Airborne may replace each other and ControlCC.
  if (CanBeMoved() && !IsIn({EPlayerState::Knockback, EPlayerState::Grab, EPlayerState::Airborne}))
    _fsm.ChangeState(EPlayerState::ControlCC);
}

void Player::Knockback(float distance, float direction) {
  if (CanBeMoved()) _fsm.ChangeState(EPlayerState::Knockback, true, distance, direction);
}

void Player::Grab(float time, Ease easeType, float direction, Vec2 targetPos) {
  if (CanBeMoved()) _fsm.ChangeState(EPlayerState::Grab, true, time, easeType, direction, targetPos);
}

void Player::Airborne(Vec2 force, float percentDamage, float direction) {
  if (CanBeMoved()) _fsm.ChangeState(EPlayerState::Airborne, true, force, percentDamage, direction);
}

// Nobody dies before having been through the first field.
static bool IsStillLearning() {
  // Without a record the hero counts as past the tutorial and can die.
  auto* record = HeroOrNull();
  return record && !record->IsTutorialCompleted(ETutorialMission::FirstField);
}

void Player::Damage(int32_t damage) {
  if (IsDied_EnterPortal()) return;
  // Checked before Bf_Disappear, so a hero with both buffs shows the text; with Bf_Disappear alone
  // the blow passes without a sign.
  if (_buffs->HasBuff(EBufType::Bf_Invincibility)) return ShowText_Type1(ECharacTextType::Immune);
  if (_buffs->HasBuff(EBufType::Bf_Disappear)) return;
  // In party play the blow goes out as a change of hit points, 30 damage as -30. Once Tell returns
  // true, nothing more is done here, neither the loss nor the death.
  if (Together::Tell(&RoomSender::AddPacket_Player_AdjustHP, pClientID(), -damage)) return;

  Hero::Damage(damage);
  Handler::Broadcast(ObserverSystem::Msg::OnPlayerDamaged());
  // Has to come before the test below: hit points under 1 become 1, so the branch that leads to
  // death is not reached.
  if (_status->_hp < 1 && IsStillLearning()) _status->SetHp(1);
  // The state is looked at again before dying, because the blow or a listener to the broadcast may
  // already have changed it.
  if (_status->_hp > 0)
    Monologue_Horror(EHorrorMonologueType::Attacked);
  else if (!IsDied_EnterPortal())
    _fsm.ChangeState(EPlayerState::Die);
}

// Skips what Damage checks: neither invincibility nor the unfinished tutorial prevents this death.
void Player::Kill(bool /*isDeathSound*/) {
  if (IsDied_EnterPortal()) return;
  _status->SetHp(0);
  _fsm.ChangeState(EPlayerState::Die);
}

void Player::DoRevive_ByReviveScroll() {
  // The method called below makes the same check, but without this one a hero in the portal would
  // still get the buff.
  if (IsIn({EPlayerState::EnterPortal})) return;
  // Added before the hero stands up, so that it is protected from its first moment in Idle.
  _buffs->Add({}, EBufType::Bf_Invincibility, {PlayerState_Die::kSafeSeconds}, this);
  DoRevive_Perk_20_Judgement_2_0();
}

void Player::DoRevive_Perk_20_Judgement_2_0() {
  if (IsIn({EPlayerState::EnterPortal})) return;
  // Drops requests left from before the death; otherwise the hero could start to interact or open
  // a portal as soon as it is up. A held direction and a requested skill are kept.
  _isClickedInteraction = _isClickedCreatePortal = false;
  _fsm.ChangeState(EPlayerState::Idle);
}
