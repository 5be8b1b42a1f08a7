#include "ui/stages/lobby/Lobby.h"

#include "data/GlobalData.h"
#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "engine/value/TextFormat.h"
#include "game/items/Inventory.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"
#include "tables/Global.h"
#include "ui/framework/UIManager.h"
#include "ui/hud/UIPanel_HudTop.h"
#include "ui/stages/StageWidgets.h"

namespace Lobby {

double RealNow() { return engine::Engine::Current().clock.real_time; }

std::string Grouped(int64_t number) { return engine::Format("{0:N0}", number); }

int32_t Constant(int32_t key, int32_t param) {
  const auto* row = RowOf<Table_Global>(key);
  if (!row) return 0;
  const std::array params{row->_param1, row->_param2, row->_param3, row->_param4, row->_param5};
  return engine::ToInt32(params.at(param - 1));
}

bool HasLevel(int32_t key) { return StageRules::SelectedHero().stat->level >= Constant(key); }

bool CheckLevel(int32_t key) {
  if (HasLevel(key)) return true;
  UIManager::ShowSimpleErrorMsg(TableManager::GetString(527 /* You need to be level {0}. */, Constant(key)));
  return false;
}

bool CheckSoulStones(int32_t price) {
  const auto& account = GlobalData::Instance()._database->account;
  if (account && account->Cash() >= price) return true;
  TellInOneLine(447 /* You don't have enough soul stones. */);
  return false;
}

bool CheckItems(int32_t item_id, int32_t count) {
  if (Inventory::Instance().GetItemCountInInventory(item_id) >= count) return true;
  UIManager::ShowSimpleErrorMsg(
      TableManager::GetString(1096 /* You don't have enough: {0} */, TableManager::GetItemName(item_id)));
  return false;
}

static Task<> CoShowTopBar(Ref<UIManager> ui, void (UIPanel_HudTop::*form)()) {
  const auto bar = co_await ui->GetPanel<UIPanel_HudTop>(EUIPanelType::Panel_HUDTop);
  if (!bar) co_return;
  bar->Show();
  std::invoke(form, *bar);
}

void ShowTopBar(void (UIPanel_HudTop::*form)()) {
  if (UIManager* ui = UIManager::Instance()) Detach(CoShowTopBar(ui, form));
}

engine::Tween Hop(SceneObject& widget, int32_t times) {
  CompleteTweens(widget);
  return JumpTo(widget, widget.LocalPosition(), 10, times, 0.5f).RealTime();
}

engine::Tween Punch(SceneObject& widget, float more, float seconds, float vibrato) {
  CompleteTweens(widget);
  widget.SetLocalScale({1, 1, 1});
  return PunchScale(widget, {more, more, more}, seconds, vibrato).RealTime();
}

void ClearRows(SceneObject& pattern) {
  const SceneObject& list = *pattern.Parent();
  for (size_t i = list.ChildCount(); i-- > 0;)
    if (list.Child(i) != &pattern) list.Child(i)->Destroy();
}

}  // namespace Lobby
