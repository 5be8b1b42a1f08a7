/*
 * Lets areas that last for a while, such as clouds, traps, walls and totems, act on the hero and a
 * monster. A test spawns an area, sets it up with Init, moves the fighters about and lets time
 * pass, then reads lost hit points, buffs or positions. Most tests close with ExpectAllGoneAfter,
 * so an area that outstays its time, or a line in the log, fails them too. The waits add up over a
 * test, so changing one shifts what the later ones see.
 */
#include "app/assets/ResourceManager.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "game/combat/areas/ColliderEntity_Cannonry.h"
#include "game/combat/areas/ColliderEntity_Obstacle_Shovel.h"
#include "game/combat/areas/ColliderEntity_Obstacle_TheOtherSelf.h"
#include "game/combat/areas/ColliderEntity_Obstacle_Totem.h"
#include "game/combat/areas/ColliderEntity_Obstacle_Wall.h"
#include "game/combat/areas/ColliderEntity_PoisonCloud.h"
#include "game/combat/areas/ColliderEntity_Pulling.h"
#include "game/combat/areas/ColliderEntity_Sandstorm.h"
#include "game/combat/areas/ColliderEntity_Trap.h"
#include "tests/game/combat/CombatTest.h"

namespace {

struct AreaTest : CombatTest {
  static constexpr int32_t kSandstormSkill = 999954;
  // Declared before the monster, so it already listens while that is being made.
  const engine::LogCapture log;
  Monster& monster = DummyAt(5);

  // Some summons have more than one look: the spiral takes slot 0 and slot 1.
  static prefab LookOf(EBufType summon, size_t slot = 0) { return Buff::GetBuff(summon)->_eff_world[slot]; }
  // Gives an upper bound only: an area that ends too early is not noticed here. Both the room and
  // the manager keep a list, and both must be empty.
  void ExpectAllGoneAfter(float seconds) {
    Pass(seconds);
    EXPECT_TRUE(room().pColliderEntities().empty());
    EXPECT_TRUE(ColliderEntityManager::Instance()->pEntities().empty());
    EXPECT_EQ(log.Lines(), std::vector<std::string>());
  }
};

TEST_F(AreaTest, ABlackHolePullsEachEnemyOnlyOnce) {
  Spawn<ColliderEntity_BlackHole>().Init(monster, 0, FloorAt(3));
  Pass(0.5f);
  EXPECT_GT(hero().GetPosV2().x, 2.2f);
  hero().SetPos(1, room().GetPos_Bottom());
  // Gives the black hole time to see that the hero has left, so that his return is a real second
  // entry.
  Pass(2 * kFrame);
  hero().SetPos(2.5f, room().GetPos_Bottom());
  Pass(0.5f);
  // Exact equality is meant: the slightest pull would move him off 2.5.
  EXPECT_EQ(hero().GetPosV2().x, 2.5f);
  ExpectAllGoneAfter(5.1f);
}

TEST_F(AreaTest, OnlyThePlayersSpiralPullsAndBursts) {
  // Both spirals are alive at the same time, each half a unit beyond the enemy of its caster.
  for (Character* caster : std::initializer_list<Character*>{&hero(), &monster}) {
    Character& enemy = caster == &hero() ? static_cast<Character&>(monster) : hero();
    Spawn<ColliderEntity_HolySpiral>().Init(*caster, 0, FloorAt(enemy.GetPosV2().x + 0.5f), 1, 1, 30, 0.5f,
                                            LookOf(EBufType::Summon_HolySpiral), LookOf(EBufType::Summon_HolySpiral, 1),
                                            sound::None);
    // Checked with no time passed, so the pull has to begin within Init.
    EXPECT_EQ(enemy.pBuffs().HasBuff(EBufType::PulledByHolySpiral), caster == &hero());
  }
  ExpectAllGoneAfter(4.1f);
  EXPECT_FALSE(monster.pBuffs().HasBuff(EBufType::PulledByHolySpiral));
  EXPECT_EQ(Lost(monster), 30);
  EXPECT_EQ(Lost(hero()), 0);
}

TEST_F(AreaTest, ACannonStrikesOnceAfterItsDelay) {
  // Equal bounds leave no spread, so the blow is exactly 100 * 0.5 = 50.
  monster.pStatus()._att_min_phy = monster.pStatus()._att_max_phy = 100;
  Spawn<ColliderEntity_Cannonry>().Init(monster, 0, 1, 2, 0.5f, 0, 0);
  Pass(1.25f);
  EXPECT_EQ(Lost(hero()), 0);
  ExpectAllGoneAfter(3.2f);
  EXPECT_EQ(Lost(hero()), 50);
}

TEST_F(AreaTest, AHerosCloudHurtsEachSecondWhileOneStaysInIt) {
  Spawn<ColliderEntity_PoisonCloud>().Init(hero(), 0, FloorAt(5), 5, 10, 10, LookOf(EBufType::Summon_PoisonCloud));
  // The hero stands in his own cloud from here on, and must lose nothing by it.
  hero().SetPos(monster.GetPosV2());
  Pass(1.75f);
  EXPECT_EQ(Lost(monster), 10);
  monster.SetPos(1, room().GetPos_Bottom());
  // The absence has to last until the cloud has noticed it. After the return a whole second must
  // pass before the next hit, so 0.75 seconds bring none.
  Pass(2 * kFrame);
  monster.SetPos(hero().GetPosV2());
  Pass(0.75f);
  EXPECT_EQ(Lost(monster), 10);
  ExpectAllGoneAfter(4.6f);
  EXPECT_EQ(Lost(monster), 30);
  EXPECT_EQ(Lost(hero()), 0);
}

TEST_F(AreaTest, ABossesCloudCrossesTheRoomAndPoisonsOnlyPlayers) {
  Spawn<ColliderEntity_PoisonCloud_2>().Init("7", 0, -1, 1);
  // The hero stays where he is and the cloud has to come to him; 20 seconds is the limit for that.
  EXPECT_TRUE(PassUntil([&] { return hero().pBuffs().HasBuff(EBufType::Poison); }, 20));
  EXPECT_EQ(Lost(monster), 0);
  ExpectAllGoneAfter(10);
}

TEST_F(AreaTest, ASandstormWearsDownWhoStaysInIt) {
  auto& storm = Spawn<ColliderEntity_Sandstorm>();
  storm.Init("7", kSandstormSkill, 0, 2, 4);
  const auto stay_in_it = [&](float seconds) {
    // The condition is used for its side effect: it puts the hero back into the moving storm and
    // then yields false, so the full time passes.
    PassUntil([&] { return hero().SetPos(storm.GetPosV2()), false; }, seconds);
  };
  stay_in_it(2.4f);
  // The storm does not hurt from the start: 2.4 seconds inside cost nothing, and the next second
  // costs 100.
  EXPECT_EQ(Lost(hero()), 0);
  stay_in_it(1);
  EXPECT_EQ(Lost(hero()), 100);
  EXPECT_TRUE(hero().pBuffs().HasBuff(EBufType::Blind) && hero().pBuffs().HasBuff(EBufType::Slow));
  EXPECT_NE(storm.GetPosV2().x, 2);
  ExpectAllGoneAfter(1.7f);
}

TEST_F(AreaTest, TrapsBlastPlayersOnce) {
  Spawn<ColliderEntity_TrapElectric>().Init("7", 0, 5, 5, 5);
  Spawn<ColliderEntity_TrapFire>().Init("8", 0, 2, 20, 20);
  Pass(2);
  // Two seconds on the fire trap cost 20 once, not repeatedly.
  EXPECT_EQ(Lost(hero()), 20);
  hero().SetPos(5, room().GetPos_Bottom());
  Pass(0.25f);
  hero().SetPos(4.6f, room().GetPos_Bottom());  // off the trap, but within its blast
  Pass(0.5f);
  EXPECT_TRUE(hero().pBuffs().HasBuff(EBufType::Electric));
  ExpectAllGoneAfter(1);
  EXPECT_EQ(Lost(hero()), 25);
  // The monster stood at 5, right on the electric trap, all along.
  EXPECT_EQ(Lost(monster), 0);
}

TEST_F(AreaTest, TheDeadGatherNoAilmentsForTheirRevival) {
  auto& cloud = Spawn<ColliderEntity_PoisonCloud_2>();
  cloud.Init("7", 0, 1, 1);
  cloud.SetPos(hero().GetPosV2());
  hero().Kill(false);
  // Called directly, so the dead hero is in reach at this very moment and no timing can hide a
  // poisoning.
  cloud.DoDamage();
  EXPECT_FALSE(hero().pBuffs().HasDebuff());
}

TEST_F(AreaTest, AWallStopsTheOtherTeamUntilThatHasBrokenIt) {
  auto& wall = Spawn<ColliderEntity_Obstacle_Wall>();
  wall.Init(1, hero().pTeam(), 0, FloorAt(3), 60, 100, 1, LookOf(EBufType::Summon_Wall), prefab::None);
  // The wall is no obstacle at once; it has become one by the time 0.35 seconds have passed.
  EXPECT_FALSE(room().HasObstacle());
  Pass(0.35f);
  EXPECT_TRUE(wall.CanPass(EEntityType::Player, hero().pTeam()));
  EXPECT_FALSE(wall.CanPass(EEntityType::Monster, monster.pTeam()));

  const Table_Skill_HitRange::Values range{._hit_cnt = 1};
  // Both teams strike, but only the monster's 80 count: 100 - 80 = 20. If the hero's blow counted
  // too, nothing would be left.
  for (Character* caster : std::initializer_list<Character*>{&hero(), &monster})
    hits().AddHitRange(*caster, skill, range, wall.pBoxWorld_Body());
  Pass(kFrame);
  EXPECT_EQ(wall.pHP(), 20);
  // A second 80 against the remaining 20 breaks the wall, long before its time is up.
  hits().AddHitRange(monster, skill, range, wall.pBoxWorld_Body());
  ExpectAllGoneAfter(kFrame);
}

TEST_F(AreaTest, AHeapIsDugAndNeverStruck) {
  auto& heap = Spawn<ColliderEntity_Obstacle_Shovel>();
  // Spawned by the test itself, so that it can still be watched after the heap is gone.
  engine::SceneObject* look = ResourceManager::Instance().SpawnNow(prefab::EffectBuff_Totem);
  heap.Init(nullptr, 7, look, sound::None);
  heap.SetMapRoom(0);
  heap.SetPos(2.4f, room().GetPos_Bottom());
  const Table_Skill_HitRange::Values range{._hit_collider = "Hit_Front", ._hit_cnt = 1};
  const auto hp_after_blow = [&](bool digs) {
    hits().AddHitRange(hero(), skill, range, ECriType::None, digs);
    Pass(kFrame);
    return heap.pHP();
  };
  EXPECT_EQ(hp_after_blow(false), 7);
  EXPECT_EQ(hp_after_blow(true), 6);
  hero().pBuffs().Add("", EBufType::Ps_Shoveling, {}, &hero());
  // With the shoveling buff one blow takes 4 instead of 1, from 6 down to 2.
  EXPECT_EQ(hp_after_blow(true), 2);
  hp_after_blow(true);
  // The look outlasts the last blow for a while and is put away within 1.1 seconds.
  EXPECT_TRUE(look->IsActive());
  ExpectAllGoneAfter(1.1f);
  EXPECT_FALSE(look->IsActive());
}

TEST_F(AreaTest, ATotemShootsOnAfterAMissAndPrefersANearerDouble) {
  const auto* bolt = *std::find_if(Table_Skill_Active::_list.begin(), Table_Skill_Active::_list.end(),
                                   [](const auto* row) { return row->_hit_type == EHitType::Projectile; });
  auto& totem = Spawn<ColliderEntity_Obstacle_Totem>();
  totem.Init(1, monster, monster.pTeam(), 0, FloorAt(3), 10, bolt->_key, 5, 0, 1);
  // Far above any certain chance, so every shot at the hero misses.
  hero().pStatus()._dod_chance = 9;
  Pass(3.5f);
  // The running number also tells of shots that have ended, while the list holds only those still
  // flying.
  EXPECT_EQ(ProjectileManager::Instance()->pNewProjectileID(), 5);
  EXPECT_LE(ProjectileManager::Instance()->pProjectiles().size(), 1u);

  auto& twin = Spawn<ColliderEntity_Obstacle_TheOtherSelf>();
  twin.Init(&hero(), 2, 60, 1, prefab::None, prefab::None, sound::None);
  EXPECT_EQ(twin.pBox_Body(), hero().pBox_Body());
  // The double stands on the same spot as the hero here, and at equal distance the hero is chosen.
  EXPECT_EQ(totem.FindNearestEnemy_InSight(), &hero());
  hero().SetPos(1, room().GetPos_Bottom());
  EXPECT_EQ(totem.FindNearestEnemy_InSight(), &twin);

  EXPECT_FALSE(twin.Damage(1, 0.9f));
  // Only the totem is killed by hand below, so this true must go with the end of the double.
  EXPECT_TRUE(twin.Damage(1, 1.1f));
  totem.Kill();
  ExpectAllGoneAfter(kFrame);
}

}  // namespace
