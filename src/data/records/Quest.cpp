#include "records/Quest.h"

DBGame_tb_player_quest::DBGame_tb_player_quest(const DBGame_tb_player_quest& other)
    : quest(other.quest), reward(other.reward) {}
