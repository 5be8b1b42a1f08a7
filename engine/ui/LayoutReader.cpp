/*
 * Turns the XML of a layout into scene objects in three passes. The first unfolds elements,
 * widgets, styles, conditions and repeats into a tree, sets up each object's own attributes and
 * puts the remaining ones aside. The second parses those into the fields of the components, which
 * has to wait until the tree stands, because a value may name a node elsewhere in it. The last
 * points references that no attribute spoke of at nodes of the same name. A bad value or an
 * unknown name is logged with its file and line, and the reading goes on.
 */
#include "engine/ui/LayoutReader.h"

#include <fstream>
#include <sstream>

#include "engine/core/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectTransform.h"

namespace engine {

// ---- XmlFile ----

static std::string LineOf(const std::string& text, ptrdiff_t offset) {
  const auto end = text.begin() + std::clamp(offset, ptrdiff_t{0}, static_cast<ptrdiff_t>(text.size()));
  return std::to_string(1 + std::count(text.begin(), end, '\n'));
}

static constexpr int kDeepest = 100;           // elements within each other
// The depth alone does not hold back growth: where each element holds two more, 17 levels come to
// 2^17 - 1 = 131,071 elements, far from the depth of 100 but past this limit.
static constexpr int kMostElements = 100'000;  // of one layout, its widgets unfolded

// The text is kept beside the document because pugixml gives places as offsets, and LineOf needs
// the text to count the lines up to them. load_buffer parses a copy of its own and leaves this one
// as it was.
std::shared_ptr<const XmlFile> XmlFile::Parse(std::string name, std::string text) {
  auto file = std::make_shared<XmlFile>();
  file->name = std::move(name);
  file->text = std::move(text);
  const auto result = file->document.load_buffer(file->text.data(), file->text.size());
  if (result) return file;
  LogError("layout", file->name + ":" + LineOf(file->text, result.offset) + ": " + result.description());
  return nullptr;
}

std::shared_ptr<const XmlFile> XmlFile::Load(const std::string& path) {
  // Binary, so that no line ends are translated and the text is the file byte for byte.
  std::ifstream file(path, std::ios::binary);
  if (!file) {
    LogError("layout", path + " cannot be read");
    return nullptr;
  }
  std::ostringstream text;
  text << file.rdbuf();
  return Parse(path, text.str());
}

void XmlFile::Report(pugi::xml_node where, const std::string& what) const {
  LogError("layout", name + ":" + LineOf(text, where.offset_debug()) + ": " + what);
}

// Text and comments between the elements are passed over. Each child shares ownership of the file,
// so its node stays valid as long as the child is kept.
std::vector<XmlElement> XmlElement::Children() const {
  std::vector<XmlElement> children;
  for (const pugi::xml_node child : node.children())
    if (child.type() == pugi::node_element) children.push_back({file, child});
  return children;
}

// ---- Objects ----

// <widget name="Row" ...> in a layout: for that layout alone.
static bool IsDefinition(const XmlElement& element) { return element.node.name() == std::string_view("widget"); }

// The layout's own widgets are searched first, so one of them hides a theme widget of the same
// name. Null means that the tag is no widget.
const XmlElement* LayoutReader::FindWidget(std::string_view name) const {
  for (const auto* widgets : {&_own_widgets, &_theme.definitions().widgets})
    if (const auto widget = widgets->find(name); widget != widgets->end()) return &widget->second;
  return nullptr;
}

// The definitions are gathered before anything is built, so a widget may be used above the place
// where it is defined. Only those directly below the element count, and of two with the same name
// the later stays. The root comes from the caller and takes the attributes of the element itself.
void LayoutReader::Read(const XmlElement& element, SceneObject& root, const Variables& variables) {
  _root = &root;
  for (const XmlElement& child : element.Children())
    if (IsDefinition(child)) _own_widgets[child.node.attribute("name").value()] = child;
  Build(element, root, {.variables = variables}, {});
  for (const auto& [object, attribute] : _settings) Apply(*object, attribute);
  // Has to follow Apply, which fills _set: a field missing there could be pointed elsewhere and
  // lose what the layout gave it.
  PointByName(root, element);
}

// What can't be shown is at least seen.
static void ShowAsBroken(SceneObject& object) {
  object.AddComponent<Image>().color = Color::Hex(0xE8475B, 0.6f);
  RectTransform& rect = RectTransform::Need(object);
  // Without a size the colour could not be seen, so an object narrower or lower than 1 gets 80 by
  // 40.
  if (rect.Width() < 1 || rect.Height() < 1) rect.SetSize({80, 40});
}

// Keeps each name unique in the list. The later value replaces the earlier one together with its
// `from`, so an error is reported where the winning value stands.
static void Put(XmlAttributes& attributes, XmlAttribute attribute) {
  const auto same =
      std::find_if(attributes.begin(), attributes.end(), [&](const auto& a) { return a.name == attribute.name; });
  if (same == attributes.end()) {
    attributes.push_back(std::move(attribute));
  } else {
    *same = std::move(attribute);
  }
}

static std::optional<XmlAttribute> Take(XmlAttributes& attributes, std::string_view name) {
  const auto found = std::find_if(attributes.begin(), attributes.end(), [&](const auto& a) { return a.name == name; });
  if (found == attributes.end()) return std::nullopt;
  // Moved out before the erase, after which `found` refers to it no longer.
  auto attribute = std::move(*found);
  attributes.erase(found);
  return attribute;
}

void LayoutReader::Build(const XmlElement& element, SceneObject& object, const Scope& scope,
                         const XmlAttributes& overrides) {
  // Once a limit is met, the calls still to come from open branches return here, so the error is
  // logged a single time.
  if (_has_given_up) return;
  // Depths 0 to 99 are built and the next is refused, which is where a widget that holds itself
  // ends.
  _has_given_up = _depth >= kDeepest || ++_elements > kMostElements;
  if (_has_given_up)
    return element.Report("<" + std::string(element.node.name()) + "> is made of itself, or of too much");
  ++_depth;
  BuildElement(element, object, scope, overrides);
  --_depth;
}

void LayoutReader::BuildElement(const XmlElement& element, SceneObject& object, const Scope& scope,
                                const XmlAttributes& overrides) {
  // Overrides come from the use of a widget and win over what its body says. Widgets are looked up
  // before component classes, so a widget called like a class takes its place.
  XmlAttributes attributes = Read(element, scope);
  for (const XmlAttribute& attribute : overrides) Put(attributes, attribute);
  const std::string tag = element.node.name();
  if (const XmlElement* widget = FindWidget(tag))
    return BuildWidget(*widget, element, object, scope, std::move(attributes));
  object.name = tag;
  // What stands in the world has no rectangle: an <Object> and all below it, up to the next <Canvas>.
  const bool is_in_world = tag == "Object" || (&object != _root && !RectTransform::Of(*object.Parent()));
  // The rectangle comes before the components, which may ask for it as soon as they are enabled,
  // and before the children, which go by whether their parent has one.
  if (!is_in_world || tag == "Canvas") RectTransform::Need(object);
  if (tag != "Node" && tag != "Object") AddComponents(object, {"", tag, element});
  SetUpObject(object, attributes);
  // What SetUpObject has not taken off the list is meant for fields and waits for Apply.
  for (XmlAttribute& attribute : attributes) _settings.emplace_back(&object, std::move(attribute));
  BuildChildren(element, object, scope);
}

// The attributes of the definition, except `name`, are its parameters, with their defaults as
// values. If Row is defined with label="?" and used with label="A" size="10,20", then {label}
// stands for "A" in the body, while size, being no parameter, is handed on and replaces the size
// of the body's element.
void LayoutReader::BuildWidget(const XmlElement& definition, const XmlElement& user, SceneObject& object,
                               const Scope& scope, XmlAttributes attributes) {
  const auto body = definition.Children();
  if (body.size() != 1) return definition.Report("a widget has exactly one element in it");
  // The scope only points at its user and at the scope around that, which belong to the callers.
  // It must not outlive the Build below.
  Scope inner{.user = &user, .outer = &scope};
  for (const pugi::xml_attribute parameter : definition.node.attributes()) {
    const std::string name = parameter.name();
    if (name == "name") continue;
    const auto given = Take(attributes, name);
    // A given value was already resolved where the widget is used. A default is resolved without
    // variables, so it can use theme values but not other parameters.
    inner.variables[name] = given ? given->value : Resolve(parameter.value(), {}, definition);
  }
  const bool is_named =
      std::any_of(attributes.begin(), attributes.end(), [](const XmlAttribute& a) { return a.name == "name"; });
  // Without a name from the user the object is called like the widget, not like the element in its
  // body, so that paths can find a Row as "Row".
  if (!is_named) attributes.push_back({"name", user.node.name(), user});
  Build(body.front(), object, inner, attributes);

  const auto is_content = [](const pugi::xml_node& node) { return node.name() == std::string_view("Content"); };
  // With no Content in the definition, the user's children are added after the widget's own. They
  // are built in `scope`, not in `inner`, so they do not see the widget's parameters.
  if (!definition.node.find_node(is_content)) BuildChildren(user, object, scope);
}

void LayoutReader::BuildChildren(const XmlElement& element, SceneObject& object, const Scope& scope) {
  for (const XmlElement& child : element.Children()) {
    if (IsDefinition(child)) continue;
    if (child.node.name() != std::string_view("Content")) {
      BuildChild(child, object, scope);
    } else if (scope.user) {
      // The children are read in the scope where the user stands. A Content among them therefore
      // belongs to the widget one step further out, which lets widgets pass their content on to
      // others. Outside a widget there is no user and a Content adds nothing.
      BuildChildren(*scope.user, object, *scope.outer);
    }
  }
}

void LayoutReader::BuildChild(const XmlElement& element, SceneObject& parent, const Scope& scope) {
  // Decided before an object is added, so a dropped element leaves none behind. Without an `if`
  // the text is "true"; one that resolves to nothing, such as {icon} with an empty icon, drops the
  // element. With a repeat this is settled once for all turns.
  const std::string condition = Resolve(element.node.attribute("if").as_string("true"), scope, element);
  const bool is_negated = condition.starts_with('!'), is_empty = condition.size() == (is_negated ? 1 : 0);
  if ((is_empty || condition == "false") != is_negated) return;
  const pugi::xml_attribute repeat = element.node.attribute("repeat");
  if (!repeat) return Build(element, parent.AddChild(""), scope, {});
  int32_t count = 0;
  // A negative count passes and builds nothing, as 0 does.
  if (!FieldTraits<int32_t>::Parse(count, Resolve(repeat.value(), scope, element), *this) || count > 1000) {
    return element.Report("repeat is not a number up to 1000");
  }
  // Stopping once Build has given up keeps the remaining turns from adding empty children.
  for (int32_t i = 0; i < count && !_has_given_up; ++i) {
    // A fresh copy for each turn, so a repeat further out keeps its own index. For repeat="3" the
    // index runs 0, 1, 2 and the number 1, 2, 3.
    Scope numbered = scope;
    numbered.variables["index"] = std::to_string(i);
    numbered.variables["number"] = std::to_string(i + 1);
    Build(element, parent.AddChild(""), numbered, {});
  }
}

// ---- XmlAttributes ----

static std::vector<std::string> WordsOf(std::string_view text) {
  std::vector<std::string> words;
  // After the last word `end` is npos, from where the next search finds nothing and ends the loop.
  // Blanks in a row give no empty words.
  for (size_t begin = 0, end = 0; (begin = text.find_first_not_of(" \t\n", end)) != text.npos;) {
    end = text.find_first_of(" \t\n", begin);
    words.emplace_back(text.substr(begin, end - begin));
  }
  return words;
}

XmlAttributes LayoutReader::Read(const XmlElement& element, const Scope& scope) const {
  XmlAttributes attributes;
  attributes.reserve(8);
  // Styles go in first, in the order in which they are named, and the element's own attributes
  // after them. Through Put a later style wins over an earlier one, and the element over its
  // styles.
  for (const std::string& name : WordsOf(Resolve(element.node.attribute("style").value(), scope, element))) {
    const auto style = _theme.definitions().styles.find(name);
    if (style == _theme.definitions().styles.end()) {
      element.Report("no style \"" + name + "\"");
      continue;
    }
    // A style is read like an element and may name further styles. Its scope is empty, so {name}
    // stays as written while theme values work.
    for (XmlAttribute& attribute : Read(style->second, {})) Put(attributes, std::move(attribute));
  }
  for (const pugi::xml_attribute attribute : element.node.attributes()) {
    const std::string_view name = attribute.name();
    // These steer the building and are used up there; passed on, they would be taken for fields.
    if (name == "style" || name == "if" || name == "repeat") continue;
    Put(attributes, {attribute.name(), Resolve(attribute.value(), scope, element), element});
  }
  return attributes;
}

static bool IsNameLetter(char letter) {
  // isalnum is undefined for negative values, which the bytes of UTF-8 text have where char is
  // signed.
  return std::isalnum(static_cast<unsigned char>(letter)) || letter == '-' || letter == '_';
}

// Replaces {name} by a variable and $name by a theme value. With index 2 and number 3, "{index} of
// {number}" gives "2 of 3". What is put in is not searched again here. An unknown {name} is copied
// as plain text without a report, an unknown $name is reported and copied.
std::string LayoutReader::Resolve(std::string_view text, const Scope& scope, const XmlElement& from) const {
  std::string result;
  for (size_t at = 0; at < text.size();) {
    size_t end = at + 1;
    while (end < text.size() && IsNameLetter(text[end])) ++end;
    // The name runs on as long as there are name letters, so "$gap-2" asks for "gap-2". A digit
    // right after the $ makes it plain text, as in "$5".
    const std::string_view name = text.substr(at + 1, end - at - 1);
    if (text[at] == '{' && end < text.size() && text[end] == '}') {
      if (const auto variable = scope.variables.find(name); variable != scope.variables.end()) {
        result += variable->second;
        at = end + 1;
        continue;
      }
    } else if (text[at] == '$' && !name.empty() && !std::isdigit(static_cast<unsigned char>(name[0]))) {
      if (const std::string* value = _theme.Value(name)) {
        result += *value;
        at = end;
        continue;
      }
      from.Report("the theme has no value \"" + std::string(name) + "\"");
    }
    result += text[at++];
  }
  return result;
}

// ---- The object's own attributes ----

namespace {

// The point or stretch that a name stands for, as the lower left and the upper right anchor.
std::optional<std::pair<Vec2, Vec2>> ParseAnchor(std::string_view text) {
  // Heights count upwards. "fill-top" runs from (0, 1) to (1, 1): the whole width, at the upper
  // edge.
  static const std::map<std::string_view, std::pair<Vec2, Vec2>> names{
      {"center", {{0.5f, 0.5f}, {0.5f, 0.5f}}}, {"left", {{0, 0.5f}, {0, 0.5f}}},
      {"right", {{1, 0.5f}, {1, 0.5f}}},        {"top", {{0.5f, 1}, {0.5f, 1}}},
      {"bottom", {{0.5f, 0}, {0.5f, 0}}},       {"top-left", {{0, 1}, {0, 1}}},
      {"top-right", {{1, 1}, {1, 1}}},          {"bottom-left", {{0, 0}, {0, 0}}},
      {"bottom-right", {{1, 0}, {1, 0}}},       {"fill", {{0, 0}, {1, 1}}},
      {"fill-top", {{0, 1}, {1, 1}}},           {"fill-middle", {{0, 0.5f}, {1, 0.5f}}},
      {"fill-bottom", {{0, 0}, {1, 0}}},        {"fill-left", {{0, 0}, {0, 1}}},
      {"fill-center", {{0.5f, 0}, {0.5f, 1}}},  {"fill-right", {{1, 0}, {1, 1}}}};
  if (const auto name = names.find(text); name != names.end()) return name->second;
  Sides numbers;  // left, bottom, right, top in this order
  if (std::count(text.begin(), text.end(), ',') != 3 || !ParseField(numbers, text)) return std::nullopt;
  // Sides only holds the four numbers here: its `top` serves as the height of the lower left
  // anchor and its `bottom` as that of the upper right one.
  return std::pair(Vec2{numbers.left, numbers.top}, Vec2{numbers.right, numbers.bottom});
}

}  // namespace

// Hands the value of an attribute to `use`, which answers whether it made sense, and takes it off the list.
template <class T, class F>
void LayoutReader::With(XmlAttributes& attributes, std::string_view name, F use) const {
  // Taken off even if it proves bad: left in the list, it would go on to Apply as a field.
  const auto attribute = Take(attributes, name);
  if (!attribute) return;
  T value{};
  if (FieldTraits<T>::Parse(value, attribute->value, *this) && use(value)) return;
  attribute->from.Report("\"" + attribute->value + "\" is no " + std::string(name));
}

void LayoutReader::SetUpRect(RectTransform& rect, XmlAttributes& attributes) const {
  With<std::string>(attributes, "anchor", [&](const std::string& text) {
    const auto anchor = ParseAnchor(text);
    if (!anchor) return false;
    rect.SetAnchors(anchor->first, anchor->second);
    // The pivot follows the anchors: "top-right" gives (1, 1), "fill" gives (0.5, 0.5). A pivot of
    // its own is read next and wins, whatever the order in the XML.
    rect.SetPivot((anchor->first + anchor->second) / 2);
    return true;
  });
  With<Vec2>(attributes, "pivot", [&](Vec2 pivot) { return rect.SetPivot(pivot), true; });
  With<Vec2>(attributes, "size", [&](Vec2 size) { return rect.SetExtent(size), true; });
  With<Sides>(attributes, "margin", [&](const Sides& margin) { return rect.SetMargin(margin), true; });
  // A step from the position that the settings above have left, so it has to come last.
  With<Vec2>(attributes, "pos",
             [&](Vec2 step) { return rect.SetAnchoredPosition(rect.AnchoredPosition() + step), true; });
}

void LayoutReader::SetUpObject(SceneObject& object, XmlAttributes& attributes) const {
  With<std::string>(attributes, "name", [&](const std::string& name) { return object.name = name, true; });
  With<std::string>(attributes, "tag", [&](const std::string& tag) { return object.tag = tag, true; });
  With<int32_t>(attributes, "layer", [&](int32_t layer) { return object.layer = layer, true; });
  With<bool>(attributes, "active", [&](bool active) { return object.SetActive(active), true; });
  With<Vec2>(attributes, "scale", [&](Vec2 scale) { return object.SetLocalScale({scale, 1}), true; });
  With<float>(attributes, "angle", [&](float degrees) { return object.SetLocalRotation(degrees), true; });
  if (RectTransform* rect = RectTransform::Of(object)) {
    SetUpRect(*rect, attributes);
  } else {
    // Without a rectangle `pos` has three parts and replaces the position, where SetUpRect would
    // add two to it.
    With<Vec3>(attributes, "pos", [&](Vec3 position) { return object.SetLocalPosition(position), true; });
  }
  if (const auto components = Take(attributes, "with")) AddComponents(object, *components);
  // "Button.click" asks for a Button where there is none yet.
  for (const XmlAttribute& attribute : attributes) {
    const size_t point = attribute.name.find('.');
    if (point == std::string::npos) continue;
    const ClassInfo* info = FindComponentClass(attribute.name.substr(0, point));
    const auto& there = object.Components();
    // An unknown class gives a null `info`, which matches no component, so AddComponents gets the
    // name and reports it. What an earlier attribute has added counts as there: two attributes for
    // Button share one.
    const bool is_there = std::any_of(there.begin(), there.end(), [&](const auto& c) { return &c->Class() == info; });
    if (!is_there) AddComponents(object, {"", attribute.name.substr(0, point), attribute.from});
  }
}

void LayoutReader::AddComponents(SceneObject& object, const XmlAttribute& names) const {
  // An unknown name marks the object as broken, and the names after it still get their turn.
  for (const std::string& name : WordsOf(names.value)) {
    if (const ClassInfo* info = FindComponentClass(name)) {
      object.AddComponent(*info);
    } else {
      names.from.Report("neither a widget nor a component class is called \"" + name + "\"");
      ShowAsBroken(object);
    }
  }
}

// ---- Fields ----

void LayoutReader::Apply(SceneObject& object, const XmlAttribute& attribute) {
  // Node starts its search here while the value is parsed.
  _current = &object;
  const size_t point = attribute.name.find('.');
  const std::string field_name = point == std::string::npos ? attribute.name : attribute.name.substr(point + 1);
  const ClassInfo* wanted = point == std::string::npos ? nullptr : FindComponentClass(attribute.name.substr(0, point));
  for (const auto& component : object.Components()) {
    // With a class in front, the component must be of exactly that class. A plain name goes to the
    // first component with such a field, RectTransform left out.
    const bool is_asked = wanted ? &component->Class() == wanted : &component->Class() != &ClassOf<RectTransform>();
    if (!is_asked) continue;
    FieldList fields;
    component->ListFields(fields);
    const Field* field = fields.Find(field_name);
    if (!field) continue;
    // Noted before the parsing, so PointByName also leaves a field alone whose value did not fit
    // or was empty on purpose.
    _set.insert(field->address);
    if (!ParseInto(*field, attribute.value)) {
      attribute.from.Report("\"" + attribute.value + "\" does not fit " + attribute.name);
    }
    return;
  }
  attribute.from.Report("\"" + object.name + "\" has no field " + attribute.name);
}

bool LayoutReader::ParseInto(const Field& field, const std::string& text) const {
  if (field.parse(field.address, text, *this)) return true;
  // "Tabs/*" stands for all children of Tabs.
  if (!text.ends_with("/*")) return false;
  const std::string path = text.substr(0, text.size() - 2);
  const SceneObject* parent = Node(path);
  if (!parent) return false;
  std::string all;
  for (size_t i = 0; i < parent->ChildCount(); ++i) all += (i ? "|" : "") + path + "/#" + std::to_string(i);
  return field.parse(field.address, all, *this);
}

// Points the references of which the layout does not speak at the nodes that are called like them.
void LayoutReader::PointByName(SceneObject& object, const XmlElement& layout) {
  _current = &object;
  for (const auto& component : object.Components()) {
    FieldList fields;
    component->ListFields(fields);
    for (const Field& field : fields) {
      if (field.finds == Field::Finds::Nothing || _set.contains(field.address)) continue;
      const std::string name(field.name);
      if (object.FindDeep(name)) {
        if (ParseInto(field, field.finds == Field::Finds::Children ? name + "/*" : name)) continue;
        layout.Report("what is on the node \"" + name + "\" does not fit the field of that name");
      } else if (name.starts_with('_')) {  // a screen's own: say _name="" if it may be missing
        layout.Report("nothing in \"" + object.name + "\" is called " + name);
      }
    }
  }
  // Comes after the object's own fields, because each call moves _current.
  for (const auto& child : object.Children()) PointByName(*child, layout);
}

// The object at the end of a path below `from`; "#2" is the third child whatever its name.
static SceneObject* Follow(SceneObject* from, std::string_view path) {
  // Each turn cuts one name and its slash off the front; the last name has no slash, hence the
  // min. A null `from` is allowed, a step that finds nothing ends the walk, and an empty path
  // gives `from` itself.
  while (from && !path.empty()) {
    const std::string_view name = path.substr(0, path.find('/'));
    path.remove_prefix(std::min(name.size() + 1, path.size()));
    int64_t index = 0;
    // If no number follows the #, the whole is looked up as a name.
    if (name.starts_with('#') && ParseField(index, name.substr(1)) && index >= 0) {
      from = from->Child(static_cast<size_t>(index));
    } else {
      from = from->Find(name);
    }
  }
  return from;
}

// The nearest one: below the object that is read, or below the next one around it.
SceneObject* LayoutReader::Node(std::string_view path) const {
  if (path == ".") return _current;
  const std::string_view first = path.substr(0, path.find('/'));
  const std::string_view rest = path.substr(std::min(first.size() + 1, path.size()));
  // At each level a path that begins directly below wins over one whose first name lies deeper.
  // The search then moves out by one parent, up to the root of the layout and not past it, so two
  // widgets with equal names inside each find their own.
  for (SceneObject* at = _current; at; at = at == _root ? nullptr : at->Parent()) {
    if (SceneObject* found = Follow(at, path)) return found;
    if (SceneObject* found = Follow(at->FindDeep(first), rest)) return found;
  }
  // Last of all the path may begin with the name of the root itself.
  return _root->name == first ? Follow(_root, rest) : nullptr;
}

}  // namespace engine
