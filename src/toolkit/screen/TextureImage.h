#pragma once

#include "engine/graphics/Texture.h"
#include "toolkit/look/Image.h"

namespace toolkit {

/// Shows what cameras render into a texture as an image in panels. The image is some frames old,
/// because reading it back doesn't wait for the graphics device. It is only read while it is
/// visible. Where the cameras have drawn nothing, the panel shows through.
class TextureImage final : public Image, public std::enable_shared_from_this<TextureImage> {
public:
    TextureImage(int width, int height);
    ~TextureImage() override;

    /// The texture to render into.
    engine::Texture& Target() { return _target; }

    Vector2 Size() override;
    uint64_t Version() override;
    bool IsLive() const override { return true; }
    cairo_surface_t* Pixels(Rect& part) override;

private:
    void Take(const engine::Image& image);

    engine::Texture _target;
    engine::Image _shown;
    cairo_surface_t* _surface;
    uint64_t _version = 0;
    bool _isAsked = false;
};

}  // namespace toolkit
