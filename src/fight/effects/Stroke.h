#pragma once

#include "base/Json.h"
#include "fight/effects/Pen.h"

namespace fight {

/// One element of a drawn effect: pieces of the same shape that fly out of a point or into it. The
/// fields of its JSON description have the members' names in lower case, except "draw" for `Shape`
/// and "time" for `From` and `To`. A pair of equal numbers can be written as one number.
struct Stroke {
    /// `size` scales everything but the ink.
    Stroke(const base::Json& text, float size);

    std::string Shape;
    float From, To;  ///< when the stroke appears and disappears, in seconds
    float Strong;    ///< only hits of at least this strength show the stroke
    int Count;
    Vector2 At;
    Vector2 Reach;             ///< distance of the pieces from `At`, at the start and at the end
    Vector2 Size;              ///< size of a piece, at the start and at the end
    float Aim, Spread;         ///< in degrees; 0 is ahead, 90 is up
    float Fall;                ///< how far the pieces have fallen at the end
    float Flat;                ///< vertical scale: 1 is round, 0.3 seems to lie on the floor
    float Rough;               ///< irregularity of the pieces
    std::vector<Vector2> Way;  ///< for "sweep": start, bend and end of the path
    std::vector<Color> Colors;
    Color Line;
    float Ink, Depth;
};

/// Draws the stroke at `age`, which is the share of its lifetime that has passed. The same `seed`
/// produces the same pieces, and a different `drawing` makes them flicker.
void Draw(const Stroke& stroke, float age, std::uint32_t seed, std::uint32_t drawing, Pen& pen);

}  // namespace fight
