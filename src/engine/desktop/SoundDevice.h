#pragma once

#include <cstdint>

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

private:
    std::uint32_t _device = 0;
};

}  // namespace engine
