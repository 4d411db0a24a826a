#pragma once

#include <vpx/vpx_decoder.h>

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/video/VideoClip.h"

namespace engine {

/// Unpacks a film's pictures, in their order. Any thread, one at a time.
class VideoDecoder {
public:
    struct Picture {
        float At;
        std::vector<std::uint8_t> Pixels;  ///< as a texture takes them
    };

    explicit VideoDecoder(std::shared_ptr<const VideoData> film);
    VideoDecoder(const VideoDecoder&) = delete;
    ~VideoDecoder();

    const VideoData& Film() const { return *_film; }

    /// The next picture that isn't over at `now`; null after the last one. Throws `FormatError`.
    std::unique_ptr<Picture> Next(float now);
    bool IsAtEnd() const { return _next == _film->Pictures.size(); }

private:
    void Decode(std::string_view frame);

    const std::shared_ptr<const VideoData> _film;
    vpx_codec_ctx_t _codec{};
    size_t _next = 0;
};

}  // namespace engine
