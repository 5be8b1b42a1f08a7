/*
 * Sends the requests for login, account and server settings, and writes the replies into the
 * account, the played hero, the cash shop's tables and the global data. Login talks to WebClient
 * directly and leaves the token there; the others go through Send. Commands with a value to report
 * use an Answer, while those that only refresh something pass their callback as the finishing
 * step, so it runs after a failure too.
 */
#include "game/commands/account/AccountCommands.h"

#include "core/EditorDebug.h"
#include "data/GlobalData.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "net/http/WebClient.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"
#include "records/Shop.h"

namespace WebClientController {

void Login(Callback<bool> callback) {
  WebClient::Instance().Login([callback](const engine::ValueMap* data) {
    const std::string token = Reply(data).Text("token");
    // Stored before the callback runs, so that requests made from there find the new token. A
    // reply without one clears the old.
    WebClient::Instance()._jwt_token = token.empty() ? std::nullopt : std::optional(token);
    if (callback) callback(!token.empty());
  });
}

void GetAccount(Callback<std::shared_ptr<DBGame_tb_account>> callback) {
  Send({"/account", std::nullopt, kQuietWithBar}, Answer(callback, nullptr), [](const Reply& reply, auto& answer) {
    // A reply without this number is not taken for an account: the old record stays, and the
    // caller hears null.
    if (!reply.HasNumber("player_slot")) return EditorDebug::LogError("OnGetAccount failed");
    answer(GlobalData::Instance()._database->account = reply.As<DBGame_tb_account>());
  });
}

void GetAccountCash(Callback<int64_t, int64_t> callback) {
  const auto take = [](const Reply& reply) {
    if (!reply) EditorDebug::LogError("GetAccountCash failed");
    // With an empty reply both updates leave their fields alone, which is why the callback below
    // can read the account either way.
    reply.Update("user_cash", TheAccount().user_cash);
    reply.Update("user_cash_bonus", TheAccount().user_cash_bonus);
  };
  Send({"/account/cash"}, take, [callback] {
    if (callback) callback(TheAccount().user_cash, TheAccount().user_cash_bonus);
  });
}

void TermAgreement() { Send({"/account/set_term_agree", std::nullopt, kQuietWithBar}); }

void GetConfigFromDataDB(const std::string& id, Callback<const std::string&> callback) {
  Send({"/table/_config", Params{{"id", id}}, kQuiet}, Answer(callback, ""),
       [](const Reply& reply, auto& answer) { answer(reply.Text("result")); });
}

void LoadTableData(Callback<> callback) {
  const auto take = [](const Reply& reply) {
    if (reply.List("package_items")) TableManager::UpdatePackageItems(reply.List("package_items"));
    if (reply.List("event_items")) TableManager::UpdateEventItems(reply.List("event_items"));
    // Unlike the two above, this goes by the key alone: if it is there but holds no list, the
    // table is still updated, with null.
    if (reply && reply.map()->Contains("main_event_items"))
      TableManager::UpdateMainEventItems(reply.List("main_event_items"));
  };
  Send({"/table/tb_data_cash", Params{{"os", "aos"}}, kQuiet}, take, callback);
}

void Inapp_Get_Limits(Callback<> callback) {
  const auto take = [](const Reply& reply) {
    // A refusal leaves the four lists as they were. Past this point a list that is missing from
    // the reply empties the hero's.
    if (!reply || reply.Code() < 0 || reply.Has("error")) return;
    DBGame_tb_player& hero = TheHero();
    hero.inapp_limit_week = reply.ListOf<DBGame_tb_inapp_limit_week>("inapp_limit_week");
    hero.inapp_limit_month = reply.ListOf<DBGame_tb_inapp_limit_month>("inapp_limit_month");
    hero.inapp_limit_character = reply.ListOf<DBGame_tb_inapp_limit_character>("inapp_limit_chatacter");
    hero.inapp_limit_account = reply.ListOf<DBGame_tb_inapp_limit_account>("inapp_limit_account");
  };
  Send({"/inapp/get_limits"}, take, callback);
}

void GetRemainTime(Callback<> callback) {
  const auto take = [](const Reply& reply) {
    constexpr double kSecondsOfDay = 86400;
    GlobalData& global = GlobalData::Instance();
    // Without a selected player or a whole number in the reply, the time left stays as it was.
    if (global._selected_player && reply.Result().HasNumber("passed_day_time"))
      global.pRemainTimeOfToday(kSecondsOfDay - reply.Result().Int("passed_day_time"));
  };
  Send({"/remainday", std::nullopt}, take, callback);
}

}  // namespace WebClientController
