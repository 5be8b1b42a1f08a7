#pragma once
#include "ui/framework/Widgets.h"

enum class EItemType : int32_t;

// The page of one kind in the collection book: the level of its group with its bonus, and all its items.
class UICollectionDetail final : public Component {
 public:
  void ShowItemCollectionWithType(EItemType type);
  EItemType ShownType() const { return showItemType; }
  void Refresh();
  void BtnCollectionStatLevelUp();

  FIELDS(Component, textItemTypeLevel, imgExpGauge, textExpPercent, btnItemTypeLevelup, buttonAni, textShowStat,
         _listView_collect)

 private:
  SceneObject* OnGetCollectionItem(ListView& list, int32_t index);
  void ShowWhatCanBeClaimed();

  Ref<Text> textItemTypeLevel, textExpPercent, textShowStat;
  Ref<Image> imgExpGauge;
  Ref<Button> btnItemTypeLevelup;
  Ref<SceneObject> buttonAni;  // glows behind the button while it can be pressed
  Ref<ListView> _listView_collect;
  EItemType showItemType{};
  std::vector<int32_t> itemIdOrder;
};
