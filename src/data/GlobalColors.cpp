#include "data/GlobalColors.h"

#include "enums/Item.h"

std::string GlobalColors::GetColorStringByRarity(EEquipRarity rarity) {
  static constexpr engine::Color kColors[] = {Rarity_None, Rarity_Common, Rarity_Excellent, Rarity_Rare,
                                              Rarity_Epic, Rarity_Legend, Rarity_Ego};
  const auto place = static_cast<size_t>(rarity);
  if (place >= std::size(kColors)) return {};
  const uint32_t bytes = kColors[place].Packed();
  char text[7];
  std::snprintf(text, sizeof text, "%02X%02X%02X", bytes & 255, bytes >> 8 & 255, bytes >> 16 & 255);
  return text;
}
