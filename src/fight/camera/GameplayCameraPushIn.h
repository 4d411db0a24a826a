#pragma once

#include "base/Observable.h"
#include "fight/camera/GameplayCameraSettings.h"
#include "simulation/model/HitResult.h"

namespace fight {

/// Moves the camera closer with each hit of a combo, and back when the combo pauses.
class GameplayCameraPushIn {
public:
    using Settings = GameplayCameraComboPushInBehaviorSettings;

    /// Subscribes to the fight's hits. `settings` must outlive this object.
    explicit GameplayCameraPushIn(const Settings& settings);

    void OnHitResult(const simulation::HitResult& hit);
    /// `room` is how much closer the camera can get with both fighters still in view.
    void Update(float room, bool isInSpecialIntro, float delta);

    /// Returns the fighter who hit last, or none once the camera is back at its normal distance.
    simulation::EntityRef Attacker() const { return _attacker; }
    /// Negative while the camera is closer than normal.
    float GetDistanceOffset() const { return _currentOffset; }
    std::string GetDebugString() const;

private:
    static bool Counts(const simulation::HitResult& hit, const Settings& settings);

    const Settings& _settings;
    simulation::EntityRef _attacker;
    int _attackCount = 0;
    float _currentOffset = 0, _targetOffset = 0, _currentVelocity = 0;
    float _pullBackIn = 0;  // seconds until the camera moves back; 0 once it does
    // Time since the current push began, or a negative value if there is none, and the offset at
    // its start.
    float _pushInTime = -1, _pushInStartOffset = 0;
    base::Subscription _hits;
};

}  // namespace fight
