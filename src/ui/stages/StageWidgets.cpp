#include "ui/stages/StageWidgets.h"

#include "data/GlobalData.h"
#include "data/tables/TableManager.h"
#include "game/commands/AccountCommands.h"
#include "game/items/ItemTool.h"
#include "records/Player.h"
#include "ui/framework/UIManager.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/information/UIPanel_ItemInformation.h"

REGISTER_COMPONENT(DungeonStageItem_Reward);
OPERATIONS(DungeonStageItem_Reward, OnClick);
REGISTER_COMPONENT(UIRewardCells);
REGISTER_COMPONENT(UIStageEntries);

void DungeonStageItem_Reward::Set(int32_t item_id, int64_t count) {
  _item_id = item_id;
  ItemTool::SetItemIcon(_back.get(), _icon.get(), item_id);
  _num->SetText(count > 1 ? engine::Format("{0:N0}", count) : "");
}

void DungeonStageItem_Reward::OnClick() {
  UIPanel_ItemInformation::Open(nullptr, SlotType::Reward, ItemScreens::MakePreviewSlot(_item_id));
}

void UIRewardCells::Clear() {
  for (const auto& cell : _cells) cell->object().SetActive(false);
  _used = 0;
}

DungeonStageItem_Reward& UIRewardCells::Add(int32_t item_id, int64_t count) {
  if (_used == _cells.size()) _cells.push_back(Instantiate(*_cell, &object()).GetComponent<DungeonStageItem_Reward>());
  DungeonStageItem_Reward& cell = *_cells[_used++];
  cell.object().SetActive(true);
  cell.Set(item_id, count);
  return cell;
}

void UIStageEntries::Show(const StageRules::Stage& stage) {
  const auto* limit = StageRules::EnterLimit(stage);
  object().SetActive(limit != nullptr);
  if (!limit) return;
  const int32_t left = limit->stage_remain_limit, tickets = StageRules::ExtraTickets(), cost = stage._add_enter_cost;
  const bool needs_tickets = left < 1 && tickets >= 1 && cost >= 1;
  stageTicket->object().SetActive(!needs_tickets);
  extraStageTicket->SetActive(needs_tickets);
  if (needs_tickets) {
    const int32_t text = tickets < cost ? 3106 /* the same in red */ : 3054 /* Extra tickets: {0} / {1} */;
    extraStageTicketText->SetText(TableManager::GetString(text, tickets, cost));
  } else if (left >= 1) {
    stageTicket->SetText(TableManager::GetString(3053 /* Entries: {0} / {1} */, left, 1));
  } else {
    WebClientController::GetRemainTime();
    stageTicket->SetText(StageRules::TimeToNewEntries());
  }
}

void UseMenuStep(bool in_menu) {
  const GlobalData& data = GlobalData::Instance();
  engine::Engine::Current().clock.fixed_step = in_menu ? data._fixedDeltaTime_2 : data._fixedDeltaTime_1;
}

void TellInOneLine(int32_t text) { UIManager::ShowSimpleErrorMsg(TableManager::GetString(text)); }
