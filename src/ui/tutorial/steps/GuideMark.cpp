/*
 * Ties tutorial marks to the things they point at. GuideMark looks its path up among the active
 * objects late in each frame, then shows and moves itself, and aims its finger last, at the
 * rectangle that results. GuidePointer holds no target: its caller passes a world position on
 * every call.
 */
#include "ui/tutorial/steps/GuideMark.h"

#include "app/camera/CameraManager.h"
#include "core/EnumName.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"
#include "ui/hud/UIPanel_HUD.h"
#include "ui/tutorial/TutorialButtonGuideWindow.h"

REGISTER_COMPONENT(GuideMark);
REGISTER_COMPONENT(GuidePointer);

// ---- GuideMark ----

// A panel is called like its type.
static bool IsCalled(const SceneObject& object, std::string_view name) {
  if (!name.starts_with("Panel_")) return object.name == name;
  const auto* panel = object.GetComponent<UIPanel_Base>();
  return panel && EnumName(panel->PanelType()) == name;
}

// Goes depth first, and an inactive object ends its whole branch. The names need not be direct
// parents: in "Panel_QuestLog/Close", Close may lie at any depth below the panel.
static RectTransform* FindShownBelow(const SceneObject& object, std::string_view path) {
  if (!object.IsActive()) return nullptr;
  const size_t slash = path.find('/');
  if (IsCalled(object, path.substr(0, slash))) {
    if (slash == path.npos) return RectTransform::Of(object);
    path.remove_prefix(slash + 1);
  }
  for (const auto& child : object.Children())
    if (RectTransform* found = FindShownBelow(*child, path)) return found;
  return nullptr;
}

RectTransform* GuideMark::FindOnScreen(std::string_view paths) {
  const size_t bar = paths.find('|');
  for (const SceneObject* canvas : {UIManager::GO(), UIManager::HUD()})
    if (RectTransform* found = canvas ? FindShownBelow(*canvas, paths.substr(0, bar)) : nullptr) return found;
  return bar == paths.npos ? nullptr : FindOnScreen(paths.substr(bar + 1));
}

void GuideMark::PlaceInHud() {
  constexpr std::string_view kInHud = "Panel_HUD/";
  if (at.starts_with(kInHud) && UIPanel_HUD::_Instance())
    UIManager::Instance()->SetPositionToHudObject(&object(), at.substr(kInHud.size()));
}

// Stays hidden until a late frame has looked for the widget, so that it is not seen at an old
// place.
void GuideMark::OnEnabled() {
  _shown->SetActive(false);
  PlaceInHud();
}

void GuideMark::OnLateFrame() {
  const RectTransform* widget = at.empty() ? nullptr : FindOnScreen(at);
  _shown->SetActive(widget || at.empty());
  if (widget) {
    const engine::Rect area = widget->ScreenRect();
    object().SetPosition(area.Center());
    // The area is in screen terms but the size in the object's own units, hence the inverse
    // matrix.
    if (fits) RectTransform::Of(object())->SetSize(object().ToWorldMatrix().Inverse().ApplyBox(area).Size());
  }
  if (_finger) AimFinger(*_finger, RectTransform::Of(object())->ScreenRect());
}

// ---- GuidePointer ----

GuidePointer::Side GuidePointer::Follow(Vec2 place, float margin) {
  // With a HUD 1000 wide, 0.9 across gives x = 400. In a parent 800 wide with a margin of 50 the
  // edge is 350: the side is Right, `_cursors` stops at 350 and `_down` goes to 400. The parent
  // must be at least two margins wide, or std::clamp gets its bounds reversed.
  const float across = CameraManager::Instance()->pMainCamera().WorldToViewport(place).x;
  const float x = (across - 0.5f) * UIManager::HUDRootRectTransform()->Width();
  const float edge = RectTransform::Of(*object().Parent())->Width() / 2 - margin;
  const Side side = x < -edge ? Side::Left : x > edge ? Side::Right : Side::None;
  ShowArrow(side);
  _cursors->SetAnchoredPosition({std::clamp(x, -edge, edge), _cursors->AnchoredPosition().y});
  _down->SetAnchoredPosition({x, _down->AnchoredPosition().y});
  return side;
}

void GuidePointer::ShowArrow(Side side) {
  _left->SetActive(side == Side::Left);
  _right->SetActive(side == Side::Right);
}
