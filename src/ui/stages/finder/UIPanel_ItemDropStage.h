#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/items/cells/MaterialCells.h"
#include "ui/stages/StageRules.h"

// A short cut to a stage: it asks whether to enter, or has the guide lead the way to the raid or the mine.
class UIDropStageButton final : public Component {
 public:
  // `hideAction` runs when the short cut is taken.
  void Init(const StageRules::Stage& stage, std::function<void()> hideAction);
  void BtnEnterStage();

  FIELDS(Component, stageName, stageImage)

 private:
  static void OnBtnRaid();
  static void OnBtnMine();

  Ref<Text> stageName;
  Ref<Image> stageImage;
  const StageRules::Stage* _stage = nullptr;
  std::function<void()> _hideAction;
};

// Tells where an item comes from: what it is made of, or the stages where it drops.
class UIPanel_ItemDropStage final : public UIPanel_Base {
 public:
  // Loads it, fills it, and shows it in front of its opener.
  static void Open(std::shared_ptr<ItemInfo> item, std::function<void()> hideAction);

  // `hideAction` is to hide the opener: it runs when the player leaves for a stage.
  void Init(std::shared_ptr<ItemInfo> item, std::function<void()> hideAction);
  void OnBtnClose(bool isSound = true);
  void OnBtnMine();
  Task<bool> HideByBackButton() override;

  FIELDS(UIPanel_Base, itemSpriteBack, itemSprite, classIcon, itemNameText, ProductView, DropStageView, _list, _nowhere,
         _stage_button, _material)

 private:
  void ListMaterials(int32_t item_id);
  void ListStages(int32_t item_id);

  Ref<Image> itemSpriteBack, itemSprite, classIcon;
  Ref<Text> itemNameText;
  Ref<SceneObject> ProductView, DropStageView, _nowhere;
  Ref<ScrollView> _list;
  Ref<UIDropStageButton> _stage_button;  // the hidden ones that are copied
  Ref<UIMaterialItem> _material;
  std::function<void()> _hideAction;
};
