/*
 * Draws a stage's rewards and its remaining entries, and offers helpers for a dungeon's picture
 * and the engine's time step. Reward cells are kept and used again: Clear hides them, and the Add
 * overloads all end in the one that takes a slot, which shows the next free cell. RefreshTicket
 * chooses between entries left, a price in tickets, and the time until new entries.
 */
#include "ui/stages/StageWidgets.h"

#include "app/assets/ResourceManager.h"
#include "data/GlobalData.h"
#include "data/lookups/Stages.h"
#include "data/tables/TableManager.h"
#include "game/commands/account/AccountCommands.h"
#include "game/items/inventory/Slot.h"
#include "records/Player.h"
#include "ui/framework/UIManager.h"
#include "ui/items/ItemScreens.h"

REGISTER_COMPONENT(UIRewardCells);
REGISTER_COMPONENT(UIStageEntries);

void UIRewardCells::Clear() {
  for (const auto& cell : _cells) cell->object().SetActive(false);
  _used = 0;
}

UIItemSlot& UIRewardCells::Add(SlotPointer slot) {
  // The first _used cells are taken and the rest are hidden spares; a new one is made when no
  // spare is left. After five rewards and a Clear, three rewards use the first three cells and
  // leave two hidden.
  if (_used == _cells.size()) _cells.push_back(Instantiate(*_cell, &object()).GetComponent<UIItemSlot>());
  UIItemSlot& cell = *_cells[_used++];
  cell.object().SetActive(true);
  cell.Init(std::move(slot), {.type = SlotType::Reward});
  return cell;
}

UIItemSlot& UIRewardCells::Add(std::shared_ptr<ItemInfo> item, int32_t count) {
  const auto slot = std::make_shared<Slot_Reward>();
  slot->_itemInfo = std::move(item);
  slot->_item_count = count;
  return Add(slot);
}

UIItemSlot& UIRewardCells::Add(int32_t item_id, int32_t count) {
  return Add(ItemScreens::MakePreviewSlot(item_id, count));
}

void UIRewardCells::AddRewards(const Table_Stage_Clear_Condition::Values& stage, bool is_first_clear) {
  for (const StageReward& reward : StageRewards(stage, is_first_clear)) Add(reward.item_id, reward.count);
}

void UIStageEntries::RefreshTicket(const StageRules::Stage& stage) {
  const auto* limit = StageRules::EnterLimit(stage);
  object().SetActive(limit != nullptr);
  if (!limit) return;
  const int32_t left = limit->stage_remain_limit, tickets = StageRules::ExtraTickets(), cost = stage._add_enter_cost;
  // Having some tickets is enough here, even if they are too few. With none left, 2 tickets and a
  // cost of 3, the price still shows, but with the red text.
  const bool needs_tickets = left < 1 && tickets >= 1 && cost >= 1;
  stageTicket->object().SetActive(!needs_tickets);
  extraStageTicket->SetActive(needs_tickets);
  if (needs_tickets) {
    const int32_t text = tickets < cost ? 3106 /* the same in red */ : 3054 /* Gate tokens: {0} / {1} */;
    extraStageTicketText->SetText(TableManager::GetString(text, tickets, cost));
  } else if (left >= 1) {
    stageTicket->SetText(TableManager::GetString(3053 /* Entries: {0} left, takes {1} */, left, 1));
  } else {
    // Reached when no entry is left and tickets cannot help, because there are none or the stage
    // sets no cost.
    WebClientController::GetRemainTime();
    stageTicket->SetText(StageRules::TimeToNewEntries());
  }
}

void ShowDungeonPicture(Image& picture, int32_t dungeon_id) {
  const auto* dungeon = Table_Stage_Dungeon::GetItem(dungeon_id);
  // Without a row or a title the picture keeps the sprite it has.
  if (dungeon && dungeon->_title != texture{})
    picture.SetSprite(ResourceManager::Instance().LoadSprite(dungeon->_title));
}

void UseMenuStep(bool in_menu) {
  const GlobalData& data = GlobalData::Instance();
  // The clock belongs to the whole engine, so the step stays in force after the caller is gone,
  // until it is set again.
  engine::Engine::Current().clock.fixed_step = in_menu ? data._fixedDeltaTime_2 : data._fixedDeltaTime_1;
}
