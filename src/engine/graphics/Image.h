#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// A picture in memory, with four bytes per pixel (red, green, blue, alpha; not premultiplied), top
/// row first.
struct Image {
    int Width = 0, Height = 0;
    std::vector<std::uint8_t> Pixels;

    Image() = default;
    Image(int width, int height)
        : Width(width), Height(height), Pixels(static_cast<size_t>(width) * height * 4) {}

    std::uint8_t* At(int x, int y) { return &Pixels[(static_cast<size_t>(y) * Width + x) * 4]; }
    const std::uint8_t* At(int x, int y) const {
        return &Pixels[(static_cast<size_t>(y) * Width + x) * 4];
    }
};

/// Reads a PNG or JPEG file of up to 4096 x 4096 pixels. Throws `FormatError` for anything else.
/// Can be used on any thread.
Image DecodeImage(std::string_view bytes);
std::string EncodePng(const Image& image);

/// Returns the mean difference of the color channels, from 0 (equal) to 255. Images of different
/// sizes differ by 255.
double Difference(const Image& a, const Image& b);

}  // namespace engine
