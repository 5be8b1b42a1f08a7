/*
 * Drives the stage, match, arena, league and raid panels against a test server, partly by calling
 * their handlers and partly with simulated fingers. A test loads a panel, writes the hero's
 * records or moves the time to the case at hand, then reads labels, active objects or records.
 * UIManager, PVPSystemManager, GlobalData and the hero are shared, so a panel sees what the test
 * wrote just before it is shown. Answers come later than the calls that ask for them, so checks
 * wait with Until, Settle or player.Wait first.
 */
#include "core/GameOption.h"
#include "core/Messages.h"
#include "core/time/TimeScaler.h"
#include "data/lookups/Stages.h"
#include "data/tables/TableManager.h"
#include "engine/ui/UiDriver.h"
#include "game/commands/rewards/EventCommands.h"
#include "game/field_pvp/PVPSystemManager.h"
#include "records/Mine.h"
#include "records/Pvp.h"
#include "tests/game/OnServer.h"
#include "ui/framework/UIMessageBox.h"
#include "ui/spare/Matching.h"
#include "ui/spare/UIDungeonStageList_Old.h"
#include "ui/stages/arena/UIPanel_ArenaRank.h"
#include "ui/stages/entry/CountPanels.h"
#include "ui/stages/entry/StageEntry.h"
#include "ui/stages/map/UIPanel_MyDungeonList.h"
#include "ui/stages/pvp/UIPanel_PVPCharacterSelect.h"
#include "ui/stages/pvp/UIPanel_PVPLobby.h"
#include "ui/stages/results/UIPanel_StageClear.h"

namespace {

struct StagePanels : OnServer {
  using enum EUIPanelType;

  // Runs before the test's body, so the TimeScaler is in the scene before a panel is loaded.
  StagePanels() { engine.Create("Time").AddComponent<TimeScaler>(); }

  template <class Panel>
  Panel& Load(EUIPanelType type) {
    // The panel may still be loading when GetPanel returns; its result stays null until then. A
    // panel of another class than asked for makes the reference cast throw, which ends the test at
    // once.
    const auto loading = UIManager::Instance()->GetPanel(type);
    Until([&] { return loading.Result() != nullptr; });
    return dynamic_cast<Panel&>(**loading.Result());
  }
  // The object the layout makes must itself carry a T, because the pointer is followed without a
  // check.
  template <class T>
  T& Make(const std::string& layout) {
    return *LayoutRef{layout}.Make(UIManager::GO())->GetComponent<T>();
  }
  // The texts of all labels of that name that show.
  static std::vector<std::string> Labels(const Component& within, std::string_view name) {
    std::vector<std::string> texts;
    for (const Text* label : within.object().GetComponentsInChildren<Text>())
      if (label->object().name == name) texts.push_back(label->GetText());
    return texts;
  }
  // With no such label showing, at(0) throws and the test fails there, instead of reading past the
  // end.
  static std::string Label(const Component& within, std::string_view name) { return Labels(within, name).at(0); }
  // Compares whole texts with the string from the table, so a label that merely contains the words
  // does not count.
  static bool Shows(int32_t text) {
    const auto labels = UIManager::GO()->GetComponentsInChildren<Text>();
    return std::ranges::count(labels, TableManager::GetString(text), &Text::GetText) > 0;
  }

  // Says yes to what is asked next.
  void Agree() {
    // The question may open some frames after the tap that causes it, so confirming right away
    // could come too early.
    Until([] { return UIManager::Instance()->IsShowingPanel(Panel_MessageBox); });
    Load<UIMessageBox>(Panel_MessageBox).OnBtnConfirm();
  }

  // The base class is built before this member, so the engine it refers to already exists.
  engine::UiDriver player{engine, 0.05};
};

TEST_F(StagePanels, TheCountOfSweepsEndsAtTicketsEntriesAndTen) {
  auto& panel = Load<UIPanel_MopupDungeon>(Panel_MopupDungeon);
  const int32_t cost = FindStage(6000, 1)->_add_enter_cost;
  const struct {
    // The smallest bound wins: 25 brooms and 30 entries end at the fixed 10, and 3 brooms with 8
    // entries end at 3. With no entries left, extra tickets worth twice the cost pay for 2 sweeps
    // although there are 5 brooms, and only then does the label ask for extra tickets.
    int32_t brooms, left, extra, most, extra_needed;
  } cases[] = {{25, 30, 0, 10, 0}, {3, 8, 0, 3, 0}, {5, 0, 2 * cost, 2, 2 * cost}};
  auto& count = *panel.object().GetComponentInChildren<AmountChooser>(true);
  const auto open = [&](int32_t brooms, int32_t left, int32_t extra) {
    hero().stages_mopping_ticket->stage_mopping_ticket = brooms;
    hero().stages_extra_enter_ticket->stage_limit_ticket = extra;
    // Sets all limits alike, so the test need not know which of them belongs to the stage.
    for (const auto& limit : hero().stages_enter_limit) limit->stage_remain_limit = left;
    panel.Init(6000, 1, {});
  };
  for (const auto& [brooms, left, extra, most, extra_needed] : cases) {
    open(brooms, left, extra);
    // One step far too large has to end at the top, and one more step from there must neither pass
    // it nor wrap around.
    count.OnClick_Step(99999);
    count.OnClick_Step(1);
    EXPECT_EQ(count.Amount(), most);
    EXPECT_EQ(Label(panel, "textExtraTicket"), engine::Format("Gate tokens: {0} / {1}", extra, extra_needed));
  }
  // Five brooms alone are not enough: without entries or extra tickets the button is dead and a
  // text tells when the stage opens again.
  open(5, 0, 0);
  EXPECT_FALSE(panel.object().FindDeep("btnMopup")->GetComponent<Button>()->interactable);
  EXPECT_TRUE(Label(panel, "textDisableMopup").starts_with("Open again in"));
  must_agree = false;
}

TEST_F(StagePanels, SeveralSweepsHaveOneResultThatStopsAtANewLevel) {
  // Leaves the hero 100 experience short of the next level on the server, so that the sweeps push
  // it over and the level-up panel has to follow the result.
  Arrange([](server::World&, server::HeroRecord& hero) { hero.stat->exp = hero.stat->exp_max - 100; });
  auto& panel = Load<UIPanel_MopupDungeon>(Panel_MopupDungeon);
  const int32_t brooms = StageRules::MopupTickets();
  panel.Init(6000, 1, {});
  panel.object().GetComponentInChildren<AmountChooser>()->Set(3);
  panel.OnBtnMopUp();
  Until([] { return UIManager::Instance()->IsShowingPanel(Panel_MopupClear); });
  // Three sweeps cost three tickets but lead to a single result panel.
  EXPECT_EQ(StageRules::MopupTickets(), brooms - 3);
  Until([] { return UIManager::Instance()->IsShowingPanel(Panel_PlayerLevelUp); });
}

TEST_F(StagePanels, ASecondTapCostsNoSecondTicketAndWhatWasNeverClearedNone) {
  const auto& stage = *FindStage(6000, 1);
  const int32_t brooms = StageRules::MopupTickets();
  const auto sweep = [&] { return StageEntry::MopUp(stage, 1, [] {}); };
  // The second call comes before the answer to the first, and has to be refused while that one is
  // under way.
  EXPECT_TRUE(sweep());
  EXPECT_FALSE(sweep());
  Until([&] { return StageRules::MopupTickets() < brooms; });
  // Gives a second request, had one been sent, the time to take its ticket before the count is
  // compared.
  Settle();
  EXPECT_EQ(StageRules::MopupTickets(), brooms - 1);

  // Without a clear of this dungeon the sweep is refused with a message, though tickets are left.
  std::erase_if(hero().stage_clears, [](const auto& clear) { return clear->dungeon_id == 6000; });
  EXPECT_FALSE(sweep());
  EXPECT_TRUE(Shows(3177 /* Clear this stage first. */));
}

TEST_F(StagePanels, AHeroWithoutEntriesStaysWhereItIs) {
  // Asked again and again until the server refuses, which uses up the entries on the server's side
  // as well.
  const auto enter = [](auto done) { WebClientController::EnterStage(40000, 1, {}, done); };
  while (Hear<WebClientRespose>(enter) == WebClientRespose::Success) continue;
  // Set beforehand to see that the refused request puts it back to None; otherwise the check at
  // the end would prove nothing.
  GameOption::Instance()._show_worldmap_item = GameOption::EWorldMapItems::Mine;
  EXPECT_EQ(Hear<WebClientRespose>([](auto done) { StageEntry::Request(40000, 1, {}, done); }),
            WebClientRespose::NotAvailable);
  // A message box would need a moment to open, so its absence is checked only after half a second.
  player.Wait(0.5);
  EXPECT_FALSE(UIManager::Instance()->IsShowingPanel(Panel_MessageBox));
  EXPECT_EQ(GameOption::Instance()._show_worldmap_item, GameOption::EWorldMapItems::None);
}

TEST_F(StagePanels, APinchStopsAtItsEndsAndKeepsThePlaceUnderTheFingers) {
  Load<UIPanel_MyDungeonList>(Panel_MyDungeonList).Show();
  player.Wait(0.3);
  const SceneObject& map = player.Find("_worldMap")->object();
  const SceneObject& place = player.Find("World_Field")->object();
  // Taken before the map is scaled, as the point both fingers are centred on and the place is
  // later measured against.
  const Vec2 center = place.Position().xy();
  const auto pinch = [&](float from, float to) {
    // The fingers lie above and below the centre, at equal distances, so their middle never moves.
    for (const int finger : {0, 1}) player.Press(center + Vec2{0, finger ? from : -from}, finger);
    for (int step = 1; step <= 20; ++step) {
      // Twenty small moves instead of one jump: from 100 to 220 the first step is at 106.
      const float apart = std::lerp(from, to, static_cast<float>(step) / 20);
      for (const int finger : {0, 1}) player.MoveTo(center + Vec2{0, finger ? apart : -apart}, finger);
    }
    // The fingers stay down for a second, so the map can come to rest before they let go.
    player.Wait(1);
    for (const int finger : {0, 1}) player.Release(finger);
  };
  // Spreads the fingers to 2.2 times their distance, yet the scale has to end at 1, with the place
  // less than 12 units from where it was.
  pinch(100, 220);
  EXPECT_FLOAT_EQ(map.LocalScale().x, 1);
  EXPECT_LT((place.Position().xy() - center).Length(), 12);
  // 90 / 300 is 0.3, which would take the scale from 1 to below its lower end, so it has to stop
  // at 0.4.
  pinch(300, 90);
  EXPECT_FLOAT_EQ(map.LocalScale().x, 0.4f);
}

TEST_F(StagePanels, TheClearBannerTakesTheNextStageByItselfWhileTheGameStandsStill) {
  auto& banner = Load<UIPanel_StageClear>(Panel_StageClear);
  int32_t next = 0;
  banner.eventNextStage = [&] { ++next; };
  banner.Show();
  // Continuing by hand must also stop the countdown: 11 seconds later the next stage has still not
  // been asked for.
  banner.Click_Continue();
  player.Wait(11);
  banner.Show();
  // Brackets the end of the countdown: nothing after 9.5 seconds, one call after 11. It has to run
  // on real time, since the game's time scale is 0 meanwhile.
  player.Wait(9.5);
  EXPECT_EQ(next, 0);
  EXPECT_EQ(engine.clock.time_scale, 0);
  player.Wait(1.5);
  EXPECT_EQ(next, 1);
  EXPECT_EQ(engine.clock.time_scale, 1);
}

TEST_F(StagePanels, AMatchIsAnsweredOnceAndNotAtAllWhenTheTimeIsUp) {
  auto& question = Load<UIPanel_MatchingConfrim>(Panel_MatchingConfrim);
  std::vector<bool> answers;
  question.pOnResult([&](bool accepted) { answers.push_back(accepted); });
  question.Show("Fight?", "A match!");
  // After 10.5 seconds the tap comes too late: no answer is given, no notice opens, and the
  // question itself is still showing.
  player.Wait(10.5);
  player.Tap("_btnConfrim");
  EXPECT_TRUE(answers.empty() && question.IsShow());
  EXPECT_FALSE(UIManager::Instance()->IsShowingPanel(Panel_MatchingNotice));

  question.Show("Fight?", "A match!");
  player.Wait(0.3);
  player.Tap("_btnConfrim");
  // The cancel after the accepting tap must not add a second answer.
  question.OnBtnCancel(false);
  EXPECT_EQ(answers, std::vector{true});
}

TEST_F(StagePanels, TheFighterShownIsPickedWhenTheTimeIsUp) {
  auto& panel = Load<UIPanel_PVPCharacterSelect>(Panel_PVPCharacterSelect);
  std::vector<int32_t> picks;
  panel._eventSelectPVPCharacter = [&](const auto& fighter) { picks.push_back(fighter._key); };
  panel.Show();
  // Only shows fighter 4; the pick itself is left to the countdown, which ends between 18.5 and
  // 19.5 seconds.
  panel.OnClick_Character(4);
  player.Wait(18.5);
  EXPECT_TRUE(picks.empty());
  player.Wait(1);
  EXPECT_EQ(picks, std::vector{4});
}

TEST_F(StagePanels, TheArenasRankingComesTwentyAtATimeAndFindsTheHero) {
  const engine::Template layout = engine.Get<engine::LayoutFiles>().Read("<ArenaRank/>", "test");
  auto& page = *Instantiate(layout.root(), UIManager::GO()).GetComponent<UIPanel_ArenaRank>();
  page.Refresh({45, std::make_shared<DBGame_tb_pvp_nvsn_player_rank>()}, 35);
  page.Show();
  // 45 rows come as 20, 20 and 5. The last 45 shows that asking for more at the end adds nothing.
  for (const size_t rows : {20, 40, 45, 45}) {
    EXPECT_EQ(Labels(page, "rank").size(), rows);
    page.OnClick_MoreRank();
  }
  page.OnClick_MyRank();
  // The hero is 35th. The page then starts at 26, so the hero stands at index 9, since 26 + 9 =
  // 35, and is the one in colour.
  EXPECT_EQ(Label(page, "rank"), "26");
  EXPECT_EQ(Labels(page, "rank").at(9), "<color=#FFCC00>35</color>");
}

TEST_F(StagePanels, TheOlderListEndsAtTheFirstStageThatIsNotMastered) {
  // Leaves 1001 as the only cleared stage of this dungeon, so the list holds just 1002, the next
  // one, and nothing behind it.
  std::erase_if(hero().stage_clears,
                [](const auto& clear) { return clear->dungeon_id == 1000 && clear->stage_no > 1; });
  auto& list = Make<UIDungeonStageList_Old>("UIDungeonStageList_Old");
  list.Init(1);
  ASSERT_EQ(list.pEntries().size(), 1u);
  EXPECT_EQ(list.pEntries()[0]->StageInfo()->_key, 1002);
}

TEST_F(StagePanels, ABossOfTheOlderListComesBackAfterItsWait) {
  for (const auto& clear : hero().stage_clears) clear->remain_seconds = 2;
  auto& list = Make<UIDungeonStageList_Old>("UIDungeonStageList_Old");
  list.Init(1);
  MyDungeonStageItem_Old& entry = *list.pEntries().at(0);
  // Turns an entry the list has made into the one for 6004, whose clear now has 2 seconds to wait.
  entry.Init(6004, true, {}, {});
  EXPECT_EQ(Label(entry, "_remain_seconds"), "00 : 02");
  player.Wait(3.5);
  EXPECT_TRUE(entry.object().FindDeep("_btnEnter")->IsActive());
}

TEST_F(StagePanels, TheRaidsHitsShowOneByOneAndNeverTakeMoreThanTheBossHas) {
  auto& lobby = Load<UIPanel_Base>(Panel_RaidLobby);
  lobby.Show();
  Settle();
  // Set after Settle, so that answers to the opening of the lobby are in before and cannot replace
  // it.
  hero().raid->custom_hp = 1000;
  for (int32_t i = 0; i < 105; ++i)
    ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnNetwork_WorldRaidRecord("Sloe", 50, 100));
  // 500 lost at 50 a hit makes 10 hits counted at once; the other 95 wait in the queue.
  EXPECT_EQ(hero().raid->custom_hp, 500);  // those for which there was no room in the queue
  player.Wait(4);
  // One hit a second: four of them take 200.
  EXPECT_EQ(hero().raid->custom_hp, 300);
  player.Wait(16);
  // Sixteen more hits would take 800 from the 300 left, so the boss has to stop at 0 and not go
  // below.
  EXPECT_EQ(hero().raid->custom_hp, 0);
}

TEST_F(StagePanels, TheLeaguesFightsCanBeBoughtBack) {
  // With an hour left, the day does not change in the middle of the test.
  GlobalData::Instance().pRemainTimeOfToday(3600);
  auto& lobby = Load<UIPanel_PVPLobby>(Panel_PVPLobby);
  for (int32_t fight = 0; fight < 10; ++fight) {
    lobby.Show();
    Settle();
    const auto& offers = hero().pvp_normal_challengers;
    // A winner of 0 marks an offer not fought yet.
    const auto open = std::ranges::find(offers, 0, &DBGame_tb_player_pvp_normal_challengers::winner_id);
    ASSERT_NE(open, offers.end());
    WebClientController::PVPNormal_BeginChallenge((*open)->challenger_id);
    // Stands in for the fight itself: the lobby finds a draw against this challenger when it is
    // shown again.
    PVPSystemManager::Instance().SetUp(PVPSystemManager::EPVPType::Normal, *open, nullptr);
    PVPSystemManager::Instance()._result_type = PVPSystemManager::EPVPResult::Draw;
    lobby.Show();
    Settle();
    // Brings new challengers, so that the next round finds an open offer again.
    lobby.OnClick_RefreshChallengers_Paid();
    Agree();
    player.Wait(0.5);
    Settle();
  }
  EXPECT_EQ(Label(lobby, "_text_remain_try_count"), "0/10");
  lobby.OnClick_ResetTryCount();
  Agree();
  Settle();
  EXPECT_EQ(Label(lobby, "_text_remain_try_count"), "10/10");
}

TEST_F(StagePanels, ARefusedChallengeKeepsTheHeroInTheLobby) {
  GlobalData::Instance().pRemainTimeOfToday(3600);
  Load<UIPanel_PVPLobby>(Panel_PVPLobby).Show();
  Settle();
  // Begins every offered fight behind the lobby's back, so whichever one the button stands for,
  // the server has to refuse it.
  for (const auto& offer : hero().pvp_normal_challengers)  // as if from another device
    WebClientController::PVPNormal_BeginChallenge(offer->challenger_id);
  player.Wait(1);
  player.Tap("_go_btn_challenge");
  Settle();
  EXPECT_TRUE(Shows(312 /* Please come back a little later. */));
  // Still null, so the refused challenge was never set up as a fight.
  EXPECT_EQ(PVPSystemManager::Instance()._challengerInfo, nullptr);
}

TEST_F(StagePanels, TheRewardOfARoundThatEndsWhileTheLobbyIsOpenComesWithTheNewDay) {
  GlobalData::Instance().pRemainTimeOfToday(3600);
  Load<UIPanel_PVPLobby>(Panel_PVPLobby).Show();
  Settle();
  const int32_t rival = hero().pvp_normal_challengers.at(0)->challenger_id;
  WebClientController::PVPNormal_BeginChallenge(rival);
  WebClientController::PVPNormal_FinishChallenge(rival, true);
  Settle();
  // The server's time moves on first; by the time the client's day ends and it asks, the round is
  // already over.
  SkipTime(7 * server::kDay);
  GlobalData::Instance().pRemainTimeOfToday(0);
  Until([] { return UIManager::Instance()->IsShowingPanel(Panel_PVPNormalReward); });
  must_agree = false;  // the medals of a win are put into the bags by the lobby
}

TEST_F(StagePanels, AStoreIsRenewedForNothingOnceItsCountdownEnds) {
  auto& lobby = Load<UIPanel_Base>(Panel_RaidLobby);
  const auto is_offered = [&](const char* button) { return lobby.object().FindDeep(button)->IsActive(); };
  lobby.Show();
  Settle();
  auto& store = *lobby.object().GetComponentInChildren<UILobbyExchange>(true);
  store.Show();
  // Uses up the free renewal, so the button for a paid one shows and a countdown starts.
  store.OnClick_RefreshForceFree();
  Settle();
  ASSERT_TRUE(is_offered("_btn_refrehs_nofree"));

  // Stops 5 seconds short of the end, so the button has to change while the store is open.
  SkipTime(hero().raid_store.at(0)->free_refresh_remainsec - 5);
  store.Show();
  Settle();
  Until([&] { return is_offered("_btn_refrehs_free"); });
  EXPECT_FALSE(is_offered("_btn_refrehs_nofree"));
  EXPECT_TRUE(lobby.object().FindDeep("_btn_refrehs_free")->GetComponent<Button>()->interactable);
}

TEST_F(StagePanels, WhateverAnExchangeSellsTheHeroHasAtOnce) {
  constexpr int32_t kRaidCoin = 1343;
  Give(kRaidCoin, 9000);
  auto& lobby = Load<UIPanel_Base>(Panel_RaidLobby);
  lobby.Show();
  Settle();
  auto& store = *lobby.object().GetComponentInChildren<UILobbyExchange>(true);
  // Goes on renewing the store until gold was among the goods, so that case is covered whatever
  // the server offers first.
  for (bool has_sold_gold = false; !has_sold_gold; store.OnClick_RefreshForceFree()) {
    store.Show();
    Settle();
    player.Wait(1.5);  // the offers come in one after the other
    for (UILobbyGood* offer : store.object().GetComponentsInChildren<UILobbyGood>()) {
      has_sold_gold |= offer->Good()->reward_item_id == server::kGold;
      store.Buy(*offer);
      Settle();
      EXPECT_TRUE(offer->Good()->soldout);
      // Compared after each purchase, so a difference can be put down to the item just bought.
      EXPECT_EQ(DifferencesFromServer(*local), "") << "after item " << offer->Good()->reward_item_id;
    }
  }
}

TEST_F(StagePanels, TheWayToTheArenaAsksTheServerFirst) {
  constexpr int32_t kArena = 4;
  auto& map = Load<UIPanel_MyDungeonList>(Panel_MyDungeonList);
  map.Show();
  auto& gate = *map.object().GetComponentInChildren<UIDungeonEnterancePoint_Village>();
  gate._region_id = kArena;
  // Either answer will do: the map closes in both cases, but the hero may reach the arena only if
  // the server said yes.
  const bool may_join = Hear<bool>([](auto done) { WebClientController::ArenaNvsNCanJoin(done); });
  gate.OnClick();
  player.Wait(1.2);
  Settle();
  EXPECT_FALSE(map.IsShow());
  EXPECT_EQ(hero().region == kArena, may_join);
}

}  // namespace
