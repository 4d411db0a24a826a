#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/FieldTypes.h"

/// Timelines bend the fight's camera for a moment: they shift what it looks at, turn it about that,
/// draw it to one side or change its distance.
namespace fight {

struct GameplayCameraModifierSettings {
    engine::Vector2 Offset;    ///< of what it looks at
    engine::Vector2 Orbit;     ///< degrees: x up or down, y about the upright axis
    float Bias = 0;            ///< −1 shows the left fighter, +1 the right one
    float Distance = 0;        ///< instead of the camera's own; 0 for none
    float DistanceOffset = 0;  ///< added to it
    FIELDS(GameplayCameraModifierSettings, Offset, Orbit, Bias, Distance, DistanceOffset)
};

/// All modifiers together.
struct CameraModifierValues {
    engine::Vector2 Offset, Orbit;
    float Bias = 0;
    float DistanceOverride = 0;
    float DistanceOverrideWeight = 0;
    float DistanceOffset = 0;
};

/// Those that are at work now. Their weights only share out the blend: one alone counts fully.
class GameplayCameraModifiers {
public:
    /// Returns its id. `flipped` exchanges left and right.
    std::uint32_t Add(const GameplayCameraModifierSettings& settings, bool flipped);
    /// False when there is none of that id.
    bool Remove(std::uint32_t id);
    void UpdateWeight(std::uint32_t id, float weight);

    bool HasActiveModifiers() const { return !_modifiers.empty(); }
    CameraModifierValues Evaluate() const;

private:
    struct GameplayCameraModifier {
        std::uint32_t Id;
        float Weight = 1;
        GameplayCameraModifierSettings Values;
    };
    std::vector<GameplayCameraModifier> _modifiers;
    std::uint32_t _lastUsedId = 0;
};

}  // namespace fight
