/*
 * Reads a stroke from JSON and draws it at a given age as blobs and ribbons of a pen. `Draw` gives
 * the pen its style, finds the shape's function by name and passes it a `Hand`, which bundles the
 * stroke, the age, the pen and two sources of random numbers. Nothing is kept between drawings:
 * places and outlines are computed anew from the age and the random numbers. `Pieces` restarts
 * from the same seed in each drawing, so a piece keeps its look only while the numbers before it
 * are drawn in the same order and count at any age.
 */
#include "fight/effects/Stroke.h"

#include <cmath>

#include "base/Exception.h"
#include "fight/core/Dice.h"
#include "fight/core/ReadText.h"

namespace fight {
namespace {

constexpr float Circle = 6.2831853f;

Vector2 Towards(float angle) { return {std::cos(angle), std::sin(angle)}; }
// Turns a vector by 90 degrees counterclockwise and keeps its length: (1, 0) becomes (0, 1).
Vector2 Side(Vector2 v) { return {-v.y, v.x}; }
float Mix(Vector2 ends, float t) { return ends.x + (ends.y - ends.x) * t; }
// Fast at first, then slowing down: at half the time, 1 - 0.5 * 0.5 * 0.5 = 0.875 of the way is
// done.
float EaseOut(float t) { return 1 - (1 - t) * (1 - t) * (1 - t); }
/// Rises from 0 to 1 at `top` and falls back to 0.
float Swell(float t, float top) { return t < top ? std::sqrt(t / top) : 1 - (t - top) / (1 - top); }

/// What all shapes share: the stroke, its age, the pen and random numbers.
struct Hand {
    const Stroke& S;
    float Age;
    Pen& To;
    Dice Pieces;   ///< same numbers in each drawing
    Dice Flicker;  ///< different numbers in each drawing

    float Reach() const { return Mix(S.Reach, EaseOut(Age)); }
    float Size() const { return Mix(S.Size, Age); }
    // Scales the height before adding `At`, so a flat stroke is squashed around its own centre.
    Vector2 Out(Vector2 v) const { return S.At + Vector2{v.x, v.y * S.Flat}; }
    /// Returns the direction of a piece. The pieces are spread evenly, with small random
    /// deviations.
    float Angle(int i) {
        // A piece stays within the middle 70% of its slot, so neighbours are at least 0.3 slots
        // apart. With four pieces, the first one at a random 0.5 gets 0.125 - 0.5 = -0.375, which
        // is -135 degrees for a spread of 360 and an aim of 0.
        const float even =
            (static_cast<float>(i) + Pieces.Between(0.15f, 0.85f)) / static_cast<float>(S.Count) -
            0.5f;
        return (S.Aim + even * S.Spread) / 360 * Circle;
    }
    /// Draws a diamond between two points.
    void Spike(Vector2 a, Vector2 b, float wide, float bulge = 0.35f) {
        const Vector2 along = b - a;
        const float length = std::sqrt(along.x * along.x + along.y * along.y);
        // Points this close give no direction, and the next step divides by the length.
        if (length < 1e-4f) return;
        // `Side(along)` is as long as `along`, so the division leaves half the width on either
        // side. `bulge` is the share of the way from `a` at which the diamond is widest.
        const Vector2 side = Side(along) * (wide / 2 / length), middle = a + along * bulge;
        To.Blob(middle, {a, middle + side, b, middle - side});
    }
};

// An irregular star. Toward the end, its rays fly off.
void Star(Hand& h) {
    // `hole` stays 0 for half of the lifetime and then grows to 0.5 * 1.7 = 0.85, so in the end
    // only the outer 15% of each ray is left.
    const float reach = h.Reach(), hole = std::max(0.f, h.Age - 0.5f) * 1.7f;
    const float turn = h.Flicker.Between(-0.06f, 0.06f);
    std::vector<Vector2> corners;
    for (int i = 0; i < h.S.Count; ++i) {
        const float step = Circle / static_cast<float>(h.S.Count);
        // A deviation of at most a fifth of a step keeps rays and notches in order around the
        // centre. `turn` is shared by all rays, so the star jitters as a whole.
        const float angle = step * (static_cast<float>(i) + h.Pieces.Between(-0.2f, 0.2f)) + turn;
        const float ray = reach * h.Pieces.Between(0.6f, 1);
        // Both random numbers of the ray are drawn before this branch, so the rays keep their
        // places when the star breaks up.
        if (hole > 0) {
            h.Spike(h.Out(Towards(angle) * (ray * hole)), h.Out(Towards(angle) * ray),
                    reach * step * (1.3f - h.Age), 0.25f);
            continue;
        }
        corners.push_back(h.Out(Towards(angle) * ray));
        // The notch between two rays. `Rough` is its distance from the centre as a share of the
        // reach.
        corners.push_back(h.Out(Towards(angle + step / 2) * (reach * h.S.Rough)));
    }
    if (hole <= 0) h.To.Blob(h.S.At, corners);
}

// A blot with round fingers, which grow while the blot shrinks.
void Splat(Hand& h) {
    // The fourth power keeps the blot large for long: 94% is left at half the time, nothing at the
    // end.
    const float left = 1 - std::pow(h.Age, 4.f);
    // The core falls from 66% to 36% of the reach while the fingers keep their share of it, so
    // they stand out more and more.
    const float reach = h.Reach() * left, core = reach * (0.66f - 0.3f * h.Age);
    std::vector<Vector2> fingers;  // angle, length
    for (int i = 0; i < h.S.Count; ++i) {
        fingers.push_back({h.Angle(i), reach * h.Pieces.Between(0.62f, 1.1f)});
    }
    // The corners are 0.07 radians apart, less than the smallest `thin` below, so no finger falls
    // between two of them.
    constexpr int Corners = 90;
    std::vector<Vector2> corners;
    for (int k = 0; k < Corners; ++k) {
        const float angle = static_cast<float>(k) / Corners * Circle;
        float far = core * (1 + 0.05f * std::sin(angle * 4 + fingers[0].y * 9));
        for (const Vector2 finger : fingers) {
            // Takes the difference the short way around the circle. For an angle of 6.2 and a
            // finger at 0.1, it is about -0.18 instead of 6.1.
            const float off = std::remainder(angle - finger.x, Circle);
            const float thin = 0.11f + 0.1f * (1 - h.Age);
            // The cube gives a finger a broad tip and steep flanks: its full length in the middle,
            // 37% at a distance of `thin`, almost nothing at twice that. The maximum joins the
            // fingers to the core without adding them up.
            far = std::max(far, finger.y * std::exp(-std::pow(std::abs(off) / thin, 3.f)));
        }
        corners.push_back(h.Out(Towards(angle) * far));
    }
    h.To.Blob(h.S.At, corners);
}

// Streaks that point away from the centre and are widest at 60% of their length. The constant part
// of the width keeps short ones from getting too thin.
void Lines(Hand& h) {
    for (int i = 0; i < h.S.Count; ++i) {
        const Vector2 way = Towards(h.Angle(i));
        const float far = h.Reach() * h.Pieces.Between(0.7f, 1.1f);
        const float length = h.Size() * h.Pieces.Between(0.5f, 1);
        h.Spike(h.Out(way * far), h.Out(way * (far + length)), length * 0.13f + 0.012f, 0.6f);
    }
}

// A ring of varying thickness, like a brush stroke. It breaks where it gets too thin.
void Ring(Hand& h) {
    const float reach = h.Reach(), thick = h.Size(), begin = h.Pieces.Between(0, Circle);
    std::vector<Vector2> points;
    std::vector<float> widths;
    constexpr int Steps = 48;
    // Includes the full turn, so that the last point meets the first. The waves below repeat a
    // whole number of times per turn, so the widths match there too.
    for (int i = 0; i <= Steps; ++i) {
        const float angle = static_cast<float>(i) / Steps * Circle;
        const float wave = std::sin(angle * 3 + begin) + 0.6f * std::sin(angle * 5 + begin * 2);
        // `wave` stays within 1.6 of zero. At age 0 the width is thus at least 1 - 1.6 * 0.3 =
        // 0.52 of `thick`, and the ring is whole. At half the time the factor can reach 1 - 1.6 *
        // 0.75 = -0.2, which leaves gaps.
        const float width = thick * (1 + wave * (0.3f + h.Age * 0.9f)) * (1 - 0.6f * h.Age);
        if (width > 0.08f * thick) {
            points.push_back(h.Out(Towards(angle + begin) * reach));
            widths.push_back(width);
        }
        // Ends the current piece at a gap or after the last step. Several thin steps in a row pass
        // empty lists, so `Ribbon` has to accept these.
        if (width <= 0.08f * thick || i == Steps) {
            h.To.Ribbon(points, widths);
            points.clear();
            widths.clear();
        }
    }
}

void Puffs(Hand& h) {
    for (int i = 0; i < h.S.Count; ++i) {
        const float angle = h.Angle(i);
        const float far = h.Reach() * h.Pieces.Between(0.45f, 1);
        const float size = h.S.Size.x * h.Pieces.Between(0.55f, 1) * Swell(h.Age, 0.3f);
        // The fall is applied after `Out`, so `Flat` doesn't reduce it. It is linear here, unlike
        // that of thrown pieces.
        const Vector2 at = h.Out(Towards(angle) * far) - Vector2{0, h.S.Fall * h.Age};
        const float bumps = h.Pieces.Between(0, Circle);
        std::vector<Vector2> corners;
        for (int k = 0; k < 18; ++k) {
            const float around = static_cast<float>(k) / 18 * Circle;
            // The absolute sine repeats every 1/5 of the circle, which gives five bumps and no
            // seam where the outline closes.
            const float r = size * (0.88f + 0.14f * std::abs(std::sin(around * 2.5f + bumps)));
            corners.push_back(at + Towards(around) * r);
        }
        // Tested only after all random numbers of the puff are drawn, so leaving one out doesn't
        // change the next ones.
        if (size > 0.01f) h.To.Blob(at, corners);
    }
}

// Returns the position of a thrown piece.
Vector2 Thrown(const Hand& h, float angle, float far, float age) {
    // The flight slows down while the fall speeds up, which makes an arc. At age 1, the piece has
    // flown `far` and fallen by `Fall`.
    return h.Out(Towards(angle) * (far * EaseOut(age))) - Vector2{0, h.S.Fall * age * age};
}

void Shards(Hand& h) {
    for (int i = 0; i < h.S.Count; ++i) {
        const float angle = h.Angle(i), far = h.S.Reach.y * h.Pieces.Between(0.35f, 1);
        const float size = h.Size() * h.Pieces.Between(0.4f, 1);
        // A random start angle plus a steady spin of up to 5 radians over the lifetime, in either
        // direction.
        const float turn = h.Pieces.Between(0, Circle) + h.Age * h.Pieces.Between(-5, 5);
        const Vector2 at = Thrown(h, angle, far, h.Age) + Towards(angle) * h.S.Reach.x;
        std::vector<Vector2> corners;
        for (int k = 0; k < 5; ++k) {
            // Corners move by at most 0.3 of their step, so they can't change places and the
            // outline doesn't cross itself.
            const float around =
                turn + (static_cast<float>(k) + h.Pieces.Between(-0.3f, 0.3f)) / 5 * Circle;
            corners.push_back(at + Towards(around) * (size * h.Pieces.Between(0.6f, 1)));
        }
        h.To.Blob(at, corners);
    }
}

void Drops(Hand& h) {
    for (int i = 0; i < h.S.Count; ++i) {
        const float angle = h.Angle(i), far = h.S.Reach.y * h.Pieces.Between(0.3f, 1);
        const float size = h.Size() * h.Pieces.Between(0.3f, 1.1f);
        const Vector2 start = Towards(angle) * (h.S.Reach.x * h.Pieces.Between(0.5f, 1.1f));
        const Vector2 at = Thrown(h, angle, far, h.Age) + start;
        // The position a little earlier gives the direction of flight, including the fall. `start`
        // is in both positions and cancels out.
        const Vector2 before = Thrown(h, angle, far, std::max(0.f, h.Age - 0.12f)) + start;
        Vector2 way = at - before;
        const float speed = std::sqrt(way.x * way.x + way.y * way.y);
        // At age 0 both positions are the same, so there is no direction to normalize, and the
        // drop points down.
        way = speed > 1e-4f ? way / speed : Vector2{0, -1};
        // Round at the front, pointed at the back.
        const Vector2 side = Side(way);
        // The tail is the first corner. It lengthens with speed, up to 1.2 + 2.5 = 3.7 times the
        // size behind the centre.
        std::vector<Vector2> corners{at - way * (size * 1.2f + std::min(speed, size * 2.5f))};
        // Seven corners from -112 to 112 degrees around the direction of flight form the round
        // front; the tail closes the outline.
        for (int k = 0; k <= 6; ++k) {
            const float around = (static_cast<float>(k) / 6 - 0.5f) * 0.62f * Circle;
            corners.push_back(at + way * (std::cos(around) * size) -
                              side * (std::sin(around) * size));
        }
        h.To.Blob(at, corners);
    }
}

// Lightning: thick zigzags that change with each drawing. Every other one has a branch.
void Bolts(Hand& h) {
    // Draws one bolt that bends to one side and then to the other, and returns the second bend so
    // that a branch can start there. The sign of `first` selects the side of the first bend. The
    // bends are in proportion to the bolt's length, as `Side` keeps that length.
    const auto zigzag = [&](Vector2 from, Vector2 to, float wide, float first) {
        const Vector2 side = Side(to - from) * (0.19f * h.S.Rough * first);
        const float a = h.Flicker.Between(0.28f, 0.42f), b = h.Flicker.Between(0.5f, 0.62f);
        const Vector2 knee = from + (to - from) * b - side * 0.7f;
        h.To.Ribbon({from, from + (to - from) * a + side, knee, to},
                    {wide * 0.5f, wide, wide * 0.8f, 0});
        return knee;
    };
    for (int i = 0; i < h.S.Count; ++i) {
        const Vector2 way = Towards(h.Angle(i) + h.Flicker.Between(-0.14f, 0.14f));
        const float far = h.Reach() * h.Pieces.Between(0.75f, 1), thick = h.Size();
        // The inner end rests at 10% of the distance until an age of about 0.57 and then moves out
        // to 75%, so the bolt vanishes from the inside.
        const Vector2 from = h.Out(way * (far * std::max(0.1f, h.Age * 1.5f - 0.75f)));
        const float first = h.Flicker.Throw() < 0.5f ? 1.f : -1.f;
        const Vector2 knee = zigzag(from, h.Out(way * far), thick, first);
        if (i % 2) continue;
        // The branch ends a little short of the main bolt and to its side, at 40% of the distance.
        const Vector2 end = h.Out(way * (far * 0.85f)) + Side(way) * (far * 0.4f * first);
        zigzag(knee, end, thick * 0.6f, -first);
    }
}

// Flames that rise from an arc or, if `Flat` is small, from a line.
void Flames(Hand& h) {
    for (int i = 0; i < h.S.Count; ++i) {
        const float angle = h.Angle(i);
        const float high = h.S.Size.x * h.Pieces.Between(0.5f, 1) * Swell(h.Age, 0.35f) *
                           h.Flicker.Between(0.8f, 1.15f);
        const Vector2 way = Towards(angle);
        // `Rough` turns the flame from its own direction at 0 to straight up at 1.
        const Vector2 up = (way * (1 - h.S.Rough) + Vector2{0, h.S.Rough}) * high;
        // Neighbours sway to opposite sides, by 10% to 24% of their height.
        const Vector2 side = Side(up) * (h.Flicker.Between(0.1f, 0.24f) * (i % 2 ? 1.f : -1.f));
        // `Size.y` isn't a size here but the height by which the foot has risen at the end.
        const Vector2 foot = h.Out(way * h.Reach()) + Vector2{0, h.S.Size.y * h.Age * h.Age};
        const float wide = high * 0.42f;
        if (high < 0.02f) continue;
        // An S-curve: the middle leans to one side, the part below the tip to the other. The flame
        // is widest at 38% of its height and ends in a point.
        h.To.Ribbon({foot, foot + up * 0.16f + side * 0.5f, foot + up * 0.38f + side,
                     foot + up * 0.64f + side * 0.4f, foot + up * 0.85f - side * 0.4f, foot + up},
                    {wide * 0.35f, wide * 0.9f, wide, wide * 0.68f, wide * 0.3f, 0});
    }
}

// Crescents that roll outward.
void Waves(Hand& h) {
    for (int i = 0; i < h.S.Count; ++i) {
        const float angle = h.Angle(i), reach = h.Reach() * h.Pieces.Between(0.7f, 1);
        const float thick = h.S.Size.x * Swell(h.Age, 0.35f) * h.Pieces.Between(0.7f, 1);
        // Half the opening angle in radians; the crescent widens from 0.5 to 0.85.
        const float opens = 0.5f + 0.35f * h.Age;
        std::vector<Vector2> points;
        std::vector<float> widths;
        for (int k = 0; k <= 14; ++k) {
            const float t = static_cast<float>(k) / 14;
            // The upper end curls back.
            const float curl = t > 0.7f ? (t - 0.7f) * (t - 0.7f) * 3.2f : 0;
            const Vector2 way = Towards(angle + (t - 0.5f) * 2 * opens);
            // At the last point, `curl` is 0.3 * 0.3 * 3.2 = 0.288, so the end is drawn in to 71%
            // of the reach.
            points.push_back(h.Out(way * (reach * (1 - curl))));
            // The constant must stay below pi. Above it, the sine at `t` = 1 would be negative,
            // and its power with a fractional exponent would not be a number.
            widths.push_back(thick * std::pow(std::sin(t * 3.14159f), 0.8f) * (0.7f + 0.6f * t));
        }
        h.To.Ribbon(points, widths);
    }
}

// Spirals that turn while they grow or shrink.
void Wisps(Hand& h) {
    for (int i = 0; i < h.S.Count; ++i) {
        const float angle = h.Angle(i) + h.Age * 2.6f,
                    reach = h.Reach() * h.Pieces.Between(0.7f, 1);
        const float thick = h.S.Size.x * Swell(h.Age, 0.3f) * h.Pieces.Between(0.7f, 1);
        std::vector<Vector2> points;
        std::vector<float> widths;
        for (int k = 0; k <= 16; ++k) {
            const float t = static_cast<float>(k) / 16;
            const float wave = 1 + 0.1f * h.S.Rough * std::sin(t * 9 + h.Age * 8);
            // The spiral runs from a quarter of the reach to all of it while it turns by 2.3
            // radians.
            points.push_back(
                h.Out(Towards(angle + t * 2.3f) * (reach * (0.25f + 0.75f * t) * wave)));
            // The exponent moves the thickest point from the middle to about 37% of the length,
            // nearer the centre.
            widths.push_back(thick * std::sin(std::pow(t, 0.7f) * 3.14159f));
        }
        h.To.Ribbon(points, widths);
    }
}

// A brush stroke along a path. Its end follows its tip.
void Sweep(Hand& h) {
    if (h.S.Way.size() != 3) throw base::FormatError("a sweep needs a path of three points");
    // The tip arrives at an age of 0.59, while the end sets out at 0.33 and arrives at 1. At half
    // the time, the stroke covers the path from 0.25 to almost 1.
    const float tip = EaseOut(std::min(1.f, h.Age * 1.7f)),
                end = std::max(0.f, h.Age * 1.5f - 0.5f);
    for (int i = 0; i < h.S.Count; ++i) {
        // Places the strokes side by side from -0.5 to 0.5. A single one stays in the middle,
        // which also avoids a division by zero.
        const float shift =
            h.S.Count > 1 ? static_cast<float>(i) / static_cast<float>(h.S.Count - 1) - 0.5f : 0;
        const float late = h.Pieces.Between(0, h.S.Count > 1 ? 0.25f : 0);
        std::vector<Vector2> points;
        std::vector<float> widths;
        constexpr int Steps = 22;
        for (int k = 0; k <= Steps; ++k) {
            const float share = static_cast<float>(k) / Steps;
            const float t = end + late + (tip - late - end) * share;
            // Nothing is left between end and tip, as at ages 0 and 1. `Ribbon` then gets empty
            // lists.
            if (tip - late <= end + late) break;
            // A quadratic Bézier curve: it starts at the first point, ends at the third and is
            // only pulled towards the second.
            const Vector2 at = h.S.Way[0] * ((1 - t) * (1 - t)) + h.S.Way[1] * (2 * t * (1 - t)) +
                               h.S.Way[2] * (t * t);
            // Half the derivative of the curve, which is enough because only its direction is
            // used.
            const Vector2 along =
                (h.S.Way[1] - h.S.Way[0]) * (1 - t) + (h.S.Way[2] - h.S.Way[1]) * t;
            // The alternating sign makes the edge jagged, and the random part changes it with each
            // drawing.
            const float rough = h.S.Rough * (k % 2 ? 1.f : -1.f) * h.Flicker.Between(0.2f, 1);
            const Vector2 side =
                Side(along) / std::max(0.01f, std::sqrt(along.x * along.x + along.y * along.y));
            points.push_back(h.S.At + at + side * (shift * h.S.Reach.x * 2));
            // Thin at the end, then slowly thicker, with a short round tip. The maximum guards the
            // root against rounding below zero.
            const float taper =
                std::pow(share, 0.8f) * std::sqrt(std::max(0.f, 1 - std::pow(share, 5.f)));
            widths.push_back(h.S.Size.x * taper * (1 + rough) * (1 - 0.5f * h.Age));
        }
        h.To.Ribbon(points, widths);
    }
}

// Small stars with four rays.
void Glints(Hand& h) {
    for (int i = 0; i < h.S.Count; ++i) {
        const float angle = h.Angle(i), far = h.Reach() * h.Pieces.Between(0.35f, 1);
        const float late = h.Pieces.Between(0, 0.5f);
        // Each glint lives for half of the stroke's lifetime and starts in its first half, so all
        // are gone at the end. One with a `late` of 0.4 is at its largest at 0.4 + 0.4 * 0.5 =
        // 0.6.
        const float age = (h.Age - late) / 0.5f;
        if (age <= 0 || age >= 1) continue;
        const float size = h.S.Size.x * h.Pieces.Between(0.5f, 1) * Swell(age, 0.4f);
        const Vector2 at = h.Out(Towards(angle) * far) - Vector2{0, h.S.Fall * h.Age * h.Age};
        std::vector<Vector2> corners;
        for (int k = 0; k < 8; ++k) {
            corners.push_back(at + Towards(static_cast<float>(k) / 8 * Circle) *
                                       (k % 2 ? size * 0.34f : size));
        }
        h.To.Blob(at, corners);
    }
}

// The names are those that "draw" can have in JSON. A new shape needs a function and an entry
// here.
constexpr std::pair<const char*, void (*)(Hand&)> Shapes[] = {
    {"star", Star},     {"splat", Splat}, {"lines", Lines},  {"ring", Ring},     {"puffs", Puffs},
    {"shards", Shards}, {"drops", Drops}, {"bolts", Bolts},  {"flames", Flames}, {"waves", Waves},
    {"wisps", Wisps},   {"sweep", Sweep}, {"glints", Glints}};

}  // namespace

// Only "draw" and "colors" are required; the rest has defaults. Lengths are multiplied by `size`,
// so a "reach" of [0.2, 1] at size 2 becomes 0.4 and 2. The shape's name isn't checked until
// `Draw`.
Stroke::Stroke(const base::Json& text, float size) {
    const auto number = [&](const char* name, float usual) { return text.value(name, usual); };
    const auto pair = [&](const char* name, Vector2 usual) {
        if (!text.contains(name)) return usual;
        if (text[name].is_number())
            return Vector2{text[name].get<float>(), text[name].get<float>()};
        return Vector2{text[name].at(0).get<float>(), text[name].at(1).get<float>()};
    };
    Shape = text.at("draw").get<std::string>();
    From = pair("time", {0, 0}).x;
    To = pair("time", {0, 0}).y;
    Strong = number("strong", 0);
    Count = text.value("count", 1);
    At = pair("at", {}) * size;
    Reach = pair("reach", {0, 0.5f}) * size;
    Size = pair("size", {0.1f, 0.1f}) * size;
    Aim = number("aim", 0);
    Spread = number("spread", 360);
    Fall = number("fall", 0) * size;
    Flat = number("flat", 1);
    // Needs `Shape`, which is therefore read first. The default differs because each shape uses
    // the value in its own way: as the depth of a star's notches, for example, or the jagged edge
    // of a sweep.
    Rough = number("rough", Shape == "sweep" ? 0.f : Shape == "star" ? 0.42f : 1.f);
    if (text.contains("way")) {
        for (const base::Json& point : text["way"]) {
            Way.push_back(Vector2{point.at(0).get<float>(), point.at(1).get<float>()} * size);
        }
    }
    for (const base::Json& color : text.at("colors")) Colors.push_back(ReadColor(color));
    Line = ReadColor(text.value("line", "#0D0A17"));
    Ink = number("ink", 0.018f);
    Depth = number("depth", 0);
}

void Draw(const Stroke& stroke, float age, std::uint32_t seed, std::uint32_t drawing, Pen& pen) {
    pen.Colors = stroke.Colors;
    pen.Line = stroke.Line;
    pen.Ink = stroke.Ink;
    pen.Depth = stroke.Depth;
    pen.Light = stroke.Shape == "puffs" ? Vector2{-0.3f, 0.55f} : Vector2{};
    // Adding 1 to `drawing` keeps the first drawing's flicker from using the seed of the pieces.
    // With seed 7, the drawings 0 and 1 flicker with 1007 and 2007.
    Hand hand{stroke, age, pen, Dice(seed), Dice(seed + 1000 * (drawing + 1))};
    for (const auto& [name, draw] : Shapes) {
        if (stroke.Shape == name) {
            draw(hand);
            pen.Lift();
            return;
        }
    }
    throw base::FormatError("an effect draws an unknown shape: " + stroke.Shape);
}

}  // namespace fight
