#pragma once

// The tunable numbers of Table_Global, by name: `Constants::MineLevel.Get()`.
struct GlobalConstant {
  int32_t key;
  int32_t param;        // 1 to 5
  float otherwise = 0;  // when the table has no such row, which the log then tells

  float Get() const;
  int32_t Whole() const;  // rounded down
};

namespace Constants {

// Levels that a hero needs to enter, and for the hard weekly quests.
inline constexpr GlobalConstant MineLevel{5001, 1}, RaidLevel{5002, 1}, HardQuestLevel{5003, 1}, PvpLevel{5004, 1};

// Combat.
inline constexpr GlobalConstant LeastCriticalOfMonsters{1100, 1, 1}, LeastCritical{1101, 1, 1};

// PvP: what both fighters get on top, and how damage, waiting and crowd control differ.
inline constexpr GlobalConstant PvpHp{9002, 1}, PvpHpRate{9002, 2}, PvpRivalHp{9003, 1}, PvpRivalHpRate{9003, 2},
    PvpDamage{9004, 1, 1}, PvpCoolTime{9004, 2, 1}, PvpCrowdControlReduction{9005, 1};

// Prices in soul stones, and the items that serve as money.
inline constexpr GlobalConstant PetFor6Hours{600, 1}, PetFor10Days{600, 2}, PetFor30Days{600, 3},
    RaidStoreRefresh{6001, 1}, PvpStoreRefresh{9001, 1}, PvpChallengersRefresh{9001, 2}, PvpMoreTries{9001, 4};
inline constexpr GlobalConstant HonorMedal{9000, 1}, RaidStone{6000, 2}, RaidDamagePerStone{6000, 1};

// The village's chest: gold for each level of the hero.
inline constexpr GlobalConstant ChestOfThanks{7000, 1};
// What the snowman sends for each snowflake, in soul stones.
inline constexpr GlobalConstant ThanksForSnow{7001, 1};

// The season pass: with fewer days left, the player is asked before buying it.
inline constexpr GlobalConstant PassLastDays{8000, 2};

}  // namespace Constants

// A hero's reinforcing to this level is told to everybody.
bool IsBoastLevel(int32_t reinforce_level);
// What storing one more item in the inn costs; each of the account's heroes has room for some for nothing.
int64_t WarehouseFee(int32_t stored_items, int32_t hero_slots);

// What changing an item's options takes; none when it isn't known.
std::optional<int64_t> ReformGold(int32_t item_level, int32_t reforms_so_far);
std::optional<int32_t> ReformMaterials();
