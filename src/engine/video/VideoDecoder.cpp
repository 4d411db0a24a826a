#include "engine/video/VideoDecoder.h"

#include <vpx/vp8dx.h>

#include <algorithm>
#include <new>

#include "base/Exception.h"

namespace engine {
namespace {

[[noreturn]] void Fail() { throw base::FormatError("The film's pictures are damaged"); }

// For the codec's own pictures, which are as large as the file says.
int Lend(void* rooms, size_t size, vpx_codec_frame_buffer_t* buffer) {
    constexpr size_t Most = 8 << 20;  // of 1920 x 1080 pixels, with the edges that it adds
    auto& all = *static_cast<VideoDecoder::Rooms*>(rooms);
    const auto room = std::find(all.begin(), all.end(), nullptr);
    if (size > Most || room == all.end()) return -1;
    room->reset(new (std::nothrow) std::uint8_t[size]());
    *buffer = {room->get(), size, &*room};
    return *room ? 0 : -1;
}
int TakeBack(void*, vpx_codec_frame_buffer_t* buffer) {
    static_cast<VideoDecoder::Rooms::value_type*>(buffer->priv)->reset();
    return 0;
}

/// Brightness and two differences of colour as red, green, blue and alpha, the bottom row first.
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
    if (vpx_codec_dec_init(&_codec, vpx_codec_vp9_dx(), nullptr, 0) != VPX_CODEC_OK ||
        vpx_codec_set_frame_buffer_functions(&_codec, Lend, TakeBack, &_rooms) != VPX_CODEC_OK) {
        throw base::InvalidOperationError("There is no decoder for films");
    }
}

VideoDecoder::~VideoDecoder() { vpx_codec_destroy(&_codec); }

std::unique_ptr<VideoDecoder::Picture> VideoDecoder::Next(float now) {
    const auto& packets = _film->Pictures;
    while (!IsAtEnd()) {
        const auto& [at, bytes] = packets[_next++];
        const auto* const data = reinterpret_cast<const std::uint8_t*>(bytes.data());
        const auto size = static_cast<unsigned>(bytes.size());
        // One that stands alone says its size, for which the decoder would make room.
        vpx_codec_stream_info_t info{};
        info.sz = sizeof info;
        vpx_codec_peek_stream_info(vpx_codec_vp9_dx(), data, size, &info);
        if (info.w > static_cast<unsigned>(_film->Width) ||
            info.h > static_cast<unsigned>(_film->Height) ||
            vpx_codec_decode(&_codec, data, size, nullptr, 0) != VPX_CODEC_OK) {
            Fail();
        }
        vpx_codec_iter_t first = nullptr;
        const vpx_image_t* const image = vpx_codec_get_frame(&_codec, &first);
        const bool isOver = !IsAtEnd() && packets[_next].At <= now;
        if (!image || isOver) continue;
        if (image->fmt != VPX_IMG_FMT_I420 || image->d_w != static_cast<unsigned>(_film->Width) ||
            image->d_h != static_cast<unsigned>(_film->Height)) {
            Fail();
        }
        return std::make_unique<Picture>(Picture{at, ToPixels(*image)});
    }
    return nullptr;
}

}  // namespace engine
