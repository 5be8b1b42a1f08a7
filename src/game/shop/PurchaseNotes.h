#pragma once
#include "engine/device/Store.h"

// What this device remembers of a purchase in the store. It is on disk from before the player pays, so the game may end
// at any time, and stays long after, in case the store has missed the confirmation and tells of the purchase again.
struct PurchaseNote {
  int32_t request_id = 0;  // the server's number for it
  std::string product_id;
  int32_t server_group = 0, account_id = 0, hero_id = 0;  // who buys
  std::string transaction_id;                             // the store's, once it is paid

  // Writes one for the hero being played, in place of any that the transaction has.
  static PurchaseNote Write(int32_t request_id, const std::string& product_id, const std::string& transaction_id = {});
  // Finds the note of a transaction. One that has none yet takes the newest unpaid note of its product.
  static std::optional<PurchaseNote> Claim(const engine::Store::Transaction& transaction);
  // For one that was not paid.
  static void Forget(int32_t request_id, const std::string& product_id);

  // Whether its goods are due to the hero being played: the buyer, or any hero of the account once the buyer is gone.
  bool IsDueToPlayedHero() const;
};
