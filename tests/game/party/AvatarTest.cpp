/*
 * Drives the avatar of another party member through spawning, walking, skills, control effects,
 * doors and warps, and checks where it ends up. Most tests act on `maren`, either by calling her
 * methods or by writing `_synchronizeInfo`, which holds a direction, a place and a speed as her
 * player would report them. Movement and loading need frames, so an action is usually followed by
 * Pass, PassWhile or PassUntil before its result is checked. Tests that change a table row through
 * const_cast put the old value back themselves.
 */
#include "engine/skeleton/SkeletonRenderer.h"
#include "engine/ui/Text.h"
#include "game/party/avatars/NetPlayerInfo.h"
#include "game/party/avatars/NetPlayer_FriendlyPVP.h"
#include "game/spare/NetPlayerFollower.h"
#include "tests/game/party/InParty.h"
#include "ui/hud/UIPlayerName.h"

namespace {

using State = EPlayerState;
using RoomAvatar = InParty;

TEST_F(RoomAvatar, ComesOnceAndLeavesNothingOnWhoIsUsedAgain) {
  EXPECT_TRUE(maren->IsIdle() && maren->pStatus().pIsHpMax() && Shows("_index_1"));
  EXPECT_EQ(avatars().GetNetPlayer(2), maren);
  // A client name can be in the room once: the new id 3 does not make this a different member.
  EXPECT_FALSE(avatars().Spawn(MemberNamed("maren", 3), 1));

  NetPlayer& corin = Bring(MemberNamed("corin", 3));
  corin.ChangeStateDie();
  // Corin is dead, so each draw must give Maren. One draw could do so by luck, hence five.
  for (int draw = 0; draw < 5; ++draw) EXPECT_EQ(avatars().GetNetPlayer_Random_InAlive(), maren);
  maren->EnterPortal();
  Pass(1.1f);
  EXPECT_EQ(maren->object().LocalScale().x, 0);
  avatars().Despawn("maren");
  avatars().DespawnAll();
  EXPECT_FALSE(avatars().GetNetPlayer_Random_InAlive());

  // Each comes back in the other's body.
  EXPECT_EQ(&Bring(MemberNamed("corin", 3)), maren);
  // Bodies are handed out in the order in which they were given back: Maren's was freed first and
  // went to Corin. From here on the pointer `maren` is Corin's avatar.
  EXPECT_EQ(&Bring(MemberNamed("maren", 2)), &corin);
  EXPECT_EQ(avatars().pEntities().size(), 2u);
  // The portal had shrunk this body to 0, so spawning has to restore its scale.
  EXPECT_EQ(maren->object().LocalScale().x, 1);
  EXPECT_EQ(maren->object().GetComponentsInChildren<NetPlayerInfo>(true).size(), 1u);
}

TEST_F(RoomAvatar, WhoLeavesWhileItIsDressedStaysAway) {
  NetPlayerClient::Member member = MemberNamed("wend", 4);
  member._skin = 2003;
  NetPlayer& wend = *avatars().Spawn(member, 1);
  // Spawn is used without Bring, which would wait for Entered. No frame has passed yet, so the
  // skin is still on its way when the avatar leaves, and the second that follows gives a late
  // arrival time to show up.
  wend.Despawn();
  Pass(1);
  EXPECT_FALSE(wend.pNetPlayerInfo() || wend.pAnimator() || wend.IsIdle());
}

TEST_F(RoomAvatar, HasABuffForEachPointOfItsPerks) {
  const int32_t dexterity = maren->pHeroStatus()->pDexTot();
  // The entry with key -5 must not keep the four points of perk 101 from counting. Setting 101 to
  // 0 later takes back exactly what they gave.
  maren->SetPerks({{101, 4}, {-5, 1}});
  EXPECT_GT(maren->pHeroStatus()->pDexTot(), dexterity);
  maren->ChangePerk(101, 0);
  EXPECT_EQ(maren->pHeroStatus()->pDexTot(), dexterity);
}

TEST_F(RoomAvatar, WalksFasterWhenItIsBehind) {
  // Each case is the gap to the reported place, the reported speed and the speed expected. A gap
  // of 1 turns 1.2 into 1.7, a gap of 3 gives no more than 2, and an avatar that is 1 ahead slows
  // from 0.2 to 0.1 but does not turn round.
  const std::tuple<float, float, float> cases[] = {{1, 1.2f, 1.7f}, {3, 1.2f, 2}, {-1, 0.2f, 0.1f}};
  for (const auto& [behind, reported, expected] : cases) {
    maren->_synchronizeInfo = {1, x() + behind, reported};
    // The first frame lets the new report take hold, and only the second is measured.
    Pass(kFrame);
    const float before = x();
    Pass(kFrame);
    EXPECT_NEAR((x() - before) / kFrame, expected, 0.03f) << behind;
  }
  // With direction 0 she still walks to the reported place. It lies to her left, so she ends up
  // facing -1.
  maren->_synchronizeInfo = {0, 3, 1};
  PassWhile(State::Walk);
  EXPECT_NEAR(x(), 3, 0.1f);
  EXPECT_EQ(maren->GetDirection(), -1);

  maren->ChangeStateWaiting();
  maren->_synchronizeInfo._x = 5;
  Pass(0.5f);
  EXPECT_TRUE(maren->IsWaiting());
}

TEST_F(RoomAvatar, HasTheHitPointsThatTheRoomTells) {
  const int32_t most = maren->pStatus()._hp;
  maren->Damage(10);
  // A blow does not touch an avatar's hit points. They change through SynchronizeHP, with what the
  // room reports.
  EXPECT_EQ(maren->pStatus()._hp, most);
  // At 30% the first sign shows, at 1 point only the second, at 0 neither. The 0 has to come last,
  // because it kills her and the lines after the loop need her dead.
  const std::tuple<int32_t, bool, bool> bands[] = {{most * 3 / 10, true, false}, {1, false, true}, {0, false, false}};
  for (const auto& [hp, is_half, is_quarter] : bands) {
    maren->SynchronizeHP(hp);
    Pass(kFrame);
    EXPECT_EQ(std::pair(Shows("_hp_50"), Shows("_hp_25")), std::pair(is_half, is_quarter)) << hp;
  }
  // Neither a push nor a skill may bring a dead avatar out of its state; a revival does.
  maren->Knockback(1, 1);
  maren->DoSkill(kFireSkill, 1, false, 1);
  EXPECT_EQ(state(), State::Die);
  maren->DoReviveByReviveScroll();
  EXPECT_TRUE(maren->IsIdle() && maren->pBuffs().HasBuff(EBufType::Bf_Invincibility));
}

TEST_F(RoomAvatar, WalksToItsPlaceAndCastsWithoutStriking) {
  Monster& pudding = MonsterAt(4.2f);
  // The skill has to wait until she has walked from 4 to 4.5. She then turns to -1, which puts the
  // pudding at 4.2 right in front of her, and still it loses nothing.
  maren->_synchronizeInfo._x = 4.5f;
  maren->DoSkill(kFireSkill, -1, false, 1);
  EXPECT_TRUE(PassUntil([&] { return maren->CurAnimType() == ECharacterAnimType::Skill; }));
  EXPECT_FLOAT_EQ(x(), 4.5f);
  EXPECT_EQ(maren->GetDirection(), -1);
  PassWhile(State::Skill);
  EXPECT_TRUE(pudding.pStatus().pIsHpMax());

  // A key without a skill leaves her idle, and a last argument of 0 must not keep a real skill
  // from ending.
  maren->DoSkill(-7, 1, false, 1);
  EXPECT_TRUE(maren->IsIdle());
  maren->DoSkill(kFireSkill, 1, false, 0);
  PassWhile(State::Skill);
}

TEST_F(RoomAvatar, DashesUnseenToTheWallAndBack) {
  auto& row = const_cast<Table_Skill_Active::Values&>(*Table_Skill_Active::GetItem(1));
  // `row` refers to the shared table, so a full copy is kept for the end. The checks in between
  // are EXPECTs, which go on after a failure, so the row is restored even then.
  const auto as_it_was = row;
  row._self_buf[1] = EBufType::Acrobatics;
  // Far more than the room has to offer, so the wall cuts the dash short.
  row._self1_p[0] = 20;
  maren->DoSkill(1, 1, false, 1);
  EXPECT_EQ(state(), State::Acrobatics);
  Pass(0.7f);
  EXPECT_NEAR(maren->pBoxWorld_Body().max_x, room().pRight(), 0.01f);
  EXPECT_TRUE(maren->pBuffs().HasBuff(EBufType::Bf_Disappear));
  PassWhile(State::Acrobatics);
  EXPECT_FLOAT_EQ(x(), 4);
  EXPECT_FALSE(maren->pBuffs().HasBuff(EBufType::Bf_Disappear));
  row = as_it_was;
}

TEST_F(RoomAvatar, IsPushedThrownPulledAndHeld) {
  maren->Knockback(0.72f, 1);
  PassWhile(State::Knockback);
  EXPECT_NEAR(x(), 4.72f, 0.02f);

  maren->Airborne({2, 3}, 0.5f, -1);
  PassWhile(State::Airborne);
  EXPECT_LT(x(), 4);
  EXPECT_TRUE(maren->pStatus().pIsHpMax());

  maren->Grab(0.3f, engine::Ease::Linear, 1, {5, room().GetPos_Bottom()});
  // She is still being pulled when the horror is added, and passes from Grab straight into
  // ControlCC.
  Monster& terror = MonsterAt(6);
  maren->pBuffs().Add({}, EBufType::Horror, {1, 60}, &terror);
  PassWhile(State::Grab);
  // Even in horror she follows the report: from 5, where the pull left her, one second at speed 1
  // to the left makes 4.
  maren->_synchronizeInfo = {-1, 0, 1};
  Pass(1);
  EXPECT_NEAR(x(), 4, 0.05f);
  // The horror ends with the monster that caused it.
  terror.Kill(false);
  PassWhile(State::ControlCC);
}

TEST_F(RoomAvatar, AsAChickenGoesWhereItsPlayerReports) {
  maren->pBuffs().Add({}, EBufType::Polymorph, {1, 60}, &MonsterAt(6));
  ASSERT_TRUE(PassUntil([&] { return maren->pAnimatorPolymorph() != nullptr; }));
  // One second at speed 0.5 to the left takes her from 4 to 3.5, and the chicken is mirrored to
  // face that way.
  maren->_synchronizeInfo = {-1, 0, 0.5f};
  Pass(1);
  EXPECT_NEAR(x(), 3.5f, 0.05f);
  EXPECT_EQ(maren->pAnimatorPolymorph()->skeleton().scale.x, -1);
  maren->pBuffs().Remove_WithType(EBufType::Polymorph);
  PassWhile(State::ControlCC);
}

TEST_F(RoomAvatar, TakesItsSkinOffAndOnAgain) {
  NetPlayerClient::Member member = MemberNamed("wend", 4);
  member._skin = 2003;
  NetPlayer& wend = Bring(member);
  const auto* skin = wend.pSkinInfo();
  for (const bool hidden : {true, false}) {
    wend.SetHideSkinAndHelm(hidden, hidden);
    Pass(0.5f);
    EXPECT_TRUE(wend.pHideSkin() == hidden && wend.pHideHelm() == hidden && wend.pSkinInfo() == skin);
    // The animator can be gone for a while as she is dressed anew, so it is tested before IsIdle.
    EXPECT_TRUE(PassUntil([&] { return wend.pAnimator() && wend.IsIdle(); }));
  }
}

TEST_F(RoomAvatar, ChatsInABubble) {
  // The braces must reach the bubble as typed and not be taken for a placeholder.
  maren->ShowPartyChatMessage("Maren", "Mind the {0} step");
  EXPECT_TRUE(PassUntil([&] {
    return std::ranges::any_of(engine.FindAll<engine::Text>(),
                               [](const auto& text) { return text->GetText() == "Mind the {0} step"; });
  }));
}

TEST_F(RoomAvatar, JumpsThroughADoorAndArrivesAlsoWhenItIsStopped) {
  Door& door = DoorToNewRoom(kStairs, 3);
  auto& way = const_cast<EDoorMoveType&>(door.pTableInfo()->_door_move_type);
  const EDoorMoveType as_it_was = std::exchange(way, EDoorMoveType::Jump);
  maren->DoDoor(&door);
  // DoDoor has already read the way of moving, so the table can be put back before any frame
  // passes.
  way = as_it_was;
  Pass(0.2f);
  EXPECT_EQ(maren->CurAnimType(), ECharacterAnimType::JumpUp);
  // Stopping her in mid-jump must not leave her between rooms: she is set down at cell 3 of room
  // 1.
  maren->ChangeStateWaiting();
  EXPECT_EQ(maren->pRoomID(), 1);
  EXPECT_FLOAT_EQ(maren->GetPosV2().y, Map::Instance()->GetPos(1, 3).y);
}

TEST_F(RoomAvatar, PassesDoorsWhileTimeStandsStill) {
  const std::tuple<int32_t, int32_t> doors[] = {{kPlainDoor, 0}, {kStairs, 0}, {kPlainDoor, 1}};
  for (const auto& [key, depth] : doors) {
    Door& door = DoorToNewRoom(key, 3, depth);
    maren->SetMapRoom(0);
    maren->SetPos(4, room().GetPos_Bottom());
    const engine::Vec2 cell = Map::Instance()->GetPos(door.pLinkedRoomID(), 3);
    // Taken before DoDoor moves her. A room at depth 0 is entered 0.18 beside its cell, while for
    // one at depth 1 she changes room at once and keeps her position.
    const engine::Vec2 end = depth == 0 ? cell + engine::Vec2{0.18f, 0} : maren->GetPosV2();
    // The passage has to run on time that ignores the scale, or PassWhile would never see the Door
    // state end.
    engine.clock.time_scale = 0;
    maren->DoDoor(&door);
    if (depth == 0) PassWhile(State::Door);
    engine.clock.time_scale = 1;
    EXPECT_EQ(maren->pRoomID(), door.pLinkedRoomID());
    EXPECT_NEAR((maren->GetPosV2() - end).Length(), 0, 0.001f) << key;
    EXPECT_EQ(maren->pAnimator()->skeleton().color, engine::Color());
  }
}

TEST_F(RoomAvatar, DiesAfterAWarpAndStaysWhereNoRoomIs) {
  Door& door = DoorToNewRoom(kPlainDoor, 3);
  // There is no room 9, so both the door and the warp must leave her where she is.
  door.pLinkedRoomID(9);
  maren->DoDoor(&door);
  maren->DoWarp(9, 1, 1);
  EXPECT_TRUE(maren->IsIdle() && maren->pRoomID() == 0 && x() == 4);

  maren->DoWarp(1, 2, 2);
  // Death during a warp waits for its end: she arrives in room 1 first and dies there.
  maren->SynchronizeHP(0);
  PassWhile(State::Warp);
  EXPECT_TRUE(state() == State::Die && maren->pRoomID() == 1 && x() == 2);
}

TEST_F(RoomAvatar, InAVillageHasANameAndOpensRealPortals) {
  maren->InitForVillage("<b>Maren", false, true, "Supper Club");
  EXPECT_FALSE(maren->pNetPlayerInfo());
  EXPECT_TRUE(engine.FindFirst<UIPlayerName>());
  // In a village this call opens a portal object in the scene, even with false.
  maren->ShowPortalIcon(false);
  EXPECT_TRUE(PassUntil([&] { return engine.FindFirst<PortalObject>() != nullptr; }));
}

TEST_F(RoomAvatar, IsWatchedByTheFollower) {
  const auto view_x = [] { return CameraManager::Instance()->object().Position().x; };
  auto& light = hero().object().AddChild("Light").AddComponent<engine::Light>();
  auto& follower = engine.Create("Follower").AddComponent<NetPlayerFollower>();
  follower.StartFollow();
  Pass(0.6f);
  EXPECT_FLOAT_EQ(view_x(), 4);
  EXPECT_FALSE(light.IsEnabled());
  follower.StopFollow();
  // She is pushed away after the follower has stopped, so a camera that stays at 4 has really let
  // go of her.
  maren->Knockback(1, 1);
  Pass(0.5f);
  EXPECT_FLOAT_EQ(view_x(), 4);
  EXPECT_TRUE(light.IsEnabled());
}

TEST_F(RoomAvatar, AnOpponentNeedsACharacterAndHasOneMark) {
  EXPECT_FALSE(avatars().Spawn_FriendlyPVP("rival", {{"selected_hero_id", 99}}, {}));
  for (int match = 0; match < 2; ++match) {
    // The id may come as text, and an x that is no number must not prevent the spawn. The second
    // round checks that a rival who returns does not gain a second mark.
    auto& rival = *avatars().Spawn_FriendlyPVP("rival", {{"selected_hero_id", "1"}, {"x", "far"}}, {});
    while (!rival.Entered().Done()) engine.Advance(0);
    EXPECT_EQ(rival.object().GetComponentsInChildren<NetPlayerInfo_FriendlyPVP>(true).size(), 1u);
    avatars().Despawn("rival");
  }
}

TEST_F(RoomAvatar, AnOpponentsMarkVanishesForItsDash) {
  auto& rival = *avatars().Spawn_FriendlyPVP("rival", {{"selected_hero_id", 1}, {"x", 3}}, {});
  while (!rival.Entered().Done()) engine.Advance(0);
  const engine::SceneObject& mark = *rival._netPlayerInfoPVP->object().FindDeep("_container");
  auto& first_buff = const_cast<EBufType&>(Table_Skill_Active::GetItem(1)->_self_buf[0]);
  const EBufType as_it_was = std::exchange(first_buff, EBufType::Acrobatics);
  rival.DoSkill(1, 1, false, 1);
  // The skill has taken up its buffs by now, so the row is restored before the checks.
  first_buff = as_it_was;
  EXPECT_FALSE(mark.IsActive());
  EXPECT_TRUE(PassUntil([&] { return rival.IsIdle() && mark.IsActive(); }));
}

}  // namespace
