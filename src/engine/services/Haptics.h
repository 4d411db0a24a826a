#pragma once

#include <memory>

namespace engine {

/// Makes the device vibrate. Main thread only.
class Haptics {
public:
    virtual ~Haptics() = default;

    /// Returns the device's own implementation, or the one that was passed to `SetCurrent`. Passing
    /// null restores the device's own. On a desktop, that is the first game controller, if there is
    /// one.
    static Haptics& Current();
    static void SetCurrent(std::shared_ptr<Haptics> haptics);
    /// While disabled, `Current` returns an implementation that does nothing. Initially enabled.
    static void SetEnabled(bool enabled);

    /// Amplitude and frequency range from 0 to 1. A new pulse replaces one that is still playing.
    virtual void PlayConstant(float amplitude, float frequency, float seconds) = 0;
    virtual void Stop() = 0;
};

}  // namespace engine
