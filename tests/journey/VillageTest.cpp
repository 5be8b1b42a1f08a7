/*
 * Plays through village scenes in the real game: other players' avatars, pets, the gold box, news
 * from the world, and heroes being deleted, customized or sent travelling. A test steers the game
 * with lines of journey words, and reaches into it directly for what those words can't do: it
 * feeds packets to the parsers, changes records of the client or the local server, or calls a
 * manager. The words then wait for or check what the player would see. Each test begins with a
 * game of its own that is already in the village.
 */
#include "app/scenes/SceneController.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/hero/Player.h"
#include "game/hero/pets/PetManager.h"
#include "game/realtime/Events.h"
#include "game/realtime/Payloads.h"
#include "game/realtime/QvClient.h"
#include "game/village/RegionManager.h"
#include "game/village/SCNetPlayer.h"
#include "game/village/SCNetPlayerManager.h"
#include "journey/Journey.h"
#include "journey/Journeys.h"
#include "net/messages/Messages.h"
#include "records/Database.h"
#include "server/LocalServer.h"
#include "ui/framework/UIManager.h"
#include "ui/settings/events/UIPanel_LockPattern.h"

namespace {

// The real game, in the village. What no word of journeys can arrange is arranged here.
struct VillageTest : testing::Test {
  static constexpr int32_t kGuest = 77;

  // Runs after the members are built, so the journey is ready and every test body starts in the
  // village.
  VillageTest() { Play({"do village"}); }

  void Play(std::initializer_list<const char*> lines) {
    for (const char* line : lines) journey.Do(line);
  }
  // Goes straight to the parser without a connection, so a test decides exactly which packets
  // arrive between two frames.
  static void Receive(PacketEventEnum cmd, const google::protobuf::Message& payload) {
    Events::ParseData(MakePacket(cmd, payload));
  }

  // The own hero's description under another id and name.
  PlayerEvent::PlayerInfo Guest() {
    // The description can be had only after a channel is joined, hence the wait. Looks and level
    // stay the hero's own, which is why the guest later shows as Lv60.
    PlayerEvent::PlayerInfo guest;
    journey.Until("a channel", [&] { return QvClient::Instance()->GetPlayerInfo(guest); });
    guest.set_id(kGuest);
    guest.set_player_name("Guest");
    return guest;
  }

  // Declared before the journey, so the folders are there when the game starts and are let go only
  // after it has ended.
  const journey::FreshFolders folders;
  journey::Journey journey{"village", {.headless = true, .in_step = true}};
};

TEST_F(VillageTest, AnAvatarWalksToWhereItsPlayerStoppedAndMayComeAndGoAtAnyMoment) {
  const PlayerEvent::PlayerInfo guest = Guest();
  Receive(PacketEventEnum::PlayerEnterVillage, guest);
  // No frame passes between coming and going, so the avatar must not turn up later when its
  // dressing is done.
  Receive(PacketEventEnum::PlayerLeaveVillage, Numbers({kGuest}));  // while it is being dressed
  Play({"wait 0.2", "others 0", "unsee Guest"});
  Receive(PacketEventEnum::PlayerEnterVillage, guest);
  // The same player entering twice must still give one avatar, as the count below shows.
  Receive(PacketEventEnum::PlayerEnterVillage, guest);
  Play({"others 1", "see Lv60 Guest"});

  PlayerEvent::PlayerMove stop;
  stop.set_player_id(kGuest);
  stop.mutable_position()->set_x(1.75f);
  Receive(PacketEventEnum::PlayerMove, stop);
  const SCNetPlayer& avatar = *SCNetPlayerManager::Instance()->GetPlayer(kGuest);
  // The exact comparison is sound, as 1.75 has an exact binary form; the avatar has to end on the
  // spot, not merely near it.
  journey.Until("the guest to get there", [&] { return avatar.GetPosV2().x == 1.75f; });

  Receive(PacketEventEnum::PlayerRoomIdChanged, Numbers({kGuest, 10000, 1}));
  Receive(PacketEventEnum::PlayerMove, stop);  // of a room that it has left
  // The guest is out of sight but still counted: changing rooms hides an avatar without removing
  // it, and the late move must not show it again.
  Play({"unsee Guest", "others 1"});
}

TEST_F(VillageTest, AnAvatarThatChangesRoomsWhileTheHeroPassesADoorIsWholeAfterwards) {
  Receive(PacketEventEnum::PlayerEnterVillage, Guest());
  Play({"others 1", "use Inn"});
  SCNetPlayer& avatar = *SCNetPlayerManager::Instance()->GetPlayer(kGuest);
  const auto size = [&] { return avatar.object().LocalScale().y; };
  // Waits for the middle of the zoom, when the parent is scaled, so that the room change falls
  // into it.
  journey.Until("the street to zoom", [&] { return avatar.object().Parent()->Scale().y > 1.1f; });
  Receive(PacketEventEnum::PlayerRoomIdChanged, Numbers({kGuest, 10000, 1}));
  // Proves that the change really struck during the zoom; otherwise the last check would pass
  // without having tested anything.
  ASSERT_NE(size(), 1);
  Play({"room 1"});
  EXPECT_EQ(size(), 1);
}

TEST_F(VillageTest, APetWhoseTimeIsOverMakesWayForTheNextOrGoesHome) {
  constexpr int32_t kGone = 9101, kCat = 9102;
  DBGame_tb_player& hero = TheHero();
  hero.pets.push_back(std::make_shared<DBGame_tb_player_pet>());
  // The hero's current pet and the added record get the same id, so the game finds the pet whose
  // time is over.
  hero.pet_id = hero.pets.back()->pet_id = kGone;
  Play({"see would love to come along", "tap OK"});
  journey.Until("the cat", [&] { return hero.pet_id == kCat && PetManager::Instance()->pPlayersPet(); });

  // Now the cat's time runs out as well, and this time the invitation is declined, so no pet may
  // remain.
  for (const auto& pet : hero.pets) pet->remainsec = 0;
  Play({"see Invite it again?", "tap Cancel"});
  journey.Until("the cat to go", [] { return !PetManager::Instance()->pPlayersPet(); });
}

TEST_F(VillageTest, TheGoldBoxPaysForAFilmAndThenFillsUpAgain) {
  RegionManager::Instance()->ShowNpcDialog(EMapObjectType::RewardGoldBox);
  Play({"see Inside are 2,400 gold", "tap Panel_AskRewardWithAds/Watch", "panel Panel_LockPattern"});
  // Confirms through the panel itself; at(0) relies on the line before having waited until the
  // panel shows.
  UIManager::Instance()->GetShowingPanels<UIPanel_LockPattern>().at(0)->OnClick_Confirm();
  Play({"see pretend film", "see springs open", "tap OK", "agree"});
  // Asking the same box again must not offer the gold a second time.
  RegionManager::Instance()->ShowNpcDialog(EMapObjectType::RewardGoldBox);
  Play({"see filling up again"});
}

TEST_F(VillageTest, TheWorldTellsOfAFeatAndOfTheSameAccountSigningInElsewhere) {
  PlayerEvent::BoastItemReinforce feat;
  feat.set_type("reinforce");
  feat.set_player_name("Guest");
  feat.set_item_id(11530);
  feat.set_item_reinforce(12);
  Events::ParseWorldData(MakePacket(PacketEventEnum::WorldBoastItemReinforce, feat));
  Play({"see Guest"});

  PlayerEvent::Login login;
  login.set_account_id(TheHero().account_id);
  // The own account with another token is what makes the game take this for a sign-in from
  // elsewhere.
  login.set_login_token(-1);
  Events::ParseWorldData(MakePacket(PacketEventEnum::PlayerLogin, login));
  Play({"see signed in with this account elsewhere", "tap OK", "scene Logo"});
}

TEST_F(VillageTest, WhoDeletesEveryHeroIsAskedToMakeANewOne) {
  Play({"restart", "do gate", "panel Panel_PlayerSelect"});
  // A copy of the list, so that deleting heroes can't disturb the loop that walks over them.
  const auto heroes = GlobalData::Instance()._database->players;
  for (const auto& [id, hero] : heroes) {
    Play({"tap Delete", "tap _toggle_agree"});
    // Deleting has to be confirmed by typing the hero's own unique_id, which differs from hero to
    // hero.
    journey.Do("type _input " + hero->unique_id);
    Play({"tap Panel_PlayerDelete/Delete", "gone Panel_PlayerDelete"});
  }
  Play({"panel Panel_PlayerBuildDetail"});
}

TEST_F(VillageTest, AHeroWithoutAllItsLooksChoosesThemUntilTheServerHasHeard) {
  // One missing look is enough to bring up the choice. The gold is set to zero as well, so the
  // choice must succeed for a hero who owns none.
  journey.game().localServer()->Visit([id = OwnId()](server::World& world) {
    world.FindHero(id)->deco->deco3 = 0;
    world.FindHero(id)->gold = 0;
  });
  // The first answer is spoilt, so the panel closes and comes back; only the second OK reaches the
  // server and lets the hero into the room.
  Play({"expect error cmd", "trouble rubbish:/player/customize*1", "travel 10000", "tap Panel_PlayerCustomizing/OK",
        "gone Panel_PlayerCustomizing", "panel Panel_PlayerCustomizing", "tap Panel_PlayerCustomizing/OK", "room 0"});
  EXPECT_NE(TheHero().deco->deco3, 0);
  journey.Arrive();
}

TEST_F(VillageTest, TheHeroLeavesForAStageOrAnotherVillageAndComesBackToWhereItStood) {
  Play({"walk Bard"});
  const float x = Player::Instance()->GetPosV2().x;
  RegionManager::Instance()->EnterStage(6000, 1, {}, {});
  Play({"scene Dungeon", "run Game"});
  SceneController::LoadScene("WorldRegion");
  Play({"scene WorldRegion", "room 0"});
  EXPECT_NEAR(Player::Instance()->GetPosV2().x, x, 0.1f);

  // The assignment also yields its value, so the client's record and the request name the same
  // region before ChangeRegion is called.
  WebClientController::Player_UpdateRegion(TheHero().region = 30000);
  RegionManager::Instance()->ChangeRegion();
  Play({"room 0", "walk Grinery_HeadHouse"});
}

}  // namespace
