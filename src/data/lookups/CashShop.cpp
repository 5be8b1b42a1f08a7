/*
 * Walks the nine product tables in one fixed order and hands each row, with its section, to a
 * callback. The product lookups are such callbacks; they tell basic rows (one item) from sale rows
 * (five items) at compile time. What the hero's account has bought then decides whether a lasting
 * item is still offered and whether the chest pays double. The roulette lookups stand apart and
 * need only the number of spins made today.
 */
#include "data/lookups/CashShop.h"

#include "data/lookups/Constants.h"
#include "data/lookups/Rows.h"
#include "records/Player.h"

namespace {

// Calls `visit(section, row)` for every product, in the order in which a product is looked for.
template <class Visit>
void VisitProducts(const Visit& visit) {
  const auto visit_all = [&](ShopSection section, const auto& list) {
    for (const auto* row : list) visit(section, *row);
  };
  visit_all(ShopSection::Gold, Table_CashShop_Basic_Gold::_list);
  visit_all(ShopSection::Soul, Table_CashShop_Basic_Soul::_list);
  visit_all(ShopSection::Ticket, Table_CashShop_Basic_Ticket::_list);
  visit_all(ShopSection::Equipment, Table_CashShop_Basic_Gotcha_Equipment::_list);
  visit_all(ShopSection::Resources, Table_CashShop_Basic_Gotcha_Resources::_list);
  visit_all(ShopSection::Package, Table_CashShop_Package::_list);
  visit_all(ShopSection::Event, Table_CashShop_Event::_list);
  visit_all(ShopSection::MainEvent, Table_CashShop_MainEvent::_list);
  visit_all(ShopSection::Pass, Table_CashShop_Pass::_list);
}

// Soul stones are sold for cash and the other basic sections for soul stones; only resources may
// have a gold price instead. A row without a fitting price stays in its table but is not shown.
bool IsForSale(ShopSection section, const BasicProductRow& product) {
  if (section == ShopSection::Soul) return product._price_cash > 0;
  return product._price_soul > 0 || (section == ShopSection::Resources && product._price_gold > 0);
}

}  // namespace

std::optional<ShopProduct> FindProduct(std::string_view product_id) {
  std::optional<ShopProduct> found;
  VisitProducts([&](ShopSection section, const auto& row) {
    // The walk can't be stopped early, so later rows are passed over once one is found. With a
    // duplicate id, the section visited first wins.
    if (found || row._product_id != product_id) return;
    if constexpr (std::is_base_of_v<BasicProductRow, std::remove_cvref_t<decltype(row)>>) {
      found = ShopProduct{section, &row, nullptr};
    } else {
      found = ShopProduct{section, nullptr, &row};
    }
  });
  return found;
}

std::vector<const BasicProductRow*> ProductsOfSection(ShopSection wanted) {
  std::vector<const BasicProductRow*> products;
  VisitProducts([&](ShopSection section, const auto& row) {
    // Sale rows compile to an empty body here, so asking for Package or a later section gives an
    // empty list.
    if constexpr (std::is_base_of_v<BasicProductRow, std::remove_cvref_t<decltype(row)>>) {
      if (section == wanted && IsForSale(section, row)) products.push_back(&row);
    }
  });
  return products;
}

std::vector<std::string> StoreProducts() {
  std::vector<std::string> ids;
  VisitProducts([&](ShopSection section, const auto& row) {
    // Relies on the order of ShopSection: everything from Package on is a sale section. A new
    // section must be placed with this in mind.
    const bool is_sold_by_store = section == ShopSection::Soul || section >= ShopSection::Package;
    if (is_sold_by_store && row._price_cash > 0) ids.push_back(row._product_id);
  });
  return ids;
}

bool IsOffered(int32_t lasting_item, const DBGame_tb_player& hero) {
  bool is_sold = false;
  VisitProducts([&](ShopSection, const auto& row) {
    if constexpr (std::is_base_of_v<BasicProductRow, std::remove_cvref_t<decltype(row)>>) {
      is_sold |= row._item_id == lasting_item;
    } else {
      for (const int32_t id : {row._item_id_1, row._item_id_2, row._item_id_3, row._item_id_4, row._item_id_5})
        is_sold |= id == lasting_item;
    }
  });
  return is_sold && hero.GetBuyCountViaThisAccount(lasting_item) < 1;
}

int64_t GoldOfChest(const DBGame_tb_player& hero) {
  const int32_t doubling = hero.GetBuyCountViaThisAccount(kDoubleFromFilms) > 0 ? 2 : 1;
  // Widened before multiplying, so a high level can't overflow 32 bits. With 100 gold a level, a
  // hero of level 30 gets 3000, or 6000 when doubled.
  return int64_t{Constants::ChestOfThanks.Whole()} * hero.stat->level * doubling;
}

// Each spin has six rows with consecutive keys from 1, so this looks for the first prize of the
// next spin: key 1 after no spins, key 25 after four.
bool CanSpinRoulette(int32_t spins_today) { return Table_Roulette::GetItem(6 * spins_today + 1) != nullptr; }

std::vector<const Table_Roulette::Values*> RoulettePrizes(int32_t spins_today) {
  // After the last spin of the day the wheel still shows its prizes.
  const int32_t spin = spins_today > 4 ? spins_today - 1 : spins_today;
  std::vector<const Table_Roulette::Values*> prizes;
  for (const auto* row : Table_Roulette::_list) {
    if (row->_claim_count == spin) prizes.push_back(row);
  }
  return prizes;
}
