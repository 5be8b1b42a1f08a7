/*
 * Checks the fighter of a friendly match on its own, without a scene or an opponent. The fixture
 * takes away the hero that HeroTest made and puts a fighter in its place, built from the first row
 * of the character table. The helpers of HeroTest then read the fighter's state.
 */
#include "game/field_pvp/friendly/FriendlyPVPInfo.h"
#include "game/field_pvp/friendly/Player_FriendlyPVP.h"
#include "game/party/NetPlayerClient.h"
#include "tests/game/hero/HeroTest.h"

namespace {

struct FriendlyFighter : HeroTest {
  FriendlyFighter() {
    hero().Despawn();
    hero().object().Destroy(true);
    FriendlyPVPInfo::Instance().Init(1, row._key);
    fighter = &engine.Create("Fighter").AddComponent<Player_FriendlyPVP>();
    fighter->Init(1, EEntityType::Player);
    fighter->SetMapRoom(0);
    fighter->SetPos(2, room().GetPos_Bottom());
  }

  // Set before the constructor's body runs, which already uses it. The table must have at least
  // one row.
  const Table_FriendlyPVP_Character::Values& row = **Table_FriendlyPVP_Character::_list.begin();
  Player_FriendlyPVP* fighter = nullptr;
};

TEST_F(FriendlyFighter, WalksBeforeTheMatchAndCastsOnlyInIt) {
  EXPECT_EQ(fighter->pSkinInfo()->_key, row._skin);
  EXPECT_GT(status()._hp, row._hp);
  fighter->ChangeMoveType(EMoveType::Right);
  Pass(0.2f);
  EXPECT_GT(x(), 2);
  fighter->ChangeMoveType(EMoveType::None);
  fighter->DoSkill(PutOnButton(0, 1001));
  Pass(0.2f);
  EXPECT_EQ(state(), EPlayerState::Idle);
  // DoSkill is not called again: the cast asked for before the match begins within one frame of
  // play.
  NetPlayerClient::Instance()._game_state = ENetGameState::NETGAMESTATE_PLAYING;
  Pass(kFrame);
  EXPECT_EQ(state(), EPlayerState::Skill);
}

TEST_F(FriendlyFighter, GetsUpWhileItHasLivesAndThenStaysDown) {
  // With a life left, the fighter lies for about two seconds: still down after 1.9, up after 2.1.
  // With none left, the next fall ends in Die.
  fighter->_life = 1;
  fighter->SynchronizeHP(0);
  fighter->SynchronizeLife(0);
  Pass(1.9f);
  EXPECT_EQ(state(), EPlayerState::Down);
  Pass(0.2f);
  EXPECT_EQ(state(), EPlayerState::Idle);
  fighter->SynchronizeHP(0);
  Pass(3);
  EXPECT_EQ(state(), EPlayerState::Die);
}

}  // namespace
