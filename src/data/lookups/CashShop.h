#pragma once
#include "tables/CashShop.h"
#include "tables/Pass.h"

struct DBGame_tb_player;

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

// ---- What an account buys once, and keeps

inline constexpr int32_t kMoreFromQuests = 9, kDoubleFromFilms = 40;  // items
// Whether the shop has it, and the hero's account has not.
bool IsOffered(int32_t lasting_item, const DBGame_tb_player& hero);
// What the village's chest gives the hero for a film.
int64_t GoldOfChest(const DBGame_tb_player& hero);

// ---- The daily roulette

bool CanSpinRoulette(int32_t spins_today);
// The six prizes on the wheel.
std::vector<const Table_Roulette::Values*> RoulettePrizes(int32_t spins_today);
