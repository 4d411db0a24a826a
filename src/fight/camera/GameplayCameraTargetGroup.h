#pragma once

#include <array>
#include <optional>
#include <span>

#include "base/Observable.h"
#include "fight/camera/GameplayCameraSettings.h"
#include "fight/core/Frames.h"
#include "simulation/model/HitResult.h"

namespace fight {

/// A fighter whom the camera keeps in view.
struct GameplayCameraTarget {
    engine::Vector3 Position;  ///< center of the body
    engine::Vector2 Size;
    bool IsAttacking = false, IsDefending = false;
};

/// Returns the box around the targets, as high as the tallest one and at the height that `method`
/// selects. `AttackerY` and `DefenderY` act like `MinY` if nobody attacks or defends.
engine::Bounds FrameTargets(std::span<const GameplayCameraTarget> targets,
                            VerticalTargetMethod method);

/// The fighters that the gameplay camera follows: one of each team, normally the one on the field.
/// While a partner tags in to attack, it is the one of the two who is in front.
class GameplayCameraTargetGroup {
public:
    GameplayCameraTargetGroup();

    void Update(VerticalTargetMethod defaultMethod, float delta);

    bool IsEmpty() const { return !_left && !_right; }
    const engine::Bounds& BoundingBox() const { return _boundingBox; }
    /// These return null if there is nobody on that side.
    const GameplayCameraTarget* Left() const { return _left ? &*_left : nullptr; }
    const GameplayCameraTarget* Right() const { return _right ? &*_right : nullptr; }

private:
    void UpdateAerial(float delta);

    std::optional<GameplayCameraTarget> _left, _right;
    engine::Bounds _boundingBox;
    // Team of a fighter who was launched into the air. The camera follows the height of that
    // fighter until the hit reaction ends.
    simulation::EntityRef _launchedTeam;
    float _launchedFor = 0;  // seconds
    base::Subscription _hits;
};

}  // namespace fight
