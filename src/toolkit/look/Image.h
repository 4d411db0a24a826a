#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/graphics/Image.h"
#include "toolkit/look/Geometry.h"
#include "toolkit/look/StyleTypes.h"

typedef struct _cairo_surface cairo_surface_t;

namespace toolkit {

class DrawContext;

/// A rectangle that can be painted: a picture, a part of one, or something that another part of the
/// program renders. Visible elements keep their images alive, so removing an image from a cache
/// doesn't affect the screen. Main thread only.
class Image {
public:
    virtual ~Image() = default;

    /// The size in panel units at scale 1. Empty while there is nothing to show.
    virtual Vector2 Size() = 0;
    /// Changes whenever the content changes. For live images, elements check it in every frame.
    virtual uint64_t Version() { return 0; }
    /// Whether `Version` can change.
    virtual bool IsLive() const { return false; }
    /// Returns the image's pixels, or null. `part` is set to the rectangle of them that is shown.
    virtual cairo_surface_t* Pixels(Rect& part) { return nullptr; }
    /// Draws an image without pixels into the rectangle.
    virtual void Draw(DrawContext& context, const Rect& into) {}
};

/// Returns whether any part of the image isn't white, gray or black.
bool HasColors(Image& image);

/// A picture in memory. `engine::DecodeImage` reads one from a file.
class Bitmap : public Image {
public:
    explicit Bitmap(const engine::Image& image);
    ~Bitmap() override;

    Vector2 Size() override;
    cairo_surface_t* Pixels(Rect& part) override;
    /// The size in memory.
    size_t Bytes() const;

private:
    cairo_surface_t* _surface;
};

/// A rectangular part of another image.
class Sprite : public Image {
public:
    Sprite(ImagePtr sheet, Rect part) : _sheet(std::move(sheet)), _part(part) {}

    Vector2 Size() override { return _part.Size(); }
    cairo_surface_t* Pixels(Rect& part) override;

private:
    ImagePtr _sheet;
    Rect _part;
};

/// Returns the image for `url("key")` in style sheets and markup, or null if there is none.
using ImageLoader = std::function<ImagePtr(const std::string& key)>;
void SetImageLoader(ImageLoader loader);

/// Returns the image with this key, which is loaded when it is first shown. If it can't be loaded,
/// an error is reported and a placeholder is shown.
ImagePtr ImageByKey(std::string key);

}  // namespace toolkit
