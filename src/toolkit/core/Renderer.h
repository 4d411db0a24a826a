#pragma once

#include <memory>
#include <vector>

#include "toolkit/core/Element.h"
#include "toolkit/look/Drawing.h"

typedef struct _cairo_surface cairo_surface_t;

namespace toolkit {

/// What shows of an element with hidden overflow and of all in it.
struct DrawClip {
    Affine Transform;
    Path Inside;
    Rect Bounds;     // in the panel, together with the outer ones
    int Outer = -1;  // the clip around it

    bool operator==(const DrawClip& other) const {
        return Transform == other.Transform && Inside == other.Inside && Bounds == other.Bounds &&
               Outer == other.Outer;
    }
};

/// Entries that are painted together and then changed as a whole.
struct DrawLayer {
    Rect Bounds;  // in the panel, with what a blur spreads
    float Blur = 0, Grayscale = 0;
    MaterialPtr Material;
    Affine Transform;  // of the element with the material
    int Outer = -1;

    bool operator==(const DrawLayer&) const = default;
};

/// One element's looks in its place. Later ones lie on top.
struct DrawEntry {
    const toolkit::Element* Element;  // only to be compared, once a frame has passed
    Affine Transform;                 // to the panel
    int Clip = -1, Layer = -1;        // in the draw list
    float Opacity = 1;
    std::shared_ptr<Drawing> What;
};

struct DrawList {
    std::vector<DrawClip> Clips;
    std::vector<DrawLayer> Layers;
    std::vector<DrawEntry> Entries;
};

/// The panel's picture in memory.
struct Picture {
    int Width = 0, Height = 0, Stride = 0;
    const uint8_t* Pixels = nullptr;  // blue, green, red, alpha; colours times alpha
    std::vector<Rect> Changed;        // in pixels, since the last one
};

/// Keeps a panel's draw list and picture up to date. It draws only elements that changed, and
/// paints only the parts of the picture where something did. (`engine::Renderer` shows a mesh,
/// `render::Renderer` is the game's pipeline.)
class Renderer {
public:
    Renderer();
    ~Renderer();

    /// Works out the draw list; whether anything differs from the last one.
    bool Update(Element& root);
    /// The same for a frame in which no element changed.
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

    DrawList _list, _last;
    uint64_t _number = 0;
    uint32_t _highestOrder = 0;
    std::vector<Live> _live;
    std::vector<Rect> _damage;  // in the panel
    bool _all = true;
    float _scale = 0;
    cairo_surface_t* _surface = nullptr;
    Picture _picture;
};

}  // namespace toolkit
