#pragma once

#include <memory>
#include <vector>

#include "toolkit/core/Element.h"
#include "toolkit/look/Drawing.h"

typedef struct _cairo cairo_t;
typedef struct _cairo_surface cairo_surface_t;

namespace toolkit {

/// The area to which an element with hidden overflow clips its descendants.
struct DrawClip {
    Affine Transform;
    Path Inside;
    Rect Bounds;     // in panel coordinates, clipped by the outer ones
    int Outer = -1;  // index of the enclosing clip, or -1

    bool operator==(const DrawClip& other) const {
        return Transform == other.Transform && Inside == other.Inside && Bounds == other.Bounds &&
               Outer == other.Outer;
    }
};

/// Entries that are painted together, so that an effect can be applied to the result.
struct DrawLayer {
    Rect Bounds;  // in panel coordinates, including the spread of the blur
    float Blur = 0, Grayscale = 0;
    MaterialPtr Material;
    Affine Transform;  // of the element with the material
    int Outer = -1;

    bool operator==(const DrawLayer&) const = default;
};

/// The drawing of an element, and how it is placed. Later entries are painted on top.
struct DrawEntry {
    const toolkit::Element* Element;  // may dangle after the frame; only compare it
    Affine Transform;                 // to panel coordinates
    int Clip = -1, Layer = -1;        // indices in the draw list, or -1
    float Opacity = 1;
    std::shared_ptr<Drawing> What;
};

struct DrawList {
    std::vector<DrawClip> Clips;
    std::vector<DrawLayer> Layers;
    std::vector<DrawEntry> Entries;
};

/// A panel's picture in memory.
struct Picture {
    int Width = 0, Height = 0, Stride = 0;
    const uint8_t* Pixels = nullptr;  // blue, green, red, alpha; premultiplied
    std::vector<Rect> Changed;        // in pixels, since the last picture
};

/// Keeps a panel's draw list and picture up to date. Only redraws elements that have changed, and
/// only repaints the affected parts of the picture. (`engine::Renderer` displays a mesh,
/// `render::Renderer` is the game's pipeline.)
class Renderer {
public:
    Renderer();
    ~Renderer();

    /// Updates the draw list. Returns whether anything must be repainted.
    bool Update(Element& root);
    /// Like `Update`, for frames in which no element has changed. Only checks live images.
    bool UpdateLiveImages();
    const DrawList& List() const { return _list; }

    const Picture& Paint(Vector2 pixels, float scale);

private:
    struct Place {
        Affine Transform;
        float Opacity;
        int Clip, Layer;
    };
    struct Live {
        ImagePtr Image;  // changes by itself
        uint64_t Version;
        std::shared_ptr<Drawing> On;
    };
    void Visit(Element& element, const Place& outer);
    void Record(Element& element);
    int AddClip(const Element& element, const Place& place, const Rect& bounds);
    int OpenLayer(DrawLayer layer);
    void CloseLayer(int layer, size_t firstEntry);
    void Damage(const Rect& rect, bool asOne = false);
    void DamageLayers();
    /// Damages images that have changed since the last frame.
    void DamageLiveImages();
    /// Paints this part of the picture, given in pixels.
    void PaintPart(cairo_t* c, const Rect& part);

    DrawList _list, _last;
    uint64_t _number = 0;
    uint32_t _highestOrder = 0;
    std::vector<Live> _live;
    std::vector<Rect> _damage;  // in panel coordinates
    bool _all = true;
    bool _hasFailed = false;  // whether the last picture is incomplete
    float _scale = 0;
    cairo_surface_t* _surface = nullptr;
    Picture _picture;
};

}  // namespace toolkit
