#pragma once

namespace engine {

// Sells the game's products for real money. This one is a stand-in that takes none, so that the way from the shop to the
// bag can be played; phones derive from it. All answers come in a later frame.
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
  // How the stand-in lets a purchase end. A silent one is paid, but not told of before the next start.
  enum class Outcome { Paid, Refused, Cancelled, Silent };

  virtual ~Store() = default;
  virtual void Start(const std::vector<std::string>& product_ids, Events events);
  // None for what the store does not have, and before it has started.
  virtual const Product* Find(std::string_view product_id) const;
  virtual void Buy(const std::string& product_id);
  // Whether the player is on the store's own screen.
  virtual bool IsAsking() const { return _is_asking; }
  virtual void Confirm(const std::string& transaction_id);

  // The transactions that wait to be confirmed. They are kept among the preferences.
  static std::vector<Transaction> Open();

  Outcome outcome = Outcome::Paid;  // of every purchase, where there is nobody to ask

 protected:
  virtual void Ask(const Product& /*product*/, std::function<void(Outcome)> answer) { answer(outcome); }

 private:
  void Finish(const std::string& product_id, Outcome how);
  void Tell(const Transaction& transaction);
  void TellFailure(const std::string& product_id, const std::string& reason);

  Events _events;
  std::vector<Product> _products;
  bool _is_asking = false;
};

}  // namespace engine
