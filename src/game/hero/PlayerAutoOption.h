#pragma once
#include "core/Singleton.h"
#include "enums/Combat.h"

class Character;
class Player;
class SkillInfo;
class SkillQuick;
enum class EAutoGiver : int32_t;

// Below which share of its HP or MP the hero eats or drinks by itself.
enum class EAutoPercent : int32_t { _20, _40, _60, _80 };
// 0.2 to 0.8; 0.2 for a value that is none of the four.
float ShareOf(EAutoPercent percent);

// The choices of automatic play that the hero and the pet both have. Each has its own, here and in the store: who wants
// no help from the pet still has automatic battle cast.
//
// What a hero does by itself in a dungeon, a field or the league is said by marker buffs, `Bf_AutoPotion` to
// `Bf_AutoSkill5`. Three give them, and each takes back only what it gave:
//
//   the hero's choices  picking up, always; drinking, eating and casting, while automatic battle is on
//   the pet's choices   picking up, eating and casting, while it is there, also for a hero who is played by hand
//   an item             drinking, for the hour of a Helpful Sprite, which the server counts
struct AutoChoices {
  using EAutoFoodPercent = EAutoPercent;
  using Switch = std::array<bool, 2>;  // in dungeons, in fields

  // The buffs that let a hero cast the skills on its five buttons by itself.
  static constexpr std::array kSkillMarkers = {EBufType::Bf_AutoSkill1, EBufType::Bf_AutoSkill2,
                                               EBufType::Bf_AutoSkill3, EBufType::Bf_AutoSkill4,
                                               EBufType::Bf_AutoSkill5};

  bool _isInit = false;  // nothing is saved before
  Switch _autoGetDropItem{}, _autoFood{};
  EAutoPercent _autoFood_HP_Percent, _autoFood_MP_Percent;
  Switch _autoSkill_1{}, _autoSkill_2{}, _autoSkill_3{}, _autoSkill_4{}, _autoSkill_5{};

  // The switch of quick slot 0 to 4.
  Switch& AutoSkill(size_t slot);
  // Whether what a marker stands for is on in the kind of run that is being played. Drinking has limits of its own.
  bool IsOnHere(EBufType marker);
  // Has the hero carry the wanted markers from these choices, and no others.
  void SetMarkers(Character& hero, const std::function<bool(EBufType)>& is_wanted) const;
  bool HasGiven(const Character& hero, EBufType marker) const;

  // Finds the first button whose skill the hero may cast by itself now, and is `wanted`. A skill above the hero's level
  // ends the search.
  static SkillQuick* FindAutoSkill(const Player& hero, const std::function<bool(const SkillInfo&)>& wanted);
  // Whether anything is done automatically in this scene: not in the village, nor in friendly PvP.
  static bool CountHere();
  // Whether it is on in the kind of run that is being played.
  static bool IsOnHere(const Switch& choice);

 protected:
  AutoChoices(EAutoGiver giver, EAutoPercent food)
      : _autoFood_HP_Percent(food), _autoFood_MP_Percent(food), _giver(giver) {}

 private:
  const EAutoGiver _giver;
};

// What the hero does by itself, on this device.
class PlayerAutoOption : public AutoChoices, public GenericSingleton<PlayerAutoOption> {
 public:
  using EAutoPotionPercent = EAutoPercent;
  PlayerAutoOption();

  // Loads them, once.
  void Init();
  void Load();
  // Also tells OnChangedAutoOption.
  void Save();

  bool _isAutoPotion_HP = true, _isAutoPotion_MP = true;
  EAutoPercent _autoPotion_HP_Percent = EAutoPercent::_80, _autoPotion_MP_Percent = EAutoPercent::_80;
  // It also drinks as soon as a whole potion would not be wasted.
  bool _isAutoPotion_HP_PotionValue = true, _isAutoPotion_MP_PotionValue = true;
};

// What the pet does for the hero, on this device.
class PetOption : public AutoChoices, public GenericSingleton<PetOption> {
 public:
  PetOption();

  // Loads them, once.
  void Init();
  void Load();
  void Save();
};
