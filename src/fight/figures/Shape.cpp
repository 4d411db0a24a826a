/*
 * Turns JSON descriptions of body parts into shapes in the figure's space and measures how far a
 * point lies from all of them together. A list is unrolled first: repeats become single entries,
 * strands become chains of cones, and bone names become indices. Each entry is then scaled,
 * mirrored and placed by the rest joint of its bone. The distance function folds the shapes in
 * list order into one signed value, negative inside, so the order of the JSON entries is part of
 * the result.
 */
#include "fight/figures/Shape.h"

#include "base/Exception.h"

namespace fight {
namespace {

using enum Bones::Bone;
using Bones::ToRight;

// `side` is the factor for x coordinates, 1 or −1.
Shape ReadShape(const base::Json& text, const Skeleton& skeleton, int bone, float side,
                const Girth* girth) {
    Shape shape;
    shape.Bone = bone;
    shape.IsCut = text.value("cut", false);
    shape.Soft = text.value("soft", 0.f);

    const int left = bone >= RightEye && bone < Bones::Count ? bone - ToRight : bone;
    const bool isLimb =
        left >= LeftShoulder && left <= LeftLowerLeg && left != LeftHand && left != LeftPalm;
    const float thick = girth ? (*girth)[bone] : 1;
    // On limbs, y is a fraction of the bone: 0.5 on an arm of length 0.28 is 0.14. Anatomy from
    // the hips to the neck follows the bone's length ratio in y, while on the remaining bones
    // girth scales it evenly in all directions.
    const float along = isLimb  ? skeleton.Length(bone)
                        : girth ? (bone <= Neck ? skeleton.Ratio(bone) : thick)
                                : 1;
    const auto point = [&](const char* name) {
        const Vector3 v = ReadVector(text.at(name));
        return Vector3{v.x * side * thick, v.y * along, v.z * thick};
    };
    Vector3 turn = text.contains("turn") ? ReadVector(text["turn"]) : Vector3{};
    // Mirroring at the plane x = 0 keeps a rotation about x as it is and reverses those about y
    // and z.
    if (side < 0) turn = {turn.x, -turn.y, -turn.z};
    const Joint& joint = skeleton.Rest()[bone];
    const Quaternion axes = joint.Turn * Quaternion::Euler(turn);

    const Vector3 stretch = text.contains("stretch") ? ReadVector(text["stretch"]) : Vector3::One;
    shape.Narrowest = std::min({stretch.x, stretch.y, stretch.z});
    // Because of the division, a dot product with an axis gives unstretched coordinates: with a
    // stretch of 2, a point 0.1 out along x reads as 0.05.
    shape.Axes[0] = axes * Vector3{1 / stretch.x, 0, 0};
    shape.Axes[1] = axes * Vector3{0, 1 / stretch.y, 0};
    shape.Axes[2] = axes * Vector3{0, 0, 1 / stretch.z};
    const base::Json& r = text.at("r");
    shape.RadiusA = (r.is_array() ? r.at(0) : r).get<float>() * thick;
    shape.RadiusB = (r.is_array() ? r.at(1) : r).get<float>() * thick;

    shape.IsBox = text.contains("box");
    const bool isBall = text.contains("at");
    const Vector3 from = point(isBall ? "at" : "from");
    shape.Middle = joint.At + joint.Turn * from;
    if (shape.IsBox) {
        const Vector3 half = ReadVector(text["box"]) * thick;
        // The rounding is taken off here because `Distance` adds it back. A half size of 0.1 with
        // a radius of 0.02 stores 0.08, and the face stays at 0.1.
        shape.Along = half - Vector3::One * shape.RadiusA;
    } else if (!isBall) {
        // For a ball, `Along` stays zero, which makes it a cone without length that only uses
        // `RadiusA`.
        const Vector3 way = joint.Turn * (point("to") - from);
        for (int i = 0; i < 3; ++i) (&shape.Along.x)[i] = Dot(way, shape.Axes[i]);
    }
    return shape;
}

// Adds hair or cloth: a cone for each bone, with a radius for each point of the strand.
void ReadStrand(const base::Json& text, const Skeleton& skeleton, std::vector<Shape>& shapes) {
    const std::string name = text.at("strand").get<std::string>();
    const int first = skeleton.Find(name + "0").front();
    for (const Strand& strand : skeleton.Strands()) {
        if (strand.First != first) continue;
        for (size_t i = 0; i + 1 < strand.Points.size(); ++i) {
            // The copy hands "soft", "stretch" and the like on to each cone. The joint of the bone
            // lies on the strand's point, so the ends are given relative to that point.
            base::Json link = text;
            const auto add = [&](Vector3 from, Vector3 to, float atFrom, float atTo) {
                link["from"] = {from.x, from.y, from.z};
                link["to"] = {to.x, to.y, to.z};
                link["r"] = {atFrom, atTo};
                const int bone = first + static_cast<int>(i);
                shapes.push_back(ReadShape(link, skeleton, bone, 1, nullptr));
            };
            const Vector3 way = strand.Points[i + 1] - strand.Points[i];
            const float thick = text.at("r").at(i), thin = text.at("r").at(i + 1);
            // The core has to come first, with the softness from the text. The lobes then blend
            // into it with a softness of their own.
            add({}, way, thick, thin);

            // Lobes are slanted and alternate between both sides.
            const int lobes = text.value("lobes", 0);
            const Vector3 along = way.Normalized(), aside = Cross(along, {0, 0, 1}).Normalized();
            link["soft"] = 0.004f;
            for (int n = 0; n < lobes; ++n) {
                const float t = (static_cast<float>(n) + 0.5f) / static_cast<float>(lobes);
                const float r = engine::Lerp(thick, thin, t);
                // The count runs on across bones. With 3 lobes, the first bone ends with number 2
                // and the next begins with 3, on the other side.
                const float side = (static_cast<int>(i) * lobes + n) % 2 ? r : -r;
                add(way * t - along * (r * 0.75f) + aside * (side * 0.7f),
                    way * t + along * (r * 0.7f) - aside * (side * 0.3f), r, r * 0.6f);
            }
        }
    }
}

}  // namespace

// Works in the unstretched axes, where the cone is round and the box has its plain form. One unit
// there is at least `Narrowest` long in the figure's space, hence the factor at the end.
float Shape::Distance(Vector3 p) const {
    const Vector3 from = p - Middle;
    const Vector3 q{Dot(from, Axes[0]), Dot(from, Axes[1]), Dot(from, Axes[2])};
    if (IsBox) {
        const Vector3 d{std::abs(q.x) - Along.x, std::abs(q.y) - Along.y, std::abs(q.z) - Along.z};
        const Vector3 out{std::max(d.x, 0.f), std::max(d.y, 0.f), std::max(d.z, 0.f)};
        // Outside the box this is 0 and `out` gives the distance. Inside, `out` is zero and the
        // nearest face gives a negative depth.
        const float in = std::min(std::max({d.x, d.y, d.z}), 0.f);
        return (std::sqrt(out.SqrLength()) + in - RadiusA) * Narrowest;
    }
    const float length = Along.SqrLength();
    // The check avoids a division by zero for balls. Between radii of 0.04 and 0.02, t = 0.5 gives
    // a radius of 0.03.
    const float t = length > 1e-9f ? engine::Clamp01(Dot(q, Along) / length) : 0;
    return (std::sqrt((q - Along * t).SqrLength()) - (RadiusA + (RadiusB - RadiusA) * t)) *
           Narrowest;
}

float Shape::Reach() const {
    float widest = 0;
    // The length of an axis is the inverse of its stretch, so the shortest axis gives the largest
    // stretch.
    for (const Vector3& axis : Axes) widest = std::max(widest, 1 / std::sqrt(axis.SqrLength()));
    return (std::sqrt(Along.SqrLength()) + std::max(RadiusA, RadiusB)) * widest;
}

void ReadShapes(const base::Json& list, const Skeleton& skeleton, const Girth* girth,
                std::vector<Shape>& shapes) {
    for (const base::Json& text : list) {
        if (text.contains("times")) {
            base::Json one = text;
            // Otherwise the recursive call would unroll the same entry without end.
            one.erase("times");
            const Vector3 step = ReadVector(text.at("step"));
            for (int n = text["times"].get<int>(); n > 0; --n) {
                ReadShapes(base::Json::array({one}), skeleton, girth, shapes);
                for (const char* end : {"at", "from", "to"}) {
                    if (!one.contains(end)) continue;
                    // A start at 0 with a step of 0.1 and 3 repeats gives 0, 0.1 and 0.2. The step
                    // has the units of the ends, so its y is a fraction of the bone on limbs.
                    const Vector3 next = ReadVector(one[end]) + step;
                    one[end] = {next.x, next.y, next.z};
                }
            }
            continue;
        }
        if (text.contains("strand")) {
            ReadStrand(text, skeleton, shapes);
            continue;
        }
        for (const int bone : skeleton.Find(text.at("on").get<std::string>())) {
            const bool isRight = bone >= RightEye && bone < Bones::Count;
            const bool isLeft = bone >= LeftEye && bone < RightEye;
            // On the left side, the x axis of arms and legs points outward. That of all other bones
            // points to the right.
            const bool isTurned = (bone >= LeftShoulder && bone <= LeftLowerLeg) ||
                                  (bone >= RightShoulder && bone <= RightLowerLeg);
            // An x of 0.02 on "eye" thus becomes −0.02 for the left eye and stays 0.02 for the
            // right one.
            const float side = isTurned ? (isRight ? -1.f : 1.f) : (isLeft ? -1.f : 1.f);
            shapes.push_back(ReadShape(text, skeleton, bone, side, girth));
            // The mirror plane is the bone's own, so a pair on "arm" makes four shapes, two on
            // each arm.
            if (text.value("pair", false)) {
                shapes.push_back(ReadShape(text, skeleton, bone, -side, girth));
            }
        }
    }
}

// An empty list gives 10, which counts as far outside. A cut only affects the shapes before it, so
// a cut at the start of the list removes nothing.
float Distance(const std::vector<const Shape*>& shapes, Vector3 p) {
    float all = 10;
    for (const Shape* shape : shapes) {
        const float d = shape->IsCut ? -shape->Distance(p) : shape->Distance(p);
        const float near = std::max(shape->Soft - std::abs(all - d), 0.f);
        // Fills the crease where two surfaces are about equally far away. With a softness of 0.04
        // and both distances at 0.01, `melt` is 0.01 and the joint surface passes through the
        // point. A softness of 0 never reaches the division.
        const float melt = near > 0 ? near * near / shape->Soft * 0.25f : 0;
        all = shape->IsCut ? std::max(all, d) + melt : std::min(all, d) - melt;
    }
    return all;
}

}  // namespace fight
