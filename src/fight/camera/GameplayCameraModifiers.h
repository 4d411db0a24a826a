#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/FieldTypes.h"

/// Temporary changes that timelines make to the gameplay camera: they shift its target, orbit
/// around the target, favor one of the fighters, or change the distance.
namespace fight {

struct GameplayCameraModifierSettings {
    engine::Vector2 Offset;    ///< of the camera's target
    engine::Vector2 Orbit;     ///< in degrees: x is pitch, y is yaw
    float Bias = 0;            ///< −1 targets the left fighter, 1 the right one
    float Distance = 0;        ///< replaces the camera's own distance; 0 keeps it
    float DistanceOffset = 0;  ///< added to the distance
    FIELDS(GameplayCameraModifierSettings, Offset, Orbit, Bias, Distance, DistanceOffset)
};

/// The combined values of all active modifiers.
struct CameraModifierValues {
    engine::Vector2 Offset, Orbit;
    float Bias = 0;
    float DistanceOverride = 0;
    float DistanceOverrideWeight = 0;
    float DistanceOffset = 0;
};

/// The active modifiers. Weights are relative to each other: a single modifier always has its full
/// effect.
class GameplayCameraModifiers {
public:
    /// Returns the modifier's ID. `flipped` swaps left and right.
    std::uint32_t Add(const GameplayCameraModifierSettings& settings, bool flipped);
    /// Returns false if there is no modifier with that ID.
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
