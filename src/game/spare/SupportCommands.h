#pragma once
#include "game/commands/Callbacks.h"

// What helps to look after an account.
namespace WebClientController {

// Compares the bags and the warehouse with the server's, and says in the log where they differ. It changes nothing.
void Check_Inventory();
// Links one more sign-in to the account.
void SaveExtraID(const std::string& extra, Callback<bool> callback = {});

}  // namespace WebClientController
