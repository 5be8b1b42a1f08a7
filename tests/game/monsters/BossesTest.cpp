/*
 * Takes each listed boss through its entrance, its special move, its summons and its death, and
 * then checks what single bosses do. BossArena gives the tests a hero who cannot be worn down and
 * counts the blows. The table of fights says which state and which hazards to wait for, so that
 * the same two tests serve all its rows. The last part plays as game master of a party, where a
 * guide state machine orders a move and the boss waits until the move is called on it.
 */
#include "core/EnumName.h"
#include "engine/core/Log.h"
#include "game/combat/areas/ColliderEntity_Obstacle_Totem.h"
#include "game/combat/areas/ColliderEntity_PoisonCloud.h"
#include "game/combat/areas/ColliderEntity_Pulling.h"
#include "game/combat/areas/ColliderEntity_Sandstorm.h"
#include "game/combat/areas/ColliderEntity_Trap.h"
#include "game/combat/skills/SkillInfo.h"
#include "game/dungeon/BossEntrance.h"
#include "game/monsters/bosses/hazards/Monster_GhostLady.h"
#include "game/monsters/bosses/movers/FallingBosses.h"
#include "game/monsters/bosses/movers/Monster_BigBat.h"
#include "game/monsters/bosses/movers/Monster_BigEye.h"
#include "game/monsters/bosses/movers/Monster_Chimera.h"
#include "game/monsters/bosses/movers/Monster_Fascinator.h"
#include "game/monsters/bosses/movers/Monster_Nagaraja.h"
#include "game/monsters/bosses/movers/Monster_Spider.h"
#include "tests/game/Arena.h"
#include "tests/game/monsters/GameMaster.h"

namespace {

// The arena with a hero whom nothing kills, and who counts the blows that it takes.
struct BossArena : Arena, ObserverSystem::Listener {
  using enum EMonsterState;

  BossArena() {
    // A dodged blow counts as a blow too, so the tests of timing do not depend on whether the hero
    // was lucky.
    for (const EType type : {EType::OnDamaged, EType::OnCharacterDodge})
      ObserverSystem::Handler::RegListner(this, type);
    // The health is put back each frame, so a loss can be seen only until the next frame.
    engine.On(engine::Phase::Frame, [this] { hero().pStatus()._hp = kUndying; });
  }
  void OnEvent(const ObserverSystem::Msg::Base& msg) override {
    ++blows;
    // Dodges carry no damage, so this list can be shorter than the count of blows.
    if (msg._type == EType::OnDamaged) wounds.push_back(msg.As<ObserverSystem::Msg::OnDamaged>()._damage);
  }

  // The result of the search is used unchecked, so the type must have a row in the table.
  static int32_t KeyOf(EBossType type) {
    return (*std::ranges::find(Table_Boss::_list, type, &Table_Boss::Values::_boss_type))->_key;
  }
  // Spawns it as a run does, and leaves it waiting.
  template <class Boss = BossMonster>
  Boss& Spawn(EBossType type) {
    const DungeonInfo::MonsterInfo info{._tableInfo = Table_Character_Monster::GetItem(KeyOf(type)), ._level = 40};
    const auto spawned = monsters().Spawn(info, 0, 1, 1, 2, true);
    // Spawning runs over several frames, and the result may be read only once it is done.
    PassUntil([&] { return spawned.Done(); });
    // The cast to a reference throws when the boss is of another class than the test asked for.
    return dynamic_cast<Boss&>(*spawned.Result().value());
  }
  bool PassUntilIn(const Monster& boss, EMonsterState state, float seconds = 30) {
    return PassUntil([&] { return boss.GetCurrentStateId() == state; }, seconds);
  }
  // Tries a blow of one point and puts the health back, so asking changes no health: 500 falls to
  // 499, the exchange returns 499 and restores 500, and 499 < 500 means hit. A boss whose box lies
  // wholly above the room is not struck at all and so counts as out of reach.
  bool CanBeHit(Monster& boss) {
    const int32_t hp = boss.pStatus()._hp;
    if (boss.pBoxWorld_Def().min_y < room().pUp()) boss.Damage(1);
    return std::exchange(boss.pStatus()._hp, hp) < hp;
  }
  static MonsterManager& monsters() { return *MonsterManager::Instance(); }

  static constexpr int32_t kUndying = 1'000'000;
  int32_t blows = 0;
  std::vector<int32_t> wounds;
};

// ---- Each boss, from its entrance to its death ----

template <class... Areas>
bool AreThere() {
  // Each type needs at least one area of its own kind. With no types the fold over && is true, so
  // AreThere<> is met at once and serves as the default for bosses without hazards.
  const auto& all = ColliderEntityManager::Instance()->pColliderEntities();
  return (std::ranges::any_of(all, [](const auto& area) { return dynamic_cast<Areas*>(area.get()) != nullptr; }) &&
          ...);
}

// What sets one boss's fight apart from the usual: the state of its special move, whether that
// move puts it out of reach, and the hazards it must bring forth. A row names only what differs
// from these defaults.
struct Fight {
  EBossType type;
  EMonsterState move = EMonsterState::Skill;
  bool is_untouchable = false;  // at some time of its move
  bool (*has_hazards)() = AreThere<>;
};
// Supplies the names of the parameterized tests, so each must be unique and fit for a test name.
void PrintTo(const Fight& fight, std::ostream* out) { *out << EnumName(fight.type); }

const Fight kFights[] = {
    {EBossType::BigRat},
    {EBossType::Spider, EMonsterState::Spider_Disappear, true},
    {EBossType::BigBat, EMonsterState::BigBat_Jump, true},
    {EBossType::KoboldWarrior},
    {EBossType::Fascinator, EMonsterState::Fascinator_Blink, true},
    {EBossType::BigEye, EMonsterState::BigEye_Warp, true},
    {EBossType::BigMouth},
    {EBossType::Observer, EMonsterState::Observer_FallAtt, true},
    {EBossType::Assassin, EMonsterState::Assassin_FallAtt, true},
    {EBossType::Nagaraja, EMonsterState::Nagaraja_Disappear, true},
    {EBossType::BigJelly},
    {EBossType::GiantRat},
    {.type = EBossType::GoblinShaman, .has_hazards = AreThere<ColliderEntity_Obstacle_Totem>},
    {EBossType::Chimera, EMonsterState::Chimera_Jump},
    {EBossType::Creationist, EMonsterState::Move, false,
     AreThere<ColliderEntity_TrapFire, ColliderEntity_PoisonCloud_2>},
    {EBossType::BigGolem},
    {EBossType::Vanguard},
    {EBossType::MedianArmy},
    {EBossType::RearTroop},
    {.type = EBossType::MiraBlood, .has_hazards = AreThere<ColliderEntity_Sandstorm>},
    {EBossType::Librarian},
    {EBossType::GhostLady, EMonsterState::GhostLady_Warp, true},
    {EBossType::PumaKnight},
    {EBossType::SkeletonKing},
    {.type = EBossType::DarkKnightKing, .has_hazards = AreThere<ColliderEntity_BlackHole>},
};

struct BossFightTest : BossArena, testing::WithParamInterface<Fight> {};

TEST_P(BossFightTest, ItEntersMakesItsMoveSummonsAndTakesAllWithIt) {
  const Fight& fight = GetParam();
  // Set up before the boss is spawned, so that complaints from loading it are caught as well.
  const engine::LogCapture log;
  const engine::Spawned<BossMonster> boss = &Spawn(fight.type);
  Pass(1);
  // The spider has a waiting state of its own; the others share the common one.
  EXPECT_EQ(boss->GetCurrentStateId(), fight.type == EBossType::Spider ? Spider_Waiting : Waiting);
  EXPECT_EQ(boss->pStatus()._level, 1);

  const auto entrance = hero().StartRoutine(CoEnterBoss({}, fight.type));
  // The entrance holds the hero in Waiting. The test sees that state first, because the later
  // check that it is over would otherwise prove nothing.
  ASSERT_TRUE(PassUntil([&] { return hero().GetCurrentStatePlayer() == EPlayerState::Waiting; }));
  ASSERT_TRUE(PassUntil([&] { return entrance.Done(); }));
  EXPECT_NE(hero().GetCurrentStatePlayer(), EPlayerState::Waiting);
  // The point is raised a little above the feet, so that it does not lie exactly on the floor
  // line.
  EXPECT_TRUE(room().Contains(boss->X(), boss->GetPosV2().y + 0.1f));

  ASSERT_TRUE(PassUntilIn(*boss, fight.move));
  if (fight.is_untouchable) {
    // The boss may start its move within reach, so it gets two seconds to leave it. It must still
    // be in that move when the blow fails, and must come out of it afterwards.
    EXPECT_TRUE(PassUntil([&] { return !CanBeHit(*boss); }, 2));
    EXPECT_EQ(boss->GetCurrentStateId(), fight.move);
    EXPECT_TRUE(PassUntil([&] { return boss->GetCurrentStateId() != fight.move; }));
  }
  EXPECT_TRUE(PassUntil([&] { return CanBeHit(*boss); }, 1));
  // The boss itself is on the list, so more than one means that it has summoned somebody.
  EXPECT_TRUE(PassUntil([&] { return monsters().pMonsters().size() > 1; }, 20));
  EXPECT_TRUE(PassUntil(fight.has_hazards, 60));

  // Put there by the test and not summoned by the boss, yet it has to die along with it.
  const engine::Spawned<Monster> bystander = &MonsterAt(6);
  boss->Kill(true);
  EXPECT_TRUE(bystander->IsDied());
  Pass(0.4f);
  // The kill stops the clock at first, then lets it creep, and has it back at full speed by the
  // end.
  EXPECT_EQ(engine.clock.time_scale, 0);
  Pass(0.3f);
  EXPECT_NEAR(engine.clock.time_scale, 0.16f, 0.05f);
  Pass(3);
  EXPECT_EQ(engine.clock.time_scale, 1);
  EXPECT_TRUE(PassUntil([&] { return monsters().pMonsters().empty(); }));
  EXPECT_EQ(monsters().pKillInfos_Boss().size(), 1u);
  for (const char* complaint : {"not found", "FSM ERROR", "has no", "There is no"})
    EXPECT_FALSE(log.Contains(complaint)) << testing::PrintToString(log.Lines());
}

// The room empties, and the second meeting goes as the first.
TEST_P(BossFightTest, WhoIsLeftAliveWaitsAsAtFirst) {
  const Fight& fight = GetParam();
  BossMonster& boss = Spawn(fight.type);
  Pass(1);
  // Read from the boss, not assumed, since the spider waits in another state than the rest.
  const EMonsterState waiting = boss.GetCurrentStateId();
  const engine::Vec2 place = boss.GetPosV2();
  for (int32_t meeting = 1; meeting <= 2; ++meeting) {
    SCOPED_TRACE(meeting);
    const auto entrance = hero().StartRoutine(CoEnterBoss({}, fight.type));
    ASSERT_TRUE(PassUntil([&] { return entrance.Done(); }));
    ASSERT_TRUE(PassUntilIn(boss, fight.move));
    ASSERT_TRUE(PassUntil([] { return monsters().pMonsters().size() > 1; }, 20));
    ASSERT_TRUE(PassUntil(fight.has_hazards, 60));

    // No time passes before the next check, so the summons must be gone as soon as the message is
    // out.
    ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnBossRoomExit());
    EXPECT_EQ(monsters().pMonsters().size(), 1u);
    // Twenty seconds give leftover routines the chance to move the boss, summon again or lay new
    // hazards.
    Pass(20);
    EXPECT_EQ(boss.GetCurrentStateId(), waiting);
    EXPECT_EQ(boss.GetPosV2(), place);
    EXPECT_EQ(monsters().pMonsters().size(), 1u);
    EXPECT_TRUE(ColliderEntityManager::Instance()->pColliderEntities().empty());
  }
}

INSTANTIATE_TEST_SUITE_P(Bosses, BossFightTest, testing::ValuesIn(kFights), testing::PrintToStringParamName());

// ---- What single ones do ----

struct BossTest : BossArena {};

TEST_F(BossTest, HazardsGoWithTheirBoss) {
  for (const Fight& fight : kFights) {
    // Comparing with the default predicate skips the bosses that have no hazards to leave behind.
    if (fight.has_hazards == AreThere<>) continue;
    SCOPED_TRACE(EnumName(fight.type));
    BossMonster& boss = Spawn(fight.type);
    boss.PutAt(3);
    // Starting the AI directly skips the entrance, which does not matter here.
    boss.StartAI();
    ASSERT_TRUE(PassUntil(fight.has_hazards, 60));
    boss.Kill(true);
    // Despawning right after the kill cuts the death short. The pause that the kill put on the
    // clock has to be lifted all the same, or the game would stand still for good.
    boss.Despawn();
    EXPECT_FALSE(TimeScaler::Instance()->GetIsPause(TimeScaler::EPauseOwnerType::BossKill));
    Pass(1.2f);  // storms die down
    EXPECT_TRUE(ColliderEntityManager::Instance()->pColliderEntities().empty());
  }
}

TEST_F(BossTest, TheFightStandsStillWhileTheHeroLiesDead) {
  for (const EBossType type : {EBossType::Spider, EBossType::BigJelly, EBossType::Creationist, EBossType::MiraBlood}) {
    SCOPED_TRACE(EnumName(type));
    Spawn(type).StartAI();
    Pass(3);
    hero().Kill(true);
    // This is a reference, so its size is always the present one; the counts on the next line are
    // the ones fixed at the hero's death.
    const auto& areas = ColliderEntityManager::Instance()->pColliderEntities();
    const size_t foes = monsters().pMonsters().size(), hazards = areas.size();
    Pass(60);
    EXPECT_EQ(monsters().pMonsters().size(), foes);
    // Hazards may run out while the hero lies there, but no new ones may join them.
    EXPECT_LE(areas.size(), hazards);
    // The arena already refills the health, so only the state has to change for the fight to go
    // on.
    hero().ChangeStateIdle(true);
    EXPECT_TRUE(PassUntil([&] { return monsters().pMonsters().size() > foes; }, 20));
    // Without this, the monsters of one boss would count among the foes of the next.
    monsters().Clear();
    Pass(2);
  }
}

TEST_F(BossTest, ThoseWhoFallComeDownOnTheHero) {
  struct Case {
    EBossType type;
    EMonsterState move;
    // Bosses with 0 must land exactly on the hero's x, apart from rounding; the others may come
    // down a little beside it.
    float off;  // from the hero, at most
  };
  for (const auto& [type, move, off] :
       {Case{EBossType::BigBat, BigBat_Jump, 0}, Case{EBossType::Observer, Observer_FallAtt, 0},
        Case{EBossType::Assassin, Assassin_FallAtt, 0.2f}, Case{EBossType::Chimera, Chimera_Jump, 0.3f}}) {
    SCOPED_TRACE(EnumName(type));
    // The last boss may have pushed the hero or left debuffs on it; each case has to start from x
    // 2 in the same condition.
    hero().pBuffs().Remove_Debuffs();
    hero().ChangeStateWaiting();
    hero().SetPos(2, room().GetPos_Bottom());
    auto& boss = Spawn<TimedBoss>(type);
    boss.PutAt(6);
    boss.pFsm().ChangeState(Chase);
    ASSERT_TRUE(PassUntilIn(boss, move, 1));
    // Blows from before the move do not count. None may fall in its first second, and one has to
    // fall within the two seconds after that.
    blows = 0;
    Pass(1);
    EXPECT_EQ(blows, 0) << "there is no time to see it coming";
    EXPECT_TRUE(PassUntil([&] { return blows > 0; }, 2));
    EXPECT_NEAR(boss.X(), 2, off + 0.001f);
    EXPECT_EQ(boss.GetPosV2().y, room().GetPos_Bottom());
    EXPECT_TRUE(PassUntilIn(boss, Chase, 2));
    // The move may not use up the time of the fight: fewer than five seconds of it may be gone.
    EXPECT_GT(boss.pRemainFightingTime(), boss.pFightingTime() - 5);
    monsters().Clear();
    Pass(2);
  }
}

TEST_F(BossTest, AChimeraThatIsStoppedInTheAirFalls) {
  auto& chimera = Spawn<Monster_Chimera>(EBossType::Chimera);
  chimera.PutAt(4);
  // The jump aims far beyond the left wall, so the last check also shows that the body is kept
  // inside the room.
  chimera.DoJump(-1, -20);
  ASSERT_TRUE(PassUntil([&] { return chimera.GetPosV2().y > room().GetPos_Bottom() + 1.1f; }));
  // Waiting breaks off the jump in mid-air, and the chimera must still reach the floor exactly
  // instead of hanging there.
  chimera.ChangeStateWaiting();
  EXPECT_TRUE(PassUntil([&] { return chimera.GetPosV2().y == room().GetPos_Bottom(); }, 2));
  EXPECT_GE(chimera.pBoxWorld_Body().min_x, room().pLeft());
}

TEST_F(BossTest, LightningStrikesOnlyWhereItFalls) {
  auto& eel = Spawn<Monster_Nagaraja>(EBossType::Nagaraja);
  // A strike at 3.2 misses the hero, while one at 2.1 is close enough. The second must leave at
  // least half a second of warning and then hit exactly once.
  eel.DoLightning_2(2, 3.2f, room().GetPos_Bottom());
  Pass(2);
  EXPECT_EQ(blows, 0);
  eel.DoLightning_2(2, 2.1f, room().GetPos_Bottom());
  Pass(0.5f);
  EXPECT_EQ(blows, 0) << "there is no time to step aside";
  Pass(1);
  EXPECT_EQ(blows, 1);
}

TEST_F(BossTest, TheGhostLadyDrainsOnceASecondAndStandsStillWithoutSpeed) {
  auto& lady = Spawn<Monster_GhostLady>(EBossType::GhostLady);
  // Set before the AI starts, so that she has no speed from her first state on.
  lady.pStatus()._move_speed = 0;
  lady.PutAt(2);
  HeroStatus& status = *hero().pHeroStatus();
  lady.StartAI();
  EXPECT_EQ(lady.GetCurrentStateId(), Idle);
  // No frame passes between StartAI and this check, so the first drain is still visible before the
  // arena refills the health.
  EXPECT_LT(status._hp, kUndying);
  EXPECT_FALSE(status.pIsMpMax());

  const auto is_hurt = [&] { return status._hp < kUndying; };
  // Lets the arena refill the health, so that the first drain is not taken for a later one.
  Pass(0.1f);
  lady.Warp(1, 2);
  // From the start of the warp no drain may show for 3.8 seconds.
  EXPECT_FALSE(PassUntil(is_hurt, 3.8f));
}

TEST_F(BossTest, MiraBloodStrikesAStunnedHeroAgain) {
  BossMonster& mira = Spawn(EBossType::MiraBlood);
  mira.PutAt(6);
  hero().pBuffs().Add({}, EBufType::Stun, {1, 3}, &mira);
  mira.DoSkill(mira._skills[0]->_baseInfo->_key, -1);
  // The wait ends when the second skill is used or when she leaves the Skill state. The next line
  // tells the two apart: the second blow has to follow without a break in that state.
  EXPECT_TRUE(PassUntil([&] { return mira._skills[1]->_curCoolTime == 0 || mira.GetCurrentStateId() != Skill; }));
  EXPECT_EQ(mira.GetCurrentStateId(), Skill);
  EXPECT_TRUE(PassUntilIn(mira, Chase));
  EXPECT_FALSE(hero().pBuffs().HasBuff(EBufType::Stun));
}

TEST_F(BossTest, EveryFifthBlowOfThePumaKnightIsCritical) {
  // Both rates are raised so that the blows land and their damage is large enough to compare.
  DungeonInfo::Instance()._monPowerRate = DungeonInfo::Instance()._monAccuracyRate = 100;
  BossMonster& puma = Spawn(EBossType::PumaKnight);
  puma.PutAt(2.5f);
  // Fixes the random draws, so that a larger wound can come only from the count of blows.
  engine.random.Script({0.99});  // nothing happens by chance
  for (int32_t blow = 0; blow < 10; ++blow) {
    puma.DoSkill(puma._skills[0]->_baseInfo->_key, -1);
    ASSERT_TRUE(PassUntilIn(puma, Chase));
  }
  ASSERT_EQ(wounds.size(), 10u);
  // Blows 4 and 9, counted from zero, must wound more than the first one, and the other eight must
  // not.
  for (size_t i = 0; i < wounds.size(); ++i) EXPECT_EQ(wounds[i] > wounds[0], i % 5 == 4) << i;
}

TEST_F(BossTest, TheBigRatRunsAway) {
  const engine::Spawned<BossMonster> rat = &Spawn(EBossType::BigRat);
  rat->Kill(true);
  // It counts as gone from the moment of the kill, although its body is still running through the
  // room.
  EXPECT_TRUE(rat->IsGone());
  // The handle turns empty once the rat is removed, and testing it first keeps the wait from
  // reading a rat that is no longer there. The next line makes sure that the rat got past the
  // right edge before it vanished.
  ASSERT_TRUE(PassUntil([&] { return !rat || rat->X() > room().pRight() + 1.4f; }));
  EXPECT_TRUE(rat);
  EXPECT_TRUE(PassUntil([&] { return !rat; }, 0.2f));
}

TEST_F(BossTest, ASummonedColossusFightsAtOnceAndDiesAlone) {
  const auto spawned = monsters().Spawn(MonsterManager::kRaidBossKey, 1, 0, 5, 1, true, {});
  ASSERT_TRUE(PassUntil([&] { return spawned.Done(); }));
  Monster& colossus = *spawned.Result().value();
  EXPECT_NEAR(colossus.GetPosV2().x, 5, 0.1f);
  // It reaches a skill without an entrance and without StartAI.
  EXPECT_TRUE(PassUntilIn(colossus, Skill));
  const Monster& bystander = MonsterAt(6);
  colossus.Kill(true);
  EXPECT_FALSE(bystander.IsDied());
  // Unlike the death of a stage's boss, this one must not stop the clock.
  EXPECT_FALSE(TimeScaler::Instance()->GetIsPause(TimeScaler::EPauseOwnerType::BossKill));
}

// ---- In a party ----

struct BossGuideTest : BossArena {
  using Guide = EMonsterGuideState;

  BossGuideTest() { BecomeGameMaster(record().id); }

  // Watches the guide only; the main state machine can be in quite another state at the time.
  bool PassUntilGuideIn(Monster& boss, Guide state) {
    return PassUntil([&] { return boss.pFsmGuide().GetCurrentStateID() == state; }, 15);
  }

  // Its move is due at once. The guide orders it, `play` stands in for the room, and the guide goes on afterwards.
  template <class Boss>
  void Order(EBossType type, Guide order, EMonsterState move, const std::function<void(Boss&)>& play,
             Guide next = Guide::Chase) {
    SCOPED_TRACE(EnumName(type));
    Boss& boss = Spawn<Boss>(type);
    boss.PutAt(6);
    // Idle starts the boss thinking without an entrance, just as in a fight that is under way.
    boss.pFsm().ChangeState(EMonsterState::Idle);
    ASSERT_TRUE(PassUntilGuideIn(boss, order));
    Pass(0.5f);
    EXPECT_EQ(boss.GetCurrentStateId(), EMonsterState::Idle) << "it has not waited for the room";
    play(boss);
    // The call has to change the main state at once; no frame passes in between.
    EXPECT_EQ(boss.GetCurrentStateId(), move);
    EXPECT_TRUE(PassUntilGuideIn(boss, next));
    monsters().Clear();
  }
};

TEST_F(BossGuideTest, TheGameMasterOrdersAMoveAndWaitsUntilItIsPlayed) {
  Order<Monster_BigBat>(EBossType::BigBat, Guide::BigBat_FaillingAtt, BigBat_Jump, &Monster_BigBat::Jump);
  Order<Monster_Chimera>(EBossType::Chimera, Guide::Chimera_Jump, Chimera_Jump, [](auto& boss) { boss.DoJump(-1, 5); });
  Order<Monster_Nagaraja>(EBossType::Nagaraja, Guide::Nagaraja_Disappear, Nagaraja_Disappear,
                          &Monster_Nagaraja::Disappear);
  Order<Monster_Fascinator>(EBossType::Fascinator, Guide::Fascinator_Blink, Fascinator_Blink,
                            [](auto& boss) { boss.Blink(5, -1); });
  Order<Monster_BigEye>(EBossType::BigEye, Guide::BigEye_Warp, BigEye_Warp, [](auto& boss) { boss.Warp(5); });
  // The two falling bosses have their guide wait for the main state next, where the others go
  // straight on to chasing or moving.
  Order<FallingBoss>(
      EBossType::Assassin, Guide::Assassin_FallAtt, Assassin_FallAtt, [](auto& boss) { boss.FallAtt(5, -1); },
      Guide::WaitingMainState);
  Order<FallingBoss>(
      EBossType::Observer, Guide::Observer_FallAtt, Observer_FallAtt, [](auto& boss) { boss.FallAtt(5, -1); },
      Guide::WaitingMainState);
  Order<Monster_GhostLady>(
      EBossType::GhostLady, Guide::GhostLady_Warp, GhostLady_Warp, [](auto& boss) { boss.Warp(1, 5); }, Guide::Move);
}

TEST_F(BossGuideTest, TheSpiderAndTheCreationistOnlyMoveAsTheRoomSays) {
  auto& spider = Spawn<Monster_Spider>(EBossType::Spider);
  BossMonster& doctor = Spawn(EBossType::Creationist);
  const float x = doctor.X();
  Pass(1);
  spider.StartAI();
  doctor.StartAI();
  EXPECT_TRUE(PassUntilGuideIn(doctor, Guide::Move));
  EXPECT_TRUE(PassUntilGuideIn(spider, Guide::Spider_Disappear));
  // The guide has already ordered the disappearance, but the body is still in its former state,
  // since nobody has called the move.
  EXPECT_EQ(spider.GetCurrentStateId(), Spider_Appear);
  // The guide of the Creationist is in Move, yet the body has not stirred without word from the
  // room.
  EXPECT_EQ(doctor.X(), x);

  spider.Disappear();
  EXPECT_TRUE(PassUntilGuideIn(spider, Guide::Spider_Appear));
  spider.Appear(true, 5);
  // Appear puts the spider on its place at once, without waiting for an animation.
  EXPECT_EQ(spider.GetPosV2(), (engine::Vec2{5, room().GetPos_Bottom()}));
}

}  // namespace
