#pragma once
#include "core/Messages.h"
#include "tables/Item.h"

namespace ObserverSystem::Msg {

// The hero got something rare.
struct OnGetItem : Base {
  const Table_Item_Base::Values* _item_base;
  explicit OnGetItem(const Table_Item_Base::Values* _item_base) : Base(EType::OnGetItem), _item_base(_item_base) {}
};

}  // namespace ObserverSystem::Msg
