#pragma once

#include <cstdint>

namespace fight {

/// An effect whose time is controlled from outside, usually by a timeline. It always looks the same
/// for the same seed and the same steps.
class IVFXSampler {
public:
    virtual ~IVFXSampler() = default;

    virtual bool IsLooping() const = 0;
    virtual void SetRandomSeed(std::uint32_t seed) = 0;
    virtual void Play() = 0;
    /// Returns true if parts of the effect remain visible and die out by themselves. `clear`
    /// removes them at once.
    virtual bool Stop(bool clear) = 0;
    /// Advances the effect by `seconds`, from its beginning if it is to `restart`. `share` is the
    /// part of its total duration that has passed, 0 to 1.
    virtual void Simulate(float seconds, bool restart, float share) = 0;
};

}  // namespace fight
