#pragma once

#include "base/Observable.h"
#include "fight/camera/GameplayCameraSettings.h"
#include "simulation/model/HitResult.h"

namespace fight {

/// Brings the camera nearer with each blow of a combo, and back once it pauses.
class GameplayCameraPushIn {
public:
    using Settings = GameplayCameraComboPushInBehaviorSettings;

    /// Hears of hits from now on. `settings` outlives it.
    explicit GameplayCameraPushIn(const Settings& settings);

    void OnHitResult(const simulation::HitResult& hit);
    /// `room` is how much nearer the camera may come and still see both fighters.
    void Update(float room, bool isInSpecialIntro, float delta);

    /// Who struck last; none once the camera is back.
    simulation::EntityRef Attacker() const { return _attacker; }
    /// Negative while it is nearer.
    float GetDistanceOffset() const { return _currentOffset; }
    std::string GetDebugString() const;

private:
    static bool Counts(const simulation::HitResult& hit, const Settings& settings);

    const Settings& _settings;
    simulation::EntityRef _attacker;
    int _attackCount = 0;
    float _currentOffset = 0, _targetOffset = 0, _currentVelocity = 0;
    float _pullBackIn = 0;  // seconds; 0 when that isn't due
    // The push that goes on, if any.
    float _pushInTime = -1, _pushInStartOffset = 0;
    base::Subscription _hits;
};

}  // namespace fight
