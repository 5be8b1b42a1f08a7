#pragma once
#include "tables/CashShop.h"
#include "tables/Pass.h"

// What can be bought. The store knows a product by its id, such as "soul_7".

enum class ShopSection { Gold, Soul, Ticket, Equipment, Resources, Package, Event, MainEvent, Pass };

struct ShopProduct {
  ShopSection section;
  const BasicProductRow* basic;  // in the first five sections
  const SaleProductRow* sale;    // in the others
};
// None when no section has it.
std::optional<ShopProduct> FindProduct(std::string_view product_id);
// The products of one of the first five sections that are for sale, in their order.
std::vector<const BasicProductRow*> ProductsOfSection(ShopSection section);
// The ids of everything that is paid through the store.
std::vector<std::string> StoreProducts();

// ---- The daily roulette

bool CanSpinRoulette(int32_t spins_today);
// The six prizes on the wheel.
std::vector<const Table_Roulette::Values*> RoulettePrizes(int32_t spins_today);
