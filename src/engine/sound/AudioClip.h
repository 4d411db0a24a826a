#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"

namespace engine {

/// Sound as it is played: samples from -1 to 1, those of all channels side by side.
struct SoundData {
    int Rate = 48000;
    int Channels = 1;
    std::vector<float> Samples;

    size_t Frames() const { return Samples.size() / static_cast<size_t>(Channels); }
};

/// Reads an Ogg Vorbis file with one or two channels. Throws `FormatError`. Any thread.
SoundData DecodeSound(std::string_view bytes);

/// A sound that sources play. What plays it keeps its samples.
class AudioClip final : public Object {
public:
    explicit AudioClip(SoundData data) { _takes.push_back(Share(std::move(data))); }
    explicit AudioClip(std::shared_ptr<const SoundData> data) { _takes.push_back(std::move(data)); }
    /// One sound in several forms, at least one.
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
