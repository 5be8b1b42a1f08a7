/*
 * Carries out resets, boards, prayers, coupons, unbinding, skins and notification switches through
 * requests to the server. A handler that returns early leaves its callback with the fallback given
 * to Answer, false or none. Where the server charges or gives something back, the handler brings
 * the hero, the account or the inventory into line before it answers, so a callback that hears
 * true can read the new state.
 */
#include "game/commands/account/ServiceCommands.h"

#include "app/scenes/Scenes.h"
#include "core/Handler.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "game/commands/Command.h"
#include "game/items/inventory/Inventory.h"
#include "game/realtime/QvClient.h"
#include "records/Account.h"
#include "records/Item.h"
#include "records/Player.h"
#include "records/Pvp.h"
#include "ui/framework/Screens.h"

namespace WebClientController {

// ---- Resets ----

static bool TakeResetStat(const Reply& reply) {
  // Both resets come through here. The same "result" map holds the code and the new stats, so
  // success must be tested before the map is laid over the hero's stat. The derived values are
  // then worked out again from it.
  if (!reply.ExpectResult() || !reply.Result().IsSuccess()) return false;
  reply.Update("result", TheHero().stat);
  TheHero().UpdatePlayerStat();
  return true;
}

void Reset_PlayerStat(bool use_gold, int32_t answer1, int32_t answer2, int32_t answer3, int32_t answer4,
                      int32_t answer5, Callback<bool> callback) {
  const Params params{{"use_gold", Flag(use_gold)}, {"answer1", Dec(answer1)}, {"answer2", Dec(answer2)},
                      {"answer3", Dec(answer3)},    {"answer4", Dec(answer4)}, {"answer5", Dec(answer5)}};
  Send({"/player/reset_stat", params}, Answer(callback, false), [](const Reply& reply, auto& answer) {
    if (TakeResetStat(reply)) return answer(true);
    TellRefusal(reply.Result().Code(), {{-1, 200 /* Not enough gold */}, {-2, 447 /* Not enough soul stones */}});
  });
}

void Reset_PlayerPerk(bool use_gold, Callback<bool> callback) {
  Send({"/player/reset_perk", Params{{"use_gold", Flag(use_gold)}, {"tmp", "null"}}}, Answer(callback, false),
       [](const Reply& reply, auto& answer) {
         if (!TakeResetStat(reply)) return TellRefusal(reply.Result().Code(), {{-1, 200 /* Not enough gold */}});
         // Only the stats are taken from the reply, so the perks have to be emptied by hand. This
         // comes before PlayerEvent_SetPerks(), which would otherwise go out while the old points
         // still stand.
         for (const auto& [id, perk] : TheHero().perks) perk->point = 0;
         if (IsInVillage() && QvClient::Instance()) QvClient::Instance()->PlayerEvent_SetPerks();
         answer(true);
       });
}

// ---- Boards ----

void LoadStatistics_Pvp(Callback<std::optional<Records<DBGame_tb_log_pvp>>> callback) {
  Send({"/statistics/pvp", Params{{"id", 0}}, kQuietWithBar}, Answer(callback, std::nullopt),
       [](const Reply& reply, auto& answer) {
         if (reply) answer(reply.ListOf<DBGame_tb_log_pvp>("result"));
       });
}

void LoadStatistics_Market(int32_t type, Callback<std::shared_ptr<DBGame_tb_stats_market>> callback) {
  Send({"/statistics/market", Params{{"stat_type", type}}}, Answer(callback, nullptr),
       [](const Reply& reply, auto& answer) {
         // Both halves of the board must be there; with one missing the callback gets null and not
         // a half-filled record.
         if (reply.Has("best_seller") && reply.Has("best_buyer")) answer(reply.As<DBGame_tb_stats_market>());
       });
}

void LoadStatistics_Famous(Callback<std::shared_ptr<DBGame_tb_stats_famous>> callback) {
  Send({"/statistics/famous", Params{{"id", 0}}, kQuietWithBar}, Answer(callback, nullptr),
       [](const Reply& reply, auto& answer) { answer(reply.As<DBGame_tb_stats_famous>()); });
}

// ---- Prayers ----

void GetPrays(Callback<std::optional<std::vector<std::string>>> callback) {
  Send({"/pray/get", Params(), kQuietWithBar}, Answer(callback, std::nullopt), [](const Reply& reply, auto& answer) {
    // A missing list leaves the callback with none, while an empty list gives an empty vector, so
    // a failure can be told from a village without prayers.
    if (!reply.List("result")) return;
    std::vector<std::string> prayers;
    for (const engine::Value& row : *reply.List("result")) prayers.push_back(Reply(row.Map()).Text("pray"));
    answer(std::move(prayers));
  });
}

void WritePray(const std::string& pray, Callback<bool> callback) {
  SendForSuccess({"/pray/write", Params{{"pray", pray}}, kQuietWithBar}, callback);
}

void Request_PrayGift(Callback<bool> callback) { SendForSuccess({"/pray/request_gift"}, callback); }

// ---- Coupons, bindings and skins ----

void CheckCoupon(const std::string& coupon, Callback<std::optional<bool>> callback) {
  Send({"/coupon/check/duskmere", Params{{"coupon", coupon}}}, Answer(callback, false),
       [](const Reply& reply, auto& answer) {
         // The callback has three outcomes: true for success, none for -1 and -2, which are
         // explained here, and false for the rest, which the caller has yet to explain.
         if (reply.Code() != -1 && reply.Code() != -2) return answer(reply.IsSuccess());
         Tell(reply.Code() == -2 ? 256022 /* No such coupon */ : 256023 /* This coupon has been used */);
         answer(std::nullopt);
       });
}

static int32_t WhyStillBound(int32_t code) {
  switch (code) {
    case -1: return 256024 /* You don't own this item */;
    case -2: return 256025 /* This item isn't bound */;
    case -3: return 256026 /* This item can't be unbound */;
    default: return 256027 /* Something unknown went wrong */;
  }
}

// Works on copies first, because the change shown is the new sum less the old one and the account
// must still hold the old one then. If Cash() gives 150 and the reply leaves 100 paid and 20
// bonus, the change is 120 - 150 = -30. A balance that the reply does not name keeps its value.
// The sum is widened to 64 bits before the addition.
static void TakeSoulStonesLeft(const Reply& reply) {
  DBGame_tb_account& account = TheAccount();
  auto paid = account.user_cash, bonus = account.user_cash_bonus;
  reply.Update("user_cash", paid);
  reply.Update("user_cash_bonus", bonus);
  ShowChange({.soul = int64_t{paid} + bonus - account.Cash()});
  account.user_cash = paid;
  account.user_cash_bonus = bonus;
}

void Item_ChangeVested(int32_t inven_uid, Callback<bool> callback) {
  Send({"/item/change_vested", Params{{"inven_uid", Dec(inven_uid)}}}, Answer(callback, false),
       [inven_uid](const Reply& reply, auto& answer) {
         if (!reply.Has("result")) return;
         const Reply freed = reply.Result();
         if (!freed.IsSuccess()) return Tell(WhyStillBound(freed.Code()));
         TakeSoulStonesLeft(freed);
         // The reply need not carry the item's row, so it is taken only when it has a numeric id.
         // The slot is looked up after that and cleared of its binding either way, and the
         // broadcast comes last so that listeners see the finished inventory.
         if (freed.HasNumber("id")) Inventory::Instance().TakeRow(freed.As<DBGame_tb_player_inventory>());
         if (const auto slot = Inventory::Instance().GetInvenSlot(inven_uid)) slot->_vested = false;
         ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedInven());
         answer(true);
       });
}

void UpgradeSkin(int32_t skin_id, Callback<bool> callback) {
  Send({"/player/skin/upgrade", Params{{"skin_id", Dec(skin_id)}}}, Answer(callback, false),
       [](const Reply& reply, auto& answer) {
         if (!reply.Result().IsSuccess()) return;
         // The price is the one the server reports, not one worked out here. The upgraded skin
         // itself is not recorded in this handler.
         PaySoulStones(reply.Result().Int("soulstone"));
         Tell(1988 /* It's done! */);
         answer(true);
       });
}

void RefundSkin(int32_t skin_id, Callback<bool> callback) {
  Send({"/player/skin/refund", Params{{"skin_id", Dec(skin_id)}}}, Answer(callback, false),
       [](const Reply& reply, auto& answer) {
         if (!reply.Result().IsSuccess()) return;
         const int32_t refund = reply.Result().Int("soulstone");
         ShowChange({.soul = refund});
         // A refund goes to the bonus part of the balance, and user_cash stays as it is.
         engine::Increase(TheAccount().user_cash_bonus, refund);
         Tell(1989 /* You got your soul stones back */);
         answer(true);
       });
}

// ---- Notifications ----

void GetNotification(Callback<> callback) {
  const auto take = [](const Reply& reply) {
    // Each switch is updated by itself, so one that the reply leaves out keeps its present
    // setting.
    DBGame_tb_account& account = TheAccount();
    reply.Result().Update("noti_market", account.noti_market);
    reply.Result().Update("noti_mail", account.noti_mail);
    reply.Result().Update("noti_pray", account.noti_pray);
    reply.Result().Update("noti_guild", account.noti_guild);
  };
  Send({"/account/get_noti"}, take, callback);
}

void SetNotification(const std::string& key, bool noti_market) {
  // The key becomes the parameter's name as given, so one call sets one switch. The account's
  // record is not changed here, and no callback tells how it went.
  Send({"/account/set_noti", Params{{key, Flag(noti_market)}}, kQuietWithBar});
}

}  // namespace WebClientController
