#pragma once

namespace engine {

// Sells the game's products for real money. Here everything is free, so that the way from the shop to the bag
// can be played; phones derive from it. All answers come in a later frame.
class Store {
 public:
  struct Product {
    std::string id;
    std::string price;  // with its currency, as players read it
    bool available = true;
  };
  // It stays open, and is told of again after the next start, until it is confirmed.
  struct Transaction {
    std::string id, product_id;
  };
  struct Events {
    std::function<void(bool ready)> started;
    std::function<void(const Transaction&)> purchased;
    std::function<void(const std::string& product_id, const std::string& reason)> failed;
  };

  virtual ~Store() = default;
  virtual void Start(const std::vector<std::string>& product_ids, Events events);
  // None for what the store does not have, and before it has started.
  virtual const Product* Find(std::string_view product_id) const;
  virtual void Buy(const std::string& product_id);
  virtual void Confirm(const std::string& transaction_id);

 private:
  void Tell(const Transaction& transaction);

  Events _events;
  std::vector<Product> _products;
  std::vector<Transaction> _open;
  int _last_transaction = 0;
};

}  // namespace engine
