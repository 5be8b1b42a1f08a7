/*
 * Moves a drop through its life as a state machine. Enter throws it out and lets it fall, Idle
 * waits for the hero, Follow draws it to the hero's head and Caught hands it over, while
 * CaughtCancel hops it back into Idle. The states work through coroutines that watch the hero
 * frame by frame and change the state when a condition is met. They share the drop's one scene
 * object, so each must leave it free of running tweens for the next.
 */
#include "game/map/drops/DropItemStates.h"

#include "app/assets/ResourceManager.h"
#include "app/camera/SpriteOrderLayer.h"
#include "app/sound/GameSoundManager.h"
#include "core/EditorDebug.h"
#include "data/OnGetItem.h"
#include "data/lookups/Items.h"
#include "engine/graphics/Renderer.h"
#include "engine/tween/Moves.h"
#include "engine/value/Numbers.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/hero/Player.h"
#include "game/items/ItemInfo.h"
#include "game/map/Map.h"

using namespace engine;

namespace {

constexpr float kUsualSpread = 0.66f;  // how far to either side a drop may fall
constexpr float kFollowRange = 0.5f;   // from the top of the hero's head

// Turns and stretches a vector a part of the way towards another.
Vec2 Slerp(Vec2 from, Vec2 to, float part) {
  // The signed angle between the two, from cross and dot product, so it turns the shorter way.
  // From (1, 0) half way to (0, 2) the turn is 90 degrees, which gives 45 degrees and a length of
  // 1.5.
  const float turn = std::atan2(from.x * to.y - from.y * to.x, from.x * to.x + from.y * to.y);
  const float angle = std::atan2(from.y, from.x) + turn * part;
  return Vec2{std::cos(angle), std::sin(angle)} * std::lerp(from.Length(), to.Length(), part);
}

// What the states of a drop share. Only the local hero ever catches one.
class DropItemState : public FSMState<EDropItemState> {
 public:
  // Without this a tween of the old state, such as the loop of Hover, would pull against the moves
  // of the next.
  void Exit() override {
    KillTweens(object());
    FSMState::Exit();
  }

 protected:
  DropItem& Item() const { return *GetComponent<DropItem>(); }
  const Table_Item_Base::Values& Row() const { return *Item().pItemInfo()->_baseInfo; }
  float X() const { return object().Position().x; }

  // The hero, if it is in the drop's room.
  Player* HeroHere() const {
    // None also when the hero is in another room: Idle and Follow end their loops on that, the
    // other waits just go on.
    Player* hero = Player::Instance();
    return hero && hero->pRoomID() == Item().pRoomID() ? hero : nullptr;
  }
  static bool GetsByItself(const Player& hero) { return hero.pBuffs().HasBuff(EBufType::Bf_AutoGetDropItem); }
  static Vec2 HeadOf(const Player& hero) { return hero.GetBoneWorldPos(ECharBoneType::Head_Top); }
  bool Touches(const Player& hero) const { return Item().pBoxWorld_Collider().Overlaps(hero.pBoxWorld_Body()); }
  float DistanceToHead(const Player& hero) const { return (HeadOf(hero) - Item().GetPosV2()).Length(); }

  // The place within the room that is nearest to `x`.
  float WithinRoom(float x) const {
    // Without a map both limits stay at x, which then comes back unchanged. With limits of -3 and
    // 3, an x of 3.4 becomes 3.
    float left = x, right = x;
    if (const Map* map = Map::Instance()) map->GetMinMaxXPos(Item().pRoomID(), left, right);
    return std::min(std::max(x, left), right);
  }

  void Catch() { pFsm().ChangeState(EDropItemState::Caught); }
  void Hover() { LocalMoveYTo(object(), 0.035f, 2).Loops(10, true); }
  void Land() {
    Play(Row()._snd_drop);
    Item().UpdateIconOutlineColor();
  }
  static void Play(sound id) {
    if (id != sound::None) GameSoundManager::Instance().PlaySFXWithTableNoTask(id);
  }
};

// It starts no tweens, so it needs nothing of the shared base.
class DropItemState_Nothing final : public FSMState<EDropItemState> {};

// It springs out of its source and falls to the floor.
class DropItemState_Enter final : public DropItemState {
 public:
  void Enter(const StateParameters& parameters) override { StartRoutine(CoEnter(parameters.Get<ItemDrop>(0))); }

 private:
  // Takes the order by value, because it is still read after the waits.
  Task<> CoEnter(ItemDrop order) {
    object().SetLocalScale({1, 1, 1});
    co_await CoLoadIcon();
    Item().RefreshBoxes(1, 1);
    Item().SetMapRoom(order.roomID);
    Item().SetPos(order.x, Map::Instance() ? Map::Instance()->GetPos_CenterBottom(order.roomID).y : 0);
    // Keeps it unseen until the delay is over; CoRise scales it up again.
    object().SetLocalScale({0, 0, 0});
    co_await Seconds(order.delay);
    co_await CoRise(order.is_boss_item && Row()._key == ItemId::kGold ? 2 : kUsualSpread);

    // Runs beside the fall, so that the hero can catch it before it lands.
    if (order.force_auto_take && !order.spawn_only) StartRoutine(CoCheckCatch());
    // If the check has caught it already, the fall must not go on and end in Idle.
    if (pFsm().GetCurrentState() != this) co_return;
    co_await LocalMoveYTo(object(), 0, 0.5f).With(Ease::InExpo);
    Land();
    object().SetLocalScale({1, 1, 1});
    pFsm().ChangeState(EDropItemState::Idle);
  }

  Task<> CoLoadIcon() {
    const int32_t capacity = Row()._key == ItemId::kGold ? 20 : 2;
    const Ref<SceneObject> icon =
        co_await ResourceManager::Instance().SpawnAddressable(Row()._res_drop, &object(), capacity);
    Item().pIcon(icon.get());
    // Only logged: the drop goes on through its states without a picture.
    if (!icon) co_return EditorDebug::LogWarning("NO Drop Icon : " + EnumName(Row()._res_drop));
    for (Renderer* renderer : icon->GetComponentsInChildren<Renderer>(true)) {
      renderer->sorting_layer = SpriteOrderLayer::DropItem;
      renderer->sorting_order = SpriteOrderLayer::DropItemOrder();
    }
    Item().SetAlpha(1);
    Item().UpdateIconOutlineColor();
  }

  // A rare thing stops at the top, half way, to be admired.
  Task<> CoRise(float _flying_width) {
    const bool is_rare = Row()._rarity == EEquipRarity::Rare;
    const float target = WithinRoom(X() + engine().random.Range(-_flying_width, _flying_width));
    ScaleTo(object(), 1.0f, 1).With(Ease::OutBounce);
    // The usual move lasts 1 second, half for the rise and half for the fall in CoEnter. A rare
    // drop thrown from 0 to 0.6 stops at 0.3 first.
    is_rare ? MoveXTo(object(), (X() + target) / 2, 0.5f) : MoveXTo(object(), target, 1);
    const float _flying_height = Row()._rarity == EEquipRarity::Legend ? 1 : 0.75f;
    co_await LocalMoveYTo(object(), _flying_height, 0.5f).With(Ease::OutExpo);
    if (!is_rare) co_return;

    ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnGetItem(&Row()));
    ResourceManager::Instance().SpawnInGameEffectWithoutReturn(prefab::Effect_DropLegend, object().Position());
    Play(sound::InGame_DropLegend);
    co_await Seconds(1.5);
    // Not awaited, so that the second half of the way is covered during the fall of 0.5 seconds.
    MoveXTo(object(), target, 0.5f);
  }

  Task<> CoCheckCatch() {
    co_await Until([this] {
      // Room in the bags is not asked for here; PickUp decides that.
      const Player* hero = HeroHere();
      return hero && (GetsByItself(*hero) || Touches(*hero));
    });
    Catch();
  }
};

// It lies on the floor. After a bounce (the parameter) the hero must step away before it can be caught again.
class DropItemState_Idle final : public DropItemState {
 public:
  void Enter(const StateParameters& parameters) override {
    _isCheckOut = parameters.size() > 0 && parameters.Get<bool>(0);
    // CoIdle ends when the hero is not in this room, so this message has to start it again.
    ObserverSystem::Handler::RegListner(this, EType::OnChangeEndedPlayerMapRoom);
    Hover();
    StartRoutine(CoIdle());
  }

  void OnEvent(const ObserverSystem::Msg::Base& msg) override {
    if (msg.As<ObserverSystem::Msg::OnChangeEndedPlayerMapRoom>()._roomID_2 != Item().pRoomID()) return;
    _isCheckOut = false;
    // A loop may still be running, and two would both try to change the state.
    StopRoutines();
    StartRoutine(CoIdle());
  }

 private:
  Task<> CoIdle() {
    while (const Player* hero = HeroHere()) {
      const bool by_itself = GetsByItself(*hero), touches = Touches(*hero);
      // A full bag does not hold back a door key.
      if (by_itself && (Item().IsDoorKey() || Item().Fits())) co_return Catch();
      // Stays set only while the hero keeps touching it. After a bounce, the first frame without
      // contact clears it, and the next contact counts.
      _isCheckOut = _isCheckOut && touches;
      if (touches && !_isCheckOut) {
        // Reached only when there is no room for it: PickUp will refuse it, and the bounce shows
        // that.
        if (by_itself) co_return Catch();
        if (DistanceToHead(*hero) < kFollowRange) co_return pFsm().ChangeState(EDropItemState::Follow);
      }
      co_await NextFrame();
    }
  }

  bool _isCheckOut = false;
};

// It is drawn to the hero's head.
class DropItemState_Follow final : public DropItemState {
 public:
  void Enter(const StateParameters&) override { StartRoutine(CoFollow()); }

 private:
  Task<> CoFollow() {
    // Ends when the hero leaves the room, and the drop then bounces as if it had been left behind.
    for (float time = 0; const Player* hero = HeroHere(); time += engine().clock.frame_time) {
      if (GetsByItself(*hero)) {
        if (Item().Fits()) co_return Catch();
      } else {
        const float distance = DistanceToHead(*hero);
        // With a ratio of 0.5 it is caught within 0.3 of the head instead of 0.2.
        if (distance < (1 + hero->pHeroStatus()->_item_getting_range_ratio) * 0.2f) co_return Catch();
        if (distance > kFollowRange) break;
        Approach(*hero, time);
      }
      co_await NextFrame();
    }
    Play(sound::InGame_DropItem_Bounce);
    pFsm().ChangeState(EDropItemState::CaughtCancel);
  }

  void Approach(const Player& hero, float time) {
    // The share of the remaining way for this frame: a speed of 4 at 60 frames a second gives 0.1.
    // The upper limit keeps a long frame from overshooting the head.
    const float part = std::clamp(hero.pStatus()._move_speed * 1.5f * engine().clock.frame_time, 0.0f, 1.0f);
    Item().SetPos(Slerp(Item().GetPosV2(), HeadOf(hero), part));
    const bool flashes = ToInt32(RoundToEven(time)) % 10 < 3;
    Item().UpdateIconOutlineColor(flashes ? std::optional(Color()) : std::nullopt);
  }
};

// It shrinks into the hero, and is picked up.
class DropItemState_Caught final : public DropItemState {
 public:
  void Enter(const StateParameters&) override { StartRoutine(CoCaught()); }

 private:
  Task<> CoCaught() {
    ScaleTo(object(), 0.0f, 0.1f);
    // As long as the shrinking, so that PickUp comes when it has vanished.
    co_await Seconds(0.1);
    Item().PickUp();
  }
};

// It was refused or left behind, and hops back to the floor.
class DropItemState_CaughtCancel final : public DropItemState {
 public:
  void Enter(const StateParameters&) override {
    // The hop takes 0.75 seconds and then changes to Idle. The retry waits 0.5 first, which leaves
    // it the last quarter of a second.
    StartRoutine(CoHop());
    StartRoutine(CoRetry());
  }

 private:
  // Away from the hero; at a wall, anywhere.
  float HopTarget() {
    Random& random = engine().random;
    const Player* hero = Player::Instance();
    const float wanted =
        X() + (hero && hero->GetPosV2().x > X() ? random.Range(-0.2f, 0.0f) : random.Range(0.0f, 0.2f));
    const float target = WithinRoom(wanted);
    // An unchanged value means that no wall was in the way. With a wall at 3, a wanted 3.05
    // becomes 3, and the second throw lands between 2.34 and 3.
    return target == wanted ? target : WithinRoom(target + random.Range(-kUsualSpread, kUsualSpread));
  }

  Task<> CoHop() {
    Item().UpdateIconOutlineColor(Color{1, 0, 0, 1});
    // Caught has shrunk it to nothing, so the scale has to be brought back.
    ScaleTo(object(), 1.0f, 0.5f).From(0.7f).With(Ease::InOutSine);
    MoveXTo(object(), HopTarget(), 0.5f);
    co_await LocalMoveYTo(object(), 0.375f, 0.25f).With(Ease::OutExpo);
    co_await LocalMoveYTo(object(), 0, 0.25f).With(Ease::InExpo);
    Land();
    Hover();
    co_await Seconds(0.25);
    // Idle reads the true as its first parameter, and waits until the hero has stepped away.
    pFsm().ChangeState(EDropItemState::Idle, true, true);
  }

  Task<> CoRetry() {
    co_await Seconds(0.5);
    co_await Until([this] {
      const Player* hero = HeroHere();
      return hero && !hero->IsDoor() && GetsByItself(*hero) && Item().Fits();
    });
    Catch();
  }
};

}  // namespace

// All states must be added before one is entered. It rests in Nothing until it is thrown.
void DropItem::InitStates() {
  _fsm.AddState<DropItemState_Nothing>(&object(), EDropItemState::Nothing);
  _fsm.AddState<DropItemState_Enter>(&object(), EDropItemState::Enter);
  _fsm.AddState<DropItemState_Idle>(&object(), EDropItemState::Idle);
  _fsm.AddState<DropItemState_Follow>(&object(), EDropItemState::Follow);
  _fsm.AddState<DropItemState_Caught>(&object(), EDropItemState::Caught);
  _fsm.AddState<DropItemState_CaughtCancel>(&object(), EDropItemState::CaughtCancel);
  _fsm.ChangeState(EDropItemState::Nothing);
}
