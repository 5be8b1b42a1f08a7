// Our own server takes a number in either form; the game's may not. These are the requests whose form one would not guess.
#include "engine/crypto/Base64.h"
#include "engine/value/Json.h"
#include "engine/value/MessagePack.h"
#include "game/commands/account/ServiceCommands.h"
#include "game/commands/adventures/PvpCommands.h"
#include "game/commands/adventures/RaidCommands.h"
#include "game/commands/adventures/TowerCommands.h"
#include "game/commands/items/ImprovementCommands.h"
#include "game/commands/items/StoreCommands.h"
#include "game/commands/rewards/EventCommands.h"
#include "game/spare/SupportCommands.h"
#include "net/messages/player_event.proto.txt.pb.h"
#include "tests/game/OnServer.h"
#include "tests/net/http/FakeHttp.h"

using namespace WebClientController;

// Sends each request to a fake HTTP client and unpacks what would have gone out: Base64 in the
// first form field, a RestAPIPacket in that, and MessagePack in its data. Written as JSON, a
// number sent as text has quotes and a bare one has none; deleting a player needs both.
TEST_F(OnServer, RequestsGoOutInTheFormThatTheServerReads) {
  const struct {
    std::function<void()> send;
    std::string_view path, parameters;  // as JSON; empty for none at all
  } kRequests[] = {
      {[] { TermAgreement(); }, "/account/set_term_agree", ""},
      {[] { GetAccountCash({}); }, "/account/cash", "{}"},
      {[] { LoadTableData(); }, "/table/tb_data_cash", R"({"os":"aos"})"},
      {[] { DeletePlayer(7, "u", {}); }, "/player/delete", R"({"player_id":"7","unique_id":"u","delete_limit":1})"},
      {[] { GetPlayerShopWeapons({}); }, "/item/get_player_shop_weapons", R"({"tmp":"0"})"},
      {[] { Item_Reinforce(0, 7, 1, 2, 3, 4, -1, {}); }, "/item/reinforce_v3",
       R"({"equip_uid":"0","inven_uid":"7","protect_slotId":"0"})"},
      {[] { LoadStatistics_Market(2); }, "/statistics/market", R"({"stat_type":2})"},
      {[] { Infinite_EnterStage_Weekly(3); }, "/stage/enter_infinite_weekly", R"({"request_level":"3"})"},
      {[] { Raid_GetRank(); }, "/stage/get_raidrank", R"({"data":"1"})"},
      {[] { ArenaNvsNGetRank(); }, "/arena/pvp_nvsn_rank", R"({"game_id":"0"})"},
      {[] { PVPNormal_Store_Buy(5); }, "/pvp/normal/buy_store", R"({"id":"5"})"},
      {[] { PVPNormal_FinishChallenge(5, true); }, "/pvp/normal/finish_challenge", R"({"challenger_id":5,"is_win":1})"},
  };
  must_agree = false;
  const engine::LogCapture complaints;
  auto& http = static_cast<FakeHttp&>(engine.Provide<engine::HttpClient>(std::make_unique<FakeHttp>()));
  // A good answer without data, which ends a request and brings nothing to take in.
  const std::string no_data(engine::AsText(engine::WriteMessagePack(engine::ValueMap{{"data", engine::Value()}})));

  for (const auto& [send, path, parameters] : kRequests) {
    send();
    // The request may go out only some frames later. As each one is answered before the next is
    // sent, the last entry in the list of sent ones belongs to this round.
    Until([&] { return !http.waiting.empty(); });
    PlayerEvent::RestAPIPacket packet;
    ASSERT_TRUE(
        packet.ParseFromString(std::string(engine::AsText(*engine::FromBase64(http.sent.back().form[0].second)))));
    const auto sent = engine::ReadMessagePack(engine::AsBytes(packet.data()));
    EXPECT_EQ(packet.cmd(), path);
    // No parameters and an empty map are different things here: the first request has no data and
    // gives an empty text, the second gives {}.
    EXPECT_EQ(sent ? engine::WriteJson(*sent) : "", parameters);
    http.Answer(
        {.state = engine::HttpState::Finished, .status = 200, .message = "", .body = no_data, .set_cookie = {}});
  }
}
