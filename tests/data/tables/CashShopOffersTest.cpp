/*
 * Feeds lists of shop offers to TableManager and checks which table rows they change, which offers
 * are listed or can be bought, and how their banner pictures are fetched and kept. An Update call
 * takes a list, and the GetXxxItems_InDuration and IsCanBuy calls then answer from it. The tables,
 * TableManager and GlobalData are reached statically and outlive a test, so the fixture sets up
 * rows and player anew each time. Pictures are requested through SlowServer, which holds each
 * callback until the test answers it.
 */
#include <unistd.h>

#include "core/UtilsPictures.h"
#include "data/GlobalData.h"
#include "data/tables/TableManager.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/graphics/Sprite.h"
#include "engine/graphics/Texture.h"
#include "engine/net/Http.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "tables/CashShop.h"

namespace {

// Answers when the test says so.
class SlowServer : public engine::HttpClient {
 public:
  Ticket Send(const engine::HttpRequest& request, Done done) override {
    urls.push_back(request.url);
    requests.push_back(std::move(done));
    // The ticket is the index into both vectors: the first request gets 0, and Answer(0, ...)
    // replies to it.
    return requests.size() - 1;
  }
  // The callback runs within Abort itself, so an aborted request is finished when the call
  // returns.
  void Abort(Ticket ticket) override { Answer(ticket, {.state = engine::HttpState::Aborted}); }
  void Answer(size_t request, const engine::HttpResponse& response) {
    // The callback is taken out before it runs. It stays alive even if it sends another request
    // and the vector grows, and the empty place it leaves means a request can be answered once
    // only.
    std::exchange(requests[request], nullptr)(response);
  }

  std::vector<std::string> urls;
  std::vector<Done> requests;
};

class CashShopOffersTest : public testing::Test {
 protected:
  CashShopOffersTest() {
    // The process id in the folder name keeps test processes that run side by side from sharing
    // stored pictures.
    setenv("XDG_DATA_HOME", (testing::TempDir() + "offers_" + std::to_string(getpid())).c_str(), 1);
    Table_CashShop_Package::Clear();
    Table_CashShop_Event::Clear();
    Table_CashShop_MainEvent::Clear();
    for (const int32_t key : {1, 2}) {
      // Item 5 and price 99 are starting values by which a test can tell what an offer replaced
      // and what it left alone.
      Table_CashShop_Package::Add({._key = key, ._item_id_1 = 5, ._price_cash = 99});
      Table_CashShop_Event::Add({._key = key});
      Table_CashShop_MainEvent::Add({._key = key});
    }
    GlobalData::Instance()._selected_player = player;
  }

  static engine::ValueList One(engine::ValueMap offer) { return {engine::Value(std::move(offer))}; }
  static bool CanBuy(engine::ValueMap offer) {
    offer["id"] = 1;
    offer["product_id"] = "package_1";
    const engine::ValueList list = One(std::move(offer));
    TableManager::UpdatePackageItems(&list);
    // Compares a count with a bool: with a single offer, 1 listed must go with true and 0 with
    // false.
    EXPECT_EQ(TableManager::GetPackageItems_InDuration().size(), TableManager::IsCanBuyPackageItem(1));
    return TableManager::IsCanBuyPackageItem(1);
  }

  engine::Engine engine;
  // Must be declared after engine, since members are built in that order. The engine owns the
  // server and this is a reference to it.
  SlowServer& server = static_cast<SlowServer&>(engine.Provide<engine::HttpClient>(std::make_unique<SlowServer>()));
  std::shared_ptr<DBGame_tb_player> player = std::make_shared<DBGame_tb_player>();
};

TEST_F(CashShopOffersTest, GoOverTheirRows) {
  // Offer 1 has a row in the package table, offer 9 has none. Fields that an offer names go over
  // the row, the others keep their values, such as the price of 99.
  const engine::ValueList list = {engine::ValueMap{{"id", 1}, {"item_id_1", 7}, {"item_count_5", 3}, {"week_limit", 2}},
                                  engine::ValueMap{{"id", 9}}};
  TableManager::UpdatePackageItems(&list);
  const auto& row = *Table_CashShop_Package::GetItem(1);
  EXPECT_EQ(row._item_id_1, 7);
  EXPECT_EQ(row._item_count_5, 3);
  EXPECT_EQ(row._week_limit, 2);
  EXPECT_EQ(row._price_cash, 99);
  EXPECT_EQ(Table_CashShop_Package::GetItem(2)->_item_id_1, 5);
  EXPECT_EQ(TableManager::GetPackageItems_InDuration().size(), 1u) << "a package without a row is not listed";
  // Package 9 is not listed for want of a row, yet the purchase check lets it through.
  EXPECT_TRUE(TableManager::IsCanBuyPackageItem(9));

  TableManager::UpdateEventItems(&list);
  EXPECT_EQ(TableManager::GetEventItems_InDuration().size(), 2u) << "an event without a row is";
  // A null list removes the offers but does not undo what they wrote: the row keeps item 7 and not
  // its former 5.
  TableManager::UpdatePackageItems(nullptr);
  EXPECT_TRUE(TableManager::GetPackageItems_InDuration().empty());
  EXPECT_EQ(row._item_id_1, 7);
}

TEST_F(CashShopOffersTest, CloseByTimeAndByPurchases) {
  // Zeros leave the offer open, a start above 0 means it has not begun, and a finish below 0 means
  // it is over.
  EXPECT_TRUE(CanBuy({{"remains_start", 0}, {"remains_finish", 0}}));
  EXPECT_FALSE(CanBuy({{"remains_start", 30}}));
  EXPECT_FALSE(CanBuy({{"remains_finish", -1}}));

  auto bought = std::make_shared<DBGame_tb_inapp_limit_week>();
  bought->product_id = "package_1";
  player->inapp_limit_week = {bought};
  // One purchase is on record. It does not matter without a limit, stays below a limit of 2 and
  // uses up a limit of 1.
  EXPECT_TRUE(CanBuy({}));
  EXPECT_TRUE(CanBuy({{"week_limit", 2}}));
  EXPECT_FALSE(CanBuy({{"week_limit", 1}}));
  // The player holds the same object, so the change counts at once: with a negative remains the
  // purchase no longer blocks the offer.
  bought->remains = -1;
  EXPECT_TRUE(CanBuy({{"week_limit", 1}}));
  player->inapp_limit_account = {std::make_shared<DBGame_tb_inapp_limit_account>()};
  player->inapp_limit_account[0]->product_id = "package_1";
  EXPECT_FALSE(CanBuy({{"account_limit", 1}}));

  GlobalData::Instance()._selected_player = nullptr;
  // Without a selected player an offered package cannot be bought, while package 2, which is not
  // on offer, still passes.
  EXPECT_FALSE(CanBuy({}));
  EXPECT_TRUE(TableManager::IsCanBuyPackageItem(2));

  GlobalData::Instance()._selected_player = player;
  const engine::ValueList open = One({{"id", 1}}), closed = One({{"id", 1}, {"remains_start", 1}});
  TableManager::UpdateEventItems(&open);
  TableManager::UpdateMainEventItems(&closed);
  EXPECT_FALSE(TableManager::IsCanBuyEventItem(1)) << "an offer in both lists passes both checks";
}

TEST_F(CashShopOffersTest, BannersAreKeptOnTheDevice) {
  const engine::ValueList list = {engine::ValueMap{{"id", 1}, {"image_url", "http://here/lamp.png"}},
                                  engine::ValueMap{{"id", 2}, {"image_url", "http://here/broken.png"}}};
  TableManager::UpdateEventItems(&list);
  // The language code is appended to each address, here ".en".
  ASSERT_EQ(server.urls, (std::vector<std::string>{"http://here/lamp.png.en", "http://here/broken.png.en"}));
  // Two pixels by one, four bytes each, make the 8 bytes.
  const std::vector<uint8_t> png = engine::EncodePng({2, 1, std::vector<uint8_t>(8, 255)});
  server.Answer(0, {.state = engine::HttpState::Finished, .status = 200, .body = std::string(png.begin(), png.end())});
  // The answer is a success by its status, so only the attempt to read the body as a picture shows
  // that it is none.
  server.Answer(1, {.state = engine::HttpState::Finished, .status = 200, .body = "<html>Please log in</html>"});
  const auto offers = TableManager::GetEventItems_InDuration();
  ASSERT_TRUE(offers[0]->texture);
  EXPECT_EQ(offers[0]->texture->Width(), 2);
  EXPECT_FALSE(offers[1]->texture);

  TableManager::UpdateMainEventItems(&list);
  EXPECT_TRUE(TableManager::GetMainEventItems_InDuration()[0]->texture);
  // The lamp comes from the device without a request and the broken one is asked for again, which
  // makes 2 + 1 = 3.
  EXPECT_EQ(server.urls.size(), 3u) << "only what is no picture is asked for again";

  engine::LogCapture log;
  // The third request is still open, so Destroy aborts it and its callback logs the line. The
  // second Destroy has to find nothing left to abort.
  TableManager::Destroy();
  EXPECT_TRUE(log.Contains("Request Aborted!"));
  TableManager::Destroy();
}

}  // namespace
