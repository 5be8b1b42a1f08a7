#pragma once
#include <pugixml.hpp>

#include "engine/core/SceneObject.h"
#include "engine/ui/Theme.h"

namespace engine {

class RectTransform;

// One XML file, with the place of everything in it.
struct XmlFile {
  std::string name, text;
  pugi::xml_document document;

  // None, and a log line, if it is not well formed.
  static std::shared_ptr<const XmlFile> Parse(std::string name, std::string text);
  static std::shared_ptr<const XmlFile> Load(const std::string& path);
  void Report(pugi::xml_node where, const std::string& what) const;
};

// An element and the file in which it stands.
struct XmlElement {
  std::shared_ptr<const XmlFile> file;
  pugi::xml_node node;

  std::vector<XmlElement> Children() const;
  void Report(const std::string& what) const { file->Report(node, what); }
};

struct XmlAttribute {
  std::string name, value;
  XmlElement from;
};
using XmlAttributes = std::vector<XmlAttribute>;

struct Theme::Definitions {
  std::map<std::string, std::string, std::less<>> values;
  std::map<std::string, XmlElement, std::less<>> styles, widgets;
};

// Turns the XML of one layout into objects.
class LayoutReader final : private FieldSource {
 public:
  explicit LayoutReader(const Theme& theme) : _theme(theme) {}
  using Variables = std::map<std::string, std::string, std::less<>>;
  void Read(const XmlElement& element, SceneObject& root, const Variables& variables = {});

 private:
  // What the names in an element mean: the parameters of the widget in whose definition it stands, and the
  // element that uses the widget, whose children take the place of <Content/>.
  struct Scope {
    Variables variables{};
    const XmlElement* user = nullptr;
    const Scope* outer = nullptr;  // of the user
  };

  const XmlElement* FindWidget(std::string_view name) const;
  void Build(const XmlElement& element, SceneObject& object, const Scope& scope, const XmlAttributes& overrides);
  void BuildElement(const XmlElement& element, SceneObject& object, const Scope& scope, const XmlAttributes& overrides);
  void BuildWidget(const XmlElement& definition, const XmlElement& user, SceneObject& object, const Scope& scope,
                   XmlAttributes attributes);
  void BuildChildren(const XmlElement& element, SceneObject& object, const Scope& scope);
  void BuildChild(const XmlElement& element, SceneObject& parent, const Scope& scope);

  XmlAttributes Read(const XmlElement& element, const Scope& scope) const;
  std::string Resolve(std::string_view text, const Scope& scope, const XmlElement& from) const;
  void SetUpObject(SceneObject& object, XmlAttributes& attributes) const;
  void SetUpRect(RectTransform& rect, XmlAttributes& attributes) const;
  template <class T, class F>
  void With(XmlAttributes& attributes, std::string_view name, F use) const;
  void AddComponents(SceneObject& object, const XmlAttribute& names) const;

  void Apply(SceneObject& object, const XmlAttribute& attribute);
  bool ParseInto(const Field& field, const std::string& text) const;
  void PointByName(SceneObject& object, const XmlElement& layout);
  SceneObject* Node(std::string_view path) const override;

  const Theme& _theme;
  std::map<std::string, XmlElement, std::less<>> _own_widgets;
  std::vector<std::pair<SceneObject*, XmlAttribute>> _settings;  // read once all objects are there
  int _depth = 0, _elements = 0;
  bool _has_given_up = false;
  SceneObject* _root = nullptr;
  SceneObject* _current = nullptr;  // whose fields are read
  std::set<const void*> _set;       // the fields that the layout speaks of
};

}  // namespace engine
