/*
 * Reads from the live scene what a player can see and touch. FindTarget and Tappables gather
 * active objects and hand each to Aim, which works out the point to touch and, in `lack`, what
 * keeps a finger from it; an empty `lack` means that it can be reached. Labels, OpenPanels and
 * Curtain tell of texts, panels and whatever shuts the player out. Apart from the table of classes
 * in HearsPresses nothing is remembered, so an answer holds for the moment of the call and must be
 * asked for again after a frame.
 */
#include "journey/Sight.h"

#include "core/EnumName.h"
#include "engine/core/BoxCollider.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/text/Markup.h"
#include "engine/text/TextRenderer.h"
#include "engine/ui/Ui.h"
#include "ui/framework/UIManager.h"
#include "ui/framework/UIPanel_Base.h"

using namespace engine;

namespace journey {
namespace {

Rect WholeScreen() {
  const Vec2 size = Engine::Current().Get<Screen>().Size();
  return {0, 0, size.x, size.y};
}

// The alphas of the groups above multiply: two of 0.2 give 0.04, which counts as faded out though
// neither does alone. A height scaled to 0 hides an object too.
bool IsFadedOut(const SceneObject& object) {
  float alpha = 1;
  for (const SceneObject* at = &object; at; at = at->Parent())
    if (const auto* group = at->GetComponent<CanvasGroup>()) alpha *= group->alpha;
  return alpha < 0.05f || object.Scale().y == 0;
}

// The view whose edge cuts this point of the object off.
ScrollView* ViewThatHides(const SceneObject& object, Vec2 point) {
  // Begins at the parent, so a view is not hidden by its own edge. With nested views the innermost
  // one that cuts the point off is returned.
  for (const SceneObject* at = object.Parent(); at; at = at->Parent())
    if (auto* view = at->GetComponent<ScrollView>(); view && !view->rect().Contains(point)) return view;
  return nullptr;
}

bool Shows(const Text& text) {
  // A text that is partly on the screen counts, but its middle must lie inside the scroll views
  // around it.
  const Rect area = text.rect().ScreenRect();
  return text.IsRunning() && !text.GetText().empty() && text.color.a > 0 && WholeScreen().Overlaps(area) &&
         !IsFadedOut(text.object()) && !ViewThatHides(text.object(), area.Center());
}

std::string Plain(const Text& text) {
  // Without markup and line breaks, a text can be written in one line of a script.
  std::string plain = ParseMarkup(text.GetText()).plain;
  std::ranges::replace(plain, '\n', ' ');
  return plain;
}

// The monkey asks this of every component before every tap, so the answer is kept for each class.
bool HearsPresses(const Component& component) {
  static std::unordered_map<const ClassInfo*, bool> classes;
  // Asked before the table, because it can differ between components of one class and from frame
  // to frame.
  if (!component.IsRunning()) return false;
  // A new class enters as false and is then tested once by the cast; later components of that
  // class find the answer here.
  const auto [known, is_new] = classes.try_emplace(&component.Class());
  if (is_new) known->second = dynamic_cast<const PressListener*>(&component) != nullptr;
  return known->second;
}

// Who hears of a press on this object: it or one above it.
Component* PressListenerOf(const SceneObject* object) {
  for (; object; object = object->Parent())
    for (const auto& component : object->Components())
      if (HearsPresses(*component)) return component.get();
  return nullptr;
}

// The middle of a widget, or of the box by which a thing of the world is touched.
std::optional<Vec2> MiddleOnScreen(const SceneObject& object) {
  if (const RectTransform* rect = RectTransform::Of(object)) return rect->ScreenRect().Center();
  // The box may belong to a child; then the place is worked out from that child and the offset of
  // its box.
  const auto* box = object.GetComponentInChildren<BoxCollider>();
  const SceneObject& boxed = box ? box->object() : object;
  // A camera with a target is passed over, as it does not draw straight to the screen. The first
  // other one that shows the object decides; if there is none, Aim says that it is off the screen.
  for (const Camera* camera : object.engine().FindAll<Camera>())
    if (camera->IsRunning() && !camera->target && camera->Shows(boxed))
      return camera->WorldToScreen(boxed.ToWorld(box ? box->offset : Vec2{}));
  return std::nullopt;
}

bool IsSwitchedOff(const Component* listener) {
  // The cast gives null for a missing listener and for one that is no Control; neither counts as
  // switched off.
  const auto* control = dynamic_cast<const Control*>(listener);
  return control && !control->IsInteractable();
}

// Why a press at this point would not get to the object; empty if it would.
std::string WhyNotPressed(const SceneObject& object, Vec2 point) {
  // Widgets are asked first, and things of the world only where no widget is hit.
  const SceneObject* hit = object.engine().Get<Ui>().Hit(point);
  if (!hit) hit = object.engine().Get<Screen>().Touched(point);
  if (!hit) return "takes no finger";
  const Component* listener = PressListenerOf(hit);
  // The press counts if it hits something below the object, or something whose listener is also
  // the object's, as when a label is named and its button is hit. The test for null keeps two
  // objects without listeners from passing as equal.
  if (!hit->IsBelow(object) && !(listener && listener == PressListenerOf(&object))) return "is covered by " + hit->name;
  return IsSwitchedOff(listener) ? "is switched off" : "";
}

Target Aim(SceneObject& object, bool to_press) {
  const std::optional<Vec2> point = MiddleOnScreen(object);
  // Without a point the target stands at zero, but one of the branches below then fills `lack`, so
  // that Reach does not return it.
  Target target{&object, point.value_or(Vec2{})};
  ScrollView* view = ViewThatHides(object, target.point);
  // The order matters. A control that is switched off is named as such before hidden_in is set, so
  // Reach does not scroll to something that could not be pressed anyway. WhyNotPressed comes last,
  // as it needs a point on the screen.
  if (IsFadedOut(object))
    target.lack = "is not to be seen";
  else if (view && to_press && IsSwitchedOff(PressListenerOf(&object)))
    target.lack = "is switched off";
  else if ((target.hidden_in = view))
    target.lack = "is scrolled out of sight";
  else if (!point || !WholeScreen().Contains(*point))
    target.lack = "is off the screen";
  else if (to_press)
    target.lack = WhyNotPressed(object, *point);
  return target;
}

bool IsCalled(const SceneObject& object, std::string_view name) {
  if (object.name == name) return true;
  // `Item*` fits Item, Item1 and ItemRow.
  if (name.ends_with('*') && object.name.starts_with(name.substr(0, name.size() - 1))) return true;
  if (const auto* panel = object.GetComponent<UIPanel_Base>()) return EnumName(panel->PanelType()) == name;
  const auto* text = object.GetComponent<Text>();
  return text && Plain(*text) == name;
}

// Whether it is called like the last name of the path, and objects above it like the others.
bool AnswersTo(const SceneObject& object, std::string_view path) {
  // The whole path is tried as one name first, so a label that itself holds a slash, such as
  // `1/2`, can be found.
  if (IsCalled(object, path)) return true;
  const size_t slash = path.rfind('/');
  if (slash == path.npos || !IsCalled(object, path.substr(slash + 1))) return false;
  // For `Shop/Row/Buy` the object must be called Buy and something above it must answer to
  // `Shop/Row`, which is taken apart in the same way. Other objects may lie between them.
  for (const SceneObject* above = object.Parent(); above; above = above->Parent())
    if (AnswersTo(*above, path.substr(0, slash))) return true;
  return false;
}

void Gather(SceneObject& object, const std::function<bool(const SceneObject&)>& fits, std::vector<SceneObject*>& all) {
  // An inactive object hides its whole branch. Parents come before their children, an order on
  // which the numbers in FindTarget depend.
  if (!object.IsActive()) return;
  if (fits(object)) all.push_back(&object);
  for (const auto& child : object.Children()) Gather(*child, fits, all);
}

std::vector<SceneObject*> ActiveObjects(const std::function<bool(const SceneObject&)>& fits) {
  std::vector<SceneObject*> all;
  // Lasting objects are listed ahead of those of the scene, so they are also counted first.
  Gather(Engine::Current().LastingRoot(), fits, all);
  Gather(Engine::Current().SceneRoot(), fits, all);
  return all;
}

std::string Listed(const std::string& title, const std::vector<std::string>& entries) {
  std::string line = title + ":";
  // Comparing addresses picks out the first entry even if a later one has the same text: `panels:
  // A | B`.
  for (const std::string& entry : entries) line += (&entry == &entries.front() ? " " : " | ") + entry;
  return line + "\n";
}

}  // namespace

std::vector<EUIPanelType> AllPanels() {
  std::vector<EUIPanelType> panels;
  const auto has_name = [](EUIPanelType panel) {
    // For a value without a name EnumName gives its number as text, which ends the loop below. The
    // values must therefore run on from 1 without a gap.
    return EnumName(panel) != std::to_string(static_cast<int32_t>(panel));
  };
  for (int32_t number = 1; has_name(EUIPanelType{number}); ++number) panels.push_back(EUIPanelType{number});
  return panels;
}

std::optional<EUIPanelType> PanelNamed(std::string_view name) {
  for (const EUIPanelType panel : AllPanels())
    if (EnumName(panel) == name) return panel;
  return std::nullopt;
}

std::vector<std::string> Labels() {
  std::vector<std::string> labels;
  for (const Text* text : Engine::Current().FindAll<Text>())
    if (Shows(*text)) labels.push_back(Plain(*text));
  // Texts in the world have no widget's rectangle, so Aim judges whether they show; to_press is
  // false because they need not take a finger.
  for (const TextRenderer* text : Engine::Current().FindAll<TextRenderer>())
    if (text->IsRunning() && Aim(text->object(), false).lack.empty()) labels.push_back(ParseMarkup(text->text).plain);
  return labels;
}

std::vector<std::string> OpenPanels() {
  std::vector<std::string> names;
  if (!UIManager::Instance()) return names;
  for (const UIPanel_Base* panel : UIManager::Instance()->GetShowingPanels<UIPanel_Base>())
    names.push_back(EnumName(panel->PanelType()));
  return names;
}

std::string Curtain() {
  const UIManager* panels = UIManager::Instance();
  // A message box waits for the player's answer, so he is not shut out, whatever else is showing.
  if (!panels || panels->IsShowingPanel(EUIPanelType::Panel_MessageBox)) return "";
  for (const auto type : {EUIPanelType::Panel_Wait, EUIPanelType::Panel_WaitGlobal, EUIPanelType::Panel_Loading})
    if (panels->IsShowingPanel(type)) return EnumName(type);
  for (const SceneObject* canvas : {UIManager::GO(), UIManager::HUDRoot()}) {
    const SceneObject* fade = canvas ? canvas->Find("FadePanel") : nullptr;
    // A fade that is still partly clear does not count; its alpha must be above 0.95.
    if (fade && fade->IsActive() && fade->GetComponent<Image>()->color.a > 0.95f) return "a black screen";
  }
  return "";
}

std::string DescribeScreen() {
  std::vector<std::string> tappables;
  for (const Target& target : Tappables()) {
    const auto* label = target.object->GetComponentInChildren<Text>();
    tappables.push_back(target.object->name + (label && Shows(*label) ? " \"" + Plain(*label) + "\"" : ""));
  }
  return Listed("scene", {Engine::Current().SceneName()}) + Listed("panels", OpenPanels()) +
         Listed("labels", Labels()) + Listed("to tap", tappables);
}

Target FindTarget(std::string_view name, bool to_press) {
  int skipped = 0;
  // `Buy#2` becomes the name Buy with one match to pass over. One digit is read, and a bare `#2`
  // is too short to be split.
  if (name.size() > 2 && name[name.size() - 2] == '#' && std::isdigit(static_cast<unsigned char>(name.back()))) {
    skipped = name.back() - '1';
    name.remove_suffix(2);
  }
  Target nearest{.lack = "does not show"};
  for (SceneObject* object : ActiveObjects([&](const SceneObject& each) { return AnswersTo(each, name); })) {
    const Target target = Aim(*object, to_press);
    // The count goes down only for matches that can be reached, so covered or hidden ones do not
    // use up a number.
    if (target.lack.empty() && skipped-- == 0) return target;
    // Without a match to return, the latest obstacle is reported, but one inside a scroll view is
    // kept once found, since Reach can scroll to it.
    if (!target.lack.empty() && !nearest.hidden_in) nearest = target;
  }
  nearest.lack = std::string(name) + " " + nearest.lack;
  return nearest;
}

std::vector<Target> Tappables() {
  // Looks at the object's own components and not at those above it, so a label inside a button is
  // not listed beside the button.
  const auto listens = [](const SceneObject& object) {
    return std::ranges::any_of(object.Components(), [](const auto& component) { return HearsPresses(*component); });
  };
  std::vector<Target> targets;
  for (SceneObject* object : ActiveObjects(listens))
    if (Target target = Aim(*object, true); target.lack.empty()) targets.push_back(target);
  return targets;
}

}  // namespace journey
