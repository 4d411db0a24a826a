#pragma once

#include <map>
#include <string>

#include "fight/figures/Skeleton.h"
#include "render/pipeline/MxEnvironmentSettings.h"

namespace fight {

/// How a figure of any build stands, as seen from the side: x ahead to the opponent, y up, z to the
/// viewer. `Solve` finds elbows, knees and all bones.
///
/// Turns are degrees: lean ahead, twist to the viewer, tilt to the viewer. The chest is open to the
/// viewer when the lead side, the far one, is ahead.
struct Pose {
    struct Hand {
        Vector3 At{0.3f, -0.5f, 0};   ///< from the shoulder, in arm's lengths
        Vector3 Elbow{-0.4f, -1, 0};  ///< where the elbow points
        float Twist = 0, Bend = 0;    ///< of the fist, in degrees
        float Size = 1;               ///< a fist that comes at you is bigger
        float Open = 0;               ///< above a half: no fist
        Vector3 Rush;                 ///< how it flies, in arm's lengths a frame: it smears
    };
    struct Foot {
        Vector3 At;               ///< the ball of the foot, in leg's lengths from the middle
        Vector3 Knee{1, 0, 0};    ///< where the knee points
        float Out = 0, Lift = 0;  ///< twist to the viewer; heel above the toes
        Vector3 Rush;             ///< as a hand's
    };
    Vector3 HipsAt{0, 1, 0};  ///< in leg's lengths; legs too short for it lower the hips
    Vector3 HipsTurn, ChestTurn, HeadTurn;
    Vector3 Spin;       ///< turns the whole body about its hips, hands and feet too
    float Stretch = 1;  ///< taller and thinner, or squashed
    Hand LeadHand, RearHand;
    Foot LeadFoot, RearFoot;
    Vector3 Tool;  ///< where a brush in the rear hand points; none: it stays on the back
    Vector3 Flow{-0.1f, -1, 0};   ///< where hair and cloth are blown, 1 is as strong as gravity
    Vector3 Trail{-0.1f, -1, 0};  ///< the same for their tips, which follow later
    float Mouth = 0, Brow = 0, Eyes = 1;  ///< open; −1 angry to 1 afraid; 0 shut

    /// How much of the way each part has gone: a blow starts in the hips and ends in the hand.
    struct Shares {
        float Hips, Chest, Hands;
    };
    static Pose Blend(const Pose& a, const Pose& b, const Shares& t);
    static Pose Blend(const Pose& a, const Pose& b, float t) { return Blend(a, b, {t, t, t}); }
    /// The pose with the other hand and foot ahead.
    Pose Mirrored() const;
    /// Changes what the text says; "up" lifts hips and feet together.
    void Read(const base::Json& text);
};

/// What a bone does to the surface on it.
struct Bent {
    Joint Now;
    Vector3 Scale = Vector3::One;
    Vector3 Smear;  ///< drawn out against this way, which is as long as the smear is strong
};

/// From where a figure is seen: its near side, or its front, where the right side counts as near.
enum class Viewer { Right, Left, Ahead };

/// Places all bones of a figure that looks along its z axis. `seconds` lets hair and cloth wave in
/// the wind.
void Solve(const Pose& pose, const Skeleton& skeleton, Viewer viewer, float seconds,
           std::vector<Bent>& bones, const render::MxWindConfig& wind = {});

}  // namespace fight
