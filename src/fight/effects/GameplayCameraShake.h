#pragma once

#include <cstdint>
#include <map>
#include <string_view>
#include <vector>

#include "engine/core/FieldTypes.h"

/// Hits and timelines shake the fight's camera: it swings along one direction of the screen, ever
/// less.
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
/// Where a blow shakes that makes its victim react with this animation.
ShakeDirection HitReactionToDirection(std::string_view reaction);
}  // namespace GameplayCameraShakeDirections

/// One shake. Its clock is the caller's.
struct GameplayCameraShake {
    float Amplitude = 0;  ///< in the scene's units
    float Frequency = 0;
    float Duration = 0;
    engine::Vector2 Direction;
    double StartTime = 0;

    /// How far the camera is moved: right, up.
    engine::Vector2 Evaluate(double time) const;
    /// The same where something else tells how much is left of it, 0 to 1.
    engine::Vector2 Evaluate(float decay, double time) const;
    bool IsOver(double time) const { return time - StartTime >= Duration; }
};

struct GameplayCameraShakeSettings {
    float Amplitude = 1;  ///< in hundredths of the scene's unit
    float Frequency = 1;  ///< swings a second
    float Duration = 1;   ///< seconds until it has faded
    FIELDS(GameplayCameraShakeSettings, Amplitude, Frequency, Duration)

    /// `flip` exchanges left and right.
    GameplayCameraShake ToCameraShake(engine::Vector2 direction, bool flip, double startTime) const;
};

/// All that shakes the fight's camera now. Times are real ones, which no slow motion stretches.
class GameplayCameraShakes {
public:
    /// Returns the id by which it can be stopped before it is over.
    std::uint32_t PlayShake(const GameplayCameraShakeSettings& settings, ShakeDirection direction,
                            bool flipped);
    void StopShake(std::uint32_t id);

    // An offset that its owner writes in each frame.
    std::uint32_t AddManualShakeOffset(engine::Vector2 offset = {});
    void UpdateManualShakeOffset(std::uint32_t id, engine::Vector3 offset);
    /// Sets `id` to 0.
    void RemoveManualShakeOffset(std::uint32_t& id);

    /// The sum of all, as the camera sees it: right, up, forward. Forgets those that are over.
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
