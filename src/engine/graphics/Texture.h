#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/core/Object.h"
#include "engine/graphics/DeviceObject.h"
#include "engine/graphics/Image.h"

namespace engine {

/// SRGBA8 holds colours as they look on a screen; shaders read and write them as light. The last
/// ones hold depths.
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

/// The layers of a cube are its faces: right, left, top, bottom, front, back. Those of a volume are
/// its slices.
enum class TextureShape { Flat, Cube, Volume };

struct TextureSettings {
    int Width = 1, Height = 1;
    TextureFormat Format = TextureFormat::RGBA8;
    FilterMode Filter = FilterMode::Bilinear;
    WrapMode Wrap = WrapMode::Clamp;
    bool MipMaps = false;
    bool IsTarget = false;  ///< cameras and command lists may draw into it
    int DepthBits = 0;      ///< of a target: 0, 16, 24 or 32
    int Samples = 1;        ///< of a target; the device may have fewer
    /// Another target of the same size and samples, whose depths and stencil values this one
    /// shares.
    const class Texture* DepthOf = nullptr;
    TextureShape Shape = TextureShape::Flat;
    int Layers = 1;
    bool Compares = false;  ///< a depth texture whose shaders ask whether a depth lies in front
};

/// A picture for shaders, or one to draw into. Its first row is the bottom one, where v is 0.
class Texture final : public Object {
public:
    explicit Texture(const TextureSettings& settings) : _settings(settings) {}
    /// `settings` gives all but size and format. What is no colour, like a normal map, `isData`.
    explicit Texture(const Image& image, TextureSettings settings = {}, bool isData = false);

    int Width() const { return _settings.Width; }
    int Height() const { return _settings.Height; }
    const TextureSettings& Settings() const { return _settings; }

    /// Replaces a part, from the given bottom left corner. The bytes are copied and reach the
    /// device before the texture is next drawn with.
    void SetPixels(int x, int y, int width, int height, std::vector<std::uint8_t> pixels,
                   int layer = 0);
    /// Sets pixels out of an image of the texture's size or smaller, whose top row comes first.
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
