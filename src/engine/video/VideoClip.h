#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"
#include "engine/sound/AudioClip.h"

namespace engine {

/// A film as it is in its file, with the pictures still compressed.
struct VideoData {
    struct Packet {
        float At;  ///< in seconds
        std::string_view Bytes;
    };

    std::string File;
    int Width = 0, Height = 0;
    float Seconds = 0;
    std::vector<Packet> Pictures;
    std::shared_ptr<const SoundData> Sound;  ///< null if the film is silent
};

/// Reads a WebM file with VP9 pictures and, optionally, Vorbis sound. It may have up to 1920 x 1080
/// pixels and last three minutes. Throws `FormatError`. Can be used on any thread.
std::shared_ptr<const VideoData> ReadVideo(std::string bytes);

/// A film for a `VideoPlayer`, which keeps the data alive while it plays.
class VideoClip final : public Object {
public:
    explicit VideoClip(std::shared_ptr<const VideoData> data) : _data(std::move(data)) {}

    const std::shared_ptr<const VideoData>& Data() const { return _data; }

private:
    const std::shared_ptr<const VideoData> _data;
};

}  // namespace engine
