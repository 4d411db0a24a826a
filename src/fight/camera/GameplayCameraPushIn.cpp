/*
 * Turns the hits of a combo into an offset that brings the camera closer. Hits arrive through an
 * event subscription, and those that count set a new target offset and restart the countdown to
 * the pull-back. `Update` then runs every frame: it limits the offset to the available room, eases
 * towards the target, and returns to 0 when the countdown ends. Once everything is back at 0, the
 * attacker and the attack count are forgotten.
 */
#include "fight/camera/GameplayCameraPushIn.h"

#include "base/CompositeFormat.h"
#include "engine/math/Math.h"
#include "fight/camera/HitResultExtensions.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualTeam.h"
#include "simulation/session/Runners.h"

namespace fight {

using simulation::AttackType, simulation::HitResultFlags;

GameplayCameraPushIn::GameplayCameraPushIn(const Settings& settings)
    : _settings(settings),
      _hits(simulation::Runners::Instance().OnEvent<simulation::EventHitResult>(
          [this](const simulation::EventHitResult& event, const auto&) {
              // Remembered for every hit, even one that is filtered out below or doesn't count.
              _attacker = event.Result.Attacker;
              const VisualTeam* const team = GameBehaviour::GetTeam(event.Result.AttackerTeam);
              const VisualFighter* const bench = team ? team->GetBenchedEntity() : nullptr;
              const bool isPartner = bench && bench->EntityRef() == event.Result.Attacker;
              if (team && !team->IsSynergySurgeActive() && !isPartner) OnHitResult(event.Result);
          },
          simulation::FIGHT_RUNNER)) {}

bool GameplayCameraPushIn::Counts(const simulation::HitResult& hit, const Settings& settings) {
    return (hit.AttackType == AttackType::Light || hit.AttackType == AttackType::Medium) &&
           hit.Has(HitResultFlags::Hit) &&
           (settings.CountBlockedAttacks || !hit.Has(HitResultFlags::Blocked)) &&
           hit.HitData.IsLastHit;
}

void GameplayCameraPushIn::OnHitResult(const simulation::HitResult& hit) {
    constexpr float ticksPerSecond = 60;
    if (!Counts(hit, _settings)) return;
    // An attack index of 0 begins a new combo string, so counting starts over.
    _attackCount = hit.AttackIndex != 0 ? _attackCount + 1 : 1;
    if (_attackCount >= _settings.AttacksRequiredToStart) {
        const float push = HitResultExtensions::IsEnder(hit) ? _settings.PushInEnderIncrement
                                                             : _settings.PushInIncrement;
        // Pushes on from where the camera is now, not from the previous target. A hit during an
        // unfinished push at -0.1 with an increment of 0.15 therefore aims for -0.25.
        _targetOffset = std::max(_currentOffset - push, -_settings.PushInMaxOffset);
        _pushInStartOffset = _currentOffset;
        _pushInTime = 0;
    }
    // Freeze time is in ticks, so 12 ticks add 0.2 seconds to the delay. Hits that are too early
    // to push also restart the countdown.
    _pullBackIn = hit.HitData.FreezeTime.ToFloat() / ticksPerSecond + _settings.PullBackDelay;
}

void GameplayCameraPushIn::Update(float room, bool isInSpecialIntro, float delta) {
    // With a room of 0.5 the offset can't go below -0.5, and without room it is 0. This comes
    // before the check of `delta`, so the limit holds even while time stands still.
    const float nearest = std::min(-room, 0.f);
    _currentOffset = std::max(_currentOffset, nearest);
    _targetOffset = std::max(_targetOffset, nearest);
    if (delta <= 0) return;
    if (_pullBackIn > 0) _pullBackIn = std::max(_pullBackIn - delta, 0.f);
    if (isInSpecialIntro) _pullBackIn = 0;
    if (_pullBackIn == 0) _targetOffset = 0;

    const bool isPushing = _targetOffset < _currentOffset;
    // Each push eases from its own start offset, until -1 marks it as finished.
    if (isPushing && _pushInTime >= 0) {
        _pushInTime += delta;
        const float share = _settings.PushInEaseDuration > 0
                                ? engine::Clamp01(_pushInTime / _settings.PushInEaseDuration)
                                : 1;
        _currentVelocity = 0;
        _currentOffset = engine::Lerp(_pushInStartOffset, _targetOffset,
                                      engine::Evaluate(_settings.PushInEaseFunction, share));
        if (share >= 1) _pushInTime = -1;
    } else {
        constexpr float anySpeed = 1000, near = 0.001f;
        const float time = isPushing          ? 0.1f
                           : isInSpecialIntro ? _settings.PullBackEaseDurationForSpecials
                                              : _settings.PullBackEaseDuration;
        _currentOffset = engine::SmoothDamp(_currentOffset, _targetOffset, _currentVelocity, time,
                                            anySpeed, delta);
        // Smoothing only creeps up on its target. Without this snap, the comparison with 0 below
        // might not succeed, and the attacker would be kept.
        if (std::abs(_targetOffset - _currentOffset) < near) {
            _currentOffset = _targetOffset;
            _currentVelocity = 0;
        }
    }
    if (_currentOffset == 0 && _targetOffset == 0 && _pullBackIn == 0) {
        _attacker = {};
        _attackCount = 0;
    }
}

std::string GameplayCameraPushIn::GetDebugString() const {
    return base::CompositeFormat(
        "_attacker: {0}\n_attackCount: {1}\n_currentOffset: {2:F3}\n_targetOffset: {3:F3}\n"
        "_currentVelocity: {4:F3}\n_pullBackIn: {5:F2}\n_pushInTime: {6:F2}\n"
        "_pushInStartOffset: {7:F3}",
        base::TextOf(_attacker), _attackCount, _currentOffset, _targetOffset, _currentVelocity,
        _pullBackIn, _pushInTime, _pushInStartOffset);
}

}  // namespace fight
