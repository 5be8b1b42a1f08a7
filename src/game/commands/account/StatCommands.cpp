/*
 * Asks the server about the hero's attributes, achievements, skins, pets and buffs, and copies
 * what comes back into the record behind TheHero(). The usual path is a Send with an Answer, which
 * pairs the callback with a fallback value, and a lambda that tests the reply before it writes and
 * answers. A lambda that returns early has written nothing to the hero and leaves the outcome to
 * that fallback. AddPlayerStat, GetPlayerStatByName and PlayingStatReward_Claim change no local
 * record, so their callers must reload or adjust what they show.
 */
#include "game/commands/account/StatCommands.h"

#include "data/PlayedHero.h"
#include "engine/value/Numbers.h"
#include "game/commands/Command.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIOneLineNotice.h"

namespace WebClientController {

// ---- Attributes and achievements ----

void AddPlayerStat(int32_t str, int32_t dex, int32_t intelligence, int32_t wis, int32_t con, int32_t luk,
                   Callback<bool> callback) {
  // One negative amount turns down the whole request before anything is sent: with str 5 and dex
  // -1 the minimum is -1. Six zeros pass and go to the server.
  if (std::min({str, dex, intelligence, wis, con, luk}) < 0) return Answer(callback, false).Fail();
  // The key for intelligence is "int", a reserved word in C++, so the parameter can't share its
  // name.
  const Params points{{"str", Dec(str)}, {"dex", Dec(dex)}, {"int", Dec(intelligence)},
                      {"wis", Dec(wis)}, {"con", Dec(con)}, {"luk", Dec(luk)}};
  SendForSuccess({"/player/stat/add", points}, callback);
}

void GetPlayerStat(Callback<bool> callback, bool is_show_loading) {
  Send({"/stat", Params(), {is_show_loading, true}}, Answer(callback, false), [](const Reply& reply, auto& answer) {
    // A result with a numeric level is taken as a real attribute record. Anything else leaves the
    // hero's old `stat` in place.
    if (!reply.Result().HasNumber("level")) return;
    reply.Update("result", TheHero().stat);
    // Must follow the update above, so that the hero is refreshed from the new numbers and not the
    // old ones.
    TheHero().UpdatePlayerStat();
    answer(true);
  });
}

void GetPlayerStatByName(const std::string& player_name, Callback<std::shared_ptr<DBGame_tb_player_stat>> callback,
                         bool is_show_loading) {
  Send({"/stat_by_name", Params{{"player_name", player_name}}, {is_show_loading, true}}, Answer(callback, nullptr),
       [](const Reply& reply, auto& answer) { answer(reply.ResultAs<DBGame_tb_player_stat>()); });
}

void PlayingStat_Get(Callback<> callback) {
  // Neither update depends on a success code, and the callback takes no arguments, so a caller
  // can't learn from it whether the load worked.
  const auto take = [](const Reply& reply) {
    reply.Update("playing_stat", TheHero().playing_stat);
    reply.Update("playing_stat_reward", TheHero().playing_stat_reward);
  };
  Send({"/player/playing_stat", Params(), kQuietWithBar}, take, callback);
}

void PlayingStatReward_Claim(int32_t type, Callback<> callback) {
  const auto announce = [](const Reply& reply) {
    if (reply.IsSuccess()) UIOneLineNotice::Noti_Received_Mailitem();
  };
  Send({"/player/playing_stat_claim_reward", Params{{"type", Dec(type)}}, kQuietWithBar}, announce, callback);
}

// ---- Skins and pets ----

void GetPlayerSkin(Callback<bool> callback, bool is_show_loading) {
  Send({"/skins", Params(), {is_show_loading, true}}, Answer(callback, false),
       [](const Reply& reply, auto& answer) { answer(reply.Update("result", TheHero().skins)); });
}

void SetPlayerSkin(int32_t skin_id, Callback<bool> callback, bool is_show_loading) {
  Send({"/skin/set", Params{{"skin_id", Dec(skin_id)}}, {is_show_loading, true}}, Answer(callback, false),
       [skin_id](const Reply& reply, auto& answer) {
         if (!reply.Has("result")) return;
         // The reply isn't read for the skin: the id that was asked for, captured by the lambda,
         // goes into the record.
         TheHero().skin_id = skin_id;
         answer(true);
       });
}

void GetPlayerPets(Callback<bool> callback, bool is_show_loading) {
  Send({"/pets", Params(), {is_show_loading, true}}, Answer(callback, false), [](const Reply& reply, auto& answer) {
    // The list below is assigned outright, not merged, so a refused reply has to stop here or it
    // would replace the pets already known.
    if (!reply.IsAccepted()) return;
    TheHero().pets = reply.ListOf<DBGame_tb_player_pet>("result");
    answer(true);
  });
}

void SetPlayerPet(int32_t pet_id, Callback<bool> callback, bool is_show_loading) {
  Send({"/pet/set", Params{{"pet_id", Dec(pet_id)}}, {is_show_loading, true}}, Answer(callback, false),
       [pet_id](const Reply& reply, auto& answer) {
         if (!reply.Has("result")) return;
         if (reply.Code() == -1) Tell(256020 /* This pet's time is over */);
         if (reply.Code() == 0) Tell(256021 /* This pet isn't yours */);
         // A refusal tells the player why and still answers false, while the hero keeps the former
         // pet_id.
         if (reply.IsSuccess()) TheHero().pet_id = pet_id;
         answer(reply.IsSuccess());
       });
}

// ---- Buffs ----

void GetPlayerBuffs(Callback<bool> callback, bool is_show_loading) {
  Send({"/buff", Params(), {is_show_loading, true}}, Answer(callback, false), [](const Reply& reply, auto& answer) {
    // The member pointer names the field by which the buffs are keyed, the same id that
    // GetPlayerBuff uses to store a single one.
    answer(reply.Update("result", TheHero().buffs, &DBGame_tb_player_buff::buff_id));
  });
}

void GetPlayerBuff(int32_t buff_id, Callback<bool> callback, bool is_show_loading) {
  Send({"/buff/get", Params{{"buff_id", Dec(buff_id)}}, {is_show_loading, true}}, Answer(callback, false),
       [buff_id](const Reply& reply, auto& answer) {
         if (!reply.Result().HasNumber("buff_id")) return;
         TheHero().buffs.Set(buff_id, reply.Result().As<DBGame_tb_player_buff>());
         answer(true);
       });
}

void SetPlayerBuff(EBuffOverwriteMode mode, int32_t buff_id, float buff_value1, float buff_value2, float buff_value3,
                   float buff_value4, float buff_value5, int32_t seconds, Callback<bool> callback,
                   bool is_show_loading) {
  Params params{{"mode", Dec(static_cast<int32_t>(mode))}, {"buff_id", Dec(buff_id)}};
  int32_t place = 0;
  // The order of this list fixes the parameter names: `place` is raised before use, so the first
  // value goes out as "buff_value1" and the fifth as "buff_value5".
  for (const float value : {buff_value1, buff_value2, buff_value3, buff_value4, buff_value5})
    params["buff_value" + Dec(++place)] = engine::NumberText(value);
  params["seconds"] = Dec(seconds);
  Send({"/buff/set", std::move(params), {is_show_loading, true}}, Answer(callback, false),
       [buff_id](const Reply& reply, auto& answer) {
         // Tested before the buff_id, since this refusal has a message for the player; the
         // callback is left with its fallback.
         if (reply.Result().Code() == -1) return Tell(349 /* That blessing can't be received */);
         if (!reply.Result().HasNumber("buff_id")) return;
         const auto buff = reply.Result().As<DBGame_tb_player_buff>();
         TheHero().buffs.Set(TheHero().buffs.Find(buff->buff_id) ? buff_id : buff->buff_id, buff);
         answer(true);
       });
}

}  // namespace WebClientController
