/*
 * Keeps a list of modifiers and blends them into one set of values. Sides are mirrored once, when
 * a modifier is added, so blending only has to average by weight.
 */
#include "fight/camera/GameplayCameraModifiers.h"

#include <algorithm>

namespace fight {

std::uint32_t GameplayCameraModifiers::Add(const GameplayCameraModifierSettings& settings,
                                           bool flipped) {
    GameplayCameraModifierSettings values = settings;
    if (flipped) {
        values.Offset.x = -values.Offset.x;
        values.Bias = -values.Bias;
    } else {
        // Yaw works the other way round: 20 is stored as -20 unless the modifier is flipped.
        values.Orbit.y = -values.Orbit.y;
    }
    _modifiers.push_back({.Id = ++_lastUsedId, .Values = values});
    return _lastUsedId;
}

bool GameplayCameraModifiers::Remove(std::uint32_t id) {
    return std::erase_if(_modifiers, [&](const auto& modifier) { return modifier.Id == id; }) > 0;
}

void GameplayCameraModifiers::UpdateWeight(std::uint32_t id, float weight) {
    for (GameplayCameraModifier& modifier : _modifiers) {
        if (modifier.Id == id) modifier.Weight = weight;
    }
}

CameraModifierValues GameplayCameraModifiers::Evaluate() const {
    CameraModifierValues sum;
    float weights = 0;
    for (const auto& modifier : _modifiers) weights += modifier.Weight;
    // Without modifiers, or if all weights are 0, the neutral values are returned instead of
    // dividing by 0.
    if (weights == 0) return sum;
    for (const auto& [id, weight, values] : _modifiers) {
        const float share = weight / weights;
        sum.Offset += values.Offset * share;
        sum.Orbit += values.Orbit * share;
        sum.Bias += values.Bias * share;
        sum.DistanceOffset += values.DistanceOffset * share;
        if (values.Distance <= 0) continue;
        sum.DistanceOverride += values.Distance * share;
        sum.DistanceOverrideWeight += share;
    }
    // Averages over just the modifiers that have a distance. A lone 10 with a share of 0.25 adds
    // up to 2.5 and becomes 10 again.
    if (sum.DistanceOverrideWeight > 0) sum.DistanceOverride /= sum.DistanceOverrideWeight;
    return sum;
}

}  // namespace fight
