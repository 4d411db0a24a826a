#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/Json.h"
#include "engine/graphics/Mesh.h"
#include "fight/core/Dice.h"
#include "fight/core/ReadText.h"

namespace fight {

using engine::Color, engine::Matrix4x4, engine::Vector2, engine::Vector3, engine::Vector4;

/// A thing that a component moves, as described by `Moves`. `Shape` is relative to `At`.
struct MovingPart {
    Vector3 At;
    base::Json Moves;
    std::unique_ptr<engine::Mesh> Shape;
};

/// Builds the meshes of the things in an arena's description. All static things are merged into one
/// mesh. Since the viewer looks along +z, boxes and profiles have no back.
///
/// Each thing has one of the shapes `box`, `column`, `profile` (the area between an upper and a
/// lower outline), `puff`, `rope`, `cloth` and `flame`, or consists of a list of `things`, of a
/// named `part`, or of a `row` of randomly chosen parts. The fields of each shape are described in
/// the source file. All things accept "at" (the center of the base), "turn", "scale", "look",
/// "pair" (adds a mirrored copy) and "moves" (a component that moves the thing, which then gets a
/// mesh of its own).
///
/// A look describes a surface. "color" is its base color. "tile" divides it into stones or planks,
/// separated by a "joint" and mixed with the "second" color. "lit" makes that share of the tiles
/// shine instead, for windows and ripples. Without tiles, "second" fades in toward the bottom as a
/// dot pattern. "glow" makes the surface ignore light and haze.
class Mason {
public:
    /// `looks` and `parts` are the fields of that name in the arena's description.
    Mason(const base::Json& looks, const base::Json& parts);

    void Build(const base::Json& things);

    std::unique_ptr<engine::Mesh> TakeStanding();
    std::vector<MovingPart> TakeMoving() { return std::move(_moving); }

private:
    /// The surface parameters that are passed to the shader with each vertex.
    struct Look {
        Color Base;  ///< alpha: how far the surface ignores light and haze
        /// The second color. `w` is the share of tiles that shine in it, or −1 to mix it in at
        /// random.
        Vector4 Second;
        Vector4 Tile;  ///< width, height, offset from row to row, width of the joint
        float Blink = 0, Flow = 0;
    };
    struct Corner {
        Vector3 At;
        Vector2 Uv;
        float Sway = 0;
    };

    void BuildOne(const base::Json& thing);
    void Row(const base::Json& thing);
    void Box(Vector3 size);
    void Column(const base::Json& thing);
    /// Fills the area between an upper and a lower outline. Each point is (x, top, bottom), and
    /// they are sorted from left to right.
    void Profile(const std::vector<Vector3>& points, float deep);
    void Puff(const base::Json& thing);
    void Rope(const base::Json& thing);
    void Cloth(const base::Json& thing);
    void Flame(const base::Json& thing);
    /// Adds a quadrilateral. Seen from the front, its corners are ordered lower left, lower right,
    /// upper right, upper left. `size` is that of the whole surface that the quadrilateral belongs
    /// to. Without `normals`, all corners get the face normal.
    void Face(const Corner (&corners)[4], Vector2 size, const Vector3* normals = nullptr);
    void Flat(Vector3 lowerLeft, Vector3 right, Vector3 up);

    std::map<std::string, Look> _looks;
    const base::Json& _parts;
    const Look* _look = nullptr;
    Matrix4x4 _place;
    float _phase = 0;
    std::unique_ptr<engine::Mesh> _mesh;
    std::vector<MovingPart> _moving;
};

}  // namespace fight
