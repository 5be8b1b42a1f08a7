#include "ui/items/UIPanel_CollectItem.h"

#include "data/lookups/Collection.h"
#include "game/commands/items/CollectionCommands.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/collection/UICollectionDetail.h"

REGISTER_COMPONENT(UIPanel_CollectItem);
OPERATIONS(UIPanel_CollectItem, OnToggleItemType, OnBtnClose);

static constexpr EItemType kKindsOfTabs[] = {
    EItemType::Weapon,   EItemType::Armor,   EItemType::Helm, EItemType::Gloves,    EItemType::Shoes,
    EItemType::Necklace, EItemType::Earring, EItemType::Ring, EItemType::SkillBook, EItemType::Material};

void UIPanel_CollectItem::ListFields(engine::FieldList& fields) {
  UIPanel_Base::ListFields(fields);
  fields.AddAll("_tabs, parentShowStat, textShowStat, viewCollectionItem", _tabs, parentShowStat, textShowStat,
                viewCollectionItem);
}

void UIPanel_CollectItem::Show() { WebClientController::GetCollectionItem(Bind(this, &UIPanel_CollectItem::OpenBook)); }

void UIPanel_CollectItem::OpenBook(bool is_loaded) {
  if (!is_loaded) return;
  UIPanel_Base::Show();
  ItemScreens::ShowSurroundings(true);
  ObserverSystem::Handler::RegListner(this, EType::UpdateCollection);
  viewCollectionItem->ShowItemCollectionWithType(EItemType::Weapon);
  Refresh();
}

void UIPanel_CollectItem::Hide() {
  UIPanel_Base::Hide();
  ItemScreens::ShowSurroundings(false);
  ObserverSystem::Handler::RemoveListner(this);
  if (eventRefreshNoti) eventRefreshNoti();
}

void UIPanel_CollectItem::OnBtnClose() {
  PlayButtonSound();
  Hide();
}

void UIPanel_CollectItem::OnToggleItemType(EItemType type) {
  constexpr EItemType kNotOpenYet{999};
  if (type == kNotOpenYet) return ItemScreens::Tell(3102 /* Not open yet */);
  if (type == viewCollectionItem->ShownType()) return;
  viewCollectionItem->ShowItemCollectionWithType(type);
  Refresh();
}

void UIPanel_CollectItem::Refresh() {
  RefreshMarks();
  RefreshStat();
  viewCollectionItem->Refresh();
}

void UIPanel_CollectItem::RefreshMarks() {
  const DBGame_tb_player& hero = ItemScreens::PlayedHero();
  std::vector<EItemType> waiting;
  for (const auto& group : hero.collection_stat)
    if (group->exp > 0 && FindCollectionLevel(group->item_type, group->level + 1) && CanLevelUp(*group))
      waiting.push_back(group->item_type);
  for (const auto& entry : hero.collection_item) {
    const auto* item = Table_Item_Base::GetItem(entry->item_id);
    if (item && CurrentStep(*entry).CanClaim()) waiting.push_back(item->_item_type);
  }
  for (size_t i = 0; i < std::min(_tabs.size(), std::size(kKindsOfTabs)); ++i) {
    _tabs[i]->Find("Mark")->SetActive(std::ranges::count(waiting, kKindsOfTabs[i]) > 0);
    _tabs[i]->Find("Open")->SetActive(kKindsOfTabs[i] == viewCollectionItem->ShownType());
  }
}

void UIPanel_CollectItem::RefreshStat() {
  ItemScreens::DestroyChildren(*parentShowStat);
  for (const CollectionBonus& bonus : BonusesOf(ItemScreens::PlayedHero().collection_stat))
    ItemScreens::AddCopy(*textShowStat, *parentShowStat)
        .GetComponent<Text>()
        ->SetText(engine::Format("{0} + <color=#00ee00>{1}</color>", bonus.name, bonus.value));
}
