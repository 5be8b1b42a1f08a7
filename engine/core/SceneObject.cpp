/*
 * Keeps scene nodes in a tree in which each parent owns its children and each child points back at
 * its parent. From the tree it derives whether components run and where things stand in the world.
 * A change takes a node out of one list, puts it into another, tells the parents' components and
 * then brings the running state below into line. World matrices are cached behind `_moved` and
 * worked out again when asked for. Destroyed nodes leave the tree first and are then handed to the
 * engine, while copies are completed outside the tree before they are linked into it.
 */
#include "engine/core/SceneObject.h"

#include "engine/core/Engine.h"
#include "engine/core/Log.h"

namespace engine {

SceneObject::SceneObject(Engine& engine, std::string name) : name(std::move(name)), _engine(&engine) {}
SceneObject::~SceneObject() = default;

// ---- The tree ----

SceneObject* SceneObject::Parent() const { return _parent && !_parent->_is_root ? _parent : nullptr; }

SceneObject& SceneObject::AddChild(std::string child_name) {
  _children.push_back(std::unique_ptr<SceneObject>(new SceneObject(*_engine, std::move(child_name))));
  SceneObject& child = *_children.back();
  child._parent = this;
  // Needs `_parent` from the line before, because the running state follows from the parent's.
  child.UpdateRunning();
  TellChildrenChanged();
  return child;
}

void SceneObject::TellChildrenChanged() {
  if (!_running) return;
  // Goes by index and reads the size afresh, since a hook may add components and so move the
  // vector's storage.
  for (size_t i = 0; i < _components.size(); ++i) _components[i]->OnChildrenChanged();
}

size_t SceneObject::SiblingIndex() const {
  // An object without a parent answers 0, just as a first child does.
  if (!_parent) return 0;
  const auto& siblings = _parent->_children;
  return static_cast<size_t>(
      std::find_if(siblings.begin(), siblings.end(), [&](const auto& s) { return s.get() == this; }) -
      siblings.begin());
}

void SceneObject::SetSiblingIndex(size_t index) {
  if (!_parent || _destroyed) return;
  SceneObject* parent = _parent;
  auto self = TakeOut();
  // The index counts in the list without this object: in A B C, moving A to 1 leaves B C and gives
  // B A C. SIZE_MAX is cut to the shortened size, which is the last place.
  index = std::min(index, parent->_children.size());
  parent->_children.insert(parent->_children.begin() + static_cast<ptrdiff_t>(index), std::move(self));
  parent->TellChildrenChanged();
}

// Needs a parent, and leaves `_parent` as it was. The caller now owns the object, and dropping the
// result would delete it with all below.
std::unique_ptr<SceneObject> SceneObject::TakeOut() {
  auto& siblings = _parent->_children;
  const auto at = siblings.begin() + static_cast<ptrdiff_t>(SiblingIndex());
  auto self = std::move(*at);
  siblings.erase(at);
  return self;
}

bool SceneObject::IsBelow(const SceneObject& ancestor) const {
  const SceneObject* at = this;
  while (at && at != &ancestor) at = at->_parent;
  return at != nullptr;
}

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
  if (!parent) parent = _engine->_scene.get();
  // `IsBelow` also holds for the object itself, so this refuses every move that would close a ring
  // in the tree.
  if (_destroyed || !_parent || parent->_destroyed || parent->IsBelow(*this)) {
    LogWarning("scene", "\"" + name + "\" cannot be moved below \"" + parent->name + "\"");
    return;
  }
  const bool keeps_place = keep == Keep::WorldPlacement;
  // The world values are read before the move, as they are worked out through the old parents.
  const Vec3 position = keeps_place ? Position() : Vec3();
  const float rotation = keeps_place ? Rotation() : 0;
  const Vec2 scale = keeps_place ? Scale() : Vec2();
  if (parent != _parent) {
    auto self = TakeOut();
    // While the old parent's hooks run, this object already points at the new parent but stands in
    // neither list; `self` keeps it alive.
    std::exchange(_parent, parent)->TellChildrenChanged();
    parent->_children.push_back(std::move(self));
    parent->TellChildrenChanged();
  }
  // The setters below return early when a local value stays the same, yet the world matrix has
  // changed with the parent.
  MarkMoved();
  if (keeps_place) {
    const Vec2 outer = parent->Scale();
    // A world scale of 2 below a parent of 4 becomes a local 0.5. A parent flattened to 0 gives 0
    // instead of a division by zero.
    SetLocalScale({outer.x != 0 ? scale.x / outer.x : 0, outer.y != 0 ? scale.y / outer.y : 0, _scale.z});
    SetRotation(rotation);
    SetPosition(position);
  } else if (keep == Keep::Nothing) {
    SetLocalPosition({});
    SetLocalAngles({});
    SetLocalScale({1, 1, 1});
  }
  // Inactive components hear of it too, if they have been created. This comes before
  // `UpdateRunning`, so they know the new parent before they begin or pause because of it.
  Visit<Component>(true, [&](Component& component) {
    if (component._created) component.OnParentChanged(*this, keep);
    return true;
  });
  UpdateRunning();
}

SceneObject* SceneObject::Find(std::string_view path) const {
  const size_t slash = path.find('/');
  const std::string_view first = path.substr(0, slash);
  for (const auto& child : _children) {
    if (child->name != first) continue;
    if (slash == std::string_view::npos) return child.get();
    // A miss goes on to the next child of the same name: with two children "Frame", "Frame/Title"
    // is found even if just the second has a "Title".
    if (SceneObject* found = child->Find(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

SceneObject* SceneObject::FindDeep(std::string_view wanted) const {
  std::vector<const SceneObject*> level{this}, next;
  while (!level.empty()) {
    for (const SceneObject* object : level)
      for (const auto& child : object->_children) {
        if (child->name == wanted) return child.get();
        next.push_back(child.get());
      }
    // No child on this level matched, so the search goes one deeper. A shallow match thus wins
    // over a deeper one that stands earlier in the tree.
    level = std::exchange(next, {});
  }
  return nullptr;
}

// ---- Activity ----

void SceneObject::SetActive(bool active) {
  _active = active;
  UpdateRunning();
}

void SceneObject::UpdateRunning() {
  // Without a running parent nothing runs, which keeps the hooks of a Template's tree silent.
  const bool running = !_destroyed && _active && _parent && _parent->_running;
  if (running == _running) return;
  _running = running;
  // The flag is set before the hooks run. If one of them switches the state back, the nested call
  // has dealt with the components and this loop ends.
  for (size_t i = 0; i < _components.size() && _running == running;) {
    const Component* component = _components[i].get();
    if (running) {
      _components[i]->Begin();
    } else {
      _components[i]->StopRoutines();
      _components[i]->Pause();
    }
    // A hook may have taken components away: then another one stands here.
    if (i < _components.size() && _components[i].get() == component) ++i;
  }
  // Hooks may add, move or remove children while this goes on: then it looks again at all.
  for (size_t i = 0; i < _children.size();) {
    const SceneObject* child = _children[i].get();
    _children[i]->UpdateRunning();
    // Starting over is cheap, since children already in line return at once.
    i = i < _children.size() && _children[i].get() == child ? i + 1 : 0;
  }
}

void SceneObject::SurviveSceneLoads() { SetParent(_engine->_lasting.get()); }

void SceneObject::Destroy(bool at_once) {
  // A second call changes nothing, so `at_once` cannot hurry an object that was destroyed before.
  if (_destroyed || !_parent || _is_root) return;
  auto self = TakeOut();
  std::exchange(_parent, nullptr)->TellChildrenChanged();
  Leave();
  if (at_once) RunLastHooks();
  // Even with `at_once` the engine takes over the memory, so a component may destroy its own
  // object and still return from its hook.
  _engine->Bury(std::move(self));
}

void SceneObject::Leave() {
  // Set first, so that `UpdateRunning` can no longer switch this object on, whatever the calls
  // below set off.
  _destroyed = true;
  _running = false;
  EndSpawn();
  EndTasks();
  for (size_t i = 0; i < _components.size(); ++i) _components[i]->Leave();
  for (size_t i = 0; i < _children.size(); ++i) _children[i]->Leave();
}

void SceneObject::RunLastHooks() {
  // Hooks that ran at once are not run again by a later call.
  if (std::exchange(_finished, true)) return;
  for (size_t i = 0; i < _components.size(); ++i) _components[i]->RunLastHooks();
  for (size_t i = 0; i < _children.size(); ++i) _children[i]->RunLastHooks();
  // `Leave` has ended the earlier tasks; this ends those started since, for example by the last
  // hooks.
  EndTasks();
  Retire();
}

void SceneObject::EndSpawns() {
  EndSpawn();
  for (size_t i = 0; i < _components.size(); ++i) _components[i]->EndSpawn();
  for (size_t i = 0; i < _children.size(); ++i) _children[i]->EndSpawns();
}

// ---- Components ----

Component& SceneObject::AddComponent(const ClassInfo& info, bool enabled) {
  _components.push_back(info.make());
  Component& component = *_components.back();
  component._object = this;
  component._class = &info;
  component._age = ++_engine->_components_made;
  component._enabled = enabled;
  // All fields are set by now, so `Begin` can use them. In an object that is not running,
  // `UpdateRunning` makes this call later.
  if (_running) component.Begin();
  return component;
}

void SceneObject::DestroyComponent(Component& component, bool at_once) {
  if (component._destroyed) return;
  auto& siblings = component._object->_components;
  const auto at = std::find_if(siblings.begin(), siblings.end(), [&](const auto& c) { return c.get() == &component; });
  // Out of the list before its hooks run, so look-ups no longer find it. `_object` stays set, and
  // `self` holds the memory until the engine takes it.
  auto self = std::move(*at);
  siblings.erase(at);
  component.Leave();
  if (at_once) component.RunLastHooks();
  component._object->_engine->Bury(std::move(self));
}

// ---- Place ----

void SceneObject::MarkMoved() {
  // This holds because `ToWorldMatrix` clears the parents before the object itself, and new
  // objects start out marked. Many moves between two reads therefore cost one walk.
  if (std::exchange(_moved, true)) return;  // then all below are marked, too
  for (const auto& child : _children) child->MarkMoved();
}

void SceneObject::SetLocalPosition(Vec3 position) {
  if (_position == position) return;
  _position = position;
  MarkMoved();
}

void SceneObject::SetLocalAngles(Vec3 degrees) {
  if (_rotation == degrees) return;
  _rotation = degrees;
  MarkMoved();
}

void SceneObject::SetLocalScale(Vec3 scale) {
  if (_scale == scale) return;
  _scale = scale;
  MarkMoved();
}

const Affine& SceneObject::ToWorldMatrix() const {
  if (!_moved) return _world;
  // A turn about y narrows x and one about x narrows y: 60 degrees give half the width, 180 give
  // -1, a mirrored picture.
  auto seen = [](float degrees) { return degrees == 0 ? 1.0f : std::cos(degrees * 0.017453292f); };
  const Affine local =
      Affine::From(_position.xy(), _rotation.z, {_scale.x * seen(_rotation.y), _scale.y * seen(_rotation.x)});
  // The parent stands on the left, so the local placement is applied first. The recursion
  // refreshes marked parents on the way.
  _world = _parent ? _parent->ToWorldMatrix() * local : local;
  _moved = false;
  return _world;
}

Vec3 SceneObject::Position() const {
  const Affine& world = ToWorldMatrix();
  float depth = _position.z;
  // Depth is a plain sum, untouched by scale or rotation: 2 below a parent at 3 gives 5.
  for (const SceneObject* at = _parent; at; at = at->_parent) depth += at->_position.z;
  return {world.tx, world.ty, depth};
}

void SceneObject::SetPosition(Vec3 position) {
  if (!_parent) return SetLocalPosition(position);
  const Vec2 local = _parent->ToLocal(position.xy());
  SetLocalPosition({local, position.z - _parent->Position().z});
}

float SceneObject::Rotation() const {
  float degrees = _rotation.z;
  // The sum is not brought back into one turn: 200 below 200 gives 400.
  for (const SceneObject* at = _parent; at; at = at->_parent) degrees += at->_rotation.z;
  return degrees;
}

void SceneObject::SetRotation(float degrees) { SetLocalRotation(degrees - (_parent ? _parent->Rotation() : 0)); }

Vec2 SceneObject::Scale() const {
  Vec2 scale{_scale.x, _scale.y};
  // Only the scales are multiplied; turns about x or y count in `ToWorldMatrix` but not here.
  for (const SceneObject* at = _parent; at; at = at->_parent) scale = scale * at->_scale.xy();
  return scale;
}

// ---- Copies ----

void SceneObject::CopyTree(SceneObject& copy, CopyMap& copies) const {
  // The first pass builds the shape and notes which copy belongs to which original. It must cover
  // the whole tree before `CopyFields`, as a field may refer to something further on.
  copies.Add(*this, copy);
  copy.tag = tag;
  copy.layer = layer;
  copy._position = _position;
  copy._rotation = _rotation;
  copy._scale = _scale;
  // The copy is not running yet, so `AddComponent` begins nothing.
  for (const auto& component : _components)
    copies.Add(*component, copy.AddComponent(component->Class(), component->_enabled));
  for (const auto& child : _children) {
    SceneObject& below = copy.AddChild(child->name);
    below._active = child->_active;
    child->CopyTree(below, copies);
  }
}

void SceneObject::CopyFields(SceneObject& copy, const CopyMap& copies) const {
  // The two lists keep their room from one component to the next: a large panel has thousands.
  static const FieldList kNone;
  static thread_local FieldList from, to;
  // Relies on `CopyTree` having made components and children in the same order, so that equal
  // indices belong together.
  for (size_t i = 0; i < _components.size(); ++i) {
    from = to = kNone;
    _components[i]->ListFields(from);
    copy._components[i]->ListFields(to);
    for (auto a = from.begin(), b = to.begin(); a != from.end() && b != to.end(); ++a, ++b)
      a->copy(b->address, a->address, copies);
  }
  // Goes below only after the loop, because every level of the recursion uses the same two lists.
  for (size_t i = 0; i < _children.size(); ++i) _children[i]->CopyFields(*copy._children[i], copies);
}

SceneObject& Instantiate(const SceneObject& original, SceneObject* parent) {
  Engine& engine = original.engine();
  auto made = std::unique_ptr<SceneObject>(new SceneObject(engine, original.name));
  CopyMap copies;
  original.CopyTree(*made, copies);
  original.CopyFields(*made, copies);
  SceneObject& copy = *made;
  copy._active = original._active;
  copy._parent = parent ? parent : &engine.SceneRoot();
  // Linked after both passes, so a parent inside the original is not copied into itself. Local
  // values are kept, so the copy may stand elsewhere in the world.
  copy._parent->_children.push_back(std::move(made));
  copy._parent->TellChildrenChanged();
  // Creation hooks wait until here, when fields and parent are in place.
  copy.UpdateRunning();
  return copy;
}

Template::Template(std::string name) : _root(new SceneObject(Engine::Current(), std::move(name))) {}
Template::~Template() = default;

}  // namespace engine
