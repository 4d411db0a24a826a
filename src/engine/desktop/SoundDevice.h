#pragma once

#include <cstdint>

#include "base/UtcTime.h"

namespace engine {

class AudioMixer;

/// Plays the mixer's sound on the loudspeakers, on a thread of its own, until it is destroyed.
class SoundDevice {
public:
    /// Logs a warning and stays closed if there is no sound device.
    explicit SoundDevice(AudioMixer& mixer);
    SoundDevice(const SoundDevice&) = delete;
    ~SoundDevice();

    bool IsOpen() const { return _device != 0; }
    /// Reconnects the device if the connection was lost, for example because the desktop's sound
    /// server was restarted. Call this regularly.
    void Update();

private:
    /// Returns 0 if there is no device. A new device is paused.
    std::uint32_t Open();

    AudioMixer& _mixer;
    std::uint32_t _device = 0;
    base::Ticks _triedAt{0};
};

}  // namespace engine
