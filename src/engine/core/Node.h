#pragma once

#include <concepts>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/math/Math.h"

namespace engine {

class Scene;

/// An object in a scene, with a transform. It owns its children and components. A tree made with
/// the constructor belongs to no scene and never becomes active: it is a template, to be inspected
/// and cloned.
class Node final : public Object {
public:
    explicit Node(std::string name = "Node");
    ~Node() override;

    /// Creates a node below `parent`, or a root of the active scene if `parent` is null.
    static Node& Create(std::string name = "Node", Node* parent = nullptr);

    /// Adds a tree as the last child, and runs its hooks if this node is in a scene.
    Node& AddChild(std::unique_ptr<Node> tree) {
        Node& child = *tree;
        Attach(std::move(tree));
        return child;
    }

    // Hierarchy.
    Node* Parent() const { return _parent; }
    /// Moves the node below `parent`, or makes it a root of its scene if `parent` is null.
    /// `keepWorld` preserves the transform in world space, otherwise the one relative to the parent
    /// is kept. The hooks of a node that is being destroyed can use this to rescue its descendants.
    /// The node itself can't be moved any more: that throws `InvalidOperationError`.
    void SetParent(Node* parent, bool keepWorld = true);
    const std::vector<std::unique_ptr<Node>>& Children() const { return _children; }
    Node& Root();
    bool IsChildOf(const Node& ancestor) const;  ///< also true for the node itself
    int SiblingIndex() const;
    /// Returns the node at a path of names below this one, such as "arm/hand", or null.
    Node* Find(std::string_view path) const;
    /// Null for a template.
    engine::Scene* Scene() const { return _scene; }

    // Activation.
    bool ActiveSelf() const { return _activeSelf; }
    bool ActiveInHierarchy() const { return _activeInHierarchy; }
    void SetActive(bool active);

    int Layer = 0;
    std::string Tag;

    // Transform.
    Vector3 LocalPosition() const { return _position; }
    Quaternion LocalRotation() const { return _rotation; }
    Vector3 LocalScale() const { return _scale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalScale(Vector3 scale);

    Vector3 Position() const;
    Quaternion Rotation() const;
    Vector3 LossyScale() const;
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    Vector3 Right() const { return Rotation() * Vector3::Right; }
    Vector3 Up() const { return Rotation() * Vector3::Up; }
    Vector3 Forward() const { return Rotation() * Vector3::Forward; }

    const Matrix4x4& LocalToWorld() const;
    Matrix4x4 WorldToLocal() const { return LocalToWorld().Inverse(); }
    Vector3 TransformPoint(Vector3 local) const { return LocalToWorld().MultiplyPoint3x4(local); }
    Vector3 InverseTransformPoint(Vector3 world) const {
        return WorldToLocal().MultiplyPoint3x4(world);
    }

    // Components. `T` may be a component class, a base class or an interface.
    const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

    /// Adds a component, after any missing ones that `T` lists in `using Requires =
    /// std::tuple<...>`.
    template <std::derived_from<Component> T, class... Args>
    T& AddComponent(Args&&... args) {
        if constexpr (requires { typename T::Requires; }) {
            Require(static_cast<typename T::Requires*>(nullptr));
        }
        auto component = std::make_unique<T>(std::forward<Args>(args)...);
        T& added = *component;
        Add(std::move(component));
        return added;
    }

    template <class T>
    T* GetComponent() const {
        for (const auto& component : _components) {
            if (T* found = dynamic_cast<T*>(component.get())) return found;
        }
        return nullptr;
    }

    template <std::derived_from<Component> T>
    T& GetOrAddComponent() {
        T* found = GetComponent<T>();
        return found ? *found : AddComponent<T>();
    }

    template <class T>
    std::vector<T*> GetComponents() const {
        std::vector<T*> found;
        Collect(found);
        return found;
    }

    /// Returns the `T` of this node or of the nearest ancestor that has one.
    template <class T>
    T* GetComponentInParent(bool includeInactive = false) const {
        for (const Node* node = this; node; node = node->_parent) {
            if (!includeInactive && !node->IsLookedAt()) continue;
            if (T* found = node->GetComponent<T>()) return found;
        }
        return nullptr;
    }

    /// Returns the first `T` on this node or its descendants, depth first.
    template <class T>
    T* GetComponentInChildren(bool includeInactive = false) const {
        if (!includeInactive && !IsLookedAt()) return nullptr;
        if (T* found = GetComponent<T>()) return found;
        for (const auto& child : _children) {
            if (T* found = child->GetComponentInChildren<T>(includeInactive)) return found;
        }
        return nullptr;
    }

    template <class T>
    std::vector<T*> GetComponentsInChildren(bool includeInactive = false) const {
        std::vector<T*> found;
        CollectInChildren(found, includeInactive);
        return found;
    }

    /// Appends the result of `GetComponentsInChildren` to `found`.
    template <class T>
    void CollectInChildren(std::vector<T*>& found, bool includeInactive) const {
        if (!includeInactive && !IsLookedAt()) return;
        Collect(found);
        for (const auto& child : _children) child->CollectInChildren(found, includeInactive);
    }

private:
    friend class World;
    friend class Component;
    friend class Scene;
    friend class TreeBuilder;

    template <class T>
    void Collect(std::vector<T*>& found) const {
        for (const auto& component : _components) {
            if (T* match = dynamic_cast<T*>(component.get())) found.push_back(match);
        }
    }
    template <class... Needed>
    void Require(std::tuple<Needed...>*) {
        (GetOrAddComponent<Needed>(), ...);
    }
    // Whether searches for active components include this node. Templates are never active in a
    // hierarchy, so their own flags decide.
    bool IsLookedAt() const { return _scene ? _activeInHierarchy : _activeSelf; }

    void Add(std::unique_ptr<Component> component);
    std::vector<std::unique_ptr<Node>>& Siblings() const;
    std::unique_ptr<Node> Detach();
    void Attach(std::unique_ptr<Node> child);  // as the last child
    // Updates the scene and the active state of this node and all its descendants.
    void Inherit(engine::Scene* scene);
    // Runs the hooks that are due in the given trees.
    static void Reconcile(std::span<Node* const> trees);
    void ReconcileTree() {
        Node* const self = this;
        Reconcile({&self, 1});
    }
    void MarkDying(bool dying);
    bool CanBeSaved() const;
    void MarkMoved();
    Quaternion ToLocal(Quaternion world) const;  // relative to this node

    Node* _parent = nullptr;
    engine::Scene* _scene = nullptr;
    std::vector<std::unique_ptr<Node>> _children;
    std::vector<std::unique_ptr<Component>> _components;

    Vector3 _position;
    Quaternion _rotation;
    Vector3 _scale = Vector3::One;
    mutable Matrix4x4 _localToWorld;
    mutable bool _moved = false;  // `_localToWorld` is out of date, as it is in all descendants

    bool _activeSelf = true;
    bool _activeInHierarchy = false;
    bool _dying = false;  // this node or one of its ancestors is being destroyed
};

}  // namespace engine
