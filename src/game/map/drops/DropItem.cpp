/*
 * Carries a dropped item from its appearance to its pickup or its expiry. Init fills it in, starts
 * the state machine with Enter and, for an item with a server uid, the countdown. PickUp sorts out
 * who may grant the item, and its paths meet in EndPickUp, directly or through the callback given
 * to the inventory. There the item either despawns or goes to CaughtCancel and stays in the world.
 */
#include "game/map/drops/DropItem.h"

#include "app/assets/ResourceManager.h"
#include "app/scenes/Scenes.h"
#include "app/sound/GameSoundManager.h"
#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "core/time/TimeScaler.h"
#include "data/GlobalColors.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/tween/Tween.h"
#include "engine/value/Unicode.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Map.h"
#include "game/map/MapRoom.h"
#include "game/map/drops/DropItemStates.h"
#include "ui/hud/UIPanel_Log.h"

using namespace engine;
using ObserverSystem::Handler;

// ---- Life ----

void DropItem::OnCreated() {
  Entity::OnCreated();
  InitStates();
}

void DropItem::Init(const ItemDrop& drop) {
  // Past this check _itemInfo and its _baseInfo are set, which the outline color relies on.
  if (!drop.item || !drop.item->_baseInfo) return Despawn();
  _itemUID = drop.uid;
  _itemInfo = drop.item;
  _itemCount = drop.count;
  _vested = drop.vested;
  _fsm.ChangeState(EDropItemState::Enter, true, drop);
  // IsFromServer reads _itemUID, so the uid must be stored before this.
  if (IsFromServer())
    engine().scheduler.Run(Segment::Slow, this, CoCheckTimeOut(), {.tag = {}, .ends_with_deactivation = true});
}

// Ends whatever could still move the item or make it blink, and gives the icon back, before the
// entity itself goes.
void DropItem::Despawn() {
  KillTweens(object());
  ReleaseIcon();
  StopRoutines();
  _fsm.ChangeState(EDropItemState::Nothing);
  Entity::Despawn();
}

// Counts real time, as the server does: a pause does not keep it.
Task<> DropItem::CoCheckTimeOut() {
  constexpr double kLifeSeconds = 300, kBlinkSeconds = 15;
  bool is_blinking = false;
  double counted_to = engine().clock.real_time;
  for (double left = kLifeSeconds; left >= 0;) {
    // The exchange lets the blinking start just once, in the last 15 seconds.
    if (left < kBlinkSeconds && !std::exchange(is_blinking, true)) StartRoutine(CoBlinking());
    co_await Seconds(1);
    const double now = engine().clock.real_time;
    const TimeScaler* scaler = TimeScaler::Instance();
    // Subtracts the time that really passed, not the one second asked for, so late wake-ups cost
    // nothing. After 1.5 seconds at a default scale of 2, 3 are taken off.
    left -= (now - std::exchange(counted_to, now)) * (scaler ? scaler->DefaultTimeScale() : 1);
  }
  Despawn();
}

// Runs until the routines are stopped or the sprite is gone: 0.1 seconds hidden, then 0.2 shown.
Task<> DropItem::CoBlinking() {
  const Ref<SpriteRenderer> sprite = _icon ? _icon->GetComponentInChildren<SpriteRenderer>(true) : nullptr;
  for (bool shown = false; sprite; shown = !shown) {
    const MapRoom* room = pMap() ? pMap()->FindRoom(_roomID) : nullptr;
    // Without the test of the room, blinking would reveal an item in a room that is hidden.
    sprite->SetEnabled(shown && room && room->IsRendererEnabled());
    co_await Seconds(shown ? 0.2 : 0.1);
  }
}

// ---- Looks ----

void DropItem::ReleaseIcon() { ResourceManager::Instance().DespawnGbj(std::exchange(_icon, nullptr).get()); }

static Color OutlineOf(EEquipRarity rarity) {
  switch (rarity) {
    case EEquipRarity::Common: return GlobalColors::Rarity_Common;
    case EEquipRarity::Excellent: return GlobalColors::Rarity_Excellent;
    case EEquipRarity::Rare: return GlobalColors::Rarity_Rare;
    case EEquipRarity::Epic: return GlobalColors::Rarity_Epic;
    case EEquipRarity::Legend: return GlobalColors::Rarity_Legend;
    case EEquipRarity::Ego: return GlobalColors::Rarity_Ego;
    default: return GlobalColors::Rarity_None;
  }
}

void DropItem::UpdateIconOutlineColor(std::optional<Color> fixedColor) {
  auto* sprite = object().GetComponentInChildren<SpriteRenderer>(true);
  if (!sprite) return EditorDebug::LogWarning("NO _rendererIconOutLine");
  // OutlineOf is evaluated even when a fixed color is given, so the item must be initialized in
  // either case.
  sprite->material.outline_color = fixedColor.value_or(OutlineOf(_itemInfo->_baseInfo->_rarity));
}

void DropItem::SetAlpha(float a) {
  for (SpriteRenderer* sprite : object().GetComponentsInChildren<SpriteRenderer>(true)) sprite->color.a = a;
}

// ---- Being picked up ----

bool DropItem::IsFromServer() const { return !Trim(_itemUID).empty(); }
bool DropItem::Fits() const { return Inventory::Instance().CheckInsertAllItemToInventory(this); }
bool DropItem::IsDoorKey() const { return _itemInfo && _itemInfo->Type() == EItemType::DoorKey; }

// A door key passes even with a full inventory, because TakeDoorKey sets a flag and inserts
// nothing. That way is only for keys without a server uid; one with a uid is requested like other
// items.
void DropItem::PickUp() {
  ResourceManager::Instance().SpawnInGameEffectWithoutReturn(prefab::Effect_GetItem, object().Position());
  if (!Fits() && !IsDoorKey()) {
    UIPanel_Log::WriteLog_InventoryFull();
    return EndPickUp(false);
  }
  if (!IsFromServer()) return EndPickUp(IsDoorKey() ? TakeDoorKey() : TakeInTutorial());
  // The item remains in place until the callback brings the result.
  Inventory::Instance().RequestPacket_PickUpItemInStage(this, Bind(this, &DropItem::EndPickUp));
}

// There is one flag, not a count, so a second key changes nothing but is still taken.
bool DropItem::TakeDoorKey() {
  DungeonInfo::Instance()._haveDoorKey = true;
  ResourceManager::Instance().SpawnInGameEffectWithoutReturn(prefab::Effect_GetItem, object().Position());
  Handler::Broadcast(ObserverSystem::Msg::OnChangedDoorKeyCount());
  return true;
}

// Outside the tutorial, what the server knows nothing of is only for show.
bool DropItem::TakeInTutorial() {
  // The false leads to CaughtCancel, as if the item had not fitted.
  if (!Scene_Base::Is<Scene_Tutorial>()) return false;
  const bool taken = Inventory::Instance().InsertAllItemToInventory(_itemInfo, _itemCount, _vested);
  taken ? Handler::Broadcast(ObserverSystem::Msg::OnChangedInven(true)) : UIPanel_Log::WriteLog_InventoryFull();
  return taken;
}

// Despawn comes after the sound and is the last step, since it releases the icon and resets the
// state.
void DropItem::EndPickUp(bool taken) {
  GameSoundManager::Instance().PlaySFXWithTableNoTask(taken ? sound::InGame_DropItem_Obtain
                                                            : sound::InGame_DropItem_Bounce);
  taken ? Despawn() : _fsm.ChangeState(EDropItemState::CaughtCancel);
}
