#pragma once
#include "data/lookups/Reinforce.h"
#include "ui/crafting/bench/CostTile.h"
#include "ui/crafting/smithy/PieceCard.h"

// The card of a step to the next level: the values that the piece will have, how much of them the step adds, and the gold
// and scrolls that it takes.
class StepCard : public PieceCard {
 public:
  // Also runs the action that it was shown with.
  void OnBtnClose(bool isSound = true) override;

  Ref<UIPanel_EquipUpgrade_Popup_Success> _popupSuccess;

  FIELDS(PieceCard, _popupSuccess, _text_upgrade_level, _cost_gold, _cost_scroll)

 protected:
  bool Prepare() override;
  void UpdateItemProperty() override;
  void UpdateMainStat() override;
  void UpdateOptions() override;
  void UpdateNeedItem() override;
  int32_t BusyText() const override { return 1102 /* Wait for the smith to finish! */; }
  int32_t VestedText() const override;

  // Shows the chance of the step, and gives the text of its levels.
  virtual std::string DescribeStep() = 0;
  virtual int32_t CraftedOptionsTitle() const = 0;
  // Answers true, and tells the player, if the step cannot be paid for.
  bool RefuseWithoutMeans(bool takes_gold) const;
  // Gives the piece as it is, safe from what the reply does to its record.
  std::shared_ptr<EquipInfo> KeepPiece() const;

  std::function<void()> callback;
  const ReinforceStep* _reinforceTableInfo = nullptr;
  int32_t _nextLevel = 0;
  std::optional<int64_t> _needGold;  // both are none where the tables name no price
  std::optional<ItemCount> _needReinforceScroll;

 private:
  const EquipInfo& AfterWork() const override { return *_after; }
  bool IsAtTop() const { return _equipInfo->_reinforce >= _nextLevel; }
  std::shared_ptr<EquipInfo> AfterStep() const;
  void AddOptions(int32_t title, std::vector<EquipOption> EquipInfo::*list);

  std::shared_ptr<EquipInfo> _after;  // the piece as it will be
  Ref<Text> _text_upgrade_level;
  Ref<CostTile> _cost_gold, _cost_scroll;
};

// The card of reinforcing.
class UIEquipUpgrade_Detail final : public StepCard {
 public:
  // `on_close` runs when the card closes.
  void Show(int32_t inven_id, int32_t equip_id, int32_t protect_inven_id, std::function<void()> on_close);
  void OnBtnUpgrade();

  Ref<SceneObject> _go_alert_need_gold, _go_alert_need_stone;  // lessons point at them

  FIELDS(StepCard, _popupFailed, _text_risk, _go_alert_need_gold, _go_alert_need_stone)

 private:
  std::string DescribeStep() override;
  int32_t CraftedOptionsTitle() const override { return 3200 /* Made with */; }
  // Tells whether the piece shatters if this step fails.
  bool IsAtRisk() const;
  Task<> CoUpgrade();

  Ref<UIPanel_EquipUpgrade_Popup_Failed> _popupFailed;
  Ref<Text> _text_risk;
  int32_t _protect_inven_id = -1;
};

// The step that a piece would take next; at the top, the one that has led there. None, with a line in the log, where the
// table lacks it.
const ReinforceStep* StepOf(const EquipInfo& equip);
// The chance of a step for the hero being played, in millionths.
int32_t PlayedChanceOf(const ReinforceStep& step);
// Tells whether it is one of the pieces for practice, which no smith improves.
bool IsPracticeGear(int32_t itemKey);
inline constexpr int32_t kHighestReinforce = 15;
