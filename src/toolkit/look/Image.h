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

/// Something rectangular that can be painted: a picture, a part of one, a vector drawing, or what
/// another part of the program renders. Elements on show hold it, so dropping it from a cache never
/// takes it off the screen. Main thread.
class Image {
public:
    virtual ~Image() = default;

    /// The size in panel units at scale 1; empty while there is nothing to show.
    virtual Vector2 Size() = 0;
    /// Counts its contents' changes. Elements with a changing image ask in each frame.
    virtual uint64_t Version() { return 0; }
    /// Whether `Version` can change.
    virtual bool IsLive() const { return false; }
    /// Its pixels, or none; `part` becomes the rectangle of them that is shown.
    virtual cairo_surface_t* Pixels(Rect& part) { return nullptr; }
    /// Draws it into the rectangle instead, where it has no pixels.
    virtual void Draw(DrawContext& context, const Rect& into) {}
};

/// Whether a part of it is neither white nor grey.
bool HasColors(Image& image);

/// A picture in memory. `engine::DecodeImage` reads one from a file.
class Bitmap : public Image {
public:
    explicit Bitmap(const engine::Image& image);
    ~Bitmap() override;

    Vector2 Size() override;
    cairo_surface_t* Pixels(Rect& part) override;
    /// What it takes in memory.
    size_t Bytes() const;

private:
    cairo_surface_t* _surface;
};

/// A rectangle of another image's pixels.
class Sprite : public Image {
public:
    Sprite(ImagePtr sheet, Rect part) : _sheet(std::move(sheet)), _part(part) {}

    Vector2 Size() override { return _part.Size(); }
    cairo_surface_t* Pixels(Rect& part) override;

private:
    ImagePtr _sheet;
    Rect _part;
};

/// Finds what style sheets and markup mean by `url("key")`; none when there is no such image.
using ImageLoader = std::function<ImagePtr(const std::string& key)>;
void SetImageLoader(ImageLoader loader);

/// The image of that key, loaded when it is first shown. One that can't be loaded is reported and
/// shows a placeholder.
ImagePtr ImageByKey(std::string key);

}  // namespace toolkit
