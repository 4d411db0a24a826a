/*
 * Draws attention to elements with a looping arrow and with a frame that fits their size. The
 * arrow bounces until `StartSimpleDragAnim` replaces this with a loop that moves its parent. The
 * highlight keeps its look in fields and measures its element in `Fit`. It appears in stages:
 * `AnimateSetup` hides the parts, `AnimateIn` brings them in after `Delay`, and the end of that
 * sequence starts the endless `AmbientAnim`, which uses the same `_anim`.
 */
#include "screens/fte/FTEHighlight.h"

#include "screens/fte/ClassNames.h"
#include "toolkit/controls/Documents.h"
#include "ui/foundation/tween/Animate.h"

namespace ui {

using engine::Ease;
using simulation::FEAnchorPosition;
using simulation::FEHighlightShape;
using simulation::FEHighlightSize;
using simulation::FEPointerStyle;
using simulation::FERotationDirection;

void FTEArrowPointer::SetRotation(FERotationDirection rotation) {
    SwapClass(*this, "fte-arrow--rotation-", _rotation, rotation);
}

void FTEArrowPointer::SetType(FEPointerStyle type) { SwapClass(*this, "fte-arrow--", _type, type); }

void FTEArrowPointer::UpdateElement() {
    SetRotation(_rotation);
    SetType(_type);
}

void FTEArrowPointer::AnimateIn() {
    auto* const container = Q("fte-arrow__container");
    // A drag may have been started before this runs, and the bounce must not be added to it.
    if (_isDragAnimation || !container) return;
    const auto bounce = _bounce.Begin();
    bounce->Append(MarbolenTween::TranslateY(*container, 8, 0.55f, Ease::OutQuad));
    bounce->Loops = -1;
    bounce->LoopType = engine::LoopType::BackAndForth;
}

void FTEArrowPointer::StartSimpleDragAnim(toolkit::Vector2 from, toolkit::Vector2 to) {
    if (!Parent()) return;
    _isDragAnimation = true;
    _bounce.End(true);
    const auto drag = _drag.Begin();
    // The tween has no start value, so the parent should already be at `from` when the drag
    // begins. It moves for 2 seconds, rests until second 4 and returns within 1 second, so a round
    // takes 5 seconds.
    drag->Insert(0, MarbolenTween::TranslateXY(*Parent(), to, 2));
    drag->Insert(4, MarbolenTween::TranslateXY(*Parent(), from, 1));
    drag->Loops = -1;
}

void FTEArrowPointer::Dispose() {
    // Both animations loop endlessly and would not finish by themselves, so they are ended before
    // the base class cleans up.
    _bounce.End();
    _drag.End();
    TrovVisualElement::Dispose();
}

void FTEArrowPointer::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("rotation", &FTEArrowPointer::SetRotation);
    attributes.Add("type", &FTEArrowPointer::SetType);
}

void FTEHighlight::SetShape(FEHighlightShape shape) {
    SwapClass(*this, "fte-highlight--shape-", _shape, shape);
}

void FTEHighlight::SetSize(FEHighlightSize size) {
    SwapClass(*this, "fte-highlight--size-", _size, size);
    // `Fit` acts only while the size is `Unset`, so switching to that value must measure the
    // element at once.
    Fit();
}

void FTEHighlight::SetArrowPosition(FEAnchorPosition position) {
    SwapClass(*this, "fte-highlight--arrow-", _arrowPosition, position);
    using enum FERotationDirection;
    // Indexed by the position's number, so the order must follow `FEAnchorPosition`. Each entry
    // turns the arrow towards the element, as S does for an arrow above it. `Center` has no such
    // direction and keeps the rotation.
    constexpr FERotationDirection inwards[] = {S, SE, E, NE, N, NW, W, SW};
    auto* const arrow = Q<FTEArrowPointer>();
    if (arrow && position != FEAnchorPosition::Center) {
        arrow->SetRotation(inwards[static_cast<int>(position)]);
    }
}

void FTEHighlight::SetShowArrow(bool show) {
    _showArrow = show;
    EnableClass("fte-highlight--show-arrow", show);
}

// Another call only exchanges `_element`, as the repeated `Fit` is scheduled once and reads the
// field each time. The highlight shares ownership of the element; null stops the fitting and
// leaves the last size.
void FTEHighlight::SetHighlightedElement(toolkit::ElementPtr element) {
    _element = std::move(element);
    // The size can also change without a new layout, for example while the player zooms the map.
    if (!_fitting) _fitting = Schedule([this](auto) { Fit(); })->Every(0);
    Fit();
}

void FTEHighlight::Fit() {
    auto* const container = Q("fte-highlight__container");
    if (!container || !_element || _size != FEHighlightSize::Unset) return;
    const toolkit::Rect bound = _element->WorldBound();
    // Written as a negated test so that NaN, for which every comparison is false, is rejected
    // along with zero.
    if (!(bound.width > 0 && bound.height > 0)) return;
    container->InlineStyle().SetWidth(bound.width);
    container->InlineStyle().SetHeight(bound.height);
}

void FTEHighlight::UpdateElement() {
    SetArrowPosition(_arrowPosition);
    SetShowArrow(_showArrow);
    SetShape(_shape);
    SetSize(_size);
}

namespace {

constexpr const char *Fill = "fte-highlight__fill", *Frame = "fte-highlight__frame-container",
                     *Glow = "fte-highlight__frame-glow", *Pulse = "fte-highlight__frame-pulse",
                     *Arrow = "fte-highlight__arrow-pointer";

// A change of one part's opacity. `At` counts in seconds from the start of the sequence, or from
// the end of the delay if there is one.
struct Fade {
    float At;
    const char* Part;
    float From, To, Seconds;
    Ease Curve;
};

void AddFade(engine::Sequence& into, toolkit::Element& highlight, const Fade& fade, float delay) {
    // Parts are optional, so a fade for an absent one is left out.
    if (auto* const part = highlight.Q(fade.Part)) {
        into.Insert(delay + fade.At,
                    MarbolenTween::FadeFromTo(*part, fade.From, fade.To, fade.Seconds, fade.Curve));
    }
}

/// Animates the distance between the frame and the pulse inside it.
MarbolenTween::Tween Inset(toolkit::Element& pulse, float from, float to, float seconds) {
    return MarbolenTween::Animate<float>(
        pulse, MarbolenTween::From(from),
        [](toolkit::Element& e, float inset) { e.InlineStyle().SetInset(inset); }, to,
        {.Speed = seconds, .Ease = Ease::OutQuad});
}

}  // namespace

void FTEHighlight::AnimateSetup() {
    for (const char* const part : {Fill, Glow, Pulse, Frame, Arrow}) {
        if (auto* const element = Q(part)) element->InlineStyle().SetOpacity(0.f);
    }
    // `AnimateIn` scales these two to 1 without a start value, so they grow from the half size set
    // here.
    for (const char* const part : {Frame, Arrow}) {
        if (auto* const element = Q(part)) element->SetTransformScale({0.5f, 0.5f, 1});
    }
}

void FTEHighlight::AnimateIn() {
    // The fill flashes up first and is gone by 0.35 seconds; frame, glow and arrow fade in from
    // 0.25 to 0.4; the pulse fades out last, by 0.8. A `Delay` of 1 moves the frame's start to
    // 1.25.
    constexpr Fade fades[] = {
        {0, Fill, 0, 0.45f, 0.05f, Ease::InCirc},     {0.1f, Fill, 0.45f, 0, 0.25f, Ease::OutCirc},
        {0.25f, Frame, 0, 1, 0.15f, Ease::InCirc},    {0.25f, Glow, 0, 1, 0.15f, Ease::InCirc},
        {0.25f, Arrow, 0, 1, 0.15f, Ease::InCirc},    {0.25f, Pulse, 0, 0.5f, 0.1f, Ease::InQuad},
        {0.35f, Pulse, 0.5f, 0, 0.45f, Ease::OutQuad}};
    const auto in = _anim.Begin();
    for (const Fade& fade : fades) AddFade(*in, *this, fade, Delay);
    if (auto* const fill = Q(Fill)) {
        in->Insert(Delay, MarbolenTween::ScaleFromTo(*fill, 0.25f, 0, 1, Ease::OutBack));
    }
    if (auto* const arrow = Q(Arrow)) {
        in->Insert(Delay + 0.25f, MarbolenTween::Scale(*arrow, 1, 0.4f));
    }
    if (auto* const frame = Q(Frame)) {
        in->Insert(Delay + 0.35f, MarbolenTween::Scale(*frame, 1, 0.4f));
    }
    if (auto* const pulse = Q(Pulse)) in->Insert(Delay + 0.35f, Inset(*pulse, 5, -20, 0.4f));
    in->OnComplete = [this] { AmbientAnim(); };
}

void FTEHighlight::AmbientAnim() {
    // The glow starts and ends each round at full opacity and the pulse at none, so the loop
    // repeats without a jump.
    constexpr Fade fades[] = {
        {0.5f, Glow, 1, 0, 0.1f, Ease::InQuad},   {0.5f, Pulse, 0, 0.5f, 0.1f, Ease::InQuad},
        {0.6f, Glow, 0, 1, 0.55f, Ease::OutQuad}, {0.6f, Pulse, 0.5f, 0, 0.55f, Ease::OutQuad},
        {1.3f, Glow, 1, 0, 0.3f, Ease::InQuad},   {1.6f, Glow, 0, 1, 0.3f, Ease::OutQuad}};
    const auto loop = _anim.Begin();
    for (const Fade& fade : fades) AddFade(*loop, *this, fade, 0);
    if (auto* const pulse = Q(Pulse)) {
        pulse->InlineStyle().SetInset(-8);  // the pulse fades in before it starts to grow
        loop->Insert(0.6f, Inset(*pulse, -8, -18, 0.5f));
    }
    loop->AppendInterval(0.25f);
    // The times above are stretched by this factor: the last fade ends at 1.9 and the pause at
    // 2.15, which makes about 5.4 real seconds per round.
    loop->TimeScale = 0.4f;
    loop->Loops = -1;
}

void FTEHighlight::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("shape", &FTEHighlight::SetShape);
    attributes.Add("size", &FTEHighlight::SetSize);
    attributes.Add("arrow-position", &FTEHighlight::SetArrowPosition);
    attributes.Add("show-arrow", &FTEHighlight::SetShowArrow);
}

}  // namespace ui
