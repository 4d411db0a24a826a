/*
 * Moves the band behind a banner and the halftone shapes on it. The band opens and closes by its
 * vertical scale, while a bit mask chooses which of four shapes appear, pass by or hide. Within a
 * shape, all three movements share one animation, as do opening and closing in the band. Parts
 * that the document lacks are skipped.
 */
#include "ui/widgets/banners/BannerBackground.h"

#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using engine::Ease;
using namespace MarbolenTween;

namespace {

constexpr const char *Main = "shape-main", *Secondary = "shape-secondary";

}  // namespace

Sequence HalftoneShape1::Show() {
    const Sequence show = _animShowHide.Begin();
    const auto comes = [&](const char* name, float angle, float seconds) {
        Element* const part = Q(name);
        if (!part) return;
        show->Insert(0, Rotation(*part, angle, 0, seconds, Ease::OutQuad));
        show->Insert(0, FadeFromTo(*part, 0, 1, 0.75f, Ease::OutQuad));
        show->Insert(0, ScaleFromTo(*part, 0.75f, 0, 1, Ease::OutQuad));
    };
    // The two parts turn in opposite directions and both end at 0 degrees, the secondary one half
    // a second later.
    comes(Main, 45, 1);
    comes(Secondary, -45, 1.5f);
    return show;
}

Sequence HalftoneShape1::Hide(bool skipAnim) {
    const Sequence hide = _animShowHide.Begin();
    // The main part shrinks while the secondary one grows to twice its size, and both fade out.
    // `Bind` uses this with `skipAnim`, so that shapes start out hidden.
    for (const auto& [name, scale] : {std::pair(Main, 0.15f), std::pair(Secondary, 2.f)}) {
        Element* const part = Q(name);
        if (!part) continue;
        hide->Insert(0, Fade(*part, 0, 0.2f, Ease::InQuad));
        hide->Insert(0, Scale(*part, scale, 0.2f, Ease::InQuad));
    }
    if (skipAnim) hide->Complete();
    return hide;
}

Sequence HalftoneShape1::Phase() {
    const Sequence phase = _animShowHide.Begin();
    // The part fades in for 0.25 seconds and out for `seconds`, and the rotation spans both. The
    // main part turns from 45 to -45 degrees in 0.25 + 0.75 = 1 second, the secondary one from 180
    // to 0 in 1.375.
    const auto passes = [&](const char* name, float from, float to, float seconds, float scale) {
        Element* const part = Q(name);
        if (!part) return;
        phase->Insert(0, Rotation(*part, from, to, seconds + 0.25f));
        phase->Insert(0, FadeFromTo(*part, 0, 1, 0.25f, Ease::InQuad));
        phase->Insert(0, ScaleFromTo(*part, 0.25f, 0, 1, Ease::InQuad));
        phase->Insert(0.25f, Fade(*part, 0, seconds, Ease::OutQuad));
        phase->Insert(0.25f, Scale(*part, scale, seconds, Ease::OutQuad));
    };
    passes(Main, 45, -45, 0.75f, 1.5f);
    passes(Secondary, 180, 0, 1.125f, 2);
    return phase;
}

// Calls `act` for each shape whose bit is set. `Sides` is 1 | 8 = 9 and reaches "fx-left" and
// "fx-right".
template <class F>
void BannerBackground::ForEach(int shapes, F act) {
    constexpr std::pair<int, const char*> Parts[] = {{Left, "fx-left"},
                                                     {CenterLeft, "fx-center-left"},
                                                     {CenterRight, "fx-center-right"},
                                                     {Right, "fx-right"}};
    for (const auto& [shape, part] : Parts) {
        auto* const found =
            shapes & shape ? TryQFromInstance<HalftoneShape1>(*this, part) : nullptr;
        if (found) act(*found);
    }
}

// Restores the scale from the stored state, so a new band starts closed and one that is bound
// again while open stays open.
void BannerBackground::Bind() { SetTransformScale({1, _isOpen ? 1.f : 0.f, 1}); }

void BannerBackground::ShowHalftones(bool show) { SetVisible(Q("halftones"), show); }

void BannerBackground::ShowShapes(Shapes shapes) {
    ForEach(shapes, [](HalftoneShape1& shape) { shape.Show(); });
}

void BannerBackground::PhaseShapes(Shapes shapes) {
    ForEach(shapes, [](HalftoneShape1& shape) { shape.Phase(); });
}

void BannerBackground::HideShapes() {
    // Addresses all four, because nothing records which ones were shown.
    ForEach(Center | Sides, [](HalftoneShape1& shape) { shape.Hide(); });
}

Sequence BannerBackground::Open(Element* front, bool skipAnim) {
    const Sequence open = _animOpenClose.Begin();
    // Set when the movement starts, so that `Bind` applies the target and not a height in between.
    _isOpen = true;
    open->Insert(0, ScaleY(*this, 1, 0.15f));
    // Starts when the scaling, which takes 0.15 seconds, has ended.
    if (front) open->Insert(0.15f, Shake(*front, {}, 0.15f, {0, 2, 0}));
    if (skipAnim) open->Complete();
    return open;
}

Sequence BannerBackground::Close(bool skipAnim) {
    const Sequence close = _animOpenClose.Begin();
    _isOpen = false;
    close->Insert(0, ScaleY(*this, 0, 0.15f));
    if (skipAnim) close->Complete();
    return close;
}

}  // namespace ui
