#pragma once
#include "game/commands/adventures/StageCommands.h"
#include "ui/stages/mine/MinePopups.h"
#include "ui/stages/mine/UIDungeonStageMineChestSlot.h"

// The button of one seam of the mine, with its level and today's entries.
class UIDungeonStageMine_MenuItem final : public Component {
 public:
  Ref<Text> _text_remains;
  std::function<void(int32_t dungeon_id, int32_t stage_no)> _event_click;

  void Refresh();
  // Shows the level of that record which is this seam's.
  void RefreshUpgradeState(const WebClientController::Records<DBGame_tb_player_mine_upgrade>& upgrades);
  void OnClick_Enter();
  void OnClick_Desc();

  void OnStarted() override;
  FIELDS(Component, _mystery_bg, _dungeon_id, _stage_no, _string_key_title, _string_key_desc, _text_remains,
         _text_current_stage_level)

 private:
  const DBGame_tb_player_stage_limit* Limit() const;

  int32_t _dungeon_id = kMineId, _stage_no = 1, _string_key_title = 0, _string_key_desc = 0;
  Ref<Text> _text_current_stage_level;
  Ref<Image> _mystery_bg;
};

// The page of the world map that shows the mine: its seams, and the chests that were brought up from them.
class UIDungeonStageMine final : public Component {
 public:
  using OnEnter = std::function<void(int32_t dungeon_id, const StageRules::Stage&, WebClientController::Boosts)>;

  std::vector<Ref<UIDungeonStageMine_MenuItem>> _menuitems;
  Ref<UIPanelMineDescription> _mine_enter_panel;

  void Show(std::function<void()> onClose, OnEnter onEnter);
  void OnBtnClose(bool isSound = true);
  // Opens the description of a seam.
  void OnBtnStage(int32_t dungeon_id, int32_t stage_no);

  void OnCreated() override;
  void OnFrame() override;
  FIELDS(Component, _menuitems, _mine_enter_panel, _chestslots, _panel_claim, _text_picks)

 private:
  using Chest = std::shared_ptr<DBGame_tb_player_mine_chest>;

  void LoadMineState();
  void RefreshItem_1305();
  void RefreshMineText();
  void Enter(int32_t dungeon_id, int32_t stage_no);

  void LoadMineChest();
  bool IsOneUnlocking() const;
  void RefreshChests();
  void OnClick_Unlock(UIDungeonStageMineChestSlot& slot);
  void OnClick_ClaimBypass(UIDungeonStageMineChestSlot& slot);
  void OnClick_Claim(UIDungeonStageMineChestSlot& slot);
  void Unlock(const Chest& chest);
  Task<> ProcessClaim(Chest chest);

  std::vector<Ref<UIDungeonStageMineChestSlot>> _chestslots;  // by `slot_no`
  Ref<UIPanelMineChestClaimBypass> _panel_claim;
  Ref<Text> _text_picks;

  OnEnter _onEnter;
  std::function<void()> _onClose;
  WebClientController::Records<DBGame_tb_player_mine_upgrade> _mine_upgrades;
  WebClientController::Records<DBGame_tb_player_mine_chest> _chests;
  double _counted_until = 0;  // the real time at which the chests' `remains` were true
};
