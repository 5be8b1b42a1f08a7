#pragma once
#include "ui/framework/Widgets.h"

struct DBGame_tb_player_mine_chest;

enum class EMineChestState { Empty, Locked, Unlocking, Claimable };
EMineChestState StateOf(const DBGame_tb_player_mine_chest* chest);

// A place for one of the mine's chests.
class UIDungeonStageMineChestSlot final : public Component {
 public:
  // Shows a chest, or none. Only one unlocks at a time: locked ones say when they have to wait for it.
  void Init(std::shared_ptr<DBGame_tb_player_mine_chest> chest, bool is_one_unlocking);
  const std::shared_ptr<DBGame_tb_player_mine_chest>& Chest() const { return _chest; }
  void OnClick_Item();

  // What a tap does on a chest that is locked, on one that is unlocking, and on one that is ready.
  std::function<void(UIDungeonStageMineChestSlot&)> _eventclick_unlock, _eventclick_claim_bypass, _eventclick_claim;

  FIELDS(Component, _looks, _wrapper_slot, _image_chest, _text_boxname, _text_tap_to_unlock, _text_locked,
         _text_require_time, _text_remain_time, _text_need_soul_for_open_now)

 private:
  void ShowArrival();

  std::vector<Ref<SceneObject>> _looks;  // by state
  Ref<SceneObject> _wrapper_slot, _text_tap_to_unlock, _text_locked;
  Ref<Image> _image_chest;
  Ref<Text> _text_boxname, _text_require_time, _text_remain_time, _text_need_soul_for_open_now;
  std::shared_ptr<DBGame_tb_player_mine_chest> _chest;
};
