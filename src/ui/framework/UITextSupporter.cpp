/*
 * Fills a Text from the string table or an item's name and adapts its font to the language.
 * OnCreated notes the written size and reads a key out of the text, then Refresh sets the words
 * and UpdateTextSpec the style. If the string table is not loaded yet, a task waits for it and
 * refreshes once more. The written size is kept apart from the current one, so that the style can
 * be worked out repeatedly from the same start.
 */
#include "ui/framework/UITextSupporter.h"

#include "core/GameOption.h"
#include "core/ScriptExtensions.h"
#include "data/tables/TableManager.h"
#include "engine/value/Numbers.h"
#include "tables/Item.h"

REGISTER_COMPONENT(UITextSupporter);

// The theme may define both; without that they are its standard font.
static constexpr char kAsianFont[] = "asia", kOtherFont[] = "default";
static constexpr char kStoryFont[] = "story";

void UITextSupporter::AddBelow(SceneObject& layout) {
  // Includes texts on inactive objects, which may be shown later.
  for (const Text* text : layout.GetComponentsInChildren<Text>(true))
    if (!text->GetComponent<UITextSupporter>()) text->object().AddComponent<UITextSupporter>();
}

void UITextSupporter::OnCreated() {
  const auto* text = GetComponent<Text>();
  if (!text) return;
  if (_written_size == 0) {  // else it is a copy of one that has changed its text already
    _written_size = text->Style().size;
    if (!text->Style().font.empty()) _disable_font_change = true;  // titles keep theirs
  }
  // "@189" gives the key 189; Refresh then replaces the marker by the text of that key.
  if (text->GetText().starts_with('@')) _key = ScriptExtensions::AsInt(text->GetText().substr(1));
  Refresh();
}

Task<> UITextSupporter::CoRefreshOnceLoaded() {
  co_await engine::Until(TableManager::pIsLoad_StringTable_Success);
  Refresh();
}

static int32_t LabelOf(EItemType type) {
  static const std::map<EItemType, int32_t> labels{
      {EItemType::Gold, 70},    {EItemType::Soul, 75},   {EItemType::Weapon, 47},   {EItemType::Helm, 49},
      {EItemType::Armor, 48},   {EItemType::Gloves, 50}, {EItemType::Shoes, 51},    {EItemType::Necklace, 54},
      {EItemType::Earring, 53}, {EItemType::Ring, 55},   {EItemType::Material, 63}, {EItemType::Potion, 56},
      {EItemType::Tool, 57},    {EItemType::Booty, 62},  {EItemType::Skin, 72},     {EItemType::Package, 73},
      {EItemType::GiftBox, 61}, {EItemType::Quest, 66},  {EItemType::Ore, 59},      {EItemType::Oil, 64},
      {EItemType::Food, 58},    {EItemType::Rune, 65},   {EItemType::Gem, 60},      {EItemType::SkillBook, 67},
      {EItemType::Scroll, 68},  {EItemType::Pet, 2016}};
  const auto label = labels.find(type);
  // 0 stands for a type without a label, and ItemText then leaves the brackets out if that key has
  // no text.
  return label == labels.end() ? 0 : label->second;
}

static std::string ItemText(int32_t item_id, int32_t count) {
  const std::string& name = TableManager::GetItemName(item_id);
  // A count of 3 gives the name followed by " 3"; with 0 or less the label comes first, as in
  // "<label> name".
  if (count > 0) return name + " " + std::to_string(count);
  const auto* row = Table_Item_Base::GetItem(item_id);
  const std::string& label = TableManager::GetString(row ? LabelOf(row->_item_type) : 0);
  return label.empty() ? name : "<" + label + "> " + name;
}

void UITextSupporter::Refresh() {
  auto* text = GetComponent<Text>();
  if (!text) return;
  if (_key != 0 || _item_id != 0) {
    // The key wins when both a key and an item are set.
    text->SetText(_key != 0 ? TableManager::GetString(_key) : ItemText(_item_id, _item_count));
    // Shows what there is for now. The second Refresh finds the table loaded, so it starts no
    // further task.
    if (!TableManager::pIsLoad_StringTable_Success()) Detach(CoRefreshOnceLoaded());
  }
  UpdateTextSpec();
}

// Takes the storybook face from a title. Size and spacing stay as they were written.
static void UsePlainLetters(Text& text) {
  if (text.Style().font != kStoryFont) return;
  engine::TextStyle style = text.Style();
  style.font.clear();
  text.SetStyle(std::move(style));
}

void UITextSupporter::UpdateTextSpec() {
  auto* text = GetComponent<Text>();
  if (!text) return;
  // Asked before _disable_font_change, because titles have that set and are the ones that may
  // carry the story font.
  if (GameOption::Instance()._font_kr == 1) return UsePlainLetters(*text);
  if (_disable_font_change) return;
  const ELanguage language = TableManager::pLanguageType();
  engine::TextStyle style = text->Style();
  if (language == ELanguage::Korean || language == ELanguage::English || language == ELanguage::Japanese) {
    style.font = kAsianFont;
    // Reckoned from the written size, not the current one, or each call would scale again: 30 at a
    // ratio of 1.2 stays 36 however often this runs. A custom size overrides the ratio.
    style.size = _custom_font_size != 0 ? static_cast<float>(_custom_font_size)
                                        : static_cast<float>(engine::RoundToEven(_written_size * _size_ratio));
    if (_custom_line_spacing_kr != 0) style.line_spacing = _custom_line_spacing_kr;
  } else {
    style.font = kOtherFont;
  }
  text->SetStyle(std::move(style));
}
