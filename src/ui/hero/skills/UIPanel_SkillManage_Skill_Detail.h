#pragma once
#include "ui/framework/UIPanel_Base.h"
#include "ui/hero/skills/SkillViews.h"
#include "ui/hero/skills/UISkillManage_SkillQuickSlot.h"

class SkillInfo;

// What a skill costs and does in the hands of the hero as it is now. Layouts have it as the widget <SkillSheet>.
class UISkillSheet final : public Component {
 public:
  // Only blows and spells tell their range, unless `always_with_range`.
  void Show(const SkillInfo& skill, bool always_with_range);

  FIELDS(Component, _icon, _name, _rangeType, _mana, _coolTime, _desc)

 private:
  Ref<Image> _icon;
  Ref<Text> _name, _rangeType, _mana, _coolTime, _desc;
};

// One skill, above the hero's skill buttons. Here it is put on a button, and skills are moved or taken off.
class UIPanel_SkillManage_Skill_Detail final : public UIPanel_Base, public ObserverSystem::Listener {
 public:
  // Fills it, after Show.
  void Init(SkillSlotPointer slot);
  void Show() override;
  void Hide() override;
  Task<bool> HideByBackButton() override;
  void OnBtnClose(bool isSound = true);

  // Lights all buttons, for the player to choose one; or puts them out again.
  void OnBtnEquip();
  void OnBtnDisable();
  void OnBtnDropStage();
  void OnBtnUnEquip();
  void OnBtn_CloseSkillResetWindow();

  // ---- For the tutorials. Show resets both. ----

  void pIsBackButton(bool closes) { _isBackButton = closes; }
  void pOnBtnEquip(std::function<void()> onBtnEquip) { _onBtnEquip = std::move(onBtnEquip); }
  bool _isBackButton = true;
  std::function<void()> _onBtnEquip;
  Ref<Button> _btnEquip;
  std::vector<Ref<UISkillManage_SkillQuickSlot>> _uiSlots;

  void OnEvent(const ObserverSystem::Msg::Base&) override;
  FIELDS(UIPanel_Base, _detail, _btnEquip, _btnGet, _btnDisable, _detail_reset, _detail_reset_sheet, _dragIconParent,
         _uiSlots)

 private:
  void BindQuickSlots();
  void PutOutFocus();
  void ShowDetail(const SkillInfo& skill);
  void ShowDetailReset(const SkillInfo& skill);
  void UpdateEquipButton();
  bool IsUnlearned() const;
  void OnBtnSlot(UISkillManage_SkillQuickSlot& button);
  void OnSlotStartDrag(UISkillManage_SkillQuickSlot&) { PutOutFocus(); }

  Ref<UISkillSheet> _detail, _detail_reset_sheet;
  Ref<SceneObject> _btnGet, _btnDisable, _dragIconParent;
  Ref<SceneObject> _detail_reset;  // the window about the skill on a button
  SkillSlotPointer _slot_set;      // what the popup is about
  SkillSlotPointer _slot_reset;    // what that window is about
};
