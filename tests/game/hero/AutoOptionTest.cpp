/*
 * Checks how the automatic options of the hero and of the pet are loaded, saved and kept apart in
 * the stored preferences.
 */
#include "engine/storage/Preferences.h"
#include "game/hero/PlayerAutoOption.h"

TEST(AutoOptions, ThePetBeginsWithTheHerosChoicesAndKeepsItsOwn) {
  engine::Engine engine;
  auto& stored = engine.Get<engine::Preferences>();
  PlayerAutoOption& hero = PlayerAutoOption::Instance();
  PetOption& pet = PetOption::Instance();
  hero.Save();
  EXPECT_FALSE(stored.HasKey("AUTO_HP_POTION")) << "nothing is saved before it was loaded";

  // The stored number 2 comes back as the pair {true, false}.
  stored.SetInt("AUTO_SKILL_3_FIELD", 2);
  hero.Init();
  pet.Init();
  EXPECT_EQ(hero._autoSkill_3, (AutoChoices::Switch{true, false}));
  EXPECT_EQ(hero._autoPotion_HP_Percent, EAutoPercent::_80);
  EXPECT_EQ(hero._autoFood_HP_Percent, EAutoPercent::_80);
  EXPECT_EQ(pet._autoFood_HP_Percent, EAutoPercent::_40);

  // The hero is saved before the pet's choices change, and both are loaded after it. Were a key
  // shared, the pet's 20 percent would overwrite the hero's 80.
  hero.Save();
  pet._autoFood_HP_Percent = EAutoPercent::_20;
  pet._autoSkill_1 = {false, false};
  pet.Save();
  hero.Load();
  pet.Load();
  EXPECT_EQ(hero._autoFood_HP_Percent, EAutoPercent::_80);
  EXPECT_EQ(hero._autoSkill_1, (AutoChoices::Switch{true, true}));
  EXPECT_EQ(pet._autoFood_HP_Percent, EAutoPercent::_20);
  EXPECT_EQ(pet._autoSkill_1, (AutoChoices::Switch{false, false}));
  // The 80 percent choice is stored as 3, so the enumerators' numbers are part of the saved
  // format. The default of -1 would reveal a missing key.
  EXPECT_EQ(stored.GetInt("AUTO_HP_FOOD_PERCENT", -1), 3);
  EXPECT_EQ(stored.GetInt("AUTO_MP_POTION_VALUE", -1), 1);
}
