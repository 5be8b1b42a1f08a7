// What the market is searched for.
#include "core/text/UtilsText.h"
#include "data/GlobalData.h"
#include "engine/storage/Preferences.h"
#include "engine/value/Unicode.h"
#include "game/items/ItemTool.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/shop/market/PriceWindows.h"
#include "ui/shop/market/UIPanel_Market.h"

static constexpr char kLowestLevelKey[] = "PURCHASE_ITEM_LEVEL_MIN", kHighestLevelKey[] = "PURCHASE_ITEM_LEVEL_MAX",
                      kOrderKey[] = "PURCHASE_ORDER_BY";
// The default order is also the highest one, and LoadSearchCondition uses it as its upper bound.
// The panel therefore needs order toggles 0 to 3.
static constexpr int32_t kLowestLevel = 1, kHighestLevel = 100, kCheapestFirst = 3;

// The number is the toggle's place, as in "PURCHASE_TOGGLE_3". Moving the toggles about would hand
// a stored choice to another category.
static std::string CategoryKey(size_t category) { return "PURCHASE_TOGGLE_" + std::to_string(category); }

template <EItemType kType>
static bool IsOfType(int32_t key) {
  // The key must have a row in the item table, since the result is used unchecked. The keys
  // searched here were taken from that table.
  return Table_Item_Base::GetItem(key)->_item_type == kType;
}

// In the order of the toggles; the last takes what belongs to none of these, as the server has it.
// clang-format off
static constexpr bool (*kBelongsToCategory[])(int32_t) = {
    ItemTool::IsWeapon,          ItemTool::IsDefenceStuff,     ItemTool::IsAccessory,
    IsOfType<EItemType::Food>,   IsOfType<EItemType::Potion>,  IsOfType<EItemType::Tool>,
    IsOfType<EItemType::Gem>,    IsOfType<EItemType::Ore>,     IsOfType<EItemType::Material>,
    IsOfType<EItemType::SkillBook>, IsOfType<EItemType::Rune>};
// clang-format on

static size_t CategoryOf(int32_t key) {
  // The first test that fits wins. If none does, the search ends past the eleven entries and gives
  // 11, the index of the twelfth toggle.
  return static_cast<size_t>(std::ranges::find_if(kBelongsToCategory, [key](auto belongs) { return belongs(key); }) -
                             kBelongsToCategory);
}

std::vector<int32_t> UIPanel_Market::WantedItems() const {
  std::vector<int32_t> wanted;
  // Only items found by name are looked at, so without such a search the result is empty.
  for (const int32_t key : _search_item_ids)
    if (_search_toggles.at(CategoryOf(key))->IsOn()) wanted.push_back(key);
  return wanted;
}

void UIPanel_Market::LoadSearchCondition() {
  const engine::Preferences& preferences = engine().Get<engine::Preferences>();
  // A category that was never stored counts as chosen, so a first visit shows all of them.
  for (size_t i = 0; i < _search_toggles.size(); ++i)
    _search_toggles[i]->SetOn(preferences.GetInt(CategoryKey(i), 1) == 1);
  _search_item_level_min = preferences.GetInt(kLowestLevelKey, kLowestLevel);
  _search_item_level_max = preferences.GetInt(kHighestLevelKey, kHighestLevel);
  // A stored order out of range, such as 7, becomes 3. Without this, at() in ShowSearchCondition
  // would throw.
  _search_order_by = std::clamp(preferences.GetInt(kOrderKey, kCheapestFirst), 0, kCheapestFirst);
  ShowSearchCondition();
}

void UIPanel_Market::ShowSearchCondition() {
  // Written silently, so that filling in one field isn't taken for a change while the other still
  // holds its old level.
  _input_min_level->SetTextSilently(std::to_string(_search_item_level_min));
  _input_max_level->SetTextSilently(std::to_string(_search_item_level_max));
  _search_orders.at(_search_order_by)->SetOn(true);
}

void UIPanel_Market::SaveSearchCondition() {
  const auto order = std::ranges::find_if(_search_orders, [](const auto& toggle) { return toggle->IsOn(); });
  // If no order toggle is on, the former order is kept.
  if (order != _search_orders.end()) _search_order_by = static_cast<int32_t>(order - _search_orders.begin());
  engine::Preferences& preferences = engine().Get<engine::Preferences>();
  for (size_t i = 0; i < _search_toggles.size(); ++i) preferences.SetInt(CategoryKey(i), _search_toggles[i]->IsOn());
  preferences.SetInt(kOrderKey, _search_order_by);
  preferences.SetInt(kLowestLevelKey, _search_item_level_min);
  preferences.SetInt(kHighestLevelKey, _search_item_level_max);
  preferences.Save();
  // Show reads the conditions back from the preferences, so they must be stored by now or the
  // choices just made would be undone. It also hides the window, empties the lists and sends the
  // new request.
  Show();
}

void UIPanel_Market::OnClick_OpenSearchConditionPanel() {
  PlayButtonSound();
  GlobalData::Instance()._userMarket->buy_itemlist.clear();
  // A name search lasts until this window opens again; applying without a new name then searches
  // by level and category alone.
  _search_item_ids.clear();
  _search_condition_panel->SetActive(true);
}

void UIPanel_Market::OnClick_ApplySearchConditionPanel(bool isSound) {
  if (isSound) PlayButtonSound();
  // Silent, because Show will call OnClick_Toggle by itself. A reported change could send a
  // request before the new conditions are saved.
  _toggle_buy->SetOnSilently(true);  // there it shows what was found
  SaveSearchCondition();
}

// The listings were forgotten when the window opened, so they are fetched again, by the conditions that are saved.
void UIPanel_Market::OnClick_CloseSearchConditionPanel(bool isSound) {
  if (isSound) PlayButtonSound();
  _search_condition_panel->SetActive(false);
  _search_item_ids.clear();
  // Puts back the levels, order and categories last saved, dropping what was changed but not
  // applied.
  LoadSearchCondition();
  if (_toggle_buy->IsOn()) OnClick_Toggle();
}

void UIPanel_Market::SetAllCategories(bool on) {
  for (const auto& toggle : _search_toggles) toggle->SetOn(on);
}

void UIPanel_Market::OnClick_SelectAllCategory() {
  PlayButtonSound();
  SetAllCategories(true);
}

void UIPanel_Market::OnClick_DeselectAllCategory() {
  PlayButtonSound();
  SetAllCategories(false);
}

void UIPanel_Market::OnClick_ResetSearch() {
  _search_item_level_min = kLowestLevel;
  _search_item_level_max = kHighestLevel;
  _search_order_by = kCheapestFirst;
  // Comes before saving, because SaveSearchCondition takes the order from the toggles and not from
  // the member.
  ShowSearchCondition();
  SetAllCategories(true);
  SaveSearchCondition();
  // Saving went through Show, which hid this window, so it is opened again for the player to go on
  // choosing.
  _search_condition_panel->SetActive(true);
}

void UIPanel_Market::OnChangeItemLevel() {
  // A field without digits keeps the level that held before.
  const int32_t lowest = NumberInField(*_input_min_level).value_or(_search_item_level_min);
  const int32_t highest = NumberInField(*_input_max_level).value_or(_search_item_level_max);
  // The highest level is settled first and then bounds the lowest: 50 to 30 becomes 30 to 30, and
  // 0 to 250 becomes 1 to 100. Since the highest is at least 1, the second clamp has a valid
  // range.
  _search_item_level_max = std::clamp(highest, kLowestLevel, kHighestLevel);
  _search_item_level_min = std::clamp(lowest, kLowestLevel, _search_item_level_max);
  _input_min_level->SetTextSilently(std::to_string(_search_item_level_min));
  _input_max_level->SetTextSilently(std::to_string(_search_item_level_max));
}

static std::string CleanSearchText(const std::string& typed) {
  std::string text = Utils::ClearEmoji(typed);
  for (const char* word : {"=", "select", "update", "delete", "alter", "create", "truncate", "drop", "table"})
    text = engine::ReplaceAll(text, word, "");
  // Item names go through this same step in OnChangeItemName, so both sides are compared in one
  // form.
  return Utils::ReplaceSpecialCharacter(text);
}

void UIPanel_Market::OnChangeItemName() {
  const std::string wanted = CleanSearchText(_input_field->GetText());
  // Tested after cleaning, so text of which nothing is left counts as empty too; searching for it
  // would match every item. What was found earlier stays.
  if (wanted.empty()) return Tell(1247 /* Please enter a name */);
  _search_item_ids.clear();
  // A name fits if the text stands anywhere in it. This only gathers the keys; the listings are
  // asked for when the conditions are applied.
  for (const auto* row : Table_Item_Base::_list)
    if (Utils::ReplaceSpecialCharacter(TableManager::GetItemName(row->_key)).find(wanted) != std::string::npos)
      _search_item_ids.push_back(row->_key);
  engine::Material& background = _input_field->GetComponent<Image>()->effects;
  background.blink = 0.35f;
  // Red tells that nothing was found, green that something was. The blinking goes on until Show
  // stops it.
  background.blink_color = _search_item_ids.empty() ? Color{1, 0, 0} : Color{0, 1, 0};
  if (_search_item_ids.empty()) Tell(1248 /* Nothing goes by that name */);
}
