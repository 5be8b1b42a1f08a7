// Settings of an account that the server keeps.
#include "core/AtStart.h"
#include "server/Command.h"

using engine::ValueMap;

namespace server {
namespace {

// These names are kept in the muted set and are also the keys that SetNotifications reads;
// GetNotifications answers with noti_ put before them.
constexpr const char* kNotifications[] = {"market", "mail", "pray", "guild"};

struct Notifications {
  // Only what is switched off is kept, so an account without entries has all kinds on.
  std::set<std::string> muted;
  BOOK("notifications", muted)
};

Answer GetNotifications(const Call& call) {
  ValueMap switches;
  for (const char* kind : kNotifications)
    switches[std::string("noti_") + kind] = call.world.Book<Notifications>(call.account).muted.contains(kind) ? 0 : 1;
  return Result(std::move(switches));
}

Answer SetNotifications(const Call& call) {
  std::set<std::string>& muted = call.world.Book<Notifications>(call.account).muted;
  // A kind that comes with any other text than 0 or 1 keeps its state.
  for (const char* kind : kNotifications) {
    if (call.Text(kind) == "0") muted.insert(kind);
    if (call.Text(kind) == "1") muted.erase(kind);
  }
  return Result(1);
}

// The further sign-in of an account, on the page of the account's id.
struct ExtraId {
  // Repeated on the page itself, so that a search over all pages can tell whose link it is.
  int32_t account_id = 0;
  std::string extra;
  BOOK("extra ids", account_id, extra)
};

Answer LinkExtraId(const Call& call) {
  constexpr int32_t kTaken = -1;
  const std::string extra = call.Words("extra", 128);
  if (extra.empty()) return Result(0);
  // The account's own link is passed over, so sending the same id again succeeds, and a new one
  // replaces the old.
  for (const ExtraId* link : call.world.Pages<ExtraId>())
    if (link->extra == extra && link->account_id != call.account.id) return Result(kTaken);
  call.world.Book<ExtraId>(call.account.id) = {call.account.id, extra};
  return Result(1);
}

AT_START {
  AddCommands({{"/account/get_noti", GetNotifications},
               {"/account/set_noti", SetNotifications},
               {"/account/set_extraid", LinkExtraId}});
}

}  // namespace
}  // namespace server
