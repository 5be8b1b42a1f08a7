// What journeys may ask of the local server.
#include "app/Agreement.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/lookups/NpcChat.h"
#include "engine/device/SignIn.h"
#include "enums/Combat.h"
#include "game/commands/account/AccountCommands.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/commands/items/CollectionCommands.h"
#include "game/items/inventory/Inventory.h"
#include "journey/Fingers.h"
#include "journey/Sight.h"
#include "net/http/WebClient.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Quest.h"
#include "server/LocalServer.h"
#include "server/people/Seasoned.h"
#include "server/rules/Bags.h"
#include "server/rules/Wealth.h"
#include "tables/Item.h"

namespace journey {

// Lets a journey change the local server's world and checks that the client follows. Most words
// read their arguments and pass a change to ChangeHero, which edits the server's record of the
// hero and waits for the client to reload. Where a word doesn't count on that reload, it makes the
// same change on the client's hero or notes that hero as outdated. The word "agree" then compares
// both sides, less strictly for an outdated hero.
static server::LocalServer& ServerToAsk(Journey& journey) {
  if (!journey.game().localServer()) throw Failure("only the local server can be asked for that");
  return *journey.game().localServer();
}

// Changes the hero being played on the server, and waits until the client has heard of it.
static void ChangeHero(Journey& journey, const std::function<void(server::World&, server::HeroRecord&)>& change) {
  // Without a local server or a selected hero this fails before anything has been changed.
  server::LocalServer& local = ServerToAsk(journey);
  const auto played = GlobalData::Instance()._selected_player;
  if (!played) throw Failure("no hero is being played");
  local.Visit([&](server::World& world) { change(world, *world.FindHero(played->id)); });
  // Shared with the callback, which may still come after a failed wait has left this function.
  const auto is_reloaded = std::make_shared<bool>(false);
  WebClientController::ReloadBelongings({});
  // Asked last, and its answer is the one waited for, so the wait counts on the belongings having
  // been answered by then. Its flag is ignored: a refusal ends the wait as well.
  WebClientController::GetCollectionItem([is_reloaded](bool) { *is_reloaded = true; }, false);
  journey.Until("the hero to be reloaded", [&] { return *is_reloaded; });
}

static void RaiseHero(Journey& journey, Arguments arguments) {
  const auto level = static_cast<int32_t>(arguments.Number());
  ChangeHero(journey, [&](server::World&, server::HeroRecord& hero) { server::RaiseToLevel(hero, level); });
}

static void SetCraftingLevel(Journey& journey, Arguments arguments) {
  const auto level = static_cast<int32_t>(arguments.Number());
  ChangeHero(journey, [&](server::World&, server::HeroRecord& hero) { hero.stat->produce_level = level; });
}

static void GiveToHero(Journey& journey, Arguments arguments) {
  const auto item_id = static_cast<int32_t>(arguments.Number());
  // The count stands before the options, so it can't be left out when there are any: "give 11000
  // 3" makes three of item 11000 without options.
  const auto count = arguments.IsEmpty() ? 1 : static_cast<int32_t>(arguments.Number());
  const std::string options = arguments.Rest();
  // Checked here so that an unknown item fails before the server is visited.
  if (!Table_Item_Base::GetItem(item_id)) throw Failure("there is no such item");
  ChangeHero(journey, [&](server::World& world, server::HeroRecord& hero) {
    server::Give(world, hero, server::MakeItem(world.random, item_id, count, options));
  });
}

// Old swords fill whatever is empty.
static void FillBags(Journey& journey, Arguments) {
  constexpr int32_t kSword = 11000;
  ChangeHero(journey, [](server::World&, server::HeroRecord& hero) {
    // A row with item 0 is an empty place; rows that hold something keep it.
    for (const auto& [id, row] : hero.inventory)
      if (row->item_id == 0) server::PutInto(*row, server::MakePlainItem(kSword));
  });
}

static void FinishQuest(Journey& journey, Arguments arguments) {
  const auto quest_id = static_cast<int32_t>(arguments.Number());
  ChangeHero(journey,
             [&](server::World& world, server::HeroRecord& hero) { server::PutQuestBehind(world, hero, quest_id); });
  // The client's hero doesn't know of this yet. Agree compares less for as long as this same
  // object stays selected, and in full once another has taken its place.
  journey.outdated_hero = GlobalData::Instance()._selected_player;
}

// All that people offer before that quest, the first steps and their own errands too.
static void FinishQuestsBefore(Journey& journey, Arguments arguments) {
  // Offers are ordered by their own key, not by quest id. If the named quest is offered at key 8,
  // the quests at keys 3 and 5 are put behind the hero, and the one at 8 stays open.
  const QuestOffer* next = OfferOfQuest(static_cast<int32_t>(arguments.Number()));
  if (!next) throw Failure("nobody offers such a quest");
  ChangeHero(journey, [&](server::World& world, server::HeroRecord& hero) {
    for (const QuestOffer* offer : Table_NpcChat_Quest::_list)
      if (offer->_key < next->_key) server::PutQuestBehind(world, hero, offer->_start_quest_id);
  });
  journey.outdated_hero = GlobalData::Instance()._selected_player;
}

static void SkipMissions(Journey& journey, Arguments) {
  ChangeHero(journey, [](server::World&, server::HeroRecord& hero) { hero.tutorial_complete = true; });
}

// The card of a finished daily quest would come up over whatever the journey does next.
static void TakeDailyRewards(Journey& journey, Arguments) {
  ChangeHero(journey, [](server::World&, server::HeroRecord& hero) { hero.today_quest->reward.fill(1); });
  // Set on the client's copy too, so that both sides hold the same without waiting for the hero to
  // be loaded anew.
  TheHero().today_quest->reward.fill(1);
}

static void ExpectToHave(Journey& journey, Arguments arguments) {
  const auto item_id = static_cast<int32_t>(arguments.Number());
  const auto wanted = static_cast<int64_t>(arguments.Number());
  // The text returned is what is still lacking, and an empty one ends the wait. With two in the
  // bags, "has 11000 3" waits on "3 in place of 2".
  journey.Until([&]() -> std::string {
    const auto hero = GlobalData::Instance()._selected_player;
    if (!hero) return "a hero";
    // Gold is counted on the hero and soul stones on the account; other items are looked up in the
    // inventory.
    const int64_t count = item_id == server::kGold        ? hero->gold
                          : item_id == server::kSoulStone ? GlobalData::Instance()._database->account->Cash()
                                                          : Inventory::Instance().GetItemCountInInventory(item_id);
    return count == wanted ? "" : std::to_string(wanted) + " in place of " + std::to_string(count);
  });
}

static void ForgetQuest(Journey& journey, Arguments arguments) {
  const auto quest_id = static_cast<int32_t>(arguments.Number());
  ChangeHero(journey, [&](server::World&, server::HeroRecord& hero) { hero.npcquests.Remove(quest_id); });
  // Removed on both sides, or the client would still list the quest.
  TheHero().npcquests.Remove(quest_id);
}

static void MakeOperator(Journey& journey, Arguments) {
  ChangeHero(journey, [](server::World&, server::HeroRecord& hero) { hero.is_gm = true; });
  TheHero().is_gm = true;
}

// The next launch finds it.
static void AddPlainHero(Journey& journey, Arguments arguments) {
  // The class comes before the level: "plain-hero wizard 20". A word other than "wizard" makes a
  // knight.
  const EClass hero_class = arguments.Word() == "wizard" ? EClass::Wizard : EClass::Knight;
  const auto level = static_cast<int32_t>(arguments.Number());
  // This doesn't go through ChangeHero, as no hero needs to be selected; an account is enough.
  journey.Until("an account", [] { return GlobalData::Instance()._database->account != nullptr; });
  const std::string user = journey.engine().Get<engine::SignIn>().UserId();
  ServerToAsk(journey).Visit([&](server::World& world) {
    if (server::Account* account = world.Find(user)) server::AddPlainHero(world, *account, hero_class, level);
  });
}

static void SkipTime(Journey& journey, int32_t seconds) {
  ServerToAsk(journey).Visit([&](server::World& world) {
    const int32_t day = world.clock.Day();
    world.SkipTime(seconds);
    // A new day changes the hero on the server. An hour skipped within one day leaves the full
    // comparison in force; an hour that crosses into the next does not.
    if (world.clock.Day() != day) journey.outdated_hero = GlobalData::Instance()._selected_player;
  });
}

static void SkipToNextDay(Journey& journey, Arguments arguments) {
  const auto days = arguments.IsEmpty() ? 1 : static_cast<int32_t>(arguments.Number());
  SkipTime(journey, days * server::kDay);
}

static void SkipSeconds(Journey& journey, Arguments arguments) {
  SkipTime(journey, static_cast<int32_t>(arguments.Number()));
}

// Time passes for everybody, and no frame is played.
static void SleepDevice(Journey& journey, Arguments seconds) {
  // Before the start there is no running clock to set, so the journey itself skips the time.
  if (!journey.HasStarted()) return journey.Skip(seconds.Number());
  engine::Clock& clock = journey.engine().clock;
  // Fractions are cut off before the conversion to milliseconds: 1.9 seconds move the clock by
  // 1000. The offset from UTC stays as it was.
  clock.SetWallClock(clock.UtcMilliseconds() + static_cast<int64_t>(seconds.Number()) * 1000, clock.UtcOffsetSeconds());
  journey.outdated_hero = GlobalData::Instance()._selected_player;
}

static void LoadDice(Journey& journey, Arguments arguments) {
  const std::string luck = arguments.Rest();
  ServerToAsk(journey).Visit([&](server::World& world) {
    // Without a word the draws follow from a fixed seed and so repeat from run to run. "good"
    // scripts a 0, and any other word 0.9999.
    luck.empty() ? world.random.Seed(1) : world.random.Script({luck == "good" ? 0 : 0.9999});
  });
}

// A request that has failed is only sent again, or given up, once the player has read of it.
static void ConfirmFailedRequest(Journey& journey) {
  // A message box is confirmed only while the web client is busy and the game isn't asking
  // something; otherwise it is left alone.
  if (WebClient::Instance().IsIdle() || journey.game().IsAsking()) return;
  if (const Target ok = FindTarget("Panel_MessageBox/_btnOK"); ok.lack.empty()) Press(journey, ok.point);
}

// What the server has given already counts here once the player has claimed it.
static void ClaimWhatIsShown(Journey& journey) {
  if (const Target claim = FindTarget("Panel_OfflineReward/Btn_Take"); claim.lack.empty()) Press(journey, claim.point);
}

// Compares again and again until nothing differs. The differences found last become the text of
// what is being waited for, so a failed wait can tell them.
static void Agree(Journey& journey, Arguments) {
  constexpr double kPause = 0.2;  // seconds: it is much to compare
  journey.Until([&] {
    const auto played = GlobalData::Instance()._selected_player;
    // Without a selected hero nothing can be outdated, so the full comparison applies.
    const bool is_up_to_date = !played || journey.outdated_hero.lock() != played;
    const std::string differences =
        is_up_to_date ? AllDifferencesFromServer(ServerToAsk(journey)) : DifferencesFromServer(ServerToAsk(journey));
    // The pause comes before the presses, so that answers under way can arrive first. What the
    // presses bring about is seen in the next round.
    if (!differences.empty()) journey.Wait(kPause);
    if (!differences.empty()) ConfirmFailedRequest(journey);
    if (!differences.empty()) ClaimWhatIsShown(journey);
    return differences.empty() ? "" : "the hero to be the server's:" + differences;
  });
}

AT_START {
  AddWord("level", RaiseHero);
  AddWord("plain-hero", AddPlainHero);
  AddWord("craft-level", SetCraftingLevel);
  AddWord("give", GiveToHero);
  AddWord("fill-bags", FillBags);
  AddWord("quest-done", FinishQuest);
  AddWord("quests-before", FinishQuestsBefore);
  AddWord("quest-anew", ForgetQuest);
  AddWord("no-daily-cards", TakeDailyRewards);
  AddWord("operator", MakeOperator);
  AddWord("unguided", SkipMissions);
  AddWord("has", ExpectToHave);
  AddWord("next-day", SkipToNextDay);
  AddWord("time-passes", SkipSeconds);
  AddWord("sleep", SleepDevice);
  AddWord("dice", LoadDice);
  AddWord("agree", Agree);
}

}  // namespace journey
