/*
 * Answers the client's questions about its account, its cash and the time of day, from the
 * account's record and the world's clock. Each handler turns a Call into an Answer, and the list
 * at the end ties them to their paths. Agreeing to the terms is the one command here that changes
 * the record.
 */
#include "core/AtStart.h"
#include "records/Account.h"
#include "server/Command.h"

using engine::ValueMap;

namespace server {
namespace {

Answer GetAccount(const Call& call) {
  ValueMap account = call.account.record->ToMap();
  // The time is added to the map that goes out, not to the record.
  account["current_time"] = call.world.clock.Now();
  return account;
}

Answer GetCash(const Call& call) {
  const DBGame_tb_account& account = *call.account.record;
  return ValueMap{{"user_cash", account.user_cash}, {"user_cash_bonus", account.user_cash_bonus}};
}

Answer AgreeToTerms(const Call& call) {
  call.account.record->agreement = 1;
  return Result(1);
}

// Nothing is announced.
Answer GetConfig(const Call&) { return Result(""); }

Answer GetRemainTime(const Call& call) {
  return Result(ValueMap{{"passed_day_time", call.world.clock.SecondsOfToday()}});
}

AT_START {
  AddCommands({
      {"/account", GetAccount},
      {"/account/cash", GetCash},
      {"/account/set_term_agree", AgreeToTerms},
      {"/table/_config", GetConfig},
      {"/remainday", GetRemainTime},
  });
}

}  // namespace
}  // namespace server
