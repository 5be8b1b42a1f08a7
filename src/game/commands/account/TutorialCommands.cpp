/*
 * Saves the hero's tutorial steps and fetches or claims what the tutorial gives. Only
 * Save_Tutorial reads the hero's record; the other requests carry just their arguments, if they
 * have any. A claimed step reward isn't added to the bags by hand: the belongings are reloaded,
 * and the callback waits for that.
 */
#include "game/commands/account/TutorialCommands.h"

#include "core/Handler.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "game/commands/Command.h"
#include "game/commands/account/CharacterCommands.h"
#include "game/commands/items/CollectionCommands.h"
#include "records/Item.h"
#include "records/Player.h"

namespace WebClientController {

void Save_Tutorial(Callback<bool> callback) {
  auto* hero = HeroOrNull();
  // With no hero or no steps the callback fails at once, and an empty list is never sent.
  if (!hero || hero->tutorial.empty()) return Answer(callback, false).Fail();
  // The whole list of steps goes out each time, not just the latest one.
  const engine::ValueList steps(hero->tutorial.begin(), hero->tutorial.end());
  SendForSuccess({"/player/tutorial/step", Params{{"tutorial", steps}}, kQuietWithBar}, callback);
}

void TutorialLoadReward(int32_t step, Callback<bool, std::shared_ptr<DBGame_tb_tutorial_reward>> callback) {
  SendForRecord<DBGame_tb_tutorial_reward>({"/tutorial/load_reward", Params{{"step", step}}}, "rewards",
                                           [callback](auto rewards) {
                                             // Success is derived from the record itself: no
                                             // rewards means false.
                                             if (callback) callback(rewards != nullptr, rewards);
                                           });
}

void TutorialGetReward(int32_t step, int32_t select, Callback<bool> callback) {
  using ObserverSystem::Msg::OnHUDNotice;
  Send({"/tutorial/get_reward", Params{{"step", step}, {"select", select}}}, Answer(callback, false),
       [](const Reply& reply, auto& answer) {
         if (!reply.ExpectResult() || !reply.IsSuccess()) return;
         // Postpone keeps the answer open after this lambda ends. The reload's own outcome is
         // ignored, because the server has already granted the reward by then.
         ReloadBelongings([taken = answer.Postpone()](bool) {
           ObserverSystem::Handler::Broadcast(OnHUDNotice(OnHUDNotice::Inventory));
           taken(true);
         });
         ReloadCollection(true);
       });
}

void Tutorial_LoadFreeCash(Callback<bool> callback) { SendForSuccess({"/tutorial/load_free_cash"}, callback); }

void Tutorial_ClaimFreeCash(Callback<bool, int32_t> callback) {
  Send({"/tutorial/claim_free_cash"}, Answer(callback, false, 0), [](const Reply& reply, auto& answer) {
    if (reply.ExpectResult()) answer(reply.IsSuccess(), reply.Int("cash_bonus"));
  });
}

}  // namespace WebClientController
