#include "data/GlobalColors.h"

#include "enums/Item.h"

std::string GlobalColors::GetColorStringByRarity(EEquipRarity rarity) {
  const auto digits = [](engine::Color color) {
    const uint32_t bytes = color.Packed();
    char text[7];
    std::snprintf(text, sizeof text, "%02X%02X%02X", bytes & 255, bytes >> 8 & 255, bytes >> 16 & 255);
    return std::string(text);
  };
  switch (rarity) {
    case EEquipRarity::None: return digits(Rarity_None);
    case EEquipRarity::Common: return digits(Rarity_Common);
    case EEquipRarity::Excellent: return digits(Rarity_Excellent);
    case EEquipRarity::Rare: return digits(Rarity_Rare);
    case EEquipRarity::Epic: return digits(Rarity_Epic);
    case EEquipRarity::Legend: return digits(Rarity_Legend);
    case EEquipRarity::Ego: return digits(Rarity_Ego);
    default: return {};
  }
}
