/*
 * Helpers shared by the lobby screens: checks of what the player has, a hop for widgets, the end
 * of the day and scrolling. The checks that begin with Check tell the player what is lacking and
 * return false, so a caller can simply stop.
 */
#include "ui/stages/lobby/Lobby.h"

#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "engine/value/Numbers.h"
#include "engine/value/TextFormat.h"
#include "game/items/inventory/Inventory.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/items/ItemScreens.h"
#include "ui/stages/StageWidgets.h"

namespace Lobby {

std::string Grouped(int64_t number) { return engine::Format("{0:N0}", number); }

bool HasLevel(const GlobalConstant& level) { return static_cast<float>(TheHero().stat->level) >= level.Get(); }

bool CheckLevel(const GlobalConstant& level) {
  if (HasLevel(level)) return true;
  Tell(527 /* You need to be level {0}. */, level.Whole());
  return false;
}

bool CheckSoulStones(int32_t price) {
  // A missing account counts as too few soul stones.
  const auto& account = GlobalData::Instance()._database->account;
  if (account && account->Cash() >= price) return true;
  Tell(447 /* You don't have enough soul stones. */);
  return false;
}

bool CheckItems(int32_t item_id, int32_t count) {
  if (Inventory::Instance().GetItemCountInInventory(item_id) >= count) return true;
  Tell(1096 /* You don't have enough: {0} */, TableManager::GetItemName(item_id));
  return false;
}

engine::Tween Hop(SceneObject& widget, int32_t times) {
  // Ending a running hop first puts the widget back at rest. Otherwise its position in mid-air
  // would become the new landing place.
  CompleteTweens(widget);
  return JumpTo(widget, widget.LocalPosition(), 10, times, 0.5f).RealTime();
}

int64_t EndOfToday() {
  return TheAccount().current_time + engine::ToInt64(GlobalData::Instance().pRemainTimeOfToday());
}

bool IsStillToday(int64_t end) {
  constexpr int64_t kClearlyLater = 3600;  // than a correction by the server
  // With an end of 100000, a corrected end of 100020 is still below 103600 and counts as today.
  // The next day's end, 186400, does not.
  return GlobalData::Instance().pRemainTimeOfToday() > 0 && EndOfToday() < end + kClearlyLater;
}

void ScrollTo(ScrollView& list, float position) {
  // Freshly added rows count only after a layout, and Stop keeps leftover momentum from moving the
  // list away again.
  list.content->LayoutNow();
  list.Stop();
  list.SetPosition({0, position});
}

}  // namespace Lobby
