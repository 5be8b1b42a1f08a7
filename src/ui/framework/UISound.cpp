#include "ui/framework/UISound.h"

#include "app/sound/GameSoundManager.h"

// Buttons are heard on the loading screen too.
void PlayButtonSound() { GameSoundManager::Instance().PlaySFX(sound::UI_Popup_Btn_Common); }
void PlayUISound(sound id) { GameSoundManager::Instance().PlaySFXWithTableNoTask(id); }
