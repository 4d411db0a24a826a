/*
 * Queues pixel data for a texture and checks it first; sending it to the device happens elsewhere.
 * An image goes through the overload of `SetPixels` that turns its rows around, and from there
 * into the one that takes raw bytes. That one appends to `_updates`, which the backend gets
 * through `Updates()`. Updates stay in the order of the calls, so an overlapping later one comes
 * after the earlier one.
 */
#include "engine/graphics/Texture.h"

#include <algorithm>

#include "base/Exception.h"

namespace engine {

// The default covers RGBA8 and SRGBA8 as well as RG16F, R11G11B10F, R32F, Depth24 and Depth32F, so
// a new format of another size needs its own case.
int BytesPerPixel(TextureFormat format) {
    switch (format) {
        case TextureFormat::R8:
            return 1;
        case TextureFormat::RGBA4:
        case TextureFormat::R16F:
        case TextureFormat::Depth16:
            return 2;
        case TextureFormat::RGBA16F:
            return 8;
        case TextureFormat::RGBA32F:
            return 16;
        default:
            return 4;
    }
}

Texture::Texture(const Image& image, TextureSettings settings, bool isData) : _settings(settings) {
    // Size and format must be set before `SetPixels`, which checks the pixels against them.
    _settings.Width = image.Width;
    _settings.Height = image.Height;
    _settings.Format = isData ? TextureFormat::RGBA8 : TextureFormat::SRGBA8;
    SetPixels(0, 0, image);
}

void Texture::SetPixels(int x, int y, int width, int height, std::vector<std::uint8_t> pixels,
                        int layer) {
    const int layers = _settings.Shape == TextureShape::Cube ? 6 : _settings.Layers;
    if (x < 0 || y < 0 || x + width > Width() || y + height > Height() || layer < 0 ||
        layer >= layers ||
        pixels.size() != static_cast<size_t>(width) * height * BytesPerPixel(_settings.Format)) {
        throw base::ArgumentError("The number of pixels doesn't match the texture " + Name());
    }
    // Earlier updates that are covered completely needn't be uploaded.
    std::erase_if(_updates, [&](const Update& u) {
        return u.Layer == layer && u.X >= x && u.Y >= y && u.X + u.Width <= x + width &&
               u.Y + u.Height <= y + height;
    });
    _updates.push_back({x, y, width, height, layer, std::move(pixels)});
}

// Row 0 of the texture is the bottom one, so with a height of 3 the image's row 2 is copied first.
// Rows have 4 bytes per pixel; a texture whose format needs another number fails the size check.
void Texture::SetPixels(int x, int y, const Image& image) {
    std::vector<std::uint8_t> pixels(image.Pixels.size());
    const size_t row = static_cast<size_t>(image.Width) * 4;
    for (int i = 0; i < image.Height; ++i) {
        std::copy_n(image.At(0, image.Height - 1 - i), row, pixels.begin() + row * i);
    }
    SetPixels(x, y, image.Width, image.Height, std::move(pixels));
}

}  // namespace engine
