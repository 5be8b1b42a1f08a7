/*
 * Plays the basic states of a party member's avatar: entering, standing, walking, dying and
 * leaving by a portal. Entering sets up its status and dresses it in a coroutine, which ends in
 * `Idle`. While it walks, `Synchronize` stores the latest report and `Tick` steers by it every
 * frame.
 */
#include "game/party/states/NetPlayerStates.h"

#include "app/assets/ResourceManager.h"
#include "app/camera/SpriteOrderLayer.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/CollisionManager.h"
#include "game/combat/HeroStatus.h"
#include "game/motion/Motion.h"
#include "game/party/avatars/NetPlayer.h"
#include "game/party/avatars/NetPlayerInfo.h"

using namespace engine;

void NetPlayerState::OnInited() {
  HeroState::OnInited();
  _netPlayer = GetComponent<NetPlayer>();
}

void NetPlayerState::TakePlaceAmongAvatars() {
  constexpr int32_t kOrders = 10000;  // its key is the room's word, and may be of any size
  // Key 12345 gives order 2345; keys that differ by a multiple of 10000 share an order.
  _netPlayer->SetSortingLayerAndOrder(SpriteOrderLayer::NetPlayer, _netPlayer->pUniqueKey() % kOrders);
  _netPlayer->SetZOrder(0);
}

// ---- Enter ----

void NetPlayerState_Enter::Enter(const StateParameters& parameters) {
  constexpr int32_t kHeroRow = 1;
  _netPlayer->_customizingKeys = parameters.Get<std::vector<int32_t>>(2);
  object().SetLocalScale({1, 1, 1});
  _netPlayer->pHeroStatus()->Init(parameters.Get<std::string>(0), kHeroRow, parameters.Get<std::shared_ptr<DBStat>>(1));
  _netPlayer->_entered = Start(CoDress(parameters.Get<int32_t>(3)));
}

Task<> NetPlayerState_Enter::CoDress(int32_t itemSkinKey) {
  co_await _netPlayer->WearSkinItem(itemSkinKey);
  // Comes after the wait, when the skin to be fitted is on.
  _netPlayer->FitTouchBox();
  if (SceneObject* plate = ResourceManager::Instance().SpawnNow(prefab::NetPlayerInfo, &object())) {
    _netPlayer->_netPlayerInfo = plate->GetComponent<NetPlayerInfo>();
    _netPlayer->_netPlayerInfo->Init(_netPlayer);
  }
  TakePlaceAmongAvatars();
  Go(EPlayerState::Idle);
}

// ---- Standing and walking ----

void NetPlayerState_Idle::Enter(const StateParameters&) { _netPlayer->PlayAnim(ECharacterAnimType::Idle); }

void NetPlayerState_Move::Enter(const StateParameters&) { _netPlayer->PlayAnim(ECharacterAnimType::Walk); }

void NetPlayerState_Move::Exit() {
  NetPlayerState::Exit();
  // Undoes the pace that `Tick` sets, which would otherwise carry over into the next state's
  // animation.
  Motion::SetAnimSpeed(*_netPlayer, 1);
}

// Only stores the report; the avatar moves in the next `Tick`.
void NetPlayerState_Move::Synchronize(float x, int32_t direction, float moveSpeed) {
  _targetX = x;
  _direction = direction;
  _moveSpeed = moveSpeed;
}

// What stops a monster stops it.
void NetPlayerState_Move::Tick() {
  constexpr float kCatchUp = 0.5f, kSlowest = 0.1f, kFastest = 2, kSlowestPace = 0.3f;
  // A reported direction wins over the target's side, so the avatar keeps facing that way even
  // after it has overshot.
  const float side = Motion::Side(_direction != 0 ? static_cast<float>(_direction) : _targetX - X());
  // Positive while the target lies ahead, negative once the avatar has passed it.
  const float behind = (_targetX - X()) * side;
  // At a reported speed of 0.8, being 1 behind gives 1.3 and being 1 ahead gives 0.3. The lower
  // limit keeps it from stopping or walking backwards when it is far ahead.
  const float speed = std::clamp(_moveSpeed + kCatchUp * behind, kSlowest, kFastest);
  Motion::MatchPace(*_netPlayer, speed, kSlowestPace);
  _netPlayer->SetDirection(side);

  const float step = speed * FrameTime();
  // With direction 0 the last step lands exactly on the target; otherwise it walks on past it
  // until the next report.
  float x = _direction == 0 && step > behind ? _targetX : X() + side * step;
  // Adjusts `x` in place, so it must run before `SetPos`.
  CollisionManager::CorrectPosition(x, _netPlayer->pTeam(), side, Room(), _netPlayer->pBox_Body(), true, true,
                                    EEntityType::Monster);
  _netPlayer->SetPos(x, _netPlayer->GetPosV2().y);
}

// ---- Leaving ----

void NetPlayerState_Die::Enter(const StateParameters&) {
  _netPlayer->pBuffs().Remove_Debuffs();
  _netPlayer->PlayAnim(ECharacterAnimType::Die, true);
}

void NetPlayerState_EnterPortal::Enter(const StateParameters&) {
  _netPlayer->ShowEffectWithoutReturn(prefab::Effect_Portal_Enter, ECharBoneType::None, false);
  _pull.Begin(object());
}
