/*
 * Builds the list of drawings and clips that make up one picture, and collects the rectangles that
 * have to be painted again. Update walks the tree through Visit, which records an element's
 * commands again if they are out of date and compares its placement with that in the previous
 * picture. What differs goes to Damage, as do drawings that have disappeared. UpdateLiveImages
 * works between such walks on the images that the last Update collected. Neither of them empties
 * the damage, so it adds up over several calls.
 */
#include "toolkit/look/Renderer.h"

#include <algorithm>

#include "toolkit/core/ElementRare.h"
#include "toolkit/core/Panel.h"
#include "toolkit/look/DrawContext.h"

namespace toolkit {

// The old area is damaged before its bounds are reset. The empty bounds then differ from the new
// ones in Visit, so the new area is damaged too. A hidden element ends up without commands.
void Renderer::Record(Element& e) {
    e._dirtyDrawing = false;
    if (!e._drawing) e._drawing = std::make_shared<Drawing>();
    Drawing& drawing = *e._drawing;
    const bool wasEmpty = drawing.Commands.empty();
    if (!wasEmpty) Damage(drawing._bounds);
    drawing._bounds = {};
    drawing.Commands.clear();
    drawing.Ink = {};
    drawing._live.clear();
    if (e._style.Visibility == Visibility::Hidden) return;
    DrawContext context(e, drawing);
    context.Box();
    Panel::Guard("a draw callback", [&] {
        e.Draw(context);
        const auto drawers = e._rare ? e._rare->Drawers : nullptr;
        for (size_t i = 0; drawers && i < drawers->size(); ++i) {
            const auto draw = (*drawers)[i].second;  // it may take itself off
            draw(context);
        }
    });
    for (const DrawCommand& command : drawing.Commands) {
        const auto* image = std::get_if<ImageCommand>(&command);
        if (image && image->Image->IsLive()) drawing._live.push_back(image->Image);
    }
}

void Renderer::Damage(const Rect& rect) {
    if (_all || rect.IsEmpty()) return;
    // A few rectangles are cheaper to paint than exact ones.
    for (Rect& known : _damage) {
        // The rectangle grows to enclose both: {0, 0, 10, 10} and {5, 5, 10, 10} become {0, 0, 15,
        // 15}. The result isn't compared with the other rectangles, so entries may overlap.
        if (!known.Overlaps(rect)) continue;
        known = known.Unite(rect);
        return;
    }
    _damage.push_back(rect);
}

void Renderer::Visit(Element& e, const Place& outer) {
    const Resolved& s = e._style;
    if (!e.IsDisplayed() || !IsPlaced(e._layout) || s.Opacity <= 0) return;
    const Place place{outer.Transform * e.ToParent(), outer.Opacity * std::min(s.Opacity, 1.f),
                      outer.Clip};
    const Affine& at = place.Transform;
    // The transform squeezes the element to a line, so its parts are skipped with it.
    if (std::abs(at.a * at.d - at.b * at.c) < 1e-9f) return;  // seen from the side
    // Record also creates the drawing that is used below, so a new element must arrive here with
    // the flag set.
    if (e._dirtyDrawing) Record(e);

    const bool hides = s.Overflow == Overflow::Hidden;
    // Adding a clip to the list below can move the clips in memory, so this pointer must not be
    // used after that.
    const Rect* clip = place.Clip < 0 ? nullptr : &_list.Clips[place.Clip].Bounds;
    Drawing& drawing = *e._drawing;
    if (!drawing.Commands.empty()) {
        Rect bounds = place.Transform.Apply(drawing.Ink);
        if (clip) bounds = bounds.Intersect(*clip);
        if (!bounds.IsEmpty()) {
            // Whether the previous picture contained the drawing: in picture 7, its stamp must be
            // 6.
            const bool was = drawing._picture + 1 == _number;
            // The order reveals elements that moved behind others. If A, B, C had the orders 0, 1,
            // 2 and now come as C, A, B, then C raises the highest order to 2, and A and B count
            // as changed.
            const bool same = was && drawing._at == place.Transform && drawing._bounds == bounds &&
                              drawing._opacity == place.Opacity && drawing._clip == place.Clip &&
                              drawing._material == s.Material && drawing._order >= _highestOrder;
            if (!same) {
                if (was) Damage(drawing._bounds);
                Damage(bounds);
            }
            if (was) _highestOrder = std::max(_highestOrder, drawing._order);
            drawing._at = place.Transform;
            drawing._bounds = bounds;
            drawing._opacity = place.Opacity;
            drawing._clip = place.Clip;
            drawing._material = s.Material;
            drawing._picture = _number;
            // The entry shares the drawing, so the next Update can still read its bounds if the
            // element is gone by then.
            _list.Entries.push_back(
                {&e, place.Transform, place.Clip, place.Opacity, s.Material, e._drawing});
        }
        for (const ImagePtr& image : drawing._live) {
            _live.push_back({image, image->Version(), e._drawing});
        }
    }

    Place inner = place;
    // The clip applies to the parts, while the element's own entry above keeps the outer clip.
    // Percentages of the radii refer to the shorter side: 50% in a box of 200 by 100 is 50.
    if (hides && !e._parts.empty()) {
        DrawClip own;
        const float most = std::min(e._layout.width, e._layout.height);
        const float radii[4] = {s.TopLeftRadius.Of(most), s.TopRightRadius.Of(most),
                                s.BottomRightRadius.Of(most), s.BottomLeftRadius.Of(most)};
        own.Transform = place.Transform;
        own.Inside = RoundedRect(e.LocalBound(), radii);
        own.Bounds = place.Transform.Apply(e.LocalBound());
        if (clip) own.Bounds = own.Bounds.Intersect(*clip);
        own.Outer = place.Clip;
        if (own.Bounds.IsEmpty()) return;
        inner.Clip = static_cast<int>(_list.Clips.size());
        _list.Clips.push_back(std::move(own));
    }
    for (size_t i = 0; i < e._parts.size(); ++i) Visit(*e._parts[i], inner);
}

bool Renderer::Update(Element& root) {
    ++_number;
    std::swap(_list, _last);
    _list.Clips.clear();
    _list.Entries.clear();
    _live.clear();
    _highestOrder = 0;
    // The walk starts with full opacity and without a clip, which is what -1 means.
    Visit(root, {{}, 1, -1});
    // The number of a clip is no proof that it is the same one.
    for (size_t i = 0; i < std::max(_list.Clips.size(), _last.Clips.size()); ++i) {
        if (i < _list.Clips.size() && i < _last.Clips.size() && _list.Clips[i] == _last.Clips[i]) {
            continue;
        }
        if (i < _list.Clips.size()) Damage(_list.Clips[i].Bounds);
        if (i < _last.Clips.size()) Damage(_last.Clips[i].Bounds);
    }
    // Drawings without the stamp of this picture were not reached or are now fully clipped. Their
    // bounds are still those of the last time they were listed.
    for (const DrawEntry& entry : _last.Entries) {
        if (entry.What->_picture != _number) Damage(entry.What->_bounds);
    }
    // Visit compares with the orders of the previous picture, so the new ones can't be stored
    // before the walk has ended.
    for (size_t i = 0; i < _list.Entries.size(); ++i) {
        _list.Entries[i].What->_order = static_cast<uint32_t>(i);
    }
    _last.Entries.clear();
    return _all || !_damage.empty();
}

bool Renderer::UpdateLiveImages() {
    for (Live& live : _live) {
        const uint64_t version = live.Image->Version();
        // The exchange stores the new version at once, so a change damages the drawing a single
        // time.
        if (version == std::exchange(live.Version, version)) continue;
        Damage(live.On->_bounds);
    }
    return !_damage.empty();
}

}  // namespace toolkit
