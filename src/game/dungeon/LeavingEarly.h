#pragma once
#include <functional>

// Lets go on at once where the player loses nothing by leaving the run now. Else it says what is lost, and asks.
// Whatever ends a run before its time goes through here. By the portal, which reports the run, no victory is lost; about
// a climb or the parade the player is asked at the portal itself.
void LeaveRunThen(std::function<void()> go_on, bool by_portal = false);
