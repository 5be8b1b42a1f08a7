/*
 * Runs the mine's page: the seam buttons, the chest slots and the popups they open. The page keeps
 * the upgrade and chest records that its requests deliver, and slots, popups and callbacks share
 * those objects by pointer, so a change to a record shows at the next refresh. Taps reach the page
 * through callbacks bound in OnCreated; it then opens a popup or sends a command, and redraws when
 * the answer comes. Between loads, OnFrame counts the chests' time down.
 */
#include "ui/stages/mine/UIDungeonStageMine.h"

#include "core/GameOption.h"
#include "core/time/SecondsSinceStart.h"
#include "core/time/TimeUtils.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "data/lookups/Mine.h"
#include "data/lookups/Rows.h"
#include "data/lookups/Stages.h"
#include "data/tables/TableManager.h"
#include "game/commands/adventures/MineCommands.h"
#include "game/items/ItemInfo.h"
#include "game/items/inventory/Inventory.h"
#include "records/Item.h"
#include "records/Mine.h"
#include "records/Stage.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIOneLineNotice.h"
#include "ui/framework/UISound.h"
#include "ui/framework/panels/UIPanel_ContentsInformation.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/UIPanel_UsingBox.h"
#include "ui/stages/lobby/Lobby.h"

REGISTER_COMPONENT(UIDungeonStageMine_MenuItem);
OPERATIONS(UIDungeonStageMine_MenuItem, OnClick_Enter, OnClick_Desc);
REGISTER_COMPONENT(UIDungeonStageMine);
OPERATIONS(UIDungeonStageMine, OnBtnClose);

// Rounds up, so a last fraction such as 0.2 seconds still counts as 1 and the countdown doesn't
// show zero before the day is over.
static int64_t SecondsToNewDay() { return engine::ToInt64(std::ceil(GlobalData::Instance().pRemainTimeOfToday())); }

// Hands out the shared record and not a copy, so a callback can hold on to it even if the list is
// replaced. Null when the player has no record for the seam.
static std::shared_ptr<DBGame_tb_player_mine_upgrade> FindSeam(
    const WebClientController::Records<DBGame_tb_player_mine_upgrade>& upgrades, int32_t dungeon_id, int32_t stage_no) {
  for (const auto& seam : upgrades)
    if (seam->dungeon_id == dungeon_id && seam->stage_no == stage_no) return seam;
  return nullptr;
}

// ---- The button of a seam ----

const DBGame_tb_player_stage_limit* UIDungeonStageMine_MenuItem::Limit() const {
  // Null both for a stage that isn't in the tables and for one without a limit record; Refresh
  // then leaves the label blank, and OnClick_Enter says that it isn't open.
  const auto* stage = FindStage(_dungeon_id, _stage_no);
  return stage ? StageRules::EnterLimit(*stage) : nullptr;
}

void UIDungeonStageMine_MenuItem::OnStarted() {
  const auto glimmer = [this](float tone) { _mystery_bg->effects.tone = tone; };
  if (_mystery_bg) engine::TweenValue<float>(this, 0, 1, 2, glimmer).Loops(engine::Tween::kForever, true).RealTime();
}

void UIDungeonStageMine_MenuItem::Refresh() {
  const auto* limit = Limit();
  if (!limit) return _text_remains->SetText("");
  // With 2 entries left this reads "2/3"; with none left it shows the time until the new day
  // instead. The 3 is part of the text and doesn't come from the limit record.
  _text_remains->SetText(limit->stage_remain_limit > 0 ? engine::Format("{0}/3", limit->stage_remain_limit)
                                                       : TimeUtils::GetRemainTimeString(SecondsToNewDay()));
}

void UIDungeonStageMine_MenuItem::RefreshUpgradeState(
    const WebClientController::Records<DBGame_tb_player_mine_upgrade>& upgrades) {
  const auto seam = FindSeam(upgrades, _dungeon_id, _stage_no);
  _text_current_stage_level->SetText(seam ? engine::Format("Lv. {0}", seam->dungeon_level) : "");
}

void UIDungeonStageMine_MenuItem::OnClick_Enter() {
  PlayButtonSound();
  if (!Lobby::CheckLevel(Constants::MineLevel)) return;
  const auto* limit = Limit();
  if (!limit) return Tell(3102 /* Not open yet. */);
  // Limit() has already found this stage, or it would have returned null above, so the result of
  // FindStage can be dereferenced here.
  if (!IsOpenToEnter(TheHero(), *FindStage(_dungeon_id, _stage_no))) return Tell(233646 /* The gold seam first */);
  if (limit->stage_remain_limit > 0) return _event_click(_dungeon_id, _stage_no);
  Tell(3055 /* Open again in {0} */, TimeUtils::GetRemainTimeString(SecondsToNewDay(), ""));
}

void UIDungeonStageMine_MenuItem::OnClick_Desc() {
  PlayButtonSound();
  Start(UIPanel_ContentsInformation::ShowInformation(UIManager::Instance(), _string_key_title, _string_key_desc));
}

// ---- The page ----

void UIDungeonStageMine::OnCreated() {
  for (const auto& seam : _menuitems) seam->_event_click = Bind(this, &UIDungeonStageMine::OnBtnStage);
  for (const auto& slot : _chestslots) {
    slot->_eventclick_unlock = Bind(this, &UIDungeonStageMine::OnClick_Unlock);
    slot->_eventclick_claim_bypass = Bind(this, &UIDungeonStageMine::OnClick_ClaimBypass);
    slot->_eventclick_claim = Bind(this, &UIDungeonStageMine::OnClick_Claim);
  }
}

// The records are requested only while their lists are empty, so opening the page again reuses
// what it has. A player without chests therefore asks again at each opening. Both popups start
// hidden, whatever was open when the page was closed.
void UIDungeonStageMine::Show(std::function<void()> onClose, OnEnter onEnter) {
  _onClose = std::move(onClose);
  _onEnter = std::move(onEnter);
  object().SetActive(true);
  _mine_enter_panel->object().SetActive(false);
  _panel_claim->object().SetActive(false);
  for (const auto& seam : _menuitems) seam->Refresh();
  if (_mine_upgrades.empty()) LoadMineState();
  if (_chests.empty()) LoadMineChest();
  RefreshItem_1305();
}

void UIDungeonStageMine::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  object().SetActive(false);
  // Empties _onClose before calling it, so it runs once per Show, and a callback that shows the
  // page again doesn't have its new _onClose wiped out.
  if (const auto closed = std::exchange(_onClose, nullptr)) closed();
}

void UIDungeonStageMine::LoadMineState() {
  WebClientController::Mine_Get_Upgrade_State(Bind(this, [this](auto upgrades) {
    _mine_upgrades = std::move(upgrades);
    RefreshMineText();
  }));
}

void UIDungeonStageMine::RefreshItem_1305() {
  _text_picks->SetText(Lobby::Grouped(Inventory::Instance().GetItemCountInInventory(ItemId::kStarPick)));
}

void UIDungeonStageMine::RefreshMineText() {
  for (const auto& seam : _menuitems) seam->RefreshUpgradeState(_mine_upgrades);
}

void UIDungeonStageMine::OnBtnStage(int32_t dungeon_id, int32_t stage_no) {
  const auto seam = FindSeam(_mine_upgrades, dungeon_id, stage_no);
  if (!seam) return Tell(312 /* Nothing to see right now. */);
  _mine_enter_panel->_event_enter = [=, this] { Enter(dungeon_id, stage_no); };
  // Captures the record itself, so after the command the popup and the buttons are drawn from the
  // same object that was sent. They are redrawn after a refusal too; only the message depends on
  // success.
  _mine_enter_panel->_event_upgrade = [this, seam] {
    WebClientController::Mine_Upgrade_Stage(seam, Bind(this, [this, seam](bool upgraded) {
                                              if (upgraded) Tell(1988 /* It's done! */);
                                              RefreshItem_1305();
                                              RefreshMineText();
                                              _mine_enter_panel->Show(*seam);
                                            }));
  };
  _mine_enter_panel->Show(*seam);
}

// The village brings the player back here afterwards.
void UIDungeonStageMine::Enter(int32_t dungeon_id, int32_t stage_no) {
  const auto* stage = FindStage(dungeon_id, stage_no);
  if (!stage || !_onEnter) return;
  GameOption& option = GameOption::Instance();
  // Both options are set before _onEnter, because that call hands control to whoever opened the
  // page, and the way back must be known by then.
  option._show_force_panel_on_regionstate_play = EUIPanelType::Panel_MyDungeonList;
  option._show_worldmap_item = GameOption::EWorldMapItems::Mine;
  _onEnter(dungeon_id, *stage, {});
}

// ---- Chests ----

void UIDungeonStageMine::LoadMineChest() {
  // Draws the slots before the answer arrives, so a chest that ProcessClaim has just erased leaves
  // its place empty at once.
  RefreshChests();
  WebClientController::Mine_Get_Chests(Bind(this, [this](auto chests) {
    _chests = std::move(chests);
    // The times in the new records hold from this moment, so counting restarts here; otherwise the
    // seconds since the last count would be taken off them as well.
    _counted_until = SecondsSinceStart();
    RefreshChests();
  }));
}

// Also catches up on the time for which the page was hidden. At midnight the seams have new entries.
void UIDungeonStageMine::OnFrame() {
  const int32_t seconds = engine::ToInt32(SecondsSinceStart() - _counted_until);
  if (seconds < 1) return;
  // Adds the whole seconds counted instead of jumping to the present, so fractions aren't lost:
  // after 3.7 seconds, 3 are taken off and 0.7 stays for a later frame.
  _counted_until += seconds;
  for (const auto& seam : _menuitems) seam->Refresh();
  // Comes after _counted_until has moved on, so time that passes with no chest unlocking isn't
  // charged to the next one that starts.
  if (!IsOneUnlocking()) return;
  // Raising the time to at least `seconds` before subtracting stops it at zero: 10 left after 3
  // seconds gives 7, and 2 left after 5 gives 5 - 5 = 0, which makes the chest claimable.
  for (const Chest& chest : _chests)
    if (chest->unlocked) chest->remains = std::max(chest->remains, seconds) - seconds;
  RefreshChests();
}

bool UIDungeonStageMine::IsOneUnlocking() const {
  return std::ranges::any_of(_chests,
                             [](const Chest& chest) { return StateOf(chest.get()) == EMineChestState::Unlocking; });
}

void UIDungeonStageMine::RefreshChests() {
  // The position in _chestslots is the slot number, counted from 0. A number that no chest carries
  // gives its slot a null chest, which is drawn as empty.
  for (int32_t slot_no = 0; const auto& slot : _chestslots) {
    const auto chest = std::ranges::find(_chests, slot_no++, &DBGame_tb_player_mine_chest::slot_no);
    slot->Init(chest == _chests.end() ? nullptr : *chest, IsOneUnlocking());
  }
  _panel_claim->Refresh(IsOneUnlocking());
}

void UIDungeonStageMine::OnClick_Unlock(UIDungeonStageMineChestSlot& slot) {
  // Must come first, since it clears _event_unlock; set earlier, the handler below would be lost.
  OnClick_ClaimBypass(slot);
  _panel_claim->_event_unlock = [this, chest = slot.Chest()] { Unlock(chest); };
}

void UIDungeonStageMine::OnClick_ClaimBypass(UIDungeonStageMineChestSlot& slot) {
  // Drops the handler of a chest shown earlier, so that the popup can't start the time of that
  // one.
  _panel_claim->_event_unlock = nullptr;
  _panel_claim->_event_open_now = [this, chest = slot.Chest()] { Detach(ProcessClaim(chest)); };
  _panel_claim->Show(slot.Chest(), IsOneUnlocking());
}

void UIDungeonStageMine::OnClick_Claim(UIDungeonStageMineChestSlot& slot) { Detach(ProcessClaim(slot.Chest())); }

void UIDungeonStageMine::Unlock(const Chest& chest) {
  WebClientController::Mine_Unlock_Chests(*chest, Bind(this, [this, chest](Chest unlocked) {
    if (!unlocked || unlocked->slot_no != chest->slot_no) return;
    // Copies the answer into the existing record instead of replacing the pointer, so the list,
    // the slot and the popup that share it all see the chest unlocking. An answer that is null or
    // for another slot changes nothing.
    chest->Clone(*unlocked);
    RefreshChests();
  }));
}

// Takes the pointer by value, because the coroutine outlives the caller's slot reference while it
// waits for the panel. The picks are checked first, so a player who lacks them doesn't get to see
// the box.
Task<> UIDungeonStageMine::ProcessClaim(Chest chest) {
  if (!Lobby::CheckItems(ItemId::kStarPick, PicksToOpen(*chest))) co_return;
  const auto box = co_await UIManager::Instance()->GetPanel<UIPanel_UsingBox>(EUIPanelType::Panel_UsingBox);
  if (!box) co_return;
  box->_box_item_key = chest->chest_id;
  // The box is on screen while the request is under way; a refusal has to take it down again, and
  // success fills it before DoProgress.
  box->Show();
  WebClientController::Mine_Claim_Chests(*chest, Bind(this, [this, box, chest](bool opened, auto items) {
    if (!opened) {
      EditorDebug::LogWarning("Mine_Claim_Chests failed.");
      return box->HideForce();
    }
    // Erased before the reload, whose first redraw still uses the old list.
    std::erase(_chests, chest);
    LoadMineChest();  // another may have waited for the place
    RefreshItem_1305();
    box->_items.clear();
    for (const auto& item : items) box->_items.push_back(std::make_shared<ItemInfoEx>(item->item_id, item->item_count));
    // One notice is enough however many items went to the mail, and it waits until the box is
    // closed.
    if (std::ranges::any_of(items, &DBGame_tb_item::mailitem)) box->AfterClose(UIOneLineNotice::Noti_Received_Mailitem);
    box->DoProgress();
  }));
}
