#pragma once

#include "engine/core/Curve.h"
#include "engine/graphics/Renderer.h"

namespace engine {

/// A band along points of the world that always shows its broad side. Its shader gets the line's
/// points as positions, its direction as normal, and as tangent.x how far the corner lies beside
/// it; the texture coordinates run along (0 to 1) and across.
class LineRenderer final : public Renderer {
public:
    float Width = 0.1f;
    Curve WidthOverLength;  ///< a factor
    Gradient Colors;        ///< along the line
    OBJECT_FIELDS(LineRenderer, Renderer, Width, WidthOverLength, Colors)

    /// To be changed freely; `Apply` shows it.
    std::vector<Vector3> Points;
    void Apply();

    const engine::Mesh* ShownMesh() const override { return Points.size() < 2 ? nullptr : &_mesh; }

private:
    Mesh _mesh;
};

}  // namespace engine
