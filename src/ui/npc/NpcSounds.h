#pragma once
#include "ui/framework/UISound.h"

namespace NpcSounds {

inline constexpr sound UI_Npc_Btn_Quest_Decline{294}, UI_Npc_DialogBox_Touch{295}, UI_Error{296};

// What a press on a button of a talk sounds like.
inline void Touch() { PlayUISound(sound::UI_Npc_Btn_Touch); }

}  // namespace NpcSounds
