#pragma once
#include "engine/value/DateTime.h"
#include "engine/value/Value.h"

namespace engine {
class Image;
class RawImage;
class RectTransform;
class SceneObject;
}  // namespace engine

namespace ScriptExtensions {

// ---- Lenient readings of a value's text: what does not parse is 0 or false ----

int32_t AsInt(std::string_view text);
int64_t AsInt64(std::string_view text);
float AsFloat(std::string_view text);   // also takes 1,000.5
bool AsBoolean(std::string_view text);  // true for the word "true" in any case; 1 is false
// The empty text is the first of all dates; none for what is no date.
std::optional<engine::DateTime> AsDateTime(std::string_view text);

// ---- Plain objects as maps. Their classes list the properties: ----
//   void ListProperties(auto&& property) { property("name", name), property("level", level); }

// False when the value is of another kind, or too large.
bool Assign(bool& property, const engine::Value& value);
bool Assign(int32_t& property, const engine::Value& value);
bool Assign(int64_t& property, const engine::Value& value);
bool Assign(float& property, const engine::Value& value);
bool Assign(std::string& property, const engine::Value& value);

// The text of each property under its name.
template <class T>
engine::ValueMap AsDictionary(T object) {
  engine::ValueMap texts;
  object.ListProperties(
      [&](std::string_view name, const auto& property) { texts[name] = engine::Value(property).ToText(); });
  return texts;
}

// A new T with the values of `source`; none when one of them fits no property.
template <class T>
std::optional<T> ToObject(const engine::ValueMap& source) {
  T object;
  size_t assigned = 0;
  object.ListProperties([&](std::string_view name, auto& property) {
    const engine::Value* value = source.Find(name);
    if (value && Assign(property, *value)) ++assigned;
  });
  return assigned == source.size() ? std::optional<T>(std::move(object)) : std::nullopt;
}

// ---- Scene objects and UI rectangles ----

// To its parent's place, unturned, in its own size.
void ResetTransform(engine::SceneObject& t);
void ResetTransformUnder(engine::SceneObject& t, engine::SceneObject* parent);
// Covers its parent, whatever its anchors.
void ResetRectTransform(engine::RectTransform& t);
void ResetRectTransformUnder(engine::RectTransform& t, engine::RectTransform& parent);
// Takes over the place, turn and size of another object, and keeps its parent.
void CopyTransform(engine::SceneObject& t, engine::SceneObject& other);

std::vector<engine::SceneObject*> GetTopLevelChildren(const engine::SceneObject& go);
// The first of that name, from `parent` itself down, also inactive ones; none if there is none.
engine::SceneObject* FindObject(engine::SceneObject& parent, std::string_view name, bool ignore_case = false);

// As high as asked for, in the picture's own shape.
void FitHeight(engine::Image& t, float height);
void FitHeight(engine::RawImage& t, float height);
// Takes the effects off all images from here down: they are drawn in the fastest way.
void SetShader_UIFastDefault(engine::SceneObject& t);

}  // namespace ScriptExtensions
