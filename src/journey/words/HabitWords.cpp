// What a player does every evening, as far as there is anything to do.
#include <iostream>

#include "data/PlayedHero.h"
#include "data/lookups/Reinforce.h"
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
#include "ui/npc/UIPanel_NpcMenu.h"
#include "ui/tutorial/Lesson.h"

namespace journey {

// ---- Only if there is something ----

// Whether it comes up within a moment, in a list perhaps further down, and is not switched off.
static bool IsThereSoon(Journey& journey, const std::string& name) {
  constexpr double kMoment = 1.5;
  const engine::Clock& clock = journey.engine().clock;
  for (const double end = clock.real_time + kMoment; clock.real_time < end; journey.Frame()) {
    const Target target = FindTarget(name, false);
    const bool is_there = target.lack.empty() || target.hidden_in;
    if (is_there && !FindTarget(name).lack.ends_with("is switched off")) return true;
  }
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

// ---- Habits ----

static bool IsStreetCalm() {
  const std::set<std::string> in_the_street{"Panel_HUD", "Panel_PlayerProperty", "Panel_SmartTutorial",
                                            "Panel_LetterBox"};
  return IsOnTheStreet() &&
         std::ranges::all_of(OpenPanels(), [&](const auto& panel) { return in_the_street.contains(panel); });
}

// Declines whatever a talk asks, and takes leave.
static void EndTalk(Journey& journey, const UIPanel_NpcMenu& talk) {
  if (talk.IsShowYesNoMenu())
    TapIfThere(journey, "Button_No");
  else if (talk.IsShowAnswer())
    TapIfThere(journey, "Answer2");
  else
    TapIfThere(journey, talk.IsShowMainMenu() ? "_go_btn_close" : "Line");
}

static void LeaveRun(Journey& journey) {
  for (const char* way_out : {"Give up", "Tap to finish", "_btnGotoVill", "To the village", "Panel_RaidReward/Confirm",
                              "Panel_MessageBox/_btnConfirm", "Panel_AskEnterBossRush/Stay", "Button Battle"})
    if (TapIfThere(journey, way_out)) return journey.Wait(1);
}

// Closes and leaves what is open, until the hero is free in the street.
static void ComeHome(Journey& journey) {
  journey.Until("the street", [&] {
    journey.Wait(0.4);
    if (!UIManager::Instance() || !Curtain().empty() || Lesson::IsAsking()) return false;
    if (IsStreetCalm()) return true;
    if (TapWhatWaits(journey)) return false;
    if (const UIPanel_NpcMenu* talk = OpenTalk())
      EndTalk(journey, *talk);
    else if (!RegionManager::Instance())
      LeaveRun(journey);
    else
      Hold(journey, engine::Key::Back);
    return false;
  });
}

static void Attempt(Journey& journey, Arguments name) {
  constexpr double kPatience = 10, kWayHome = 200;
  const std::string habit = name.Word();
  const double patience = std::exchange(journey.patience, kPatience);
  try {
    journey.Do("do " + habit);
  } catch (const Failure& failure) {
    std::cout << "gave up " << habit << " at " << journey.Place() << ": " << failure.what() << " (";
    for (const std::string& panel : OpenPanels()) std::cout << ' ' << panel;
    std::cout << " )" << std::endl;
  }
  journey.patience = kWayHome;
  ComeHome(journey);
  journey.Do("settle");  // the card of a daily quest that this has finished takes a while to come up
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

// Lets automatic battle play, and takes what it offers at the end, until the hero is back in the village.
static void SeeRunThrough(Journey& journey, Arguments) {
  constexpr double kLongestWayIn = 20;
  const double patience = std::exchange(journey.patience, kLongestWayIn);
  journey.Until("the run to begin", [] { return !RegionManager::Instance() && Curtain().empty(); });
  journey.patience = patience;
  bool goes_home = false;
  journey.Until("the run to end", [&] {
    journey.Wait(0.1);
    if (RegionManager::Instance()) return Curtain().empty();
    if (!UIManager::Instance() || !Curtain().empty()) return false;
    for (const char* way_on : {"Give up", "Tap to finish", "_btnGotoVill", "To the village", "Panel_RaidReward/Confirm",
                               "Panel_PlayerReviveWithReward/No", "Panel_MessageBox/_btnConfirm"})
      if (TapIfThere(journey, way_on)) return false;
    if (UIManager::Instance()->IsShowingPanel(EUIPanelType::Panel_AskEnterBossRush))
      goes_home = !MeetsNextBoss(journey);
    else if (goes_home)
      TapIfThere(journey, "Button Battle");
    else
      TakeDoorOnceClear(journey);
    return false;
  });
}

// ---- The smith ----

// The first steps break nothing. Half of the purse is kept for potions.
static bool IsWorthReinforcing(const Slot& worn, int32_t highest) {
  const auto piece = worn.Equip();
  const ReinforceStep* step = piece && piece->_raw_options ? NextReinforceStep(piece->_reinforce) : nullptr;
  if (!step || step->_merge != 0 || piece->_reinforce >= highest) return false;
  const auto gold = ReinforceGold(*step, *piece->_baseInfo);
  const auto scroll = ReinforceScroll(*piece->_baseInfo);
  return gold && scroll && *gold * 2 <= TheHero().gold &&
         Inventory::Instance().GetItemCountInInventory(scroll->item_id) >= scroll->count;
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
    while (is_worth_it(worn[i]))
      for (const char* line : {"tap Proceed", "tap Begin", "tap btnClose", "gone Panel_Wait"}) journey.Do(line);
    for (const char* line : {"back", "gone Panel_EquipUpgrade"}) journey.Do(line);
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

// In the merchant's open store.
static void SellSpares(Journey& journey, Arguments) {
  const Inventory& inventory = Inventory::Instance();
  for (const int32_t bag : inventory.pInvenBagIDs()) {
    std::map<int32_t, int32_t> seen;  // of each item in this bag, as the same name stands on several cells
    std::vector<std::string> spares;
    for (const auto& slot : inventory.pInvenSlots()) {
      if (slot->_bag_id != bag || !slot->_itemInfo) continue;
      const int32_t number = ++seen[slot->ItemKey()];
      if (IsSpare(*slot) && number < 10)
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

// In the merchant's open store: the strongest potions of a kind that he has and the purse allows, until there are enough.
static void StockUp(Journey& journey, Arguments arguments) {
  const std::string kind = arguments.Word();
  const auto wanted = static_cast<int32_t>(arguments.Number());
  const int32_t weakest = kind == "red" ? 1001 : 1011;
  const Inventory& inventory = Inventory::Instance();
  int32_t best = 0, missing = 0;
  for (const auto& ware : inventory.pStoreSlots()) {
    const int32_t key = ware->ItemKey(), price = ware->_item_buy_price_for_gold;
    if (key < std::max(weakest, best) || key >= weakest + 10 || price < 1) continue;
    const int32_t lack = wanted - inventory.GetItemCountInInventory(key);
    if (int64_t{price} * wanted * 3 > TheHero().gold) continue;
    best = key;
    missing = lack;
  }
  if (missing < 10) return;
  journey.Do(engine::Format("tap _store_slots/Item_{0}", best));
  journey.Do("tap _btn_buy");
  for (; missing >= 10; missing -= 10) journey.Do("tap +10");
  for (const char* line : {"tap _go_btn_purchase", "gone Panel_ItemTrade", "gone Panel_Wait"}) journey.Do(line);
}

AT_START {
  AddWord("see-through", SeeRunThrough);
  AddWord("reinforce-worn", ReinforceWhatIsWorn);
  AddWord("sell-spares", SellSpares);
  AddWord("stock-up", StockUp);
  AddWord("home", [](Journey& journey, Arguments) { ComeHome(journey); });
  AddWord("tap-if", TapIfThereSoon);
  AddWord("only-if", GoOnIfThere<true>);
  AddWord("unless", GoOnIfThere<false>);
  AddWord("attempt", Attempt);
}

}  // namespace journey
