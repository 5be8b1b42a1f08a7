#pragma once
#include "core/Handler.h"
#include "tables/Skill.h"
#include "ui/framework/Widgets.h"

class SkillManager;
class SkillSlot;

using SkillSlotPointer = std::shared_ptr<SkillSlot>;
using SkillSlots = std::vector<SkillSlotPointer>;

// None in a scene without the hero.
SkillManager* PlayedSkills();
SkillSlots LearnedSkills();
// The row of a slot's skill, of level 0 while it is not learned; none for an empty slot.
const Table_Skill_Base::Values* RowOfSkill(const SkillSlotPointer& slot);
// Writes a skill's name and draws its icon, in grey while it is not learned.
void ShowSkillFace(const Table_Skill_Base::Values& skill, Image& icon, Text& name);

// ---- One skill ----

// A skill's icon and name, with a mark while it stands on one of the hero's buttons.
class UISkillEntry : public Component, public ObserverSystem::Listener {
 public:
  void Init(SkillSlotPointer slot);
  virtual void Refresh();
  const SkillSlotPointer& pSlot() const { return _slot; }

  void OnEnabled() override { ObserverSystem::Handler::RegListner(this, EType::OnChangedSkillQuick); }
  void OnDisabled() override { ObserverSystem::Handler::RemoveListner(this); }
  void OnEvent(const ObserverSystem::Msg::Base&) override { Refresh(); }
  FIELDS(Component, _icon, _name, _equip)

 protected:
  void OpenDetail();

  SkillSlotPointer _slot;

 private:
  Ref<Image> _icon;
  Ref<Text> _name;
  Ref<SceneObject> _equip;
};

// A skill in the list, which also tells what it does and what it needs.
class UISkillManage_SkillSlot final : public UISkillEntry {
 public:
  void Refresh() override;
  void OnBtnDetail();

  FIELDS(UISkillEntry, _desc_short, _lock, lockText, NeedSkillBookText)

 private:
  Ref<Text> _desc_short, lockText;
  Ref<SceneObject> _lock, NeedSkillBookText;
};

// A skill in the grid; only a learned one answers a tap.
class UISkillManager_SkillSlotGrid final : public UISkillEntry {
 public:
  void OnBtnDetail();
};

// A row of the grid.
class UISkillManager_GridItems final : public Component {
 public:
  void AllHide();
  void Show(size_t index, SkillSlotPointer slot);

  FIELDS(Component, _items)

 private:
  std::vector<Ref<UISkillManager_SkillSlotGrid>> _items;
};

// ---- All of them ----

// Rows of skills between two spacers. While it is shown it follows what the hero learns.
class UISkillView : public Component, public ObserverSystem::Listener {
 public:
  // Gives it the skills that are not learned yet.
  void Init(SkillSlots unlearned) { _playerSkillBaseList = std::move(unlearned); }
  void Show();
  void Hide();
  engine::Vec3 GetSlotPosition(int32_t skillKey) const;
  void LockScroll(bool isLock) { _listView->locked = isLock; }

  void OnEvent(const ObserverSystem::Msg::Base&) override { _listView->SetCount(Gather(), false); }
  FIELDS(Component, _listView)

 protected:
  // Picks those to show from all skills, among which the learned ones come first.
  virtual SkillSlots Choose(SkillSlots all) const { return all; }
  virtual int32_t CountRows() const = 0;
  virtual SceneObject* MakeRow(ListView& list, int32_t row) = 0;

  SkillSlots _shown;

 private:
  // Looks the skills up anew, and tells how many rows they need with the spacers.
  int32_t Gather();
  SceneObject* OnGetItemByIndex(ListView& list, int32_t index);

  Ref<ListView> _listView;
  SkillSlots _playerSkillBaseList;
};

// The ten skills of the hero's class, in a fixed order, and after them whatever else it has or could learn.
class UISkillManager_ListView final : public UISkillView {
  SkillSlots Choose(SkillSlots all) const override;
  int32_t CountRows() const override { return static_cast<int32_t>(_shown.size()); }
  SceneObject* MakeRow(ListView& list, int32_t row) override;
};

// Every skill, several to a row.
class UISkillManager_GridView final : public UISkillView {
 public:
  FIELDS(UISkillView, _gridCellCount)

 private:
  int32_t CountRows() const override;
  SceneObject* MakeRow(ListView& list, int32_t row) override;

  int32_t _gridCellCount = 4;
};
