#pragma once
#include "server/World.h"

enum class EClass : int32_t;
struct DBGame_tb_player_skill;
struct DBGame_tb_player_stat;

namespace server {

struct Call;

// Whether a hero or a guild may be called so: 1 to `longest` letters, and nothing that is markup, cannot be seen, would
// cut a list of names in two, or sounds like those who run the game.
bool IsFitName(std::string_view name, size_t longest);

// Gives an account a hero of level 1.
HeroRecord& AddNewHero(World& world, Account& account, std::string name, EClass hero_class);
// Teaches a skill that the hero does not know yet, and gives its record.
std::shared_ptr<DBGame_tb_player_skill> AddSkill(World& world, HeroRecord& hero, int32_t skill_id, int32_t level);
// Teaches the skills that its class knows from the start, and puts them on its buttons.
void AddInbornSkills(World& world, HeroRecord& hero);
// Strengthens what the call's answers to the interview stand for.
void AddAnswers(DBGame_tb_player_stat& stat, const Call& call);
// The same for a new hero, whom nobody asks: his answers are those that help him to fight as his class does.
void AddAnswersOfClass(DBGame_tb_player_stat& stat, EClass hero_class);

}  // namespace server
