/*
 * Helpers for three jobs: reading values from text, filling plain properties from a Value, and
 * placing, finding or fitting scene objects. Number parsers fall back to 0 where the text cannot
 * be read, while Assign reports a mismatch by returning false and leaves the property as it was.
 */
#include "core/ScriptExtensions.h"

#include "engine/graphics/Texture.h"
#include "engine/ui/Image.h"
#include "engine/value/Numbers.h"
#include "engine/value/Unicode.h"

using engine::Image;
using engine::Keep;
using engine::RectTransform;
using engine::SceneObject;
using engine::Value;
using engine::Vec2;

namespace ScriptExtensions {

int32_t AsInt(std::string_view text) { return engine::ParseInt32(text).value_or(0); }
int64_t AsInt64(std::string_view text) { return engine::ParseInt64(text).value_or(0); }

float AsFloat(std::string_view text) {
  // Commas are dropped only before the first point or exponent: "1,234.5" is read as 1234.5, while
  // a comma after the point stays in the text.
  const size_t whole = std::min(text.find_first_of(".eE"), text.size());
  const std::string plain = engine::ReplaceAll(text.substr(0, whole), ",", "").append(text.substr(whole));
  const double number = engine::ParseDouble(plain).value_or(0);
  // A number beyond the range of float gives 0, and so does NaN, since it fails the comparison.
  return std::abs(number) <= std::numeric_limits<float>::max() ? static_cast<float>(number) : 0;
}

bool AsBoolean(std::string_view text) { return engine::LowerCase(engine::Trim(text)) == "true"; }

std::optional<engine::DateTime> AsDateTime(std::string_view text) {
  // Empty text counts as a valid default date; an empty result is left to text that does not
  // parse.
  return text.empty() ? engine::DateTime() : engine::DateTime::Parse(text);
}

// ---- Plain objects ----

namespace {
// A null pointer means that the value holds another type.
template <class T>
bool Take(T& property, const T* value) {
  if (value) property = *value;
  return value;
}
}  // namespace

bool Assign(bool& property, const Value& value) { return Take(property, value.Bool()); }
bool Assign(int64_t& property, const Value& value) { return Take(property, value.Int()); }
bool Assign(std::string& property, const Value& value) { return Take(property, value.Text()); }

bool Assign(int32_t& property, const Value& value) {
  // Refuses a number such as 3000000000 instead of letting the cast wrap it.
  if (!value.Int() || !std::in_range<int32_t>(*value.Int())) return false;
  property = static_cast<int32_t>(*value.Int());
  return true;
}

bool Assign(float& property, const Value& value) {
  if (!value.Number()) return false;
  property = static_cast<float>(*value.Number());
  return true;
}

// ---- Scene objects and UI rectangles ----

void ResetTransform(SceneObject& t) {
  t.SetLocalPosition({});
  t.SetLocalAngles({});
  t.SetLocalScale({1, 1, 1});
}

void ResetTransformUnder(SceneObject& t, SceneObject* parent) { t.SetParent(parent, Keep::Nothing); }

void ResetRectTransform(RectTransform& t) {
  ResetTransform(t.object());
  const RectTransform* parent = t.ParentRect();
  if (!parent) return;
  // The point between the anchors from which the position is measured. With both anchors at 0, a
  // pivot of 0.5 and a parent 200 wide, the position becomes 100, and the rectangle covers its
  // parent exactly.
  const Vec2 anchor = t.AnchorMin() + (t.AnchorMax() - t.AnchorMin()) * t.Pivot();
  t.SetSize(parent->Size());
  t.SetAnchoredPosition((t.Pivot() - anchor) * parent->Size());
}

void ResetRectTransformUnder(RectTransform& t, RectTransform& parent) {
  t.object().SetParent(&parent.object(), Keep::Nothing);
  ResetRectTransform(t);
}

void CopyTransform(SceneObject& t, SceneObject& other) {
  // Read first, because the next call replaces it. The stay under the other object takes over its
  // placement, which the way back then keeps in world terms.
  SceneObject* const parent = t.Parent();
  t.SetParent(&other, Keep::Nothing);
  t.SetParent(parent, Keep::WorldPlacement);
}

// The pointers own nothing and are good only while the children exist.
std::vector<SceneObject*> GetTopLevelChildren(const SceneObject& go) {
  std::vector<SceneObject*> children;
  for (const auto& child : go.Children()) children.push_back(child.get());
  return children;
}

// Searches depth first, beginning with the parent itself, so a match deep under the first child
// wins over the second child.
SceneObject* FindObject(SceneObject& parent, std::string_view name, bool ignore_case) {
  if (ignore_case ? engine::LowerCase(parent.name) == engine::LowerCase(name) : parent.name == name) return &parent;
  for (const auto& child : parent.Children())
    if (SceneObject* found = FindObject(*child, name, ignore_case)) return found;
  return nullptr;
}

namespace {
// Keeps the proportions: 200 by 100 at height 50 becomes 100 wide. A source without height leaves
// the rectangle alone, as the ratio would divide by zero.
void Fit(RectTransform& rect, Vec2 size, float height) {
  if (size.y > 0) rect.SetSize({size.x * height / size.y, height});
}
}  // namespace

void FitHeight(Image& t, float height) { Fit(t.rect(), t.NativeSize(), height); }
void FitHeight(engine::RawImage& t, float height) {
  if (!t.texture) return;
  Fit(t.rect(), {static_cast<float>(t.texture->Width()), static_cast<float>(t.texture->Height())}, height);
}

void SetShader_UIFastDefault(SceneObject& t) {
  for (Image* image : t.GetComponentsInChildren<Image>(true)) image->effects = {};
}

}  // namespace ScriptExtensions
