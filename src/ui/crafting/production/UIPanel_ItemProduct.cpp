/*
 * Lists what an NPC makes, one tab per kind of item and one section per crafting level. The NPC
 * and the open tab together pick an entry of a fixed table, and that entry, the level cap and the
 * player's filter decide which recipes get a row. Show fills the list over several frames, whereas
 * a tab, the filter or a change of the bags rebuilds it at once through Refresh. Rows and the card
 * both hand their recipe to one shared run, which does the making.
 */
#include "ui/crafting/production/UIPanel_ItemProduct.h"

#include "data/lookups/Production.h"
#include "engine/storage/Preferences.h"
#include "ui/crafting/bench/Crafting.h"
#include "ui/crafting/production/ProductionPopups.h"
#include "ui/crafting/production/ProductionRun.h"
#include "ui/framework/Screens.h"
#include "ui/items/cells/MaterialCells.h"
#include "ui/items/cells/UIBaseItemSlot.h"
#include "ui/stages/StageWidgets.h"

using namespace Crafting;

namespace {

using Owner = UIPanel_ItemProduct::EOwnerType;
using Tab = UIPanel_ItemProduct::ETabType;
using RecipeAction = std::function<void(const Recipe&)>;

constexpr char kOnlyAvailableKey[] = "PRODUCTION_FORCE_VIEW_AVAILABLE";

// A tab of an NPC, and the products that it lists. The first of each NPC is open at first.
struct Offer {
  Owner owner;
  Tab tab;
  EItemType type;
  // Both ends belong to the range; the defaults let through every key from 0 up.
  int32_t first_key = 0, last_key = INT32_MAX;
};
// The order counts only for reading: which tab opens first follows from the order of the toggles,
// not from this table. The last entry lists materials with keys 1128 to 1147, so 1147 is shown and
// 1148 is not.
constexpr Offer kOffers[] = {{Owner::Town_Smith, Tab::Material, EItemType::Material},
                             {Owner::Town_Smith, Tab::Weapon, EItemType::Weapon},
                             {Owner::Town_Smith, Tab::Helm, EItemType::Helm},
                             {Owner::Town_Smith, Tab::Armor, EItemType::Armor},
                             {Owner::Town_Smith, Tab::Gloves, EItemType::Gloves},
                             {Owner::Town_Smith, Tab::Shoes, EItemType::Shoes},
                             {Owner::Town_Smith, Tab::Necklace, EItemType::Necklace},
                             {Owner::Town_Smith, Tab::Earring, EItemType::Earring},
                             {Owner::Town_Smith, Tab::Ring, EItemType::Ring},
                             {Owner::Town_Tailor, Tab::Necklace, EItemType::Necklace},
                             {Owner::Town_Tailor, Tab::Earring, EItemType::Earring},
                             {Owner::Town_Tailor, Tab::Ring, EItemType::Ring},
                             {Owner::Town_Alchemist, Tab::Potion, EItemType::Potion},
                             {Owner::Dwarf_Makers, Tab::Rune, EItemType::Rune},
                             {Owner::Grinery_VillageHead, Tab::Booty, EItemType::Booty},
                             {Owner::Grinery_Alchemy, Tab::ExchangeMaterial, EItemType::Material, 1128, 1147}};

// Gives null for a tab that the NPC does not have, which is how ShowTabs knows what to hide and
// IsListed lists nothing under None.
const Offer* FindOffer(Owner owner, Tab tab) {
  for (const Offer& offer : kOffers)
    if (offer.owner == owner && offer.tab == tab) return &offer;
  return nullptr;
}

bool IsWithinSkill(const Recipe& recipe) { return CraftingSkill::OfPlayedHero().level >= recipe._level; }
bool CheckAvailableProduct(const Recipe& recipe) { return IsWithinSkill(recipe) && MakeableCount(recipe) > 0; }

// The row of a recipe. A tap opens its card; its button makes it straight away.
class UIItemProduct_Item final : public Component {
 public:
  // Meant to be called once on a fresh copy: the disabled sprite is never set back, and the
  // material cells are added to those already there. The panel makes new rows at each refresh
  // instead of reusing them.
  void Init(const Recipe& recipe, RecipeAction onSelected, ProductionRun& run) {
    _productionInfo = &recipe;
    _onSelected = std::move(onSelected);
    _run = &run;
    object().name = Format("Recipe_{0}", recipe._key);
    _icon->SetItem(recipe._key, recipe._product_count);
    _icon->eventOnClick = Bind(this, [this](UIBaseItemSlot&) { OnBtn(); });
    const bool can_make = CheckAvailableProduct(recipe);
    iconDim->SetActive(!can_make);
    if (!can_make) {  // it looks off, but still answers a tap: with what is lacking
      _make->SetSprite(_make->disabled);
      _make->pressed = _make->disabled;
    }
    _name->SetText(TableManager::GetItemName(recipe._key));
    goldText->SetText(Format("{0:N0}", recipe._need_gold));
    for (const ItemCount& need : MaterialsOf(recipe))
      AddCopy(*materialItemSlot, *materialView).GetComponent<UIItem_MaterialProduct>()->Init(need.item_id, need.count);
  }

  void OnBtn() {
    PlayButtonSound();
    _onSelected(*_productionInfo);
  }

  void OnBtnProduct() {
    PlayButtonSound();
    // The run checks materials and room but leaves the level to its caller, so it is checked here,
    // before the gold for one making.
    if (!IsWithinSkill(*_productionInfo)) return Tell(386 /* Your crafting level is too low */);
    if (!RefuseWithoutGold(_productionInfo->_need_gold)) _run->OnBtnProduct(*_productionInfo);
  }

  FIELDS(Component, _icon, iconDim, _make, _name, goldText, materialItemSlot, materialView)

 private:
  Ref<UIBaseItemSlot> _icon;
  Ref<Image> _make;
  Ref<Text> _name, goldText;
  Ref<SceneObject> iconDim, materialItemSlot, materialView;
  Ref<ProductionRun> _run;
  // Not owned. The recipe must outlive the row, as both buttons dereference it.
  const Recipe* _productionInfo = nullptr;
  RecipeAction _onSelected;
};

// A fixed set of such rows, for a layout without sections.
class UIItemProduct_Items final : public Component {
 public:
  void AllHide() {
    for (const auto& row : _items) ShowPart(row, false);
  }
  void Show(int32_t index) {
    // An index outside the set is ignored, so a caller may count past the rows that the layout
    // has.
    if (index >= 0 && index < std::ssize(_items)) ShowPart(_items[index], true);
  }

  FIELDS(Component, _items)

 private:
  std::vector<Ref<UIItemProduct_Item>> _items;
};

// The recipes of one crafting level, under its heading.
class UIProduct_Level final : public Component {
 public:
  void Init(int32_t productLevel, const std::vector<const Recipe*>& recipes, const RecipeAction& onSelected,
            ProductionRun& run) {
    levelText->SetText(Format("Lv. {0}", productLevel));
    // A level without listed recipes keeps its heading and shows this sign in place of rows.
    empty->SetActive(recipes.empty());
    for (const Recipe* recipe : recipes)
      AddCopy(*item, object()).GetComponent<UIItemProduct_Item>()->Init(*recipe, onSelected, run);
  }

  FIELDS(Component, levelText, empty, item)

 private:
  Ref<Text> levelText;
  Ref<SceneObject> empty, item;
};

}  // namespace

REGISTER_COMPONENT(UIItemProduct_Item);
OPERATIONS(UIItemProduct_Item, OnBtn, OnBtnProduct);
REGISTER_COMPONENT(UIItemProduct_Items);
REGISTER_COMPONENT(UIProduct_Level);
REGISTER_COMPONENT(UIPanel_ItemProduct);
OPERATIONS(UIPanel_ItemProduct, OnTabBtn, ToggleViewAvailable, OnBtnClose);

void UIPanel_ItemProduct::Show(EOwnerType ownerType) {
  UIPanel_Base::Show();
  // From here on a change of the bags calls Refresh through OnEvent, until Hide takes the listener
  // away again.
  ObserverSystem::Handler::RegListner(this, EType::OnChangedInven);
  _ownerType = ownerType;
  // Set silently, because ToggleViewAvailable would play a sound, save the setting and rebuild the
  // list.
  _force_view_available->SetOnSilently(engine().Get<engine::Preferences>().GetInt(kOnlyAvailableKey) == 1);
  ShowPart(_detail, false);
  _run->Reset();
  ShowTabs();
  // The tab has to be chosen before the sections are built, since IsListed filters by it. The old
  // sections go before the routine starts, as ClearSections also stops a routine of that name.
  RefreshLevel();
  ClearSections();
  StartRoutine(CoAddSections(), "Sections");
  UseMenuStep(true);
}

void UIPanel_ItemProduct::ShowTabs() {
  const Offer* first = nullptr;
  for (size_t i = 0; i < _tabBtns.size(); ++i) {
    // Toggle 0 stands for tab 1, because None takes the value 0: index 0 is Material and index 2
    // is Weapon. A new tab type therefore needs its toggle at the matching place.
    const Offer* offer = FindOffer(_ownerType, static_cast<ETabType>(i + 1));
    ShowPart(_tabBtns[i], offer != nullptr);
    if (!offer) continue;
    for (Text* caption : _tabBtns[i]->object().GetComponentsInChildren<Text>(true))
      caption->SetText(ItemTool::GetItemTypeString(offer->type));
    // Only the first offered tab is switched on; the later ones just get their captions.
    if (first) continue;
    first = offer;
    _tabBtns[i]->SetOnSilently(true);
  }
  // An NPC without offers ends up on None, for which no recipe is listed.
  OpenTab(first ? first->tab : ETabType::None);
}

void UIPanel_ItemProduct::Hide() {
  ObserverSystem::Handler::RemoveListner(this);
  UseMenuStep(false);
  UIPanel_Base::Hide();
}

Task<bool> UIPanel_ItemProduct::HideByBackButton() {
  // The key closes the innermost thing first: a popup of the run, then the card, then the panel.
  // It counts as used in each case.
  if (!_run->HideByBackButton()) _detail->IsOpen() ? _detail->HideByBackButton() : Hide();
  co_return true;
}

void UIPanel_ItemProduct::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  Hide();
}

void UIPanel_ItemProduct::OnTabBtn(ETabType tab) {
  // A tap on the open tab changes nothing, so it neither plays the sound nor loses the scroll
  // position.
  if (tab == _tabType) return;
  PlayButtonSound();
  OpenTab(tab);
  Refresh();
}

void UIPanel_ItemProduct::OpenTab(ETabType tab) {
  _tabType = tab;
  // The scroll is stopped before the list goes back to its top; a swing left over from the last
  // tab would carry it away again.
  itemScrollView->Stop();
  itemScrollView->content->SetAnchoredPosition({itemScrollView->content->AnchoredPosition().x, 0});
}

void UIPanel_ItemProduct::ToggleViewAvailable() {
  PlayButtonSound();
  auto& preferences = engine().Get<engine::Preferences>();
  preferences.SetInt(kOnlyAvailableKey, _force_view_available->IsOn() ? 1 : 0);
  preferences.Save();
  Refresh();
}

void UIPanel_ItemProduct::OnBtnProductItem(const Recipe& recipe) { _detail->Show(recipe, *_run); }

bool UIPanel_ItemProduct::IsListed(const Recipe& recipe) const {
  constexpr int32_t MaxProductLevel = 10;
  const Offer* offer = FindOffer(_ownerType, _tabType);
  // The type must match the tab and the level may be at most 10: a recipe of level 10 is listed,
  // one of level 11 is not, whatever the hero's skill.
  if (!offer || recipe._level > MaxProductLevel || !ItemTool::CheckItemType(recipe._key, offer->type)) return false;
  if (recipe._key < offer->first_key || recipe._key > offer->last_key) return false;
  // With the filter on, a recipe also needs the hero's level and materials for at least one
  // making. Gold is not looked at.
  return !_force_view_available->IsOn() || CheckAvailableProduct(recipe);
}

void UIPanel_ItemProduct::Refresh() {
  RefreshLevel();
  // The open card is refreshed too, since its counts of materials and its obstacle depend on the
  // same bags.
  if (_detail->IsOpen()) _detail->Refresh();
  ClearSections();
  for (int32_t level = 1; level <= HighestProductionLevel(); ++level) AddSection(level);
}

void UIPanel_ItemProduct::ClearSections() {
  // Must come before the children are destroyed and new ones added. A routine still filling the
  // list would otherwise go on adding its sections below those of Refresh, and levels would appear
  // twice.
  StopRoutine("Sections");
  DestroyChildren(itemScrollView->content->object());
}

void UIPanel_ItemProduct::AddSection(int32_t level) {
  std::vector<const Recipe*> recipes = RecipesOfLevel(level);
  // Drops the recipes that do not belong to the open tab. The section is added even if none
  // remain.
  std::erase_if(recipes, [this](const Recipe* recipe) { return !IsListed(*recipe); });
  auto& section = *AddCopy(*_section, itemScrollView->content->object()).GetComponent<UIProduct_Level>();
  section.Init(level, recipes, Bind(this, &UIPanel_ItemProduct::OnBtnProductItem), *_run);
}

Task<> UIPanel_ItemProduct::CoAddSections() {
  for (int32_t level = 1; level <= HighestProductionLevel(); ++level) {
    // Waits before the first section as well, so Show returns with an empty list. A Refresh during
    // the filling stops this routine and adds all levels in one go.
    co_await engine::NextFrame();
    AddSection(level);
  }
}

void UIPanel_ItemProduct::RefreshLevel() {
  const CraftingSkill skill = CraftingSkill::OfPlayedHero();
  // No row for the next level means that the hero has reached the top. The bar is then full and
  // reads "MAX", as there is no next amount to count towards.
  const bool is_master = !Table_Item_Production_Production_Level_Exp::GetItem(skill.level + 1);
  _level->SetText(std::to_string(skill.level));
  _levelProgress->fill = is_master ? 1 : skill.Fraction();
  _levelProgressText->SetText(is_master ? "MAX" : Format("{0} / {1}", skill.exp, skill.exp_max));
}
