/*
 * Handles buying the house and its cases, sleeping for a buff, and moving items between the bags
 * and the places of storage. A purchase writes the new furniture and rows into the hero's data,
 * while a storage move hands the reply to the caller to apply. Swaps within a case work the other
 * way round: the move is already visible, and a failure is undone by a reload. Sleeping takes two
 * steps, the request and then the fetch of the buff, and a successful sleep is answered after the
 * second.
 */
#include "game/commands/items/HouseCommands.h"

#include "core/GameOption.h"
#include "data/PlayedHero.h"
#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/commands/account/StatCommands.h"
#include "game/commands/items/ItemCommands.h"
#include "game/hero/PlayerAutoOption.h"
#include "game/items/inventory/Inventory.h"
#include "records/Item.h"
#include "records/Player.h"
#include "tables/Buff.h"
#include "ui/framework/Screens.h"
#include "ui/hud/UIPanel_Log.h"

namespace WebClientController {
namespace {

// The three purchases end here. A refusal leaves house and bags as they were; a success updates
// both, so neither lags behind the other.
bool TakeFurniture(const Reply& reply) {
  if (!reply.IsSuccess()) return false;
  reply.Update("house", TheHero().house);
  Inventory::Instance().TakeRows(reply);
  return true;
}

// `refused` is finished text, `unanswered` a text key. A reply with a "result" other than success
// shows the first and answers true; one without a "result" shows the second and answers false. If
// there is no reply at all, nothing is shown, but the reload still takes place and the answer is
// false.
void MoveInCase(const char* path, Params params, const std::string& refused, int32_t unanswered,
                Callback<bool> callback) {
  Send({path, std::move(params), kQuietWithBar, true}, Answer(callback, false), [=](const Reply& reply, auto& answer) {
    if (reply.IsSuccess()) return answer(true);
    if (reply) Tell(reply.Has("result") ? refused : TableManager::GetString(unanswered));
    ReloadBelongings({}, false);  // undoes the move
    answer(reply.Has("result"));
  });
}

// ---- Sleep ----

constexpr int32_t kWideAwake = 396;

void TellWhenToSleep(int32_t minutes) {
  // The hero's words, by the least minutes for which they are said.
  constexpr std::pair<int32_t, int32_t> kWords[] = {{61, kWideAwake},
                                                    {31, 397 /* I couldn't sleep if I tried */},
                                                    {11, 398 /* Perhaps a nap in a little while */},
                                                    {6, 399 /* My eyelids are getting heavier */},
                                                    {2, 400 /* Nearly bedtime */},
                                                    {INT32_MIN, 401 /* One more minute */}};
  // The first band that fits wins, so the bands must stay in falling order: 25 minutes fail 61 and
  // 31 and stop at 11. INT32_MIN fits whatever is left, so the search always ends on an entry.
  const auto words = std::ranges::find_if(kWords, [&](const auto& band) { return minutes >= band.first; });
  UIPanel_Log::Monologue(TableManager::GetString(words->second));
  // Hours are rounded down: 150 minutes are told as 2 h, while exactly 60 are still told in
  // minutes.
  UIPanel_Log::WriteLogStatic(minutes > 60 ? TableManager::GetString(402 /* Again in {0} h */, minutes / 60)
                                           : TableManager::GetString(403 /* Again in {0} min */, minutes));
}

void FetchDream(int32_t buff_id, Callback<bool, int32_t> callback) {
  // The sleep has already succeeded, so the outcome of this fetch is ignored and the caller hears
  // true in any case. If the table has no row for the buff, its name is given as 0.
  GetPlayerBuff(buff_id, [buff_id, callback](bool) {
    const auto* buff = RowOf<Table_Buff>(buff_id);
    if (buff && buff->_type == EBufType::Bf_AutoPotion) {
      // A buff of this type turns on the automatic use of both kinds of potion. Both are set
      // before the one Save, so they are stored together.
      PlayerAutoOption& options = PlayerAutoOption::Instance();
      options._isAutoPotion_HP = options._isAutoPotion_MP = true;
      options.Save();
    }
    callback(true, buff ? buff->_name : 0);
  });
}

// House and inn share this method and one _sleep_time, so a sleep in either also holds back the
// next one in the other.
void GoToSleep(const char* path, Callback<bool, int32_t> callback) {
  constexpr float kAwakeSeconds = 600;
  const auto now = [] { return static_cast<float>(engine::Engine::Current().clock.real_time); };
  Answer caller(callback, false, 0);
  // A time of 0 counts as no sleep yet. After a sleep at 1000 s, a try at 1500 s is 500 s later
  // and is refused without a request; at 1600 s the gap is 600, no longer below the limit, and the
  // request goes out.
  if (const float slept = GameOption::Instance()._sleep_time; slept > 0 && now() - slept < kAwakeSeconds) {
    UIPanel_Log::Monologue(TableManager::GetString(kWideAwake));
    return caller.Fail();
  }
  Send({path, Params(), kQuietWithBar}, caller, [now](const Reply& reply, auto& answer) {
    if (reply.Code() > 0) {
      // Set only when the server has let the hero sleep, so a refusal doesn't start the ten
      // minutes.
      GameOption::Instance()._sleep_time = now();
      // The answer is handed on to FetchDream, which gives it once the buff has been fetched.
      FetchDream(reply.Int("buff_id"), answer.Postpone());
    } else if (reply.Code() == 0 && reply.HasNumber("remaintime")) {
      // The remaining time comes in seconds and is cut to whole minutes: 1500 becomes 25.
      TellWhenToSleep(reply.Int("remaintime") / 60);
    }
  });
}

// ---- Storage ----

Params StackParams(const char* row_key, int32_t row_id, int32_t item_id, int32_t item_count) {
  return {{row_key, Dec(row_id)}, {"item_id", Dec(item_id)}, {"item_count", Dec(item_count)}};
}

// Hands on the inner map under the reply's "result", which in these replies holds the outcome and
// the row's fields. Nothing is applied to the bags here.
void MoveToOrFromStorage(const char* path, Params params, StorageCallback callback) {
  Send({path, std::move(params)}, Answer(callback, nullptr), [](const Reply& reply, auto& answer) {
    if (reply.ExpectResult()) answer(reply.Result().map());
  });
}

}  // namespace

void House_BuyHouse(int32_t house_type, Callback<bool> callback) {
  Send({"/house/buy", Params{{"house_type", Dec(house_type)}}}, Answer(callback, false),
       [](const Reply& reply, auto& answer) {
         // Both lines look at the same reply: a refusal is told here and then turned into false by
         // TakeFurniture, which changes nothing in that case.
         TellRefusal(reply.Code(), {{-1, 200 /* Not enough gold */}, {-2, 306 /* Not enough soul stones */}});
         answer(TakeFurniture(reply));
       });
}

void House_BuyBookcase(Callback<bool> callback) {
  Send({"/house/buy/bookcase"}, Answer(callback, false),
       [](const Reply& reply, auto& answer) { answer(TakeFurniture(reply)); });
}

void House_BuyDecocase(Callback<bool> callback) {
  Send({"/house/buy/decocase"}, Answer(callback, false),
       [](const Reply& reply, auto& answer) { answer(TakeFurniture(reply)); });
}

void House_Sleep(Callback<bool, int32_t> callback) { GoToSleep("/house/sleep", callback); }
void Inn_Sleep(Callback<bool, int32_t> callback) { GoToSleep("/inn/sleep", callback); }
// Unlike the two above, this doesn't look at the time of the last sleep.
void RequestToSleep(Callback<bool> callback) { SendForSuccess({"/inn/request/sleep"}, callback); }

void Hose_Decocase_ChangePosition(int32_t inven_row_id_from, int32_t inven_row_id_to, int32_t inven_item_id_from,
                                  int32_t inven_item_id_to, int32_t inven_item_count_from, int32_t inven_item_count_to,
                                  Callback<bool> callback) {
  MoveInCase("/item/decocase/change_position",
             PositionParams(inven_row_id_from, inven_row_id_to, inven_item_id_from, inven_item_id_to,
                            inven_item_count_from, inven_item_count_to),
             TableManager::GetString(256028 /* The case got mixed up */), 210 /* That didn't work */, callback);
}

void Hose_Bookcase_ChangePosition(int32_t inven_row_id_from, int32_t inven_row_id_to, int32_t inven_item_id_from,
                                  int32_t inven_item_id_to, int32_t inven_item_count_from, int32_t inven_item_count_to,
                                  Callback<bool> callback) {
  // The first text is for a refusal, the second for a reply that carries no result.
  MoveInCase("/item/bookcase/change_position",
             PositionParams(inven_row_id_from, inven_row_id_to, inven_item_id_from, inven_item_id_to,
                            inven_item_count_from, inven_item_count_to),
             TableManager::GetString(365 /* That item can't be found */), 367 /* Your bags got mixed up */, callback);
}

void RequestToGetItemInWarehouse(int32_t warehouse_uid, int32_t item_id, int32_t item_count, StorageCallback callback,
                                 bool show_loading, bool visible_loading_bar) {
  Answer caller(callback, nullptr);
  // An id or count below 1 fails at once: the caller gets null and no request is sent.
  if (item_id < 1 || item_count < 1) return caller.Fail();
  const Params params = StackParams("warehouse_uid", warehouse_uid, item_id, item_count);
  Send({"/item/inn_warehouse/get_v3", params, {show_loading, visible_loading_bar}}, caller,
       [](const Reply& reply, auto& answer) {
         // Passes on the whole reply, not the inner map as MoveToOrFromStorage does, because
         // "inven" lies beside "result" here.
         if (reply.ExpectResult()) answer(reply.map());
       });
}

void RequestToPutItemInWarehouse(int32_t inven_uid, int32_t item_id, int32_t item_count, StorageCallback callback) {
  // Unlike the bookcase and decocase below, the warehouse is told an item and a count, so a part
  // of a stack can be named.
  MoveToOrFromStorage("/item/inn_warehouse/put_v3", StackParams("inven_uid", inven_uid, item_id, item_count), callback);
}
void RequestToGetItemInBookcase(int32_t warehouse_uid, StorageCallback callback) {
  MoveToOrFromStorage("/item/bookcase/get", {{"warehouse_uid", Dec(warehouse_uid)}}, callback);
}
void RequestToGetItemInDecocase(int32_t warehouse_uid, StorageCallback callback) {
  MoveToOrFromStorage("/item/decocase/get", {{"warehouse_uid", Dec(warehouse_uid)}}, callback);
}
void RequestToPutItemInBookcase(int32_t inven_uid, StorageCallback callback) {
  MoveToOrFromStorage("/item/bookcase/put", {{"inven_uid", Dec(inven_uid)}}, callback);
}
void RequestToPutItemInDecocase(int32_t inven_uid, StorageCallback callback) {
  MoveToOrFromStorage("/item/decocase/put", {{"inven_uid", Dec(inven_uid)}}, callback);
}

}  // namespace WebClientController
