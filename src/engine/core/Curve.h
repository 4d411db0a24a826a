#pragma once

#include <string_view>
#include <vector>

#include "engine/core/FieldTypes.h"

namespace engine {

/// A value over time, smooth between its keys and constant before the first and after the last.
struct Curve {
    struct Key {
        float Time = 0, Value = 0;
        float InTangent = 0,
              OutTangent = 0;  ///< slopes; an infinite one holds the value up to the next key
        FIELDS(Key, Time, Value, InTangent, OutTangent)
    };
    std::vector<Key> Keys;  ///< by time
    FIELDS(Curve, Keys)

    static Curve Linear(float startTime, float startValue, float endTime, float endValue);
    /// 0 where there are no keys.
    float Evaluate(float time) const;
};

/// A colour over 0 to 1. Colour and alpha have keys of their own; without any they are white and
/// opaque.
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
    std::vector<ColorKey> Colors;  ///< by time
    std::vector<AlphaKey> Alphas;
    FIELDS(Gradient, Colors, Alphas)

    Color Evaluate(float time) const;
};

/// The number of a node's layer: 0 for "Default"; −1 for a name that there isn't.
int LayerByName(std::string_view name);

}  // namespace engine
