#pragma once

// Asks the question of that text, and calls `restart` on a yes.
void AskBeforeRestart(int32_t question, std::function<void()> restart);
// Forgets the account, drops the realtime line and begins again at the title.
void RestartFromLogo();
