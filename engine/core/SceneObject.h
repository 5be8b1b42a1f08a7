#pragma once
#include "engine/core/Component.h"

namespace engine {

// What a change of parent keeps.
enum class Keep { WorldPlacement, LocalPlacement, Nothing };

// A node of a scene: a place in the world, children, and the components that make it do something.
//
// Objects made by the engine live in its scene. Those of a Template stand outside every scene: they can be
// read, but their hooks never run; `Instantiate` makes living copies.
class SceneObject final : public TaskOwner {
 public:
  ~SceneObject() override;

  std::string name;
  std::string tag;
  int32_t layer = 0;

  Engine& engine() const { return *_engine; }

  // ---- The tree. Destroyed objects are out of it at once. ----
  SceneObject* Parent() const;
  void SetParent(SceneObject* parent, Keep keep = Keep::WorldPlacement);
  const std::vector<std::unique_ptr<SceneObject>>& Children() const { return _children; }
  size_t ChildCount() const { return _children.size(); }
  // None when there is no such child.
  SceneObject* Child(size_t index) const { return index < _children.size() ? _children[index].get() : nullptr; }
  size_t SiblingIndex() const;
  void SetSiblingIndex(size_t index);
  void SetLastSibling() { SetSiblingIndex(SIZE_MAX); }
  SceneObject& AddChild(std::string name);
  bool IsBelow(const SceneObject& ancestor) const;  // or the same

  // ---- Activity ----
  bool IsActive() const { return _active; }          // its own flag
  bool IsActiveInScene() const { return _running; }  // and that of all its parents, in a living scene
  void SetActive(bool active);
  // Keeps it, and all below, when another scene is loaded.
  void SurviveSceneLoads();

  // From now on it is out of every look-up, list and frame hook. The last hooks run at the end of the frame,
  // or in this call if `at_once`; the memory is always freed at the end of the frame.
  void Destroy(bool at_once = false);
  bool IsDestroyed() const { return _destroyed; }

  // Ends the spawn of this object, its components and all below: for pools.
  void EndSpawns();

  // ---- Components ----
  template <class T>
  T& AddComponent() {
    return static_cast<T&>(AddComponent(ClassOf<T>()));
  }
  Component& AddComponent(const ClassInfo& info, bool enabled = true);
  static void DestroyComponent(Component& component, bool at_once = false);
  const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

  // Look-ups find subclasses too, in tree order, and return none if there is nothing.
  template <class T>
  T* GetComponent() const {
    for (const auto& component : _components)
      if (T* found = As<T>(*component)) return found;
    return nullptr;
  }
  template <class T>
  T* GetComponentInChildren(bool also_inactive = false) const {
    T* first = nullptr;
    Visit<T>(also_inactive, [&](T& found) { return (first = &found) == nullptr; });
    return first;
  }
  template <class T>
  std::vector<T*> GetComponentsInChildren(bool also_inactive = false) const {
    std::vector<T*> all;
    Visit<T>(also_inactive, [&](T& found) { return all.push_back(&found), true; });
    return all;
  }
  template <class T>
  T* GetComponentInParent() const {
    for (const SceneObject* at = this; at; at = at->_parent)
      if (T* found = at->GetComponent<T>()) return found;
    return nullptr;
  }
  // Calls `visit` for each component of the class here and below, while it answers true.
  template <class T, class F>
  bool Visit(bool also_inactive, F&& visit) const {
    if (!also_inactive && !_active) return true;
    for (size_t i = 0; i < _components.size(); ++i)
      if (T* found = As<T>(*_components[i]))
        if (!visit(*found)) return false;
    for (size_t i = 0; i < _children.size(); ++i)
      if (!_children[i]->Visit<T>(also_inactive, visit)) return false;
    return true;
  }

  // A child by name, or one further down by a path like "Frame/Title".
  SceneObject* Find(std::string_view path) const;
  // The nearest one below with exactly this name, level by level.
  SceneObject* FindDeep(std::string_view name) const;

  // ---- Place. Angles are degrees, anticlockwise; z is depth. ----
  Vec3 LocalPosition() const { return _position; }
  void SetLocalPosition(Vec3 position);
  float LocalRotation() const { return _rotation.z; }
  void SetLocalRotation(float degrees) { SetLocalAngles({_rotation.x, _rotation.y, degrees}); }
  // About all three axes; a turn about x or y shows as a flattened or mirrored picture.
  Vec3 LocalAngles() const { return _rotation; }
  void SetLocalAngles(Vec3 degrees);
  Vec3 LocalScale() const { return _scale; }
  void SetLocalScale(Vec3 scale);

  Vec3 Position() const;
  void SetPosition(Vec3 position);
  float Rotation() const;
  void SetRotation(float degrees);
  Vec2 Scale() const;  // as seen in the world
  const Affine& ToWorldMatrix() const;
  Vec2 ToWorld(Vec2 local) const { return ToWorldMatrix().Apply(local); }
  Vec2 ToLocal(Vec2 world) const { return ToWorldMatrix().Inverse().Apply(world); }

 private:
  friend class Engine;
  friend class Component;
  friend class Template;
  SceneObject(Engine& engine, std::string name);

  template <class T>
  static T* As(Component& component) {
    if constexpr (std::is_same_v<T, Component>) return &component;
    if (component.Class().type == &typeid(T)) return static_cast<T*>(&component);
    if constexpr (std::is_final_v<T>) return nullptr;
    const std::type_info*& other = component.Class().others[reinterpret_cast<uintptr_t>(&typeid(T)) / 32 % 16];
    if (other == &typeid(T)) return nullptr;
    T* found = dynamic_cast<T*>(&component);
    if (!found) other = &typeid(T);
    return found;
  }
  std::unique_ptr<SceneObject> TakeOut();  // of the parent's list
  // Brings the running state of this object and all below in line with the flags above them.
  void UpdateRunning();
  void TellChildrenChanged();
  void Leave();  // out of all frame hooks, tasks ended; the last hooks are still to come
  void RunLastHooks();
  void MarkMoved();
  void CopyTree(SceneObject& copy, CopyMap& copies) const;
  void CopyFields(SceneObject& copy, const CopyMap& copies) const;
  friend SceneObject& Instantiate(const SceneObject& original, SceneObject* parent);

  Engine* _engine;
  SceneObject* _parent = nullptr;
  std::vector<std::unique_ptr<SceneObject>> _children;
  std::vector<std::unique_ptr<Component>> _components;
  bool _active = true;
  bool _running = false;
  bool _destroyed = false;
  bool _finished = false;  // the last hooks have run
  bool _is_root = false;   // the scene itself: never seen as a parent

  mutable bool _moved = true;
  Vec3 _position, _rotation, _scale{1, 1, 1};
  mutable Affine _world;
};

template <class T>
T* Component::GetComponent() const {
  return _object->GetComponent<T>();
}

// A tree outside every scene, from which living copies are made.
class Template {
 public:
  explicit Template(std::string name = {});
  Template(Template&&) = default;
  Template& operator=(Template&&) = default;
  ~Template();
  SceneObject& root() const { return *_root; }

 private:
  std::unique_ptr<SceneObject> _root;
};

// A deep copy in the scene, below `parent` or at the top. If the original is active, the copy's creation hooks
// run during the call.
SceneObject& Instantiate(const SceneObject& original, SceneObject* parent = nullptr);

}  // namespace engine
