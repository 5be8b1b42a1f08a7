#include "ui/framework/UISound.h"

void PlayButtonSound() { PlayUISound(sound::UI_Popup_Btn_Common); }
void PlayUISound(sound) {}
