#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"

namespace engine {

/// A sound in the form in which it is played: interleaved samples of 16 bits.
struct SoundData {
    /// The samples must range from -1 to 1.
    SoundData(int rate, int channels, const std::vector<float>& samples);

    int Rate;
    int Channels;
    std::vector<std::int16_t> Samples;

    size_t Frames() const { return Samples.size() / static_cast<size_t>(Channels); }
    float At(size_t sample) const { return static_cast<float>(Samples[sample]) * (1 / 32768.f); }
};

/// Reads an Ogg Vorbis file with one or two channels. Throws `FormatError`. Can be used on any
/// thread.
SoundData DecodeSound(std::string_view bytes);

/// A sound for sources to play. Its samples stay in memory while they are being played.
class AudioClip final : public Object {
public:
    explicit AudioClip(SoundData data) { _takes.push_back(Share(std::move(data))); }
    explicit AudioClip(std::shared_ptr<const SoundData> data) { _takes.push_back(std::move(data)); }
    /// Creates a clip with one or more variants of the same sound.
    explicit AudioClip(std::vector<SoundData> takes) {
        for (SoundData& take : takes) _takes.push_back(Share(std::move(take)));
    }

    const std::shared_ptr<const SoundData>& Data() const { return _takes.front(); }
    const std::vector<std::shared_ptr<const SoundData>>& Takes() const { return _takes; }
    float Seconds() const {
        return static_cast<float>(Data()->Frames()) / static_cast<float>(Data()->Rate);
    }

private:
    static std::shared_ptr<const SoundData> Share(SoundData data) {
        return std::make_shared<const SoundData>(std::move(data));
    }
    std::vector<std::shared_ptr<const SoundData>> _takes;
};

}  // namespace engine
