/*
 * Offers a palette of compile-time constants for rarities, quest states, names and texts, along
 * with two lookups by rarity. Constants of type engine::Color are for drawing, while the strings
 * carry their # and fit into colour tags as they stand. The lookups read the Rarity_ constants, so
 * a change to one of those reaches both of them.
 */
#pragma once
#include "engine/core/Geometry.h"

// Declared with its underlying type, which makes it usable here without enums/Item.h; the type
// must be the same as in the definition.
enum class EEquipRarity : int32_t;

// Colours that screens give to things and texts.
struct GlobalColors {
  // These four give each channel as a fraction from 0 to 1.
  static constexpr engine::Color White{1, 1, 1};
  static constexpr engine::Color Black{0, 0, 0};
  static constexpr engine::Color Gray{0.5f, 0.5f, 0.5f};
  static constexpr engine::Color Dark_Gray{0.25f, 0.25f, 0.25f};

  // OfRarity lists these seven in its own table, so a further rarity needs a place there too.
  static constexpr engine::Color Rarity_None = engine::Color::Hex(0x909090);
  static constexpr engine::Color Rarity_Common = engine::Color::Hex(0xC0C0C0);
  static constexpr engine::Color Rarity_Excellent = engine::Color::Hex(0x55A2C6);
  static constexpr engine::Color Rarity_Rare = engine::Color::Hex(0xCEB817);
  static constexpr engine::Color Rarity_Epic = engine::Color::Hex(0x00CC00);
  static constexpr engine::Color Rarity_Legend = engine::Color::Hex(0xCC5500);
  static constexpr engine::Color Rarity_Ego = engine::Color::Hex(0x0099FF);

  static constexpr engine::Color Quest_New = engine::Color::Hex(0xFFFF00);
  static constexpr engine::Color Quest_InComplete = engine::Color::Hex(0xFF6600);
  static constexpr engine::Color Quest_Complete = engine::Color::Hex(0x00CC00);

  // Equal to Rarity_Epic and Quest_Complete, yet a constant of its own: changing one leaves the
  // others as they are.
  static constexpr engine::Color NpcName = engine::Color::Hex(0x00CC00);
  static constexpr engine::Color MonsterName = engine::Color::Hex(0xCCCCCC);
  static constexpr engine::Color Default_Text = engine::Color::Hex(0xE0E0E0);
  static constexpr engine::Color Default_OptionColor = engine::Color::Hex(0xB5B5AA);
  static constexpr engine::Color Enough = engine::Color::Hex(0x99CC00);
  // NotEnoughHex below repeats this value for tags, so change both together.
  static constexpr engine::Color NotEnough = engine::Color::Hex(0x9900DD);
  static constexpr engine::Color Disabled = engine::Color::Hex(0xC01D00);
  static constexpr engine::Color Enabled = engine::Color::Hex(0x6AC700);
  static constexpr engine::Color Gold = engine::Color::Hex(0xFFAA00);
  static constexpr engine::Color Soul = engine::Color::Hex(0x00FFAA);
  static constexpr engine::Color Text_Village = engine::Color::Hex(0xAAFF00);
  static constexpr engine::Color Text_Dungeon = engine::Color::Hex(0xC01D00);

  // The same for colour tags in texts.
  static constexpr char NotEnoughHex[] = "#9900DD";
  // Written out by hand and not derived from Rarity_Legend, which can change without touching
  // them.
  static constexpr char _legendOpt[] = "#ed7000";
  static constexpr char _legendSet[] = "#1FDB00";
  static constexpr char _legendOpt_white[] = "#dcdcdc";
  static constexpr char _legendOpt_addValue[] = "#D8B514";
  static constexpr char _legendOpt_dark[] = "#464646";
  static constexpr char _legendSeal[] = "#ce00ed";

  // None for a value that is no rarity.
  static std::optional<engine::Color> OfRarity(EEquipRarity rarity);
  // Six digits without a #; the empty text for a value that is no rarity.
  static std::string GetColorStringByRarity(EEquipRarity rarity);
};
