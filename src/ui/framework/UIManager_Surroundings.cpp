// What stands around the screens: the dark behind them, and the bar above with what there is to pay with. Each panel
// says in its layout what it wants; whenever panels come or go, the frontmost one that wants something gets it.
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/hud/UIPanel_HudTop.h"

// Both move a panel only if it is on the other side.
static void PutBefore(SceneObject& panel, const SceneObject& other) {
  const size_t place = other.SiblingIndex();
  if (panel.SiblingIndex() < place) panel.SetSiblingIndex(place);
}
static void PutBehind(SceneObject& panel, const SceneObject& other) {
  const size_t place = other.SiblingIndex();
  if (panel.SiblingIndex() > place) panel.SetSiblingIndex(place);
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
  UIPanel_Base* panel = Registered(type);
  if (panel && is_wanted && !panel->IsOpen()) PanelSort(*panel);  // it may have been raised for another screen
  return panel;
}

static bool WantsDark(const UIPanel_Base& panel) { return panel.pHasDim(); }
static bool WantsBar(const UIPanel_Base& panel) { return panel.TopBar() != ETopBar::AsBelow; }

void UIManager::ArrangeSurroundings() {
  const UIPanel_Base* lit = FrontmostWhich(WantsDark);
  UIPanel_Base* dim = Surrounding(EUIPanelType::Panel_Dim, lit);
  if (dim && dim->IsOpen() != (lit != nullptr)) lit ? dim->Show() : dim->Hide();
  if (dim && lit) {  // the dark lies over the next screen
    const UIPanel_Base* next = FrontmostWhich([place = lit->object().SiblingIndex()](const UIPanel_Base& panel) {
      return !panel.IsBackdrop() && panel.object().SiblingIndex() < place;
    });
    if (next) PutBefore(dim->object(), next->object());
    PutBehind(dim->object(), lit->object());
  }

  const UIPanel_Base* screen = FrontmostWhich(WantsBar);
  const ETopBar form = screen ? screen->TopBar() : ETopBar::None;
  auto* bar = dynamic_cast<UIPanel_HudTop*>(Surrounding(EUIPanelType::Panel_HUDTop, form != ETopBar::None));
  if (!bar) return;
  bar->Show(form);
  if (form == ETopBar::None) return;
  // Screens of higher types leave room for it, and lie in front.
  if (screen->PanelType() < bar->PanelType()) PutBefore(bar->object(), screen->object());
  if (dim && lit) PutBefore(bar->object(), dim->object());
}
