// The warehouse of the inn, which the heroes of an account share.
#include "core/AtStart.h"
#include "data/lookups/Constants.h"
#include "data/lookups/Quests.h"
#include "records/Account.h"
#include "server/Command.h"
#include "server/home/Warehouse.h"
#include "server/rules/Bags.h"
#include "server/rules/Wealth.h"
#include "tables/Item.h"

using engine::ValueMap;

namespace server {
namespace {

using Stored = DBGame_tb_player_inn_warehouse;

// Moves items between a hero's bags and the stacks that his account's heroes share in one
// Warehouse book. Deposit ends its checks with the payment and Withdraw with PutIntoBags, and the
// stacks change only after that. Clients get the stacks on request and when a hero loads.
constexpr size_t kMostStacks = 300;
// Shared by both directions. The other codes are local, and -4 differs: lack of gold in Deposit,
// full bags in Withdraw.
constexpr int32_t kNoSuchStack = -1, kNotThatMany = -2;

// What goes onto a stack that is there costs nothing.
Answer Deposit(const Call& call) {
  constexpr int32_t kWarehouseFull = -3, kLacksGold = -4, kBound = -5, kUnfit = -6;
  HeroRecord& hero = *call.hero;
  BagRow* row = FindFilled(hero, call.Int("inven_uid"));
  // The item id must match too, so a client with an outdated view of the row can't store something
  // else.
  if (!row || row->item_id != call.Int("item_id")) return CodedResult(kNoSuchStack);
  Item item = ItemIn(*row);
  item.count = call.Int("item_count");
  if (item.count < 1 || item.count > row->item_count) return CodedResult(kNotThatMany);
  if (!item.CanChangeHands()) return CodedResult(kBound);
  const auto* kind = Table_Item_Base::GetItem(item.id);
  if (!kind || kind->_item_type == EItemType::Quest) return CodedResult(kUnfit);

  std::vector<Stored>& stacks = call.world.Book<Warehouse>(call.account).stacks;
  auto stack = std::ranges::find_if(stacks, [&](const Stored& each) {
    // A deposit is never split. If a stack holds 100, 95 stored and 10 brought open a new stack.
    return each.item_id == item.id && each.item_count + item.count <= StackSize(item.id);
  });
  if (stack == stacks.end()) {
    if (stacks.size() >= kMostStacks) return CodedResult(kWarehouseFull);
    // The fee goes by the number of stacks before the new one is added.
    const int64_t fee = WarehouseFee(static_cast<int32_t>(stacks.size()), call.account.record->player_slot);
    if (!SpendGold(call.world, hero, fee)) return CodedResult(kLacksGold);
    // Added only after payment. The iterator must be taken anew, as emplace may move the whole
    // vector.
    stack = stacks.emplace(stack);
    stack->id = call.world.NextId();
    stack->account_id = call.account.id;
    stack->player_id = hero.id;
    stack->player_name = hero.name;
  }
  row->Consume(item.count);
  NoteService(hero, EQuestType::Item_Warehouse_Put);
  // The item now carries the total: 40 stored and 5 brought make 45.
  item.count += stack->item_count;
  PutInto(*stack, item);
  ValueMap stored = stack->ToMap();
  stored["gold"] = hero.gold;
  return CodedResult(1, std::move(stored));
}

Answer Withdraw(const Call& call) {
  constexpr int32_t kBagsFull = -4;
  std::vector<Stored>& stacks = call.world.Book<Warehouse>(call.account).stacks;
  const auto stack = std::ranges::find(stacks, call.Int("warehouse_uid"), &Stored::id);
  if (stack == stacks.end() || stack->item_id != call.Int("item_id")) return Result(kNoSuchStack);
  Item item = ItemIn(*stack);
  item.count = call.Int("item_count");
  if (item.count < 1 || item.count > stack->item_count) return Result(kNotThatMany);
  // The bags are filled first, so full bags leave the stack whole.
  const std::vector<BagRow*> filled = PutIntoBags(*call.hero, item);
  if (filled.empty()) return Result(kBagsFull);
  stack->item_count -= item.count;
  // No stack of zero stays behind, which also frees a place towards kMostStacks. `stack` is
  // invalid from here on.
  if (stack->item_count == 0) stacks.erase(stack);
  NoteService(*call.hero, EQuestType::Item_Warehouse_Get);
  return ValueMap{{"result", 1}, {"inven", ToList(filled)}};
}

Answer ListStacks(const Call& call) { return Result(ToList(call.world.Book<Warehouse>(call.account).stacks)); }

AT_START {
  AddCommands({
      {"/inn_warehouse/get", ForHero(ListStacks)},
      {"/item/inn_warehouse/put_v3", ForHero(Deposit)},
      {"/item/inn_warehouse/get_v3", ForHero(Withdraw)},
  });
  Whenever().loading.Add([](World& world, HeroRecord& hero, ValueMap& map) {
    map["innwarehouse_items"] = ToList(world.Book<Warehouse>(world.AccountOf(hero)).stacks);
  });
}

}  // namespace
}  // namespace server
