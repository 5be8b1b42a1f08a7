/*
 * Loads, buys from and refreshes an exchange, where the member pointer `goods` decides which of
 * the hero's lists a reply replaces. A handler that returns without answering leaves the caller
 * with false.
 */
#include "game/commands/Exchange.h"

#include "game/commands/Command.h"
#include "records/Player.h"
#include "records/Pvp.h"

namespace WebClientController {

void Exchange::Load(const char* path, Callback<bool> callback) const {
  Send({path}, Answer(callback, false), [goods = goods](const Reply& reply, auto& answer) {
    if (!reply.ExpectResult()) return;
    // Update stands first so that it runs in any case. A list alone is enough for true, even
    // beside a negative code.
    answer(reply.Update("items", TheHero().*goods) || reply.IsAccepted());
  });
}

void Exchange::Buy(const char* path, int32_t id, Callback<bool> callback) const {
  Send({path, Params{{"id", Dec(id)}}}, Answer(callback, false), [goods = goods](const Reply& reply, auto& answer) {
    if (!reply.ExpectResult()) return;
    reply.Update("items", TheHero().*goods);
    answer(reply.IsSuccess());
  });
}

static constexpr int32_t kPaidRefresh = 2, kRefreshPrice = 30;

void Exchange::Refresh(const char* path, Callback<bool> callback) const {
  Send({path}, Answer(callback, false), [goods = goods](const Reply& reply, auto& answer) {
    if (!reply.ExpectResult()) return;
    // Only a successful refresh of mode 2 costs the 30 soul stones.
    if (reply.IsSuccess() && reply.Int("refresh_mode") == kPaidRefresh) PaySoulStones(kRefreshPrice);
    reply.Update("items", TheHero().*goods);
    answer(reply.IsSuccess());
  });
}

}  // namespace WebClientController
