/*
 * Shows where an item can be got: its materials if there is a recipe for it, or else the stages
 * that give it. Open hands the item to Init, which switches on one of the two views and fills it
 * with copies of a hidden row. Each stage row carries a callback that hides the opener and then
 * this panel. A tap on a row leads an ordinary stage to the entry panel, and the raid or the mine
 * to the guide, before that callback runs.
 */
#include "ui/stages/finder/UIPanel_ItemDropStage.h"

#include "app/assets/ResourceManager.h"
#include "data/lookups/Constants.h"
#include "data/lookups/Drops.h"
#include "data/lookups/Production.h"
#include "data/lookups/Stages.h"
#include "game/items/ItemInfo.h"
#include "game/items/ItemTool.h"
#include "game/village/RegionManager.h"
#include "tables/Production.h"
#include "ui/framework/Screens.h"
#include "ui/items/ItemScreens.h"
#include "ui/stages/entry/UIPanel_AskEnterStage.h"
#include "ui/stages/lobby/Lobby.h"
#include "ui/tutorial/UIPanel_SmartTutorial.h"

using namespace StageRules;

REGISTER_COMPONENT(UIDropStageButton);
OPERATIONS(UIDropStageButton, BtnEnterStage);
REGISTER_COMPONENT(UIPanel_ItemDropStage);
OPERATIONS(UIPanel_ItemDropStage, OnBtnClose, OnBtnMine);

// Clears the screen, and has the guide's finger show the way to the first stage there.
static void GuideTo(int32_t dungeon_id) {
  // The panels are hidden from within the callback, so what is on screen stays until the guide's
  // panel is at hand.
  UsePanel<UIPanel_SmartTutorial>(EUIPanelType::Panel_SmartTutorial, [dungeon_id](auto& guide) {
    guide.GuideStage(FindStage(dungeon_id, 1), false);
    UIManager::Instance()->HideAllPanel(false, true);
  });
}

// ---- A short cut ----

void UIDropStageButton::Init(const Stage& stage, std::function<void()> hideAction) {
  _stage = &stage;
  _hideAction = std::move(hideAction);
  // The raid and the mine go by a name of their own; any other row shows the name of its stage.
  const int32_t name = stage._dungeon_id == kRaidId   ? 3095 /* The Sleeping Colossus */
                       : stage._dungeon_id == kMineId ? 3097 /* The Whistling Mine */
                                                      : stage._stage_name;
  stageName->SetText(engine::Format("<color=#ffba00>{0}</color>", TableManager::GetString(name)));
  ShowDungeonPicture(*stageImage, stage._dungeon_id);
}

void UIDropStageButton::BtnEnterStage() {
  PlayButtonSound();
  // No RegionManager counts as not being in the village. Returning here skips _hideAction, so the
  // list stays open.
  if (!RegionManager::Instance()) return Tell(1241 /* You can do this only in the village. */);
  const int32_t dungeon = _stage->_dungeon_id;
  if (dungeon == kRaidId) {
    OnBtnRaid();
  } else if (dungeon == kMineId) {
    OnBtnMine();
  } else if (IsOpen(*_stage)) {
    UIPanel_AskEnterStage::Ask(_stage);
  } else {
    // This return skips _hideAction too, which lets the player pick another stage from the same
    // list.
    return Tell(799 /* That road isn't open to you yet. */);
  }
  _hideAction();
}

void UIDropStageButton::OnBtnRaid() {
  Lobby::HasLevel(Constants::RaidLevel) ? GuideTo(kRaidId) : Tell(433 /* Your level is too low. */);
}

void UIDropStageButton::OnBtnMine() {
  Lobby::HasLevel(Constants::MineLevel) ? GuideTo(kMineId) : Tell(433 /* Your level is too low. */);
}

// ---- The panel ----

void UIPanel_ItemDropStage::Open(std::shared_ptr<ItemInfo> item, std::function<void()> hideAction) {
  OpenPanel<UIPanel_ItemDropStage>(EUIPanelType::Panel_ItemDropStage,
                                   [item, hideAction](auto& finder) { finder.Init(item, hideAction); });
}

void UIPanel_ItemDropStage::Init(std::shared_ptr<ItemInfo> item, std::function<void()> hideAction) {
  _hideAction = std::move(hideAction);
  ItemTool::SetItemIcon(itemSpriteBack.get(), itemSprite.get(), item->Key());
  ItemScreens::ShowClassMark(classIcon, nullptr, item.get());
  itemNameText->SetText(TableManager::GetItemName(item->Key()));
  // The recipe alone decides: an item that can be made lists its materials, even if some stage
  // drops it as well.
  const bool is_made = Table_Item_Production::GetItem(item->Key()) != nullptr;
  ProductView->SetActive(is_made);
  DropStageView->SetActive(!is_made);
  is_made ? ListMaterials(item->Key()) : ListStages(item->Key());
}

void UIPanel_ItemDropStage::ListMaterials(int32_t item_id) {
  // The recipe is dereferenced unchecked, so this may be called only for an item that has one, as
  // Init sees to.
  const auto& recipe = *Table_Item_Production::GetItem(item_id);
  ClearRows(_material->object());
  // A material for which no item can be created gets no row. The callback given to a row hides
  // this panel but leaves the opener alone.
  for (const ItemCount& need : MaterialsOf(recipe))
    if (const auto material = ItemTool::CreateItem(need.item_id))
      AddRow(*_material).Init(material, need.count, [this] { Hide(); });
}

// Jewellery comes from the raid and the mine, whatever else may drop it. Stages that are not on the map are left out.
void UIPanel_ItemDropStage::ListStages(int32_t item_id) {
  const auto stages = ItemTool::IsAccessory(item_id) ? std::vector{FindStage(kRaidId, 1), FindStage(kMineId, 1)}
                                                     : StagesThatDrop(item_id);
  // The local copy keeps the function alive while it runs, even if hiding the opener changes
  // _hideAction. An empty one is skipped.
  const auto leave = [this] {
    if (const auto hide_opener = _hideAction) hide_opener();
    Hide();
  };
  ClearRows(_stage_button->object());
  std::set<const Stage*> listed;
  // The insert stands last, so `listed` holds just the stages that got a row. A stage that comes
  // up twice is refused the second time, and the order of `stages` is kept.
  for (const Stage* stage : stages)
    if (stage && stage->_dungeon_id >= kFirstFieldId && listed.insert(stage).second)
      AddRow(*_stage_button).Init(*stage, leave);
  _nowhere->SetActive(listed.empty());
  // Scrolling comes after the rows are added, because ScrollTo lays out the content as it is at
  // that moment.
  Lobby::ScrollTo(*_list, 1);
}

void UIPanel_ItemDropStage::OnBtnClose(bool isSound) {
  if (isSound) PlayButtonSound();
  Hide();
}

Task<bool> UIPanel_ItemDropStage::HideByBackButton() {
  OnBtnClose(false);
  co_return true;
}

void UIPanel_ItemDropStage::OnBtnMine() {
  PlayButtonSound();
  RegionManager::Instance() ? GuideTo(kMineId) : Tell(1241 /* You can do this only in the village. */);
}
