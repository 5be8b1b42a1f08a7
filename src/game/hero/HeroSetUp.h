#pragma once
#include "game/items/ItemInfo.h"
#include "tables/Pvp.h"

class Hero;
struct DBGame_tb_player;

// What any hero gets from its equipment and its record, whoever steers it.
namespace HeroSetUp {

using Equips = std::vector<std::shared_ptr<EquipInfo>>;

// Lists the pieces in the order of their places, without the empty ones.
Equips WornItems(const EquipMap& equips);
// Finds the first weapon among them; none if there is none.
std::shared_ptr<EquipInfo> WeaponAmong(const Equips& worn);

// Adds the buffs of legends and their sets.
void AddEquipBuffs(Hero& hero, const Equips& worn);
// Restores the buffs that the server has kept, unless their time is over.
void AddSavedBuffs(Hero& hero, const DBGame_tb_player& record);
// Adds a buff for each point of its perks.
void AddPerkBuffs(Hero& hero);
// Replaces the buffs of passive skills by those of the skills on its buttons.
void RefreshPassiveSkills(Hero& hero);

// Gives it the numbers, the face and the hair of a ready-made character of friendly matches.
void TakeReadyMade(Hero& hero, std::string name, const Table_FriendlyPVP_Character::Values& row);

// The keys of the two buffs by which a guild speeds its members up.
inline constexpr char kGuildSpeed[] = "90000", kGuildSpeedInTown[] = "90001";

}  // namespace HeroSetUp
