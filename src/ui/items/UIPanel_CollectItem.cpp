/*
 * Runs the collection book: Show asks for the data, and OpenBook brings up the panel once it has
 * come. From then until Hide, the panel listens for changes to the collection. Refresh is the
 * common path for opening, switching tabs and such events: it marks the tabs where something can
 * be claimed, highlights the shown one, and rebuilds the bonuses and the detail view.
 */
#include "ui/items/UIPanel_CollectItem.h"

#include "data/PlayedHero.h"
#include "data/lookups/Collection.h"
#include "game/commands/items/CollectionCommands.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/collection/UICollectionDetail.h"

REGISTER_COMPONENT(UIPanel_CollectItem);
OPERATIONS(UIPanel_CollectItem, OnToggleItemType, OnBtnClose);

// The order is that of the tabs in itemCollectionToggle, as a kind's index here picks its tab
// there.
static constexpr EItemType kKindsOfTabs[] = {
    EItemType::Weapon,   EItemType::Armor,   EItemType::Helm, EItemType::Gloves,    EItemType::Shoes,
    EItemType::Necklace, EItemType::Earring, EItemType::Ring, EItemType::SkillBook, EItemType::Material};

// Gives an index past the last tab for a kind that has none.
static size_t TabOfKind(EItemType type) { return std::ranges::find(kKindsOfTabs, type) - kKindsOfTabs; }

void UIPanel_CollectItem::ListFields(engine::FieldList& fields) {
  UIPanel_Base::ListFields(fields);
  fields.AddAll("itemCollectionToggle, parentShowStat, textShowStat, viewCollectionItem", itemCollectionToggle,
                parentShowStat, textShowStat, viewCollectionItem);
}

void UIPanel_CollectItem::Show() { WebClientController::GetCollectionItem(Bind(this, &UIPanel_CollectItem::OpenBook)); }

void UIPanel_CollectItem::OpenBook(bool is_loaded) {
  // If loading failed the panel stays shut, and no listener is registered.
  if (!is_loaded) return;
  UIPanel_Base::Show();
  ObserverSystem::Handler::RegListner(this, EType::UpdateCollection);
  // Comes before Refresh, which reads the shown kind to highlight its tab. The book thus opens on
  // the weapons each time.
  viewCollectionItem->ShowItemCollectionWithType(EItemType::Weapon);
  Refresh();
}

void UIPanel_CollectItem::Hide() {
  UIPanel_Base::Hide();
  ObserverSystem::Handler::RemoveListner(this);
  // Tells whoever set the callback that the marks may have changed while the book was open; it may
  // be unset.
  if (eventRefreshNoti) eventRefreshNoti();
}

void UIPanel_CollectItem::OnBtnClose() {
  PlayButtonSound();
  Hide();
}

void UIPanel_CollectItem::OnToggleItemType(EItemType type) {
  // A value outside the listed kinds, by which a tab says that it has no content yet. It is caught
  // before it reaches the view.
  constexpr EItemType kNotOpenYet{999};
  if (type == kNotOpenYet) return Tell(3102 /* Not open yet */);
  if (type == viewCollectionItem->ShownType()) return;
  viewCollectionItem->ShowItemCollectionWithType(type);
  Refresh();
}

void UIPanel_CollectItem::SelectActiveTaggle() {
  // A shown kind without a tab gives an index that no tab has, so none is highlighted.
  for (size_t i = 0; i < itemCollectionToggle.size(); ++i)
    itemCollectionToggle[i]->Find("Open")->SetActive(i == TabOfKind(viewCollectionItem->ShownType()));
}

void UIPanel_CollectItem::Refresh() {
  const DBGame_tb_player& hero = TheHero();
  // All marks are cleared first, because the two loops below can only set them. One claimable
  // record is enough to mark its tab.
  for (const auto& tab : itemCollectionToggle) tab->Find("Mark")->SetActive(false);
  for (const auto& stat : hero.collection_stat) CollectStatLevelUp(*stat);
  for (const auto& entry : hero.collection_item) CollectitemGradeUp(*entry);
  SelectActiveTaggle();
  RefreshStat();
  viewCollectionItem->Refresh();
}

void UIPanel_CollectItem::CollectStatLevelUp(const DBGame_tb_player_collection_stat& stat) {
  if (CanLevelUp(stat)) RefreshCollactionToggleMark(stat.item_type);
}

void UIPanel_CollectItem::CollectitemGradeUp(const DBGame_tb_player_collection_item& entry) {
  // The record holds just the item's id, so its kind comes from the item table; an id without a
  // row is skipped.
  const auto* item = Table_Item_Base::GetItem(entry.item_id);
  if (item && CurrentStep(entry).CanClaim()) RefreshCollactionToggleMark(item->_item_type);
}

void UIPanel_CollectItem::RefreshCollactionToggleMark(EItemType type) {
  // For a kind missing from kKindsOfTabs the index is 10, past the tabs of a layout with ten, so
  // nothing is marked.
  if (TabOfKind(type) < itemCollectionToggle.size())
    itemCollectionToggle[TabOfKind(type)]->Find("Mark")->SetActive(true);
}

void UIPanel_CollectItem::RefreshStat() {
  // Bonuses are built anew at each refresh; without this the old lines would stay above the new
  // ones.
  DestroyChildren(*parentShowStat);
  for (const CollectionBonus& bonus : BonusesOf(TheHero().collection_stat)) ShowStat(bonus);
}

void UIPanel_CollectItem::ShowStat(const CollectionBonus& bonus) {
  Text& line = *AddCopy(*textShowStat, *parentShowStat).GetComponent<Text>();
  line.SetText(engine::Format("{0} + <color=#00ee00>{1}</color>", bonus.name, bonus.value));
}
