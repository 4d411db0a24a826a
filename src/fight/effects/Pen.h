#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/Mesh.h"

namespace fight {

using engine::Color, engine::Vector2;

/// Draws flat shapes in up to three nested colors with an ink outline. Shapes drawn between two
/// calls of `Lift` merge, because their outlines lie below all of their colors.
class Pen {
public:
    Pen() : _mesh(new engine::Mesh) {}

    std::vector<Color> Colors;  ///< from the outermost to the innermost, at most three
    Color Line{0.05f, 0.04f, 0.09f, 1};
    float Ink = 0.02f;  ///< thickness of the outline; 0 for none
    float Depth = 0;    ///< distance away from the viewer
    Vector2 Light;      ///< shift of the inner colors, relative to the shape's size

    /// Draws a polygon. All of its corners must be visible from `middle`.
    void Blob(Vector2 middle, const std::vector<Vector2>& corners);
    /// Draws a line that has the given width at each point.
    void Ribbon(const std::vector<Vector2>& points, const std::vector<float>& widths);
    void Lift();

    std::unique_ptr<engine::Mesh> Finish();

private:
    struct Triangle {
        Vector2 A, B, C;
    };
    void Band(size_t layer, const std::vector<Vector2>& points, const std::vector<float>& widths);

    std::vector<Triangle> _layers[4];  // ink, then the colors
    std::unique_ptr<engine::Mesh> _mesh;
};

}  // namespace fight
