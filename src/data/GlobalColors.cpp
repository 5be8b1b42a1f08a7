/*
 * Finds a rarity's colour by using its value as an index, and spells that colour in hex digits for
 * texts.
 */
#include "data/GlobalColors.h"

#include "enums/Item.h"

std::optional<engine::Color> GlobalColors::OfRarity(EEquipRarity rarity) {
  // The order must match the numeric values of EEquipRarity.
  static constexpr engine::Color kColors[] = {Rarity_None, Rarity_Common, Rarity_Excellent, Rarity_Rare,
                                              Rarity_Epic, Rarity_Legend, Rarity_Ego};
  // A negative value turns into a huge one here, so a single comparison catches both ends.
  const auto place = static_cast<size_t>(rarity);
  if (place >= std::size(kColors)) return {};
  return kColors[place];
}

std::string GlobalColors::GetColorStringByRarity(EEquipRarity rarity) {
  const std::optional<engine::Color> color = OfRarity(rarity);
  if (!color) return {};
  const uint32_t bytes = color->Packed();
  char text[7];
  // Writes the lowest byte first; the seven chars hold six digits and the closing zero.
  std::snprintf(text, sizeof text, "%02X%02X%02X", bytes & 255, bytes >> 8 & 255, bytes >> 16 & 255);
  return text;
}
