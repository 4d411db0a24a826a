/*
 * Turns the IDs of attachment points into nodes and places objects at them. A request goes to the
 * helper on the node, which tries its cache, then nodes that providers have already resolved, and
 * last a provider's reference. A reference needs its parent's node first, so resolving climbs the
 * chain of parents and searches each path on the way back. `AfterLoad` must have indexed the
 * points before they can be found by ID.
 */
#include "fight/figures/AttachmentTransforms.h"

#include "base/Text.h"
#include "engine/core/Node.h"
#include "engine/device/Log.h"

namespace fight {

using engine::Node, engine::Vector3;

TransformReferencesHelper& TransformReferencesHelper::GetOrAdd(Node& node) {
    return node.GetOrAddComponent<TransformReferencesHelper>();
}

Node* TransformReferencesHelper::TryGetTransform(std::string_view id) {
    if (const auto known = _resolvedTransforms.find(id); known != _resolvedTransforms.end()) {
        // A cached reference can be empty by now. The search then goes on, and a new result
        // replaces the entry.
        if (Node* const node = known->second.Get()) return node;
    }
    // Once the list has entries, a provider added to the node later stays unknown until `Reset`
    // empties it.
    if (_providers.empty()) _providers = SceneNode().GetComponents<ITransformReferencesProvider>();
    for (ITransformReferencesProvider* const provider : _providers) {
        if (Node* const node = provider->TryGetTransform(id)) {
            _resolvedTransforms.insert_or_assign(std::string(id), node);
            return node;
        }
    }
    return nullptr;
}

Node& TransformReferencesHelper::GetRootTransform() {
    Node* const root = TryGetTransform(RootTransformId);
    return root ? *root : SceneNode();
}

Node* TransformReferencesHelper::ResolveTransform(std::string_view id) {
    // The list describes a single chain of parents. IDs left over from an earlier request would
    // look like a cycle.
    _dependencies.clear();
    return Resolve(id);
}

Node* TransformReferencesHelper::ResolveTransform(ITransformReference& reference) {
    if (Node* const node = TryGetTransform(reference.Id())) return node;
    _dependencies.clear();
    return Resolve(reference);
}

Node* TransformReferencesHelper::Resolve(std::string_view id) {
    // This call also fills `_providers`, which the loop below relies on.
    if (Node* const node = TryGetTransform(id)) return node;
    for (ITransformReferencesProvider* const provider : _providers) {
        if (ITransformReference* const reference = provider->TryGetTransformReference(id)) {
            return Resolve(*reference);
        }
    }
    return nullptr;
}

Node* TransformReferencesHelper::Resolve(ITransformReference& reference) {
    const std::string& id = reference.Id();
    if (std::find(_dependencies.begin(), _dependencies.end(), id) != _dependencies.end()) {
        const std::vector<std::string> newestFirst(_dependencies.rbegin(), _dependencies.rend());
        engine::Log::Error("Circular dependency detected at '" + id +
                           "'; dependencies = " + base::Join(newestFirst, ", "));
        return nullptr;
    }
    _dependencies.push_back(id);
    const std::string_view parentId = reference.RelativeToTransformId().empty()
                                          ? RootTransformId
                                          : std::string_view(reference.RelativeToTransformId());
    // The root's parent would be the root itself. Looking it up without resolving it keeps that
    // from being reported as a cycle.
    const bool isRoot = id == RootTransformId && parentId == RootTransformId;
    Node* parent = isRoot ? TryGetTransform(RootTransformId) : Resolve(parentId);
    // A parent that is unknown or closes a cycle is replaced by the component's own node, and the
    // path is still tried from there.
    if (!parent) parent = &SceneNode();
    Node* const node = reference.Resolve(parent);
    if (node) _resolvedTransforms.insert_or_assign(id, node);
    return node;
}

void TransformReferencesHelper::Reset() {
    _resolvedTransforms.clear();
    _providers.clear();
}

Node* AttachmentTransforms::TransformInfo::Resolve(Node* relativeTo) {
    // A failed search isn't remembered, so the next request searches again. `relativeTo` must not
    // be null while the point is unresolved.
    if (!RuntimeTransform) RuntimeTransform = relativeTo->Find(Path);
    return RuntimeTransform.Get();
}

void AttachmentTransforms::AfterLoad() {
    _transformDict.clear();
    _transformIds.clear();
    for (size_t i = 0; i < Transforms.size(); ++i) {
        const std::string& id = Transforms[i].ID;
        // If an ID occurs twice, the last point wins. The index holds positions in `Transforms`,
        // so it must be rebuilt when that list changes.
        _transformDict[id] = _transformDict[base::ToLower(id)] = i;
        _transformIds.push_back(id);
    }
}

TransformReferencesHelper& AttachmentTransforms::GetTransformReferencesHelper() {
    return TransformReferencesHelper::GetOrAdd(SceneNode());
}

Node& AttachmentTransforms::GetRootTransform() {
    TransformReferencesHelper& helper = GetTransformReferencesHelper();
    Node* const bone = IsCharacter ? helper.ResolveTransform(ReferenceBoneId) : nullptr;
    return bone ? *bone : helper.GetRootTransform();
}

Node* AttachmentTransforms::GetTransform(Bones::Bone bone) {
    return GetTransform(base::TextOf(bone));
}

Node* AttachmentTransforms::GetTransform(std::string_view id) {
    // For a character, this gives the bone "Reference" if there is one, not the helper's point
    // "Root".
    if (id == "Root" || id == "root") return &GetRootTransform();
    return GetTransformReferencesHelper().ResolveTransform(id);
}

void AttachmentTransforms::ResolveTransforms() {
    for (TransformInfo& point : Transforms) {
        // Resolving a point also resolves the parents it needs, so later entries may be done
        // already.
        if (!point.RuntimeTransform) GetTransformReferencesHelper().ResolveTransform(point);
    }
}

ITransformReference* AttachmentTransforms::TryGetTransformReference(std::string_view id) {
    const auto found = _transformDict.find(id);
    return found == _transformDict.end() ? nullptr : &Transforms[found->second];
}

Node* AttachmentTransforms::TryGetTransform(std::string_view id) {
    const auto found = _transformDict.find(id);
    return found == _transformDict.end() ? nullptr
                                         : Transforms[found->second].RuntimeTransform.Get();
}

namespace AttachmentUtils {

void PlaceObject(Node& node, const Node& attachTo, Node& relativeTo, Vector3 positionOffset,
                 Vector3 rotationOffset, std::optional<Vector3> override) {
    // The difference is converted as a vector, without the position of `relativeTo`. If that node
    // is at (2, 0, 0), turned by 90° about y, and `attachTo` is at (5, 1, 0), the difference (3,
    // 1, 0) becomes (0, 1, 3).
    const Vector3 base =
        override
            ? *override
            : relativeTo.WorldToLocal().MultiplyVector(attachTo.Position() - relativeTo.Position());
    node.SetParent(&relativeTo, false);
    node.SetLocalPosition(positionOffset + base);
    node.SetLocalRotation(engine::Quaternion::Euler(rotationOffset));
    node.SetLocalScale(Vector3::One);
}

void ReflectRotation(Node& node) {
    const Vector3 forward = node.Forward();
    // Only the forward direction enters the result, so a roll about it is lost. (0.6, 0, 0.8)
    // becomes (0.6, 0, −0.8).
    node.SetRotation(engine::Quaternion::LookRotation({forward.x, forward.y, -forward.z}));
}

Vector3 ClampToMinScale(Vector3 scale, float minimum) {
    // Keep the sign, so that a mirrored axis remains mirrored.
    const auto clamp = [minimum](float size) {
        // With a minimum of 0.001, −0.0001 becomes −0.001 and 0 becomes 0.001.
        return std::copysign(std::max(std::abs(size), minimum), size);
    };
    return {clamp(scale.x), clamp(scale.y), clamp(scale.z)};
}

}  // namespace AttachmentUtils
}  // namespace fight
