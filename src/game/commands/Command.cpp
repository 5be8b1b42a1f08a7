/*
 * Carries a command from its request to the caller's answer, and holds the helpers that handlers
 * use to explain refusals and to pay with soul stones. Send is the way through: it wraps the
 * handler so that an exception in it is logged and the finishing step still runs, then posts the
 * request to WebClient. SendForSuccess and SendForCode put an Answer on top, whose failure value
 * goes out in that finishing step if the handler gave none. The count of mirrored requests is
 * shared state, which Load compares to notice records that are out of date.
 */
#include "game/commands/Command.h"

#include "data/PlayedHero.h"
#include "data/tables/TableManager.h"
#include "game/quests/NpcQuestChecker.h"
#include "net/http/WebClient.h"
#include "records/Account.h"
#include "records/Database.h"
#include "records/Player.h"
#include "ui/framework/Screens.h"
#include "ui/framework/UIManager.h"
#include "ui/hero/UIPanel_PlayerProperty.h"
#include "ui/shop/UIPanel_CashShop.h"

namespace WebClientController {

// Only ever grows, so an equal count at the reply proves that no mirrored request was queued in
// between.
static int64_t mirrored_requests = 0;
int64_t CountMirrored() { return mirrored_requests; }

// Covers the screen after a moment, unless the job is stopped before.
static engine::Job<> CoverLater(bool loading_bar) {
  constexpr double kPatience = 0.3;
  const auto cover = [loading_bar] {
    if (UIManager* panels = UIManager::Instance()) panels->ShowWait(true, loading_bar);
  };
  return engine::Engine::Current().scheduler.CallLater(&WebClient::Instance(), kPatience, cover, 0, /*real=*/true);
}

void Send(Request request, std::function<void(const Reply&)> handle, std::function<void()> finish) {
  if (request.is_mirrored) ++mirrored_requests;
  if (!finish) finish = [] {};
  if (request.wait.show_loading && request.wait.only_if_slow) {
    // Keeps Post from covering the screen at once; the job does so after 0.3 seconds instead. A
    // reply after 0.2 seconds stops the job before anything shows.
    request.wait.show_loading = false;
    finish = [finish, cover = CoverLater(request.wait.visible_loading_bar)]() mutable {
      cover.Stop();
      finish();
    };
  }
  // The path is copied here because the request's own is moved into Post below.
  const auto received = [path = request.path, handle = std::move(handle), finish](const engine::ValueMap* data) {
    // Read before the handler runs, to find out afterwards whether the reply lowered the balance.
    const int64_t soul_stones = TheAccount().Cash();
    try {
      if (handle) handle(Reply(data));
    } catch (...) {
      engine::LogException(path);
    }
    finish();
    if (TheAccount().Cash() < soul_stones) NpcQuestChecker::NoteService(EQuestType::Soulstone_Use);
  };
  // `finish` goes along by itself too, for a request that ends without its reply being handled.
  WebClient::Instance().Post(std::move(request.path), std::move(request.params), received, request.wait.show_loading,
                             request.wait.visible_loading_bar, finish);
}

void SendForSuccess(Request request, Callback<bool> callback) {
  Send(std::move(request), Answer(std::move(callback), false),
       [](const Reply& reply, auto& answer) { answer(reply.ExpectResult() && reply.IsSuccess()); });
}

void SendForCode(Request request, Callback<int32_t> callback) {
  Send(std::move(request), Answer(std::move(callback), 0),
       [](const Reply& reply, auto& answer) { answer(reply.Code()); });
}

void Defer(std::function<void()> send) { WebClient::Instance().WaitForTaskAllDone(std::move(send)); }

int32_t TextOfRefusal(int32_t code, std::initializer_list<Refusal> refusals, int32_t otherwise) {
  const auto found = std::ranges::find(refusals, code, &Refusal::code);
  // A code listed with text 0 stays silent even if `otherwise` has a text, because the list goes
  // first.
  return found == refusals.end() ? otherwise : found->text;
}

void TellRefusal(int32_t code, std::initializer_list<Refusal> refusals, int32_t otherwise) {
  if (const int32_t text = TextOfRefusal(code, refusals, otherwise)) Tell(text);
}

void TellRefusalInBox(int32_t code, std::initializer_list<Refusal> refusals, int32_t otherwise) {
  if (const int32_t text = TextOfRefusal(code, refusals, otherwise)) TellInBox(text);
}

void OfferCashShop(int32_t question) {
  const auto open = [] {
    OpenPanel<UIPanel_CashShop>(EUIPanelType::Panel_CashShop, [](UIPanel_CashShop& shop) { shop.GoToSoul(); });
  };
  AskThen(TableManager::GetString(question), open);
}

void ShowChange(Change change) {
  const DBGame_tb_player& hero = TheHero();
  UIPanel_PlayerProperty::ShowAllChangeAmount(hero.stat->exp, change.exp, TheAccount().Cash(), change.soul, hero.gold,
                                              change.gold);
}

void TakeSoulStones(int32_t price) {
  TheAccount().UseCash_ClientOnly(price);
  // A price of 0 is no use of soul stones and must not count for quests.
  if (price > 0) NpcQuestChecker::NoteService(EQuestType::Soulstone_Use);
}

void PaySoulStones(int32_t price) {
  // Comes first because ShowChange reads the balance from the account as the starting point: with
  // 100 stones and a price of 30 it needs to see 100, not 70.
  ShowChange({.soul = -price});
  TakeSoulStones(price);
}

}  // namespace WebClientController
