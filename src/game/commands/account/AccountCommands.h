#pragma once
#include "game/commands/Callbacks.h"

struct DBGame_tb_account;

// Logging in, the account, and what the game server is set to.
namespace WebClientController {

// Goes out at once, beside the queue. False when the server knows no such account: register it and try again.
void Login(Callback<bool> callback);
// Replaces the account's record; none on failure.
void GetAccount(Callback<std::shared_ptr<DBGame_tb_account>> callback);
// Refreshes the soul stones. After a failure the callback hears those that the record still holds.
void GetAccountCash(Callback<int64_t /*user_cash*/, int64_t /*user_cash_bonus*/> callback);
void TermAgreement();
// Asks for a named value of the server, such as "server_notice"; empty when there is none.
void GetConfigFromDataDB(const std::string& id, Callback<const std::string&> callback);
// Lays the server's offers over the tables of the cash shop.
void LoadTableData(Callback<> callback = {});
// Reloads which limited offers the hero and the account have bought.
void Inapp_Get_Limits(Callback<> callback);
// Refreshes the seconds that are left of the server's day.
void GetRemainTime(Callback<> callback = {});

}  // namespace WebClientController
