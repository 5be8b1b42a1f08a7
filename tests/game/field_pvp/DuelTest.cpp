/*
 * Plays duels in their real scenes, from the first screen to the return home. League matches set
 * the hero against a copy made from the hero's own record. In friendly matches the test acts as
 * the server's room: it writes the state into NetPlayerClient, tells the listeners, and feeds in
 * messages about the opponent. Each fixture waits in its constructor until the scene is ready, so
 * the tests begin in a running league match or at the choice of characters.
 */
#include "core/GameOption.h"
#include "game/buffs/CharacterBuffs.h"
#include "game/combat/HeroStatus.h"
#include "game/combat/skills/SkillManager.h"
#include "game/dungeon/LeavingEarly.h"
#include "game/field_pvp/PVPSystemManager.h"
#include "game/field_pvp/copy/AIPlayer.h"
#include "game/field_pvp/friendly/FriendlyPVPManager.h"
#include "game/field_pvp/friendly/Player_FriendlyPVP.h"
#include "game/field_pvp/normal/PVPNormalManager.h"
#include "game/party/NetPlayerClient.h"
#include "game/party/avatars/NetPlayerManager.h"
#include "game/party/avatars/NetPlayer_FriendlyPVP.h"
#include "tests/game/field_pvp/InScene.h"
#include "ui/stages/pvp/UIPanel_PVPCharacterSelect.h"

namespace {

namespace Msg = ObserverSystem::Msg;
using enum ENetGameState;

constexpr int32_t kHpPotion = 1003;

// ---- The league. The journey `pvp` wins, loses and gives up. ----

// The hero against a copy of itself.
struct LeagueMatch : InScene {
  LeagueMatch() {
    // The match must know its rival before the scene loads, since the scene takes the copy from
    // it. Using the hero's own record makes the two equal.
    match.SetUp({}, {}, GlobalData::Instance()._selected_player);
    SceneController::LoadScene("PVPNormal");
    // Instance is null until the scene has made its manager, hence the check before IsIn.
    PassUntil([] { return PVPNormalManager::Instance() && PVPNormalManager::Instance()->IsIn(EPVPState::Game); });
    // Without this the hero could fight by itself and upset the hit points that the tests set.
    GameOption::Instance()._isAutoBattle = false;
  }
  AIPlayer& copy() const { return *match._aiplayer_for_pvp_normal; }

  PVPSystemManager& match = PVPSystemManager::Instance();
};

TEST_F(LeagueMatch, EqualsHaveEqualHitPointsAlsoAfterAPotion) {
  const int32_t most = player().pStatus().pHpMax_Calculated();
  EXPECT_EQ(copy().pStatus().pHpMax_Calculated(), most);
  const auto potions = bags().GetItemCountInInventory(kHpPotion);
  // Half the hit points leave the potion something to heal. The maximum must stay the same
  // afterwards, or the two would no longer be equals.
  player().pStatus().SetHp(most / 2);
  Tell(Msg::OnUseItem(kHpPotion));
  Settle();
  EXPECT_EQ(bags().GetItemCountInInventory(kHpPotion), potions - 1);
  EXPECT_EQ(player().pStatus().pHpMax_Calculated(), most);
}

TEST_F(LeagueMatch, APassiveSkillHelpsTheHeroAsItDoesTheRival) {
  constexpr int32_t kFinisher = 9001;
  player()._skillmanager->pQuicks()[0]->_linkedSlot =
      std::make_shared<SkillSlot>(0, std::make_shared<SkillInfo>(kFinisher));
  // The slot was changed directly, so the message has to announce it before the passive skill's
  // buff can be expected.
  Tell(Msg::OnChangedSkillQuick());
  EXPECT_TRUE(player().pBuffs().HasBuff(EBufType::Ps_Cruel));
}

TEST_F(LeagueMatch, WhenTheTimeIsUpItIsADrawThatShowsAsALoss) {
  // Leaves one second with both fighters standing. The match records a draw, while the panel shows
  // a defeat, and home opens with the league's lobby.
  match._timer = 1;
  PassUntil([&] { return IsShown("DEFEAT"); });
  UntilHome();
  EXPECT_EQ(match.GetPVPNormalResult(), PVPSystemManager::EPVPResult::Draw);
  EXPECT_EQ(GameOption::Instance()._show_force_panel_on_regionstate_play, EUIPanelType::Panel_PVPLobby);
}

TEST_F(LeagueMatch, WhoLeavesIsAskedWhetherToGiveUpOrAfterAVictoryToGoWithoutIt) {
  // Asks to leave with nothing to do afterwards, waits for the question and dismisses it by the
  // back button. The hero thereby stays in the match, which lets the test ask a second time after
  // the victory.
  const auto expect_question = [this](int32_t text) {
    LeaveRunThen([] {});
    UntilTold(text);
    engine::Start(engine.FindFirst<UIMessageBox>()->HideByBackButton());
  };
  expect_question(605 /* Give up this match? */);
  copy().pStatus().SetHp(0);
  PassUntil([&] { return IsShown("VICTORY"); });
  expect_question(260120 /* Leave without your victory? */);
}

// ---- Friendly matches. The test plays the room. ----

struct FriendlyMatch : InScene {
  FriendlyMatch() {
    // Connection, kind of room and old state are in place before the change is reported, so the
    // handler sees a step from READY_WAIT to MATCH_WAIT. The tests can then count on an open
    // choice panel.
    room._connected = true;
    room._channelType = EChannelType::Arena_1vs1;
    room._game_state = NETGAMESTATE_READY_WAIT;
    room.OnGameStateChaned_Arena1vs1(NETGAMESTATE_MATCH_WAIT);
    PassUntil([&] { return Choice() && Choice()->IsShow(); });
  }

  UIPanel_PVPCharacterSelect* Choice() { return engine.FindFirst<UIPanel_PVPCharacterSelect>(); }
  // Goes through the panel's own handlers and needs it to exist, so it belongs to the time of the
  // choice.
  void Pick(int32_t character) {
    Choice()->OnClick_Character(character);
    Choice()->OnClick_OK();
  }
  // The assignment inside the argument stores the state before the message goes out, so a listener
  // that asks the room finds the same state as in the message.
  void RoomSays(ENetGameState state) { Tell(Msg::OnChangedNetClientState(room._game_state = state)); }
  static bool IsIn(EPVPState state) { return FriendlyPVPManager::Instance()->IsIn(state); }

  NetPlayerClient& room = NetPlayerClient::Instance();
};

TEST_F(FriendlyMatch, IsFoughtAsThePickedCharacterWhenTheRoomSaysSo) {
  const auto& row = *Table_FriendlyPVP_Character::GetItem(3);
  Pick(row._key);
  UntilTold(175 /* Waiting for an opponent... */);
  // A long wait alone doesn't end the match here. With a custom room id it does, as the last test
  // shows.
  Pass(25);
  RoomSays(NETGAMESTATE_READY_TO_PLAY);
  PassUntil([] { return IsIn(EPVPState::Game); });
  auto& fighter = dynamic_cast<Player_FriendlyPVP&>(player());
  SkillQuick* button = fighter._skillmanager->pQuicks().front().get();
  EXPECT_EQ(fighter.pSkinInfo()->_key, row._skin);
  EXPECT_EQ(button->Skill()->_baseInfo->_key, row._skills[0]);

  // Pressed before the room says PLAYING, the skill must be ignored and not saved up: the fighter
  // is still idle after the start. The same press works a moment later.
  Tell(Msg::OnUseSkill(button));
  RoomSays(NETGAMESTATE_PLAYING);
  Pass(0.1);
  EXPECT_TRUE(fighter.IsIdle());
  Tell(Msg::OnUseSkill(button));
  Pass(0.1);
  EXPECT_EQ(fighter.GetCurrentStatePlayer(), EPlayerState::Skill);
  Tell(Msg::OnUseItem(kHpPotion));
  UntilTold(180 /* You can't use items in this match. */);

  fighter.SynchronizeLife(0);
  EXPECT_EQ(fighter.GetCurrentStatePlayer(), EPlayerState::Down);
  // The hero's own team is named, so the result is a victory although the hero is down. The walk
  // to the right then shows that the fighter is up again and can be steered during the result.
  Tell(Msg::OnNetClientFinish(false, fighter.pTeam()));
  EXPECT_TRUE(IsIn(EPVPState::Result) && IsShown("VICTORY"));
  const float x = fighter.GetPosV2().x;
  Tell(Msg::OnBtnRight_Down());
  Pass(3);
  EXPECT_GT(fighter.GetPosV2().x, x);
  UntilHome();
}

TEST_F(FriendlyMatch, IsWonAgainstAnOpponentWhoseLivesTheRoomCounts) {
  const auto& row = *Table_FriendlyPVP_Character::GetItem(4);
  Pick(1);
  UntilTold(175 /* Waiting for an opponent... */);
  // The finish message further down names its winners by client id, so the hero needs a known one
  // to be found among them.
  player().pClientID("me");
  // The opponent takes its height from the hero, so both stand on the same floor, and its skin and
  // skills come from the chosen row.
  const engine::ValueMap seat{{"id", 7}, {"selected_hero_id", row._key}, {"x", 3}, {"y", player().GetPosV2().y}};
  auto& rival = *NetPlayerManager::Instance()->Spawn_FriendlyPVP("rival", seat, {{"name", "Lysander"}});
  RoomSays(NETGAMESTATE_READY_TO_PLAY);
  PassUntil([] { return IsIn(EPVPState::Game); });
  RoomSays(NETGAMESTATE_PLAYING);
  Pass(0.1);
  EXPECT_TRUE(IsShown("Lysander") && rival.IsIdle() && rival.pStatus().pIsHpMax());
  EXPECT_EQ(rival.pSkinInfo()->_key, row._skin);

  const engine::ValueMap cast{{"rk", 42}, {"i", "rival"}, {"k", row._skills[0]}, {"d", -1}, {"c", false}, {"a", 1}};
  room.ParseMessage({{"list", engine::ValueList{cast}}});
  EXPECT_EQ(rival.GetCurrentStatePlayer(), EPlayerState::Skill);
  // No hit points but one life left: the opponent goes down and is idle again after 2.2.
  rival.SynchronizeHP(0);
  rival.SynchronizeLife(1);
  EXPECT_EQ(rival.GetCurrentStatePlayer(), EPlayerState::Down);
  Pass(2.2);
  EXPECT_TRUE(rival.IsIdle());
  // The life count drops to 0 before the hit points do, so this time the opponent must not get up
  // and ends in Die.
  rival.SynchronizeLife(0);
  rival.SynchronizeHP(0);
  Pass(2.2);
  EXPECT_EQ(rival.GetCurrentStatePlayer(), EPlayerState::Die);

  room.ParseMessage({{"cmd", "finish"}, {"winners", engine::ValueList{"me"}}, {"losers", engine::ValueList{"rival"}}});
  EXPECT_TRUE(IsIn(EPVPState::Result) && IsShown("VICTORY"));
  UntilHome();
}

TEST_F(FriendlyMatch, LeadsHomeWhenTheOpponentHasLeft) {
  // Arrives while the hero is still choosing, so the way home has to work before an arena exists.
  room.ParseMessage({{"cmd", "error"}, {"code", "100"}});
  UntilTold(119 /* Your opponent has left. */);
  UntilHome();
}

TEST_F(FriendlyMatch, IsCalledOffWhenTheRoomClosesDuringThePick) {
  // The same closing is told differently by its moment: text 169 during the choice, text 178 once
  // the hero is waiting for an opponent.
  RoomSays(NETGAMESTATE_CLOSED);
  UntilTold(169 /* The match was called off. */);
  UntilHome();
}

TEST_F(FriendlyMatch, IsCalledOffWhenTheLineDropsWhileTheArenaIsBuilt) {
  Pick(1);
  UntilTold(170 /* Sweeping the arena... */);
  // Just the flag changes and no message is sent, so the arena's loading has to notice the lost
  // connection by itself.
  room._connected = false;
  UntilTold(173 /* The connection to the arena was lost. */);
  UntilHome();
}

TEST_F(FriendlyMatch, IsCalledOffWhenTheRoomClosesBeforeTheOpponentComes) {
  Pick(1);
  UntilTold(175 /* Waiting for an opponent... */);
  RoomSays(NETGAMESTATE_CLOSED);
  UntilTold(178 /* The room has already closed. */);
  UntilHome();
}

TEST_F(FriendlyMatch, IsCalledOffWhenTheFriendDoesNotCome) {
  // The id marks a room made for a friend. The room then says nothing more, and the wait must end
  // on its own.
  room._custom_room_id = "supper";
  Pick(1);
  UntilTold(177 /* Your friend didn't come. */);
  UntilHome();
}

}  // namespace
