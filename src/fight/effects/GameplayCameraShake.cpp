/*
 * Sums decaying sine swings and manual offsets into one camera offset. `PlayShake` turns a
 * direction into a screen vector and stamps the shake with the real time, so the `now` given to
 * `Evaluate` must come from the same clock. Shakes and manual offsets take their IDs from one
 * counter whose first ID is 1, which leaves 0 to mark a removed offset.
 */
#include "fight/effects/GameplayCameraShake.h"

#include "engine/core/World.h"

namespace fight {

using engine::Vector2, engine::Vector3;

namespace GameplayCameraShakeDirections {

Vector2 DirectionToDirectionVector(ShakeDirection direction) {
    // One over the square root of 2, which gives diagonals the length 1 of the other directions.
    constexpr float r = 0.70710677f;
    switch (direction) {
        case ShakeDirection::Up:
            return {0, 1};
        case ShakeDirection::Down:
            return {0, -1};
        case ShakeDirection::Left:
            return {-1, 0};
        case ShakeDirection::Right:
            return {1, 0};
        case ShakeDirection::UpLeft:
            return {-r, r};
        case ShakeDirection::UpRight:
            return {r, r};
        case ShakeDirection::DownLeft:
            return {-r, -r};
        case ShakeDirection::DownRight:
            return {r, -r};
        case ShakeDirection::None:
            break;
    }
    return {};
}

Vector2 AngleToDirectionVector(float degrees) {
    const float angle = degrees * engine::DegToRad;
    // Sine gives x and cosine gives y, so angles run clockwise from up: 45 gives about (0.71,
    // 0.71), like `UpRight`.
    return {std::sin(angle), std::cos(angle)};
}

ShakeDirection HitReactionToDirection(std::string_view reaction) {
    if (reaction == "hit_react_up" || reaction == "hit_react_launch_up") {
        return ShakeDirection::UpRight;
    }
    return reaction == "hit_react_down" ? ShakeDirection::DownRight : ShakeDirection::Right;
}

}  // namespace GameplayCameraShakeDirections

Vector2 GameplayCameraShake::Evaluate(double time) const {
    // The strength falls linearly from 1 to 0: a shake of 2 s is at 0.75 after 0.5 s. A duration
    // of 0 gives no offset instead of dividing by zero.
    return Duration > 0 ? Evaluate(static_cast<float>(1 - (time - StartTime) / Duration), time)
                        : Vector2();
}

Vector2 GameplayCameraShake::Evaluate(float decay, double time) const {
    // The phase follows `time` itself, not the time since the shake began. It is computed in
    // double because a large clock value would lose the fine steps of a swing as a float.
    const double swing = std::sin(2 * static_cast<double>(engine::Pi) * Frequency * time);
    return Direction * (Amplitude * static_cast<float>(swing) * engine::Clamp01(decay));
}

GameplayCameraShake GameplayCameraShakeSettings::ToCameraShake(Vector2 direction, bool flip,
                                                               double startTime) const {
    return {.Amplitude = Amplitude * 0.01f,
            .Frequency = Frequency,
            .Duration = Duration,
            .Direction = {flip ? -direction.x : direction.x, direction.y},
            .StartTime = startTime};
}

std::uint32_t GameplayCameraShakes::PlayShake(const GameplayCameraShakeSettings& settings,
                                              ShakeDirection direction, bool flipped) {
    const Vector2 way = GameplayCameraShakeDirections::DirectionToDirectionVector(direction);
    _shakes.push_back(
        {++_lastUsedId, settings.ToCameraShake(way, flipped, engine::Time().realtime)});
    return _lastUsedId;
}

void GameplayCameraShakes::StopShake(std::uint32_t id) {
    std::erase_if(_shakes, [&](const ActiveShake& shake) { return shake.Id == id; });
}

std::uint32_t GameplayCameraShakes::AddManualShakeOffset(Vector2 offset) {
    _manualOffsets[++_lastUsedId] = offset;
    return _lastUsedId;
}

void GameplayCameraShakes::UpdateManualShakeOffset(std::uint32_t id, Vector3 offset) {
    // Inserts an entry if the ID has none, so call this only between adding and removing the
    // offset.
    _manualOffsets[id] = offset;
}

void GameplayCameraShakes::RemoveManualShakeOffset(std::uint32_t& id) {
    _manualOffsets.erase(id);
    id = 0;
}

Vector3 GameplayCameraShakes::Evaluate(double now) {
    Vector3 sum;
    for (const ActiveShake& shake : _shakes) sum += shake.Shake.Evaluate(now);
    std::erase_if(_shakes, [&](const ActiveShake& shake) { return shake.Shake.IsOver(now); });
    for (const auto& [id, offset] : _manualOffsets) sum += offset;
    return sum;
}

}  // namespace fight
