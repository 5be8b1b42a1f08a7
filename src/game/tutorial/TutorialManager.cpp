#include "game/tutorial/TutorialManager.h"

#include "core/ToCome.h"

void TutorialManager::Exit() { ToCome("leaving the scripted tutorial"); }
