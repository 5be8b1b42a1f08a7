/*
 * Plays the talks with villagers and statues against a server that the tests can reach into,
 * keeping to thresholds and refusals. The fixture loads a menu panel, presses its buttons by
 * object name, lets the spoken line be written out, and compares the shown text with the string
 * table. A visit has to come first, because the other helpers work on the menu that it stores.
 * Tests prepare the hero's record on the client, on the server or on both; where just one side is
 * changed, the reply shows that the server had the last word.
 */
#include "data/lookups/NpcChat.h"
#include "data/lookups/Quests.h"
#include "data/tables/TableManager.h"
#include "game/items/ItemTool.h"
#include "game/party/NetPlayerClient.h"
#include "records/Item.h"
#include "records/Pvp.h"
#include "records/Quest.h"
#include "tests/game/OnServer.h"
#include "ui/npc/UIPanel_NpcMenu.h"

namespace {

using enum EUIPanelType;

// What the journeys through the villages do not come to: thresholds, and failures.
struct Talk : OnServer {
  // Waits for the panel to be loaded before showing it, and leaves it as the menu that the other
  // helpers use. The panel has to be a UIPanel_NpcMenu: for another kind the cast gives null, and
  // the result is used at once.
  void Visit(EUIPanelType type) {
    const auto loading = UIManager::Instance()->GetPanel(type);
    Until([&] { return loading.Done(); });
    menu = dynamic_cast<UIPanel_NpcMenu*>(loading.Result()->get());
    menu->Show();
    Calm();
  }
  // Settles first and moves the clock afterwards, so that whatever a reply has set going gets 0.3
  // seconds to play.
  void Calm() {
    Settle();
    engine.Advance(0.3);
  }
  // Clicks the component itself, so neither the button's place on the screen nor anything lying
  // over it matters. The name has to exist below the menu, as the search result is used unchecked.
  void Press(std::string_view button) { menu->object().FindDeep(button)->GetComponent<Button>()->Click(); }
  // Lets the line be written out, and taps it.
  void HearOut() {
    for (int32_t second = 0; second < 30; ++second) engine.Advance(0.3);
    menu->OnClick_NpcComment();
  }
  std::string Line() const { return menu->GetCommentTrans().GetComponent<Text>()->GetText(); }
  std::string Label(std::string_view button) const {
    return menu->object().FindDeep(button)->GetComponentInChildren<Text>()->GetText();
  }

  Ref<UIPanel_NpcMenu> menu;
};

TEST_F(Talk, FirstTapCompletesTheLineAndSecondGoesOn) {
  Visit(Panel_Smith);
  menu->NpcTalk("A line of some length", [&] { menu->ShowMainMenu(); });
  // No time has passed since the line began, so this tap finds it unfinished and must not run the
  // callback yet.
  menu->OnClick_NpcComment();
  EXPECT_FALSE(menu->IsShowMainMenu());
  menu->OnClick_NpcComment();
  EXPECT_TRUE(menu->IsShowMainMenu());
}

TEST_F(Talk, AVisitIsReportedOnceWithItsConversations) {
  Visit(Panel_Smith);
  for (int32_t i = 0; i < 3; ++i) Press("Talk");
  menu->Hide();
  // Hiding a menu that is hidden already must not report the visit again, or open_dialog_count
  // would come to 2.
  menu->Hide();
  Calm();
  const auto known = hero().GetRelationship(EMapObjectType::BlackSmith);
  ASSERT_TRUE(known);
  EXPECT_EQ(known->open_dialog_count, 1);
  EXPECT_EQ(known->conversation_count, 3);

  hero().npcquests.Clear();  // what he has done for the smith in his past
  known->interaction_count = 40, known->open_dialog_count = 250, known->conversation_count = 10;
  EXPECT_EQ(RelationshipScore(hero(), EMapObjectType::BlackSmith), 38);
  // Hands back the same shared record that it puts into the hero's list, so that flags set on it
  // later count in the score.
  const auto begin = [](int32_t quest_id) {
    const auto quest = std::make_shared<DBGame_tb_player_npcquest>();
    quest->quest_id = quest_id;
    quest->is_begin = true;
    hero().npcquests.Set(quest_id, quest);
    return quest;
  };
  const auto first = begin(4060);
  EXPECT_EQ(RelationshipScore(hero(), EMapObjectType::BlackSmith), 38) << "nothing is done yet";
  // A quest counts once it is complete and its reward is taken: the score goes from 38 to 62,
  // while merely beginning it left 38 unchanged.
  first->is_complete = first->is_taken_reward = true;
  EXPECT_EQ(RelationshipScore(hero(), EMapObjectType::BlackSmith), 62);
  begin(4100);
  EXPECT_EQ(RelationshipScore(hero(), EMapObjectType::BlackSmith), 62) << "the next favour takes none away";
  hero().npcquests.Clear();
}

TEST_F(Talk, WhoeverQuestsLeadToForAServiceHasACommandForIt) {
  for (const EUIPanelType type :
       {Panel_Smith, Panel_ItemMerchant, Panel_Alchemist, Panel_Witchcraft, Panel_InnHost, Panel_Tailor_Normal,
        Panel_Dwarf_Makers, Panel_Dwarf_VillageHead, Panel_Grinery_VillageHead, Panel_Vagabond, Panel_Bard}) {
    Visit(type);
    std::set<EQuestType> served, sought;
    // The true takes in commands that are not on show at the moment, since a hidden command still
    // serves its quest types.
    for (const UINpcCommand* command : menu->object().GetComponentsInChildren<UINpcCommand>(true))
      served.insert(command->serves.begin(), command->serves.end());
    NpcQuest quest;
    quest._complete_npc = menu->_mapObjectType;
    // Tries each quest type by its number. Market_Register has to stay the last value of the enum,
    // as types added behind it would not be tried here.
    for (int32_t kind = 0; kind <= static_cast<int32_t>(EQuestType::Market_Register); ++kind) {
      quest._quest_type = static_cast<EQuestType>(kind);
      if (ProviderOf(quest) == quest._complete_npc) sought.insert(quest._quest_type);
    }
    // Equal sets check both directions: a quest type that leads here without a command fails, and
    // so does a command for a type that does not lead here.
    EXPECT_EQ(served, sought) << menu->object().name;
    menu->Hide();
    Calm();
  }
}

TEST_F(Talk, BeginnersAreTurnedAwayAndFindBackToTheMenu) {
  struct Case {
    EUIPanelType npc;
    const char* button;
    int32_t level, line;
  };
  // The production level is held at 9 for the whole loop. The two cases at level 60 are therefore
  // turned away for their skill, and not for the hero's level.
  const int32_t level = hero().stat->level, skill = std::exchange(hero().stat->produce_level, 9);
  for (const Case& each :
       {Case{Panel_Smith, "_button_reform", 2, 810}, Case{Panel_Alchemist, "Unseal", 2, 708},
        Case{Panel_Alchemist, "Potions", 60, 707}, Case{Panel_Grinery_Rookiesoldier, "Potions", 60, 769},
        Case{Panel_Witchcraft, "LearnASkill", 1, 869}, Case{Panel_Witchcraft, "BuyBooks", 2, 869},
        Case{Panel_Bard, "_btn_pvp_event", 9, 711}, Case{Panel_Tomb, "TheCatacombs", 9, 827}}) {
    // Set before the visit, so that the menu is opened by a hero who already has the level of the
    // case.
    hero().stat->level = each.level;
    Visit(each.npc);
    Press(each.button);
    EXPECT_EQ(Line(), TableManager::GetString(each.line)) << each.button;
    HearOut();
    EXPECT_TRUE(menu->IsShowMainMenu()) << each.button;
    menu->Hide();
  }
  hero().stat->level = level;
  hero().stat->produce_level = skill;
}

TEST_F(Talk, WhoIsInARoomAlreadyGetsNoDuel) {
  NetPlayerClient& room = NetPlayerClient::Instance();
  Visit(Panel_Bard);
  room._joined_room = true;
  for (const auto& [kind, line] : {std::pair(EChannelType::Arena_1vs1, 709), std::pair(EChannelType::Party, 710)}) {
    room._channelType = kind;
    Press("_btn_pvp_event");
    EXPECT_EQ(Line(), TableManager::GetString(line));
    HearOut();
    EXPECT_TRUE(menu->IsShowMainMenu());
  }
  // The room is the shared instance and not the fixture's own, so the flag is taken back before
  // the test ends.
  room._joined_room = false;
}

TEST_F(Talk, ARefusedHouseCostsNothingAndLeadsBackToTheMenu) {
  // Only the server's hero loses his gold. The client still believes in the old sum and sends the
  // request, so the refusal has to come from the server.
  OnTheServer([](server::World&, server::HeroRecord& hero) { hero.gold = 0; });
  // The two copies of the hero differ on purpose from here on, so the fixture must not insist that
  // they agree.
  must_agree = false;
  const int64_t gold = hero().gold;
  Visit(Panel_InnHost);
  Press("_btn_buy_house");
  HearOut();
  Press("Answer4");
  HearOut();
  Press("Button_Yes");
  Calm();
  EXPECT_EQ(Line(), TableManager::GetString(785 /* The lock has rusted shut */));
  // The client may not take the price off before the server has agreed, so the sum is the one from
  // before the visit.
  EXPECT_EQ(hero().gold, gold);
  EXPECT_FALSE(hero().house->village_1_house);
  HearOut();
  EXPECT_TRUE(menu->IsShowMainMenu());
}

TEST_F(Talk, TheInnkeeperOffersAHouseOnlyToWhoCrowdsHerCellar) {
  must_agree = false;
  Visit(Panel_InnHost);
  menu->Hide();
  Calm();
  // The visit above was reported when the menu was hidden, so there is a relationship on which the
  // count can be set.
  hero().GetRelationship(EMapObjectType::InnHost)->open_dialog_count = 10;
  for (const size_t stored : {23u, 24u}) {
    const auto kept = std::make_shared<DBGame_tb_player_inn_warehouse>();
    kept->item_id = 1001;
    // Puts the same record into each slot, as only the number of stored things matters here.
    hero().innwarehouse_items.assign(stored, kept);
    int32_t offers = 0;
    // One visit without an offer proves nothing, so a hundred are made: with 23 things stored not
    // one may bring the offer, with 24 at least one must.
    for (int32_t visit = 0; visit < 100; ++visit) {
      menu->Show();
      offers += menu->IsShowYesNoMenu();
    }
    EXPECT_EQ(offers > 0, stored == 24);
  }
}

TEST_F(Talk, WhatTheStatueRefusesIsNotCounted) {
  hero().pray->pray_count = 5;  // the server knows of none
  Visit(Panel_Goddess_Statue);
  Press("Pray");
  Calm();
  Press("_btn_request_gift");
  Calm();
  EXPECT_EQ(hero().pray->gift_pray_count, 0);

  DBGame_tb_player_npcquest& quest = *hero().GetNpcQuest(2015);
  // The quest is opened again before each prayer, so that each round has to complete it by itself.
  for (int32_t prayer = 0; prayer < 2; ++prayer) {
    quest.is_complete = false;
    menu->object().FindDeep("_input_pray")->GetComponent<TextInput>()->SetText("Let the morning come");
    Press("SayIt");
    Calm();
    EXPECT_TRUE(quest.is_complete) << "a prayer that comes too early is one, too";
  }
  // Two prayers were said, but the second came too early and is not counted: 5 + 1 = 6.
  EXPECT_EQ(hero().pray->pray_count, 6);
}

TEST_F(Talk, TheFifthPrayerBringsOneGift) {
  // Both sides are set to five prayers, as a count on the client alone would have the gift
  // refused.
  OnTheServer([](server::World&, server::HeroRecord& hero) { hero.pray->pray_count = 5; });
  hero().pray->pray_count = 5;
  Visit(Panel_Goddess_Statue);
  Press("Pray");
  Press("_btn_request_gift");
  Calm();
  // What is kept is the number of prayers at which the gift was taken, so it reads 5 and not 1.
  EXPECT_EQ(hero().pray->gift_pray_count, 5);
}

TEST_F(Talk, TheWitchListsSixTitlesAPageAndBeginsAgainAfterTheLast) {
  must_agree = false;
  // The bag is emptied of skill books first, so that the list holds just the titles put in below
  // and in that order.
  for (const auto& slot : bags().GetInvenSkillBookSlots()) bags().ReduceInvenItem(*slot, slot->_item_count);
  std::vector<std::string> titles;
  for (const auto* book : Table_Item_SkillBook::_list) {
    bags().InsertAllItemToInventory(ItemTool::CreateItem(book->_key), 2, false);
    titles.push_back(TableManager::GetItemName(book->_key));
    // Seven books are one more than a page holds, which makes the smallest list with a second
    // page.
    if (titles.size() == 7) break;
  }
  Visit(Panel_Witchcraft);
  Press("LearnASkill");
  Calm();
  EXPECT_EQ(Label("Answer6"), titles[5]);
  // Six titles fill Answer1 to Answer6, so the command that turns the page stands at Answer7.
  Press("Answer7");
  EXPECT_EQ(Label("Answer1"), titles[6]);
  EXPECT_EQ(Label("Answer3"), TableManager::GetString(892 /* Leave */));
  // The last page has one title, so the command that turns the page moves up to Answer2 and
  // leaving to Answer3. Turning from here leads back to the first title.
  Press("Answer2");
  EXPECT_EQ(Label("Answer1"), titles[0]);
}

TEST_F(Talk, ARefusedResetCostsNothingAndLeadsBackToTheMenu) {
  // One earlier reset is noted on both sides because the first costs nothing, and without a price
  // the missing gold could not lead to a refusal.
  OnTheServer([](server::World&, server::HeroRecord& hero) { hero.gold = 0, hero.stat->reset_count_perk = 1; });
  must_agree = false;
  hero().stat->reset_count_perk = 1;
  const int64_t gold = hero().gold;
  Visit(Panel_Vagabond);
  Press("ForgetPerks");
  HearOut();
  Press("Answer3");
  // The price grows with the level: at level 10 it would be 10 * 2000 = 20000 gold.
  EXPECT_EQ(Line(), TableManager::GetString(866 /* {0} gold */, hero().stat->level * 2000));
  HearOut();
  Press("Button_Yes");
  HearOut();
  // 20 rounds of 0.3 give the server's refusal and the line that tells of it another 6 seconds.
  for (int32_t step = 0; step < 20; ++step) Calm();
  EXPECT_EQ(Line(), TableManager::GetString(859 /* It won't come loose */));
  EXPECT_EQ(hero().gold, gold);
  HearOut();
  EXPECT_TRUE(menu->IsShowMainMenu());
}

TEST_F(Talk, WhoHasLearntNothingForgetsNoPerksButMayAnswerTheQuestionsAnew) {
  struct Case {
    const char *button, *command;
    std::string line;
    int32_t result;
  };
  must_agree = false;
  // Goes through the free first reset and the paid one after it, since the quoted line differs
  // between them.
  for (const int32_t resets : {0, 1}) {
    // Works on the record type that both sides share, so the client's hero and the server's are
    // stripped in the same way.
    const auto unlearn = [=](DBGame_tb_player& hero) {
      hero.stat->reset_count_stat = hero.stat->reset_count_perk = resets;
      hero.stat->total_stat = 0;
      for (const auto& [id, perk] : hero.perks) perk->point = 0;
    };
    unlearn(hero());
    OnTheServer([&](server::World&, server::HeroRecord& hero) { unlearn(hero); });
    const std::string quote = resets == 0 ? TableManager::GetString(849 /* The first time costs nothing */)
                                          : TableManager::GetString(855 /* {0} gold */, hero().stat->level * 2000);
    // Without perks the hero is told so at once and the server answers -3. For the stats he gets
    // the usual quote, and the server carries the reset out with 1, although total_stat is 0.
    for (const Case& each : {Case{"ForgetPerks", "/player/reset_perk",
                                  TableManager::GetString(260200 /* There's nothing to forget */), -3},
                             Case{"ForgetStats", "/player/reset_stat", quote, 1}}) {
      Visit(Panel_Vagabond);
      Press(each.button);
      HearOut();
      Press("Answer2");
      EXPECT_EQ(Line(), each.line) << resets;
      // The menu is closed before the player agrees to anything, so the reset below is the only
      // one the server is asked for.
      menu->Hide();
      // Asks the server directly, past the menu, to see that its own verdict matches what the menu
      // said.
      EXPECT_EQ(*Ask(each.command, {{"use_gold", 1}}).FindMap("result")->Find("result"), each.result) << resets;
    }
  }
}

TEST_F(Talk, TheUndertakerLetsAClimberGoOnFromTheLastGroupOfTen) {
  hero().tomb_dungeon->max_level = 25;
  Visit(Panel_Tomb);
  // Fixes the random draw before the button is pressed, so that the talk takes the same course in
  // each run.
  engine.random.Script({0.5});
  Press("TheCatacombs");
  HearOut();
  // Groups begin at 1, 11, 21 and so on. A best floor of 25 lies in the group from 21 to 30, so
  // floor 21 is offered.
  EXPECT_EQ(Label("Answer3"), TableManager::GetString(834 /* The tower, floor {0} */, 21));
}

TEST_F(Talk, TheCoffinLendsTheAlchemistItsRemarkOnce) {
  Visit(Panel_Alchemist);
  // The next visit overwrites the fixture's menu, so the alchemist's is kept aside here.
  const Ref<UIPanel_NpcMenu> alchemist = menu;
  menu->Hide();
  Visit(Panel_Coffin);
  Press("Knock");
  // Knocking leads to the alchemist's menu and not to the coffin's, and Line reads from whichever
  // menu is set.
  menu = alchemist;
  EXPECT_EQ(Line(), TableManager::GetString(743 /* Oh. A visitor */));
  EXPECT_EQ(alchemist->_custom_open_talk, "");
}

}  // namespace
