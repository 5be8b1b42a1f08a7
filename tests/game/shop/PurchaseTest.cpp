/*
 * Buys in the cash shop against a local server and checks that a paid purchase is credited once
 * and that client and server hold the same records. The store used here keeps its callback until a
 * test answers, so time can pass, the line can break or the game can end between request and
 * payment. A test calls Begin, then Answer, then Expect, which lets game time run until the shop
 * manager reports a result. The table of mishaps feeds one parameterised test that counts soul
 * stones after two restarts. The remaining tests cover the product list, free draws, refusals and
 * a few panels that belong to the shop.
 */
#include <filesystem>
#include <unistd.h>

#include "core/time/TimeScaler.h"
#include "data/lookups/CashShop.h"
#include "engine/storage/Preferences.h"
#include "game/shop/InAppManager.h"
#include "records/Channel.h"
#include "records/Stage.h"
#include "server/rewards/SeasonPass.h"
#include "tests/game/OnServer.h"
#include "ui/framework/UIMessageBox.h"
#include "ui/settings/events/UIPanel_LockPattern.h"
#include "ui/shop/UIPanel_AskRewardWithAds.h"
#include "ui/shop/UIPanel_CashItemDuration.h"
#include "ui/shop/UIPanel_CashShop.h"

namespace {

using Outcome = engine::Store::Outcome;
using Result = InAppManager::PurchasedResult;

// A store whose screen stays open until the test answers, and that may miss a confirmation.
struct PatientStore : engine::Store {
  // Holds one callback: a further request replaces the one that is still unanswered, so a test
  // answers the latest purchase.
  void Ask(const Product&, std::function<void(Outcome)> heard) override { answer = std::move(heard); }
  void Confirm(const std::string& id) override {
    // The exchange clears the flag while reading it, so a single confirmation is swallowed and the
    // next one reaches the real store again.
    if (!std::exchange(misses_confirmation, false)) Store::Confirm(id);
  }
  std::function<void(Outcome)> answer;
  bool misses_confirmation = false;
};

struct Purchases : OnServer {
  // The process id keeps test processes that run side by side out of each other's folder. As it
  // also deletes what is there, the constructor uses it to begin empty and the destructor to tidy
  // up.
  static std::string FreshFolder() {
    const std::string folder = testing::TempDir() + "purchases-" + std::to_string(getpid());
    std::filesystem::remove_all(folder);
    return folder;
  }
  Purchases() : OnServer(FreshFolder()) {
    engine.Create("Time").AddComponent<TimeScaler>();
    // Has to precede StartShop, so that purchasing starts with this store. The cast in store()
    // relies on it as well.
    engine.Provide<engine::Store>(std::make_unique<PatientStore>());
    StartShop();
  }
  ~Purchases() override {
    // The server ends before the folder it was given is deleted.
    local.reset();
    FreshFolder();
  }

  PatientStore& store() { return static_cast<PatientStore&>(engine.Get<engine::Store>()); }
  void StartShop() {
    InAppManager::Instance().InitializePurchasing();
    Until([] { return InAppManager::Instance().IsInitialized(); });
    Settle();
  }
  void Pass(double seconds) {
    // Rounding can add a step: ten subtractions of 0.1 from 1 leave about 1.4e-16, so Pass(1)
    // advances eleven times. Pass(0) only settles.
    for (; seconds > 0; seconds -= 0.1) engine.Advance(0.1);
    Settle();
  }

  // Forgets the previous result first, or Expect would take it for the answer to this purchase.
  // The id must belong to a product of the shop, because the item found is dereferenced at once.
  void Begin(const std::string& product_id, bool is_free = false) {
    result.reset();
    InAppManager::Instance().ExcutePurchase(*InAppManager::GetCashShopItem(product_id), is_free,
                                            [this](Result heard) { result = heard; });
  }
  // Takes the callback out before calling it, so a request made during the call can leave its own.
  // A second Answer without a new request throws, as the function is empty by then.
  void Answer(Outcome outcome) { std::exchange(store().answer, nullptr)(outcome); }
  // Gives up after a hundred rounds of about a second. The result is then still empty, which
  // differs from any expected value, so the test fails instead of hanging.
  void Expect(Result expected) {
    for (int32_t rounds = 0; !result && rounds < 100; ++rounds) Pass(1);
    EXPECT_EQ(result, expected);
  }
  template <class Panel>
  Ref<Panel> Open(EUIPanelType type) {
    GlobalData::Instance()._database->cmsDB->configs["cashshop"] = "true";
    UIManager::Instance()->ShowPanel(type);
    Until([&] { return UIManager::Instance()->IsShowingPanel(type); });
    return dynamic_cast<Panel*>(UIManager::Instance()->GetPanel(type).Result()->get());
  }
  void CloseResult() { UIManager::Instance()->HidePanel(EUIPanelType::Panel_CashShopItem_PurchasedResult); }

  // Ends game and server without a word to either, and begins again as that hero.
  void Restart(const std::string& name = "Aldric") {
    // Manager and panels go first, so nothing of a running purchase survives in their memory. What
    // the next start knows has to come from the store, the preferences or the server. Purchasing
    // begins last, when a hero is logged in to receive what is still open.
    InAppManager::Instance().object().Destroy(true);
    UIManager::Instance()->DestroyAll();
    Settle();
    StartServer();
    Play(name);
    StartShop();
  }

  std::optional<Result> result;
};

// ---- Money ----

struct Mishap {
  const char* name;
  void (*happen)(Purchases&);  // while the store asks
  // How often the product must have been credited after the restarts, whatever result the player
  // was told: 0 where nothing was paid.
  int32_t purchases;
};

// The comma operator runs the steps of a row from left to right. Outcome::Silent stands for a
// payment that the game does not hear of, which is why such rows still count a purchase.
const Mishap kMishaps[] = {
    {"NothingGoesWrong", [](Purchases& t) { t.Answer(Outcome::Paid), t.Expect(Result::Success), t.Pass(5); }, 1},
    {"TheStoreRefuses", [](Purchases& t) { t.Answer(Outcome::Refused), t.Expect(Result::Failed); }, 0},
    {"ThePlayerCancels", [](Purchases& t) { t.Answer(Outcome::Cancelled), t.Expect(Result::Failed); }, 0},
    {"ThePlayerTakesHisTime", [](Purchases& t) { t.Pass(30), t.Answer(Outcome::Paid), t.Expect(Result::Success); }, 1},
    {"TheStoreFallsSilent", [](Purchases& t) { t.Answer(Outcome::Silent), t.Expect(Result::WaitForConfirmForSamsung); },
     1},
    {"TheStoreFallsSilentAndThePlayerBuysAgain",
     [](Purchases& t) {
       t.Answer(Outcome::Silent), t.Expect(Result::WaitForConfirmForSamsung);
       // Settling lets the second request reach the store; without it Answer would find no
       // callback. Both purchases are paid, so 600 soul stones are due.
       t.Begin("soul_3"), t.Settle(), t.Answer(Outcome::Paid), t.Expect(Result::Success);
     },
     2},
    {"TheStoreMissesTheConfirmation",
     [](Purchases& t) { t.store().misses_confirmation = true, t.Answer(Outcome::Paid), t.Expect(Result::Success); }, 1},
    {"TheGameEndsBeforeThePayment", [](Purchases& t) { t.Restart(); }, 0},
    {"TheGameEndsAfterThePayment", [](Purchases& t) { t.Answer(Outcome::Silent), t.Restart(); }, 1},
    {"TheGameEndsWhileTheServerCredits",
     [](Purchases& t) { t.Answer(Outcome::Paid), t.engine.Advance(0.01), t.Restart(); }, 1},
    {"TheGameEndsDuringThePresentation",
     [](Purchases& t) { t.Answer(Outcome::Paid), t.Expect(Result::Success), t.Restart(); }, 1},
    {"AnotherHeroPlaysFirst",
     [](Purchases& t) {
       // Aldric's purchase must not go to Maren: it stays open at the store while she plays and is
       // credited once the test restarts as Aldric.
       t.Answer(Outcome::Silent), t.Restart("Maren");
       EXPECT_EQ(engine::Store::Open().size(), 1u);
     },
     1},
    {"TheDeviceLosesItsNote",
     [](Purchases& t) {
       // With the note gone from the preferences, the purchase has to be recovered from what store
       // and server still know.
       t.Answer(Outcome::Silent), t.engine.Get<engine::Preferences>().DeleteKey("IAP_PURCHASES"), t.Restart();
     },
     1},
    {"TheServerForgetsItsNumber",
     [](Purchases& t) {
       t.Answer(Outcome::Silent), t.Expect(Result::WaitForConfirmForSamsung);
       // Twenty later requests, none of them paid, must not keep the first and paid one from being
       // credited.
       for (int32_t others = 0; others < 20; ++others) t.Ask("/inapp/purchase", {{"product_id", "soul_1"}});
     },
     1},
    {"TheServerRestartsBeforeThePayment",
     [](Purchases& t) { t.StartServer(), t.Play("Aldric"), t.Answer(Outcome::Paid), t.Expect(Result::Success); }, 1},
    {"TheLineBreaksOnce",
     [](Purchases& t) {
       t.local->Misbehave("drop:/inapp/credit*1"), t.Answer(Outcome::Paid), t.Expect(Result::Success);
     },
     1},
    {"TheServerFailsTwice",
     [](Purchases& t) {
       t.local->Misbehave("rubbish:/inapp/credit*2"), t.Answer(Outcome::Paid), t.Expect(Result::Success);
     },
     1},
    {"TheServerFailsForGood",
     [](Purchases& t) {
       // Without a count the credit requests go on failing, so the player hears Failed. The
       // payment stands all the same and is credited after a restart, hence the 1.
       t.local->Misbehave("rubbish:/inapp/credit"), t.Answer(Outcome::Paid), t.Expect(Result::Failed);
     },
     1},
};

struct APurchase : Purchases, testing::WithParamInterface<Mishap> {};

TEST_P(APurchase, IsCreditedExactlyOnce) {
  constexpr int32_t kSoulStones = 300;
  const int64_t before = account().Cash();
  Begin("soul_3");
  // A mishap may answer at once, so the store must have been asked before it happens.
  Until([&] { return store().answer != nullptr; });
  GetParam().happen(*this);
  CloseResult();
  Settle();
  EXPECT_EQ(DifferencesFromServer(*local), "");
  // Two starts, because a purchase credited during the first must not be credited again during the
  // second. An empty list at the store shows that it was confirmed.
  for (int32_t starts = 0; starts < 2; ++starts) {
    Restart();
    EXPECT_EQ(account().Cash(), before + GetParam().purchases * kSoulStones);
    EXPECT_TRUE(engine::Store::Open().empty());
  }
}

// The row's name becomes part of the test's name, so it must be unique and hold only letters,
// digits or underscores.
INSTANTIATE_TEST_SUITE_P(, APurchase, testing::ValuesIn(kMishaps), [](const auto& info) { return info.param.name; });

TEST_F(Purchases, OneAtATimeUntilTheNextLogin) {
  Begin("soul_1");
  Settle();
  Begin("gold_1");
  Expect(Result::Wait);
  // The request for soul_1 is still unanswered and has just turned gold_1 away. Starting
  // purchasing again, as a login does, lets go of it. gold_1 then succeeds without an answer from
  // the store, since it is paid in soul stones.
  InAppManager::Instance().InitializePurchasing();
  Begin("gold_1");
  Expect(Result::Success);
  CloseResult();
}

// ---- All products ----

TEST_F(Purchases, ClientAndServerAgreeWheneverThePresentationEnds) {
  engine.clock.time_scale = 0;
  // Closing the result at once, after 2.6 and after 6 seconds cuts the presentation off at
  // different points. The records must match the server's each time, so they cannot depend on how
  // much was watched.
  for (const double watched : {0.0, 2.6, 6.0}) {
    for (const char* product :
         {"gold_2", "ticket_gate", "equipment_3", "resources_2", "soul_1", "pass_1", "package_anvil"}) {
      Begin(product);
      Settle();
      // Products paid in soul stones do not reach the store and leave the callback empty.
      if (store().answer) Answer(Outcome::Paid);
      Until([&] { return result.has_value(); });
      EXPECT_EQ(result, Result::Success) << product;
      Pass(watched);
      CloseResult();
      EXPECT_EQ(DifferencesFromServer(*local), "") << product << " after " << watched;
    }
  }
}

TEST_F(Purchases, EveryProductIsMirrored) {
  Give(99 /* Soul stones */, 10'000);
  std::vector<std::string> products = StoreProducts();
  for (const auto section : {ShopSection::Gold, ShopSection::Ticket, ShopSection::Equipment, ShopSection::Resources})
    for (const BasicProductRow* row : ProductsOfSection(section)) products.push_back(row->_product_id);
  for (const std::string& product : products) {
    Begin(product, InAppManager::IsFreeDrawDue(product));
    Settle();
    if (store().answer) Answer(Outcome::Paid);
    Until([&] { return result.has_value(); });
    Settle();
    CloseResult();
    EXPECT_EQ(result, Result::Success) << product;
    EXPECT_EQ(DifferencesFromServer(*local), "") << product;
  }
  // Compares the tickets that the client counted up by itself with those that a new login loads
  // from the server.
  const auto tickets = [] {
    return std::pair(hero().stages_extra_enter_ticket->stage_limit_ticket,
                     hero().stages_mopping_ticket->stage_mopping_ticket);
  };
  const auto mirrored = tickets();
  Play("Aldric");
  EXPECT_EQ(mirrored, tickets());
}

TEST_F(Purchases, AFreeDrawCostsNothingOnce) {
  const auto shop = Open<UIPanel_CashShop>(EUIPanelType::Panel_CashShop);
  // Makes one draw, confirms whatever question it raises and returns the soul stones it cost: 0
  // for a free draw, 60 for a paid one.
  const auto draw = [&] {
    const int64_t before = account().Cash();
    shop->_gotcha_equiupment_items.at(0)->OnClick();
    Pass(0.5);
    for (auto* question : UIManager::Instance()->GetShowingPanels<UIMessageBox>()) question->OnBtnConfirm();
    Pass(0.5);
    CloseResult();
    EXPECT_EQ(DifferencesFromServer(*local), "");
    return before - account().Cash();
  };
  // The first answer to the free draw is unreadable. The draw must still cost nothing and be used
  // up, so that the second costs 60.
  local->Misbehave("rubbish:/inapp/cashitem_free*1");
  EXPECT_EQ(draw(), 0);
  EXPECT_EQ(draw(), 60);

  // The client hears of the next one in passing, as when a letter is emptied.
  SkipTime(server::kDay);
  Give(1 /* Gold */);
  EXPECT_EQ(draw(), 0);
  EXPECT_EQ(draw(), 60);
}

TEST_F(Purchases, ARefusalBringsThePurseUpToDate) {
  // Empties the purse on the server alone, so the client tries to buy with a balance that is out
  // of date. The refusal has to bring it down to 0.
  OnTheServer([](server::World& world, server::HeroRecord& hero) {
    server::SpendSoulStones(world.AccountOf(hero), world.AccountOf(hero).record->Cash());
  });
  Begin("gold_1");
  Expect(Result::Failed);
  EXPECT_EQ(account().Cash(), 0);
}

TEST_F(Purchases, TheTutorialsGiftIsAddedOnce) {
  const int64_t before = account().Cash();
  Open<UIPanel_CashShop>(EUIPanelType::Panel_CashShop)->GetFreeCashForTutorial();
  Settle();
  // Six more seconds give a second addition time to show, which would make it 1000 instead of 500.
  Pass(6);
  EXPECT_EQ(account().Cash(), before + 500);
}

TEST_F(Purchases, ThePassIsLoadedAnewWhenItsSeasonEnds) {
  // Leaves a minute of the month, and the login that follows tells the client so. The panel opened
  // below stays open past the end and must turn to 0 by itself.
  local->Visit([](server::World& world) { world.SkipTime(world.clock.SecondsLeftOfMonth() - 60); });
  Play("Aldric");
  OnTheServer(server::CountClearForSeason);
  const Text& clears =
      *Open<UIPanel_Base>(EUIPanelType::Panel_Pass)->object().FindDeep("_text_stage_clear_count")->GetComponent<Text>();
  EXPECT_NE(clears.GetText(), "0");
  SkipTime(60);
  Pass(70);
  EXPECT_EQ(clears.GetText(), "0");
}

TEST_F(Purchases, ABoughtPetComesAlong) {
  Ask("/item/soulpaid/buy", {{"item_id", "9101"}, {"duration_hour", "6"}});
  // The pet was bought by a plain request past the client, so the belongings must be loaded before
  // the manager can bring it along.
  WebClientController::ReloadBelongings();
  InAppManager::Instance().OnBoughtPetPackage();
  Settle();
  Pass(1);
  EXPECT_NE(hero().pet_id, 0);
  // The default of 1 tells a stored 0 from a key that was not written.
  EXPECT_EQ(engine.Get<engine::Preferences>().GetInt("PET_BUY_FIRST", 1), 0);
}

TEST_F(Purchases, AFilmIsAgreedToOnlyBehindTheLockPattern) {
  UIManager& ui = *UIManager::Instance();
  ui.ShowPanel(EUIPanelType::Panel_AskRewardWithAds);
  Pass(1);
  auto& question = *ui.GetShowingPanels<UIPanel_AskRewardWithAds>().at(0);
  std::vector<bool> answers;
  question.Init("Watch?", [&](bool confirmed) { answers.push_back(confirmed); });
  // Detached, because the answer waits for the lock pattern and the test has to go on to confirm
  // it. The later cancel must not add a second answer.
  Detach(question.OnBtnConfrim());
  Pass(1);
  EXPECT_TRUE(answers.empty());
  ui.GetShowingPanels<UIPanel_LockPattern>().at(0)->OnClick_Confirm();
  question.OnBtnCancel();
  EXPECT_EQ(answers, std::vector{true});
}

TEST(Rental, EveryWholeDayTakesAPercentOff) {
  // At 10 an hour, 24 hours are one day: 240 less 1 percent is 237.6, cut to 237. 168 hours are
  // seven days: 1680 less 7 percent gives 1562. Ten hours hold no whole day and cost the full 100.
  const std::pair<int32_t, int32_t> prices[] = {{1, 10}, {10, 100}, {24, 237}, {168, 1562}, {360, 3060}, {720, 5040}};
  for (const auto& [hours, price] : prices) EXPECT_EQ(UIPanel_CashItemDuration::PriceOf(10, hours), price) << hours;
}

}  // namespace
