/*
 * Checks the words a player reads when something can't be done, and a few that tell of success.
 * Answer clears old notices, makes the attempt, lets it settle and gathers the text on the screen.
 * Before that a test arranges matters so that a single thing is lacking, since the first reason
 * found would otherwise hide the others. The texts are compared with the entries of the string
 * table.
 */
#include "data/tables/TableManager.h"
#include "game/commands/account/SkillCommands.h"
#include "game/commands/items/CraftingCommands.h"
#include "game/commands/items/MarketCommands.h"
#include "game/commands/social/FriendCommands.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "server/rules/Bags.h"
#include "server/rules/NewHero.h"
#include "server/social/Friends.h"
#include "tests/game/commands/belongings/Belongings.h"
#include "ui/framework/UIMessageBox.h"
#include "ui/framework/UIOneLineNotice.h"

using namespace WebClientController;

namespace {

struct Refusals : BelongingsTest {
  // What the player reads after such an attempt.
  std::string Answer(const std::function<void()>& attempt) {
    // Notices from an earlier attempt are removed, or their words would be read as part of this
    // answer.
    for (auto* notice : engine.FindAll<UIOneLineNotice>()) notice->object().Destroy();
    // A moment passes so that the old notices are gone before the new ones come.
    engine.Advance(0.01);
    attempt();
    Settle();
    std::string words;
    for (const auto* notice : engine.FindAll<UIOneLineNotice>()) words += notice->pText();
    // Some refusals come in a message box instead of a notice, so its texts are added, but only
    // while they can be seen.
    for (const auto* text : engine.FindAll<engine::Text>())
      if (text->object().GetComponentInParent<UIMessageBox>() && text->object().IsActiveInScene())
        words += text->GetText();
    // A box left open would be read again at the next attempt.
    engine::Detach(UIManager::Instance()->HideByBackButton());
    return words;
  }
};

TEST_F(Refusals, NameGoldOrBagsAsEitherIsLacking) {
  Hear<bool>([](auto done) {
    Market_GetListAll(0, 20, 1, 100, {}, true, true, true, true, true, true, true, true, true, true, true, true, 3,
                      done);
  });
  // The item must be one the hero has none of. Otherwise it could join a stack in full bags and
  // would need no free slot. The result isn't checked, so the market has to offer such an item.
  const auto listing = *std::ranges::find_if(GlobalData::Instance()._userMarket->buy_itemlist,
                                             [](const auto& each) { return Count(each->item_id) == 0; });
  const auto offer = *std::ranges::find(bags()._store_slots, 1001, &Slot::ItemKey);
  const std::pair<const char*, std::function<void()>> kAttempts[] = {
      {"the merchant", [&] { bags().RequestPacket_BuyStoreItem(offer, 1); }},
      {"the market", [&] { Market_BuyItem(listing, 1, {}); }},
      {"a bench", [] { Item_Produce_One(11100, {}); }},
  };
  // Full bags come first, while there is still gold, so the answer can only be about the bags.
  FillBags();
  for (const auto& [where, attempt] : kAttempts) EXPECT_NE(Answer(attempt).find("bags"), std::string::npos) << where;
  Arrange([](server::World&, server::HeroRecord& hero) {
    // One slot is freed as the gold is taken away, so that only the gold is lacking in the second
    // round.
    std::prev(hero.inventory.end())->second->Discard();
    hero.gold = 0;
  });
  for (const auto& [where, attempt] : kAttempts) EXPECT_NE(Answer(attempt).find("gold"), std::string::npos) << where;
}

TEST_F(Refusals, SayWhyABookCantBeRead) {
  constexpr int32_t kAnyones = 8014, kWizards = 8011;
  Give(kWizards);
  // Level and gold are set anew for each reading, so that a test can leave out just one of the
  // conditions.
  const auto reading = [this](int32_t book, int32_t level, int64_t gold) {
    Arrange([=](server::World&, server::HeroRecord& hero) { hero.stat->level = level, hero.gold = gold; });
    return Answer([=] { ReadSkillBook(SlotOf(book)->_id, -1, {}); });
  };
  // Level 60 and 9999 gold are enough for a book, so the class is the only reason left. The next
  // two lower the level and then the gold, with a book for anyone.
  EXPECT_EQ(reading(kWizards, 60, 9999), TableManager::GetString(3075 /* For another class */));
  EXPECT_EQ(reading(kAnyones, 5, 9999), TableManager::GetString(431 /* Level too low for the book */));
  EXPECT_EQ(reading(kAnyones, 60, 0), TableManager::GetString(200 /* Not enough gold */));
}

TEST_F(Refusals, SayThatAHerosNameIsTaken) {
  const engine::ValueMap twin{{"player_name", "Maren"}, {"choiceclass", "3"}};
  // Only the beginning is compared, as more words may follow.
  EXPECT_TRUE(Answer([&] { CreatePlayer(twin, {}); }).starts_with(TableManager::GetString(347 /* It is taken */)));
}

TEST_F(Refusals, SayWhyNobodyBecomesAFriend) {
  const auto asking = [this](const std::string& name) { return Answer([&] { Friend_Request(name); }); };
  EXPECT_EQ(asking("Nobody"), TableManager::GetString(2080 /* Nobody of that name */));
  EXPECT_EQ(asking(hero().friends.begin()->second->friend_name), TableManager::GetString(2081 /* Friends already */));
  EXPECT_EQ(asking("Maren"), TableManager::GetString(2079 /* Your request has been sent */));
  // The same request is made twice, and the first one, still waiting, changes the answer to the
  // second.
  EXPECT_EQ(asking("Maren"), TableManager::GetString(2082 /* You have already asked */));
}

TEST_F(Refusals, SayWhatBecomesOfAFriendsRequest) {
  using Requests = std::optional<Records<DBGame_tb_player_friend>>;
  // The request is kept before anything is accepted, because its name and id are needed again
  // after it has been used up.
  const auto asker = Hear<Requests>([](auto done) { Friend_GetRequestList(done); }).value().at(0);
  const auto accepting = [&] { return Answer([&] { Friend_Accept(asker->friend_id, asker->friend_name); }); };
  Arrange([](server::World& world, server::HeroRecord& hero) {
    // Friends are added until there are 50, however many the hero began with. The newcomers are
    // registered one by one, each with an account of their own.
    while (server::FriendsOf(world, hero).size() < 50)
      server::Befriend(world, server::AddNewHero(world, world.Register(""), "Pip", EClass::Knight), hero);
  });
  EXPECT_EQ(accepting(), TableManager::GetString(2087 /* That list of friends is full */));
  // Removing one friend leaves 49 and room for the asker. The request must have survived the
  // refusal, or it couldn't be accepted now.
  Hear<bool>([](auto done) { Friend_Remove(hero().friends.begin()->first, done); });
  EXPECT_EQ(accepting(), TableManager::GetString(2086 /* {0} is now your friend! */, asker->friend_name));
  // Accepting has used up the request, so a second attempt finds nobody.
  EXPECT_EQ(accepting(), TableManager::GetString(2080 /* Nobody of that name */));
}

}  // namespace
