#pragma once

#include <map>
#include <string>

#include "fight/figures/Skeleton.h"
#include "render/pipeline/MxEnvironmentSettings.h"

namespace fight {

/// The posture of a figure of any build, as seen from the side: x points ahead at the opponent, y
/// up, z at the viewer. `Solve` computes the elbows, knees and all bones.
///
/// Rotations are in degrees: x leans ahead, y twists toward the viewer, z tilts toward the viewer.
/// The lead side is the one away from the viewer, so that the chest is open to the viewer when the
/// lead side is ahead.
struct Pose {
    struct Hand {
        Vector3 At{0.3f, -0.5f, 0};   ///< relative to the shoulder, in arm lengths
        Vector3 Elbow{-0.4f, -1, 0};  ///< direction in which the elbow points
        float Twist = 0, Bend = 0;    ///< of the fist, in degrees
        float Size = 1;               ///< scale of the fist, larger if it approaches the viewer
        float Open = 0;               ///< above 0.5, the open hand is shown instead of the fist
        Vector3 Rush;                 ///< velocity in arm lengths per frame, which smears the hand
    };
    struct Foot {
        Vector3 At;               ///< ball of the foot, in leg lengths from the figure's origin
        Vector3 Knee{1, 0, 0};    ///< direction in which the knee points
        float Out = 0, Lift = 0;  ///< twist toward the viewer; how far the heel is lifted
        Vector3 Rush;             ///< like that of a hand
    };
    Vector3 HipsAt{0, 1, 0};  ///< in leg lengths; the hips are lowered if the legs are too short
    Vector3 HipsTurn, ChestTurn, HeadTurn;
    Vector3 Spin;       ///< rotates the whole body about its hips, with hands and feet
    float Stretch = 1;  ///< above 1 taller and thinner, below 1 squashed
    Hand LeadHand, RearHand;
    Foot LeadFoot, RearFoot;
    Vector3 Tool;  ///< direction of a tool in the rear hand; zero keeps it on the back
    /// The direction in which hair and cloth are blown. A length of 1 is as strong as gravity.
    Vector3 Flow{-0.1f, -1, 0};
    Vector3 Trail{-0.1f, -1, 0};  ///< the same for their tips, which lag behind
    /// Mouth: 1 is open. Brow: −1 is angry, 1 is afraid. Eyes: 0 is shut.
    float Mouth = 0, Brow = 0, Eyes = 1;

    /// How far each part of the body is on the way to the next pose. An attack starts in the hips
    /// and ends in the hand.
    struct Shares {
        float Hips, Chest, Hands;
    };
    static Pose Blend(const Pose& a, const Pose& b, const Shares& t);
    static Pose Blend(const Pose& a, const Pose& b, float t) { return Blend(a, b, {t, t, t}); }
    /// Returns the pose with the lead side and the rear side swapped.
    Pose Mirrored() const;
    /// Applies the fields of a JSON description to the pose. "up" raises hips and feet together.
    void Read(const base::Json& text);
};

/// How a bone transforms the surface around it.
struct Bent {
    Joint Now;
    Vector3 Scale = Vector3::One;
    Vector3 Smear;  ///< the surface is stretched against this direction; its length is the strength
};

/// The direction from which a figure is seen: the side that is near the viewer, or the front. From
/// the front, the right side counts as near.
enum class Viewer { Right, Left, Ahead };

/// Computes all bones of a figure that looks along its z axis. `seconds` is the time for the waves
/// that the wind makes in hair and cloth.
void Solve(const Pose& pose, const Skeleton& skeleton, Viewer viewer, float seconds,
           std::vector<Bent>& bones, const render::MxWindConfig& wind = {});

}  // namespace fight
