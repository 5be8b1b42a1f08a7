#pragma once

struct DBGame_tb_account;

// Logging in, the account, and what the game server is set to.
namespace WebClientController {

// Goes out at once, beside the queue. False when the server knows no such account: register it and try again.
void Login(std::function<void(bool)> callback);
// Replaces the account's record; none on failure.
void GetAccount(std::function<void(std::shared_ptr<DBGame_tb_account>)> callback);
// Refreshes the soul stones. After a failure the callback hears those that the record still holds.
void GetAccountCash(std::function<void(int32_t user_cash, int32_t user_cash_bonus)> callback);
void TermAgreement();
// Asks for a named value of the server, such as "server_notice"; empty when there is none.
void GetConfigFromDataDB(const std::string& id, std::function<void(const std::string&)> callback);
// Lays the server's offers over the tables of the cash shop.
void LoadTableData(std::function<void()> callback = {});
// Reloads which limited offers the hero and the account have bought.
void Inapp_Get_Limits(std::function<void()> callback);
// Refreshes the seconds that are left of the server's day.
void GetRemainTime(std::function<void()> callback = {});

}  // namespace WebClientController
