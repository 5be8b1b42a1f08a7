#include "ui/items/collection/UICollectionDetail.h"

#include "core/EditorDebug.h"
#include "core/Handler.h"
#include "core/Messages.h"
#include "data/PlayedHero.h"
#include "data/lookups/Collection.h"
#include "game/commands/items/CollectionCommands.h"
#include "game/hero/Player.h"
#include "ui/items/ItemScreens.h"
#include "ui/items/cells/UIBaseItemSlot.h"
#include "ui/items/information/UIPanel_ItemInformation.h"

using namespace ItemScreens;

namespace {

constexpr size_t kEntriesInRow = 5;

void TellBookChanged(const engine::ValueMap* /*reply*/) {
  ObserverSystem::Handler::Broadcast(ObserverSystem::Msg::UpdateCollection());
}

// Of an item that the server has not mentioned, none is collected.
DBGame_tb_player_collection_item RecordOf(int32_t itemId) {
  for (const auto& record : TheHero().collection_item)
    if (record->item_id == itemId) return *record;
  DBGame_tb_player_collection_item none;
  none.item_id = itemId;
  return none;
}

// An item in the book: how many of it are collected, and the button that claims a finished step.
class UIItem_CollectItem final : public Component {
 public:
  void Init(int32_t itemKey) {
    itemId = itemKey;
    uiBaseItemSlot->SetItem(itemId);
    uiBaseItemSlot->eventOnClick = [itemKey](UIBaseItemSlot&) { OnClickSlot(MakePreviewSlot(itemKey)); };
    IsCompleteCollection();
  }

  // Draws how far the entry has come, and offers the button once its step is complete.
  void IsCompleteCollection() {
    const DBGame_tb_player_collection_item record = RecordOf(itemId);
    if (record.level < 0) return EditorDebug::LogError("collection Item level error");
    const CollectionStep step = CurrentStep(record);
    itemCountCompleteButton->SetActive(step.CanClaim());
    countText->SetText(step.is_complete ? TableManager::GetString(569 /* Done */)
                                        : engine::Format("{0}/{1}", step.have, step.need));
    itemCountSlider->fill = step.is_complete || step.have >= step.need
                                ? 1
                                : std::max(0.0f, static_cast<float>(step.have) / static_cast<float>(step.need));
    textItemCollectLevel->SetText(step.is_complete ? "M" : std::to_string(record.level));
  }

  // The reply fills the list anew, so the item may lie in another cell by then.
  void OnBtnItemLevelUp() {
    const Ref<UICollectionDetail> page = object().GetComponentInParent<UICollectionDetail>();
    WebClientController::CollectionItemGradeup(itemId, [page, claimed = itemId](const engine::ValueMap* reply) {
      TellBookChanged(reply);
      if (!page || !reply) return;
      for (UIItem_CollectItem* entry : page->object().GetComponentsInChildren<UIItem_CollectItem>())
        if (entry->itemId == claimed) entry->SetupGrade();
    });
  }

  // Lets the stars of its grade pop up.
  void SetupGrade() {
    ShowGradeMarks(_grades, Table_Item_Base::GetItem(itemId));
    for (const Ref<SceneObject>& mark : _grades) {
      if (!mark->IsActive()) continue;
      const auto settle = [mark] { mark->SetLocalScale({1, 1, 1}); };
      engine::ScaleTo(*mark, 2, 0.2f).From(0).With(Ease::OutBounce).Delay(0.2f).RealTime().OnEnd(settle);
    }
  }

  FIELDS(Component, countText, itemCountSlider, itemCountCompleteButton, textItemCollectLevel, uiBaseItemSlot, _grades)

 private:
  static void OnClickSlot(SlotPointer slot) {
    UIPanel_ItemInformation::Open(Player::Instance(), SlotType::CollectionItem, std::move(slot));
  }

  Ref<Text> countText, textItemCollectLevel;
  Ref<Image> itemCountSlider;
  Ref<SceneObject> itemCountCompleteButton;
  Ref<UIBaseItemSlot> uiBaseItemSlot;
  std::vector<Ref<SceneObject>> _grades;
  int32_t itemId = 0;
};

// A row of the book.
class UIItem_CollectGroup final : public Component {
 public:
  // Fills its cells with the first of these items, and hides those that are left over.
  void InitGroup(std::span<const int32_t> itemIdArray) {
    for (size_t i = 0; i < itemCollectionSlot.size(); ++i) {
      ShowPart(itemCollectionSlot[i], i < itemIdArray.size());
      if (i < itemIdArray.size()) itemCollectionSlot[i]->Init(itemIdArray[i]);
    }
  }

  FIELDS(Component, itemCollectionSlot)

 private:
  std::vector<Ref<UIItem_CollectItem>> itemCollectionSlot;
};

// Keeps the place of the page for ego items, which are not collected yet.
class UICom_Collection_Ego final : public Component, public ObserverSystem::Listener {
  void OnEvent(const ObserverSystem::Msg::Base&) override {}
};

}  // namespace

REGISTER_COMPONENT(UIItem_CollectItem);
OPERATIONS(UIItem_CollectItem, OnBtnItemLevelUp, SetupGrade);
REGISTER_COMPONENT(UIItem_CollectGroup);
REGISTER_COMPONENT(UICom_Collection_Ego);
REGISTER_COMPONENT(UICollectionDetail);
OPERATIONS(UICollectionDetail, BtnCollectionStatLevelUp);

void UICollectionDetail::ShowItemCollectionWithType(EItemType type) {
  showItemType = type;
  itemIdOrder = CollectibleItems(type);
  if (!_listView_collect->IsInitialized())
    _listView_collect->Init(0, Bind(this, &UICollectionDetail::OnGetCollectionItem));
  _listView_collect->SetCount(static_cast<int32_t>((itemIdOrder.size() + kEntriesInRow - 1) / kEntriesInRow));
  ShowWhatCanBeClaimed();
}

// It would wait out of sight, further down.
void UICollectionDetail::ShowWhatCanBeClaimed() {
  constexpr int32_t kRowsAbove = 2;
  const auto can_claim = [](int32_t item) { return CurrentStep(RecordOf(item)).CanClaim(); };
  const auto first = std::ranges::find_if(itemIdOrder, can_claim);
  if (first == itemIdOrder.end()) return;
  const auto row = static_cast<int32_t>(static_cast<size_t>(first - itemIdOrder.begin()) / kEntriesInRow);
  _listView_collect->MoveTo(std::max(row - kRowsAbove, 0));
}

SceneObject* UICollectionDetail::OnGetCollectionItem(ListView& list, int32_t index) {
  SceneObject* row = list.NewRow();
  const size_t first = std::min(static_cast<size_t>(index) * kEntriesInRow, itemIdOrder.size());
  row->GetComponent<UIItem_CollectGroup>()->InitGroup(std::span(itemIdOrder).subspan(first));
  return row;
}

// What the group gives now, and what it would at its next level.
static std::string EffectText(const DBGame_tb_player_collection_stat& group) {
  const CollectionBonus bonus = BonusOf(group);
  const std::string text = engine::Format("{0} + {1}", bonus.name, bonus.value);
  const CollectionLevel* next = NextCollectionLevel(group);
  return next ? TableManager::GetString(243904 /* {0}, next {1} */, text, next->_value) : text;
}

void UICollectionDetail::Refresh() {
  DBGame_tb_player_collection_stat group;
  group.item_type = showItemType;
  for (const auto& known : TheHero().collection_stat)
    if (known->item_type == showItemType) group = *known;
  textItemTypeLevel->SetText(group.level == kHighestCollectionLevel ? "MAX" : engine::Format("Lv. {0}", group.level));
  btnItemTypeLevelup->interactable = CanLevelUp(group);
  buttonAni->SetActive(CanLevelUp(group));
  imgExpGauge->fill = CollectionGauge(group);
  textExpPercent->SetText(engine::Format("{0:0}%", imgExpGauge->fill * 100));
  textShowStat->SetText(EffectText(group));
  _listView_collect->Refresh();
}

void UICollectionDetail::BtnCollectionStatLevelUp() {
  WebClientController::CollectionStatLevelUp(showItemType, TellBookChanged);
}
