#pragma once

#include <cstdint>

namespace fight {

/// A pseudorandom number generator that produces the same sequence for the same seed.
class Dice {
public:
    explicit Dice(std::uint32_t seed) : _state(seed * 747796405u + 2891336453u) { Throw(); }
    /// Returns a random number from 0 to 1.
    float Throw() {
        _state = _state * 1664525u + 1013904223u;
        return static_cast<float>(_state >> 8) / 16777216.f;
    }
    float Between(float low, float high) { return low + (high - low) * Throw(); }

private:
    std::uint32_t _state;
};

}  // namespace fight
