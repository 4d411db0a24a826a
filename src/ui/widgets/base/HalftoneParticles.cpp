/*
 * Creates small dot elements and moves them outward from the middle of the element, either in
 * endless flights or in a single burst. Show waits for a size if there is none yet, then Start
 * creates the dots and EmitForever gives each a new random flight whenever the last one ends.
 * Explode creates dots that remove themselves after one flight. Both build their animations with
 * Emit and keep the dots in _particles, which ClearParticles empties before a new start, on hiding
 * and on disposal.
 */
#include "ui/widgets/base/HalftoneParticles.h"

#include <algorithm>

#include "toolkit/core/Attributes.h"
#include "ui/core/utils/TrovUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/RarityLook.h"

namespace ui {

using engine::Random::Range;
using toolkit::Vector2;

namespace {

constexpr int ExplosionParticles = 50, SecondaryEvery = 15;

// The angle is in radians and covers a full turn. The radius is drawn evenly, so points lie
// somewhat denser towards the inner edge of the ring.
Vector2 RandomPointOnCircle(float least, float most) {
    const float angle = Range(0.f, 6.2831853f), radius = Range(least, most);
    return {std::cos(angle) * radius, std::sin(angle) * radius};
}

// A rarity without a look gets white.
toolkit::Color ColorOf(Rarity rarity) {
    const RarityLook* const look = LookOf(rarity);
    return look ? TrovUtils::HexToColor(look->Color) : toolkit::Color::White;
}

}  // namespace

HalftoneParticles::HalftoneParticles() {
    SetPicking(toolkit::Picking::Ignore);
    AbsoluteFill(*_container).SetPicking(toolkit::Picking::Ignore);
    // Centering the absolutely positioned dots makes their transform positions offsets from the
    // middle, so a flight can start at (0, 0).
    _container->InlineStyle().SetAlignItems(toolkit::Align::Center);
    _container->InlineStyle().SetJustifyContent(toolkit::Justify::Center);
    AddPart(_container);
    On<toolkit::GeometryEvent>([this](auto&) {
        // Takes up a Show that came before the element had a size.
        if (_isShowRequested && !_isAnimating && HalfSize() > 0) Start();
    }).Keep();
}

// Half of the shorter side, so 50 for an element of 300 by 100. The result is 0 until the element
// has been placed, which callers take as "not ready".
float HalftoneParticles::HalfSize() const {
    const toolkit::Rect& place = Layout();
    return toolkit::IsPlaced(place) ? std::min(place.width, place.height) / 2 : 0;
}

void HalftoneParticles::Show() {
    if (_isAnimating) return;
    _isShowRequested = true;
    if (HalfSize() > 0) Start();
}

void HalftoneParticles::Hide() {
    // Dropping the request too keeps a later layout from starting the dots.
    _isShowRequested = _isAnimating = false;
    ClearParticles();
}

void HalftoneParticles::Start() {
    ClearParticles();
    _isShowRequested = false;
    _isAnimating = true;
    for (int i = 0; i < static_cast<int>(ParticleQuantity); ++i) {
        // With 16 dots, numbers 0 and 15 get the secondary color and the other 14 the main one.
        CreateParticle(i % SecondaryEvery == 0 ? SecondaryColor : MainColor, UseTint);
    }
    // Flights start after all dots exist, as adding to _particles could move the entries that
    // EmitForever refers to.
    for (size_t i = 0; i < _particles.size(); ++i) EmitForever(i, true);
}

void HalftoneParticles::EmitForever(size_t index, bool preWarm) {
    Dot& dot = _particles[index];
    dot.Anim = Emit(*dot.Element, RandomFlight());
    // The callback keeps the index, not a reference. Drifting dots are only removed all together,
    // so the index stays right while they fly.
    dot.Anim->OnComplete = [this, index] { EmitForever(index, false); };
    // Start the dots at random points of their flight, so that they don't all appear at once.
    if (preWarm) dot.Anim->Goto(Range(0.f, dot.Anim->Duration() * 0.99f));
}

void HalftoneParticles::Explode(Rarity rarity) {
    ClearParticles();
    // Unlike Show, this doesn't wait for a size: with a half size of 0, all dots stay in the
    // middle. With 50, they fly to between 75 and 125 from it.
    const float half = HalfSize();
    for (int i = 0; i < ExplosionParticles; ++i) {
        Element& dot = *CreateParticle(ColorOf(rarity), false);
        Flight flight;
        flight.Target = RandomPointOnCircle(1.5f * half, 2.5f * half);
        flight.Spawn = flight.Target * std::clamp(SpawnRadiusPercentage, 0.f, 1.f);
        flight.Size = Range(MinSize, MaxSize);
        // Scaling out takes as long as the flight, so it begins right after the delay.
        flight.Duration = flight.ScaleOutDuration = Range(MinDuration, MaxDuration);
        flight.Delay = Range(0.f, 0.5f);
        flight.FadeInDuration = 0.1f;
        flight.FadeOutDuration = flight.Duration * 0.2f;
        _particles.back().Anim = Emit(dot, flight);
        // Dots finish in random order and each removal shifts later entries, so the entry is found
        // by its element instead of an index. The element leaves the tree first, while the entry
        // still owns it.
        _particles.back().Anim->OnComplete = [this, &dot] {
            dot.RemoveFromHierarchy();
            std::erase_if(_particles,
                          [&](const Dot& known) { return known.Element.get() == &dot; });
        };
    }
}

HalftoneParticles::Flight HalftoneParticles::RandomFlight() const {
    const float half = HalfSize(), strays = MaxRadiusVariability * half;
    Flight flight;
    // With a half size of 50 and a variability of 0.2, targets lie between 40 and 60 from the
    // middle.
    flight.Target = RandomPointOnCircle(half - strays, half + strays);
    flight.Spawn = flight.Target * std::clamp(SpawnRadiusPercentage, 0.f, 1.f);
    flight.Size = Range(MinSize, MaxSize);
    flight.Duration = Range(MinDuration, MaxDuration);
    flight.Delay = Range(0.f, flight.Duration);
    // Each phase takes a quarter of the flight: in a flight of 2 seconds, the dot fades in for 0.5
    // seconds and starts to fade out 1.5 seconds after takeoff.
    flight.ScaleInDuration = flight.ScaleOutDuration = flight.FadeInDuration =
        flight.FadeOutDuration = flight.Duration * 0.25f;
    return flight;
}

toolkit::ElementPtr HalftoneParticles::CreateParticle(const toolkit::Color& color, bool tint) {
    const auto dot = std::make_shared<Element>();
    dot->SetPicking(toolkit::Picking::Ignore);
    dot->AddClass("trov-particles");
    toolkit::Style& style = dot->InlineStyle();
    style.SetPosition(toolkit::Position::Absolute);
    tint ? style.SetBackgroundTint(color) : style.SetBackgroundColor(color);
    _container->Add(dot);
    // Explode relies on the new dot being the last entry.
    _particles.push_back({dot, nullptr});
    return dot;
}

MarbolenTween::Sequence HalftoneParticles::Emit(Element& dot, const Flight& flight) {
    using namespace MarbolenTween;
    // Drifting dots are reused, so each flight has to reset what the previous one left behind.
    dot.InlineStyle().SetWidth(toolkit::Length(flight.Size));
    dot.InlineStyle().SetHeight(toolkit::Length(flight.Size));
    const float scale = ScaleIn ? ScaleInFrom : 1;
    dot.SetTransformScale({scale, scale, 1});
    dot.SetTransformPosition({flight.Spawn.x, flight.Spawn.y, 0});
    dot.InlineStyle().SetOpacity(FadeIn ? 0.f : 1.f);

    static constexpr Ease eases[] = {Ease::InOutQuad, Ease::OutQuad, Ease::OutCirc};
    const Ease ease = RandomEasing ? eases[Range(0, 3)] : SpawnEasing;
    // The closing phases are placed backwards from the end. With a delay of 0.5, a duration of 2
    // and a fade-out of 0.5, the end is 2.5 and the fade starts at 2.
    const float end = flight.Delay + flight.Duration;
    const auto sequence = MarbolenTweenSequence();
    sequence->Insert(flight.Delay,
                     PosXYFromTo(dot, flight.Spawn, flight.Target, flight.Duration, ease));
    if (ScaleIn) {
        sequence->Insert(flight.Delay,
                         MarbolenTween::Scale(dot, 1, flight.ScaleInDuration, ScaleInEasing));
    }
    // This runs even without ScaleIn. With the default out scales of 0, dots shrink to nothing.
    sequence->Insert(end - flight.ScaleOutDuration,
                     MarbolenTween::Scale(dot, Range(MinOutScale, MaxOutScale),
                                          flight.ScaleOutDuration, ScaleOutEasing));
    if (FadeIn) {
        sequence->Insert(flight.Delay, Fade(dot, 1, flight.FadeInDuration, FadeInEasing));
    }
    if (FadeOut) {
        sequence->Insert(end - flight.FadeOutDuration,
                         Fade(dot, 0, flight.FadeOutDuration, FadeOutEasing));
    }
    if (Rotate) {
        sequence->Insert(flight.Delay, MarbolenTween::Rotate(dot, Range(360.f, 720.f),
                                                             flight.Duration, Ease::Linear));
    }
    return sequence;
}

void HalftoneParticles::ClearParticles() {
    // The member is emptied before the first cancellation, so nothing that runs meanwhile finds
    // the old dots.
    for (const Dot& dot : std::exchange(_particles, {})) {
        MarbolenTween::CancelAnim(dot.Anim);
        dot.Element->RemoveFromHierarchy();
    }
}

void HalftoneParticles::Dispose() {
    _isShowRequested |= _isAnimating;  // restarts when the element is attached again
    _isAnimating = false;
    ClearParticles();
    VisualElementWithSubscriptions::Dispose();
}

void HalftoneParticles::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithSubscriptions::DeclareAttributes(attributes);
    // Attributes just write the fields. Sizes, durations and easings apply from a dot's next
    // flight, but quantity, colors and tinting from the next Start.
    const auto add = [&]<class T>(const char* name, T HalftoneParticles::*field) {
        attributes.Add<T>(name, [field](Element& element, const T& value) {
            static_cast<HalftoneParticles&>(element).*field = value;
        });
    };
    add("particle-quantity", &HalftoneParticles::ParticleQuantity);
    add("spawn-radius-percentage", &HalftoneParticles::SpawnRadiusPercentage);
    add("max-radius-variability", &HalftoneParticles::MaxRadiusVariability);
    add("spawn-easing", &HalftoneParticles::SpawnEasing);
    add("random-easing", &HalftoneParticles::RandomEasing);
    add("min-size", &HalftoneParticles::MinSize);
    add("max-size", &HalftoneParticles::MaxSize);
    add("min-duration", &HalftoneParticles::MinDuration);
    add("max-duration", &HalftoneParticles::MaxDuration);
    add("use-tint", &HalftoneParticles::UseTint);
    add("main-color", &HalftoneParticles::MainColor);
    add("secondary-color", &HalftoneParticles::SecondaryColor);
    add("fade-in", &HalftoneParticles::FadeIn);
    add("fade-out", &HalftoneParticles::FadeOut);
    add("fade-in-easing", &HalftoneParticles::FadeInEasing);
    add("fade-out-easing", &HalftoneParticles::FadeOutEasing);
    add("rotate", &HalftoneParticles::Rotate);
    add("scale-in", &HalftoneParticles::ScaleIn);
    add("scale-in-from", &HalftoneParticles::ScaleInFrom);
    add("min-out-scale", &HalftoneParticles::MinOutScale);
    add("max-out-scale", &HalftoneParticles::MaxOutScale);
    add("scale-in-easing", &HalftoneParticles::ScaleInEasing);
    add("scale-out-easing", &HalftoneParticles::ScaleOutEasing);
}

}  // namespace ui
