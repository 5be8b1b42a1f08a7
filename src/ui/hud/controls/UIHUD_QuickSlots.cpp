/*
 * Keeps five item slots filled from the bags, draws them and turns taps into requests to use an
 * item. Inventory messages lead to RefreshSlotInfos, which settles _slotInfos before RefreshViews
 * passes it to the slot widgets. A tap sends OnUseItem, but the cool-down starts only when
 * OnUsedItem comes back; from then on OnFrame reads the clocks until everything is ready again.
 * Load has to find a hero before Save writes, since the preference keys contain the hero's id.
 */
#include "ui/hud/controls/UIHUD_QuickSlots.h"

#include "app/scenes/Scenes.h"
#include "core/EditorDebug.h"
#include "core/Messages.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/Tools.h"
#include "data/tables/TableManager.h"
#include "engine/storage/Preferences.h"
#include "engine/value/TextFormat.h"
#include "game/combat/HeroStatus.h"
#include "game/hero/Player.h"
#include "game/items/ItemCoolTimeManager.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/Map.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UISound.h"

using ObserverSystem::Handler;

REGISTER_COMPONENT(UIHUD_QuickSlot);
REGISTER_COMPONENT(UIHUD_QuickSlots);
OPERATIONS(UIHUD_QuickSlots, OnClick_OpenQuickslotSetting, OnClick_CloseQuickslotSetting);

// The buff of a potion; None for everything else.
static EBufType PotionBuffOf(int32_t itemKey) {
  const auto* potion = Table_Item_Potion::GetItem(itemKey);
  return potion ? potion->_buf_id : EBufType::None;
}

// ---- One slot ----

void UIHUD_QuickSlot::Init(UIHUD_QuickSlots* parent, int32_t index) {
  _parent = parent;
  _index = index;
}

void UIHUD_QuickSlot::Refresh(int32_t itemKey, int32_t itemCount, float coolTimePercent) {
  // Key and count start at -1, so the first call draws both, even for an empty slot. Later calls
  // redraw only what differs, which matters because a running cool-down calls this every frame.
  if (itemKey != _itemKey) ShowItem(itemKey);
  if (itemCount != _itemCount) ShowCount(itemCount);
  _iconCover->fill = _coolTimePercent = tutorial ? 1 : coolTimePercent;
  _is_refreshed = true;
}

void UIHUD_QuickSlot::ShowItem(int32_t itemKey) {
  _itemKey = itemKey;
  _iconCover->object().SetActive(itemKey != 0);
  // The cover gets its icon first, because the back then copies both its sprite and its
  // visibility.
  if (itemKey != 0) ItemTool::SetItemIcon(nullptr, _iconCover.get(), itemKey);
  _iconBack->object().SetActive(_iconCover->object().IsActive());
  _iconBack->SetSprite(_iconCover->GetSprite());  // in its own dark colour, which shows while the item can't be used
}

void UIHUD_QuickSlot::ShowCount(int32_t itemCount) {
  _itemCount = itemCount;
  _count->SetText(itemCount < 1 ? "" : std::to_string(itemCount));
  // The first count appears without a bounce; only later changes are animated. The old tween is
  // killed first so that two never scale the icon at once, and the end callback brings it back
  // from 1.5 to 1.
  if (!_is_refreshed) return;
  SceneObject& icon = _iconCover->object();
  KillTweens(icon);
  ScaleTo(icon, 1.5f, 0.5f).From(1).With(Ease::OutBounce).RealTime().OnEnd([&icon] { icon.SetLocalScale({1, 1, 1}); });
}

void UIHUD_QuickSlot::ShowRescue(bool is_needed) {
  const bool shows = is_needed && _coolTimePercent >= 1 && PotionBuffOf(_itemKey) == EBufType::Bf_HP_Potion;
  // Called every frame, so the beacon is touched only when its state has to change.
  if (shows != _beacon->IsActive()) _beacon->SetActive(shows);
}

void UIHUD_QuickSlot::OnBtn() {
  PlayButtonSound();
  // An empty slot opens the picker for itself. A filled one that is still cooling down gives the
  // sound and nothing else.
  if (_itemKey == 0) _parent->ShowQuickslotSetting(true, _index);
  if (_itemKey > 0 && _coolTimePercent >= 1) Handler::Broadcast(ObserverSystem::Msg::OnUseItem(_itemKey));
}

void UIHUD_QuickSlot::ResetCoolTime() {
  tutorial = true;
  _iconCover->fill = _coolTimePercent = 1;
}

void UIHUD_QuickSlot::OnPointerDown(const engine::PointerEvent&) {
  constexpr double _long_touch_max = 0.3;
  _long_touch.Stop();
  // After 0.3 seconds of holding, the picker opens for this slot while the finger is still down.
  _long_touch = engine().scheduler.CallLater(
      this, _long_touch_max, [this] { _parent->ShowQuickslotSetting(true, _index); }, 0, true);
}

void UIHUD_QuickSlot::OnPointerUp(const engine::PointerEvent&) {
  // Done has to be read before Stop. A finished job means that the picker has already opened, so
  // this release must not use the item as well.
  const bool is_tap = !_long_touch.Done();
  _long_touch.Stop();
  if (is_tap) OnBtn();
}

// ---- The bar ----

// What the bags hold that may go into a slot: each item once, with its whole count, in the order of the bags.
static std::vector<UIHUD_QuickSlots::SlotInfo> ItemsForSlots() {
  // Without a map the dungeon map item stays on offer; only a map of exactly one room removes it.
  const bool is_one_room = Map::Instance() && Map::Instance()->pRoomCount() == 1;
  std::vector<UIHUD_QuickSlots::SlotInfo> items;
  for (const auto& slot : Inventory::Instance().pInvenSlots()) {
    const int32_t key = slot->ItemKey();
    if (key == 0 || slot->_item_count == 0 || !ItemTool::IsAbleToRegQuickSlot(*slot->_itemInfo->_baseInfo)) continue;
    if (key == ItemId::kDungeonMap && is_one_room) continue;  // it would show nothing
    // Stacks of one item are merged: 5 in one bag slot and 3 in another give a single entry with
    // 8. New entries go to the end, which keeps the order of the bags, and insert renews the
    // iterator for the addition below.
    auto item = std::ranges::find(items, key, &UIHUD_QuickSlots::SlotInfo::_itemKey);
    if (item == items.end()) item = items.insert(item, {key});
    item->_itemCount += slot->_item_count;
  }
  return items;
}

void UIHUD_QuickSlots::OnCreated() {
  for (size_t i = 0; i < _slots.size(); ++i) _slots[i]->Init(this, static_cast<int32_t>(i));
  for (const EType type : {EType::OnChangedInven, EType::OnUsedItem, EType::OnPlayerLoaded})
    Handler::RegListner(this, type);
}

void UIHUD_QuickSlots::OnStarted() {
  Load();
  ShowQuickslotSetting(false, -1);
}

void UIHUD_QuickSlots::OnDestroyed() { Save(); }

void UIHUD_QuickSlots::OnEvent(const ObserverSystem::Msg::Base& msg) {
  if (msg._type == EType::OnUsedItem) return OnUsedItem(msg.As<ObserverSystem::Msg::OnUsedItem>()._itemKey);
  if (msg._type == EType::OnPlayerLoaded) return Load();
  // Of the three registered messages, only the inventory change gets this far. An open picker is
  // rebuilt too, so that its counts follow the bags.
  RefreshSlotInfos();
  if (_quickslot_setting->IsActive()) UpdateMyItemSlots();
}

static constexpr char kSlotKeyPreference[] = "QUICKSLOTITEMKEY.{0}.{1}";
static constexpr char kSlotCountPreference[] = "QUICKSLOTITEMCOUNT.{0}.{1}";

void UIHUD_QuickSlots::Load() {
  auto* hero = HeroOrNull();
  if (!hero) return EditorDebug::LogWarning("NO SELECTED PLAYER");
  _player_id = hero->id;
  const auto& preferences = engine().Get<engine::Preferences>();
  for (size_t i = 0; i < _slotInfos.size(); ++i) {
    // Only key and count are stored, so _registered_by_user is false again after loading. The
    // stored count is provisional: RefreshSlotInfos below replaces it with what the bags hold now.
    _slotInfos[i] = {preferences.GetInt(engine::Format(kSlotKeyPreference, _player_id, i)),
                     preferences.GetInt(engine::Format(kSlotCountPreference, _player_id, i))};
  }
  RefreshSlotInfos();
}

void UIHUD_QuickSlots::Save() const {
  auto* preferences = engine().Peek<engine::Preferences>();
  // Until Load has found a hero the id is 0 and nothing is written.
  if (_player_id == 0 || !preferences) return;
  for (size_t i = 0; i < _slotInfos.size(); ++i) {
    preferences->SetInt(engine::Format(kSlotKeyPreference, _player_id, i), _slotInfos[i]._itemKey);
    preferences->SetInt(engine::Format(kSlotCountPreference, _player_id, i), _slotInfos[i]._itemCount);
  }
  preferences->Save();
}

UIHUD_QuickSlots::SlotInfo* UIHUD_QuickSlots::SlotWith(int32_t itemKey) {
  const auto found = std::ranges::find(_slotInfos, itemKey, &SlotInfo::_itemKey);
  return found == _slotInfos.end() ? nullptr : &*found;
}

void UIHUD_QuickSlots::RefreshSlotInfos() {
  const std::vector<SlotInfo> items = ItemsForSlots();
  // A slot whose item has run out takes another potion with the same buff, or is cleared. With
  // potion A at 0 and 4 of potion B, which has A's buff and no slot yet, the slot becomes B with
  // 4. This comes before the general filling below, so the replacement keeps the old place.
  for (SlotInfo& slot : _slotInfos) {
    slot._itemCount = slot._itemKey == 0 ? 0 : Inventory::Instance().GetItemCountInInventory(slot._itemKey);
    if (slot._itemCount == 0) slot = NextOfKind(PotionBuffOf(slot._itemKey), items);
  }
  // Empty slots go to items that have none, in the order of the bags: with two empty slots and
  // three such items, the third stays out.
  for (const SlotInfo& item : items)
    if (SlotInfo* empty = SlotWith(0); empty && !SlotWith(item._itemKey)) *empty = item;
  MakeRoomForPotions(items);
  RefreshViews();
}

// The last red potion leaves its place to another that heals, and so does a blue one.
UIHUD_QuickSlots::SlotInfo UIHUD_QuickSlots::NextOfKind(EBufType buff, const std::vector<SlotInfo>& items) {
  // The test against None is needed because everything that is not a potion also has the buff
  // None; without it, a used-up tool would be replaced by any unrelated item.
  const auto next = std::ranges::find_if(items, [&](const SlotInfo& item) {
    return buff != EBufType::None && PotionBuffOf(item._itemKey) == buff && !SlotWith(item._itemKey);
  });
  return next == items.end() ? SlotInfo{} : *next;
}

// While a hero is out of potions, other things fill their slots. New ones for HP or MP take the last of these back.
void UIHUD_QuickSlots::MakeRoomForPotions(const std::vector<SlotInfo>& items) {
  constexpr EBufType kNeeded[] = {EBufType::Bf_HP_Potion, EBufType::Bf_MP_Potion};
  for (const EBufType buff : kNeeded) {
    const auto helps = [buff](const SlotInfo& slot) { return PotionBuffOf(slot._itemKey) == buff; };
    const auto potion = std::ranges::find_if(items, helps);
    if (potion == items.end() || std::ranges::any_of(_slotInfos, helps)) continue;
    // Searches from the last slot backwards, passing over the player's own choices and slots with
    // HP or MP potions. If both kinds are new and all five slots are plain fillers, HP takes the
    // fifth and MP the fourth. If nothing qualifies, the slots stay as they are.
    const auto filler = std::find_if(_slotInfos.rbegin(), _slotInfos.rend(), [&](const SlotInfo& slot) {
      return !slot._registered_by_user && !std::ranges::count(kNeeded, PotionBuffOf(slot._itemKey));
    });
    if (filler != _slotInfos.rend()) *filler = *potion;
  }
}

void UIHUD_QuickSlots::RefreshViews() {
  for (size_t i = 0; i < std::min(_slots.size(), _slotInfos.size()); ++i)
    _slots[i]->Refresh(_slotInfos[i]._itemKey, _slotInfos[i]._itemCount, ReadinessOf(_slotInfos[i]._itemKey));
}

// ---- Cool-downs ----

float UIHUD_QuickSlots::ReadinessOf(int32_t itemKey) const {
  const auto* item = Table_Item_Base::GetItem(itemKey);
  switch (item ? item->_item_type : EItemType::None) {
    case EItemType::Potion:
      // HP and MP potions wait for the shared clock and their own, so the slower one counts: 1 and
      // 0.4 give 0.4. Types not listed here give 0, which OnBtn never accepts as ready.
      if (PotionBuffOf(itemKey) == EBufType::Bf_HP_Potion) return std::min(_coolTimePercent, _coolTimePercent_hp);
      if (PotionBuffOf(itemKey) == EBufType::Bf_MP_Potion) return std::min(_coolTimePercent, _coolTimePercent_mp);
      return Table_Item_Potion::GetItem(itemKey) ? _coolTimePercent : 0;
    case EItemType::Tool:
    case EItemType::Food:
    case EItemType::Scroll: return _coolTimePercent;
    default: return 0;
  }
}

void UIHUD_QuickSlots::OnUsedItem(int32_t itemKey) {
  ItemCoolTimeManager* clocks = ItemCoolTimeManager::Instance();
  if (!clocks || !Table_Item_Base::GetItem(itemKey)) return;
  // Each clock is reset together with its local copy. The copy falling below 1 is what makes
  // RefreshCoolTimes start reading the clocks again.
  if (PotionBuffOf(itemKey) == EBufType::Bf_HP_Potion) clocks->pCurTime_hp(_coolTimePercent_hp = 0);
  if (PotionBuffOf(itemKey) == EBufType::Bf_MP_Potion) clocks->pCurTime_mp(_coolTimePercent_mp = 0);
  clocks->pCurTime(_coolTimePercent = 0);
}

// A hero who fights by hand has to drink by hand.
static bool IsNearDeath() {
  constexpr float kNearDeath = 0.3f;
  const Player* hero = Player::Instance();
  const bool drinks_here = !IsInVillage() && !Scene_Base::Is<Scene_FriendlyPVP>();
  return drinks_here && hero && !hero->IsDied_EnterPortal() && hero->pStatus().pHpPercent() < kNearDeath;
}

void UIHUD_QuickSlots::OnFrame() {
  // Cool-downs come first, so that the beacons below go by this frame's readiness.
  RefreshCoolTimes();
  const bool is_near_death = IsNearDeath();
  for (const Ref<UIHUD_QuickSlot>& slot : _slots) slot->ShowRescue(is_near_death);
}

void UIHUD_QuickSlots::RefreshCoolTimes() {
  const ItemCoolTimeManager* clocks = ItemCoolTimeManager::Instance();
  // With all three at 1 there is nothing left to follow. The frame that brings the last one to 1
  // still reaches RefreshViews, so the slots are drawn full before the updates stop.
  if (!clocks || std::min({_coolTimePercent, _coolTimePercent_hp, _coolTimePercent_mp}) >= 1) return;
  // 3 of 12 seconds gives 0.25; a cool-down without length counts as ready at once.
  const auto part = [](float time, float whole) { return whole > 0 ? std::clamp(time / whole, 0.0f, 1.0f) : 1; };
  _coolTimePercent = part(clocks->pCurTime(), ItemCoolTimeManager::_maxTime);
  _coolTimePercent_hp = part(clocks->pCurTime_hp(), clocks->GetMaxTimeHp());
  _coolTimePercent_mp = part(clocks->pCurTime_mp(), clocks->GetMaxTimeMp());
  RefreshViews();
}

// ---- The picker ----

void UIHUD_QuickSlots::OnClick_OpenQuickslotSetting() {
  PlayButtonSound();
  ShowQuickslotSetting(!_quickslot_setting->IsActive(), -1);
}

void UIHUD_QuickSlots::OnClick_CloseQuickslotSetting() {
  PlayButtonSound();
  ShowQuickslotSetting(false, -1);
}

bool UIHUD_QuickSlots::ClosePicker() {
  const bool is_open = _quickslot_setting->IsActive();
  if (is_open) ShowQuickslotSetting(false, -1);
  return is_open;
}

void UIHUD_QuickSlots::ShowQuickslotSetting(bool show, int32_t slotIndex) {
  // Closing forgets the slot, so an old index can't steer a later choice.
  _select_slot_index = show ? slotIndex : -1;
  _quickslot_setting->SetActive(show);
  _quickslot_setting_arrow->SetLocalRotation(show ? 90 : 0);
  if (!show) return;
  RectTransform& picker = RectTransform::Need(*_quickslot_setting);
  FadeTo(*picker.GetComponent<CanvasGroup>(), 1, 0.3f).From(0).RealTime();
  TweenTo(picker, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition, {0, 105}, 0.3f)
      .From({0, 95})
      .RealTime();
  UpdateMyItemSlots();
}

void UIHUD_QuickSlots::UpdateMyItemSlots() {
  // The list has to be in place before Init, whose callback reads it by index.
  _invenitems = ItemsForSlots();
  _no_items->SetActive(_invenitems.empty());
  _slot_my_items->Init(static_cast<int32_t>(_invenitems.size()), [this](ListView& list, int32_t index) {
    // A copy, because the click handler outlives this call and _invenitems may be rebuilt while
    // the picker is open.
    const SlotInfo item = _invenitems[static_cast<size_t>(index)];
    SceneObject* cell = list.NewRow();
    ItemTool::SetItemIcon(nullptr, cell->Find("Icon")->GetComponent<Image>(), item._itemKey);
    cell->GetComponentInChildren<Text>()->SetText(std::to_string(item._itemCount));
    cell->GetComponent<Button>()->clicked.Set(Bind(this, [this, item] { Choose(item); }));
    return cell;
  });
}

void UIHUD_QuickSlots::Choose(SlotInfo item) {
  // Without a chosen slot the first empty one is taken. If none is empty, the player gets a hint
  // and the picker stays open.
  SlotInfo* target = _select_slot_index >= 0 ? &_slotInfos.at(static_cast<size_t>(_select_slot_index)) : SlotWith(0);
  if (!target) return Tell(234540 /* Hold a slot to replace it. */);
  // Clearing the old place first keeps an item in one slot only. Moving it from slot 1 to slot 3
  // leaves 1 empty until the next RefreshSlotInfos; choosing it for the slot it is already in
  // clears and refills that slot.
  if (SlotInfo* before = SlotWith(item._itemKey)) *before = {};
  *target = {item._itemKey, item._itemCount, true};
  Save();
  RefreshViews();
  OnClick_CloseQuickslotSetting();
}
