#pragma once

#include "engine/core/Curve.h"
#include "engine/graphics/Renderer.h"

namespace engine {

/// A band along points in world space that always faces the viewer. The shader gets the points as
/// positions, the line's direction as normal, and each corner's distance from the line as
/// tangent.x. Texture coordinates run along the line (from 0 to 1) and across it.
class LineRenderer final : public Renderer {
public:
    float Width = 0.1f;
    Curve WidthOverLength;  ///< factor for `Width`
    Gradient Colors;        ///< along the line
    OBJECT_FIELDS(LineRenderer, Renderer, Width, WidthOverLength, Colors)

    /// May be changed at any time; call `Apply` to show the changes.
    std::vector<Vector3> Points;
    void Apply();

    const engine::Mesh* ShownMesh() const override { return Points.size() < 2 ? nullptr : &_mesh; }

private:
    Mesh _mesh;
};

}  // namespace engine
