/*
 * Lets the hero give marks straight to the guild, within a daily allowance. Open keeps the
 * callback and shows the dialog before Refresh, because Refresh may hide it again at once. Refresh
 * sets the limit by which the base class bounds the choice, and the confirmed amount goes to the
 * server, whose answer runs the callback and closes the dialog.
 */
#include "ui/social/guild/hall/GuildContribution.h"

#include "core/time/TimeUtils.h"
#include "data/records/GuildSupplies.h"
#include "game/commands/social/GuildCommands.h"
#include "game/items/inventory/Inventory.h"
#include "ui/framework/Screens.h"
#include "ui/social/SocialScreens.h"
#include "ui/social/guild/GuildView.h"

using namespace Social;

REGISTER_COMPONENT(UIGuildConfig_ExploitGuildPoint);

// The stored count belongs to the day of the last gift, so one stamped before today's midnight
// counts as 0.
static int32_t MarksGivenToday() {
  const DBGame_GuildInfo* guild = Guilds::OwnGuild();
  if (!guild || !guild->member_me) return 0;
  const engine::DateTime today = engine::DateTime::FromSeconds(Utils::GetCurrentTimestamp()).Date();
  return guild->member_me->today_exploit_time < today ? 0 : std::max(guild->member_me->today_exploit, 0);
}

void UIGuildConfig_ExploitGuildPoint::Open(std::function<void()> finish) {
  _eventFinish = std::move(finish);
  object().SetActive(true);
  Refresh();
}

void UIGuildConfig_ExploitGuildPoint::Refresh() {
  constexpr int32_t kMarksADay = 30;
  _has_count = Inventory::Instance().GetItemCountInInventory(kGuildMark);
  if (_has_count == 0) return GiveUp(2308 /* You don't have any guild marks */);
  // With 12 given today and 50 held, min(30 - 12, 50) leaves 18.
  Limit(std::min(kMarksADay - MarksGivenToday(), _has_count));
  _text_my_point->SetText(TableManager::GetString(2309 /* Your marks: {0}  You can give: {1} */, _has_count, _max));
  if (_max == 0) GiveUp(2310 /* You have given enough for today */);
}

void UIGuildConfig_ExploitGuildPoint::GiveUp(int32_t reason) {
  Tell(reason);
  object().SetActive(false);
}

void UIGuildConfig_ExploitGuildPoint::OnClick_Exploit() {
  PlayButtonSound();
  if (_points < 1) return;
  const auto finish = Bind(this, [this](bool) {
    CallOnce(_eventFinish);
    object().SetActive(false);
  });
  // The amount is copied, so the number in the question is the number sent.
  AskThen(TableManager::GetString(2311 /* Give {0} marks? */, _points),
          [points = _points, finish] { WebClientController::Guild_Exploit(points, finish); });
}
