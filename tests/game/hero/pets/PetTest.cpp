/*
 * Checks the pet from its spawning beside the hero to its leaving: how fast it follows, which
 * automatic buffs it lends its owner, and that a failed spawn leaves no trace. The fixture ticks
 * the manager in each frame of the engine, so letting time pass moves the pet as well.
 */
#include "engine/core/Log.h"
#include "game/hero/PlayerAutoOption.h"
#include "game/hero/pets/PetManager.h"
#include "game/hero/pets/PetStates.h"
#include "tests/game/hero/HeroTest.h"

namespace {

struct Pets : HeroTest {
  static constexpr int32_t kCat = 9102;
  Pets() {
    // Runs both ticks in each frame, so what the slow one does needs no extra wait.
    engine.On(engine::Phase::Frame, [this] { pets.Tick(), pets.Tick_Slow(); });
  }
  PetManager& pets = engine.Create("Pets").AddComponent<PetManager>();
};

TEST(PetSpeed, CreepsNearItsOwnerAndHurriesFarBehind) {
  // Speed grows steeply close to the owner: from a distance of 0.3 to 0.35 it goes from 0.1 to
  // 0.4625. At a distance of 1, raising the second argument from 1.5 to 2 adds only 0.145.
  EXPECT_NEAR(PetState_Move::SpeedAt(0.3f, 3), 0.1, 1e-4);
  EXPECT_NEAR(PetState_Move::SpeedAt(0.35f, 3), 0.4625, 1e-4);
  EXPECT_NEAR(PetState_Move::SpeedAt(1, 1.5f), 2.355, 1e-4);
  EXPECT_NEAR(PetState_Move::SpeedAt(1, 2), 2.5, 1e-4);
}

TEST_F(Pets, FollowsItsOwnerAndGoesWithIt) {
  const Pet* cat = pets.Spawn(&hero(), kCat);
  ASSERT_EQ(hero().pPet(), cat);
  EXPECT_FLOAT_EQ(cat->GetPosV2().x, 1.7f);
  hero().ChangeMoveType(EMoveType::Right);
  Pass(2);
  EXPECT_NEAR(x() - cat->GetPosV2().x, 0.4, 0.05);
  hero().ChangeMoveType(EMoveType::None);
  Pass(2);
  EXPECT_EQ(cat->GetCurrentState(), EPetState::Idle);

  // Only the owner is despawned, and the manager must let go of the pet both in its list and as
  // the player's pet.
  hero().Despawn();
  EXPECT_TRUE(pets.pPets().empty());
  EXPECT_EQ(pets.pPlayersPet(), nullptr);
}

TEST_F(Pets, HelpsAsItsOptionsSayForAsLongAsItIsThere) {
  PetOption::Instance().Init();
  Pet* cat = pets.Spawn(&hero(), kCat);
  EXPECT_TRUE(buffs().HasBuff(EBufType::Bf_AutoFood));
  PetOption::Instance()._autoFood = {false, true};
  // The options are a plain object, so a change takes effect through this broadcast. Food is
  // switched off and its buff goes, while the fifth skill's stays.
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedPetOption());
  EXPECT_FALSE(buffs().HasBuff(EBufType::Bf_AutoFood));
  EXPECT_TRUE(buffs().HasBuff(EBufType::Bf_AutoSkill5));
  hero().Kill(false);
  hero().ChangeStateIdle(true);
  Pass(1);
  EXPECT_TRUE(buffs().HasBuff(EBufType::Bf_AutoSkill5)) << "its help outlasts a fall of who plays by hand";
  cat->Despawn();
  EXPECT_FALSE(buffs().HasBuff(EBufType::Bf_AutoSkill5));
}

TEST_F(Pets, WhatIsNoPetLeavesNothingBehind) {
  const engine::LogCapture log;
  // A sword's key has no row in the pet table. The call gives null, logs it and leaves no
  // half-made entity, so the spawn after it works.
  EXPECT_EQ(pets.Spawn(&hero(), kSword), nullptr);
  EXPECT_TRUE(log.Contains("Table_Pet not found"));
  EXPECT_TRUE(pets.pEntities().empty());
  EXPECT_NE(pets.Spawn(&hero(), kCat), nullptr);
}

}  // namespace
