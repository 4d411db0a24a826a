#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "engine/core/Object.h"
#include "engine/graphics/DeviceObject.h"
#include "engine/math/Math.h"

namespace engine {

/// Corners and the triangles between them. Empty lists of attributes read as zero, colours as
/// white. Seen from its front a triangle runs clockwise.
class Mesh final : public Object {
public:
    std::vector<Vector3> Positions, Normals;
    std::vector<Vector4> Tangents;
    std::vector<Color> Colors;
    std::vector<Vector2> Uv, Uv2;
    std::vector<Vector4> BoneWeights, BoneIndices;
    std::vector<Matrix4x4> BindPoses;

    std::vector<std::uint32_t> Indices;
    struct Range {
        std::uint32_t First = 0, Count = 0;
    };
    std::vector<Range> SubMeshes;  ///< in `Indices`, one for each material slot

    engine::Bounds Bounds;

    /// To be called after changes to the lists, in every frame if need be: counts the bounds anew,
    /// and the device takes the lists over before it draws next. Where there are no `SubMeshes`,
    /// all triangles become one. Throws `FormatError` if the attributes' lists differ in length.
    void Apply();

    // For the backend.
    DeviceObjectPtr& OnDevice() const { return _onDevice; }
    bool TakeChanged() const { return std::exchange(_changed, false); }

    /// A square of side 1 around the origin that faces −z.
    static std::unique_ptr<Mesh> Quad();
    /// Ten by ten units in ten by ten squares, facing up.
    static std::unique_ptr<Mesh> Plane();
    /// A diameter of 1.
    static std::unique_ptr<Mesh> Sphere(int segments = 24);
    static std::unique_ptr<Mesh> Cube();

private:
    std::uint32_t _wholeLength = 0;  // of the part that `Apply` has made out of all triangles
    mutable bool _changed = true;
    mutable DeviceObjectPtr _onDevice;
};

}  // namespace engine
