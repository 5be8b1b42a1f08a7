/*
 * Sends the requests that make, choose, load and change heroes, and mirrors what the server grants
 * in the local records. Where a callback expects a result, an Answer holds a fallback for it,
 * which is given when the reply handler returns without answering. Choosing is a chain: the
 * enciphered choice goes out, the reply brings an id and perhaps a token, that hero is loaded, and
 * only then does it become the selected one. Functions that use TheHero() need a hero in play.
 */
#include "game/commands/account/CharacterCommands.h"

#include "app/AppInitializer.h"
#include "app/scenes/SceneController.h"
#include "core/Analytics.h"
#include "core/UtilsCipher.h"
#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "engine/device/Attribution.h"
#include "engine/device/Device.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/Settings.h"
#include "game/commands/Command.h"
#include "game/commands/account/AccountCommands.h"
#include "game/commands/items/StoreCommands.h"
#include "game/commands/rewards/AttendanceCommands.h"
#include "game/items/inventory/Inventory.h"
#include "net/http/WebClient.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"
#include "records/Quest.h"
#include "records/Shop.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"

using engine::Engine;

namespace WebClientController {

// ---- Making and changing ----

// The server wants all sixteen parts and colours named.
static Params WithAllLooks(Params params) {
  // Only absent names are filled in, so what the caller chose stands. Given deco1 to deco7 alone,
  // the loops add deco8 to deco16 and color1 to color16, 25 zeros in all.
  for (const std::string stem : {"deco", "color"})
    for (int32_t place = 1; place <= 16; ++place)
      if (!params.Contains(stem + Dec(place))) params[stem + Dec(place)] = "0";
  return params;
}

static void CountCreation() {
  Analytics::LogEvent("create_char");
  Engine& engine = Engine::Current();
  engine.Get<engine::Attribution>().Track(engine.Get<engine::Settings>().Text("attribution_create_hero"));
}

// A refusal explained in the handler returns without answering, so the callback gets nullopt and
// need not explain it again. A code without a message here, such as -3, goes on to the callback as
// it is.
void CreatePlayer(engine::ValueMap dictionary, Callback<std::optional<int32_t>> callback) {
  Send({"/player/create_v3", WithAllLooks(std::move(dictionary))}, Answer(callback, std::nullopt),
       [](const Reply& reply, auto& answer) {
         const int32_t result = reply.Code();
         if (!reply.Has("result")) return TellInBox(340 /* The clerk lost your papers */);
         // The shop, where more could be had, serves only a hero in the village.
         if (result == -1 || result == -101)
           return UIManager::PopupMessageBox(TableManager::GetString(2076 /* All slots are taken */),
                                             EMessageBoxType::ConfirmCancel);
         if (result == -2) return TellInBox(306 /* Not enough soul stones */);
         if (result == 0 && reply.Int("error") == -1) return TellInBox(347 /* That name is taken */);
         if (result > 0) CountCreation();
         // Making a hero can cost soul stones, so the balance is refreshed before the callback
         // hears the result. Postpone() keeps the answer open beyond the end of this handler, and
         // as GetAccountCash calls back even after a failure, the result still arrives.
         GetAccountCash([result, callback = answer.Postpone()](int64_t, int64_t) { callback(result); });
       });
}

void DeletePlayer(int32_t player_id, const std::string& unique_id, Callback<int32_t> callback) {
  Answer caller(callback, 0);
  if (player_id < 1) return caller.Fail();
  Send({"/player/delete", Params{{"player_id", Dec(player_id)}, {"unique_id", unique_id}, {"delete_limit", 1}}}, caller,
       [player_id](const Reply& reply, auto& answer) {
         if (!reply) return;
         if (reply.IsSuccess()) GlobalData::Instance()._database->players.Remove(player_id);
         Tell(reply.IsSuccess() ? 341 /* Farewell, hero */ : 3210 /* It can't be deleted */);
         answer(reply.Code());
       });
}

void CustomizePlayer(engine::ValueMap dictionary, Callback<bool> callback) {
  Params params = WithAllLooks(std::move(dictionary));
  if (!params.Contains("gender")) params["gender"] = "0";
  Send({"/player/customize", std::move(params)}, Answer(callback, false), [](const Reply& reply, auto& answer) {
    if (!reply.Has("result")) return Tell(342 /* That didn't work */);
    TellRefusal(reply.Code(), {{-1, 207 /* Not enough gold */}});
    answer(reply.IsSuccess());
  });
}

void Player_WriteSelfIntroduction(const std::string& text, Callback<bool> callback) {
  Answer caller(callback, false);
  if (text.empty()) return caller.Fail();
  Send({"/player/write_introduction", Params{{"introduction", text}}}, caller,
       [text](const Reply& reply, auto& answer) {
         // Any code from 0 up counts as saved, so long as the reply holds no error; 0 alone is not
         // a refusal here.
         const bool is_saved = reply && reply.Code() >= 0 && !reply.Has("error");
         if (is_saved) TheHero().introduction = text;
         answer(is_saved);
       });
}

void ChangePlayerName(const std::string& new_name, Callback<bool> callback) {
  Send({"/player/change_name", Params{{"new_name", new_name}}}, Answer(callback, false),
       [](const Reply& reply, auto& answer) {
         if (reply.Has("result") && !reply.IsSuccess())
           TellRefusalInBox(reply.Code(), {{-1, 347 /* That name is taken */}, {-2, 3222 /* Not any more */}},
                            1020 /* This name can't be used */);
         answer(reply.IsSuccess());
       });
}

void Player_UpdateRegion(int32_t region) {
  Send({"/player/region", Params{{"region", region}}, kQuietWithBar},
       [](const Reply&) { EditorDebug::Log("지역 변경 완료"); });  // the region has changed
}

void TutorialComplete(Callback<bool> callback) {
  Send({"/player/tutorial/complete", Params(), kQuietWithBar}, Answer(callback, false),
       [](const Reply& reply, auto& answer) {
         // Any result, even a refusal, marks the tutorial as done in the local record, while the
         // callback still hears whether the server reported success.
         if (reply.Has("result")) TheHero().tutorial_complete = true;
         answer(reply.IsSuccess());
       });
}

// ---- Choosing ----

static void LeaveForLogo() {
  AppInitializer::Instance().LogoutProcess();
  SceneController::LoadScene("Logo");
}

static void OfferHelpDesk() {
  UIManager* ui = UIManager::Instance();
  if (!ui) return;
  const auto open = [](bool confirmed) {
    Engine& engine = Engine::Current();
    if (confirmed) engine.Get<engine::Device>().OpenUrl(engine.Get<engine::Settings>().Text("help_desk_url"));
  };
  ui->ShowMessageBox(TableManager::GetString(345 /* This account is suspended */), EMessageBoxType::ConfirmCancel, open,
                     TableManager::GetString(1395 /* Write to us */), TableManager::GetString(1289 /* Cancel */));
}

// Gives the text that is sent in place of the plain id, or nullopt, with the player told, when the
// encryption fails. The time is read from the account's record, so the caller must first make sure
// that there is one.
static std::optional<std::string> EncipherChoice(int32_t id) {
  const GlobalData& global = GlobalData::Instance();
  const bool is_ios = Engine::Current().Get<engine::Device>().PlatformId() == engine::Device::Platform::Ios;
  const Params choice{{"player_id", Dec(id)},
                      {"version", Dec(global._version)},
                      {"os", is_ios ? "ios" : "aos"},
                      {"time", Dec(TheAccount().current_time)}};
  auto text = Utils::Encrypt(engine::WriteJson(choice), global._encrypt_key2);
  if (!text) TellInBox(346 /* This server has another payload_key: ours has a letter too few, or too many */);
  return text;
}

static void NoteVillage() {
  auto& preferences = Engine::Current().Get<engine::Preferences>();
  preferences.SetInt("LAST_PLAYED_SERVER_GROUP_ID", preferences.GetInt("SERVER_GROUP_ID", -1));
  preferences.Save();
}

// What it asks the server for arrives after the caller has gone on.
static void BeginPlaying(std::shared_ptr<DBGame_tb_player> hero) {
  NoteVillage();
  GlobalData::Instance()._selected_player = hero;
  // A hero without this record gets one first, and the update waits in the callback. Sent side by
  // side, the update could overtake the record that it needs.
  if (hero->attendance_reward_loop)
    UpdateAttendanceLoopReward();
  else
    InitailzingAttendanceRewardLoop([] { UpdateAttendanceLoopReward(); });
  GetRemainTime();
  GetStoreItems(0, {}, "consumable_items");
  Inventory::Instance().Init();
}

static void LoadChosenHero(int32_t id, Callback<int32_t> callback) {
  TheAccount().player_id = id;
  GetPlayer(id, [callback](std::shared_ptr<DBGame_tb_player> hero) {
    if (hero)
      BeginPlaying(hero);
    else
      LeaveForLogo();
    callback(hero ? 1 : 0);
  });
}

void SelectAndLoadPlayer(int32_t id, Callback<int32_t> callbackFinish) {
  Answer caller(callbackFinish, 0);
  // The account is tested before EncipherChoice runs, because that reads the account's time. An id
  // below 1 also ends here, with 0 and no request.
  const auto choice = id > 0 && GlobalData::Instance()._database->account ? EncipherChoice(id) : std::nullopt;
  if (!choice) return caller.Fail();
  Send({"/player/select_v2", Params{{"player_id", *choice}}, kQuietWithBar}, caller,
       [](const Reply& reply, auto& answer) {
         if (!reply)
           return UIManager::PopupMessageBox(TableManager::GetString(343 /* No answer from the village */),
                                             EMessageBoxType::OK, [](bool) { LeaveForLogo(); });
         if (!reply.Has("id")) return TellInBox(346 /* This server has another payload_key */);
         // The new token must be in place before LoadChosenHero sends the next request. A reply
         // without one leaves the old token standing.
         if (!reply.Text("token").empty()) WebClient::Instance()._jwt_token = reply.Text("token");
         const int32_t chosen = reply.Int("id");
         // The hero loaded is the one the server names, not the one asked for. Postpone() hands
         // the answer on to the load, so the callback hears 1 or 0 for its outcome and not this
         // id.
         if (chosen > 0) return LoadChosenHero(chosen, answer.Postpone());
         if (chosen == -1) OfferHelpDesk();
         if (chosen == 0) TellInBox(344 /* Already awake somewhere else */);
         answer(chosen);
       });
}

// ---- Loading ----

void GetPlayers(Callback<const RecordMap<DBGame_tb_player>*> callback) {
  Send({"/players", Params(), kQuietWithBar}, Answer(callback, nullptr), [](const Reply& reply, auto& answer) {
    auto& players = GlobalData::Instance()._database->players;
    if (reply.Update("players", players, &DBGame_tb_player::id)) answer(&players);
  });
}

static void LoadHero(const char* path, int32_t id, Wait wait, Callback<std::shared_ptr<DBGame_tb_player>> callback) {
  Load({path, Params{{"player_id", Dec(id)}}, wait}, Answer(callback, nullptr), [](const Reply& reply, auto& answer) {
    const Reply hero = reply.Map("player");
    // A hero without its stat map counts as not loaded: the error is logged and the callback gets
    // null.
    if (!hero.Map("stat")) return EditorDebug::LogError("GetPlayer FAILED");
    answer(std::make_shared<DBGame_tb_player>(hero.map(), true));
  });
}

static void LoadOwnHero(int32_t id, Wait wait, Callback<std::shared_ptr<DBGame_tb_player>> callback) {
  LoadHero("/player/get", id, wait, [callback](std::shared_ptr<DBGame_tb_player> fresh) {
    // The server does not charge for a draw that it has called free, whatever the hero was loaded for.
    auto* played = HeroOrNull();
    // Only the hero in play is touched, and only by its own data. SelectViewPlayer calls LoadHero
    // directly, so looking at a hero does not come through here.
    if (fresh && played && played->id == fresh->id) played->cashitem_free = fresh->cashitem_free;
    if (callback) callback(std::move(fresh));
  });
}

void GetPlayer(int32_t player_id, Callback<std::shared_ptr<DBGame_tb_player>> callback) {
  LoadOwnHero(player_id, kQuietWithBar, callback);
}

// Copies field by field into the hero in play instead of replacing the object, so that its other
// fields, such as the quests, stay. The new stat must be in place before UpdatePlayerStat(), and
// both before the broadcast, or listeners would read old values.
static void TakeBelongings(const DBGame_tb_player& fresh) {
  DBGame_tb_player& hero = TheHero();
  hero.gold = fresh.gold;
  hero.stat = fresh.stat;
  hero.skins = fresh.skins;
  hero.stages_extra_enter_ticket = fresh.stages_extra_enter_ticket;
  hero.stages_mopping_ticket = fresh.stages_mopping_ticket;
  hero.UpdatePlayerStat();
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::OnChangedPlayerExp());
  Inventory::Instance().TakeRows(fresh);
}

void ReloadBelongings(Callback<bool> callback, bool show_loading) {
  // Soul stones are kept with the account and not with the hero, so they need a request of their
  // own. The callback below does not wait for it.
  GetAccountCash({});
  const auto take = [callback](std::shared_ptr<DBGame_tb_player> fresh) {
    // Another hero may have come into play while the request was under way. Its belongings must
    // not be overwritten, so such a reply is dropped and the callback gets false.
    const bool is_played = fresh && fresh->id == TheHero().id;
    if (is_played) TakeBelongings(*fresh);
    if (callback) callback(is_played);
  };
  LoadOwnHero(TheHero().id, {show_loading, true}, take);
}

void SelectViewPlayer(int32_t player_id, Callback<std::shared_ptr<DBGame_tb_player>> callback) {
  if (player_id < 1) return Answer(callback, nullptr).Fail();
  LoadHero("/player/select_view", player_id, kWaitWithBar, callback);
}

void Player_GetTickets(Callback<> callback) { WebClient::Instance().Player_GetTickets(std::move(callback)); }

void Player_GetDailyQuest(EDailyQuestType, Callback<> callback) {
  const auto take = [](const Reply& reply) {
    if (!reply.ExpectResult() || !reply.IsAccepted()) return;
    using Quests = DBGame_tb_player_quest;
    // A key missing from the reply leaves that quest and its backup alone. Otherwise the old state
    // is saved first, because Update() writes over it. When Update() fails, an empty record takes
    // the place of the old quests.
    const auto renew = [&](const char* key, std::shared_ptr<Quests>& quests, std::shared_ptr<Quests>& backup) {
      if (!reply.Has(key)) return;
      if (quests) backup = quests->Backup();
      if (!reply.Update(key, quests)) quests = std::make_shared<Quests>();
    };
    DBGame_tb_player& hero = TheHero();
    renew("today_quest", hero.today_quest, hero.today_quest_backup);
    renew("weekly_quest", hero.weekly_quest, hero.weekly_quest_backup);
    renew("weekly_hard_quest", hero.weekly_hard_quest, hero.weekly_hard_quest_backup);
  };
  Send({"/player/dailyquest", Params(), kQuietWithBar}, take, callback);
}

}  // namespace WebClientController
