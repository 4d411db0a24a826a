/*
 * Turns the element tree into a flat list of drawings and finds the rectangles that must be
 * painted again. `Update` lets `Visit` walk the tree in painting order, record dirty drawings and
 * damage those that differ from the last picture. Then it compares clips and layers, damages what
 * has vanished and extends the damage to whole layers. `UpdateLiveImages` does without the walk.
 * Each drawing remembers in which picture, where and in which order it was last listed, and these
 * values are what `Visit` compares with.
 */
#include "toolkit/core/Renderer.h"

#include <algorithm>

#include "toolkit/core/DrawContext.h"
#include "toolkit/core/ElementRare.h"
#include "toolkit/core/Panel.h"

namespace toolkit {

void Renderer::Record(Element& e) {
    e._dirtyDrawing = false;
    if (!e._drawing) e._drawing = std::make_shared<Drawing>();
    Drawing& drawing = *e._drawing;
    const bool wasEmpty = drawing.Commands.empty();
    // The old content must be painted over even if the new drawing is empty or elsewhere.
    if (!wasEmpty) Damage(drawing._bounds);
    // With an empty bound, `Visit` can't take the drawing for unchanged, so it damages the new
    // place too.
    drawing._bounds = {};
    drawing.Commands.clear();
    drawing.Ink = {};
    drawing.IsKept = false;
    drawing._kept = {};
    drawing._live.clear();
    // The drawing stays empty, so `Visit` adds no entry, but it still visits the children, which
    // may be visible.
    if (e._style.Visibility == Visibility::Hidden) return;
    DrawContext context(e, drawing);
    context.Box();
    Panel::Guard("a draw callback", [&] {
        e.Draw(context);
        const auto drawers = e._rare ? e._rare->Drawers : nullptr;
        for (size_t i = 0; drawers && i < drawers->size(); ++i) {
            // Copied, because the callback may remove itself.
            const auto draw = (*drawers)[i].second;
            draw(context);
        }
    });
    for (const DrawCommand& command : drawing.Commands) {
        const auto* image = std::get_if<ImageCommand>(&command);
        if (image && image->Image->IsLive()) drawing._live.push_back(image->Image);
    }
    // A live image changes without a new recording, so this overrides what the draw callbacks may
    // have set.
    if (!drawing._live.empty()) drawing.IsKept = false;
}

/// Rounds outwards to whole units, and cuts off what is far outside of any screen. Such rectangles
/// can be split without rounding errors.
static Rect Whole(const Rect& rect) {
    // A float holds all whole numbers up to 2^24 exactly, so edges and sizes in this range have no
    // error.
    constexpr float far = 1 << 20;
    const Rect near = rect.Intersect({-far, -far, 2 * far, 2 * far});
    const float left = std::floor(near.x), top = std::floor(near.y);
    return {left, top, std::ceil(near.Right()) - left, std::ceil(near.Bottom()) - top};
}

// Adds a rectangle and keeps the list free of overlaps by merging or splitting. With `asOne` it
// always merges, so that the whole place ends up in a single rectangle.
void Renderer::Damage(const Rect& place, bool asOne) {
    const Rect rect = Whole(place);
    if (_all || rect.IsEmpty()) return;
    // The rectangles never overlap, because everything in a layer must be painted at once.
    const auto touched =
        std::ranges::find_if(_damage, [&](const Rect& r) { return r.Overlaps(rect); });
    if (touched == _damage.end()) {
        _damage.push_back(rect);
        return;
    }
    // A single larger rectangle is cheaper to paint than several exact ones, unless it is much
    // larger.
    constexpr float cheap = 32 * 32;
    const Rect other = *touched, both = other.Unite(rect), shared = other.Intersect(rect);
    const auto area = [](const Rect& r) { return r.width * r.height; };
    // Compares the area that would be painted needlessly with the limit of 1024. Two squares of
    // 100, shifted by 50 in x, unite to 15000, which is just what they cover, so they are merged.
    // Shifted by 50 in both directions, they unite to 22500 but cover 17500, so the new one is
    // split.
    if (asOne || area(both) - (area(other) + area(rect) - area(shared)) < cheap) {
        _damage.erase(touched);
        // The united rectangle may overlap others in the list, so it goes through the same test.
        Damage(both, asOne);
        return;
    }
    // The parts above, below, left and right of the shared area. For squares at (0, 0) and (50,
    // 50), only the one below, 100 by 50, and the one on the right, 50 by 50, aren't empty. Empty
    // ones are ignored.
    Damage({rect.x, rect.y, rect.width, shared.y - rect.y});
    Damage({rect.x, shared.Bottom(), rect.width, rect.Bottom() - shared.Bottom()});
    Damage({rect.x, shared.y, shared.x - rect.x, shared.height});
    Damage({shared.Right(), shared.y, rect.Right() - shared.Right(), shared.height});
}

void Renderer::Visit(Element& e, const Place& outer) {
    const Resolved& s = e._style;
    if (!e.IsDisplayed() || !IsPlaced(e._layout) || s.Opacity <= 0) return;
    Place place{outer.Transform * e.ToParent(), outer.Opacity * std::min(s.Opacity, 1.f),
                outer.Clip, outer.Layer};
    const Affine& at = place.Transform;
    // Seen from the side, it is invisible.
    if (std::abs(at.a * at.d - at.b * at.c) < 1e-9f) return;
    if (e._dirtyDrawing) Record(e);

    const size_t firstEntry = _list.Entries.size();
    // These effects apply to the element and its descendants together, so all of them go into a
    // layer of their own.
    if (s.Blur >= 1 || s.Grayscale >= 0.01f) {
        place.Layer = OpenLayer({.Blur = s.Blur >= 1 ? s.Blur : 0,
                                 .Grayscale = std::clamp(s.Grayscale, 0.f, 1.f),
                                 .Outer = outer.Layer});
    }

    const bool hides = s.Overflow == Overflow::Hidden;
    const Rect* clip = place.Clip < 0 ? nullptr : &_list.Clips[place.Clip].Bounds;
    Drawing& drawing = *e._drawing;
    if (!drawing.Commands.empty()) {
        Rect bounds = place.Transform.Apply(drawing.Ink);
        if (clip) bounds = bounds.Intersect(*clip);
        if (!bounds.IsEmpty()) {
            // Whether the drawing was in the previous picture. If not, its old place needs no
            // damage.
            const bool was = drawing._picture + 1 == _number;
            // The order only matters relative to the other kept drawings. If A, B, C with orders
            // 0, 1, 2 become C, A, B, then C raises the highest order to 2, and A and B are below
            // it and get damaged.
            const bool same = was && drawing._at == place.Transform && drawing._bounds == bounds &&
                              drawing._opacity == place.Opacity && drawing._clip == place.Clip &&
                              drawing._layer == place.Layer && drawing._order >= _highestOrder;
            if (!same) {
                if (was) Damage(drawing._bounds);
                Damage(bounds);
            }
            if (was) _highestOrder = std::max(_highestOrder, drawing._order);
            drawing._at = place.Transform;
            drawing._bounds = bounds;
            drawing._opacity = place.Opacity;
            drawing._clip = place.Clip;
            drawing._layer = place.Layer;
            drawing._picture = _number;
            // A material gets a layer for this one entry, which is closed at once. The children
            // are drawn into the surrounding layer.
            const int layer = s.Material ? OpenLayer({.Material = s.Material,
                                                      .Transform = place.Transform,
                                                      .Outer = place.Layer})
                                         : place.Layer;
            _list.Entries.push_back(
                {&e, place.Transform, place.Clip, layer, place.Opacity, e._drawing});
            if (s.Material) CloseLayer(layer, _list.Entries.size() - 1);
        }
        for (const ImagePtr& image : drawing._live) {
            _live.push_back({image, image->Version(), e._drawing});
        }
    }

    Place inner = place;
    bool seen = true;
    // The new clip is only passed to the children. The element's own drawing, added above, uses
    // the outer clip.
    if (hides && !e._parts.empty()) {
        Rect bounds = place.Transform.Apply(e.LocalBound());
        if (clip) bounds = bounds.Intersect(*clip);
        seen = !bounds.IsEmpty();
        if (seen) inner.Clip = AddClip(e, place, bounds);
    }
    // If nothing is left of the clip, the whole subtree is skipped.
    for (size_t i = 0; seen && i < e._parts.size(); ++i) Visit(*e._parts[i], inner);
    if (place.Layer != outer.Layer) CloseLayer(place.Layer, firstEntry);
}

int Renderer::AddClip(const Element& e, const Place& place, const Rect& bounds) {
    _list.Clips.push_back({.Transform = place.Transform,
                           .Inside = RoundedRect(e.LocalBound(), CornerRadii(e)),
                           .Bounds = bounds,
                           .Outer = place.Clip});
    return static_cast<int>(_list.Clips.size()) - 1;
}

// Returns an index rather than a reference, because the vector may move its layers when nested
// ones are added.
int Renderer::OpenLayer(DrawLayer layer) {
    _list.Layers.push_back(std::move(layer));
    return static_cast<int>(_list.Layers.size()) - 1;
}

// Call it after the last entry of the layer has been added, because the bounds are united from all
// entries since `firstEntry`.
void Renderer::CloseLayer(int index, size_t firstEntry) {
    DrawLayer& layer = _list.Layers[index];
    for (size_t i = firstEntry; i < _list.Entries.size(); ++i) {
        layer.Bounds = layer.Bounds.Unite(_list.Entries[i].What->_bounds);
    }
    // A blur paints beyond the entries. With a blur of 4, a bound of 100 by 50 grows by 12 on each
    // side to 124 by 74.
    const float spread = 3 * layer.Blur;
    if (layer.Bounds.IsEmpty() || spread == 0) return;
    layer.Bounds = {layer.Bounds.x - spread, layer.Bounds.y - spread,
                    layer.Bounds.width + 2 * spread, layer.Bounds.height + 2 * spread};
}

bool Renderer::Update(Element& root) {
    // Must come first, because `_live` and the bounds still belong to the last picture here, and
    // the walk replaces them.
    DamageLiveImages();
    ++_number;
    std::swap(_list, _last);
    _list.Clips.clear();
    _list.Layers.clear();
    _list.Entries.clear();
    _live.clear();
    _highestOrder = 0;
    Visit(root, {{}, 1, -1, -1});
    // A clip or layer with the same index isn't necessarily the same one, so compare their
    // contents.
    const auto compare = [&](const auto& now, const auto& last) {
        for (size_t i = 0; i < std::max(now.size(), last.size()); ++i) {
            if (i < now.size() && i < last.size() && now[i] == last[i]) continue;
            if (i < now.size()) Damage(now[i].Bounds);
            if (i < last.size()) Damage(last[i].Bounds);
        }
    };
    compare(_list.Clips, _last.Clips);
    compare(_list.Layers, _last.Layers);
    for (const DrawEntry& entry : _last.Entries) {
        // The drawing was in the last picture but not in this one, so its place must be painted
        // without it.
        if (entry.What->_picture != _number) Damage(entry.What->_bounds);
    }
    for (size_t i = 0; i < _list.Entries.size(); ++i) {
        // Set only after the walk, because `Visit` compares with the orders of the last picture.
        _list.Entries[i].What->_order = static_cast<uint32_t>(i);
    }
    _last.Entries.clear();
    DamageLayers();
    return _all || !_damage.empty();
}

// Damages layers as a whole, because each pixel may depend on all others in the layer.
void Renderer::DamageLayers() {
    for (size_t i = 0; i < _list.Layers.size(); ++i) {
        const Rect bounds = Whole(_list.Layers[i].Bounds);
        const auto touches = [&](const Rect& r) { return r.Overlaps(bounds); };
        const auto covers = [&](const Rect& r) { return r.Unite(bounds) == r; };
        if (std::none_of(_damage.begin(), _damage.end(), touches)) continue;
        // Such a layer is already painted as a whole. Without this check, the loop would start
        // again forever.
        if (std::any_of(_damage.begin(), _damage.end(), covers)) continue;
        Damage(bounds, true);
        i = size_t(-1);  // start again: the larger area may touch an earlier layer
    }
}

void Renderer::DamageLiveImages() {
    for (Live& live : _live) {
        const uint64_t version = live.Image->Version();
        // Storing the new version makes sure that a change is damaged only once.
        if (version == std::exchange(live.Version, version)) continue;
        Damage(live.On->_bounds);
    }
}

// Reuses the list and the layers of the last `Update`, so it notices changed images but no changes
// of the elements.
bool Renderer::UpdateLiveImages() {
    DamageLiveImages();
    DamageLayers();
    return _all || !_damage.empty();
}

}  // namespace toolkit
