/*
 * Asks the server about rewards for advertisements, the free items and the season pass, and passes
 * its verdict to the callback. The steps of one reward are separate calls that share nothing here,
 * so the caller has to keep their order: check, advertisement, claim. Only loading the season pass
 * changes the hero's data.
 */
#include "game/commands/rewards/AdCommands.h"

#include "core/UtilsCipher.h"
#include "data/GlobalData.h"
#include "engine/value/Json.h"
#include "game/commands/Command.h"
#include "records/Account.h"
#include "records/Shop.h"

namespace WebClientController {

// An empty type fails at once, without a request. Otherwise any code above 0 counts as yes, not
// just 1.
void CheckRewardVideo(const std::string& type, Callback<bool> callback) {
  Answer caller(callback, false);
  if (type.empty()) return caller.Fail();
  Send({"/admob/reward_check", Params{{"type", type}}}, caller,
       [](const Reply& reply, auto& answer) { answer(reply.Code() > 0); });
}

// The claim travels as one encrypted JSON text. An empty type, a value below 1 or a failed
// encryption ends in false before anything is sent.
void RewardVideo(const std::string& type, int32_t value, Callback<bool> callback) {
  const engine::ValueMap claim{{"type", type}, {"value", Dec(value)}, {"time", Dec(TheAccount().current_time)}};
  const auto cipher = Utils::Encrypt(engine::WriteJson(claim), GlobalData::Instance()._encrypt_key2);
  if (type.empty() || value < 1 || !cipher) return Answer(callback, false).Fail();
  SendForSuccess({"/admob/reward_v2", Params{{"data", *cipher}}}, callback);
}

// ---- Free items ----

void FreeItemWithAd_Get(Callback<Records<DBGame_tb_player_free_with_ad>> callback) {
  SendForList({"/player/free_with_ad", Params(), kQuiet}, callback);
}

void FreeItemWithAd_Check(int32_t id, Callback<bool> callback) {
  SendForSuccess({"/player/free_with_ad_check", Params{{"id", id}}}, callback);
}

void FreeItemWithAd_Claim(int32_t id, Callback<bool, int32_t> callback) {
  // 24 × 60 × 60 seconds, the wait reported when the claim fails; a success reports the server's
  // `remains` instead.
  constexpr int32_t kDay = 86400;
  Send({"/player/free_with_ad_claim", Params{{"id", id}}}, Answer(callback, false, kDay),
       [](const Reply& reply, auto& answer) {
         if (reply.IsSuccess()) answer(true, reply.Int("remains"));
       });
}

// ---- The season pass ----

void PassStageClear_Get(
    Callback<Records<DBGame_tb_player_pass_stageclear>, std::shared_ptr<DBGame_tb_player_pass_right>,
             std::shared_ptr<DBGame_tb_player_pass_season>>
        callback,
    bool is_tapped_for) {
  Send({"/player/pass_stageclear_get", Params(), is_tapped_for ? kWaitWithBar : kWaitIfSlow},
       Answer(callback, {}, nullptr, nullptr), [](const Reply& reply, auto& answer) {
         // A reply without a season counts as failed, even if it lists stages: the callback gets
         // an empty list and two nulls, and the hero's `pass_right` stays as it was.
         if (!reply.Has("result") || !reply.Map("pass_season")) return;
         reply.Update("pass_right", TheHero().pass_right);
         answer(reply.ListOf<DBGame_tb_player_pass_stageclear>("pass_stageclear"),
                reply.RecordOf<DBGame_tb_player_pass_right>("pass_right"),
                reply.RecordOf<DBGame_tb_player_pass_season>("pass_season"));
       });
}

// Updates no record on success, so a caller that shows the stages has to bring them up to date,
// for instance through PassStageClear_Get.
void PassStageClear_Claim(int32_t step, int32_t claim_type, Callback<bool> callback) {
  SendForSuccess({"/player/pass_stageclear_claim", Params{{"step", step}, {"type", claim_type}}}, callback);
}

void CashShop_Buy_Soul(int32_t item_key, Callback<int32_t> callback) {
  SendForCode({"/cashshop/buy_soul", Params{{"item_key", item_key}}}, callback);
}

}  // namespace WebClientController
