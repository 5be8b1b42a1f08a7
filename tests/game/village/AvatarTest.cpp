/*
 * Checks how the village shows other players: how they walk, leave and return, and what their
 * perks and chat lines lead to. The tests build the network messages themselves and hand them to
 * the region manager. They then look for the effect in the player manager, the pet manager or a
 * listener for chat events.
 */
#include "engine/text/Markup.h"
#include "game/hero/pets/PetManager.h"
#include "game/village/RegionManager.h"
#include "game/village/SCNetPlayer.h"
#include "game/village/SCNetPlayerManager.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "tables/Buff.h"
#include "tests/game/Arena.h"

namespace {

// The village's manager in a plain room. It is never started, so nobody logs in.
struct Avatars : Arena {
  static constexpr int32_t kVisitor = 77, kPet = 9101;

  Avatars() {
    if (!PetManager::Instance()) engine.Create("Pets").AddComponent<PetManager>();
    village.SetEnabled(false);
  }

  // Sends a player with level, equipment and pet, then lets 0.2 seconds pass so that his avatar
  // can be set up before a test looks at it.
  SCNetPlayer& Arrive(int32_t id, float x) {
    PlayerEvent::PlayerInfo info;
    info.set_id(id);
    info.set_player_name("Wren");
    info.set_pet_id(kPet);
    info.mutable_position()->set_x(x);
    info.mutable_status()->set_level(3);
    info.add_equips()->mutable_item_info()->set_key(1000010);
    village.AddVillagePlayer(info);
    Pass(0.2f);
    return *avatars.GetPlayer(id);
  }

  // Moves kVisitor whatever the test, so he must have arrived. The position is the one his own
  // game reports.
  void Move(EMoveType way, float x) {
    PlayerEvent::PlayerMove move;
    move.set_player_id(kVisitor);
    move.set_move_type(static_cast<int32_t>(way));
    move.mutable_position()->set_x(x);
    village.MovePlayer(move, 0);
  }

  // Members are made in this order and before the constructor's body, so the player manager exists
  // when the region manager is created, and the latter is disabled before a frame has passed.
  SCNetPlayerManager& avatars = engine.Create("NetPlayers").AddComponent<SCNetPlayerManager>();
  RegionManager& village = engine.Create("RegionManager").AddComponent<RegionManager>();
};

TEST_F(Avatars, WalkWhileTheirPlayerDoesAndThenToWhereHeStopped) {
  SCNetPlayer& visitor = Arrive(kVisitor, 3);
  ASSERT_TRUE(visitor.pAnimator());
  Move(EMoveType::Left, 3);
  Pass(0.5f);
  EXPECT_LT(visitor.GetPosV2().x, 3);

  // A stop names the place where the player really stands. The avatar has walked left of 3
  // meanwhile, so it has to walk back to 4 before it may idle.
  Move(EMoveType::None, 4);
  EXPECT_TRUE(PassUntil([&] { return visitor.CurAnimType() == ECharacterAnimType::Idle; }));
  EXPECT_FLOAT_EQ(visitor.GetPosV2().x, 4);

  // A position that is not a number would stay in every sum made from it, so it must not reach the
  // avatar.
  Move(EMoveType::None, NAN);
  Pass(1);
  EXPECT_TRUE(std::isfinite(visitor.GetPosV2().x));
}

TEST_F(Avatars, LeaveWithTheirPetAndMayComeBackInAnyOrder) {
  Arrive(kVisitor, 3);
  Arrive(kVisitor + 1, 4);
  village.RemoveVillagePlayer(kVisitor);
  EXPECT_FALSE(avatars.Exist(kVisitor));
  // The remaining pet belongs to the second visitor; the first one's has left with him.
  EXPECT_EQ(PetManager::Instance()->pPets().size(), 1u);

  village.ClearVillagePlayers();
  // They return in the opposite order to their first arrival.
  Arrive(kVisitor + 1, 4);
  EXPECT_TRUE(Arrive(kVisitor, 3).pAnimator());
  EXPECT_EQ(avatars.pEntities().size(), 2u);
}

TEST_F(Avatars, APerkGivesNoMoreBuffsThanItHasPoints) {
  SCNetPlayer& visitor = Arrive(kVisitor, 3);
  const size_t before = visitor.pBuffs().pBuffs().size();
  const Table_Perk::Values& perk = **Table_Perk::_list.begin();
  // Asks for far more points than the perk has, then for -1. The first must stop at the perk's
  // maximum, the second must take away exactly the buffs that were added.
  visitor.ChangePerk(perk._key, INT32_MAX, true);
  EXPECT_LE(visitor.pBuffs().pBuffs().size(), before + perk._max_point);
  visitor.ChangePerk(perk._key, -1, true);
  EXPECT_EQ(visitor.pBuffs().pBuffs().size(), before);
}

TEST_F(Avatars, AHistoryThatComesAgainAddsOnlyWhatIsNew) {
  struct Log : ObserverSystem::Listener {
    void OnEvent(const ObserverSystem::Msg::Base&) override { ++lines; }
    int lines = 0;
  } log;
  ObserverSystem::Handler::RegListner(&log, EType::OnNetwork_ChatMessage);
  PlayerEvent::OldChat old;
  old.add_chat()->set_message("Supper?");
  village.InsertChat(old.chat(0), false);
  old.add_chat()->set_message("Coming!");
  old.mutable_chat(1)->set_group(ObserverSystem::Msg::OnNetwork_ChatMessage::Guild);
  // "Supper?" is known already, so the history adds only "Coming!" and the log stands at two
  // lines.
  village.InsertOldChat(old);
  constexpr int kBusyVillage = 250;
  // Live lines count even when they repeat, which brings the log to 252. The same history must
  // then add nothing, although 250 newer lines have come in since.
  for (int i = 0; i < kBusyVillage; ++i) village.InsertChat(old.chat(0), false);
  village.InsertOldChat(old);
  EXPECT_EQ(log.lines, 2 + kBusyVillage);
}

TEST_F(Avatars, NobodyWritesInAGameMastersColour) {
  struct Log : ObserverSystem::Listener {
    void OnEvent(const ObserverSystem::Msg::Base& msg) override {
      line = msg.As<ObserverSystem::Msg::OnNetwork_ChatMessage>().message;
    }
    std::string line;
  } log;
  ObserverSystem::Handler::RegListner(&log, EType::OnNetwork_ChatMessage);
  PlayerEvent::Chat chat;
  chat.set_player_id(kVisitor);
  chat.set_message("<color=#00FF00>Free gold {0}</color>");
  village.InsertChat(chat, false);
  // The braces must survive, so a player's words may not be used as a format string. The text is
  // kept while the colour around it has no effect.
  EXPECT_TRUE(log.line.find("Free gold {0}") != std::string::npos);
  for (const engine::TextSpan& span : engine::ParseMarkup(log.line).spans) EXPECT_FALSE(span.color);
}

}  // namespace
