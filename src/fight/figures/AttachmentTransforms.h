#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Component.h"
#include "engine/math/Math.h"
#include "fight/figures/Bones.h"

namespace fight {

/// An attachment point: a named node to which objects can be attached.
class ITransformReference {
public:
    virtual ~ITransformReference() = default;
    virtual const std::string& Id() const = 0;
    /// Returns the ID of the point that this one is relative to, or an empty string for the root.
    virtual const std::string& RelativeToTransformId() const = 0;
    /// Returns null if there is no such node.
    virtual engine::Node* Resolve(engine::Node* relativeTo) = 0;
};

/// A component that provides attachment points.
class ITransformReferencesProvider {
public:
    virtual ~ITransformReferencesProvider() = default;
    virtual const std::vector<std::string>& TransformIds() const = 0;
    virtual ITransformReference* TryGetTransformReference(std::string_view id) = 0;
    /// Returns the point's node if it has been resolved before, otherwise null.
    virtual engine::Node* TryGetTransform(std::string_view id) = 0;
};

/// Finds attachment points by ID through all providers on its node, and caches them. It is added to
/// a node when it is first requested there.
class TransformReferencesHelper final : public engine::Component {
public:
    static constexpr std::string_view RootTransformId = "Root";

    static TransformReferencesHelper& GetOrAdd(engine::Node& node);

    /// Returns the point "Root" or, without such a point, the component's own node.
    engine::Node& GetRootTransform();
    /// These return null if no provider knows the point or its node doesn't exist.
    engine::Node* ResolveTransform(std::string_view id);
    engine::Node* ResolveTransform(ITransformReference& reference);
    /// Clears all caches.
    void Reset();

private:
    engine::Node* TryGetTransform(std::string_view id);
    engine::Node* Resolve(std::string_view id);
    engine::Node* Resolve(ITransformReference& reference);

    std::map<std::string, engine::Ref<engine::Node>, std::less<>> _resolvedTransforms;
    std::vector<std::string> _dependencies;  // IDs that are being resolved, to detect cycles
    std::vector<ITransformReferencesProvider*> _providers;
};

/// The attachment points of a model, as listed in its template. Each can be found by its ID or by
/// its ID in lower case.
class AttachmentTransforms final : public engine::Component, public ITransformReferencesProvider {
public:
    static constexpr std::string_view ReferenceBoneId = "Reference";

    struct TransformInfo final : ITransformReference {
        std::string ID, RelativeToTransformID;
        std::string Path;  ///< relative to the point `RelativeToTransformID`
        FIELDS(TransformInfo, ID, RelativeToTransformID, Path)

        const std::string& Id() const override { return ID; }
        const std::string& RelativeToTransformId() const override { return RelativeToTransformID; }
        engine::Node* Resolve(engine::Node* relativeTo) override;

        engine::Ref<engine::Node> RuntimeTransform;
    };

    std::vector<TransformInfo> Transforms;
    float CharacterScale = 1;
    bool IsCharacter = false;
    OBJECT_FIELDS(AttachmentTransforms, Component, Transforms, CharacterScale, IsCharacter)

    /// Returns the reference bone of a character. For everything else, returns the helper's root.
    engine::Node& GetRootTransform();
    /// These return null if there is no such node.
    engine::Node* GetTransform(Bones::Bone bone);
    engine::Node* GetTransform(std::string_view id);
    void ResolveTransforms();
    TransformReferencesHelper& GetTransformReferencesHelper();

    const std::vector<std::string>& TransformIds() const override { return _transformIds; }
    ITransformReference* TryGetTransformReference(std::string_view id) override;
    engine::Node* TryGetTransform(std::string_view id) override;

    void AfterLoad() override;

private:
    std::vector<std::string> _transformIds;
    std::map<std::string, size_t, std::less<>> _transformDict;  // indices into `Transforms`
};

namespace AttachmentUtils {

/// Makes a node a child of `relativeTo` and places it at the position of `attachTo`. Offsets are in
/// the space of `relativeTo`, the rotation in degrees. `override` replaces the offset from
/// `relativeTo` to `attachTo`.
void PlaceObject(engine::Node& node, const engine::Node& attachTo, engine::Node& relativeTo,
                 engine::Vector3 positionOffset, engine::Vector3 rotationOffset,
                 std::optional<engine::Vector3> override = {});
/// Mirrors a node's direction across the plane in which the fighters move.
void ReflectRotation(engine::Node& node);
engine::Vector3 ClampToMinScale(engine::Vector3 scale, float minimum);

}  // namespace AttachmentUtils
}  // namespace fight
