#pragma once

#include <cstdint>

namespace engine {

class AudioMixer;

/// The loudspeakers: asks the mixer for sound on a thread of its own for as long as it lives.
class SoundDevice {
public:
    /// Logs a warning and stays closed where there is no device.
    explicit SoundDevice(AudioMixer& mixer);
    SoundDevice(const SoundDevice&) = delete;
    ~SoundDevice();

    bool IsOpen() const { return _device != 0; }

private:
    std::uint32_t _device = 0;
};

}  // namespace engine
