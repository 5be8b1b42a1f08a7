#pragma once
#include "data/PlayedHero.h"
#include "game/commands/Reply.h"
#include "ui/framework/Screens.h"

struct DBGame_tb_account;
struct DBGame_tb_player;

// What commands are made of. A whole one:
//
//   void ThrowCoin(int32_t well, Callback<bool> callback) {
//     Send({"/well/throw", Params{{"well", Dec(well)}}}, Answer(callback, false), [](const Reply& reply, auto& answer) {
//       if (!reply.IsSuccess()) return TellRefusal(reply.Code(), {{-1, 200 /* Not enough gold */}});
//       reply.Update("gold", TheHero().gold);
//       answer(true);
//     });
//   }
namespace WebClientController {

// ---- The request ----

using Params = engine::ValueMap;

// Most numbers travel as their decimal text, and truth as "1" or "0". A plain integer travels as one.
inline std::string Dec(int64_t number) { return std::to_string(number); }
inline std::string Flag(bool is_set) { return is_set ? "1" : "0"; }

// What the screen shows while a request is on its way.
struct Wait {
  bool show_loading, visible_loading_bar;
  bool only_if_slow = false;  // the two above count from the moment when the answer is overdue
};
inline constexpr Wait kWaitWithBar{true, true};      // nothing can be touched, and a spinner turns
inline constexpr Wait kWaitWithoutBar{true, false};  // nothing can be touched
inline constexpr Wait kQuietWithBar{false, true};    // play goes on
inline constexpr Wait kQuiet{false, false};
inline constexpr Wait kWaitIfSlow{true, true, true};  // for questions that nobody has tapped for

struct Request {
  std::string path;
  std::optional<Params> params = Params();  // none: the packet has no parameters at all
  Wait wait = kWaitWithBar;
  bool is_mirrored = false;  // the client has changed its records already, in the hope of a yes
};
// Of such requests, how many have been queued until now.
int64_t CountMirrored();

// ---- The answer ----

// The caller's callback, and what it hears when the command fails. Only the first answer reaches it.
template <class... Values>
class Answer {
 public:
  explicit Answer(Callback<Values...> callback, std::type_identity_t<std::decay_t<Values>>... failure)
      : _callback(std::move(callback)), _failure(std::move(failure)...) {}

  void operator()(Values... values) {
    if (const auto callback = std::exchange(_callback, nullptr)) callback(std::forward<Values>(values)...);
  }
  void Fail() { std::apply(std::ref(*this), _failure); }
  // Takes it over whole: nothing that is said to this one reaches the caller any more.
  Answer TakeOver() {
    Answer all = *this;
    _callback = nullptr;
    return all;
  }
  // Takes the callback out, for a further command to call. What it gives can always be called.
  Callback<Values...> Postpone() {
    return _callback ? std::exchange(_callback, nullptr) : [](Values...) {};
  }

 private:
  Callback<Values...> _callback;
  std::tuple<std::decay_t<Values>...> _failure;
};

// Queues the request. `handle` gets the reply, which may be empty, unless the request is given up; `finish` follows in
// every case.
void Send(Request request, std::function<void(const Reply&)> handle = {}, std::function<void()> finish = {});

// Queues the request, and sees to it that the caller hears exactly one answer: the one that `handle(reply, answer)`
// gives, or else the failure.
template <class... Values, class Handle>
void Send(Request request, Answer<Values...> answer, Handle handle) {
  const auto shared = std::make_shared<Answer<Values...>>(std::move(answer));
  Send(
      std::move(request), [shared, handle = std::move(handle)](const Reply& reply) mutable { handle(reply, *shared); },
      [shared] { shared->Fail(); });
}

// The same for a request that only loads what the hero has. It is asked again if what comes back can't be read, or
// doesn't know yet what the client has done meanwhile: nobody else would notice that the records are old.
template <class... Values, class Handle>
void Load(Request request, Answer<Values...> answer, Handle handle, int32_t attempts = 4) {
  Send(request, std::move(answer), [=, mirrored = CountMirrored()](const Reply& reply, auto& answer) {
    if (reply && mirrored != CountMirrored()) return Load(request, answer.TakeOver(), handle, attempts);
    if (!reply && attempts > 1) return Load(request, answer.TakeOver(), handle, attempts - 1);
    handle(reply, answer);
  });
}

// Queues a request whose answer is whether its code is 1.
void SendForSuccess(Request request, Callback<bool> callback);
// Queues a request whose answer is its code; 0 without one.
void SendForCode(Request request, Callback<int32_t> callback);
// Queues a request whose answer is the record under `key`; none unless its code is 1.
template <class Record>
void SendForRecord(Request request, const char* key, Callback<std::shared_ptr<Record>> callback) {
  Send(std::move(request), Answer(std::move(callback), nullptr), [key](const Reply& reply, auto& answer) {
    if (reply.ExpectResult() && reply.IsSuccess()) answer(reply.Map(key).As<Record>());
  });
}
// Queues a request whose answer is the list under "result"; after a failure none, or an empty one.
template <class Record>
void SendForList(Request request, Callback<std::optional<Records<Record>>> callback) {
  Send(std::move(request), Answer(std::move(callback), std::nullopt), [](const Reply& reply, auto& answer) {
    if (reply.IsAccepted()) answer(reply.ListOf<Record>("result"));
  });
}
template <class Record>
void SendForList(Request request, Callback<Records<Record>> callback) {
  Send(std::move(request), Answer(std::move(callback), {}),
       [](const Reply& reply, auto& answer) { answer(reply.ListOf<Record>("result")); });
}

// Calls `send` once all that was queued before is on its way, for commands that tell what the records say by then.
void Defer(std::function<void()> send);

// ---- What the player is told ----

// The text that explains a code.
struct Refusal {
  int32_t code, text;
};
// The text of `code`, or else `otherwise`.
int32_t TextOfRefusal(int32_t code, std::initializer_list<Refusal> refusals, int32_t otherwise = 0);
// Shows that text as a notice; nothing if it is 0.
void TellRefusal(int32_t code, std::initializer_list<Refusal> refusals, int32_t otherwise = 0);
// The same in a box to be confirmed.
void TellRefusalInBox(int32_t code, std::initializer_list<Refusal> refusals, int32_t otherwise = 0);
// Asks the question of that key, and opens the cash shop if the player says yes.
void OfferCashShop(int32_t question);

// Lets gains and losses fly on the resource bar. Call it before the records are changed: ShowChange({.soul = -30}).
struct Change {
  int64_t exp = 0;
  int64_t soul = 0;
  int64_t gold = 0;
};
void ShowChange(Change change);
// Takes a price from the account's soul stones, as the server has. It counts for quests, also when the reply that told of
// it was heard some time ago.
void TakeSoulStones(int32_t price);
// The same, and shows it.
void PaySoulStones(int32_t price);

}  // namespace WebClientController
