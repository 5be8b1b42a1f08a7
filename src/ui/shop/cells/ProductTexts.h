#pragma once

struct CashShopItem;

// What the shop's tiles and its banner tell the player of a product.

// Shows the description of an item in a box, if it has one.
void DescribeProduct(int32_t item_key);

// Names a product, what is in it and what it costs, before it is bought.
std::string PurchaseQuestion(const CashShopItem& item);

// "This week: 0 / 1", by the first limit that the product has; empty without one.
enum class PastPurchases { Counted, Skipped };  // those of weeks and months that are over
std::string LimitText(const CashShopItem& item, PastPurchases past);

// Tells whether the chosen world sells for money, and says so to the player if it does not.
bool CheckShopIsOpen();
