/*
 * Carries a purchase from the shop to the game and remembers it until the game confirms it. Buy
 * asks for an outcome, Finish writes a paid or silent purchase into the preferences, and Tell
 * posts it to the engine's inbox; Confirm strikes it out. What is still written down at the next
 * Start is told of anew, so the game can hear of one transaction twice and has to know it by its
 * id.
 */
#include "engine/device/Store.h"

#include "engine/core/Engine.h"
#include "engine/storage/Preferences.h"

namespace engine {

static constexpr char kOpenTransactions[] = "STORE_OPEN_TRANSACTIONS", kLastTransaction[] = "STORE_LAST_TRANSACTION";

static Preferences& StoreMemory() { return Engine::Current().Get<Preferences>(); }

// One line a transaction, as "local-5 coins". Open splits at white space, so neither id may be
// empty or contain any.
static void KeepOpen(const std::vector<Store::Transaction>& transactions) {
  std::string lines;
  for (const auto& [id, product_id] : transactions) lines += id + " " + product_id + "\n";
  StoreMemory().SetString(kOpenTransactions, lines);
  StoreMemory().Save();
}

std::vector<Store::Transaction> Store::Open() {
  std::vector<Transaction> open;
  std::istringstream lines(StoreMemory().GetString(kOpenTransactions));
  for (Transaction each; lines >> each.id >> each.product_id;) open.push_back(each);
  return open;
}

void Store::Start(const std::vector<std::string>& product_ids, Events events) {
  _events = std::move(events);
  _products.clear();
  for (const std::string& id : product_ids) _products.push_back({id, "$ 0.00"});
  Engine::Current().inbox.Post([this] {
    if (_events.started) _events.started(true);
  });
  for (const Transaction& transaction : Open()) Tell(transaction);
}

const Store::Product* Store::Find(std::string_view product_id) const {
  const auto found = std::ranges::find(_products, product_id, &Product::id);
  return found == _products.end() ? nullptr : &*found;
}

void Store::Buy(const std::string& product_id) {
  const Product* product = Find(product_id);
  if (!product) return TellFailure(product_id, "there is no such product");
  // Raised before Ask, since the answer may come within the call: here Finish has lowered it again
  // before Buy returns.
  _is_asking = true;
  Ask(*product, [this, product_id](Outcome how) { Finish(product_id, how); });
}

void Store::Finish(const std::string& product_id, Outcome how) {
  _is_asking = false;
  if (how == Outcome::Refused) return TellFailure(product_id, "the payment was refused");
  if (how == Outcome::Cancelled) return TellFailure(product_id, "cancelled");
  // Confirming does not turn the counter back, so ids are not reused: after 4 comes "local-5".
  const int32_t number = StoreMemory().GetInt(kLastTransaction) + 1;
  StoreMemory().SetInt(kLastTransaction, number);
  std::vector<Transaction> open = Open();
  open.push_back({"local-" + std::to_string(number), product_id});
  // Written down before it is told of; a silent purchase just waits here for the next Start.
  KeepOpen(open);
  if (how == Outcome::Paid) Tell(open.back());
}

void Store::Confirm(const std::string& transaction_id) {
  std::vector<Transaction> open = Open();
  std::erase_if(open, [&](const Transaction& each) { return each.id == transaction_id; });
  KeepOpen(open);
}

void Store::Tell(const Transaction& transaction) {
  Engine::Current().inbox.Post([this, transaction] {
    if (_events.purchased) _events.purchased(transaction);
  });
}

void Store::TellFailure(const std::string& product_id, const std::string& reason) {
  Engine::Current().inbox.Post([this, product_id, reason] {
    if (_events.failed) _events.failed(product_id, reason);
  });
}

}  // namespace engine
