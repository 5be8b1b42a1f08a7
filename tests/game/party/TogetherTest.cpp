/*
 * Makes the same calls on a hero and a monster while the hero is game master of a room, while
 * somebody else is, and after the room is left, and checks which of them take effect or are
 * decided in this client.
 */
#include "game/buffs/CharacterBuffs.h"
#include "game/party/Together.h"
#include "tests/game/Arena.h"
#include "tests/game/monsters/GameMaster.h"

namespace {

struct TogetherTest : Arena {
  // Does one of each to the hero, and gives what has come of it here.
  std::tuple<int32_t, int32_t, bool> Suffer() {
    HeroStatus& status = *hero().pHeroStatus();
    status.MaxHp();
    // Health starts full and mp at 0, so the tuple reads as pure change: 5 hurt and 2 healed give
    // -3.
    status.SetMp(0);
    Together::Hurt(hero(), 5, {ECharacTextType::PlayerDamage});
    Together::GiveHp(hero(), 2);
    Together::GiveMp(hero(), 3);
    Together::AddBuff(hero(), EBufType::Bf_Invincibility, {10}, hero());
    return {status._hp - status.pHpMax_Calculated(), status._mp, hero().pBuffs().HasBuff(EBufType::Bf_Invincibility)};
  }
};

TEST_F(TogetherTest, TheRoomDoesWhatIsDoneHereAlone) {
  BecomeGameMaster(record().id);
  EXPECT_EQ(Suffer(), std::tuple(0, 0, false));
  NetPlayerClient::Instance().OnRoomLeaved();
  EXPECT_EQ(Suffer(), std::tuple(-3, 3, true));
}

TEST_F(TogetherTest, EachHeroIsItsOwnClientsAndTheMonstersAreTheGameMasters) {
  Monster& monster = MonsterAt(4);
  EXPECT_TRUE(Together::DecidesHere() && Together::DecidesFor(monster) && !Together::IsGameMaster());
  // With 0 for the id the master is somebody else.
  BecomeGameMaster(0);
  EXPECT_FALSE(Together::DecidesHere() || Together::DecidesFor(monster));
  EXPECT_TRUE(Together::DecidesFor(hero()));
}

}  // namespace
