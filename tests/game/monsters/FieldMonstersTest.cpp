/*
 * Drives monsters of the open field through messages, as a server would, and checks that they do
 * nothing of their own accord. The tests build messages by hand and give them to the region's
 * manager, which finds the monster by its id. The last test looks at the opposite role, the game
 * master of a party, whose guide decides but whose monster still waits for the skill to be played.
 */
#include "game/combat/skills/SkillInfo.h"
#include "game/monsters/RegionMonsterManager.h"
#include "game/monsters/field/NetMonster.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "tests/game/Arena.h"
#include "tests/game/monsters/GameMaster.h"

namespace {

struct FieldMonstersTest : Arena {
  static constexpr int32_t kId = 7;

  // Goes the whole way through the message, so the monster is filed under its id. The lookup at
  // the end is dereferenced, so the spawn has to be complete when the call returns.
  NetMonster& Arrive(float x, int32_t id = kId) {
    PlayerEvent::Monster told;
    told.set_id(id);
    told.set_monster_id(kPudding);
    told.set_hp(500);
    told.set_x(x);
    field.Spawn(told);
    return *field.GetMonster(id);
  }
  void OrderMove(float x) {
    PlayerEvent::MonsterMove move;
    move.set_id(kId);
    move.set_x(x);
    field.Move(move);
  }

  RegionMonsterManager& field = engine.Create("Field").AddComponent<RegionMonsterManager>();
};

TEST_F(FieldMonstersTest, ItWalksCastsAndStrikesOnlyAsItIsTold) {
  NetMonster& monster = Arrive(3);
  // The health named in the message also becomes the maximum.
  EXPECT_EQ(monster.pStatus()._hp_max, 500);
  Pass(3);
  EXPECT_EQ(monster.GetPosV2().x, 3) << "it has no will of its own";
  OrderMove(2.35f);
  ASSERT_TRUE(PassUntil([&] { return monster.GetCurrentStateId() == EMonsterState::Idle; }));
  EXPECT_NEAR(monster.GetPosV2().x, 2.35f, 0.02f);

  const int32_t skill_key = monster._skills[0]->_baseInfo->_key;
  PlayerEvent::MonsterSkill skill;
  skill.set_id(kId);
  skill.set_target(record().id);
  skill.set_skill_id(skill_key);
  field.Skill(skill);
  EXPECT_EQ(monster.GetCurrentStateId(), EMonsterState::Skill);
  Pass(3);
  // Playing the skill harms nobody; the wounds come in a message of their own.
  EXPECT_TRUE(hero().pStatus().pIsHpMax());

  PlayerEvent::HitInfos blows;
  // The hit with the unknown skill -5 is passed over and must not stop the valid one after it, so
  // one record remains.
  for (const int32_t key : {-5, skill_key}) {
    PlayerEvent::HitInfo& hit = *blows.add_hits();
    hit.set_caster_id(kId);
    hit.set_target_id(record().id);
    hit.set_skill_id(key);
  }
  field.AttackToPlayer(blows);
  EXPECT_EQ(hits().CountRecords(), 1u);
}

TEST_F(FieldMonstersTest, ItDiesOnlyByTheServersWordAndThenTakesNoOrders) {
  NetMonster& monster = Arrive(5);
  Pass(1.2f);
  // Far more than its 500 health, and still without effect, as is the push that follows.
  monster.Damage(9999);
  monster.Knockback(1, 1);
  EXPECT_EQ(monster.GetCurrentStateId(), EMonsterState::Idle);
  field.Killed(kId);
  // This order comes too late; it must not call the dying monster back to life or keep it from
  // being removed.
  OrderMove(1);
  EXPECT_TRUE(PassUntil([&] { return !field.GetMonster(kId); }));
}

TEST_F(FieldMonstersTest, ARepeatedIdTakesThePlaceOfADyingMonster) {
  Arrive(5);
  field.Killed(kId);
  const NetMonster& newer = Arrive(4);
  // Long enough for the first monster to finish dying. Its removal must not take the entry of the
  // newcomer, which has the same id.
  Pass(5);
  EXPECT_EQ(field.GetMonster(kId), &newer);
  EXPECT_EQ(field.FindEntity(kId), &newer);
  EXPECT_EQ(room().pMonsters().size(), 1u);
}

TEST_F(FieldMonstersTest, ThoseWhoComeBackInAnotherOrderAllStay) {
  constexpr int32_t kOther = kId + 1;
  for (const int32_t id : {kId, kOther}) Arrive(5, id);
  for (const int32_t id : {kId, kOther}) field.Killed(id);
  ASSERT_TRUE(PassUntil([&] { return field.pEntities().empty(); }));
  // Both ids come back in reverse order, so a reused monster may now get the id that the other one
  // had before.
  for (const int32_t id : {kOther, kId}) Arrive(5, id);
  EXPECT_EQ(field.pEntities().size(), 2u);
}

// ---- In a party ----

struct MonsterGuideTest : Arena {};

TEST_F(MonsterGuideTest, TheGameMasterDecidesAndTheMonsterOnlyPlaysWhatComesBack) {
  BecomeGameMaster(record().id);
  ASSERT_TRUE(NetPlayerClient::pIsNetPlaying());

  Monster& monster = MonsterAt(2.35f);
  monster.pFsm().ChangeState(EMonsterState::Idle);
  ASSERT_TRUE(PassUntil([&] { return monster.pFsmGuide().GetCurrentStateID() == EMonsterGuideState::Skill; }));
  // The guide has chosen the skill, but the body does not cast it until DoSkill is called.
  EXPECT_EQ(monster.GetCurrentStateId(), EMonsterState::Idle);
  monster.DoSkill(monster._skills[0]->_baseInfo->_key, -1);
  // The guide now waits for the cast to end before it decides again and returns to the chase.
  EXPECT_EQ(monster.pFsmGuide().GetCurrentStateID(), EMonsterGuideState::WaitingMainState);
  EXPECT_TRUE(PassUntil([&] { return monster.pFsmGuide().GetCurrentStateID() == EMonsterGuideState::Chase; }));
}

}  // namespace
