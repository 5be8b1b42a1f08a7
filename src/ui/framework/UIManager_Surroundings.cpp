// What stands around the screens: the dark behind them, and the bar above with what there is to pay with. Each panel
// says in its layout what it wants; whenever panels come or go, the frontmost one that wants something gets it.
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/hud/UIPanel_HudTop.h"

static void PutBehind(SceneObject& panel, const SceneObject& other) {
  const size_t own = panel.SiblingIndex(), place = other.SiblingIndex();
  if (own + 1 != place) panel.SetSiblingIndex(own < place ? place - 1 : place);
}

static void PutBefore(SceneObject& panel, const SceneObject& other) {
  const size_t place = other.SiblingIndex();
  if (panel.SiblingIndex() < place) panel.SetSiblingIndex(place);
}

UIPanel_Base* UIManager::FrontmostWhich(const std::function<bool(const UIPanel_Base&)>& holds) const {
  for (size_t i = object().ChildCount(); i-- > 0;) {
    auto* panel = object().Child(i)->GetComponent<UIPanel_Base>();
    if (panel && panel->IsOpen() && holds(*panel)) return panel;
  }
  return nullptr;
}

void UIManager::BringToFront(UIPanel_Base& panel) {
  PanelSort(panel);
  const UIPanel_Base* screen = FrontmostWhich([&panel](const UIPanel_Base& other) {
    return &other != &panel && !other.IsBackdrop() && other.Kind() <= std::max(panel.Kind(), EPanelKind::Screen);
  });
  if (screen) PutBefore(panel.object(), screen->object());
}

// Loads it at the first wish; none while it is on its way.
UIPanel_Base* UIManager::Surrounding(EUIPanelType type, bool is_wanted) {
  if (is_wanted && _panels.try_emplace(type).second) GetPanel(type);
  return Registered(type);
}

void UIManager::ArrangeSurroundings() {
  const UIPanel_Base* lit = FrontmostWhich([](const UIPanel_Base& panel) { return panel.pHasDim(); });
  if (UIPanel_Base* dim = Surrounding(EUIPanelType::Panel_Dim, lit)) {
    if (dim->IsOpen() != (lit != nullptr)) lit ? dim->Show() : dim->Hide();
    if (lit) PutBehind(dim->object(), lit->object());
  }
  const UIPanel_Base* screen =
      FrontmostWhich([](const UIPanel_Base& panel) { return panel.TopBar() != ETopBar::AsBelow; });
  const ETopBar form = screen ? screen->TopBar() : ETopBar::None;
  if (auto* bar = dynamic_cast<UIPanel_HudTop*>(Surrounding(EUIPanelType::Panel_HUDTop, form != ETopBar::None))) {
    bar->Show(form);
    // Screens of higher types leave room for it.
    if (form != ETopBar::None && screen->PanelType() < bar->PanelType()) PutBefore(bar->object(), screen->object());
  }
}
