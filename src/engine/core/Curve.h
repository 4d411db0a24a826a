#pragma once

#include <string_view>
#include <vector>

#include "engine/core/FieldTypes.h"

namespace engine {

/// A value over time: smooth between its keys, constant before the first and after the last one.
struct Curve {
    struct Key {
        float Time = 0, Value = 0;
        float InTangent = 0,
              OutTangent = 0;  ///< slopes; an infinite one holds the value until the next key
        FIELDS(Key, Time, Value, InTangent, OutTangent)
    };
    std::vector<Key> Keys;  ///< sorted by time
    FIELDS(Curve, Keys)

    static Curve Linear(float startTime, float startValue, float endTime, float endValue);
    /// Returns 0 if there are no keys.
    float Evaluate(float time) const;
};

/// A color for each time from 0 to 1. Color and alpha have separate keys; without any, they are
/// white and opaque.
struct Gradient {
    struct ColorKey {
        Color Value = Color::White;
        float Time = 0;
        FIELDS(ColorKey, Value, Time)
    };
    struct AlphaKey {
        float Value = 1, Time = 0;
        FIELDS(AlphaKey, Value, Time)
    };
    std::vector<ColorKey> Colors;  ///< sorted by time
    std::vector<AlphaKey> Alphas;
    FIELDS(Gradient, Colors, Alphas)

    Color Evaluate(float time) const;
};

/// Returns the number of a node layer, which is 0 for "Default", or -1 if there is no such layer.
int LayerByName(std::string_view name);

}  // namespace engine
