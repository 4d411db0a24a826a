/*
 * Copies a texture of the graphics device into a Cairo surface that panels can paint. Asking for
 * the version starts a read, whose result arrives later in `Take`. That converts the pixels and
 * raises the version if they changed, so a caller sees a new picture as a higher number on a later
 * call. At most one read is pending at a time.
 */
#include "toolkit/screen/TextureImage.h"

#include <cairo.h>

#include <array>
#include <cmath>

#include "engine/Application.h"

namespace toolkit {
namespace {

/// Factors, by alpha, that correct premultiplied colors: the device premultiplies linear colors,
/// but panels expect premultiplied sRGB colors.
const std::array<float, 256>& Shares() {
    // With a gamma of about 2.2, premultiplying in linear space leaves color * alpha^(1/2.2) after
    // encoding. Multiplying by alpha^(1 - 1/2.2) gives color * alpha. The factor is 0 for alpha 0
    // and 1 for alpha 255, so opaque pixels stay as they are.
    static const std::array<float, 256> shares = [] {
        std::array<float, 256> result;
        for (size_t alpha = 0; alpha < 256; ++alpha) {
            result[alpha] = std::pow(static_cast<float>(alpha) / 255, 1 - 1 / 2.2f);
        }
        return result;
    }();
    return shares;
}

}  // namespace

TextureImage::TextureImage(int width, int height)
    : _target({.Width = width,
               .Height = height,
               .Format = engine::TextureFormat::SRGBA8,
               .IsTarget = true,
               .DepthBits = 32,
               .Samples = 4}),
      _surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height)) {
    // Cairo clears a new image surface, so the image is fully transparent until the first read
    // arrives.
    _target.SetName("Dynamic Render Texture " + std::to_string(width) + "x" +
                    std::to_string(height));
}

TextureImage::~TextureImage() { cairo_surface_destroy(_surface); }

Vector2 TextureImage::Size() {
    return {static_cast<float>(_target.Width()), static_cast<float>(_target.Height())};
}

uint64_t TextureImage::Version() {
    if (!_isAsked) {
        _isAsked = true;
        // The callback holds a weak pointer, because the image may be gone when the read finishes.
        // The object must be owned by a `shared_ptr`: otherwise the lock fails, `_isAsked` stays
        // set and no further read starts.
        engine::Application::Current().Graphics().ReadLater(
            _target, [weak = weak_from_this()](const engine::Image& image) {
                if (const auto self = weak.lock()) self->Take(image);
            });
    }
    return _version;
}

void TextureImage::Take(const engine::Image& image) {
    // Cleared before the early return, so that an unchanged picture doesn't stop later reads.
    _isAsked = false;
    if (image.Pixels == _shown.Pixels) return;
    _shown = image;
    ++_version;
    // Cairo requires a flush before its pixels are accessed directly and
    // `cairo_surface_mark_dirty` after they are changed.
    cairo_surface_flush(_surface);
    unsigned char* const to = cairo_image_surface_get_data(_surface);
    const int stride = cairo_image_surface_get_stride(_surface);
    for (int y = 0; y < image.Height; ++y) {
        // Rows are found by Cairo's stride, which may be larger than the width times 4. Each pixel
        // is a 32-bit number in native byte order, with alpha in the highest byte.
        auto* const row = reinterpret_cast<uint32_t*>(to + y * stride);
        for (int x = 0; x < image.Width; ++x) {
            const uint8_t* const from = image.At(x, y);
            const uint32_t alpha = from[3];
            const auto color = [&](int channel) {
                const float dark = static_cast<float>(from[channel]) * Shares()[alpha];
                // Premultiplied channels may not exceed alpha, but the sRGB curve isn't exactly a
                // power of 2.2. White at alpha 128 is encoded as about 188; 188 * 0.687 + 0.5 is
                // cut to 129, which the limit brings down to 128.
                return std::min(alpha, static_cast<uint32_t>(dark + 0.5f));
            };
            row[x] = alpha << 24 | color(0) << 16 | color(1) << 8 | color(2);
        }
    }
    cairo_surface_mark_dirty(_surface);
}

cairo_surface_t* TextureImage::Pixels(Rect& part) {
    const Vector2 size = Size();
    part = {0, 0, size.x, size.y};
    // The surface still belongs to this image, as no reference is added for the caller.
    return _surface;
}

}  // namespace toolkit
