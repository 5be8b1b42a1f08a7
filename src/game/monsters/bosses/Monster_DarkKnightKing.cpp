/*
 * Hands the name of the darkness to ToCome, nothing more.
 */
#include "game/monsters/bosses/Monster_DarkKnightKing.h"

#include "core/ToCome.h"

void Monster_DarkKnightKing::DoDarkness() { ToCome("the dark knight king's darkness"); }
