// What is on screen, in which order, and where.
#include "app/assets/ResourceManager.h"
#include "core/ScriptExtensions.h"
#include "engine/core/Log.h"
#include "engine/ui/Ui.h"
#include "engine/window/Input.h"
#include "game/hero/overhead/UIChatMessage.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/framework/UITextSupporter.h"

// Tells from the loaded panels which are visible, collects what lies under the pointer, and moves
// objects within their canvases. The panel queries walk _panels in the order of types and differ
// in what counts as visible: the panel's own IsShow, or the active flag of its object, partly with
// the demand that it hangs directly under the manager's object. Only the placing by name may load
// a panel, the HUD, and so can end after its call has returned.
UIPanel_Base* UIManager::GetShowingPanel(EUIPanelType panelType) const { return Registered(panelType); }

bool UIManager::IsShowingPanel(EUIPanelType type) const {
  const UIPanel_Base* panel = Registered(type);
  return panel && panel->IsShow();
}

// Looks at the whole chain above the child, not at the child's own flag. Without a child or a
// parent the answer is true.
bool UIManager::IsShowParent(const SceneObject* child) {
  const SceneObject* parent = child ? child->Parent() : nullptr;
  return !parent || parent->IsActiveInScene();
}

// Whether a panel is loaded, active, and on the panels' own canvas.
static bool IsOpenOn(const SceneObject& canvas, const Ref<UIPanel_Base>& panel) {
  // The test of the parent leaves out panels up to Panel_HUD, which LoadPanel puts on the HUD's
  // canvas.
  return panel && panel->object().IsActive() && panel->object().Parent() == &canvas;
}

std::vector<EUIPanelType> UIManager::ShowingFullScreens() const {
  std::vector<EUIPanelType> showing;
  for (const auto& [type, panel] : _panels)
    if (panel && panel->Kind() == EPanelKind::Screen && IsShowingPanel(type)) showing.push_back(type);
  return showing;
}

bool UIManager::IsShowNpcMenu() const {
  return std::any_of(_panels.begin(), _panels.end(), [](const auto& entry) {
    return entry.second && entry.second->IsNpcMenu() && entry.second->object().IsActive();
  });
}

bool UIManager::IsShowingTutorialPanel() const {
  return std::ranges::any_of(
      _panels, [this](const auto& entry) { return IsOpenOn(object(), entry.second) && entry.second->IsLesson(); });
}

// The first match in the map has the lowest type. Sibling order is not looked at, so raising a
// panel with BringToFront does not change the answer.
UIPanel_Base* UIManager::GetShowingTopPanel() const {
  for (const auto& [type, panel] : _panels)
    if (IsOpenOn(object(), panel) && !panel->IsBackdrop()) return panel.get();
  return nullptr;
}

// ---- Pointer ----

std::vector<SceneObject*> UIManager::RayCast() const {
  const engine::Ui& ui = engine().Get<engine::Ui>();
  const Vec2 pointer = engine().Get<engine::Input>().PointerPosition();
  std::vector<SceneObject*> hits;
  // The canvases are listed from front to back, which gives the result its order; those that are
  // missing between scenes are skipped.
  for (const SceneObject* canvas : {GO(), HUDRoot(), HUD()}) {
    if (!canvas) continue;
    for (SceneObject* hit : ui.HitAll(pointer, canvas->GetComponent<Canvas>())) hits.push_back(hit);
  }
  return hits;
}

// Hits on the HUD and on what is pinned to the world count as well, not just panels.
bool UIManager::IsOverUI() const { return !RayCast().empty(); }

// ---- Order and places ----

void UIManager::SetAsLastSibling(SceneObject& object) {
  object.SetLastSibling();
  // Raising A in [A, B, letter box] first gives [B, letter box, A]; this step makes it [B, A,
  // letter box].
  if (_panelLetterBox && object.Parent()) _panelLetterBox->SetLastSibling();
}

void UIManager::SetAsFirstSibling(SceneObject& object) {
  object.SetSiblingIndex(0);
  if (_panelLetterBox && object.Parent()) _panelLetterBox->SetLastSibling();
}

Job<> UIManager::SetPositionToHudObject(Ref<SceneObject> object, std::string obj_name) {
  return Start(CoSetPositionToHudObject(object, std::move(obj_name)));
}

Task<> UIManager::CoSetPositionToHudObject(Ref<SceneObject> object, std::string obj_name) {
  const PanelRef hud = co_await GetPanel(EUIPanelType::Panel_HUD);
  // Tested after the wait, because the object may have been destroyed while the HUD was loading.
  if (!hud || !object) co_return;
  if (const SceneObject* found = ScriptExtensions::FindObject(hud->object(), obj_name, true)) {
    object->SetPosition(found->Position());
  } else {
    engine::LogError("ui", "Cannot find obj in PANEL_HUD, name = " + obj_name);
  }
}

void UIManager::HideAllMonolog() {
  if (!HUDRoot()) return;
  for (const UIChatMessage* bubble : HUDRoot()->GetComponentsInChildren<UIChatMessage>(true)) {
    // Stopped before the bubble is hidden, so that no tween goes on working on a hidden object.
    KillTweensOn(bubble->object());
    bubble->object().SetActive(false);
  }
}

void UIManager::ClearHUDROOT() {
  // Runs backwards, so a child that leaves the list does not shift those still to come. With no
  // root the count is 0 and the loop does not start.
  for (size_t i = HUDRoot() ? HUDRoot()->ChildCount() : 0; i-- > 0;) {
    SceneObject* child = HUDRoot()->Child(i);
    // The curtain of the inGame fades is a child of the same root and must outlast the clearing,
    // or a fade would lose its image halfway.
    const bool is_fade_screen = _fadePanel_2 && child == &_fadePanel_2->object();
    if (!is_fade_screen) ResourceManager::Instance().DespawnGbj(child);
  }
}

void UIManager::OnChangedLanguage() {
  for (const SceneObject* canvas : {HUDRoot(), HUD(), GO()}) {
    if (!canvas) continue;
    for (UITextSupporter* text : canvas->GetComponentsInChildren<UITextSupporter>(true)) text->Refresh();
  }
}
