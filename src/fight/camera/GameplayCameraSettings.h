#pragma once

#include "engine/core/Curve.h"
#include "engine/core/DataAsset.h"
#include "engine/core/Ease.h"

/// Settings of the gameplay camera. Distances are in scene units, angles in degrees, times in
/// seconds.
namespace fight {

/// The height that the camera looks at: that of the lower fighter, of the higher one, their
/// average, or that of the fighter who attacks or is attacked.
enum class VerticalTargetMethod { MinY, MaxY, AverageY, AttackerY, DefenderY };
ENUM_NAMES(VerticalTargetMethod, MinY, MaxY, AverageY, AttackerY, DefenderY)

struct GameplayCameraFollowBehaviorSettings {
    /// From the fighters' center to the camera's target.
    engine::Vector3 TargetGroupOffset{0, 1, 0};
    engine::Vector3 TargetGroupPadding{1, 0, 0};  ///< free space around the fighters
    float MinDistToTargets = 0;
    bool ConstrainCameraPosX = false;  ///< keeps the view within the walls
    float LevelBoundsContainerPadding = 1;
    float FloorY = 0, CeilingY = 10.5f;
    /// Near a wall, the camera moves inward and looks back at the wall. These are the largest
    /// offset, the distance from the wall at which it starts, and its curve.
    float BodyConstraintWallOffset = 2, BodyConstraintWallOffsetStart = 4;
    engine::Curve BodyConstraintWallOffsetCurve = engine::Curve::Linear(0, 0, 1, 1);
    engine::Vector3 FollowDamping{7, 7, 7};  ///< higher values follow faster
    float RotationSpeed = 30;
    FIELDS(GameplayCameraFollowBehaviorSettings, TargetGroupOffset, TargetGroupPadding,
           MinDistToTargets, ConstrainCameraPosX, LevelBoundsContainerPadding, FloorY, CeilingY,
           BodyConstraintWallOffset, BodyConstraintWallOffsetStart, BodyConstraintWallOffsetCurve,
           FollowDamping, RotationSpeed)
};

/// Moves the camera closer with each hit of a combo.
struct GameplayCameraComboPushInBehaviorSettings {
    std::int32_t AttacksRequiredToStart = 1;
    bool CountBlockedAttacks = false;
    float PushInMaxOffset = 1, PushInIncrement = 0.15f, PushInEnderIncrement = 0.3f;
    float PushInEaseDuration = 0.1f;
    engine::Ease PushInEaseFunction = engine::Ease::OutCubic;
    float PullBackDelay = 0.3f;
    float PullBackEaseDuration = 0.3f, PullBackEaseDurationForSpecials = 0.1f;
    FIELDS(GameplayCameraComboPushInBehaviorSettings, AttacksRequiredToStart, CountBlockedAttacks,
           PushInMaxOffset, PushInIncrement, PushInEnderIncrement, PushInEaseDuration,
           PushInEaseFunction, PullBackDelay, PullBackEaseDuration, PullBackEaseDurationForSpecials)
};

/// The camera follows faster horizontally the further apart the fighters are, or the closer if
/// `ReverseDistanceInterpolation` is set.
struct GameplayCameraDampingModifierBehaviorSettings {
    float MaxDampingModifier = 5;
    bool ReverseDistanceInterpolation = false;
    FIELDS(GameplayCameraDampingModifierBehaviorSettings, MaxDampingModifier,
           ReverseDistanceInterpolation)
};

class GameplayCameraSettings final : public engine::DataAsset {
public:
    GameplayCameraFollowBehaviorSettings FollowBehaviorSettings;
    GameplayCameraComboPushInBehaviorSettings ComboPushInBehaviorSettings;
    GameplayCameraDampingModifierBehaviorSettings DampingModifierBehaviorSettings;
    VerticalTargetMethod DefaultVerticalTargetMethod = VerticalTargetMethod::MinY;
    OBJECT_FIELDS(GameplayCameraSettings, DataAsset, FollowBehaviorSettings,
                  ComboPushInBehaviorSettings, DampingModifierBehaviorSettings,
                  DefaultVerticalTargetMethod)
};

}  // namespace fight
