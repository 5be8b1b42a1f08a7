/*
 * Fills in the two popups of the mine page and passes their button presses back to it. Neither
 * popup changes a record itself: each draws from the seam or chest it is handed, and a press runs
 * the callback that was set for it. The seam popup is drawn once per Show, while the chest popup
 * keeps its chest, so that Refresh can redraw the time and the menus while it is open.
 */
#include "ui/stages/mine/MinePopups.h"

#include "core/time/TimeUtils.h"
#include "data/lookups/Mine.h"
#include "data/tables/TableManager.h"
#include "game/items/ItemTool.h"
#include "records/Mine.h"
#include "ui/framework/UISound.h"
#include "ui/stages/mine/UIDungeonStageMineChestSlot.h"

REGISTER_COMPONENT(UIPanelMineDescription);
OPERATIONS(UIPanelMineDescription, OnClick_Upgrade, OnClick_Enter);
REGISTER_COMPONENT(UIPanelMineChestClaimBypass);
OPERATIONS(UIPanelMineChestClaimBypass, OnClick_Unlock, OnClick_OpenNow);

// ---- A seam ----

void UIPanelMineDescription::Show(const DBGame_tb_player_mine_upgrade& seam) {
  const auto* now = FindMineUpgrade(seam.dungeon_id, seam.stage_no, seam.dungeon_level);
  // Turns a factor into the percentage it adds: 1.25 gives 125 - 100 = 25, and 1 gives 0. A half
  // goes to the even neighbour, so 1.125 becomes 12.
  const auto percent_more = [](float ratio) { return engine::ToInt32(engine::RoundToEven(ratio * 100 - 100)); };
  const bool is_gold = seam.stage_no == 1;
  std::string text = engine::Format("{0} : {1}\n\n", TableManager::GetString(40145 /* Level */), seam.dungeon_level);
  if (now) {
    text += engine::Format(
        "{0} : {1}%\n\n{2} : {3}%", TableManager::GetString(is_gold ? 110 /* Gold Found */ : 111 /* Experience */),
        percent_more(now->_reward_ratio), TableManager::GetString(2157 /* Monsters' extra strength */),
        percent_more(now->_monster_power_ratio));
    _text_need_item_count->SetText(std::to_string(now->_need_item_count));
  }
  _text_title->SetText(TableManager::GetString(is_gold ? 90012 /* The gold seam */ : 90014 /* the star seam */));
  _text_desc->SetText(text);
  // Without a table row for this level there is no price to show, and at the highest level there
  // is nothing left to buy, so the button is hidden in both cases.
  _go_btn_upgrade->SetActive(now && seam.dungeon_level < HighestMineLevel(seam.dungeon_id, seam.stage_no));
  object().SetActive(true);
}

void UIPanelMineDescription::OnClick_Upgrade() {
  PlayButtonSound();
  if (_event_upgrade) _event_upgrade();
}

void UIPanelMineDescription::OnClick_Enter() {
  PlayButtonSound();
  if (_event_enter) _event_enter();
}

// ---- A chest ----

void UIPanelMineChestClaimBypass::Show(std::shared_ptr<DBGame_tb_player_mine_chest> chest, bool is_one_unlocking) {
  _chest = std::move(chest);
  object().SetActive(true);
  ItemTool::SetItemIcon(nullptr, _image_chest.get(), _chest->chest_id);
  _text_name->SetText(TableManager::GetItemName(_chest->chest_id));
  _text_title->SetText(TableManager::GetItemDesc(_chest->chest_id));
  _scrollrect_items->Clear();
  for (const int32_t item : MineChestItems(_chest->chest_id)) _scrollrect_items->Add(item, 1);
  Refresh(is_one_unlocking);
}

void UIPanelMineChestClaimBypass::Refresh(bool is_one_unlocking) {
  // The page refreshes this popup along with its slots, even before a chest has been shown in it.
  if (!_chest) return;
  const EMineChestState state = StateOf(_chest.get());
  // A locked chest can't start while another is counting down. It then gets the claim menu
  // together with the alert about the other one, so opening it at once is still on offer.
  const bool is_locked = state == EMineChestState::Locked, can_unlock = is_locked && !is_one_unlocking;
  _wrapper_menu_unlock->SetActive(can_unlock);
  _wrapper_menu_claim->SetActive(!can_unlock);
  _go_unlocking->SetActive(state == EMineChestState::Unlocking);
  _go_unlocking_alert_other->SetActive(is_locked && is_one_unlocking);
  _text_remains->SetText(TimeUtils::GetRemainTimeString_8(_chest->remains));
  _text_require_item_count->SetText(state == EMineChestState::Claimable ? "" : std::to_string(PicksToOpen(*_chest)));
}

void UIPanelMineChestClaimBypass::OnClick_Unlock() {
  OnClick_Close();
  if (_event_unlock) _event_unlock();
}

void UIPanelMineChestClaimBypass::OnClick_OpenNow() {
  OnClick_Close();
  if (_event_open_now) _event_open_now();
}
