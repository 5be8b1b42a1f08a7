/*
 * Fills a tile with an item's icon, name and amount, and marks it when the hero has too little.
 * The other methods work out the text and the shortage and leave the drawing to Show, which also
 * makes a hidden tile visible again.
 */
#include "ui/crafting/bench/CostTile.h"

#include "data/PlayedHero.h"
#include "data/lookups/Items.h"
#include "records/Player.h"
#include "ui/crafting/bench/Crafting.h"

using namespace Crafting;

REGISTER_COMPONENT(CostTile);

void CostTile::Show(int32_t itemKey, std::string amount, bool is_short) {
  object().SetActive(true);
  ItemTool::SetItemIcon(_iconBack.get(), _icon.get(), itemKey);
  _name->SetText(TableManager::GetItemName(itemKey));
  _amount->SetText(std::move(amount));
  _amount->color = Color::Hex(is_short ? 0xF32424 : 0xFFF6E0);
  _alert->SetActive(is_short);
}

void CostTile::ShowLine(int32_t itemKey, std::string line, int64_t need) {
  const int64_t held = itemKey == ItemId::kGold ? TheHero().gold : Held(itemKey);
  Show(itemKey, std::move(line), held < need);
  // Must follow Show, which has just written the item's name into the same text.
  _name->SetText(Words(255000 /* You have {0:N0} */, held));
}

void CostTile::ShowGold(int64_t gold) { Show(ItemId::kGold, Format("X {0:N0}", gold), TheHero().gold < gold); }

void CostTile::ShowItems(ItemCount need) {
  // Item id 0 means no need.
  if (need.item_id == 0) return object().SetActive(false);
  const int32_t held = Held(need.item_id);
  Show(need.item_id, Format("X {0:N0} / {1:N0}", need.count, held), held < need.count);
}
