/*
 * Puts into words what a tile tells of a product: its description, the question before buying, the
 * count against its limit and the notice of a closed shop. The functions keep no state and read
 * the tables and the hero's record anew when called.
 */
#include "ui/shop/cells/ProductTexts.h"

#include "data/GlobalData.h"
#include "data/PlayedHero.h"
#include "game/shop/CashShopItem.h"
#include "game/shop/InAppManager.h"
#include "records/Channel.h"
#include "records/Database.h"
#include "records/Player.h"
#include "records/Shop.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"

void DescribeProduct(int32_t item_key) {
  if (!Table_Item_Base::GetItem(item_key)) return;
  if (const std::string& text = TableManager::GetItemDesc(item_key); !text.empty()) TellInBox(text);
}

std::string PurchaseQuestion(const CashShopItem& item) {
  std::string contents;
  // The separator goes before later entries only, and a count of 1 is left out, as in "Sword,
  // Potion x 2".
  for (const ItemCount& content : item.Contents())
    contents += engine::Format(content.count == 1 ? "{0}{1}" : "{0}{1} x {2:N0}", contents.empty() ? "" : ", ",
                               TableManager::GetItemName(content.item_id), content.count);
  // Later lines replace earlier ones: gold stands over souls, and souls over the price in money.
  std::string price = InAppManager::Instance().PriceText(item._product_id);
  if (item._price_soul > 0) price = TableManager::GetString(581 /* {0} soul stones */, item._price_soul);
  if (item._price_gold > 0) price = TableManager::GetString(1251 /* {0} gold */, item._price_gold);
  return TableManager::GetString(246901 /* Buy it? */, TableManager::GetItemName(item._key),
                                 TableManager::GetItemDesc(item._key), contents, price);
}

std::string LimitText(const CashShopItem& item, PastPurchases past) {
  const auto line = [&](int32_t text, const auto& purchases, int32_t limit) {
    // Records of a type without `remains` count whatever `past` says. With two purchases, one of
    // them with `remains` 0, and a limit of 3, Skipped gives 1 / 3 and Counted 2 / 3.
    const auto counts = [&](const auto& purchase) {
      if constexpr (requires { purchase->remains; })
        if (past == PastPurchases::Skipped && purchase->remains < 1) return false;
      return purchase->product_id == item._product_id;
    };
    return TableManager::GetString(text, std::ranges::count_if(purchases, counts), limit);
  };
  const DBGame_tb_player& hero = TheHero();
  if (item._account_limit) return line(3179 /* Per account */, hero.inapp_limit_account, item._account_limit_count);
  if (item._character_limit) return line(3180 /* Per hero */, hero.inapp_limit_character, item._character_limit_count);
  if (item._week_limit) return line(3181 /* This week */, hero.inapp_limit_week, item._week_limit_count);
  if (item._month_limit) return line(3182 /* This month */, hero.inapp_limit_month, item._month_limit_count);
  return {};
}

bool CheckShopIsOpen() {
  const auto& channel = GlobalData::Instance()._database->cmsDB;
  // Without a channel or a chosen server group the shop counts as closed.
  const bool is_open = channel && channel->_selected_server_group && channel->_selected_server_group->is_open_cashshop;
  if (!is_open) TellInBox(701 /* This is closed at the moment */);
  return is_open;
}
