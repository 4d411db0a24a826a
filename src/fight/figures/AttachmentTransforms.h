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

/// A point that things can be attached to.
class ITransformReference {
public:
    virtual ~ITransformReference() = default;
    virtual const std::string& Id() const = 0;
    /// The point that it is found from; empty for the root.
    virtual const std::string& RelativeToTransformId() const = 0;
    /// Null when there is no such node.
    virtual engine::Node* Resolve(engine::Node* relativeTo) = 0;
};

/// A component that knows such points.
class ITransformReferencesProvider {
public:
    virtual ~ITransformReferencesProvider() = default;
    virtual const std::vector<std::string>& TransformIds() const = 0;
    virtual ITransformReference* TryGetTransformReference(std::string_view id) = 0;
    /// The node of that id, if it has been found before.
    virtual engine::Node* TryGetTransform(std::string_view id) = 0;
};

/// Finds points by their ids through all providers on its node, and remembers them. Added to a node
/// when somebody first asks there.
class TransformReferencesHelper final : public engine::Component {
public:
    static constexpr std::string_view RootTransformId = "Root";

    static TransformReferencesHelper& GetOrAdd(engine::Node& node);

    /// The point "Root", or its own node.
    engine::Node& GetRootTransform();
    /// Null when nobody knows the point or its node isn't there.
    engine::Node* ResolveTransform(std::string_view id);
    engine::Node* ResolveTransform(ITransformReference& reference);
    /// Forgets all.
    void Reset();

private:
    engine::Node* TryGetTransform(std::string_view id);
    engine::Node* Resolve(std::string_view id);
    engine::Node* Resolve(ITransformReference& reference);

    std::map<std::string, engine::Ref<engine::Node>, std::less<>> _resolvedTransforms;
    std::vector<std::string> _dependencies;  // what is being resolved
    std::vector<ITransformReferencesProvider*> _providers;
};

/// The points of a model, as its template lists them. Each is found by its id and by that in lower
/// case.
class AttachmentTransforms final : public engine::Component, public ITransformReferencesProvider {
public:
    static constexpr std::string_view ReferenceBoneId = "Reference";

    struct TransformInfo final : ITransformReference {
        std::string ID, RelativeToTransformID;
        std::string Path;  ///< from the node that it is relative to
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

    /// A character's reference bone; otherwise the helper's root.
    engine::Node& GetRootTransform();
    /// Null where there is none.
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
    std::map<std::string, size_t, std::less<>> _transformDict;  // places in `Transforms`
};

namespace AttachmentUtils {

/// Puts a node where `attachTo` is now and lets it go with `relativeTo`. Offsets are in the space
/// of the latter, degrees for the rotation; `override` stands in for the way from one to the other.
void PlaceObject(engine::Node& node, const engine::Node& attachTo, engine::Node& relativeTo,
                 engine::Vector3 positionOffset, engine::Vector3 rotationOffset,
                 std::optional<engine::Vector3> override = {});
/// Turns a node as a mirror across the fighters' plane would.
void ReflectRotation(engine::Node& node);
engine::Vector3 ClampToMinScale(engine::Vector3 scale, float minimum);

}  // namespace AttachmentUtils
}  // namespace fight
