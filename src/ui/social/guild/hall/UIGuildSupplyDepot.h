#pragma once
#include "data/lookups/Guild.h"
#include "engine/value/Value.h"
#include "ui/framework/parts/UI_Exploit.h"
#include "ui/social/guild/GuildView.h"

// One of the depot's boxes at length: marks are put into it here, and a share is taken out.
class UIGuildSupplyDepot_Popup final : public UI_Exploit {
 public:
  // `box` is the key of its item. `finish` runs when the server has answered.
  void SelectBox(int32_t box, std::function<void()> finish);
  void SetState(SupplyState shown) { state = shown; }
  void Refresh() override;

  void OnClick_Comfirm();
  void OnClick_Exploit() override;
  void OnClick_GetItem();

  FIELDS(UI_Exploit, boxName, boxDesc, currentGuildPoint, textRemainTime, boxImage, btnComfirm, popupName, uiExploit,
         popupText)

 private:
  void InitializingUI();
  void SettingState();
  void CalculationPoint();
  void GiveWhatFits();
  void FinishTaking(bool is_taken, const engine::ValueMap* result, const std::string& refusal);
  void ClosePopup() { object().SetActive(false); }

  Ref<Text> boxName, boxDesc, currentGuildPoint, textRemainTime, popupName;
  Ref<Image> boxImage;
  Ref<SceneObject> btnComfirm, uiExploit, popupText;
  int32_t selectBox = -1;
  SupplyState state = SupplyState::Locked;
};

// A box on its shelf.
class UIGuildSupplyDepot_Item final : public Component {
 public:
  // Takes the key of a box's item; any other leaves it the box that it is.
  void InitializingSupplyBox(int32_t box);
  void Refresh();
  void OnClick_Popup();

  void OnCreated() override;
  FIELDS(Component, selectBox, textItemName, textInfo, textRemainTime, boxImage, exploitPanel)

 private:
  int32_t selectBox = -1;
  Ref<Text> textItemName, textInfo, textRemainTime;
  Ref<Image> boxImage;
  Ref<UIGuildSupplyDepot_Popup> exploitPanel;
  SupplyState state = SupplyState::Locked;
};

// Nine boxes that the members fill together. While one is full and open, each of them may take a share.
class UIGuildSupplyDepot final : public GuildView {
 public:
  // Loads the depot, then shows it.
  void Refresh();
  // Shows how the boxes stand by the records that are there.
  void SettingItem();

  void OnCreated() override;
  FIELDS(GuildView, supplydepotItem, tipText, Supplydepot_Title_1, Supplydepot_Title_2, Supplydepot_Title_3, panelTip,
         panelDim_5, panelDim_10)

 private:
  std::vector<Ref<UIGuildSupplyDepot_Item>> supplydepotItem;
  Ref<Text> tipText, Supplydepot_Title_1, Supplydepot_Title_2, Supplydepot_Title_3;
  Ref<SceneObject> panelTip;                 // for the first visit
  Ref<SceneObject> panelDim_5, panelDim_10;  // cover the shelves until the guild has that level
};
