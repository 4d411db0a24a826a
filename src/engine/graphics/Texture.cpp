#include "engine/graphics/Texture.h"

#include <algorithm>

#include "base/Exception.h"

namespace engine {

int BytesPerPixel(TextureFormat format) {
    return format == TextureFormat::R8 ? 1 : format == TextureFormat::RGBA8 ? 4 : 8;
}

Texture::Texture(const Image& image, TextureSettings settings) : _settings(settings) {
    _settings.Width = image.Width;
    _settings.Height = image.Height;
    _settings.Format = TextureFormat::RGBA8;
    SetPixels(0, 0, image);
}

void Texture::SetPixels(int x, int y, int width, int height, std::vector<std::uint8_t> pixels) {
    if (x < 0 || y < 0 || x + width > Width() || y + height > Height() ||
        pixels.size() != static_cast<size_t>(width) * height * BytesPerPixel(_settings.Format)) {
        throw base::ArgumentError("These pixels don't fit into the texture " + Name());
    }
    // What is painted over needs no upload any more.
    std::erase_if(_updates, [&](const Update& u) {
        return u.X >= x && u.Y >= y && u.X + u.Width <= x + width && u.Y + u.Height <= y + height;
    });
    _updates.push_back({x, y, width, height, std::move(pixels)});
}

void Texture::SetPixels(int x, int y, const Image& image) {
    std::vector<std::uint8_t> pixels(image.Pixels.size());
    const size_t row = static_cast<size_t>(image.Width) * 4;
    for (int i = 0; i < image.Height; ++i) {
        std::copy_n(image.At(0, image.Height - 1 - i), row, pixels.begin() + row * i);
    }
    SetPixels(x, y, image.Width, image.Height, std::move(pixels));
}

}  // namespace engine
