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

/// A mesh that moves by itself, around a point of its own.
struct MovingPart {
    Vector3 At;
    base::Json Moves;
    std::unique_ptr<engine::Mesh> Shape;
};

/// Builds the things of an arena's text: all that stands still becomes one mesh. What faces away
/// from the viewer, who looks along +z, is left out.
///
/// Things are `box`, `column`, `profile` (between an upper and a lower line), `puff`, `rope`,
/// `cloth`, `flame`, `things`, a `part` or a `row` of parts chosen by a seed; the shapes tell in
/// the source what else they read. All take "at" (the middle of the foot), "turn", "scale", "look",
/// "pair" (a mirrored twin) and "moves": a component that moves the thing, which gets a mesh of its
/// own. "looks" are surfaces: "color"; "tile" with "joint" and "second" for stones and planks, with
/// "lit" (a share of the tiles shines) for windows and ripples. Without tiles "second" rises from
/// below in dots. "glow" ignores light and haze.
class Mason {
public:
    /// `looks` and `parts` are those of the arena's text.
    Mason(const base::Json& looks, const base::Json& parts);

    void Build(const base::Json& things);

    std::unique_ptr<engine::Mesh> TakeStanding();
    std::vector<MovingPart> TakeMoving() { return std::move(_moving); }

private:
    /// What the shader needs to know of a surface, at each of its corners.
    struct Look {
        Color Base;      ///< alpha: how far it ignores light and haze
        Vector4 Second;  ///< another colour; w: which share of the tiles has it, −1 for a mixture
        Vector4 Tile;    ///< width, height, shift from row to row, joint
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
    /// What lies between an upper and a lower line: points x, top, bottom, from left to right.
    void Profile(const std::vector<Vector3>& points, float deep);
    void Puff(const base::Json& thing);
    void Rope(const base::Json& thing);
    void Cloth(const base::Json& thing);
    void Flame(const base::Json& thing);
    /// Corners run around it, from the lower left one to the right, as seen from its front. `size`
    /// is that of the whole face; normals are its own unless given.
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
