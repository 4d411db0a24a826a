#pragma once

#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

#include "engine/core/Object.h"
#include "engine/graphics/DeviceObject.h"
#include "engine/math/Math.h"

namespace engine {

/// Vertices and the triangles between them. Missing attributes read as zero, missing colors as
/// white. Seen from the front, the vertices of a triangle run clockwise.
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
    std::vector<Range> SubMeshes;  ///< parts of `Indices`, one for each material slot

    engine::Bounds Bounds;

    /// Has to be called after changes to the lists, which may happen in every frame. Updates the
    /// bounds, and makes the device take over the lists before the next draw. If there are no
    /// `SubMeshes`, all triangles form a single one. Throws `FormatError` if the lists of
    /// attributes differ in length.
    void Apply();

    // For the backend.
    DeviceObjectPtr& OnDevice() const { return _onDevice; }
    bool TakeChanged() const { return std::exchange(_changed, false); }

    /// Creates a square of side 1 around the origin that faces -z.
    static std::unique_ptr<Mesh> Quad();
    /// Creates a plane of 10 x 10 units, divided into 10 x 10 squares, that faces up.
    static std::unique_ptr<Mesh> Plane();
    /// Creates a sphere with a diameter of 1.
    static std::unique_ptr<Mesh> Sphere(int segments = 24);
    static std::unique_ptr<Mesh> Cube();

private:
    std::uint32_t _wholeLength = 0;  // length of the submesh that `Apply` has made of all triangles
    mutable bool _changed = true;
    mutable DeviceObjectPtr _onDevice;
};

}  // namespace engine
