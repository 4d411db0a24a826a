/*
 * Holds pictures as cairo surfaces and finds them by key. Bitmap converts pixels once and owns the
 * surface, Sprite narrows the rectangle that its sheet reports, and KeyedImage forwards every call
 * to an image that it loads on first use. Surfaces returned by Pixels are borrowed from the image,
 * so callers must not destroy them. The loader is shared by all keyed images and has to be set
 * before the first of them is used.
 */
#include "toolkit/look/Image.h"

#include <cairo.h>

#include <algorithm>

#include "base/Exception.h"
#include "engine/device/Log.h"

namespace toolkit {

namespace {

/// Converts RGBA pixels to a surface with premultiplied colors.
cairo_surface_t* ToSurface(const engine::Image& image) {
    cairo_surface_t* surface =
        cairo_image_surface_create(CAIRO_FORMAT_ARGB32, image.Width, image.Height);
    const uint8_t* rgba = image.Pixels.data();
    for (int y = 0; y < image.Height; ++y) {
        auto* row = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface) +
                                                y * cairo_image_surface_get_stride(surface));
        for (int x = 0; x < image.Width; ++x, rgba += 4) {
            const uint32_t a = rgba[3];
            // Adding 127 rounds to the nearest value instead of down: 255 at alpha 128 stays 128,
            // and 200 at alpha 128 becomes 25727 / 255 = 100.
            const auto times = [a](uint32_t c) { return (c * a + 127) / 255; };
            row[x] = a << 24 | times(rgba[0]) << 16 | times(rgba[1]) << 8 | times(rgba[2]);
        }
    }
    // Required by cairo after writing to the pixels directly, as it may otherwise use outdated
    // copies.
    cairo_surface_mark_dirty(surface);
    return surface;
}

ImageLoader& Loader() {
    static ImageLoader loader;
    return loader;
}

/// Replaces images that can't be loaded. Conspicuous, so that the mistake is noticed and fixed.
ImagePtr Placeholder() {
    static const ImagePtr placeholder = [] {
        engine::Image checks(8, 8);
        for (int y = 0; y < 8; ++y) {
            for (int x = 0; x < 8; ++x) {
                const uint8_t pink[] = {255, 0, 200, 255}, dark[] = {40, 0, 40, 255};
                std::copy_n((x / 4 + y / 4) % 2 ? pink : dark, 4, checks.At(x, y));
            }
        }
        return std::make_shared<Bitmap>(checks);
    }();
    return placeholder;
}

class KeyedImage : public Image {
public:
    explicit KeyedImage(std::string key) : _key(std::move(key)) {}

    Vector2 Size() override { return Get().Size(); }
    uint64_t Version() override { return Get().Version(); }
    // Even this question may load the image, which changes _loaded.
    bool IsLive() const override { return const_cast<KeyedImage*>(this)->Get().IsLive(); }
    cairo_surface_t* Pixels(Rect& part) override { return Get().Pixels(part); }

private:
    // Resolves the key once. A failure stores the placeholder, so the warning isn't repeated and
    // the loader isn't asked again by this object.
    Image& Get() {
        if (_loaded) return *_loaded;
        try {
            if (Loader()) _loaded = Loader()(_key);
            if (!_loaded) engine::Log::Warning("there is no image \"" + _key + "\"");
        } catch (const base::Exception& e) {
            engine::Log::Warning("the image \"" + _key + "\" can't be shown: " + e.what());
        }
        if (!_loaded) _loaded = Placeholder();
        return *_loaded;
    }

    std::string _key;
    ImagePtr _loaded;
};

}  // namespace

bool HasColors(Image& image) {
    Rect part;
    cairo_surface_t* const surface = image.Pixels(part);
    // Images that have no pixels, such as those that draw themselves, count as colorless.
    if (!surface) return false;
    const uint8_t* const data = cairo_image_surface_get_data(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    for (int y = int(part.y); y < int(part.y + part.height); ++y) {
        const auto* const row = reinterpret_cast<const uint32_t*>(data + y * stride);
        for (int x = int(part.x); x < int(part.x + part.width); ++x) {
            const auto [least, most] =
                std::minmax({row[x] >> 16 & 255, row[x] >> 8 & 255, row[x] & 255});
            // Small differences between the channels still count as gray: 100, 104, 108 differ by
            // 8 and pass, while 100, 104, 109 count as a color.
            constexpr uint32_t rounding = 8;
            if (most - least > rounding) return true;
        }
    }
    return false;
}

Bitmap::Bitmap(const engine::Image& image) : _surface(ToSurface(image)) {}

Bitmap::~Bitmap() { cairo_surface_destroy(_surface); }

Vector2 Bitmap::Size() {
    return {float(cairo_image_surface_get_width(_surface)),
            float(cairo_image_surface_get_height(_surface))};
}

cairo_surface_t* Bitmap::Pixels(Rect& part) {
    const Vector2 size = Size();
    part = {0, 0, size.x, size.y};
    return _surface;
}

size_t Bitmap::Bytes() const {
    return size_t{4} * cairo_image_surface_get_width(_surface) *
           cairo_image_surface_get_height(_surface);
}

cairo_surface_t* Sprite::Pixels(Rect& part) {
    Rect whole;
    cairo_surface_t* pixels = _sheet->Pixels(whole);
    // The sheet may itself be a part of something larger, so the offsets add up: a sheet at (10,
    // 0) and a part at (4, 2) give (14, 2).
    part = {whole.x + _part.x, whole.y + _part.y, _part.width, _part.height};
    return pixels;
}

// Keyed images that have already been resolved keep what they have.
void SetImageLoader(ImageLoader loader) { Loader() = std::move(loader); }

ImagePtr ImageByKey(std::string key) { return std::make_shared<KeyedImage>(std::move(key)); }

}  // namespace toolkit
