#pragma once
#include <functional>

// Lets go on at once where the player loses nothing by leaving the run now. Else it says what is lost, and asks.
// Whatever ends a run before its time goes through here.
void LeaveRunThen(std::function<void()> go_on);
