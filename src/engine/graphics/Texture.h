#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/core/Object.h"
#include "engine/graphics/DeviceObject.h"
#include "engine/graphics/Image.h"

namespace engine {

/// SRGBA8 contains colors as they appear on a screen, which shaders read and write as linear ones.
/// The last three formats contain depths.
enum class TextureFormat {
    RGBA8,
    SRGBA8,
    RGBA4,
    R8,
    R16F,
    RG16F,
    RGBA16F,
    R11G11B10F,
    R32F,
    RGBA32F,
    Depth16,
    Depth24,
    Depth32F,
};
constexpr bool IsDepth(TextureFormat format) { return format >= TextureFormat::Depth16; }
enum class FilterMode { Point, Bilinear, Trilinear };
enum class WrapMode { Clamp, Repeat, Mirror };

/// The layers of a cube are its faces: right, left, top, bottom, front, back. The layers of a
/// volume are its slices.
enum class TextureShape { Flat, Cube, Volume };

struct TextureSettings {
    int Width = 1, Height = 1;
    TextureFormat Format = TextureFormat::RGBA8;
    FilterMode Filter = FilterMode::Bilinear;
    WrapMode Wrap = WrapMode::Clamp;
    bool MipMaps = false;
    bool IsTarget = false;  ///< cameras and command lists may draw into it
    int DepthBits = 0;      ///< of a target: 0, 16, 24 or 32
    int Samples = 1;        ///< of a target; the device may support fewer
    /// Another target with the same size and samples, whose depth and stencil values this one
    /// shares.
    const class Texture* DepthOf = nullptr;
    TextureShape Shape = TextureShape::Flat;
    int Layers = 1;
    bool Compares = false;  ///< a depth texture that shaders compare with other depths
};

/// A picture for shaders, or one to draw into. The first row is at the bottom, where v is 0.
class Texture final : public Object {
public:
    explicit Texture(const TextureSettings& settings) : _settings(settings) {}
    /// `settings` determines everything except for size and format. `isData` means that the image
    /// doesn't contain colors, but for example a normal map.
    explicit Texture(const Image& image, TextureSettings settings = {}, bool isData = false);

    int Width() const { return _settings.Width; }
    int Height() const { return _settings.Height; }
    const TextureSettings& Settings() const { return _settings; }

    /// Replaces a part of the picture, starting at the bottom left corner (x, y). The pixels are
    /// sent to the device before the texture is next used.
    void SetPixels(int x, int y, int width, int height, std::vector<std::uint8_t> pixels,
                   int layer = 0);
    /// Copies an image, whose top row comes first, into the texture.
    void SetPixels(int x, int y, const Image& image);

    // For the backend.
    struct Update {
        int X, Y, Width, Height, Layer;
        std::vector<std::uint8_t> Pixels;
    };
    std::vector<Update>& Updates() const { return _updates; }
    DeviceObjectPtr& OnDevice() const { return _onDevice; }

private:
    TextureSettings _settings;
    mutable std::vector<Update> _updates;
    mutable DeviceObjectPtr _onDevice;
};

int BytesPerPixel(TextureFormat format);

}  // namespace engine
