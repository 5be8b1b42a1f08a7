#pragma once
#include "ui/hero/skills/SkillViews.h"

// The tab of skills: those that the hero has learned and those that it could, as a list or as a grid.
class UISkillManage_Skills final : public Component {
 public:
  // Always opens as the list.
  void Show();
  void Hide();
  // Brings the skills that are not learned yet up to date.
  void Refresh();
  void OnBtnGridView();
  void OnBtnDefaultView();

  engine::Vec3 GetSlotPosition(int32_t skillKey) const { return ShownView().GetSlotPosition(skillKey); }
  void LockScroll(bool isLock) { ShownView().LockScroll(isLock); }

  FIELDS(Component, verticalScrollView, gridView)

 private:
  UISkillView& ShownView() const;
  void ChooseView(bool is_grid);

  Ref<UISkillManager_ListView> verticalScrollView;
  Ref<UISkillManager_GridView> gridView;
  std::optional<SkillSlots> _playerSkillBaseList;  // not learned yet; none before the first Show
  bool _setSkillGridView = false;
};
