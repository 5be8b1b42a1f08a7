// Loading, showing and destroying panels.
#include "app/assets/ResourceManager.h"
#include "core/EnumName.h"
#include "engine/core/Log.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/hud/UIPanel_Log.h"

// Creates panels from their prefabs, shows, hides and destroys them, and keeps them ordered by
// kind and type. LoadPanel makes a panel hidden, enters it in _panels and sorts it in; showing,
// hiding and destroying a single panel go through GetPanel first and so load one that is missing.
// An entry of the map can be empty, as Surrounding reserves one before its load, or can lead to a
// destroyed object; this lookup gives null for both. The loops over all panels walk a map of their
// own, since what they call may change _panels.
UIPanel_Base* UIManager::Registered(EUIPanelType panelType) const {
  const auto found = _panels.find(panelType);
  UIPanel_Base* panel = found == _panels.end() ? nullptr : found->second.get();
  return panel && !panel->object().IsDestroyed() ? panel : nullptr;
}

Job<Ref<UIPanel_Base>> UIManager::GetPanel(EUIPanelType panelType, bool sort) {
  return Start(LoadPanel(panelType, sort));
}

Task<UIManager::PanelRef> UIManager::LoadPanel(EUIPanelType panelType, bool sort) {
  const SceneObject* layout = nullptr;
  // Other code runs during this wait, so the map is asked again below; otherwise two callers at
  // once would each make the panel.
  if (!Registered(panelType)) layout = co_await engine().Get<AssetRefContainer_UIPanel>().TryGetPrefab(panelType);
  // Somebody else may have loaded it in the meantime.
  if (UIPanel_Base* panel = Registered(panelType)) {
    if (sort) PanelSort(*panel);
    co_return panel;
  }
  // Types up to and including Panel_HUD belong on the HUD's canvas, higher ones under the manager.
  // Between scenes there is no HUD, and the load ends with none.
  SceneObject* parent = panelType <= EUIPanelType::Panel_HUD ? HUD() : &object();
  if (!layout || !parent) co_return nullptr;

  SceneObject& made = ResourceManager::Instance().InstantiatePrefab(*layout, parent);
  auto* panel = made.GetComponent<UIPanel_Base>();
  if (!panel) {
    engine::LogError("ui", "Cannot find panel " + EnumName(panelType));
    made.Destroy();
    co_return nullptr;
  }
  // Set before PanelSort, which compares types.
  panel->_uipanel_type = panelType;
  // Assigned rather than inserted, because an empty or outdated entry may be there already.
  _panels[panelType] = panel;
  // A new panel is sorted whatever `sort` says; the flag matters only for one that was there
  // before.
  PanelSort(*panel);
  made.SetActive(false);
  co_return panel;
}

Job<> UIManager::ShowPanel(EUIPanelType panelType, bool use_show_process, bool resort) {
  return Start(CoShowPanel(panelType, use_show_process, resort));
}

Task<> UIManager::CoShowPanel(EUIPanelType panelType, bool use_show_process, bool resort) {
  // Any sorting is done in here, before the panel becomes visible.
  const PanelRef panel = co_await GetPanel(panelType, resort);
  if (!panel) {
    engine::LogError("ui", "ShowPanel Error, Can not find panel = " + EnumName(panelType));
  } else if (use_show_process) {
    panel->Show();
  } else {
    panel->object().SetActive(true);
  }
  if (panel && panelType == EUIPanelType::Panel_HUD) UIPanel_Log::UpdateCanvas();
}

Job<> UIManager::HidePanel(EUIPanelType panelType, bool use_hide_process, bool resort) {
  return Start(CoHidePanel(panelType, use_hide_process, resort));
}

static void HideOne(UIPanel_Base& panel, bool use_hide_process) {
  if (use_hide_process) {
    panel.Hide();
  } else {
    panel.object().SetActive(false);
  }
}

Task<> UIManager::CoHidePanel(EUIPanelType panelType, bool use_hide_process, bool resort) {
  const PanelRef panel = co_await GetPanel(panelType);
  if (!panel) co_return;
  HideOne(*panel, use_hide_process);
  // Tested again, as hiding may have taken the panel away.
  if (resort && panel) PanelSort(*panel);
}

Job<> UIManager::DestroyPanel(EUIPanelType panelType) { return Start(CoDestroyPanel(panelType)); }

Task<> UIManager::CoDestroyPanel(EUIPanelType panelType) {
  const PanelRef panel = co_await GetPanel(panelType);
  // Taken out of the map before the object goes, so nobody finds a panel that is being destroyed.
  // This also clears an empty entry, after which Surrounding can ask for the panel anew.
  _panels.erase(panelType);
  if (panel) panel->object().Destroy();
}

void UIManager::DestroyAll() {
  // The map is emptied first, so whatever runs during the destruction finds no panels. The two
  // that stay leave the map as well: their objects live on, but Registered no longer knows them.
  for (const auto& [type, panel] : std::exchange(_panels, {})) {
    const bool stays = type == EUIPanelType::Panel_Loading || type == EUIPanelType::Panel_LetterBox;
    if (panel && !stays) panel->object().Destroy();
  }
  DestroyHud();
}

void UIManager::HideAllPanel(bool include_hud, bool use_hide_process) {
  using enum EUIPanelType;
  for (const auto& [type, panel] : std::map(_panels)) {
    if (!panel || (type == Panel_HUD && !include_hud)) continue;
    // These stay up whatever the arguments say.
    if (type == Panel_Loading || type == Panel_PlayerProperty || type == Panel_SmartTutorial || type == Panel_Cheater ||
        type == Panel_LetterBox || type == Panel_AskEscape)
      continue;
    HideOne(*panel, use_hide_process);
  }
}

// What covers what: first by kind, then by type. All talks share one place, behind whatever they open.
static auto PlaceInOrder(const UIPanel_Base& panel) {
  const EUIPanelType type = panel.PanelType();
  // Kinds below Screen count as Screen. A talk with a type above NpcMenu is treated as NpcMenu, so
  // two such talks compare equal and PanelSort leaves their order alone.
  return std::pair(std::max(panel.Kind(), EPanelKind::Screen),
                   panel.IsNpcMenu() ? std::min(type, EUIPanelType::NpcMenu) : type);
}

// Looks from the back for the first sibling that belongs in front of this panel and puts the panel
// right behind it. Siblings that are no panels are passed over, and equal places do not count. If
// none is found the panel stays where it is.
void UIManager::PanelSort(UIPanel_Base& panel) {
  const SceneObject* parent = panel.object().Parent();
  if (!parent) return;
  const size_t own = panel.object().SiblingIndex();
  for (size_t i = 0; i < parent->ChildCount(); ++i) {
    const auto* other = parent->Child(i)->GetComponent<UIPanel_Base>();
    if (!other || other == &panel || PlaceInOrder(*other) <= PlaceInOrder(panel)) continue;
    // Taking the panel out moves the later siblings down by one. From 1 with the other at 4, index
    // 3 is right behind it; from 5 with the other at 2, index 2 pushes the other to 3.
    return panel.object().SetSiblingIndex(own < i ? i - 1 : i);
  }
}
