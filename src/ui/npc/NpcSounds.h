#pragma once
#include "ui/framework/UISound.h"

namespace NpcSounds {

inline constexpr sound kDecline{294}, kDialogBox{295}, kError{296};

// What a press on a button of a talk sounds like.
inline void Touch() { PlayUISound(sound::UI_Npc_Btn_Touch); }

}  // namespace NpcSounds
