#pragma once
#include "ui/items/cells/UIItemSlot.h"

// A material with how many the hero has of those needed, green when they suffice. The widget is <MaterialCell>.
class UIMaterialItem final : public Component {
 public:
  // `hideAction` runs at a tap, before the material's page opens.
  void Init(std::shared_ptr<ItemInfo> item, int32_t needCount, std::function<void()> hideAction);
  void CompareInvenWithNeedCount();

  FIELDS(Component, _cell, _count)

 private:
  Ref<UIItemSlot> _cell;
  Ref<Text> _count;
  int32_t _needCount = 0;
};

// The same by its key and without colour, for recipes: <MaterialCell of="UIItem_MaterialProduct">.
class UIItem_MaterialProduct final : public Component {
 public:
  void Init(int32_t itemKey, int32_t needCount);

  FIELDS(Component, _cell, _count)

 private:
  Ref<UIItemSlot> _cell;
  Ref<Text> _count;
};

// A button that offers soul stones, with the time until it does so again. The widget is <RewardButton>.
class UIRewardItem final : public Component {
 public:
  void ShowRemainTime(bool is_ready, int32_t seconds, int32_t view_count);
  void OnClick();
  void OnFrame() override;

  std::function<void()> eventClick;  // runs once

  FIELDS(Component, _textSoul, _remain_time_wrapper, _remain_time_text)

 private:
  Ref<Text> _textSoul, _remain_time_text;
  Ref<SceneObject> _remain_time_wrapper;
  int32_t _soul = 10;
};
