#pragma once

#include <array>
#include <optional>
#include <span>

#include "base/Observable.h"
#include "fight/camera/GameplayCameraSettings.h"
#include "fight/core/Frames.h"
#include "simulation/model/HitResult.h"

namespace fight {

/// A fighter in the camera's picture.
struct GameplayCameraTarget {
    engine::Vector3 Position;  ///< of the body's middle
    engine::Vector2 Size;
    bool IsAttacking = false, IsDefending = false;
};

/// The box around the targets, as high as the tallest, at the height that the method asks for.
/// Where nobody attacks or defends, these methods do the same as `MinY`.
engine::Bounds FrameTargets(std::span<const GameplayCameraTarget> targets,
                            VerticalTargetMethod method);

/// Whom the fight's camera looks at: one fighter of each team, mostly the one on the field. While a
/// partner comes in to attack it is the one in front.
class GameplayCameraTargetGroup {
public:
    GameplayCameraTargetGroup();

    void Update(VerticalTargetMethod defaultMethod, float delta);

    bool IsEmpty() const { return !_left && !_right; }
    const engine::Bounds& BoundingBox() const { return _boundingBox; }
    /// Null where there is nobody on that side.
    const GameplayCameraTarget* Left() const { return _left ? &*_left : nullptr; }
    const GameplayCameraTarget* Right() const { return _right ? &*_right : nullptr; }

private:
    void UpdateAerial(float delta);

    std::optional<GameplayCameraTarget> _left, _right;
    engine::Bounds _boundingBox;
    // Whoever is launched into the air is followed until he has come to himself again.
    simulation::EntityRef _launchedTeam;
    float _launchedFor = 0;  // seconds
    base::Subscription _hits;
};

}  // namespace fight
