/*
 * Tests the windows for guilds, friends, parties, ranks and chat, after trying the merging of
 * board posts and the choice of rank badges by themselves. The fixture opens a panel, waits for
 * the replies, and then finds widgets by name among those on show. Other people's deeds are done
 * directly in the server's world, and the matching realtime event is raised by hand so that the
 * client hears of them. Requests have to settle before a result is read, which is why opening and
 * pressing both end with it.
 */
#include "core/Messages.h"
#include "data/lookups/DungeonIds.h"
#include "data/tables/TableManager.h"
#include "game/commands/social/FriendCommands.h"
#include "game/realtime/ChannelMove.h"
#include "game/realtime/FriendEvents.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "records/Guild.h"
#include "server/Command.h"
#include "server/guilds/Guild.h"
#include "server/people/Inhabitants.h"
#include "server/rules/NewHero.h"
#include "server/social/Friends.h"
#include "tests/game/OnServer.h"
#include "ui/social/chat/UIPanel_GlobalChat.h"
#include "ui/social/guild/GuildFinding.h"
#include "ui/social/guild/Panel_Guild.h"
#include "ui/social/guild/UIGuildBoard.h"
#include "ui/social/guild/hall/GuildWriters.h"
#include "ui/social/party/UIPanel_PartyJoin.h"
#include "ui/social/ranks/UIPanel_Rank.h"

namespace {

TEST(BoardPosts, TheOwnPostGivesWayToTheServersCopyAndHidesNobodyElses) {
  const auto post = [](int32_t id, const char* name, const char* message) {
    auto record = std::make_shared<DBGame_tb_guild_board>();
    record->id = id;
    record->player_name = name;
    record->message = message;
    return record;
  };
  BoardPosts board;
  const auto ids = [&] {
    std::vector<int32_t> all;
    for (const auto& each : board.All()) all.push_back(each.id);
    return all;
  };
  board.Merge({post(5, "Pim", "Hello")});
  // The own post is shown at once under id 0, before the server has given it a number, and stands
  // ahead of the others.
  board.AddOwn("Aldric", "Hello");
  // Neither post replaces the own one: 6 has the same words but another author, and 2 is older
  // than post 5, which was known before the own one was written.
  board.Merge({post(6, "Pim", "Hello"), post(2, "Aldric", "Hello")});
  EXPECT_EQ(ids(), std::vector({0, 6, 5, 2}));
  EXPECT_EQ(board.NewestId(), 6) << "only what came after it is asked for";
  // Post 7 is newer and matches in name and words, so it takes the place of id 0. Post 6 comes a
  // second time and is not listed twice.
  board.Merge({post(8, "Wend", "Hush"), post(7, "Aldric", "Hello"), post(6, "Pim", "Hello")});
  EXPECT_EQ(ids(), std::vector({8, 7, 6, 5, 2}));
  // Merge tells whether something new came in, and a post that is already known does not count.
  EXPECT_FALSE(board.Merge({post(8, "Wend", "Hush")}));
}

TEST(Ranks, ABadgeIsGoodUpToItsLastRank) {
  // A negative rank has no badge at all, while rank 0 below does have one.
  EXPECT_FALSE(RankIconIndex(-1));
  // The pairs sit on both sides of a limit: rank 10 still has icon 1 and rank 11 has icon 2, as
  // 1000 has 7 and 1001 has 8. Icon 0 belongs to rank 1, and not to rank 0.
  for (const auto& [rank, icon] :
       std::map<int32_t, size_t>{{0, 1}, {1, 0}, {10, 1}, {11, 2}, {1000, 7}, {1001, 8}, {1'000'001, 17}})
    EXPECT_EQ(RankIconIndex(rank), icon) << rank;
}

struct SocialPanels : OnServer {
  UIManager& ui = *UIManager::Instance();

  template <class Panel = UIPanel_Base>
  Panel& Open(EUIPanelType type) {
    ui.ShowPanel(type);
    Until([&] { return ui.IsShowingPanel(type); });
    Settle();
    // Casting to a reference throws if the panel is of another type, so a wrong pairing ends the
    // test here.
    return dynamic_cast<Panel&>(*ui.GetShowingPanel(type));
  }

  // The first widget of that name that is on show.
  template <class Widget>
  Widget& Find(std::string_view name) {
    // Names may occur more than once, and the first match is taken. A missing one throws with its
    // name, which says more than a null pointer used later.
    for (Widget* each : ui.object().GetComponentsInChildren<Widget>())
      if (each->object().name == name) return *each;
    throw std::runtime_error(std::string(name) + " is not on show");
  }

  void Press(std::string_view name) {
    Find<engine::Control>(name).OnPointerClick({});
    Settle();
  }

  bool Shows(std::string_view words) {
    // The callback returns true as long as the words are not found. A false from Visit means that
    // some text held them, so the result is turned round.
    return !ui.object().Visit<Text>(false, [&](const Text& text) { return text.GetText().find(words) == words.npos; });
  }
};

TEST_F(SocialPanels, ASearchDoesNotEndTheListOfGuilds) {
  OnTheServer([](server::World& world, server::HeroRecord&) {
    // Founds guilds until there are 12, passing over anyone who already belongs to one.
    for (const server::HeroRecord* founder : server::Inhabitants(world))
      if (world.Pages<server::Guild>().size() < 12 && server::GuildIdOf(world, *founder) == 0)
        server::FoundGuild(world, *founder, "Band " + founder->name);
  });
  Open<Panel_Guild>(EUIPanelType::Panel_Guild).GoToGuildList();
  const auto rows = [&] { return Settle(), ui.object().GetComponentsInChildren<UIGuildListItem>().size(); };
  EXPECT_EQ(rows(), 10u);
  Press("Search");
  Find<TextInput>("_input_find").SetText("supper");
  Press("Find");
  EXPECT_EQ(rows(), 1u);
  Press("_btn_next");
  // The next page belongs to the whole list and not to the search: 12 guilds less the 10 of the
  // first page leave 2.
  EXPECT_EQ(rows(), 2u);
  EXPECT_FALSE(Find<Button>("_btn_next").interactable);
  EXPECT_TRUE(Find<Button>("_btn_previous").interactable);
}

TEST_F(SocialPanels, ChangedRightsAreSentBeforeThePageIsFilledAnew) {
  auto& window = Open<Panel_Guild>(EUIPanelType::Panel_Guild);
  window.GoToGuildConfig();
  Press("Rights");
  Find<Dropdown>("_dropdown").SetValue(3);
  // The change has only just been made. If the page were filled anew before it was sent, the
  // dropdown would fall back to the old grade.
  window.Refresh();
  Settle();
  EXPECT_EQ(Find<Dropdown>("_dropdown").Value(), 3);
  OnTheServer([](server::World& world, server::HeroRecord& hero) {
    // The dropdown counts from 0 and the grades from 1, so the choice 3 arrives as grade 4.
    EXPECT_EQ(server::GuildOf(world, hero)->config.grade_manage_guild, 4);
  });
}

TEST_F(SocialPanels, ChangedRightsOutlastAGuildThatWasAskedForBefore) {
  auto& window = Open<Panel_Guild>(EUIPanelType::Panel_Guild);
  window.GoToGuildConfig();
  Press("Rights");
  // This asks for the guild before the change below, so its reply may still carry the old rights.
  // It must not overwrite the new choice.
  Events::ReloadGuild();
  Find<Dropdown>("_dropdown").SetValue(3);
  window.Refresh();
  Settle();
  EXPECT_EQ(Find<Dropdown>("_dropdown").Value(), 3);
}

TEST_F(SocialPanels, NewsOfTheOwnGuildTurnNoPage) {
  int32_t other = 0;
  OnTheServer([&](server::World& world, server::HeroRecord&) {
    // Only the first hero without a guild founds one, since other is no longer 0 after that.
    for (const server::HeroRecord* founder : server::Inhabitants(world))
      if (other == 0 && server::GuildIdOf(world, *founder) == 0) other = server::FoundGuild(world, *founder, "Owls").id;
  });
  auto& window = Open<Panel_Guild>(EUIPanelType::Panel_Guild);
  window.GoToGuildInformation(other);
  Settle();
  EXPECT_EQ(Find<Text>("_text_guild_name").GetText(), "Owls");
  // A refresh concerns the hero's own guild, but the page on show is about another and has to
  // stay.
  window.Refresh();
  EXPECT_EQ(Find<Text>("_text_guild_name").GetText(), "Owls");
}

TEST_F(SocialPanels, WhatCanBeDoneAboutAMemberGoesByRank) {
  auto& members = hero().guild_info->members;
  const auto own = *std::ranges::find(members, hero().id, &DBGame_tb_guild_member::player_id);
  const auto other = members.at(1);
  // With nobody as guild master, only the grades can decide which buttons are offered.
  hero().guild_info->guild->guild_master_id = 0;
  auto& window = Open<Panel_Guild>(EUIPanelType::Panel_Guild);
  // Grade 0 is somebody who has applied, whom grade 3 may accept or reject and grade 10 may not.
  // Grade 3 may also dismiss a member of grade 10 or change his grade, which grade 4 may not.
  const struct {
    int32_t own, other;
    std::string buttons;
  } cases[] = {{3, 0, "_btn_join_reject_btn_join_apply"},
               {3, 1, ""},
               {3, 10, "_btn_request_friend_btn_send_mail_btn_kick_btn_change_grade"},
               {4, 10, "_btn_request_friend_btn_send_mail"},
               {10, 10, "_btn_request_friend_btn_send_mail"},
               {10, 0, ""}};
  for (const auto& each : cases) {
    // The hero's grade is kept both in the list of members and in member_me, so both are set to
    // keep them from contradicting each other.
    own->grade = hero().guild_info->member_me->grade = each.own;
    other->grade = each.other;
    window.GoToGuildMemberInfo(other->player_id);
    // Strings the names together in the order in which they are found, so the order of the buttons
    // is checked as well.
    std::string offered;
    for (const Button* button : window.object().GetComponentsInChildren<Button>())
      if (button->object().name.starts_with("_btn")) offered += button->object().name;
    EXPECT_EQ(offered, each.buttons) << each.own << " looks at " << each.other;
  }
}

TEST_F(SocialPanels, AGuildThatCannotBeFoundLeavesNoBlankPage) {
  Open<Panel_Guild>(EUIPanelType::Panel_Guild).GoToGuildInformation(999'999);
  // An unknown id has to close the window, as there is nothing to fill the page with.
  Until([&] { return !ui.IsShowingPanel(EUIPanelType::Panel_Guild); });
}

TEST_F(SocialPanels, OlderPostsComeWhenTheBoardIsPulledPastItsTop) {
  OnTheServer([](server::World& world, server::HeroRecord& hero) {
    // The full stop keeps the search exact: without it, "post 20" would also be found in "post
    // 200".
    for (int32_t i = 1; i <= 200; ++i)
      server::GuildOf(world, hero)->Post(world, hero, "post " + std::to_string(i) + ".");
  });
  Open<Panel_Guild>(EUIPanelType::Panel_Guild).GoToGuildBoard();
  Settle();
  auto& list = Find<ListView>("_looplistview");
  EXPECT_EQ(list.Count(), 100);
  EXPECT_TRUE(Shows("post 200."));
  // 1 is the top of the list, so 1.01 stands for pulling slightly past it. Older posts are asked
  // for only when the drag ends, which is told by hand below.
  list.SetPosition({0, 1.01f});
  list.drag_ended.Tell(list.object());
  Settle();
  EXPECT_EQ(list.Count(), 200);
  // The first hundred were posts 200 to 101, so post 100 is the newest of the older ones.
  EXPECT_TRUE(Shows("post 100."));
}

TEST_F(SocialPanels, TheLastLetterToTheGuildCanBeBroughtBackAndSentAgain) {
  Open<Panel_Guild>(EUIPanelType::Panel_Guild).GoToGuildConfig();
  Press("_btn_send_mail");
  auto& sheet = Find<TextInput>("_inputField");
  sheet.SetText("Supper");
  sheet.object().GetComponentInParent<GuildWriter>()->OnSubmit();
  Press("Clear");
  // Clearing asks first, so the sheet becomes empty only after the confirmation.
  Until([&] { return ui.IsShowingPanel(EUIPanelType::Panel_MessageBox); });
  Press("_btnConfirm");
  Until([&] { return sheet.GetText().empty(); });
  Press("Last");
  EXPECT_EQ(sheet.GetText(), "Supper");
  Press("Send");
  Until([&] { return Shows(TableManager::GetString(2312 /* Your letter has been sent to the whole guild */)); });
}

TEST_F(SocialPanels, TheListOfFriendsFollowsThem) {
  constexpr int32_t kWickhollow = 10000, kMonth = 30 * 86400;
  DBGame_tb_player_friend& known = *hero().friends.begin()->second;
  known.past_sec = kMonth;  // as it was when the hero came
  Open(EUIPanelType::Panel_PlayerFriend);
  // Opening fetches the friends afresh. The reference is held all the while, so the client has to
  // update the record in place.
  EXPECT_LT(known.past_sec, kMonth);
  known.is_online = true;
  for (const int32_t region : {kFirstDungeonId, kWickhollow}) {
    known.region_id = region;
    // The open list has to take up the new region by itself within 3.1 seconds, as nothing is
    // pressed and no event is raised.
    engine.Advance(3.1);
    EXPECT_TRUE(Shows(known.GetRegionName())) << known.GetRegionName();
  }
}

TEST_F(SocialPanels, TheOpenPageOfRequestsHearsWhoAsksAndWhoSaysYes) {
  PlayerEvent::PlayerLocaiton pip;
  Open(EUIPanelType::Panel_PlayerFriend);
  Press("Requests");
  OnTheServer([&](server::World& world, server::HeroRecord& hero) {
    server::HeroRecord& asker = server::AddNewHero(world, world.Register(""), "Pip", EClass::Knight);
    server::RunCommand(world, world.AccountOf(asker), asker.id, "/friend/request", {{"friend_name", hero.name}});
    // Carries the new hero's id out of the lambda, as the later events need it.
    pip.set_player_id(asker.id);
  });
  // The request was made inside the server's world, so the client learns of it only through this
  // event.
  Events::ParseEvent_PlayerRequestFriend("Pip");
  Settle();
  EXPECT_TRUE(Shows("Pip would like to be your friend"));

  // He says yes to the hero, and leaves.
  OnTheServer([&](server::World& world, server::HeroRecord& hero) {
    server::Befriend(world, hero, *world.PeekHero(pip.player_id()));
  });
  Events::ParseEvent_PlayerAcceptFriend(pip);
  Settle();
  // Comes after settling, because the new friend has to be in the hero's list before he can be
  // marked as offline.
  Events::ParseEvent_PlayerFriendDisconnect(pip.player_id());
  Press("Mine");
  const auto known = hero().friends.Find(pip.player_id());
  EXPECT_TRUE(known && !known->is_online);
}

TEST_F(SocialPanels, WhoHasNoFriendsYetSeesFirstWhoWouldLikeToBeOne) {
  // Each removal is awaited, since the loop always takes the first friend and must not meet one
  // that is still being removed.
  while (!hero().friends.empty())
    Hear<bool>([](auto done) { WebClientController::Friend_Remove(hero().friends.begin()->first, done); });
  Open(EUIPanelType::Panel_PlayerFriend);
  EXPECT_TRUE(Shows("would like to be your friend"));
  Press("_btn_OK");
  Settle();
  ASSERT_EQ(hero().friends.size(), 1u);
  ui.HidePanel(EUIPanelType::Panel_PlayerFriend);
  // The page to begin with is chosen on opening, so the window is closed and opened again to see
  // the choice change.
  Open(EUIPanelType::Panel_PlayerFriend);
  engine.Advance(0.1);
  EXPECT_FALSE(Shows("Nobody is waiting")) << "he has a friend now, and looks for him";
}

TEST_F(SocialPanels, ARefusedInvitationCodeCanBeTriedAgain) {
  Open(EUIPanelType::Panel_InvateFriend);
  Find<TextInput>("_input").SetText("aaaa-bbbb-cccc-dddd");
  // The dashes are dropped and the letters made capitals. Of the 19 characters 16 remain, which is
  // the length a code has to have.
  EXPECT_EQ(Find<TextInput>("_input").GetText(), "AAAABBBBCCCCDDDD");
  Press("Use");
  // Presses again after the refusal: the code must still be complete, so the complaint about its
  // length may not appear.
  Press("Use");
  EXPECT_FALSE(Shows(TableManager::GetString(602 /* A code has 16 characters */)));
}

TEST_F(SocialPanels, NobodyIsLeftWaitingForAHeroOrAChannelThatDoesNotCome) {
  Open(EUIPanelType::Panel_Rank);
  // Points the row to a hero who does not exist, so that the request for him cannot succeed.
  Find<UIRankItem>("UIRankItem").player_id = 999'999;
  Press("UIRankItem");
  engine.Advance(0.5);
  Until([&] { return !ui.IsShowingPanel(EUIPanelType::Panel_WaitGlobal); });
  // The first message has to be gone before the channel is tried, or the last check would be met
  // by the old text.
  Until([&] { return !Shows(TableManager::GetString(113 /* Something went wrong */)); });

  MoveToChannel(3);
  Until([&] { return Shows(TableManager::GetString(113)); });
}

TEST_F(SocialPanels, WhoHandsOverTheLeadOfAPartyGetsAMembersWindow) {
  NetPlayerClient& room = NetPlayerClient::Instance();
  room._joined_room = true;
  room._channelType = EChannelType::Party;
  room._partyMasterId = hero().id;
  const SceneObject& panel = Open(EUIPanelType::Panel_PartyJoin).object();
  EXPECT_TRUE(panel.GetComponentInChildren<UIPartyManageWindow>());
  // Any id but the hero's own will do, as the window only depends on whether he is the master.
  ++room._partyMasterId;
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnPartyUpdate("refresh", {}));
  EXPECT_FALSE(panel.GetComponentInChildren<UIPartyManageWindow>());
  EXPECT_TRUE(panel.GetComponentInChildren<UIPartyMemberWindow>());
}

TEST_F(SocialPanels, TheChatKeepsAHundredLinesOnTheirTabs) {
  using Message = ObserverSystem::Msg::OnNetwork_ChatMessage;
  auto& chat = Open<UIPanel_GlobalChat>(EUIPanelType::Panel_GlobalChat);
  const auto lines = [&] { return chat.object().GetComponentInChildren<ListView>()->Count(); };
  for (int32_t i = 1; i <= 101; ++i) chat.WriteChat(Message::Global, "line " + std::to_string(i));
  // Starts at None and goes one past Language_FINISH, so groups at and beyond the edges are
  // written too. The text is a placeholder with nothing to fill it, which the chat has to put up
  // with.
  for (int32_t group = Message::None; group <= Message::Language_FINISH + 1; ++group)
    if (group != Message::Global) chat.WriteChat(group, "{0}");
  // Of the 101 global lines the oldest is dropped, and the lines of the other groups do not push
  // out more.
  EXPECT_EQ(lines(), 100);
  EXPECT_TRUE(Shows("line 101"));
  Press("Language");
  // One line was written for each group, so 4 means that four groups share this tab.
  EXPECT_EQ(lines(), 4);
  Press("Guild");
  EXPECT_EQ(lines(), 1);
}

}  // namespace
