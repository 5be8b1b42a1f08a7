#pragma once
#include "tables/Character.h"
#include "tables/Pvp.h"

namespace engine {
class Random;
}

struct DBGame_tb_player;

// Making heroes, and what they grow to.

// Empty for a class without a row.
const std::string& HeroClassName(int32_t hero_class);
std::string RandomHeroName(engine::Random& random);

// A question of the interview that a new hero answers; its text is a key of Table_String.
struct HeroQuestion {
  int32_t id, text;
  std::vector<const Table_Character_Build::Values*> answers;
};
std::vector<HeroQuestion> HeroQuestions();

int32_t HighestHeroLevel();

// What forgetting the perks gives back. Without points in them there is nothing to forget.
int32_t PointsInPerks(const DBGame_tb_player& player);

// The steps of all permanent upgrades together.
int32_t CountUpgradeSteps();
// The highest upgrade level that a hero may buy, 0 for none.
int32_t HighestUpgradeLevel(int32_t hero_level);

// Hit points of a ready-made character of friendly PvP.
int32_t PvpCharacterHp(const Table_FriendlyPVP_Character::Values& character);
