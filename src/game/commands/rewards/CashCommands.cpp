/*
 * Asks the server about products of the cash shop and hands the outcome to the caller, mostly
 * without touching the hero. A purchase for real money takes two requests around the platform's
 * own store: RequestPurchaseInAppItem obtains an id, and CreditInAppPurchase later trades that id
 * for the goods. Products without a real price and rentals need one request.
 */
#include "game/commands/rewards/CashCommands.h"

#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "engine/core/Engine.h"
#include "engine/device/Device.h"
#include "game/commands/Command.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "ui/framework/Screens.h"

namespace WebClientController {

void Get_FreeCashItem(Callback<> callback) {
  const auto take = [](const Reply& reply) {
    // Without a result the hero's old times stay.
    if (reply.Has("result")) reply.Update("cashitem_free", TheHero().cashitem_free);
  };
  Send({"/inapp/cashitem_free", Params(), kQuiet}, take, callback);
}

void CanBuyCashItem(const std::string& product_id, Callback<bool> callback) {
  Send({"/inapp/can_buy_item", Params{{"product_id", product_id}}}, Answer(callback, false),
       [](const Reply& reply, auto& answer) {
         // The text appears only when the server has refused. A reply without a result is also
         // answered with false, but this code says nothing about it.
         if (reply.Has("result") && !reply.IsSuccess()) Tell(404 /* You can't buy this right now */);
         answer(reply.IsSuccess());
       });
}

void Buy_NonCashItem(const std::string& product_id, Callback<bool, const PurchasedItems&> callback) {
  Send({"/inapp/buy_non_cash_item", Params{{"product_id", product_id}}}, Answer(callback, false, {}),
       [](const Reply& reply, auto& answer) {
         if (reply.IsSuccess()) answer(true, reply.ListOf<DBGame_tb_data_purchased_item>("items"));
       });
}

void CreditInAppPurchase(int32_t request_id, const std::string& product_id,
                         Callback<bool, const PurchasedItems&, bool> callback) {
  Send({"/inapp/credit", Params{{"request_id", Dec(request_id)}, {"product_id", product_id}}, kQuiet},
       Answer(callback, false, {}, false), [](const Reply& reply, auto& answer) {
         // Forgotten means a numeric result of 0: 1 gives true and not forgotten, 0 gives false
         // and forgotten, -1 gives false and not forgotten. The check for a number keeps a reply
         // without one from passing for forgotten, which would tell the caller that the announced
         // purchase is lost.
         answer(reply.IsSuccess(), reply.ListOf<DBGame_tb_data_purchased_item>("items"),
                reply.HasNumber("result") && reply.Code() == 0);
       });
}

static const char* NameOfStorePlatform() {
  switch (engine::Engine::Current().Get<engine::Device>().PlatformId()) {
    case engine::Device::Platform::Android: return "android";
    case engine::Device::Platform::Ios: return "ios";
    default: return "unknown";
  }
}

void RequestPurchaseInAppItem(const std::string& product_id, Callback<std::optional<int32_t>> callback) {
  Send({"/inapp/purchase", Params{{"product_id", product_id}, {"os", NameOfStorePlatform()}}},
       Answer(callback, std::nullopt), [](const Reply& reply, auto& answer) {
         // Without a numeric id the callback gets nullopt, and there is nothing to credit later.
         if (reply.HasNumber("request_id")) answer(reply.Int("request_id"));
       });
}

void BuySoulPaidItem(int32_t id, int32_t duration_hour,
                     Callback<bool, const engine::ValueMap*, const std::string&> callback) {
  Answer caller(callback, false, nullptr, "");
  // A duration of 0 passes; only negative ones and ids below 1 fail here.
  if (id < 1 || duration_hour < 0) return caller.Fail();
  Send({"/item/soulpaid/buy", Params{{"item_id", Dec(id)}, {"duration_hour", Dec(duration_hour)}}}, caller,
       [](const Reply& reply, auto& answer) {
         if (!reply.ExpectResult()) return;
         // A listed code becomes a text: -4 gives 406, which the caller receives as the message,
         // with false and no reply.
         const int32_t text = TextOfRefusal(reply.Code(), {{0, 408 /* That didn't work */},
                                                           {-2, 404 /* Not right now */},
                                                           {-3, 405 /* Not any more */},
                                                           {-4, 406 /* Not enough soul stones */},
                                                           {-5, 407 /* The offer has ended */},
                                                           {-6, 730 /* Not again */}});
         if (text != 0) return answer(false, nullptr, TableManager::GetString(text));
         // A code without a text is still tested for success, so an unlisted refusal does not pass
         // for a rental.
         answer(reply.IsSuccess(), reply.map(), "");
       });
}

}  // namespace WebClientController
