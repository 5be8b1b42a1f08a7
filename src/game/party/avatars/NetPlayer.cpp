/*
 * Drives the avatar of another player through a state machine. `Init` or `BeginAs` registers the
 * states and spawns it; after that the `Do…`, `Change…` and blow methods turn what is reported
 * into state changes, mostly after asking whether the avatar is alive or can be moved. Walking is
 * different: `Tick` compares the avatar with `_synchronizeInfo` and moves it towards the reported
 * place. Hit points are not lowered here by damage, which is only reported, but are written by
 * `SynchronizeHP`. `Despawn` undoes the spawn and can be called again without effect.
 */
#include "game/party/avatars/NetPlayer.h"

#include "app/assets/ResourceManager.h"
#include "app/sound/GameSoundManager.h"
#include "core/text/OthersWords.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/dungeon/DungeonManager.h"
#include "game/hero/overhead/PlayerUIHelper.h"
#include "game/map/objects/Door.h"
#include "game/map/objects/MapObjectManager.h"
#include "game/party/RoomMember.h"
#include "game/party/avatars/NetPlayerInfo.h"
#include "game/party/states/NetPlayerStates.h"
#include "game/party/states/ReactionStates.h"
#include "game/party/states/SkillStates.h"
#include "game/party/states/TravelStates.h"
#include "records/Player.h"
#include "ui/hud/UIPanel_Log.h"

using namespace engine;

// ---- Life ----

void NetPlayer::Init(const NetPlayerClient::Member& member, int32_t team) {
  _hideSkin = member._hideSkin;
  _hideHelm = member._hideHelm;
  // Has to come before the change to `Enter` below, since it registers the states.
  BeginAs(member._id, member._clientID);
  _player_class = member._class;
  _team = team;
  _lanternOil = kFullLantern;
  _isChoicingReiveScroll = false;
  // The index is taken from the member in the room's list, because `Member::Copy` leaves `_index`
  // out and the argument may be such a copy. Outside a game with others, or for an unknown
  // connection, `_memberIndex` is not set here.
  const NetPlayerClient::Member* seated = NetPlayerClient::Instance().GetMember(member._clientID);
  if (seated && NetPlayerClient::pIsNetPlaying()) _memberIndex = seated->_index;
  // Missing stats are replaced by default ones, so the state gets an object in any case.
  _fsm.ChangeState(EPlayerState::Enter, true, member._name,
                   member._dbStat ? member._dbStat : std::make_shared<DBStat>(), member._decos, member._skin);
  // Clears the last reported movement, so that nothing from an earlier use of this object steers
  // the avatar.
  _synchronizeInfo = {};
}

// The states are registered before `OnSpawn`, so that whatever spawning sets off finds them in
// place.
void NetPlayer::BeginAs(int32_t player_id, std::string client_id) {
  Character::Init(player_id, EEntityType::NetPlayer);
  pClientID(std::move(client_id));
  InitStates();
  OnSpawn();
}

void NetPlayer::InitStates() {
  using State = EPlayerState;
  // Starts from an empty machine, so that a second `BeginAs` on the same object does not add to
  // the old states.
  _fsm.RemoveAllState();
  SceneObject* self = &object();
  _fsm.AddState<NetPlayerState_Enter>(self, State::Enter);
  _fsm.AddState<NetPlayerState_Waiting>(self, State::Waiting);
  _fsm.AddState<NetPlayerState_Door>(self, State::Door);
  _fsm.AddState<NetPlayerState_Idle>(self, State::Idle);
  // The class is called `Move` but its state is `Walk`; `Synchronize` relies on this pairing when
  // it casts the current state.
  _fsm.AddState<NetPlayerState_Move>(self, State::Walk);
  _fsm.AddState<NetPlayerState_Skill>(self, State::Skill);
  _fsm.AddState<NetPlayerState_Acrobatics>(self, State::Acrobatics);
  _fsm.AddState<NetPlayerState_Knockback>(self, State::Knockback);
  _fsm.AddState<NetPlayerState_Grab>(self, State::Grab);
  _fsm.AddState<NetPlayerState_Airborne>(self, State::Airborne);
  _fsm.AddState<NetPlayerState_ControlCC>(self, State::ControlCC);
  _fsm.AddState<NetPlayerState_EnterPortal>(self, State::EnterPortal);
  _fsm.AddState<NetPlayerState_Die>(self, State::Die);
  _fsm.AddState<NetPlayerState_Warp>(self, State::Warp);
}

void NetPlayer::OnSpawn() {
  RemoteHero::OnSpawn();
  PlayerUIHelper::Of(object());
}

void NetPlayer::Despawn() {
  // A second call ends here, so the parts below are not taken down twice.
  if (!_isSpawned) return;
  _entered.Stop();
  RemovePartyPlate();
  // The field is emptied before the component is destroyed, so no pointer to a dead component
  // stays behind.
  if (_sound) SceneObject::DestroyComponent(*std::exchange(_sound, nullptr));
  _fsm.RemoveAllState();
  _skillEffects.Despawn();
  RemoteHero::Despawn();
}

void NetPlayer::Tick() {
  Hero::Tick();
  // There may be no state at all, as after `RemoveAllState`.
  if (auto* state = _fsm.GetCurrentState()) state->Tick();
  _buffs->Tick();
  // Comes after the state's own tick, so a new target given to the walk here counts from its next
  // tick on.
  Synchronize();
}

// Lets it walk while its player does, and on to where he has stopped.
void NetPlayer::Synchronize() {
  constexpr float kNearEnough = 0.1f;
  const auto& [direction, x, speed] = _synchronizeInfo;
  // Arrived means both that the player stands still and that the gap is under 0.1. With a target
  // of 5, an avatar at 4.95 stops, while one at 4.5 walks on. As long as a direction is reported
  // it keeps walking, however near it is.
  if (direction == 0 && std::abs(GetPosV2().x - x) < kNearEnough) {
    // Only a walk is ended, so that a skill or a blow in progress is not cut short.
    if (GetCurrentStatePlayer() == EPlayerState::Walk) _fsm.ChangeState(EPlayerState::Idle);
    return;
  }
  // Only an idle avatar starts to walk; in another state it catches up once it is idle again.
  if (IsIdle()) _fsm.ChangeState(EPlayerState::Walk);
  // The state is fetched anew, so a walk begun on the line above gets its target in the same tick.
  // In any other state the cast gives null and the target waits.
  if (auto* walk = dynamic_cast<NetPlayerState_Move*>(_fsm.GetCurrentState())) walk->Synchronize(x, direction, speed);
}

// ---- What it is doing ----

EPlayerState NetPlayer::GetCurrentStatePlayer() const {
  return _fsm.GetCurrentState() ? _fsm.GetCurrentStateID() : EPlayerState::None;
}

// An avatar that is not spawned counts as dead too, so callers need not ask separately. Being in
// the `EnterPortal` state does not count, despite the name.
bool NetPlayer::IsDied_EnterPortal() const {
  const EPlayerState state = GetCurrentStatePlayer();
  return !_isSpawned || state == EPlayerState::Down || state == EPlayerState::Die;
}

bool NetPlayer::IsCC() const {
  const EPlayerState state = GetCurrentStatePlayer();
  // Relies on the order of `EPlayerState`: whatever stands between `Knockback` and `ControlCC`
  // counts, including a value added there later.
  return state >= EPlayerState::Knockback && state <= EPlayerState::ControlCC;
}

bool NetPlayer::IsTravelling() const {
  const EPlayerState state = GetCurrentStatePlayer();
  return state == EPlayerState::Door || state == EPlayerState::Warp;
}

// ---- What the room tells ----

void NetPlayer::EnterPortal() {
  if (!IsDied_EnterPortal()) _fsm.ChangeState(EPlayerState::EnterPortal);
}

void NetPlayer::DoDoor(Door* door) {
  // A null door is ignored, as is a dead avatar.
  if (door && !IsDied_EnterPortal()) _fsm.ChangeState(EPlayerState::Door, true, Ref<Door>(door));
}

// Has no check for death, unlike `DoDoor`: the warp is asked for from whatever state the avatar is
// in.
void NetPlayer::DoWarp(int32_t room_id, float x, float y) { _fsm.ChangeState(EPlayerState::Warp, true, room_id, x, y); }

void NetPlayer::DoSkill(int32_t skillKey, int32_t direction, bool canceled, float animSpeedRate) {
  if (!CanBeMoved()) return;
  // The effects of the skill that was broken off go before the new one starts; otherwise they run
  // on beside it.
  if (canceled) _skillEffects.Despawn();
  _fsm.ChangeState(EPlayerState::Skill, true, skillKey, direction, animSpeedRate);
}

void NetPlayer::CancelSkill() {
  // A cancel that comes late, when the avatar is already doing something else, must not throw it
  // back to idle.
  if (GetCurrentStatePlayer() != EPlayerState::Skill) return;
  _skillEffects.Despawn();
  _fsm.ChangeState(EPlayerState::Idle);
}

void NetPlayer::ChangeStateDie() {
  if (!IsDied_EnterPortal()) _fsm.ChangeState(EPlayerState::Die);
}

void NetPlayer::ChangeStateWaiting() {
  if (!IsDied_EnterPortal()) _fsm.ChangeState(EPlayerState::Waiting);
}

void NetPlayer::DoReviveByReviveScroll() {
  constexpr float kSafeSeconds = 5;
  // For these 5 seconds `Damage` reports nothing and shows the immune text instead.
  _buffs->Add({}, EBufType::Bf_Invincibility, {kSafeSeconds}, this);
  _fsm.ChangeState(EPlayerState::Idle);
}

// Revives without the invincibility that the scroll gives.
void NetPlayer::DoRevive_Perk_20_Judgement_2_0() { _fsm.ChangeState(EPlayerState::Idle); }

void NetPlayer::SynchronizeHP(int32_t hp) {
  // Once the hero is dead or the result is shown, reported points are ignored, so they can no
  // longer change the avatar. Without a dungeon manager they are taken as they come.
  if (const DungeonManager* run = DungeonManager::Instance()) {
    const EDungeonState state = run->GetCurrentStateId();
    if (state == EDungeonState::PlayerDead || state == EDungeonState::Result) return;
  }
  _status->_hp = hp;
  // In a door or a warp, zero is stored but the avatar does not go down, so the journey is not
  // broken off by the death state.
  if (hp == 0 && !IsTravelling()) _fsm.ChangeState(EPlayerState::Die);
}

void NetPlayer::ChangeStat(std::shared_ptr<DBStat> stat) { pHeroStatus()->Refresh(std::move(stat)); }

// Both flags are stored before anything is redrawn, so the redraw sees the new pair. A changed
// skin flag puts the same skin on again, and a changed helm flag alone only refreshes the parts.
// Without skin info the skin branch is passed over, and the helm flag still gets its turn.
void NetPlayer::SetHideSkinAndHelm(bool hideSkin, bool hideHelm) {
  const bool is_skin_changed = std::exchange(_hideSkin, hideSkin) != hideSkin;
  const bool is_helm_changed = std::exchange(_hideHelm, hideHelm) != hideHelm;
  if (is_skin_changed && _skinInfo)
    ChangeSkin(_skinInfo->_key, false, true);
  else if (is_helm_changed)
    RefreshParts();
}

// ---- Blows ----

void NetPlayer::ControlCC() {
  // An avatar being knocked back, grabbed or thrown finishes that first. The blows below have no
  // such check and may replace one another.
  const bool is_being_moved = IsCC() && GetCurrentStatePlayer() != EPlayerState::ControlCC;
  if (CanBeMoved() && !is_being_moved) _fsm.ChangeState(EPlayerState::ControlCC);
}

void NetPlayer::Knockback(float distance, float direction) {
  if (CanBeMoved()) _fsm.ChangeState(EPlayerState::Knockback, true, distance, direction);
}

void NetPlayer::Grab(float time, Ease easeType, float direction, Vec2 targetPos) {
  if (CanBeMoved()) _fsm.ChangeState(EPlayerState::Grab, true, time, easeType, direction, targetPos);
}

void NetPlayer::Airborne(Vec2 force, float percentDamage, float direction) {
  if (CanBeMoved()) _fsm.ChangeState(EPlayerState::Airborne, true, force, percentDamage, direction);
}

// Leaves the points alone and reports the loss as a negative difference, 30 points as -30.
// Invincibility answers with a text, and a disappeared avatar takes the damage without any sign.
void NetPlayer::Damage(int32_t damage) {
  if (IsDied_EnterPortal()) return;
  if (_buffs->HasBuff(EBufType::Bf_Invincibility)) return ShowText_Type1(ECharacTextType::Immune);
  if (!_buffs->HasBuff(EBufType::Bf_Disappear))
    NetPlayerClient::Instance().AddPacket_Player_AdjustHP(_clientID, -damage);
}

// ---- Over its head ----

void NetPlayer::InitForVillage(std::string player_name, bool is_gm, bool is_my_friend, std::string guild_name) {
  _player_name = std::move(player_name);
  _guild_name = std::move(guild_name);
  // The party plate goes first, so that the avatar does not carry two plates.
  RemovePartyPlate();
  SpawnNamePlate();
  // Uses the fields, because the parameters were moved from above.
  WriteName(_player_name, is_gm, is_my_friend, _guild_name);
}

void NetPlayer::RemovePartyPlate() {
  if (_netPlayerInfo) ResourceManager::Instance().DespawnGbj(&_netPlayerInfo->object());
}

void NetPlayer::ShowPartyChatMessage(std::string_view pname, std::string msg) {
  // The sender's name is escaped so that markup in it is shown as plain text. The log comes before
  // the bubble, since the next line moves the message away.
  UIPanel_Log::WritePartyChat("{0} : {1}", EscapeMarkup(pname), ShownText(msg));
  PlayerUIHelper::Of(object()).ShowChat(std::move(msg));
}

void NetPlayer::ShowPortalIcon(bool isShow) {
  if (_netPlayerInfo) return _netPlayerInfo->ShowPortalIcon(isShow);
  // Without a party plate the portal itself is opened. The manager is checked here because
  // `CoOpenPortal` dereferences it unasked.
  if (MapObjectManager::Instance()) StartRoutine(CoOpenPortal());
}

Task<> NetPlayer::CoOpenPortal() {
  co_await MapObjectManager::Instance()->SpawnPortal(_roomID, object().Position());
  // Waits until the portal has been spawned. The sound is kept so that `Despawn` can destroy it
  // along with the avatar.
  _sound = co_await GameSoundManager::Instance().PlaySFXWithTable(sound::Portal_Create, {});
}

void NetPlayer::ShowInteractionIcon(bool isShow) {
  if (_netPlayerInfo) _netPlayerInfo->ShowInteractionIcon(isShow);
}

void NetPlayer::ResetSetSortingLayerAndOrder() {
  Hero::ResetSetSortingLayerAndOrder();
  // The plate is an object of its own, so it is sorted separately after the hero.
  if (_netPlayerInfo) SortRenderers(_netPlayerInfo->object());
}
