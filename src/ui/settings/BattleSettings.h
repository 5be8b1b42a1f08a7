#pragma once

// The player wants his hero to fight by himself, or no longer: now and at the next start.
void ChooseAutoBattle(bool on);
