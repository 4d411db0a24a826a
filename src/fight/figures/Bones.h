#pragma once

#include "base/Fields.h"

/// The bones of a body. Each is a node of that name below the model's node "Reference".
namespace fight::Bones {

enum Bone : int {
    Hips,
    Spine,
    Chest,
    Neck,
    Head,
    Mouth,
    LeftEye,
    LeftBrow,
    LeftShoulder,
    LeftUpperArm,
    LeftLowerArm,
    LeftHand,
    LeftPalm,  ///< the open hand, shown instead of the fist
    LeftUpperLeg,
    LeftLowerLeg,
    LeftFoot,
    LeftToes,
    RightEye,
    RightBrow,
    RightShoulder,
    RightUpperArm,
    RightLowerArm,
    RightHand,
    RightPalm,
    RightUpperLeg,
    RightLowerLeg,
    RightFoot,
    RightToes,
};
ENUM_NAMES(Bone, Hips, Spine, Chest, Neck, Head, Mouth, LeftEye, LeftBrow, LeftShoulder,
           LeftUpperArm, LeftLowerArm, LeftHand, LeftPalm, LeftUpperLeg, LeftLowerLeg, LeftFoot,
           LeftToes, RightEye, RightBrow, RightShoulder, RightUpperArm, RightLowerArm, RightHand,
           RightPalm, RightUpperLeg, RightLowerLeg, RightFoot, RightToes)

inline constexpr int Count = RightToes + 1;
/// The offset from a bone on the left side to its counterpart on the right side.
inline constexpr int ToRight = RightEye - LeftEye;

}  // namespace fight::Bones
