/*
 * Empties slots and copies their contents; ids and places survive this, except in the market slot,
 * which returns to the defaults of a new one, id included.
 */
#include "game/items/inventory/Slot.h"

void Slot::Empty() {
  _itemInfo = nullptr;
  _item_count = 0;
  _vested = false;
}

void PagedSlot::Copy(const PagedSlot& other) {
  _itemInfo = other._itemInfo;
  _item_count = other._item_count;
  _vested = other._vested;
  _new = other._new;
}

void PagedSlot::Empty() {
  Slot::Empty();
  _new = false;
}

void Slot_Store::Empty() {
  Slot::Empty();
  _item_buy_price_for_gold = _item_sell_price_for_gold = _item_buy_price_for_cash = _item_sell_price_for_cash = 0;
  _remain = 0;
}

void Slot_Market::Empty() { *this = Slot_Market(); }

void LinkedSlot::Empty() {
  Slot::Empty();
  _linkedSlotID = kNoLink;
}
