#pragma once

#include <cstdint>
#include <map>
#include <string_view>
#include <vector>

#include "engine/core/FieldTypes.h"

/// Camera shakes, which hits and timelines trigger. The camera swings along one direction of the
/// screen, with decreasing strength.
namespace fight {

enum class ShakeDirection {
    None = 0,
    Up = 1,
    Down = 2,
    Left = 4,
    Right = 8,
    UpLeft = Up | Left,
    UpRight = Up | Right,
    DownLeft = Down | Left,
    DownRight = Down | Right,
};
ENUM_NAMES(ShakeDirection, None, Up, Down, Left, Right, UpLeft, UpRight, DownLeft, DownRight)

namespace GameplayCameraShakeDirections {
engine::Vector2 DirectionToDirectionVector(ShakeDirection direction);
/// 0 is up, 90 is right.
engine::Vector2 AngleToDirectionVector(float degrees);
/// Returns the direction of the shake for a hit whose victim plays this reaction animation.
ShakeDirection HitReactionToDirection(std::string_view reaction);
}  // namespace GameplayCameraShakeDirections

/// A single shake. The caller keeps the time.
struct GameplayCameraShake {
    float Amplitude = 0;  ///< in the scene's units
    float Frequency = 0;
    float Duration = 0;
    engine::Vector2 Direction;
    double StartTime = 0;

    /// Returns the camera's offset to the right and upward.
    engine::Vector2 Evaluate(double time) const;
    /// Like the other overload, but `decay` gives the remaining strength, 0 to 1.
    engine::Vector2 Evaluate(float decay, double time) const;
    bool IsOver(double time) const { return time - StartTime >= Duration; }
};

struct GameplayCameraShakeSettings {
    float Amplitude = 1;  ///< hundredths of a scene unit
    float Frequency = 1;  ///< swings per second
    float Duration = 1;   ///< seconds until it has faded
    FIELDS(GameplayCameraShakeSettings, Amplitude, Frequency, Duration)

    /// `flip` swaps left and right.
    GameplayCameraShake ToCameraShake(engine::Vector2 direction, bool flip, double startTime) const;
};

/// All shakes that currently affect the fight's camera. They follow real time, which isn't affected
/// by slow motion.
class GameplayCameraShakes {
public:
    /// Returns an ID for `StopShake`.
    std::uint32_t PlayShake(const GameplayCameraShakeSettings& settings, ShakeDirection direction,
                            bool flipped);
    void StopShake(std::uint32_t id);

    // Manual offsets are updated by their owner in each frame.
    std::uint32_t AddManualShakeOffset(engine::Vector2 offset = {});
    void UpdateManualShakeOffset(std::uint32_t id, engine::Vector3 offset);
    /// Removes the offset and sets `id` to 0.
    void RemoveManualShakeOffset(std::uint32_t& id);

    /// Returns the sum of all offsets in the camera's space: right, up, forward. Removes the shakes
    /// that are over.
    engine::Vector3 Evaluate(double now);

private:
    struct ActiveShake {
        std::uint32_t Id;
        GameplayCameraShake Shake;
    };
    std::vector<ActiveShake> _shakes;
    std::map<std::uint32_t, engine::Vector3> _manualOffsets;
    std::uint32_t _lastUsedId = 0;
};

}  // namespace fight
