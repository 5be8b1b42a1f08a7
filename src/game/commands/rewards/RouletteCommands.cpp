/*
 * Runs the daily roulette in separate requests: load its state, spin, take the prize. Success is a
 * `status` of 1, checked in one place that also informs the player.
 */
#include "game/commands/rewards/RouletteCommands.h"

#include "data/PlayedHero.h"
#include "game/commands/Command.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "ui/framework/Screens.h"

namespace WebClientController {

// Tells the player the code of a failure.
static bool ExpectRouletteStatus(const Reply& reply) {
  // Any other status fails: -2 shows "ERROR CODE : -2" and returns false.
  const int32_t status = reply.Int("status");
  if (status != 1) TellInBox("ERROR CODE : " + Dec(status));
  return status == 1;
}

void Roulette_GetInfo(Callback<bool> callback, bool is_tapped_for) {
  Send({"/item/roulette_get_info", std::nullopt, is_tapped_for ? kWaitWithBar : kWaitIfSlow}, Answer(callback, false),
       [](const Reply& reply, auto& answer) {
         if (!ExpectRouletteStatus(reply)) return;
         reply.Update("roulette", TheHero().roulette);
         answer(true);
       });
}

void Roulette_ClaimGift(bool, Callback<bool, std::shared_ptr<RouletteClaimData>> callback) {
  Send({"/item/roulette_claim_gift"}, Answer(callback, false, nullptr), [](const Reply& reply, auto& answer) {
    const auto claim = reply.Map("claim_data").As<RouletteClaimData>();
    // The status is tested first, so that its message appears even when the claim is missing too.
    // A status of 1 without a claim fails with no message.
    if (ExpectRouletteStatus(reply) && claim) answer(true, claim);
  });
}

void Roulette_GetGift(bool, Callback<bool> callback) {
  Send({"/item/roulette_get_gift", Params{{"view_ad", 0}}}, Answer(callback, false),
       [](const Reply& reply, auto& answer) {
         if (!ExpectRouletteStatus(reply)) return;
         // Answers before the reload, so the callback still sees the old `roulette`, and a failed
         // reload does not turn a prize taken into a failure.
         answer(true);
         Roulette_GetInfo();
       });
}

}  // namespace WebClientController
