/*
 * Keeps the receiver of a mail in one field: an account's id if the map has account_id, a player's
 * otherwise, and writes it back under the same key.
 */
#include "records/Mail.h"

#include "data/records/RecordReader.h"

void DBGame_tb_mail::ReadRest(const engine::ValueMap& dic) {
  is_account_mail = Holds(dic, "account_id");
  if (const engine::Value* receiver = dic.Find(is_account_mail ? "account_id" : "player_id")) {
    receiver_id = AsInt32(*receiver);
  }
}

void DBGame_tb_mail::WriteRest(engine::ValueMap& dic) const {
  dic[is_account_mail ? "account_id" : "player_id"] = receiver_id;
}
