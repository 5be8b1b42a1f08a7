#pragma once
#include "game/items/inventory/BagRequests.h"

// All that the selected hero keeps items in, and all that it does with them. It outlives scenes. Its chapters are its
// bases: `Workbenches`, `Bags` and `BagRequests`.
class Inventory final : public BagRequests {
 public:
  // Made when first wanted.
  static Inventory& Instance();
};
