#pragma once
#include "core/Handler.h"
#include "ui/framework/Widgets.h"

class UIHUD_QuickSlots;

// One item within reach of the thumb. A tap uses it; a long touch, or a tap where there is none, opens the picker.
class UIHUD_QuickSlot final : public Component, public engine::PressListener {
 public:
  void Init(UIHUD_QuickSlots* parent, int32_t index);
  // `coolTimePercent` is 1 when the item is ready.
  void Refresh(int32_t itemKey, int32_t itemCount, float coolTimePercent);
  int32_t pIndex() const { return _index; }
  // Has it glow if it holds a potion that would heal, and is ready.
  void ShowRescue(bool is_needed);
  // Uses the item if it is ready; an empty slot has the player choose one.
  void OnBtn();
  // Makes it ready, and keeps it so until OffTutorial.
  void ResetCoolTime();
  void OffTutorial() { tutorial = false; }

  void OnPointerDown(const engine::PointerEvent&) override;
  void OnPointerUp(const engine::PointerEvent&) override;
  FIELDS(Component, _iconBack, _iconCover, _count, _beacon)

 private:
  void ShowItem(int32_t itemKey);
  void ShowCount(int32_t itemCount);

  Ref<Image> _iconBack, _iconCover;
  Ref<Text> _count;
  Ref<SceneObject> _beacon;
  Ref<UIHUD_QuickSlots> _parent;
  int32_t _index = 0, _itemKey = -1, _itemCount = -1;
  float _coolTimePercent = 0;
  bool _is_refreshed = false;
  bool tutorial = false;
  Job<> _long_touch;  // runs while a press may still be a tap
};

// The five items of the HUD. It fills itself from the bags, remembers each hero's choice, and restarts the cool-downs
// of items when one has been used.
class UIHUD_QuickSlots final : public Component, public ObserverSystem::Listener {
 public:
  struct SlotInfo {
    int32_t _itemKey = 0;  // 0: empty
    int32_t _itemCount = 0;
    bool _registered_by_user = false;
  };
  using SlotInfos = std::array<SlotInfo, 5>;

  const SlotInfos& pSlotInfos() const { return _slotInfos; }
  const std::vector<Ref<UIHUD_QuickSlot>>& pSlotView() const { return _slots; }
  // Opens or closes the picker, for one slot or (-1) for the first empty one.
  void ShowQuickslotSetting(bool show, int32_t slotIndex);
  // Closes the picker; false if it was not open.
  bool ClosePicker();
  void OnClick_OpenQuickslotSetting();
  void OnClick_CloseQuickslotSetting();

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;
  void OnEvent(const ObserverSystem::Msg::Base& msg) override;
  FIELDS(Component, _slots, _quickslot_setting, _slot_my_items, _quickslot_setting_arrow, _no_items)

 private:
  void Load();
  void Save() const;
  void RefreshSlotInfos();
  SlotInfo NextOfKind(EBufType buff, const std::vector<SlotInfo>& items);
  void MakeRoomForPotions(const std::vector<SlotInfo>& items);
  void RefreshViews();
  void RefreshCoolTimes();
  float ReadinessOf(int32_t itemKey) const;
  void OnUsedItem(int32_t itemKey);
  void UpdateMyItemSlots();
  void Choose(SlotInfo item);
  // The first that holds the item; 0 finds an empty one.
  SlotInfo* SlotWith(int32_t itemKey);

  std::vector<Ref<UIHUD_QuickSlot>> _slots;
  Ref<SceneObject> _quickslot_setting, _quickslot_setting_arrow, _no_items;
  Ref<ListView> _slot_my_items;
  SlotInfos _slotInfos;
  int32_t _player_id = 0;  // whose they are; 0 before they have been loaded
  float _coolTimePercent = 1, _coolTimePercent_hp = 1, _coolTimePercent_mp = 1;
  std::vector<SlotInfo> _invenitems;  // what the picker offers
  int32_t _select_slot_index = -1;
};
