// What a player does every evening, as far as there is anything to do.
#include <iostream>

#include "data/PlayedHero.h"
#include "data/lookups/CashShop.h"
#include "data/lookups/Items.h"
#include "data/lookups/Reinforce.h"
#include "data/lookups/Skills.h"
#include "data/tables/TableManager.h"
#include "game/combat/skills/SkillManager.h"
#include "game/dungeon/DungeonInfo.h"
#include "game/hero/Player.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "game/map/MapRoom.h"
#include "game/monsters/Monster.h"
#include "game/village/RegionManager.h"
#include "journey/Fingers.h"
#include "journey/Sight.h"
#include "journey/words/Story.h"
#include "records/Account.h"
#include "records/Item.h"
#include "records/Player.h"
#include "tables/Character.h"
#include "ui/npc/UIPanel_NpcMenu.h"
#include "ui/tutorial/Lesson.h"

namespace journey {

// ---- Only if there is something ----

// Also if the player would have to scroll to it.
static bool IsInList(const std::string& name) {
  const Target target = FindTarget(name, false);
  return target.lack.empty() || target.hidden_in;
}

// Whether it comes up within a moment, in a list perhaps further down, and is not switched off.
static bool IsThereSoon(Journey& journey, const std::string& name) {
  constexpr double kMoment = 1.5;
  const engine::Clock& clock = journey.engine().clock;
  for (const double end = clock.real_time + kMoment; clock.real_time < end; journey.Frame())
    if (IsInList(name) && !FindTarget(name).lack.ends_with("is switched off")) return true;
  return false;
}

static void TapIfThereSoon(Journey& journey, Arguments arguments) {
  const std::string name = arguments.Rest();
  if (IsThereSoon(journey, name)) Press(journey, Reach(journey, name));
}

template <bool wanted>
static void GoOnIfThere(Journey& journey, Arguments name) {
  if (IsThereSoon(journey, name.Rest()) != wanted) journey.SkipRest();
}

static void GoOnIfOwned(Journey& journey, Arguments arguments) {
  constexpr int32_t kGold = 1, kSoulStone = 99;
  const auto item = static_cast<int32_t>(arguments.Number());
  const int64_t owned = item == kGold        ? TheHero().gold
                        : item == kSoulStone ? TheAccount().Cash()
                                             : Inventory::Instance().GetItemCountInInventory(item);
  if (static_cast<double>(owned) < arguments.Number()) journey.SkipRest();
}

// ---- Rows of a list ----

// Taps one free reward of the open pass after the other, until one has not been reached.
static void ClaimTiers(Journey& journey, Arguments) {
  for (int32_t tier = 1;; ++tier) {
    const std::string reward = engine::Format("Tier{0}/_btn_free", tier);
    if (IsInList(reward + "/_go_check")) continue;
    if (!IsInList(reward)) return;
    journey.Do("tap " + reward);
    journey.Wait(1);
    if (!IsInList(reward + "/_go_check")) return;
  }
}

// Buys that ware in the open exchange of a lobby, if it is there.
static void BuyInExchange(Journey& journey, Arguments arguments) {
  constexpr int32_t kMostGoods = 10;
  const std::string ware = arguments.Rest();
  journey.Wait(1);
  for (int32_t number = 1; number <= kMostGoods; ++number) {
    const std::string good = engine::Format("Good{0}/", number);
    if (IsInList(good + ware) && IsInList(good + "_btn_buy")) journey.Do("tap " + good + "_btn_buy");
  }
  journey.Do("gone Panel_Wait");
}

// ---- Habits ----

static bool IsStreetCalm() {
  const std::set<std::string> in_the_street{"Panel_HUD", "Panel_PlayerProperty", "Panel_SmartTutorial",
                                            "Panel_QuestGuide", "Panel_LetterBox"};
  return IsOnTheStreet() &&
         std::ranges::all_of(OpenPanels(), [&](const auto& panel) { return in_the_street.contains(panel); });
}

// Where something is offered, it declines.
static bool TapLastAnswer(Journey& journey) {
  for (int32_t answer = 8; answer > 0; --answer)
    if (TapIfThere(journey, engine::Format("Answer{0}", answer))) return true;
  return false;
}

// Declines whatever a talk asks, and takes leave. False if another screen covers it.
static bool EndTalk(Journey& journey, const UIPanel_NpcMenu& talk) {
  if (talk.IsShowYesNoMenu()) return TapIfThere(journey, "Button_No");
  if (talk.IsShowAnswer()) return TapLastAnswer(journey);
  return TapIfThere(journey, talk.IsShowMainMenu() ? "_go_btn_close" : "Line");
}

static void LeaveRun(Journey& journey) {
  for (const char* way_out : {"Give up", "Tap to finish", "_btnGotoVill", "To the village", "Panel_RaidReward/Confirm",
                              "Panel_MessageBox/_btnConfirm", "Panel_AskEnterBossRush/Stay", "Button Battle"})
    if (TapIfThere(journey, way_out)) return journey.Wait(1);
}

// Closes and leaves what is open, until the hero is free in the street and nothing more comes up.
static void ComeHome(Journey& journey) {
  constexpr double kCalmSeconds = 1.5;
  const engine::Clock& clock = journey.engine().clock;
  double busy_at = clock.real_time;
  journey.Until("the street", [&] {
    journey.Wait(0.4);
    const bool is_busy = !UIManager::Instance() || !Curtain().empty() || Lesson::IsAsking();
    if (!is_busy && IsStreetCalm()) return clock.real_time - busy_at > kCalmSeconds;
    busy_at = clock.real_time;
    if (is_busy) return false;
    if (TapIfThere(journey, "Panel_AskEscape/Stay")) {  // one step back too many
      journey.Wait(1);
      return false;
    }
    if (TapWhatWaits(journey)) return false;
    // The finger that leads to the first book's skill stays until it is followed.
    if (Lesson::IsUp(EUIPanelType::Panel_Tutorial_Skill_1) && TapAtFinger(journey)) return false;
    const UIPanel_NpcMenu* talk = OpenTalk();
    if (talk && EndTalk(journey, *talk)) return false;
    RegionManager::Instance() ? Hold(journey, engine::Key::Back) : LeaveRun(journey);
    return false;
  });
}

using Wealth = std::map<int32_t, int64_t>;  // how many the hero has of each item

static Wealth WealthOfHero() {
  constexpr int32_t kGold = 1, kSoulStone = 99;
  Wealth wealth{{kGold, TheHero().gold}, {kSoulStone, TheAccount().Cash()}};
  for (const auto& slot : Inventory::Instance().pInvenSlots())
    if (slot->_itemInfo) wealth[slot->ItemKey()] += slot->_item_count;
  return wealth;
}

// Tells what a habit has cost and brought.
static void TellOf(const std::string& habit, double seconds, const Wealth& before) {
  Wealth change = WealthOfHero();
  for (const auto& [item, count] : before) change[item] -= count;
  std::string text = engine::Format("{0}: {1:0.0} min", habit, seconds / 60);
  for (const auto& [item, count] : change)
    if (count != 0)
      text += engine::Format(", {0}{1:N0} {2}", count > 0 ? "+" : "", count, TableManager::GetItemName(item));
  std::cout << text << std::endl;
}

// What is paid meanwhile, for a quest that is done, costs the habit nothing but a second try.
static void TryHabit(Journey& journey, const std::string& habit, int32_t tries) {
  constexpr double kPatience = 10, kWayHome = 200;
  journey.patience = kPatience;
  bool was_interrupted = false;
  try {
    journey.Do("do " + habit);
  } catch (const Failure& failure) {
    was_interrupted = tries > 1 && (Lesson::IsUp(EUIPanelType::Panel_TodayQuestComplete) ||
                                    Lesson::IsUp(EUIPanelType::Panel_NpcQuestReward));
    if (!was_interrupted) {
      std::cout << "gave up " << habit << " at " << journey.Place() << ": " << failure.what() << std::endl;
      std::cout << DescribeScreen() << std::flush;
    }
  }
  journey.patience = kWayHome;
  ComeHome(journey);
  journey.Do("settle");  // the card of a daily quest that this has finished takes a while to come up
  if (was_interrupted) TryHabit(journey, habit, tries - 1);
}

static void Attempt(Journey& journey, Arguments name) {
  const std::string habit = name.Word();
  const double patience = journey.patience;
  const double start = journey.engine().clock.real_time;
  const Wealth before = WealthOfHero();
  TryHabit(journey, habit, 2);
  TellOf(habit, journey.engine().clock.real_time - start, before);
  journey.patience = patience;
}

// ---- Runs ----

// Automatic battle goes on neither to the next floor nor to the next boss.
static void TakeDoorOnceClear(Journey& journey) {
  const bool has_doors_to_take =
      DungeonInfo::Instance().IsTower() || DungeonInfo::Instance()._dungeonType == EDungeonType::BossRush;
  const engine::Ref<Player> hero = Player::Instance();
  const MapRoom* room = hero ? hero->FindRoom() : nullptr;
  if (has_doors_to_take && room && std::ranges::all_of(room->pMonsters(), &Monster::IsGone)) PressOneKey(journey);
}

// The next boss of the parade costs a ticket. Gives whether there is one.
static bool MeetsNextBoss(Journey& journey) {
  const bool has_ticket = std::ranges::count(Labels(), "0 / 3") == 0;
  TapIfThere(journey, has_ticket ? "Panel_AskEnterBossRush/Enter" : "Panel_AskEnterBossRush/Stay");
  return has_ticket;
}

// Lets automatic battle play, and takes what it offers at the end, until the hero is back in the village. After so many
// minutes he turns back.
static void SeeRunThrough(Journey& journey, Arguments minutes) {
  constexpr double kLongestWayIn = 20;
  const double patience = std::exchange(journey.patience, kLongestWayIn);
  journey.Until("the run to begin", [] { return !RegionManager::Instance() && Curtain().empty(); });
  journey.patience = patience;
  const engine::Clock& clock = journey.engine().clock;
  const double end = minutes.IsEmpty() ? HUGE_VAL : clock.real_time + minutes.Number() * 60;
  bool goes_home = false;
  journey.Until("the run to end", [&] {
    journey.Wait(0.1);
    if (RegionManager::Instance()) return Curtain().empty();
    if (!UIManager::Instance() || !Curtain().empty() || TapWhatWaits(journey)) return false;
    if (TapAwayDefeat(journey)) return false;
    for (const char* way_on : {"Give up", "Tap to finish", "_btnGotoVill", "To the village", "Panel_RaidReward/Confirm",
                               "Panel_PlayerReviveWithReward/No", "Panel_MessageBox/_btnConfirm"})
      if (TapIfThere(journey, way_on)) return false;
    if (UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_AskEnterBossRush))
      goes_home = !MeetsNextBoss(journey);
    else if (goes_home || clock.real_time > end)
      TapIfThere(journey, "Button Battle");
    else
      TakeDoorOnceClear(journey);
    return false;
  });
}

// ---- The smith ----

// The first steps break nothing, and later ones nothing that a scroll protects.
static bool IsSafe(const ReinforceStep& step) {
  return step._break_prevention_count == 0 ||
         Inventory::Instance().GetItemCountInInventory(step._break_prevention_id) >= step._break_prevention_count;
}

// Half of the purse is kept for potions.
static bool IsWorthReinforcing(const Slot& worn, int32_t highest) {
  const auto piece = worn.Equip();
  const ReinforceStep* step = piece && piece->_raw_options ? NextReinforceStep(piece->_reinforce) : nullptr;
  if (!step || step->_merge != 0 || piece->_reinforce >= highest || !IsSafe(*step)) return false;
  const auto gold = ReinforceGold(*step, *piece->_baseInfo);
  const auto scroll = ReinforceScroll(*piece->_baseInfo);
  return gold && scroll && *gold * 2 <= TheHero().gold &&
         Inventory::Instance().GetItemCountInInventory(scroll->item_id) >= scroll->count;
}

static void LayScrollBeside(Journey& journey, const ReinforceStep& step) {
  if (step._break_prevention_count == 0) return;
  const std::string scroll = engine::Format("Item_{0}", step._break_prevention_id);
  if (IsInList("_slot_boost_protect/" + scroll)) return;
  journey.Do(engine::Format("bag-of {0}", step._break_prevention_id));
  journey.Do("drag _inventory_slots/" + scroll + " _slot_boost_protect");
}

static void ReinforceWhatIsWorn(Journey& journey, Arguments arguments) {
  const auto highest = static_cast<int32_t>(arguments.Number());
  const auto is_worth_it = [highest](const auto& slot) { return IsWorthReinforcing(*slot, highest); };
  const auto& worn = Inventory::Instance().pEquipSlots();
  if (std::ranges::none_of(worn, is_worth_it)) return;
  for (const char* line : {"tap Button Inventory", "panel Panel_Inventory_WithEquipment"}) journey.Do(line);
  for (size_t i = 0; i < worn.size(); ++i) {
    if (!is_worth_it(worn[i])) continue;
    journey.Do(engine::Format("tap _equipment_slots/Item_{0}", worn[i]->ItemKey()));
    for (const char* line : {"tap _btn_reinforce", "panel Panel_EquipUpgrade", "gone Panel_ItemInformation"})
      journey.Do(line);
    while (is_worth_it(worn[i])) {
      LayScrollBeside(journey, *NextReinforceStep(worn[i]->Equip()->_reinforce));
      for (const char* line : {"tap Proceed", "tap Begin", "tap btnClose", "gone Panel_Wait"}) journey.Do(line);
    }
    for (const char* line : {"back", "gone Panel_EquipUpgrade"}) journey.Do(line);
  }
}

// In the open shop: as many sacks with scrolls as are missing for what is worn, if a quarter of the purse pays each.
static void BuyScrolls(Journey& journey, Arguments arguments) {
  constexpr int32_t kProtectionScroll = 1377, kSafeLevel = 3, kScrollsInSack = 2;
  const auto highest = static_cast<int32_t>(arguments.Number());
  const auto* sack = FindProduct("resources_3")->basic;
  int32_t missing = -Inventory::Instance().GetItemCountInInventory(kProtectionScroll);
  for (const auto& slot : Inventory::Instance().pEquipSlots())
    if (const auto piece = slot->Equip()) missing += std::max(highest - std::max(piece->_reinforce, kSafeLevel), 0);
  for (; missing > 0 && int64_t{sack->_price_gold} * 4 <= TheHero().gold; missing -= kScrollsInSack)
    for (const char* line : {"tap resources_3", "tap Panel_MessageBox/_btnConfirm", "tap Open all", "tap OK",
                             "gone Panel_CashShopItem_PurchasedResult"})
      journey.Do(line);
}

// On the hero's sheet: as many gifts as a quarter of the purse pays each.
static void GrowGifts(Journey& journey, Arguments) {
  const auto is_affordable = [] {
    const auto* next = Table_PlayerUpgrade_cost::GetItem(TheHero().upgrade->level_gold + 1);
    return next && next->_need_player_level <= Lesson::Level() && int64_t{next->_need_gold} * 4 <= TheHero().gold;
  };
  while (is_affordable())
    for (const char* line : {"tap _btn_upgrade_gold", "see You feel stronger", "gone Panel_Wait"}) journey.Do(line);
}

static bool IsWorthMending(const Slot& worn) {
  constexpr int32_t kPlain = 7;
  const auto piece = worn.Equip();
  const int32_t condition = piece && piece->_raw_options ? piece->_raw_options->status : 0;
  const auto repair = condition > kPlain ? FindRepair(*piece->_baseInfo, condition) : std::nullopt;
  return repair && repair->gold * 2 <= TheHero().gold &&
         std::ranges::all_of(repair->materials, [](const ItemCount& material) {
           return Inventory::Instance().GetItemCountInInventory(material.item_id) >= material.count;
         });
}

// The dwarfs of Coalhearth do it.
static void MendWhatIsWorn(Journey& journey, Arguments) {
  const auto is_worth_it = [](const auto& slot) { return IsWorthMending(*slot); };
  const auto& worn = Inventory::Instance().pEquipSlots();
  if (std::ranges::none_of(worn, is_worth_it)) return;
  for (const char* line : {"tap Button Battle", "panel Panel_MyDungeonList", "tap Coalhearth", "wait 4", "tap Btn_Town",
                           "tap Tilde Chalk Runes, mending", "do menu", "tap Repair", "panel Panel_EquipFix"})
    journey.Do(line);
  for (size_t i = 0; i < worn.size(); ++i) {
    if (!is_worth_it(worn[i])) continue;
    journey.Do(engine::Format("tap _inventory_slots/Item_{0}", worn[i]->ItemKey()));
    for (const char* line : {"tap _btn_regist", "gone Panel_ItemInformation", "tap Proceed"}) journey.Do(line);
    while (is_worth_it(worn[i]))
      for (const char* line : {"tap Begin", "tap btnClose", "gone Panel_Wait"}) journey.Do(line);
    journey.Do("tap CloseCard");
  }
}

// ---- The merchant ----

// Whether the hero wears something as good in its place, or can never wear it.
static bool IsSpare(const Slot& slot) {
  const auto piece = slot.Equip();
  if (!piece || piece->_cursed || piece->_baseInfo->_rarity >= EEquipRarity::Legend) return false;
  const Table_Item_Base::Values& row = *piece->_baseInfo;
  if (!ItemTool::IsAbleToEquipForPlayer(row, static_cast<EClass>(TheHero().player_class))) return true;
  const auto place = Inventory::Instance().GetEquipSlot(row._item_type);
  return place && place->_itemInfo && place->_itemInfo->_baseInfo->_item_level >= row._item_level;
}

// Whether it is one of two equal pieces in a bag that are ready for their next grade.
static bool IsTwin(const Slot_Inven& slot) {
  const auto piece = slot.Equip();
  const ReinforceStep* step = piece ? NextReinforceStep(piece->_reinforce) : nullptr;
  return step && step->_merge != 0 && std::ranges::any_of(Inventory::Instance().pInvenSlots(), [&](const auto& other) {
           return other.get() != &slot && other->_bag_id == slot._bag_id && other->ItemKey() == slot.ItemKey() &&
                  other->Equip()->_reinforce == piece->_reinforce;
         });
}

// Whether the bags hold as good a piece for the same place, or the same tool, before it.
static bool IsSecondInBags(const Slot& slot) {
  const Table_Item_Base::Values& row = *slot._itemInfo->_baseInfo;
  const bool is_tool = row._item_type == EItemType::Tool;
  if (!is_tool && (!slot.Equip() || row._rarity >= EEquipRarity::Legend)) return false;
  for (const auto& other : Inventory::Instance().pInvenSlots()) {
    if (other.get() == &slot) return false;
    const auto* first = other->_itemInfo ? other->_itemInfo->_baseInfo : nullptr;
    if (!first || first->_item_type != row._item_type || first->_item_level != row._item_level) continue;
    if (is_tool ? first->_key == row._key : !IsSpare(*other)) return true;
  }
  return false;
}

// In the merchant's open store.
static void SellSpares(Journey& journey, Arguments) {
  const Inventory& inventory = Inventory::Instance();
  for (const int32_t bag : inventory.pInvenBagIDs()) {
    std::map<int32_t, int32_t> seen;  // of each item in this bag, as the same name stands on several cells
    std::vector<std::string> spares;
    for (const auto& slot : inventory.pInvenSlots()) {
      if (slot->_bag_id != bag || !slot->_itemInfo) continue;
      const int32_t number = ++seen[slot->ItemKey()];
      if ((IsSpare(*slot) || IsSecondInBags(*slot)) && !IsTwin(*slot) && number < 10)
        spares.push_back(engine::Format("tap _inventory_slots/Item_{0}#{1}", slot->ItemKey(), number));
    }
    if (spares.empty()) continue;
    journey.Do(engine::Format("tap _inventory_slots/Bag{0}", bag + 1));
    journey.Do("tap _batch_btn_select");
    for (const std::string& tap : spares) journey.Do(tap);
    for (const char* line : {"tap _batch_btn_task", "tap Panel_MessageBox/_btnConfirm", "gone Panel_WaitGlobal"})
      journey.Do(line);
  }
}

// On the open bench or stall: puts up to so many pieces there that nobody will wear, each of another kind.
static void LayOutSpares(Journey& journey, Arguments arguments) {
  std::set<int32_t> spares;
  for (const auto& slot : Inventory::Instance().pInvenSlots())
    if (slot->Equip() && (IsSpare(*slot) || IsSecondInBags(*slot)) && !IsTwin(*slot)) spares.insert(slot->ItemKey());
  auto missing = static_cast<int32_t>(arguments.Number());
  for (const int32_t spare : spares) {
    if (--missing < 0) break;
    journey.Do(engine::Format("look-at {0}", spare));
    for (const char* line : {"tap _btn_regist", "gone Panel_ItemInformation"}) journey.Do(line);
  }
  journey.Wait(1);  // until the bench knows whether it has enough
}

// On the open bench for grading up: puts a piece there that is ready for it, and its twin from the same bag.
static void LayOutTwins(Journey& journey, Arguments) {
  const auto& slots = Inventory::Instance().pInvenSlots();
  const auto twin = std::ranges::find_if(slots, [](const auto& slot) { return IsTwin(*slot); });
  if (twin == slots.end()) return journey.SkipRest();
  const int32_t key = (*twin)->ItemKey();
  journey.Do(engine::Format("tap _inventory_slots/Bag{0}", (*twin)->_bag_id + 1));
  journey.Do(engine::Format("drag _inventory_slots/Item_{0} _slot_registed", key));
  journey.Do(engine::Format("drag _inventory_slots/Item_{0}#2 _slot_sacrifice_Item", key));
}

// False when the bags are full.
static bool AskForWare(Journey& journey, int32_t item) {
  journey.Do(engine::Format("tap _store_slots/Item_{0}", item));
  journey.Do("tap _btn_buy");
  return IsThereSoon(journey, "Panel_ItemTrade");
}

static void Purchase(Journey& journey) {
  for (const char* line : {"tap _go_btn_purchase", "gone Panel_ItemTrade", "gone Panel_Wait"}) journey.Do(line);
}

// In the merchant's open store: buys the strongest potions of which half of the purse pays a few, unless the hero has
// enough of them or of stronger ones.
static void StockUp(Journey& journey, Arguments arguments) {
  constexpr int32_t kRed = 1001, kBlue = 1011, kSizes = 4, kFew = 20;
  const int32_t smallest = arguments.Word() == "red" ? kRed : kBlue;
  auto missing = static_cast<int32_t>(arguments.Number());
  const Slot_Store* best = nullptr;
  for (const auto& ware : Inventory::Instance().pStoreSlots()) {
    const bool is_of_kind = ware->ItemKey() >= smallest && ware->ItemKey() < smallest + kSizes;
    const int64_t price = ware->_item_buy_price_for_gold;
    if (is_of_kind && price > 0 && price * kFew * 2 <= TheHero().gold && (!best || best->ItemKey() < ware->ItemKey()))
      best = ware.get();
  }
  if (!best) return;
  for (int32_t size = best->ItemKey(); size < smallest + kSizes; ++size)
    missing -= Inventory::Instance().GetItemCountInInventory(size);
  missing = static_cast<int32_t>(std::min<int64_t>(missing, TheHero().gold / 2 / best->_item_buy_price_for_gold));
  if (missing < 10 || !AskForWare(journey, best->ItemKey())) return;
  for (; missing >= 10; missing -= 10) journey.Do("tap +10");
  Purchase(journey);
}

std::optional<int32_t> PriceOfReading(const Slot& slot) {
  const auto* book = Table_Item_SkillBook::GetItem(slot.ItemKey());
  if (!book || book->_need_level > Lesson::Level()) return std::nullopt;
  if (FirstStatTooLow(*slot._itemInfo->_baseInfo, StatsOf(*TheHero().stat))) return std::nullopt;
  const int32_t group = Table_Skill_Base::GetItem(book->_skill_key)->_base;
  const auto known = Player::Instance()->_skillmanager->GetHighestSkillInSkillGroup(group);
  const auto* next = FindSkillLevel(group, known ? known->_skillInfo->_baseInfo->_level + 1 : 1);
  if (!next) return std::nullopt;
  const auto* active = Table_Skill_Active::GetItem(next->_key);
  return active ? active->_need_cost : 0;
}

// In the witch's open store: one more book of each skill whose next level a tenth of the purse pays.
static void BuyBooks(Journey& journey, Arguments) {
  std::vector<int32_t> books;
  for (const auto& ware : Inventory::Instance().pStoreSlots()) {
    const auto price = PriceOfReading(*ware);
    if (!price || Inventory::Instance().GetItemCountInInventory(ware->ItemKey()) > 0) continue;
    if ((*price + ware->_item_buy_price_for_gold) * 10 <= TheHero().gold) books.push_back(ware->ItemKey());
  }
  for (const int32_t book : books)
    if (AskForWare(journey, book)) Purchase(journey);
}

AT_START {
  AddWord("claim-tiers", ClaimTiers);
  AddWord("exchange", BuyInExchange);
  AddWord("see-through", SeeRunThrough);
  AddWord("reinforce-worn", ReinforceWhatIsWorn);
  AddWord("buy-scrolls", BuyScrolls);
  AddWord("grow-gifts", GrowGifts);
  AddWord("mend-worn", MendWhatIsWorn);
  AddWord("sell-spares", SellSpares);
  AddWord("lay-out-spares", LayOutSpares);
  AddWord("lay-out-twins", LayOutTwins);
  AddWord("stock-up", StockUp);
  AddWord("buy-books", BuyBooks);
  AddWord("home", [](Journey& journey, Arguments) { ComeHome(journey); });
  AddWord("tap-if", TapIfThereSoon);
  AddWord("only-if", GoOnIfThere<true>);
  AddWord("unless", GoOnIfThere<false>);
  AddWord("only-with", GoOnIfOwned);
  AddWord("from-level", [](Journey& journey, Arguments level) {
    if (Lesson::Level() < level.Number()) journey.SkipRest();
  });
  AddWord("attempt", Attempt);
}

}  // namespace journey
