#pragma once

#include <memory>

namespace engine {

/// What lets the device vibrate. Main thread.
class Haptics {
public:
    virtual ~Haptics() = default;

    /// The device's own, or what `SetCurrent` has put in its place until it is given null. On a
    /// desktop that is the first game controller, if there is one.
    static Haptics& Current();
    static void SetCurrent(std::shared_ptr<Haptics> haptics);

    /// Strength and pitch go from 0 to 1. The next pulse takes the place of one that still lasts.
    virtual void PlayConstant(float amplitude, float frequency, float seconds) = 0;
    virtual void Stop() = 0;
};

}  // namespace engine
