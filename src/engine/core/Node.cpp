/*
 * Maintains the ownership tree of nodes and the state derived from it: scene, active state, dying
 * flag and world matrix. A node is held by its parent's `_children` or its scene's `_roots`; a
 * move takes it out with `Detach()` and puts it back through `Attach()` or `Scene::Adopt()`. Both
 * bring the flags of the whole subtree up to date first and run the component hooks last, because
 * hooks may change the tree again. Transform setters store the local value and mark matrices as
 * outdated, and `LocalToWorld()` rebuilds them on demand.
 */
#include "engine/core/Node.h"

#include "base/Exception.h"
#include "engine/core/World.h"

namespace engine {

namespace {

// Returns the rotation mirrored on the axes with a negative scale. Applying `q` and then `scale`
// equals applying `scale` and then the result.
Quaternion Mirrored(Quaternion q, Vector3 scale) {
    // Only the signs of the scale count. A scale of (-1, 1, 1) keeps x and negates y and z of `q`,
    // while three negative axes leave it unchanged.
    const bool x = scale.x < 0, y = scale.y < 0, z = scale.z < 0;
    return {y != z ? -q.x : q.x, x != z ? -q.y : q.y, x != y ? -q.z : q.z, q.w};
}

}  // namespace

Node::Node(std::string name) { SetName(std::move(name)); }

Node::~Node() = default;

Node& Node::Create(std::string name, Node* parent) {
    auto node = std::make_unique<Node>(std::move(name));
    if (!parent) return World::Current().ActiveScene().Adopt(std::move(node));
    Node& created = *node;
    parent->Attach(std::move(node));
    return created;
}

std::vector<std::unique_ptr<Node>>& Node::Siblings() const {
    // The parent has to be checked first, as nodes below a root have a scene too but aren't in its
    // `_roots`.
    if (_parent) return _parent->_children;
    if (_scene) return _scene->_roots;
    throw base::InvalidOperationError("The root of a template has no siblings: " + Name());
}

std::unique_ptr<Node> Node::Detach() {
    auto& siblings = Siblings();
    const auto place = siblings.begin() + SiblingIndex();
    std::unique_ptr<Node> self = std::move(*place);
    siblings.erase(place);
    _parent = nullptr;
    return self;
}

void Node::Attach(std::unique_ptr<Node> child) {
    Node& node = *child;
    node._parent = this;
    // The tree takes over the state of its new parent, so one rescued from a dying parent is alive
    // again below a living one.
    if (node._dying != _dying) node.MarkDying(_dying);
    _children.push_back(std::move(child));
    node.MarkMoved();
    node.Inherit(_scene);
    node.ReconcileTree();
}

void Node::MarkDying(bool dying) {
    _dying = dying;
    for (const auto& child : _children) child->MarkDying(dying);
}

bool Node::CanBeSaved() const {
    const auto isWhole = [](const Node& node, const auto& self) -> bool {
        return std::none_of(node._components.begin(), node._components.end(),
                            [](const auto& component) { return component->_dying; }) &&
               std::all_of(node._children.begin(), node._children.end(),
                           [&](const auto& child) { return self(*child, self); });
    };
    // A dying node can leave only if its parent is dying too and no component in its own subtree
    // is marked as dying itself.
    return _parent && _parent->_dying && isWhole(*this, isWhole);
}

void Node::SetParent(Node* parent, bool keepWorld) {
    if (_dying && !CanBeSaved()) {
        throw base::InvalidOperationError(Name() + " is being destroyed");
    }
    if (parent == _parent) return;
    if (parent && parent->IsChildOf(*this)) {
        throw base::ArgumentError(Name() + " can't be moved below itself");
    }
    // Read these before detaching, because they depend on the old ancestors.
    const Vector3 position = Position(), scale = LossyScale();
    const Quaternion rotation = Rotation();
    engine::Scene* scene = _scene;
    std::unique_ptr<Node> self = Detach();

    if (keepWorld) {
        _position = parent ? parent->InverseTransformPoint(position) : position;
        _rotation = parent ? parent->ToLocal(rotation) : rotation;
        const Vector3 outer = parent ? parent->LossyScale() : Vector3::One;
        // Divides out the new parent's scale per axis: a world scale of 6 below a scale of 3
        // becomes 2. An axis on which the parent's scale is 0 gets 0, which avoids dividing by
        // zero.
        _scale = {outer.x != 0 ? scale.x / outer.x : 0, outer.y != 0 ? scale.y / outer.y : 0,
                  outer.z != 0 ? scale.z / outer.z : 0};
    }
    if (parent) {
        parent->Attach(std::move(self));
    } else {
        // `Attach()` does this in the other branch, but `Adopt()` doesn't.
        MarkMoved();
        scene->Adopt(std::move(self));
    }
}

Node& Node::Root() {
    Node* node = this;
    while (node->_parent) node = node->_parent;
    return *node;
}

bool Node::IsChildOf(const Node& ancestor) const {
    const Node* node = this;
    while (node && node != &ancestor) node = node->_parent;
    return node != nullptr;
}

int Node::SiblingIndex() const {
    if (!_parent && !_scene) return 0;
    const auto& siblings = Siblings();
    const auto self = std::find_if(siblings.begin(), siblings.end(),
                                   [&](const auto& sibling) { return sibling.get() == this; });
    return static_cast<int>(self - siblings.begin());
}

Node* Node::Find(std::string_view path) const {
    const size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (const auto& child : _children) {
        if (child->Name() != first) continue;
        // The first child with a matching name decides: for "arm/hand", a second "arm" isn't
        // searched if the first has no "hand".
        return slash == path.npos ? child.get() : child->Find(path.substr(slash + 1));
    }
    return nullptr;
}

void Node::SetActive(bool active) {
    if (_activeSelf == active) return;
    _activeSelf = active;
    if (!_scene) return;
    const bool before = _activeInHierarchy;
    Inherit(_scene);
    // Below an inactive ancestor, the node's own flag has no effect on the hierarchy, so no hooks
    // are due.
    if (_activeInHierarchy != before) ReconcileTree();
}

void Node::Inherit(engine::Scene* scene) {
    _scene = scene;
    _activeInHierarchy = scene && _activeSelf && (!_parent || _parent->_activeInHierarchy);
    for (const auto& child : _children) child->Inherit(scene);
}

void Node::Reconcile(std::span<Node* const> trees) {
    // Hooks may change the tree, so collect all components before running the first hook.
    std::vector<Ref<Component>> components;
    const auto collect = [&](const Node& node, const auto& self) -> void {
        for (const auto& component : node._components) components.emplace_back(component.get());
        for (const auto& child : node._children) self(*child, self);
    };
    for (const Node* tree : trees) {
        if (tree->_scene) collect(*tree, collect);
    }
    // All components are loaded before the first one is reconciled. A `Ref` reads null if an
    // earlier hook has destroyed its component, which is then skipped.
    for (const auto& component : components) {
        if (component) component->Load();
    }
    for (const auto& component : components) {
        if (component) component->Reconcile();
    }
}

void Node::Add(std::unique_ptr<Component> component) {
    Component& added = *component;
    added._node = this;
    _components.push_back(std::move(component));
    added.Load();
    added.Reconcile();
}

void Node::MarkMoved() {
    // Descendants of a marked node are marked already, so the walk can stop here.
    if (_moved) return;
    _moved = true;
    for (const auto& child : _children) child->MarkMoved();
}

void Node::SetLocalPosition(Vector3 position) {
    _position = position;
    MarkMoved();
}

void Node::SetLocalRotation(Quaternion rotation) {
    _rotation = rotation;
    MarkMoved();
}

void Node::SetLocalScale(Vector3 scale) {
    _scale = scale;
    MarkMoved();
}

const Matrix4x4& Node::LocalToWorld() const {
    if (_moved) {
        _localToWorld = Matrix4x4::TRS(_position, _rotation, _scale);
        // This updates the parent before the mark of this node is cleared, so a node is never up
        // to date below an outdated one.
        if (_parent) _localToWorld = _parent->LocalToWorld() * _localToWorld;
        _moved = false;
    }
    return _localToWorld;
}

Vector3 Node::Position() const {
    const Matrix4x4& m = LocalToWorld();
    return {m(0, 3), m(1, 3), m(2, 3)};
}

Quaternion Node::Rotation() const {
    Quaternion rotation = _rotation;
    for (const Node* node = _parent; node; node = node->_parent) {
        rotation = node->_rotation * Mirrored(rotation, node->_scale);
    }
    return rotation;
}

Quaternion Node::ToLocal(Quaternion world) const {
    // Reverses what `Rotation()` does for a child. Mirroring twice with the same signs restores
    // the original, and `LossyScale()` combines the signs of this node and its ancestors.
    return Mirrored(Rotation().Inverse() * world, LossyScale());
}

Vector3 Node::LossyScale() const { return _parent ? Scale(_parent->LossyScale(), _scale) : _scale; }

void Node::SetPosition(Vector3 position) {
    SetLocalPosition(_parent ? _parent->InverseTransformPoint(position) : position);
}

void Node::SetRotation(Quaternion rotation) {
    SetLocalRotation(_parent ? _parent->ToLocal(rotation) : rotation);
}

}  // namespace engine
