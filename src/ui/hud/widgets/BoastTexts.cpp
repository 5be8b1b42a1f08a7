/*
 * Builds the banner text for another player's find or reinforcement. Both overloads look the item
 * up first and return an empty string for an unknown item or another message type.
 */
#include "ui/hud/widgets/BoastTexts.h"

#include "core/text/HangulHelper.h"
#include "data/lookups/Reinforce.h"
#include "data/tables/TableManager.h"
#include "tables/Item.h"

static constexpr char kLegendColor[] = "#CC5500", kEpicColor[] = "#00CC00";

std::string BoastText(const ObserverSystem::Msg::OnNetwork_BoastItemShow& find) {
  const auto* item = Table_Item_Base::GetItem(find.item_id);
  if (!item || find.type != "get") return {};
  // Finds below these two rarities get no banner; reinforcements are not filtered by rarity.
  if (item->_rarity != EEquipRarity::Legend && item->_rarity != EEquipRarity::Epic) return {};
  const std::string& name = TableManager::GetItemName(item->_key);
  return TableManager::GetString(685 /* {0} found {3} */, find.name, find.level,
                                 item->_rarity == EEquipRarity::Legend ? kLegendColor : kEpicColor, name,
                                 item->_equip_level, HangulHelper::GetPostString4(name, false));
}

std::string BoastText(const ObserverSystem::Msg::OnNetwork_BoastItemReinforceShow& feat) {
  const auto* item = Table_Item_Base::GetItem(feat.item_id);
  if (!item || feat.type != "reinforce") return {};
  const auto [grade, step] = GradeOfLevel(feat.item_reinforce);
  // The numbers start at placeholder {4}, and feat.data follows them: {5} after one number, {6}
  // after two.
  const auto text = [&](int32_t key, auto... numbers) {
    return TableManager::GetString(key, feat.name, feat.level, kLegendColor, TableManager::GetItemName(item->_key),
                                   numbers..., feat.data);
  };
  // Grade 0 with step 3 reads +3, grade 2 with step 1 names only the grade, and grade 2 with step
  // 3 reads grade 2 +3.
  if (grade == 0) return text(686 /* reinforced to +{4} */, step);
  if (step == 1) return text(3143 /* raised to grade {4} */, grade);
  return text(3166 /* reinforced to grade {4} +{5} */, grade, step);
}
