#pragma once

#include <vpx/vpx_decoder.h>

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/video/VideoClip.h"

namespace engine {

/// Decodes the pictures of a film in order. Can be used on any thread, but only on one at a time.
class VideoDecoder {
public:
    struct Picture {
        float At;
        std::vector<std::uint8_t> Pixels;  ///< in the format of textures
    };

    explicit VideoDecoder(std::shared_ptr<const VideoData> film);
    VideoDecoder(const VideoDecoder&) = delete;
    ~VideoDecoder();

    const VideoData& Film() const { return *_film; }

    /// Returns the next picture that hasn't been replaced by a later one at `now`, or null after
    /// the last one. Throws `FormatError`.
    std::unique_ptr<Picture> Next(float now);
    bool IsAtEnd() const { return _next == _film->Pictures.size(); }

private:
    void Decode(std::string_view frame);

    const std::shared_ptr<const VideoData> _film;
    vpx_codec_ctx_t _codec{};
    size_t _next = 0;
};

}  // namespace engine
