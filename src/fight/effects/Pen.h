#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/Mesh.h"

namespace fight {

using engine::Color, engine::Vector2;

/// Draws flat shapes with an ink line around them, one colour inside the other. What is drawn
/// between two calls of `Lift` grows together: its ink lies below all of its colours.
class Pen {
public:
    Pen() : _mesh(new engine::Mesh) {}

    std::vector<Color> Colors;  ///< from the outermost to the innermost, at most three
    Color Line{0.05f, 0.04f, 0.09f, 1};
    float Ink = 0.02f;  ///< the line's thickness; 0 draws none
    float Depth = 0;    ///< away from the viewer
    Vector2 Light;      ///< inner colours are shifted by so much of the shape's size

    /// All corners must be seen from the middle.
    void Blob(Vector2 middle, const std::vector<Vector2>& corners);
    /// A line that is as wide at each point as `widths` says.
    void Ribbon(const std::vector<Vector2>& points, const std::vector<float>& widths);
    void Lift();

    std::unique_ptr<engine::Mesh> Finish();

private:
    struct Triangle {
        Vector2 A, B, C;
    };
    void Band(size_t layer, const std::vector<Vector2>& points, const std::vector<float>& widths);

    std::vector<Triangle> _layers[4];  // ink, then the colours
    std::unique_ptr<engine::Mesh> _mesh;
};

}  // namespace fight
