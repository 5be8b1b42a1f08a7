/*
 * Shows the skill on one quick button and turns finger events into a tap callback or a swap with
 * another button. A drag moves the icon itself to another parent, lights the button under the
 * finger, and swaps the two quick slots on release. Init has to run first, and it also ends a drag
 * that was cut short.
 */
#include "ui/hero/skills/UISkillManage_SkillQuickSlot.h"

#include "game/combat/skills/SkillManager.h"
#include "ui/hero/HeroScreens.h"
#include "ui/hero/skills/SkillViews.h"

using namespace HeroScreens;

REGISTER_COMPONENT(UISkillManage_SkillQuickSlot);

void UISkillManage_SkillQuickSlot::Init(std::shared_ptr<SkillQuick> quick, Callback onSelected, Callback onStartDrag,
                                        Ref<SceneObject> dragIconParent) {
  _quick = std::move(quick);
  _onSelected = std::move(onSelected);
  _onStartDrag = std::move(onStartDrag);
  _dragIconParent = dragIconParent;
  if (_isDrag) PutIconBack();  // the popup has closed under the finger
  SetFocus(false);
  Refresh();
}

void UISkillManage_SkillQuickSlot::Refresh() {
  const auto* skill = _quick ? RowOfSkill(_quick->_linkedSlot) : nullptr;
  // The icon is hidden if the button is empty, the skill has no row or the picture cannot be set.
  ShowPart(_icon, skill && SetIcon(*_icon, skill->_icon));
}

void UISkillManage_SkillQuickSlot::OnPointerClick(const engine::PointerEvent& event) {
  // `_was_dragged` outlives the drag, so the click that may follow a release is not taken for a
  // tap.
  if (event.id == 0 && !_was_dragged && _onSelected) _onSelected(*this);
}

void UISkillManage_SkillQuickSlot::OnDrag(const engine::PointerEvent& event) {
  constexpr float kLeastSquaredWay = 500;
  if (event.id != 0 || !_isDragable || !_quick || !_quick->Skill()) return;
  if (!_isDrag) {
    const Vec2 way = event.position - event.pressed_at;
    // Compares squared lengths, which saves a root. A move of (20, 10) gives exactly 500 and is
    // still a tap; (21, 10) gives 541 and starts the drag.
    if (way.x * way.x + way.y * way.y <= kLeastSquaredWay) return;
    _isDrag = _was_dragged = true;
    _icon->object().SetParent(_dragIconParent.get(), engine::Keep::LocalPlacement);
    if (_onStartDrag) _onStartDrag(*this);
  }
  _icon->object().SetPosition(event.position);
  // The old light goes out before the new one comes on, so a finger resting on the same button
  // leaves it lit.
  if (_overrapSlot) _overrapSlot->SetFocus(false);
  _overrapSlot = Raycast();
  if (_overrapSlot) _overrapSlot->SetFocus(true);
}

UISkillManage_SkillQuickSlot* UISkillManage_SkillQuickSlot::Raycast() {
  for (const SceneObject* hit : UIManager::Instance()->RayCast())
    if (auto* button = hit->GetComponent<UISkillManage_SkillQuickSlot>()) return button;
  return nullptr;
}

void UISkillManage_SkillQuickSlot::PutIconBack() {
  _isDrag = false;
  // The parent comes first, because the order among siblings and the anchored position are
  // relative to it.
  _icon->object().SetParent(&object(), engine::Keep::LocalPlacement);
  _icon->object().SetSiblingIndex(0);
  _icon->rect().SetAnchoredPosition({});
}

void UISkillManage_SkillQuickSlot::OnEndDrag(const engine::PointerEvent& event) {
  if (event.id != 0 || !_isDrag) return;
  PutIconBack();
  const Ref<UISkillManage_SkillQuickSlot> target = std::exchange(_overrapSlot, nullptr);
  if (!target) return;
  PlayButtonSound();
  target->SetFocus(false);
  // Dropping the icon on its own button changes nothing.
  if (target != this && PlayedSkills()) PlayedSkills()->SwapQuick(_quick, target->_quick);
  Refresh();
  target->Refresh();
}
