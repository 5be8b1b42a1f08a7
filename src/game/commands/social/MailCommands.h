#pragma once
#include "game/commands/Callbacks.h"

struct DBGame_tb_mail;

// The mail boxes of the account and of the selected hero.
namespace WebClientController {

// Each replaces its list of letters once the reply is there.
void GetAccountMail(Callback<bool> callback);
void GetPlayerMail(Callback<bool> callback);
void GetPlayerSendedMail(Callback<bool> callback);
// Reads the hero's box anew, and says so if a letter has come: any, as goods may have come by mail, or one that another
// player has written.
void TellOfNewLetters();
void TellOfNewWords();

// These also mark the letter in the local list, or take it out.
void ReadAccountMail(int32_t row_id, Callback<bool> callback);
void ReadPlayerMail(int32_t row_id, Callback<bool> callback);
void DeleteAccountMail(int32_t row_id, Callback<bool> callback);
void DeletePlayerMail(int32_t row_id, Callback<bool> callback);
void DeletePlayerSendedMail(int32_t row_id, Callback<bool> callback);

// Take what a letter holds, and show the gains.
void GetItem_InAccountMail(int32_t row_id, Callback<bool> callback);
void GetItem_InPlayerMail(int32_t row_id, Callback<bool> callback);
// Takes everything, tidies both boxes, and tells how it went. True when anything was taken or deleted.
void ClearMailBox(bool get_item, bool delete_got_item, bool delete_notice_event, Callback<bool> callback);
// `receivers` are names of heroes, with commas between them. False: none of them gets it, and the text says why.
void SendMail(const std::string& receivers, const std::string& title, const std::string& message,
              Callback<bool, const std::string&> callback);

// Credits the attachments of a letter, which the server has handed out, to the records and the bags.
void GetMailProcess(DBGame_tb_mail& maildata);

}  // namespace WebClientController
