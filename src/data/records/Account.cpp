#include "records/Account.h"

#include "data/records/RecordReader.h"

int32_t DBGame_tb_account::Cash() const { return user_cash + user_cash_bonus; }

void DBGame_tb_account::UseCash_ClientOnly(int32_t amount) {
  const int32_t given = std::min(amount, user_cash_bonus);
  user_cash_bonus -= given;
  user_cash -= amount - given;
}

void DBGame_tb_account::ReadRest(const engine::ValueMap& dic) {
  const engine::Value* outgoings = dic.Find("user_outgoings");  // an older name of the bought ones
  if (outgoings && !Holds(dic, "user_cash")) user_cash = AsInt32(*outgoings);
}
