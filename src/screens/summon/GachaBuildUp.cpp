/*
 * Plays the build-up as a chain of tween sequences, one at a time. Begin starts the opening one;
 * when it or a waiting sequence completes, Continue asks IsReady and starts either the finale or
 * another short wait, so the waiting stretches as long as needed. The finale leaves the chain by
 * ending in OnEnded. The tweens drive stage values that live outside the class, such as
 * RuneCoverage and WallScale.
 */
#include "screens/summon/GachaBuildUp.h"

#include <algorithm>

#include "screens/summon/GachaStage.h"

namespace ui {

namespace {

using namespace GachaStage;
using engine::Ease, engine::TweenPtr;

// The share of the runes that glows: while waiting, and at the end for each rarity.
constexpr float PlateauCenter = 0.75f, PlateauMin = 0.68f, PlateauMax = 0.82f;
constexpr float StopCommon = 0.45f, StopRare = 0.95f, StopLegendary = 1;

constexpr float SecondsBeforeFlash = 1, FlashSeconds = 0.18f;

/// Returns a random number from `least` to `least + more`.
float Rand(float least, float more) { return least + more * engine::Random::Value(); }

/// Lets the glow of the runes fluctuate around its current value. Returns the time at which that
/// ends.
float AddJitter(engine::Sequence& sequence, float at, float amplitude, int bumps, float seconds,
                float floor, float ceiling) {
    // Read once while the sequence is being built, not when the bumps play.
    const float center = std::clamp(RuneCoverage.Now(), floor, ceiling);
    for (int i = 0; i < bumps; ++i) {
        // Each bump is measured from the centre, not from the bump before, so the glow cannot
        // drift. With a centre of 0.75, an amplitude of 0.04 and a random factor of 0.75, the
        // target is 0.72 or 0.78.
        const float by = Rand(0.5f, 0.5f) * amplitude * (engine::Random::Range(0, 2) ? 1 : -1);
        // Durations vary between 70 and 130 percent of an even share, so the end is known only by
        // adding them up.
        const float duration = seconds / static_cast<float>(bumps) * Rand(0.7f, 0.6f);
        sequence.Insert(at, RuneCoverage.To(std::clamp(center + by, floor, ceiling), duration,
                                            Ease::InOutSine));
        at += duration;
    }
    return at;
}

}  // namespace

void GachaBuildUp::Begin(Rarity best, Events events) {
    _best = best;
    _events = std::move(events);
    RuneCoverage.Write(0);
    FaceCoverage.Write(0);
    Suspense();
}

void GachaBuildUp::Stop() {
    // The member is emptied before Kill, so a second Stop finds nothing to do. The destructor
    // needs this call because the sequence's callback holds a bare `this`.
    if (const Sequence running = std::exchange(_sequence, nullptr)) running->Kill();
}

GachaBuildUp::Sequence GachaBuildUp::Next() {
    Stop();
    _sequence = engine::TweenSequence();
    _sequence->OnComplete = [this] { Continue(); };
    return _sequence;
}

void GachaBuildUp::Continue() {
    if (_events.IsReady()) return Finale();
    if (_events.OnWaiting) _events.OnWaiting();
    Hold();
}

void GachaBuildUp::Suspense() {
    const Sequence sequence = Next();
    const float rise = Rand(0.75f, 0.3f), tremble = Rand(1.35f, 0.65f);
    sequence->Insert(0, WallShake.To(3, 0.35f, Ease::OutCirc));
    // Rand gives 0.65 to 0.85, which the clamp narrows to 0.73 to 0.77, leaving room to tremble
    // within the plateau.
    sequence->Insert(0, RuneCoverage.To(std::clamp(Rand(PlateauCenter - 0.1f, 0.2f),
                                                   PlateauMin + 0.05f, PlateauMax - 0.05f),
                                        rise, Ease::OutCubic));
    AddJitter(*sequence, rise, Rand(0.6f, 0.2f), engine::Random::Range(10, 16), tremble, PlateauMin,
              PlateauMax);
    sequence->Insert(0.35f, WallScale.To(11.5f, rise + tremble, Ease::OutQuad));
}

void GachaBuildUp::Hold() {
    const Sequence sequence = Next();
    sequence->Insert(0, WallShake.To(0.5f, 0.4f, Ease::OutQuad));
    AddJitter(*sequence, 0, Rand(0.02f, 0.02f), engine::Random::Range(2, 4), Rand(0.8f, 0.4f),
              PlateauMin, PlateauMax);
}

void GachaBuildUp::Finale() {
    if (_events.OnFinale) _events.OnFinale();
    const Sequence sequence = Next();
    // Replaces the callback set by Next, which would lead back to Continue.
    sequence->OnComplete = _events.OnEnded;
    if (auto* const stage = SummonBackgroundAnimator::Instance()) {
        stage->ShowLightningFX(_best);
        if (_best != Rarity::T1) stage->SetRarityColor(_best);
    }
    float flashAt = SecondsBeforeFlash;
    if (_best == Rarity::T5) {
        const float rise = Rand(0.16f, 0.08f);
        sequence->Insert(0, RuneCoverage.To(StopLegendary, rise, Ease::InCubic));
        // Uses what remains of 0.38 seconds; rise is at most 0.24, so the duration stays positive.
        sequence->Insert(0, WallScale.To(11, 0.38f - rise, Ease::InOutQuad));
        sequence->Insert(0, FaceCoverage.To(1, Rand(0.22f, 0.1f), Ease::OutQuad));
    } else {
        const bool isRare = _best == Rarity::T3;
        const float rise = isRare ? Rand(0.22f, 0.1f) : Rand(0.3f, 0.12f);
        sequence->Insert(0, RuneCoverage.To(isRare ? StopRare : StopCommon, rise, Ease::InOutQuad));
        sequence->Insert(0, WallShake.To(isRare ? 4 : 3, rise, Ease::OutQuad));
        sequence->Insert(0, WallScale.To(12, rise, Ease::InOutQuad));
        if (isRare) {
            // Postpones the flash by the time at which the jitter ends. With a rise of 0.3 the
            // jitter starts at 0.2 and lasts 0.07 to 0.13, so the flash comes at 1.27 to 1.33
            // seconds.
            flashAt += AddJitter(*sequence, rise - 0.1f, Rand(0.003f, 0.003f), 2, 0.1f,
                                 StopRare - 0.02f, StopRare + 0.02f);
        }
    }
    sequence->Insert(flashAt, ChestFlash.FromTo(0, 1, FlashSeconds, Ease::OutExpo));
    if (_events.OnFlash) sequence->InsertCallback(flashAt + FlashSeconds / 2, _events.OnFlash);
    // Delays OnEnded by half a flash. For a common hero the flash runs from 1 to 1.18 seconds,
    // OnFlash comes at 1.09 and OnEnded at about 1.27.
    sequence->AppendInterval(FlashSeconds / 2);
}

}  // namespace ui
