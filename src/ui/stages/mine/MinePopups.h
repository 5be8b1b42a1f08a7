#pragma once
#include "ui/stages/StageWidgets.h"
#include "ui/stages/lobby/LobbyPages.h"

struct DBGame_tb_player_mine_chest;
struct DBGame_tb_player_mine_upgrade;

// Tells how deep a seam has been dug, what that yields, and what the next level costs.
class UIPanelMineDescription final : public UILobbyPage {
 public:
  void Show(const DBGame_tb_player_mine_upgrade& seam);
  void OnClick_Upgrade();
  void OnClick_Enter();

  std::function<void()> _event_upgrade, _event_enter;
  Ref<SceneObject> _go_btn_enter;

  FIELDS(UILobbyPage, _text_title, _text_desc, _text_need_item_count, _go_btn_upgrade, _go_btn_enter)

 private:
  Ref<Text> _text_title, _text_desc, _text_need_item_count;
  Ref<SceneObject> _go_btn_upgrade;
};

// Shows what a chest may hold, and offers to start its time or to open it at once.
class UIPanelMineChestClaimBypass final : public UILobbyPage {
 public:
  void Show(std::shared_ptr<DBGame_tb_player_mine_chest> chest, bool is_one_unlocking);
  // Follows the chest's time.
  void Refresh(bool is_one_unlocking);
  void OnClick_Unlock();
  void OnClick_OpenNow();

  std::function<void()> _event_unlock, _event_open_now;

  FIELDS(UILobbyPage, _image_chest, _text_name, _text_title, _text_remains, _text_require_item_count,
         _wrapper_menu_unlock, _wrapper_menu_claim, _go_unlocking, _go_unlocking_alert_other, _scrollrect_items)

 private:
  Ref<Image> _image_chest;
  Ref<Text> _text_name, _text_title, _text_remains, _text_require_item_count;
  Ref<SceneObject> _wrapper_menu_unlock, _wrapper_menu_claim, _go_unlocking, _go_unlocking_alert_other;
  Ref<UIRewardCells> _scrollrect_items;
  std::shared_ptr<DBGame_tb_player_mine_chest> _chest;
};
