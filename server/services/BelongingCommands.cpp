// What soul stones do for things that a hero has: freeing bound items, upgrading skins.
#include "core/AtStart.h"
#include "data/lookups/Looks.h"
#include "records/Account.h"
#include "records/Player.h"
#include "server/Command.h"
#include "server/rules/Bags.h"
#include "server/rules/Wealth.h"
#include "tables/Item.h"

using engine::ValueMap;

namespace server {
namespace {

// Frees a bound piece of equipment for soul stones. The checks run before the payment, so a
// refusal with -1, -2 or -3 costs nothing, and the binding is lifted only once the stones are
// spent.
Answer FreeItem(const Call& call) {
  constexpr int32_t kNotOwned = -1, kNotBound = -2, kNoEquipment = -3, kNoSoulStones = -4;
  BagRow* row = FindFilled(*call.hero, call.Int("inven_uid"));
  if (!row) return CodedResult(kNotOwned);
  if (!row->vested) return CodedResult(kNotBound);
  if (!IsEquipment(row->item_id)) return CodedResult(kNoEquipment);
  // Five stones for each item level, at most 500: level 60 costs 300, and from level 100 on the
  // price stays at 500.
  if (!SpendSoulStones(call.account, std::min(5 * Table_Item_Base::GetItem(row->item_id)->_item_level, 500)))
    return CodedResult(kNoSoulStones);
  row->vested = false;
  ValueMap freed = row->ToMap();
  freed["user_cash"] = call.account.record->user_cash;
  freed["user_cash_bonus"] = call.account.record->user_cash_bonus;
  return CodedResult(1, std::move(freed));
}

// ---- Skins. The call names the look of the upgraded one. ----

using SkinRow = Table_Item_Skin::Values;

struct SkinUpgrades {
  std::set<int32_t> bought;  // only these can be given back
  BOOK("skin upgrades", bought)
};

const SkinRow* SkinOfLook(int32_t look) {
  // A look of 0 matches nothing, so a skin whose _upclass is 0 has no plain one and cannot be
  // bought as an upgrade.
  for (const SkinRow* skin : Table_Item_Skin::_list)
    if (look != 0 && skin->_character_skin_key == look) return skin;
  return nullptr;
}

bool OwnsSkin(const HeroRecord& hero, const SkinRow& skin) {
  return std::ranges::count(hero.skins, skin._key, &DBGame_tb_player_skin::skin_id) > 0;
}

Answer UpgradeSkin(const Call& call) {
  const SkinRow* upgraded = SkinOfLook(call.Int("skin_id"));
  // The _upclass of the upgraded skin names the look of the plain one, which the hero must own
  // already and keeps afterwards.
  const SkinRow* plain = upgraded ? SkinOfLook(upgraded->_upclass) : nullptr;
  if (!plain || !OwnsSkin(*call.hero, *plain) || OwnsSkin(*call.hero, *upgraded)) return CodedResult(0);
  if (!SpendSoulStones(call.account, kSkinUpgradePrice)) return CodedResult(-1);
  Give(call.world, *call.hero, MakePlainItem(upgraded->_key));
  // Without this mark RefundSkin refuses the skin, as it does one that came in another way.
  call.world.Book<SkinUpgrades>(*call.hero).bought.insert(upgraded->_key);
  return CodedResult(1, {{"soulstone", kSkinUpgradePrice}});
}

// Not while it is worn.
Answer RefundSkin(const Call& call) {
  const SkinRow* upgraded = SkinOfLook(call.Int("skin_id"));
  // The erase is both the test and the removal of the mark, so a second refund of the same
  // purchase fails. It must stay behind the check for the worn skin, or a refused call would lose
  // the mark.
  if (!upgraded || call.hero->skin_id == upgraded->_key ||
      !call.world.Book<SkinUpgrades>(*call.hero).bought.erase(upgraded->_key))
    return CodedResult(0);
  std::erase_if(call.hero->skins, [&](const auto& skin) { return skin->skin_id == upgraded->_key; });
  // They come back as given stones, whichever kind paid for the upgrade.
  AddSoulStones(call.account, kSkinUpgradePrice);
  return CodedResult(1, {{"soulstone", kSkinUpgradePrice}});
}

AT_START {
  AddCommands({
      {"/item/change_vested", ForHero(FreeItem)},
      {"/player/skin/upgrade", ForHero(UpgradeSkin)},
      {"/player/skin/refund", ForHero(RefundSkin)},
  });
}

}  // namespace
}  // namespace server
