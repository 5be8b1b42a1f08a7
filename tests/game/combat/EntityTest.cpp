/*
 * Checks what fighters, areas, shots and texts share: life in a pool, boxes and the gaps between
 * them, flight and landing, rising numbers, and obstacles in the way. Most tests work on the
 * fixture's hero or on an area fresh from its pool, and call Pass only where time matters. The
 * last test goes through the whole table of monsters and holds the reach of their skills against
 * their boxes.
 */
#include "data/lookups/Constants.h"
#include "engine/core/BoxCollider.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/ui/RectTransform.h"
#include "game/combat/CollisionManager.h"
#include "game/combat/areas/ColliderEntity_Obstacle.h"
#include "game/combat/areas/ColliderEntity_PoisonCloud.h"
#include "game/field_pvp/PVPSystemManager.h"
#include "tests/game/combat/CombatTest.h"

namespace {

struct EntityTest : CombatTest {};

TEST_F(EntityTest, APoolHandsOutTheSameClassAgainAndTakesItBackOnce) {
  ColliderEntity& first = Spawn<ColliderEntity>();
  EXPECT_EQ(first.object().name, "ColliderEntity_10000000");
  // The handle follows one life, not the object: it turns false when the area goes back, though
  // the memory stays valid.
  const engine::Spawned<Entity> first_life = &first;
  first.Despawn();
  // Ends the same life a second time. If that put the object into the pool twice, two later spawns
  // would share it, which the checks below rule out.
  first.DespawnEntity();
  EXPECT_FALSE(first_life);

  // A free object of another class must not be handed out, even though one is waiting.
  EXPECT_NE(&Spawn<ColliderEntity_PoisonCloud>(), &first);
  EXPECT_EQ(&Spawn<ColliderEntity>(), &first);
  EXPECT_NE(&Spawn<ColliderEntity>(), &first);
  EXPECT_EQ(first.pUniqueKey(), 10000000);

  ColliderEntityManager::Instance()->DespawnAll();
  EXPECT_TRUE(ColliderEntityManager::Instance()->pEntities().empty());
  EXPECT_TRUE(ColliderEntityManager::Instance()->pColliderEntities().empty());
}

TEST_F(EntityTest, TheFirstColliderOfANameMakesItsBox) {
  Entity& entity = Spawn<ColliderEntity>();
  entity.SetPos(10, 1);
  // The spaces around the name are ignored, so both children claim the same box and the first one
  // wins.
  entity.object().AddChild(" Att ").AddComponent<engine::BoxCollider>().offset = {1, 0};
  entity.object().AddChild("Att").AddComponent<engine::BoxCollider>();
  entity.RefreshBoxes(2, 1);
  // The factor 2 applies to offset and width: the centre is 10 + 1 * 2 = 12 and the width 2, so
  // the box runs from 11 to 13. The second child, with no offset, would give 9 to 11.
  EXPECT_EQ(entity.pBoxWorld_Att(), (Box{11, 0.5f, 13, 1.5f}));
  // Without a collider of that name the box stays empty.
  EXPECT_EQ(entity.pBoxWorld_Body(), Box());
  EXPECT_FALSE(entity.object().Child(1)->IsActive());
}

TEST_F(EntityTest, BoxesTurnWithAFighterAndGapsAreBetweenBodies) {
  Monster& monster = DummyAt(4);
  hero().SetBox("Body", {-0.25f, 0, 0.5f, 1});
  monster.SetBox("Body", {-0.25f, 0, 0.5f, 1});
  // The monster faces left, so its box is mirrored and the longer side, 0.5, points to the hero.
  EXPECT_EQ(monster.pBox_Body().min_x, -0.5f);
  // The hero's front is at 2.5 and the monster's at 3.5.
  EXPECT_EQ(hero().Gap(&monster), 1);
  EXPECT_EQ(monster.Gap(&hero()), 1);
  monster.SetPos(hero().GetPosV2());
  // On the same spot the gap is 0 - 0.5 - 0.5 = -1: both fronts are subtracted, so this is not the
  // width of the overlap, which would be 0.5.
  EXPECT_EQ(hero().Gap(&monster), -1);
}

TEST_F(EntityTest, AMonsterComesBackFromThePoolWithNothingOfItsLastLife) {
  Monster& monster = MonsterAt(4);
  const int32_t attack = monster.pStatus()._att_min_phy;
  // From here on the monster gets traces of several kinds: status, flight, another shape and an
  // effect tied to it.
  monster.pStatus()._determination = true;
  monster.pStatus()._determination_phy_min = 5;
  monster.StartAirborne(3);
  monster.ChangePolymorph(true);
  const engine::Spawned<engine::SceneObject> effect =
      monster.ShowEffectNow(prefab::EffectBuff_Totem, ECharBoneType::Top, true);
  monster.Despawn();
  EXPECT_FALSE(effect);

  // If this were another object, the checks below would prove nothing, so the test stops here.
  ASSERT_EQ(&MonsterAt(4), &monster);
  Pass(kFrame);
  EXPECT_EQ(monster.pStatus()._att_min_phy, attack);
  EXPECT_FALSE(monster.pIsAirborne());
  EXPECT_FALSE(monster.pGbjPolymorph());
  EXPECT_EQ(monster.pAnimator()->skeleton().color.a, 1);
}

TEST_F(EntityTest, WhatComesBackFromAFarOffPoolStandsAtTheDepthOfItsRoom) {
  ColliderEntityManager::Instance()->object().SetPosition({9999, 9999, 9999});
  // The first round makes a new area, the second gets it back from the pool, whose holder is far
  // away. Both must end up at the room's depth.
  for (int life = 0; life < 2; ++life) {
    ColliderEntity& area = Spawn<ColliderEntity>();
    area.SetMapRoom(hero().pRoomID());
    EXPECT_EQ(area.object().LocalPosition().z, 0);
    area.Despawn();
  }
}

TEST_F(EntityTest, WhoIsThrownUpComesDownOnTheFloor) {
  hero().StartAirborne(2.25f);
  Pass(0.25f);
  EXPECT_NEAR(hero().GetPosV2().y - room().GetPos_Bottom(), 0.29f, 0.02f);
  EXPECT_TRUE(PassUntil([&] { return !hero().pIsAirborne(); }, 0.3f));
  // Landing sets him exactly on the floor; a last step that overshoots must not leave him below
  // it.
  EXPECT_EQ(hero().GetPosV2().y, room().GetPos_Bottom());
}

TEST_F(EntityTest, NormalPvpScalesDamageAndHalvesGoToTheEvenNumber) {
  hits().InitDamageProcessMode(HitManager::EDamageProcessMode::PVP_Normal);
  // Divides by the constant so that the product is one half, whatever the constant is.
  PVPSystemManager::Instance()._damage_multipler = 0.5f / Constants::PvpDamage.Get();
  hero().DamageProcess(5);
  hero().DamageProcess(7);
  // 5 becomes 2.5 and then 2, while 7 becomes 3.5 and then 4. Rounding halves up would give 3 + 4.
  EXPECT_EQ(Lost(hero()), 2 + 4);
}

TEST_F(EntityTest, TextsRiseApartFromEachOtherAndGoBackToTheirPool) {
  for (int i = 0; i < 8; ++i) {
    hero().ShowText(ECharacTextType::Mp, "123");
    Pass(i == 0 ? 0.75f : kFrame);  // the first is well on its way
  }
  std::vector<engine::Vec2> places;
  for (const Text_Effect* text : engine.FindAll<Text_Effect>())
    places.push_back(engine::RectTransform::Of(text->object())->AnchoredPosition());
  // Needed before the comparison of pairs, which would pass without checking anything if no text
  // were found.
  ASSERT_EQ(places.size(), 8u);
  for (size_t i = 0; i < places.size(); ++i)
    for (size_t j = 0; j < i; ++j) EXPECT_GE((places[i] - places[j]).Length(), 30);
  Pass(1.3f);
  EXPECT_TRUE(ShownTexts().empty());
}

TEST_F(EntityTest, EveryKindOfTextHasATemplate) {
  const engine::LogCapture log;
  const auto last = static_cast<int32_t>(ECharacTextType::Perfect);
  // Goes one past the last kind, so a value outside the enumeration is tried too and must not log
  // anything.
  for (int32_t type = 0; type <= last + 1; ++type) hero().ShowText(static_cast<ECharacTextType>(type));
  EXPECT_EQ(std::ssize(ShownTexts()), last - 2);       // critical damage looks like other damage
  EXPECT_EQ(std::ranges::count(ShownTexts(), ""), 4);  // two kinds of damage, hit points and mana
  EXPECT_EQ(log.Lines(), std::vector<std::string>());
}

TEST_F(EntityTest, ObstaclesAndWallsStopMovesAndHideEnemies) {
  Monster& monster = DummyAt(3);
  EXPECT_TRUE(CollisionManager::TestCollisionEnemy(&hero(), &room(), 1, 1, true));
  EXPECT_FALSE(CollisionManager::TestCollisionEnemy(&hero(), &room(), 0.5f, 1, true));
  // The monster is exactly 1 ahead; a range of 0.5 is too short, and direction -1 looks away from
  // it.
  EXPECT_FALSE(CollisionManager::TestCollisionEnemy(&hero(), &room(), 1, -1, true));

  auto& obstacle = Spawn<ColliderEntity_Obstacle>();
  obstacle.Init(0, FloorAt(2.5f), prefab::None);
  obstacle.SetBox("Body", {-0.125f, 0, 0.125f, 1});
  // The hero's team is not in this list, so the obstacle stands in his way and not in the
  // monster's.
  obstacle.SetPassableTeams({monster.pTeam()});
  EXPECT_FALSE(CollisionManager::TestCollisionEnemy(&hero(), &room(), 1, 1, true));
  EXPECT_TRUE(CollisionManager::TestCollisionEnemy(&hero(), &room(), 1, 1, false));

  // Takes x as a copy, which CorrectPosition changes in place, so each check starts afresh.
  const auto corrected = [&](float x, float direction, int32_t team) {
    CollisionManager::CorrectPosition(x, team, direction, &room(), {-0.25f, 0, 0.25f, 1}, true, true,
                                      EEntityType::Player);
    return x;
  };
  // The obstacle covers 2.375 to 2.625 and the body reaches 0.25 to each side: 2.375 - 0.25 =
  // 2.125 from the left, 2.625 + 0.25 = 2.875 from the right.
  EXPECT_FLOAT_EQ(corrected(2.25f, 1, hero().pTeam()), 2.125f);
  EXPECT_FLOAT_EQ(corrected(2.75f, -1, hero().pTeam()), 2.875f);
  EXPECT_FLOAT_EQ(corrected(2.25f, 1, monster.pTeam()), 2.25f);
  // At the edges of the room the body has to stay inside, not just its middle.
  EXPECT_FLOAT_EQ(corrected(-5, -1, 1), room().pLeft() + 0.25f);
  EXPECT_FLOAT_EQ(corrected(50, 1, 1), room().pRight() - 0.25f);
}

// A monster casts from as far as its skill's range. Its boxes have to reach that far, and its shots fly low enough.
TEST_F(EntityTest, EveryMonsterCanHitAHeroFromItsRange) {
  const std::set<int32_t> placed_by_their_boss = {699923, 799932, 799942,
                                                  799952, 799953, 999954};  // falls, lightning, the sandstorm
  for (const auto* row : Table_Character_Monster::_list) {
    Monster& monster = MonsterAt(4, row->_key);
    monster.PlayAnim(ECharacterAnimType::Idle, true);
    // Moves the skeleton on into its idle pose before the boxes are read.
    monster.pAnimator()->skeleton().Advance(1);
    for (const int32_t key : row->_aSkill) {
      const auto* cast = Table_Skill_Active::GetItem(key);
      if (!cast || cast->_att_type == EAttType::None || placed_by_their_boss.contains(key)) continue;
      // Leaves exactly the skill's range between the two bodies, the farthest place from which it
      // may be cast.
      hero().SetPos(monster.pBoxWorld_Body().min_x - cast->_range - hero().pBox_Body().max_x, room().GetPos_Bottom());
      // All three values must be zero. A caster that moves during its skill changes the distance,
      // so it is not judged here.
      const bool stands = std::ranges::count(cast->_ani_move, 0.0f) == 3;
      if (cast->_hit_type == EHitType::Range && stands) {
        const std::string& box = Table_Skill_HitRange::GetItem(cast->_hit_id)->_hit_collider;
        EXPECT_TRUE(monster.GetBoxWorld(box).Overlaps(hero().pBoxWorld_Def()))
            << key << " " << box << " " << cast->_range;
      } else if (cast->_hit_type == EHitType::Projectile) {
        const auto& shot = *Table_Skill_HitProjectile::GetItem(cast->_hit_id);
        Projectile& flying = *ProjectileManager::Instance()->Spawn(monster, *cast, shot, false);
        // The lower edge of the shot must not be above the hero's head, or it would fly over him.
        EXPECT_LE(flying.pBoxWorld_Att().min_y, hero().pBoxWorld_Def().max_y) << key;
        flying.Despawn();
      }
    }
    // Goes back before the next row, so the monsters do not gather in the room.
    monster.Despawn();
  }
}

}  // namespace
