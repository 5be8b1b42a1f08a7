/*
 * Follows shots from their start to the end of their range, or to what stops them earlier. Shoot
 * fires with the fixture's skill and shot, which a test may alter between two shots. Hit records
 * of the HitManager tell whether a shot can still strike, and lost hit points tell whom it struck.
 */
#include "game/combat/areas/ColliderEntity_Obstacle.h"
#include "tests/game/combat/CombatTest.h"

namespace {

struct ProjectileTest : CombatTest {
  ProjectileManager& projectiles = *ProjectileManager::Instance();
  Table_Skill_HitProjectile::Values shot{
      ._range = 2, ._speed = 2, ._projectile_res = Table_Skill_HitProjectile::GetItem(1)->_projectile_res};

  Projectile& Shoot() { return *projectiles.Spawn(hero(), skill, shot, false); }
  // Where it is when it strikes no more.
  float EndOfFlight(const Projectile& projectile) {
    float x = 0;
    // While a record exists, this notes the position and yields false, so x ends as the last place
    // where the shot could strike.
    PassUntil([&] { return hits().CountRecords() == 0 || (x = projectile.GetPosV2().x, false); });
    return x;
  }
};

TEST_F(ProjectileTest, FliesInCappedStepsExactlyAsFarAsItsRange) {
  // At this speed a single long step could leap past the range of 2. Five frames cover about 0.5,
  // so a step is held to about 0.1.
  shot._speed = 50;
  Projectile& projectile = Shoot();
  const float start = projectile.GetPosV2().x;
  Pass(5 * kFrame);
  EXPECT_NEAR(projectile.GetPosV2().x - start, 0.5f, 0.101f);
  EXPECT_FLOAT_EQ(EndOfFlight(projectile), start + 2);
  Pass(0.25f);
  EXPECT_TRUE(projectiles.pProjectiles().empty());
  EXPECT_TRUE(room().pProjectiles().empty());
}

TEST_F(ProjectileTest, StopsPiercesOrExplodes) {
  // Facing left from 2, the shot meets the monster at 1.25 first and the one at 0.4 last.
  hero().SetDirection(-1);
  const std::array monsters = {&DummyAt(0.4f), &DummyAt(1), &DummyAt(1.25f)};
  const auto losses = [&] {
    Shoot();
    Pass(1.5f);
    std::array<int32_t, 3> lost{};
    // Reads the loss and heals in one go, so each round starts with full hit points.
    for (size_t i = 0; i < lost.size(); ++i) lost[i] = kHp - std::exchange(monsters[i]->pStatus()._hp, kHp);
    return lost;
  };
  EXPECT_EQ(losses(), (std::array{0, 0, 80}));
  shot._through = true;
  EXPECT_EQ(losses(), (std::array{80, 80, 80}));
  shot._explosion = true;
  // An explosion ends the flight although piercing is still on: it reaches from 1.25 to 1, but not
  // to 0.4.
  EXPECT_EQ(losses(), (std::array{0, 80, 80}));
}

TEST_F(ProjectileTest, OnlyDefaultAttacksPassObstacles) {
  auto& obstacle = Spawn<ColliderEntity_Obstacle>();
  obstacle.Init(0, FloorAt(3), prefab::EffectBuff_Totem);
  obstacle.SetImpassableEntityTypes({EEntityType::Projectile});
  EXPECT_LT(EndOfFlight(Shoot()), 3);
  // This key makes the skill a default attack, unlike the fixture's 1001.
  skill._key = 1;
  EXPECT_GT(EndOfFlight(Shoot()), 4);
}

TEST_F(ProjectileTest, OneThatIsEndedFromOutsideDoesNotStrikeInItsNextLife) {
  Monster& monster = DummyAt(3);
  Projectile& first = Shoot();
  // Ended in flight, before its hit record is used up.
  projectiles.Despawn(first.pUid());
  shot._through = true;
  ASSERT_EQ(&Shoot(), &first);
  Pass(1.5f);
  // A record left over from the first life would add a second 80.
  EXPECT_EQ(Lost(monster), 80);
}

TEST_F(ProjectileTest, IdsFromOutsideAreCheckedAndAnotherClientsShotWaitsForItsEnd) {
  const auto spawn = [&](const std::string& uid) {
    return projectiles.Spawn(uid, hero(), skill, shot, 0, FloorAt(2), 1, false, false);
  };
  EXPECT_TRUE(spawn("25"));
  EXPECT_FALSE(spawn("25"));
  EXPECT_FALSE(spawn("25x"));
  EXPECT_TRUE(spawn("") && spawn(""));
  // The number 25 from outside moves the own count on, so the next own shot cannot clash with it.
  EXPECT_EQ(Shoot().pUid(), "26");
  Pass(2);
  // Two seconds are more than range 2 at speed 2 needs, yet the three shots stay until they are
  // told to end, and they strike nobody.
  EXPECT_EQ(projectiles.pProjectiles().size(), 3u);
  EXPECT_EQ(hits().CountRecords(), 0u);
}

}  // namespace
