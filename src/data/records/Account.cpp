/*
 * Adds up and spends the two kinds of cash, and reads the bought kind under its older key when the
 * newer one is absent.
 */
#include "records/Account.h"

#include "data/records/RecordReader.h"
#include "engine/value/Numbers.h"

int64_t DBGame_tb_account::Cash() const { return engine::SaturatingAdd(user_cash, user_cash_bonus); }

void DBGame_tb_account::UseCash_ClientOnly(int32_t amount) {
  // Bonus cash goes first: 100 from a bonus of 30 takes 30 there and 70 from user_cash.
  const int64_t given = std::min<int64_t>(amount, std::max<int64_t>(user_cash_bonus, 0));
  engine::Increase(user_cash_bonus, -given);
  engine::Increase(user_cash, given - amount);
}

void DBGame_tb_account::ReadRest(const engine::ValueMap& dic) {
  const engine::Value* outgoings = dic.Find("user_outgoings");  // an older name of the bought ones
  if (outgoings && !Holds(dic, "user_cash")) user_cash = AsInt64(*outgoings);
}
