#pragma once
#include "game/items/inventory/Slot.h"

// What the player asks to be done with an item.
enum class EItemButtonType : int32_t {
  Wear,
  Clear,
  PutWarehouse,
  GetWarehouse,
  Buy,
  MailToSeller,
  Sell,
  Discard,
  Use,
  Regist,
  Take,
  Put,
  Get,
  Regist_ChanceUp,
  Regist_Protect,
  Regist_Sacrifice,
  ItemIndex
};

using SlotPointer = std::shared_ptr<Slot>;
// A screen's handler of such wishes. It hands it to its cells, and they to the item's page.
using ItemButtonHandler = std::function<void(EItemButtonType, SlotPointer)>;
