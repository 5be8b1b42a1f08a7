#pragma once

// So many of an item: a price, a material, a reward.
struct ItemCount {
  int32_t item_id = 0;
  int32_t count = 0;
};
