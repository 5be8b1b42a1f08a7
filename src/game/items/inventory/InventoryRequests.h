#pragma once
#include "core/Handler.h"
#include "core/Messages.h"
#include "data/tables/TableManager.h"
#include "game/commands/Command.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "records/Item.h"
#include "records/Player.h"

// What the inventory's requests are made of; only its own source files include this.
namespace InventoryRequests {

using namespace ObserverSystem;
using namespace WebClientController;

// A request under way. Each step that it waits for holds a copy, and its job is done when the last one is gone: also
// when a question is never answered.
class Pending {
 public:
  operator engine::Job<>() const { return _closer->job; }

 private:
  struct Closer {
    engine::Job<> job;
    ~Closer() { job.Close(); }
  };
  std::shared_ptr<Closer> _closer = std::make_shared<Closer>();
};

// What a request answers with that has ended within the call.
inline engine::Job<> Finished() { return Pending(); }

// What a slot held when a request about it was sent. By the time of the reply the slots may have been rebuilt, or the
// player may have moved the item.
class Stack {
 public:
  explicit Stack(const Slot& slot);

  // Finds the bag slot or worn slot again. Where it now holds something else, the mirror cannot follow the reply: it
  // is reloaded, and there is none.
  Slot* Find() const;
  // Takes so many out of it: Reduce counts them as spent, and Remove is for what is only sold, stored or thrown away.
  void Reduce(int32_t how_many) const;
  void Remove(int32_t how_many) const;

  // The name of its item, with the particle that makes it an object in Korean.
  std::string NameAsObject() const;
  // A new item like the one that it held.
  std::shared_ptr<ItemInfo> CopyOfItem() const { return ItemTool::CreateItem(key, item->_raw_options); }
  // Its id as the smith's commands want it: one of the two is 0.
  int32_t EquipUid() const { return _is_worn ? id : 0; }
  int32_t InvenUid() const { return _is_in_bag ? id : 0; }

  int32_t id, key, count;
  bool vested;
  std::shared_ptr<ItemInfo> item;

 private:
  bool _is_worn, _is_in_bag;
};

// Lets what the hero owns be fetched anew, where the mirror cannot follow a reply.
void Reload();
// Puts what a reply has given into the bags. Gold and the like, and what the mirror has no room for, comes by a reload.
void Receive(std::shared_ptr<ItemInfo> item, int32_t count, bool vested);
// Shows a gain or a loss of gold on the resource bar, and books it.
void BookGold(int64_t amount);

// Broadcasts OnChangedInven; `equip`: what the hero wears may have changed.
inline void TellChanged(bool equip = true) { Handler::Broadcast(Msg::OnChangedInven(equip)); }
// Tells whether it is bound, and no rune sets it free.
bool IsBoundForGood(const Slot& slot);
void PlaySound(sound id);

template <class... Arguments>
void Call(const std::function<void(Arguments...)>& callback, std::type_identity_t<Arguments>... arguments) {
  if (callback) callback(arguments...);
}

}  // namespace InventoryRequests
