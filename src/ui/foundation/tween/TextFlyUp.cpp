/*
 * Fills one of three prepared containers with text, colors and an icon, then runs an animation
 * whose end removes the whole element. The animations are function objects that receive the
 * container and a completion callback; the factories at the end of the file build the standard
 * ones. An animation must call its callback, since nothing else here removes the element.
 */
#include "ui/foundation/tween/TextFlyUp.h"

#include <algorithm>

#include "engine/math/Math.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"

using engine::Ease;

namespace ui {

// Runs from both `Awake` and `SetFlyupData`, whichever comes first; the flag makes the second call
// return at once.
void TextFlyUp::Initialize() {
    if (IsInitialized()) return;
    _sizes[0] = Find("container-small", 3);
    _sizes[1] = Find("container-medium", 5);
    _sizes[2] = Find("container-large", 8);
    SetInitialized(true);
}

TextFlyUp::SizedContainer TextFlyUp::Find(const std::string& name, float outlineWidth) {
    toolkit::Element* container = Q(name);
    if (!container) return {};
    const SizedContainer found{container, container->Q<toolkit::Label>("valueField"),
                               container->Q<toolkit::Label>("valueShadowField"),
                               TryQFromInstance<IconBase>(*container, "icon")};
    // Only the shadow label gets this width. `SetFlyupData` later sets the outline color on both
    // labels.
    if (found.ValueShadowField) found.ValueShadowField->InlineStyle().SetOutlineWidth(outlineWidth);
    return found;
}

void TextFlyUp::SetFlyupData(const TextFlyUpData& data, const FlyUpAnimaton& animation) {
    Initialize();
    for (const SizedContainer& size : _sizes) Hide(size.Container);
    // The clamp keeps the index inside the array even for a number outside the enum: 7 selects the
    // large container.
    const SizedContainer& shown = _sizes[std::clamp(static_cast<int>(data.Size), 0, 2)];
    Show(shown.Container);
    if (!shown.Container || !shown.ValueField) return;
    for (toolkit::Label* label : {shown.ValueField, shown.ValueShadowField}) {
        if (!label) continue;
        label->SetText(data.FlyUp);
        label->InlineStyle().SetColor(data.Color);
        label->InlineStyle().SetOutlineColor(data.Outline);
    }
    if (shown.Icon && !data.Icon.empty()) {
        shown.Icon->Parent()->RemoveClass("hidden");
        shown.Icon->SetIcon(data.Icon);
        if (!data.IconStyleDoc.empty()) shown.Icon->SetColor(data.IconStyleDoc);
    }
    shown.Container->RemoveClass("hidden");
    // The animation in the data wins over the caller's, and the standard fade is used if both are
    // empty.
    const FlyUpAnimaton& run = data.Animation ? data.Animation : animation;
    (run ? run : TextFlyUpAnimations::StandardFadeUp())(
        *shown.Container, WhileAlive(*this, [this] { RemoveFromHierarchy(); }));
}

namespace {

// Returning the base type loses nothing, as the derived type only sets From = 1 and To = 0. The
// fade waits 0.5 s and runs 1.5 s, so it ends together with the 2 s rise of `DefaultTop`.
MarbolenTween::FadeConfiguration DefaultFade() {
    MarbolenTween::FadeOutConfiguration fade;
    fade.Speed = 1.5f;
    fade.Ease = Ease::InQuad;
    fade.Delay = 0.5f;
    return fade;
}

MarbolenTween::TopToConfiguration DefaultTop() {
    MarbolenTween::TopToConfiguration top;
    top.To = -160;
    top.Speed = 2;
    top.Ease = Ease::OutQuad;
    return top;
}

FlyUpAnimaton Damage(bool toLeft) {
    // The random values are drawn on each run, not when the function is created, so one stored
    // animation gives varying paths.
    return [toLeft](toolkit::Element& container, std::function<void()> done) {
        using namespace MarbolenTween;
        const float way = engine::Random::Range(10.f, 25.f);
        const float offset = engine::Random::Range(0, 2) ? way : -way;
        // The fall is relative to the first move: with an offset of -15 and a draw of 12 the text
        // ends at -3, which is 12 below its peak.
        const float fall = engine::Random::Range(10.f, 20.f) + offset;
        const Sequence sequence = MarbolenTweenSequence();
        sequence->Insert(0, toLeft ? Right(container, 100) : Left(container, 100));
        sequence->Insert(0, TopFromTo(container, 0, offset, 0.65f, Ease::OutQuad, 0, {}, true));
        sequence->Insert(0.65f, Top(container, fall, 0.45f, Ease::InQuad, 0, {}, true));
        sequence->Insert(0.4f, Scale(container, 1.25f, 0.6f, Ease::OutQuad));
        // Fading ends at 0.4 + 0.6 = 1 s, shortly before the fall ends at 0.65 + 0.45 = 1.1 s.
        sequence->Insert(0.4f, Fade(container, 0, 0.6f, Ease::OutQuad));
        sequence->OnComplete = std::move(done);
    };
}

}  // namespace

FlyUpAnimaton TextFlyUpAnimations::StandardFadeUp(
    const StandardFadeUpConfiguration& configuration) {
    // The configuration is captured by copy because the returned function outlives the argument,
    // which may be a temporary.
    return [c = configuration](toolkit::Element& container, std::function<void()> done) {
        MarbolenTween::FadeOut(container, c.Fade.value_or(DefaultFade()));
        MarbolenTween::ScaleIn(
            container, c.Scale.value_or(MarbolenTween::ScaleConfiguration{.Duration = 0.5f}));
        // The callback hangs on the rise alone, so a custom fade or scale that takes longer
        // doesn't delay it.
        MarbolenTween::TopTo(container, c.Top.value_or(DefaultTop()), std::move(done));
        if (c.Left) MarbolenTween::Left(container, *c.Left);
    };
}

FlyUpAnimaton TextFlyUpAnimations::StandardDamage() { return Damage(false); }
FlyUpAnimaton TextFlyUpAnimations::StandardDamageLeft() { return Damage(true); }

}  // namespace ui
