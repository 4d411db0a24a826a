#pragma once

#include "engine/core/Curve.h"
#include "engine/core/DataAsset.h"
#include "engine/core/Ease.h"

/// How a fight's camera moves. Distances are in the scene's units, angles in degrees, times in
/// seconds.
namespace fight {

/// Which height the camera looks at: that of the lower fighter, of the higher one, between them, or
/// of the one who attacks or is hit.
enum class VerticalTargetMethod { MinY, MaxY, AverageY, AttackerY, DefenderY };
ENUM_NAMES(VerticalTargetMethod, MinY, MaxY, AverageY, AttackerY, DefenderY)

struct GameplayCameraFollowBehaviorSettings {
    engine::Vector3 TargetGroupOffset{0, 1, 0};   ///< from the fighters' middle to what it looks at
    engine::Vector3 TargetGroupPadding{1, 0, 0};  ///< around the fighters
    float MinDistToTargets = 0;
    bool ConstrainCameraPosX = false;  ///< shows nothing beyond the walls
    float LevelBoundsContainerPadding = 1;
    float FloorY = 0, CeilingY = 10.5f;
    /// Near a wall the camera stands further inside and looks back at it: how far at most, from
    /// which distance on, and by which shape.
    float BodyConstraintWallOffset = 2, BodyConstraintWallOffsetStart = 4;
    engine::Curve BodyConstraintWallOffsetCurve = engine::Curve::Linear(0, 0, 1, 1);
    engine::Vector3 FollowDamping{7, 7, 7};  ///< the higher, the faster it follows
    float RotationSpeed = 30;
    FIELDS(GameplayCameraFollowBehaviorSettings, TargetGroupOffset, TargetGroupPadding,
           MinDistToTargets, ConstrainCameraPosX, LevelBoundsContainerPadding, FloorY, CeilingY,
           BodyConstraintWallOffset, BodyConstraintWallOffsetStart, BodyConstraintWallOffsetCurve,
           FollowDamping, RotationSpeed)
};

/// Combos draw the camera nearer, blow by blow.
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

/// The further the fighters are apart, the faster the camera follows sideways.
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
