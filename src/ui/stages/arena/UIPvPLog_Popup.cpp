/*
 * Asks the server for the hero's fights and draws one row for each, naming the opponent and
 * showing the win or lose mark. An answer without a list is drawn like an empty one, so the sign
 * for no fights shows in both cases.
 */
#include "ui/stages/arena/UIPvPLog_Popup.h"

#include "data/PlayedHero.h"
#include "engine/text/Markup.h"
#include "engine/value/TextFormat.h"
#include "game/commands/account/ServiceCommands.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "ui/framework/Rows.h"
#include "ui/stages/StageRules.h"
#include "ui/stages/lobby/Lobby.h"

REGISTER_COMPONENT(UIPvpLogItem);
REGISTER_COMPONENT(UIPvPLog_Popup);
OPERATIONS(UIPvPLog_Popup, UpdateLog);

void UIPvpLogItem::Set(const DBGame_tb_log_pvp& fight) {
  // The hero has won if the killer's id is his own; the name and guild are then taken from the
  // other side.
  const bool is_won = fight.killer_id == TheHero().id;
  const std::string& name = is_won ? fight.killed_name : fight.killer_name;
  const std::string& guild = is_won ? fight.killed_guild_name : fight.killer_guild_name;
  _text_occur_time->SetText(fight.regdate.Format("yy-MM-dd HH:mm"));
  // Escaped after joining, since the angle brackets around the guild would otherwise be open to
  // being read as markup.
  _text_target->SetText(engine::EscapeMarkup(guild.empty() ? name : engine::Format("{0} <{1}>", name, guild)));
  _win->SetActive(is_won);
  _lose->SetActive(!is_won);
}

void UIPvPLog_Popup::UpdateLog() {
  using Fights = WebClientController::Records<DBGame_tb_log_pvp>;
  WebClientController::LoadStatistics_Pvp(
      Bind(this, [this](const std::optional<Fights>& fights) { ShowLog(fights.value_or(Fights())); }));
}

void UIPvPLog_Popup::ShowLog(const WebClientController::Records<DBGame_tb_log_pvp>& fights) {
  ::ClearRows(_row->object());
  for (const auto& fight : fights) ::AddRow(*_row).Set(*fight);
  _nobody->SetActive(fights.empty());
  Lobby::ScrollTo(*_list, 1);
}
