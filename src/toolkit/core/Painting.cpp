/*
 * Paints a draw list into a cairo surface that is kept between calls. Paint turns the collected
 * damage into whole-pixel parts, and PaintPart clears each part and replays the entries that touch
 * it. On the way it opens and closes nested layers as cairo groups, so that effects can work on
 * the finished pixels of a group. Drawings marked as kept are copied from a cached picture unless
 * they are too large; others run their commands directly.
 */
#include <cairo.h>

#include <algorithm>

#include "engine/device/Log.h"
#include "toolkit/core/Renderer.h"
#include "toolkit/look/Effects.h"
#include "toolkit/look/PaintCommands.h"

namespace toolkit {

namespace {

// Replaces the whole matrix, so the transforms of earlier entries don't add up. The scale also
// multiplies the offset: at scale 2, a move by 10 units becomes 20 pixels.
void Use(cairo_t* c, const Affine& place, float scale) {
    const cairo_matrix_t matrix{place.a * scale, place.b * scale, place.c * scale,
                                place.d * scale, place.x * scale, place.y * scale};
    cairo_set_matrix(c, &matrix);
}

/// Pictures that are much larger than a screen would take too much memory.
bool FitsInAPicture(Vector2 pixels) { return pixels.x * pixels.y < 16e6f; }

/// Paints the commands into the cached picture, unless it already has this scale.
void Refresh(KeptPicture& kept, const Drawing& drawing, float scale) {
    if (kept.Surface && kept.Scale == scale) return;
    const Rect& ink = drawing.Ink;
    kept.Scale = scale;
    // Whole pixels, with a margin of one for soft edges. At scale 2, ink from 10.3 to 30.2 starts
    // at floor(20.6) - 1 = 19 and is ceil(60.4) + 1 - 19 = 43 wide.
    kept.Corner = {std::floor(ink.x * scale) - 1, std::floor(ink.y * scale) - 1};
    const auto size = [&](float end, float corner) {
        return static_cast<int>(std::ceil(end * scale) + 1 - corner);
    };
    kept.Surface = {
        cairo_image_surface_create(CAIRO_FORMAT_ARGB32, size(ink.Right(), kept.Corner.x),
                                   size(ink.Bottom(), kept.Corner.y)),
        cairo_surface_destroy};
    cairo_t* c = cairo_create(kept.Surface.get());
    // Points are scaled first and shifted afterwards, so the shift is in pixels. Opacity stays 1
    // here because PaintKept applies it when copying.
    cairo_translate(c, -kept.Corner.x, -kept.Corner.y);
    cairo_scale(c, scale, scale);
    PaintCommands(c, drawing.Commands, 1);
    cairo_destroy(c);
}

/// Copies the cached picture of a drawing to its position. If the element is only moved, the
/// position is rounded to whole pixels, which is fast and keeps the picture sharp.
void PaintKept(cairo_t* c, KeptPicture& kept, const Drawing& drawing, const Affine& place,
               float opacity, float scale) {
    // The longer of the two transformed unit vectors tells how much the element is enlarged. From
    // 1.25 on, the factor is rounded up, so 1.5 and 1.9 share one picture at twice the scale
    // instead of repainting it at each step.
    const float grown = std::max(std::hypot(place.a, place.b), std::hypot(place.c, place.d));
    Refresh(kept, drawing, grown < 1.25f ? scale : scale * std::ceil(grown));
    if (place == Affine::Move({place.x, place.y})) {
        cairo_identity_matrix(c);
        cairo_set_source_surface(c, kept.Surface.get(), std::round(place.x * scale) + kept.Corner.x,
                                 std::round(place.y * scale) + kept.Corner.y);
        cairo_pattern_set_filter(cairo_get_source(c), CAIRO_FILTER_NEAREST);
    } else {
        // Builds on the matrix that PaintPart has set with Use. After the division, one unit is
        // one pixel of the cached picture.
        cairo_scale(c, 1 / kept.Scale, 1 / kept.Scale);
        cairo_set_source_surface(c, kept.Surface.get(), kept.Corner.x, kept.Corner.y);
        cairo_pattern_set_filter(cairo_get_source(c), CAIRO_FILTER_BILINEAR);
    }
    cairo_paint_with_alpha(c, opacity);
}

/// Redirects painting to a temporary picture, which is no larger than the layer.
void BeginLayer(cairo_t* c, const DrawLayer& layer, float scale) {
    const Rect& r = layer.Bounds;
    const float left = std::floor(r.x * scale) - 1, top = std::floor(r.y * scale) - 1;
    // The restore in PaintLayer undoes this, so the two calls must pair up. The clip comes before
    // the group because cairo sizes the group's surface by it.
    cairo_save(c);
    cairo_identity_matrix(c);
    cairo_rectangle(c, left, top, std::ceil(r.Right() * scale) + 1 - left,
                    std::ceil(r.Bottom() * scale) + 1 - top);
    cairo_clip(c);
    cairo_push_group(c);
}

/// Applies the layer's effects to the temporary picture and paints it.
void PaintLayer(cairo_t* c, const DrawLayer& layer, float scale) {
    cairo_identity_matrix(c);
    cairo_pattern_t* group = cairo_pop_group(c);
    cairo_surface_t* surface = nullptr;
    if (cairo_pattern_get_surface(group, &surface) != CAIRO_STATUS_SUCCESS) {
        cairo_pattern_destroy(group);  // an earlier command has failed
        return;
    }
    cairo_surface_flush(surface);
    double x = 0, y = 0;
    // The offset is the negated position of the group's first pixel. At scale 2, a group that
    // starts at pixel 100 has x = -100, so its pixel 0 maps to 50 panel units. The inverse
    // transform then leads to the layer's own units.
    cairo_surface_get_device_offset(surface, &x, &y);
    const LayerPixels pixels{
        reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface)),
        cairo_image_surface_get_width(surface), cairo_image_surface_get_height(surface),
        cairo_image_surface_get_stride(surface) / 4,
        layer.Transform.Inverse() *
            Affine{1 / scale, 0, 0, 1 / scale, float(-x) / scale, float(-y) / scale}};
    if (layer.Material) ApplyMaterial(*layer.Material, pixels);
    if (layer.Grayscale > 0) ApplyGrayscale(pixels, layer.Grayscale);
    if (layer.Blur > 0) ApplyBlur(pixels, layer.Blur * scale);
    cairo_surface_mark_dirty(surface);
    cairo_set_source(c, group);
    cairo_paint(c);
    cairo_pattern_destroy(group);
    cairo_restore(c);
}

}  // namespace

Renderer::Renderer() = default;
Renderer::~Renderer() {
    if (_surface) cairo_surface_destroy(_surface);
}

// The clip of the previous part must be reset first, because cairo can only shrink a clip and
// Paint uses one context for all parts.
void Renderer::PaintPart(cairo_t* c, const Rect& part) {
    cairo_identity_matrix(c);
    cairo_reset_clip(c);
    cairo_rectangle(c, part.x, part.y, part.width, part.height);
    cairo_clip(c);
    cairo_set_operator(c, CAIRO_OPERATOR_CLEAR);
    cairo_paint(c);
    cairo_set_operator(c, CAIRO_OPERATOR_OVER);
    const Rect inPanel{part.x / _scale, part.y / _scale, part.width / _scale, part.height / _scale};
    int clip = -1, layer = -1;
    cairo_save(c);
    // With layers 1 and 2 both inside 0, going from 1 to 2 gives the chain {2, 0}: 1 is painted
    // into 0, 0 stays open and 2 begins. The restore at the start drops the clips of the layer
    // that is left.
    const auto enter = [&](int to) {  // leaves and enters layers on the way
        cairo_restore(c);
        clip = -1;
        std::vector<int> inside;
        for (int i = to; i >= 0; i = _list.Layers[i].Outer) inside.push_back(i);
        while (layer >= 0 && std::find(inside.begin(), inside.end(), layer) == inside.end()) {
            PaintLayer(c, _list.Layers[layer], _scale);
            layer = _list.Layers[layer].Outer;
        }
        // If no layer is open, this is the length of the chain, so the whole chain is opened,
        // outermost first.
        const auto open = std::find(inside.begin(), inside.end(), layer) - inside.begin();
        for (auto i = open; i-- > 0;) BeginLayer(c, _list.Layers[inside[i]], _scale);
        layer = to;
        cairo_save(c);
    };
    for (const DrawEntry& entry : _list.Entries) {
        if (cairo_status(c) != CAIRO_STATUS_SUCCESS) break;
        if (!entry.What->_bounds.Overlaps(inPanel)) continue;
        if (entry.Layer != layer) enter(entry.Layer);
        // Has to follow the change of layers, which resets `clip`. The restore removes the old
        // clips before the new chain is intersected.
        if (entry.Clip != clip) {
            cairo_restore(c);
            cairo_save(c);
            for (int i = clip = entry.Clip; i >= 0; i = _list.Clips[i].Outer) {
                Use(c, _list.Clips[i].Transform, _scale);
                Trace(c, _list.Clips[i].Inside);
                cairo_clip(c);
            }
        }
        Use(c, entry.Transform, _scale);
        if (entry.What->IsKept && FitsInAPicture(entry.What->Ink.Size() * _scale)) {
            PaintKept(c, entry.What->_kept, *entry.What, entry.Transform, entry.Opacity, _scale);
            continue;
        }
        PaintCommands(c, entry.What->Commands, entry.Opacity);
    }
    enter(-1);
    cairo_restore(c);
}

// The result points into the surface, so its pixels are valid only until the surface is replaced
// or the renderer is destroyed.
const Picture& Renderer::Paint(Vector2 pixels, float scale) {
    const int width = std::max(1, static_cast<int>(pixels.x));
    const int height = std::max(1, static_cast<int>(pixels.y));
    // A surface may stay unusable after an error.
    if (!_surface || _hasFailed || width != _picture.Width || height != _picture.Height ||
        scale != _scale) {
        if (_surface) cairo_surface_destroy(_surface);
        _surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
        _scale = scale;
        _all = true;
    }
    const Rect whole{0, 0, float(width), float(height)};
    _picture.Changed.clear();
    if (std::exchange(_all, false)) {
        _picture.Changed.push_back(whole);
    } else {
        for (const Rect& damage : _damage) {
            const float left = std::floor(damage.x * scale) - 1,
                        top = std::floor(damage.y * scale) - 1;
            const Rect part{left, top, std::ceil(damage.Right() * scale) + 1 - left,
                            std::ceil(damage.Bottom() * scale) + 1 - top};
            if (part.Overlaps(whole)) _picture.Changed.push_back(part.Intersect(whole));
        }
    }
    _damage.clear();

    cairo_t* c = cairo_create(_surface);
    for (const Rect& part : _picture.Changed) PaintPart(c, part);
    const cairo_status_t status = cairo_status(c);
    cairo_destroy(c);
    // Logged once per series of failures. The next call creates a new surface and paints
    // everything.
    if (status != CAIRO_STATUS_SUCCESS && !_hasFailed) {
        engine::Log::Error(std::string("The interface can't be painted: ") +
                           cairo_status_to_string(status));
    }
    _hasFailed = status != CAIRO_STATUS_SUCCESS;
    _all |= _hasFailed;
    cairo_surface_flush(_surface);
    _picture.Width = width;
    _picture.Height = height;
    _picture.Stride = cairo_image_surface_get_stride(_surface);
    _picture.Pixels = cairo_image_surface_get_data(_surface);
    return _picture;
}

}  // namespace toolkit
