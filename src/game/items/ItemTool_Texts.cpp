// Items in words and pictures.
#include "app/assets/ResourceManager.h"
#include "data/GlobalColors.h"
#include "data/lookups/Equipment.h"
#include "data/lookups/Rows.h"
#include "data/tables/TableManager.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/value/Numbers.h"
#include "game/items/ItemTool.h"
#include "game/items/inventory/Inventory.h"
#include "records/Item.h"

using engine::Format;

namespace {

constexpr std::string_view kOptionColor = "#a0a0ff", kRuneColor = "#911eb4";

// The text whose key stands at that place of a list; empty outside of it, and where the list has 0.
template <class Place>
std::string TextAt(std::span<const int32_t> keys, Place place) {
  // A negative place turns into a huge index, so the one comparison below catches both ends.
  const auto index = static_cast<size_t>(place);
  return index < keys.size() && keys[index] != 0 ? TableManager::GetString(keys[index]) : std::string();
}

std::string Colored(std::string_view color, std::string_view text) {
  return Format("<color={0}>{1}</color>", color, text);
}

// Floor goes towards the lower number, so -1.5 becomes -2 and not -1.
std::string RoundedDown(float value) { return std::to_string(engine::ToInt32(std::floor(value))); }

// Within a line the percent sign stands apart.
std::string ValueInLine(EEquipOption option, float value) {
  // Turns "12.5%" into "12.5 %"; values without a percent sign pass unchanged.
  std::string text = ItemTool::GetOptionString_Value(option, value);
  if (text.ends_with('%')) text.insert(text.size() - 1, " ");
  return text;
}

std::string OptionLine(EEquipOption option, std::string_view color, std::string_view values) {
  return ItemTool::GetOptionString_Title(option) + " " + Colored(color, values);
}

// A sealed piece counts as missing, and one missing piece is enough to make the set incomplete. An
// empty list of pieces would count as worn.
bool IsSetWorn(int32_t set_id) {
  return std::ranges::all_of(ItemTool::GetSetItems(set_id), [](int32_t key) {
    const std::shared_ptr<EquipInfo> worn = Inventory::Instance().GetEquipInfo(key);
    return worn && !worn->_is_sealed;
  });
}

engine::SpritePointer FrameOf(EEquipRarity rarity) {
  const auto load = [](texture frame) { return ResourceManager::Instance().LoadSprite(frame); };
  // Epic pieces use the picture named for sets. None and unknown rarities share the frame of
  // Common.
  switch (rarity) {
    case EEquipRarity::Excellent: return load(texture::Item_BG_Excellent);
    case EEquipRarity::Rare: return load(texture::Item_BG_Rare);
    case EEquipRarity::Epic: return load(texture::Item_BG_Set);
    case EEquipRarity::Legend: return load(texture::Item_BG_Legendary);
    default: return load(texture::Item_BG_Common);
  }
}

// No sprite hides the image.
void ShowSprite(engine::Image* image, engine::SpritePointer sprite, engine::Color tint = GlobalColors::White) {
  // The tint is written on every call, so an image that last showed a cursed item goes back to
  // white by default.
  if (!image) return;
  image->object().SetActive(sprite != nullptr);
  image->color = tint;
  image->SetSprite(std::move(sprite));
}

void ShowIconOfRow(engine::Image* frame, engine::Image* icon, const Table_Item_Base::Values* row) {
  if (row) return ItemTool::SetItemIcon(frame, icon, row->_icon, row->_rarity);
  ShowSprite(frame, nullptr);
  ShowSprite(icon, nullptr);
}

}  // namespace

void ItemTool::Init() {
  using enum EEquipRarity;
  // The sprites are not kept here; the calls are made only for the loading that they cause.
  for (const EEquipRarity rarity : {Common, Excellent, Rare, Epic, Legend}) FrameOf(rarity);
}

// ---- Names ----

std::string ItemTool::GetRarityString(EEquipRarity rarity) {
  static constexpr int32_t kWords[] = {83, 77, 78, 79, 80, 81, 82};
  // The number of the rarity is the place in the list; one beyond the seven words gives an empty
  // text.
  return TextAt(kWords, rarity);
}

std::string ItemTool::GetRarityString(const Table_Item_Base::Values& item) {
  // The rarity is read from the equipment row and not from the item's own, so anything that is no
  // equipment gets an empty text.
  const Item_EquipmentRow* row = FindEquipment(item._key);
  return row ? GetRarityString(row->_rarity) : std::string();
}

std::string ItemTool::GetItemTypeString(EItemType type) {
  // In the order of EItemType, from None to Blueprint.
  static constexpr int32_t kWords[] = {0,  70, 71, 47, 49, 48, 51, 50, 52, 54, 53, 55, 63, 56, 57,
                                       62, 72, 73, 61, 74, 75, 66, 59, 64, 58, 65, 60, 67, 68, 69};
  // None has 0 in the list and a type beyond its end has no place, so both come out as "Other".
  const std::string word = TextAt(kWords, type);
  return word.empty() ? TableManager::GetString(76 /* Other */) : word;
}

std::string ItemTool::GetStatusString(const ItemInfo& item) {
  // By condition; the usual one has no word.
  static constexpr int32_t kOfWeapons[] = {0, 8, 9, 10, 11, 12, 13, 0, 14, 15, 16, 17, 18};
  static constexpr int32_t kOfArmour[] = {0, 8, 19, 20, 21, 22, 0, 23, 24, 25, 16, 26, 17};
  // Only Epic items with a record have such a word. The status is the place in the list: the usual
  // condition is 7 for weapons and 6 for armour, and both places hold 0.
  if (!item._baseInfo || item._baseInfo->_rarity != EEquipRarity::Epic || !item._raw_options) return {};
  if (IsWeapon(item.Key())) return TextAt(kOfWeapons, item._raw_options->status);
  return IsDefenceStuff(item.Key()) ? TextAt(kOfArmour, item._raw_options->status) : std::string();
}

std::string ItemTool::GetFeelingString(const ItemInfo& item) {
  constexpr int32_t kFeelings = 20, kFirstWord = 27;
  const int32_t feeling = item._raw_options ? item._raw_options->feeling : 0;
  // The words have consecutive keys: feeling 1 is text 27 and feeling 20 is text 46. A missing
  // record counts as feeling 0 and gives nothing.
  return feeling >= 1 && feeling <= kFeelings ? TableManager::GetString(kFirstWord + feeling - 1) : std::string();
}

std::string ItemTool::WithoutArticle(const std::string& name) {
  // The space belongs to the article, so a name that merely begins with these three letters is
  // left whole.
  constexpr std::string_view kArticle = "The ";
  return name.starts_with(kArticle) ? name.substr(kArticle.size()) : name;
}

void ItemTool::SetItemText(engine::Text& label, const std::string& text, const ItemInfo* item, bool addPrefix) {
  const std::string prefix = item && addPrefix ? GetStatusString(*item) : std::string();
  // The article goes only when a condition word takes its place in front; without a prefix the
  // name is shown unchanged.
  label.SetText(prefix.empty() ? text : prefix + " " + WithoutArticle(text));
  const EEquipRarity rarity = item && item->_baseInfo ? item->_baseInfo->_rarity : EEquipRarity::None;
  // No item, no row and rarity None are all coloured as Common. If a rarity has no colour, the
  // label keeps its present one.
  label.color =
      GlobalColors::OfRarity(rarity == EEquipRarity::None ? EEquipRarity::Common : rarity).value_or(label.color);
}

// ---- Options ----

std::string ItemTool::GetOptionString_Title(EEquipOption option) {
  // In the order of EEquipOption: a stat and its rate share their name.
  static constexpr int32_t kTitles[] = {0,   84,  84,  85,  85,  86,  86,  87,  87,  88, 88,  89,  89,  0,   90,
                                        92,  90,  92,  95,  96,  91,  93,  106, 106, 99, 100, 101, 100, 101, 102,
                                        107, 107, 103, 104, 105, 108, 109, 110, 111, 0,  94,  97,  98};
  // An option with 0 in the list or beyond its end has an empty title.
  return TextAt(kTitles, option);
}

std::string ItemTool::GetOptionString_Value(EEquipOption option, float value) {
  // A stored 2900 in thousandths reads "2", and a rate of 125 reads "12.5%". The decimal of a rate
  // appears only when it is not zero, so 120 reads "12%".
  switch (ScaleOf(option)) {
    case OptionScale::Thousandths: return RoundedDown(value / 1000);
    case OptionScale::Rate: return Format("{0:0.#}%", value * 0.1f);
    case OptionScale::Points: return RoundedDown(value);
    default: return {};
  }
}

std::string ItemTool::GetOptionString_Value_Inversion(EEquipOption option, float value) {
  switch (ScaleOf(option)) {
    // The opposite direction to GetOptionString_Value: 3 becomes "3000".
    case OptionScale::Thousandths: return RoundedDown(value * 1000);
    case OptionScale::Rate: return Format("{0}", value);
    case OptionScale::Points: return RoundedDown(value);
    default: return {};
  }
}

std::string ItemTool::GetOptionString(EEquipOption option, float value, int32_t valueWhenStarted) {
  // Growth is counted from the starting value. In points, 12 with a start of 10 reads "12 (+2)";
  // equal values leave the bracket out.
  const float growth = value - static_cast<float>(valueWhenStarted);
  std::string values = ValueInLine(option, value);
  if (growth != 0) values += Format(" (+{0})", GetOptionString_Value(option, growth));
  return OptionLine(option, kOptionColor, values);
}

std::string ItemTool::GetOptionString(EEquipOption option, int32_t value, int32_t nerf, int32_t valueWhenStarted) {
  const auto full = static_cast<float>(value);
  // `nerf` is the reduced value. If it equals the full one in whole units, the line is the same as
  // for an item that has lost nothing.
  if (SubtractionOption(option, value, nerf) == 0) return GetOptionString(option, full, valueWhenStarted);
  // The reduced value comes first, then the growth, then the full value. In points, a value of 12
  // that started at 10 and is reduced to 10 reads "10 (+2)(12)"; without growth it would have just
  // the first and last part.
  std::string values = ValueInLine(option, static_cast<float>(nerf)) + " ";
  if (value != valueWhenStarted)
    values += Format("(+{0})", GetOptionString_Value(option, static_cast<float>(value - valueWhenStarted)));
  return OptionLine(option, kOptionColor, values + Format("({0})", ValueInLine(option, full)));
}

std::string ItemTool::GetRuneOptionString(EEquipOption option, float value) {
  // A hidden option gives no line at all, where OptionLine would still show its title.
  return ScaleOf(option) == OptionScale::Hidden ? "" : OptionLine(option, kRuneColor, ValueInLine(option, value));
}

std::string ItemTool::GetRuneOptionString(EEquipOption option, int32_t value, int32_t nerf) {
  const auto full = static_cast<float>(value);
  // Hidden options also leave here, since SubtractionOption gives 0 for them, and the call then
  // returns an empty text.
  if (SubtractionOption(option, value, nerf) == 0) return GetRuneOptionString(option, full);
  // For a rate of 100 reduced to 80 the values read "8 % (+ 10 %)": the bracket holds the full
  // value and not the difference.
  return OptionLine(option, kRuneColor,
                    Format("{0} (+ {1})", ValueInLine(option, static_cast<float>(nerf)), ValueInLine(option, full)));
}

ItemTool::OptionColumns ItemTool::GetOptionColumns(EEquipOption option, float value) {
  // The value stands in a column of its own, so its percent sign is not set apart as it is in a
  // line.
  return {GetOptionString_Title(option), Colored(kOptionColor, GetOptionString_Value(option, value))};
}

ItemTool::OptionColumns ItemTool::GetRuneOptionColumns(EEquipOption option, float value) {
  // Both columns stay empty for a hidden option, title included.
  if (ScaleOf(option) == OptionScale::Hidden) return {};
  return {GetOptionString_Title(option), Colored(kRuneColor, GetOptionString_Value(option, value))};
}

// ---- Legends ----

std::string ItemTool::GetLegendOptionString(int32_t key, bool isSealed, int32_t reinforceBefore, int32_t reinforceAfter,
                                            std::string_view color, std::string_view colorNotApplied,
                                            std::string_view colorAddValue) {
  // An empty text ends the work before the seal is looked at, so no lone "[Sealed]" can appear.
  const std::string line = LegendText(key, reinforceBefore, reinforceAfter, colorAddValue);
  if (line.empty()) return {};
  if (!isSealed) return Colored(color, line);
  return Colored(GlobalColors::_legendSeal, "[" + TableManager::GetString(112 /* Sealed */) + "]") + " " +
         Colored(colorNotApplied, line);
}

std::string ItemTool::GetLegendSetOptionString(int32_t set_id, std::string_view color,
                                               std::string_view colorNotApplied) {
  const std::string line = LegendSetText(set_id);
  // The whole line changes colour with the set: one missing or sealed piece gives it the colour
  // for what does not apply.
  return line.empty() ? line : Colored(IsSetWorn(set_id) ? color : colorNotApplied, line);
}

// ---- Icons ----

void ItemTool::SetItemIcon(engine::Image* frame, engine::Image* icon, texture textureKey, EEquipRarity rarity) {
  // Either image may be null and is then left out, which lets callers show an icon without a
  // frame.
  if (frame) ShowSprite(frame, FrameOf(rarity));
  if (icon) ShowSprite(icon, ResourceManager::Instance().LoadSprite(textureKey));
}

void ItemTool::SetItemIcon(engine::Image* frame, engine::Image* icon, int32_t key) {
  // An unknown key has no row, so both images are hidden.
  ShowIconOfRow(frame, icon, RowOf<Table_Item_Base>(key));
}

void ItemTool::SetItemIcon(engine::Image* frame, engine::Image* icon, const ItemInfo* item) {
  ShowIconOfRow(frame, icon, item ? item->_baseInfo : nullptr);
  const EquipInfo* equip = item ? item->As<EquipInfo>() : nullptr;
  // The curse overrides what the rarity has just drawn: the Common frame is tinted red for level 1
  // and purple for level 2. The icon stays as it was.
  if (equip && (equip->_cursed == 1 || equip->_cursed == 2))
    ShowSprite(frame, FrameOf(EEquipRarity::Common), {0.9f, 0, equip->_cursed == 2 ? 0.9f : 0});
}
