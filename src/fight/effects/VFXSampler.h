#pragma once

#include <cstdint>

namespace fight {

/// An effect whose time somebody else keeps: a timeline, above all. It looks the same whenever it
/// gets the same seed and the same steps.
class IVFXSampler {
public:
    virtual ~IVFXSampler() = default;

    virtual bool IsLooping() const = 0;
    virtual void SetRandomSeed(std::uint32_t seed) = 0;
    virtual void Play() = 0;
    /// True while something of it still flies, by itself. `clear` takes that away at once.
    virtual bool Stop(bool clear) = 0;
    /// Lets `seconds` pass, from its begin if it is to `restart`. `share` tells how much of the
    /// whole time that it has is over, 0 to 1.
    virtual void Simulate(float seconds, bool restart, float share) = 0;
};

}  // namespace fight
