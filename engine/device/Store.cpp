#include "engine/device/Store.h"

#include "engine/core/Engine.h"

namespace engine {

void Store::Start(const std::vector<std::string>& product_ids, Events events) {
  _events = std::move(events);
  _products.clear();
  for (const std::string& id : product_ids) _products.push_back({id, "Free"});
  Engine::Current().inbox.Post([this] {
    if (_events.started) _events.started(true);
  });
  for (const Transaction& transaction : _open) Tell(transaction);
}

const Store::Product* Store::Find(std::string_view product_id) const {
  const auto found = std::find_if(_products.begin(), _products.end(),
                                  [&](const Product& product) { return product.id == product_id; });
  return found == _products.end() ? nullptr : &*found;
}

void Store::Buy(const std::string& product_id) {
  if (!Find(product_id)) {
    Engine::Current().inbox.Post([this, product_id] {
      if (_events.failed) _events.failed(product_id, "there is no such product");
    });
    return;
  }
  _open.push_back({"local-" + std::to_string(++_last_transaction), product_id});
  Tell(_open.back());
}

void Store::Confirm(const std::string& transaction_id) {
  std::erase_if(_open, [&](const Transaction& open) { return open.id == transaction_id; });
}

void Store::Tell(const Transaction& transaction) {
  Engine::Current().inbox.Post([this, transaction] {
    if (_events.purchased) _events.purchased(transaction);
  });
}

}  // namespace engine
