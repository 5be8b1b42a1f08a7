/*
 * Answers requests about an account: its record, cash and terms, the time of day and the purchase
 * limits. Each handler takes a Call and gives its reply as a ValueMap, and the AT_START block ties
 * the handlers to their paths.
 */
#include "core/AtStart.h"
#include "records/Account.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "server/Command.h"

using engine::ValueList;
using engine::ValueMap;

namespace server {
namespace {

std::optional<ValueMap> GetAccount(const Call& call) { return call.account.record->ToMap(); }

std::optional<ValueMap> GetCash(const Call& call) {
  const DBGame_tb_account& account = *call.account.record;
  return ValueMap{{"user_cash", account.user_cash}, {"user_cash_bonus", account.user_cash_bonus}};
}

std::optional<ValueMap> AgreeToTerms(const Call& call) {
  // Changes the account's record in place; sending the command again leaves it at 1.
  call.account.record->agreement = 1;
  return Result(1);
}

// Nothing is announced.
std::optional<ValueMap> GetConfig(const Call&) { return Result(""); }

std::optional<ValueMap> GetRemainTime(const Call&) { return Result(ValueMap{{"passed_day_time", SecondsOfToday()}}); }

std::optional<ValueMap> GetPurchaseLimits(const Call& call) {
  const ValueMap hero = call.hero->ToMap();
  ValueMap limits;
  // Limits that the hero's map lacks are left out of the reply. Values are copied, since the
  // pointer from Find ends with the local map.
  for (const char* key : {"inapp_limit_week", "inapp_limit_month", "inapp_limit_chatacter", "inapp_limit_account"})
    if (const engine::Value* list = hero.Find(key)) limits[key] = *list;
  return limits;
}

AT_START {
  AddCommands({
      {"/account", GetAccount},
      {"/account/cash", GetCash},
      {"/account/set_term_agree", AgreeToTerms},
      {"/table/_config", GetConfig},
      {"/remainday", GetRemainTime},
      {"/inapp/get_limits", ForHero(GetPurchaseLimits)},
  });
}

}  // namespace
}  // namespace server
