/*
 * Plays interface sounds by handing their id to the GameSoundManager.
 */
#include "ui/framework/UISound.h"

#include "app/sound/GameSoundManager.h"

void PlayButtonSound() { PlayUISound(sound::UI_Popup_Btn_Common); }
void PlayUISound(sound id) { GameSoundManager::Instance().PlaySFXWithTableNoTask(id); }
