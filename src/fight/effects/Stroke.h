#pragma once

#include "base/Json.h"
#include "fight/effects/Pen.h"

namespace fight {

/// One of the things that an effect draws: pieces of a shape that fly out of a point, or into it.
/// Its text has these fields by their names in lower case; "draw" is the shape, "time" has both
/// times, and pairs may be one number.
struct Stroke {
    /// `size` stretches all but the ink.
    Stroke(const base::Json& text, float size);

    std::string Shape;
    float From, To;  ///< when it is there, in seconds
    float Strong;    ///< only hits of at least this strength have it
    int Count;
    Vector2 At;
    Vector2 Reach;             ///< how far from there its pieces are at first and at last
    Vector2 Size;              ///< of a piece, at first and at last
    float Aim, Spread;         ///< in degrees; 0 is ahead, 90 up
    float Fall;                ///< how far its pieces have fallen at the end
    float Flat;                ///< lower than wide: 1 is round, 0.3 lies on the floor
    float Rough;               ///< how uneven it is
    std::vector<Vector2> Way;  ///< for "sweep": begin, bend, end
    std::vector<Color> Colors;
    Color Line;
    float Ink, Depth;
};

/// Draws it at a share of its life. The same `seed` gives the same pieces, `drawing` lets them
/// flicker.
void Draw(const Stroke& stroke, float age, std::uint32_t seed, std::uint32_t drawing, Pen& pen);

}  // namespace fight
