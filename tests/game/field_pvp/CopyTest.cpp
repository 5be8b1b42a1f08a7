/*
 * Spawns computer-played copies of a rival's record beside the hero and checks how they are built,
 * fight, suffer and fall, then how a match between the two is scored. AIPlayerManager hands out
 * the copies and is ticked on each frame, so a copy acts while the tests let time pass. Place
 * brings a spawned copy into the room before a test uses it. The last two tests drive
 * PVPSystemManager, which needs SetUp with the rival before it can count time, spawn the copy or
 * name a winner.
 */
#include "data/lookups/Constants.h"
#include "data/lookups/Skills.h"
#include "game/field_pvp/AIPlayerManager.h"
#include "game/field_pvp/PVPSystemManager.h"
#include "game/field_pvp/copy/AIPlayer.h"
#include "records/Guild.h"
#include "tables/Buff.h"
#include "tests/game/hero/HeroTest.h"

namespace {

using Outcome = PVPSystemManager::EPVPResult;

// The hero, who does nothing and hardly dodges, and the record of a rival with a sword.
struct Copy : HeroTest {
  static constexpr int32_t kRival = 77;

  Copy() {
    engine.On(engine::Phase::Frame, [this] { copies.Tick(); });
    status()._dod_chance = status()._dex = status()._luk = 0;
    // The large reserve keeps the hero alive under long attacks. MaxHp must follow it, because
    // several tests take a drop below full hit points as proof of a blow.
    status()._add_hp = 1'000'000;
    status().MaxHp();
  }

  static std::shared_ptr<DBGame_tb_player> MakeRival(int32_t id) {
    auto made = MakeNewHero(id, "Wren", EClass::Knight);
    auto& hand = *made->equipment.begin()->second;
    hand.item_id = kSword;
    hand.item_options = std::make_shared<DBGame_tb_item_option>(R"({"att_min_phy": 900, "att_max_phy": 900})");
    // Empties the rival's first set of quick slots. The test of the heroes' skills puts its own
    // skill into a button instead.
    std::ranges::fill(made->skill_quickslot.front()->slots, 0);
    return made;
  }
  // Room and position are set before Entered runs, and the frames that finish it advance the clock
  // by 0, so the copy starts at the wanted spot without game time having passed. The pointer is
  // dereferenced, so it must not come from a refused Spawn.
  AIPlayer& Place(AIPlayer* copy, float at) {
    copy->SetMapRoom(0);
    copy->SetPos(at, room().GetPos_Bottom());
    while (!copy->Entered().Done()) engine.Advance(0);
    return *copy;
  }
  AIPlayer& CopyAt(float at, bool enemy = true) { return Place(copies.Spawn(rival, enemy), at); }
  bool PassUntilIn(const AIPlayer& copy, EPlayerState wanted) {
    return PassUntil([&] { return copy.GetCurrentStateID() == wanted; });
  }

  AIPlayerManager& copies = engine.Create("Copies").AddComponent<AIPlayerManager>();
  std::shared_ptr<DBGame_tb_player> rival = MakeRival(kRival);
};

TEST_F(Copy, IsBuiltFromTheRecordOnceAndMayBeUsedAgain) {
  const Table_Perk::Values& perk = **Table_Perk::_list.begin();
  auto learned = std::make_shared<DBGame_tb_player_perk>();
  learned->perk_id = perk._key;
  learned->point = 1;
  rival->perks.Set(perk._key, learned);
  // No skin is expected under this id, and the copy must then wear the same one as the hero.
  rival->skin_id = 999'999;

  AIPlayer& copy = CopyAt(5);
  EXPECT_EQ(copy.pHeroStatus()->_name, "Wren");
  EXPECT_GT(copy.pStatus().pAttMinPhy_Calculated(), 100);
  EXPECT_TRUE(copy.pStatus().pIsHpMax());
  EXPECT_TRUE(copy.pBuffs().HasBuff(perk._buf));
  EXPECT_EQ(copy.pSkinInfo(), hero().pSkinInfo());
  EXPECT_EQ(copy.pStatus()._reduce_CC, Constants::PvpCrowdControlReduction.Get());
  // A second spawn under an id still in play yields null, which is why tests despawn the rival
  // before they spawn it again.
  EXPECT_EQ(copies.Spawn(rival, true), nullptr);

  copies.Despawn(kRival);
  EXPECT_TRUE(room().pAIPlayers().empty());
  // The despawned object comes back for another rival, at the same address. What the first record
  // gave it, here the perk's buff, must be gone.
  EXPECT_EQ(&Place(copies.Spawn(MakeRival(kRival + 1), true), 5), &copy);
  EXPECT_FALSE(copy.pBuffs().HasBuff(perk._buf));
  EXPECT_EQ(copies.GetAIPlayer(kRival), nullptr);
}

TEST_F(Copy, HasTheSpeedOfItsGuildWhileThatSkillLasts) {
  auto speed = std::make_shared<DBGame_tb_guild_skill>();
  speed->skill_id = 4;
  speed->skill_level = 3;
  rival->guild_info = std::make_shared<DBGame_GuildInfo>();
  rival->guild_info->guild->id = 1;
  rival->guild_info->member_me = std::make_shared<DBGame_tb_guild_member>();
  rival->guild_info->member_me->grade = 1;
  rival->guild_info->skills = {speed};
  const float plain = CopyAt(5).pStatus().pMoveSpeed_Calculated();
  copies.Despawn(kRival);
  // The record shares this skill object, so the change reaches the rival. The copy has to be
  // spawned anew to show it, since its figures come from the record at spawning.
  speed->remain_sec = 600;
  EXPECT_GT(CopyAt(5).pStatus().pMoveSpeed_Calculated(), plain);
}

TEST_F(Copy, AnEnemyHuntsTheHeroUntilThatIsDead) {
  AIPlayer& copy = CopyAt(5);
  EXPECT_TRUE(PassUntil([&] { return !status().pIsHpMax(); }));
  EXPECT_LT(copy.GetPosV2().x, 3);
  hero().Kill(false);
  ASSERT_TRUE(PassUntilIn(copy, EPlayerState::Idle));
  // Starts listening once the copy is idle, so that casts from the fight before don't count.
  const Heard casts{EType::OnPlayerSkill};
  Pass(2);
  EXPECT_TRUE(casts.empty());
}

TEST_F(Copy, AnAllyKeepsNearAndStrikesNobody) {
  AIPlayer& copy = CopyAt(6, false);
  EXPECT_TRUE(PassUntilIn(copy, EPlayerState::FollowPlayer));
  EXPECT_TRUE(PassUntilIn(copy, EPlayerState::PatrolAroundPlayer));
  Pass(5);
  EXPECT_NEAR(copy.GetPosV2().x, x(), 1.5f);
  EXPECT_TRUE(status().pIsHpMax());
}

TEST_F(Copy, NeitherWalksInShacklesNorCastsInSilence) {
  AIPlayer& copy = CopyAt(5);
  copy.pBuffs().Add({}, EBufType::Restraint, {1, 2}, &hero());
  // The copy must not have moved at all by now. The later Pass(5) outlasts the shackles but not
  // the silence, so the copy comes closer and still casts nothing.
  Pass(1);
  EXPECT_EQ(copy.GetPosV2().x, 5);
  copy.pBuffs().Add({}, EBufType::Silence, {1, 100}, &hero());
  const Heard casts{EType::OnPlayerSkill};
  Pass(5);
  EXPECT_LT(copy.GetPosV2().x, 3);
  EXPECT_TRUE(casts.empty());
}

TEST_F(Copy, CastsEverySkillOfHeroesAndIsItselfAgainAfterwards) {
  AIPlayer& copy = CopyAt(3);
  // The loop hands this one copy skills of both knights and wizards, so its class is widened to
  // fit them.
  copy.pHeroStatus()->_class = static_cast<int32_t>(EClass::All);
  SkillQuick& button = *copy._skillmanager->pQuicks().front();
  for (const EClass hero_class : {EClass::Knight, EClass::Wizard}) {
    for (const auto* row : LearnableSkills(hero_class)) {
      const auto skill = std::make_shared<SkillInfo>(row->_key);
      // Leaves out skills without an active part and those whose range type is the zero value.
      if (!skill->_activeInfo || skill->_activeInfo->_range_type == ERangeType{}) continue;
      SCOPED_TRACE(row->_key);
      // Clears what the last skill left behind and puts both fighters half a unit apart again, so
      // that each skill starts from the same scene.
      ColliderEntityManager::Instance()->DespawnAll();
      hero().SetPos(3.5f, room().GetPos_Bottom());
      copy.SetPos(4, room().GetPos_Bottom());
      button._linkedSlot = std::make_shared<SkillSlot>(0, skill);
      // A running cooldown proves the cast. The copy must then return to Idle before the button
      // gets its next skill.
      ASSERT_TRUE(PassUntil([&] { return skill->_remainTime > 0; }));
      ASSERT_TRUE(PassUntilIn(copy, EPlayerState::Idle));
      EXPECT_FALSE(copy.pBuffs().HasBuff(EBufType::Bf_Disappear));
    }
  }
}

TEST_F(Copy, IsThrownAboutLikeAHeroUntilItFalls) {
  AIPlayer& copy = CopyAt(5);
  copy.Knockback(0.72f, 1);
  // The stun arrives during the push and must not cut it short: the copy first covers the whole
  // 0.72, from 5 to 5.72, and goes into ControlCC afterwards.
  copy.pBuffs().Add({}, EBufType::Stun, {1, 1}, &hero());
  EXPECT_EQ(copy.GetCurrentStateID(), EPlayerState::Knockback);
  ASSERT_TRUE(PassUntilIn(copy, EPlayerState::ControlCC));
  EXPECT_FLOAT_EQ(copy.GetPosV2().x, 5.72f);
  ASSERT_TRUE(PassUntilIn(copy, EPlayerState::Idle));

  copy.pBuffs().Add({}, EBufType::Bf_Invincibility, {0.1f}, &copy);
  copy.Damage(5);
  EXPECT_TRUE(copy.pStatus().pIsHpMax());
  copy.Airborne({0, 3}, 1, 1);
  EXPECT_TRUE(PassUntilIn(copy, EPlayerState::Die));
  copy.Knockback(1, 1);
  EXPECT_EQ(copy.GetCurrentStateID(), EPlayerState::Die);
  EXPECT_EQ(copies.GetNetPlayer_Random_InAlive(), nullptr);
  AIPlayer& other = Place(copies.Spawn(MakeRival(kRival + 1), true), 6);
  // The fallen copy is still spawned but doesn't count as alive, so the random choice has a single
  // candidate.
  EXPECT_EQ(copies.GetNetPlayer_Random_InAlive(), &other);
}

// ---- The rules of a match ----

TEST_F(Copy, BlowsHurtMoreEverySevenSeconds) {
  PVPSystemManager& match = PVPSystemManager::Instance();
  match.SetUp({}, {}, rival);
  EXPECT_EQ(match._damage_multipler, 4);
  // From 98 on, the factor follows (110 - t) / 11 at multiples of 7 and holds in between. So 98
  // gives 12/11, 92 still gives 12/11, 91 gives 19/11, 77 gives 33/11 = 3 and 0 gives 110/11 = 10.
  const std::map<float, float> steps{{98, 12 / 11.0f}, {92, 12 / 11.0f}, {91, 19 / 11.0f}, {77, 3}, {0, 10}};
  while (match._timer > 0) {
    match.ProcessTimer();
    // The lookup compares floats exactly, so the timer has to land on whole numbers. As the check
    // follows the countdown, the value at 0 is still tested.
    if (!steps.contains(match._timer)) continue;
    EXPECT_FLOAT_EQ(match._damage_multipler, steps.at(match._timer));
  }
}

TEST_F(Copy, OnlyWhoStandsAloneHasWon) {
  PVPSystemManager& match = PVPSystemManager::Instance();
  match.SetUp({}, {}, rival);
  AIPlayer& copy = Place(match.SpawnAI_ForPVPNormal(), 5);
  EXPECT_FALSE(match.IsPVPNormalFinish());
  // With time left, whoever has hit points wins, and two fallen fighters draw. The last case shows
  // that running out of time is a draw even at 99 against 1.
  const std::tuple<int32_t, int32_t, float, Outcome> cases[] = {
      {1, 0, 50, Outcome::Win}, {0, 1, 50, Outcome::Lose}, {0, 0, 50, Outcome::Draw}, {99, 1, 0, Outcome::Draw}};
  for (const auto& [own_hp, copys_hp, seconds_left, outcome] : cases) {
    status().SetHp(own_hp);
    copy.pStatus().SetHp(copys_hp);
    match._timer = seconds_left;
    EXPECT_TRUE(match.IsPVPNormalFinish());
    match.CalculatePVPNormalResult();
    EXPECT_EQ(match.GetPVPNormalResult(), outcome);
  }
  match.Reset();
  EXPECT_EQ(match.GetPVPNormalResult(), Outcome::None);
  EXPECT_TRUE(copies.pAiPlayers().empty());
}

}  // namespace
