#include "engine/video/VideoDecoder.h"

#include <vpx/vp8dx.h>

#include <algorithm>

#include "base/Exception.h"

namespace engine {
namespace {

[[noreturn]] void Fail() { throw base::FormatError("The video's frames are damaged"); }

/// Checks in a frame's header that it is as large as the film. The codec would allocate memory for
/// any size.
bool IsAsLargeAs(const VideoData& film, std::string_view frame) {
    size_t at = 0;
    const auto read = [&](int bits) {
        int value = 0;
        for (; bits > 0; --bits, ++at) {
            const int byte = at / 8 < frame.size() ? frame[at / 8] : 0;
            value = value << 1 | (byte >> (7 - at % 8) & 1);
        }
        return value;
    };
    if (read(4) != 8) return false;  // not a frame, or one with a higher color depth
    if (read(1)) return true;        // shows an earlier frame again
    const bool isKey = !read(1), isShown = read(1), isResilient = read(1);
    if (isKey) {
        at += 28;
    } else {
        const bool standsAlone = !isShown && read(1);
        if (!isResilient) at += 2;
        at += standsAlone ? 32 : 20;
        // The frame has the size of an earlier one.
        if (!standsAlone && (read(1) || read(1) || read(1))) return true;
    }
    return read(16) + 1 == film.Width && read(16) + 1 == film.Height;
}

/// Splits a packet into frames. A packet is either a single frame, or several frames followed by
/// their lengths, which are enclosed in two marker bytes.
std::vector<std::string_view> FramesOf(std::string_view packet) {
    const int sign = packet.empty() ? 0 : static_cast<std::uint8_t>(packet.back());
    if (sign >> 5 != 6) return {packet};
    const size_t count = (sign & 7) + 1, digits = (sign >> 3 & 3) + 1;
    if (packet.size() < count * digits + 2) Fail();
    std::string_view lengths = packet.substr(packet.size() - count * digits - 1);
    std::vector<std::string_view> frames;
    for (size_t i = 0; i < count; ++i) {
        size_t length = 0;
        for (size_t digit = 0; digit < digits; ++digit) {
            length |= size_t{static_cast<std::uint8_t>(lengths[digit])} << 8 * digit;
        }
        if (length > packet.size()) Fail();
        frames.push_back(packet.substr(0, length));
        packet.remove_prefix(length);
        lengths.remove_prefix(digits);
    }
    return frames;
}

/// Converts a picture from luma and two color differences to RGBA, starting with the bottom row.
std::vector<std::uint8_t> ToPixels(const vpx_image_t& image) {
    struct Mix {
        int Red, GreenOfBlue, GreenOfRed, Blue;  // in 256ths
    };
    const Mix mix =
        image.cs == VPX_CS_BT_709 ? Mix{459, -55, -136, 541} : Mix{409, -100, -208, 516};
    const auto at = [&](int plane, unsigned x, unsigned y) {
        return int{image.planes[plane][static_cast<std::ptrdiff_t>(y) * image.stride[plane] + x]};
    };
    std::vector<std::uint8_t> pixels;
    pixels.reserve(size_t{4} * image.d_w * image.d_h);
    for (unsigned y = image.d_h; y-- > 0;) {
        for (unsigned x = 0; x < image.d_w; ++x) {
            const int light = 298 * (at(VPX_PLANE_Y, x, y) - 16) + 128;
            const int blue = at(VPX_PLANE_U, x / 2, y / 2) - 128;
            const int red = at(VPX_PLANE_V, x / 2, y / 2) - 128;
            for (const int color :
                 {light + mix.Red * red, light + mix.GreenOfBlue * blue + mix.GreenOfRed * red,
                  light + mix.Blue * blue}) {
                pixels.push_back(static_cast<std::uint8_t>(std::clamp(color >> 8, 0, 255)));
            }
            pixels.push_back(255);
        }
    }
    return pixels;
}

}  // namespace

VideoDecoder::VideoDecoder(std::shared_ptr<const VideoData> film) : _film(std::move(film)) {
    if (vpx_codec_dec_init(&_codec, vpx_codec_vp9_dx(), nullptr, 0) != VPX_CODEC_OK) {
        throw base::InvalidOperationError("No video decoder is available");
    }
}

VideoDecoder::~VideoDecoder() { vpx_codec_destroy(&_codec); }

std::unique_ptr<VideoDecoder::Picture> VideoDecoder::Next(float now) {
    const auto& packets = _film->Pictures;
    while (!IsAtEnd()) {
        const auto& [at, bytes] = packets[_next++];
        for (const std::string_view frame : FramesOf(bytes)) Decode(frame);
        vpx_codec_iter_t first = nullptr;
        const vpx_image_t* const image = vpx_codec_get_frame(&_codec, &first);
        const bool isOver = !IsAtEnd() && packets[_next].At <= now;
        if (image && !isOver) return std::make_unique<Picture>(Picture{at, ToPixels(*image)});
    }
    return nullptr;
}

void VideoDecoder::Decode(std::string_view frame) {
    if (!IsAsLargeAs(*_film, frame)) Fail();
    // Append the frame's length as well. Without it, the codec would take the unread rest of a
    // damaged frame for another one.
    constexpr char Sign = '\xD8';
    std::string packet(frame);
    packet += Sign;
    for (int digit = 0; digit < 4; ++digit) {
        packet += static_cast<char>(frame.size() >> 8 * digit);
    }
    packet += Sign;
    if (vpx_codec_decode(&_codec, reinterpret_cast<const std::uint8_t*>(packet.data()),
                         static_cast<unsigned>(packet.size()), nullptr, 0) != VPX_CODEC_OK) {
        Fail();
    }
}

}  // namespace engine
