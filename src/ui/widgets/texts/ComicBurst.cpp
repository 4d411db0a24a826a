/*
 * Plays one timed sequence in which masks open and close over three blasts, some parts shake, and
 * the text pops up and shrinks away. The timing of masks and shakes lies in tables, whose start
 * times count from the beginning of the sequence. Parts that a document lacks are skipped.
 */
#include "ui/widgets/texts/ComicBurst.h"

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"

namespace ui {

using engine::Ease;
using toolkit::Length;

namespace {

/// An animation that opens or closes a mask, by changing its size in units.
struct MaskTween {
    const char* Part;
    float At, From, To, Seconds;
    Ease Ease;
};
// A mask that occurs twice opens first and closes later, so its two time spans mustn't overlap:
// the blue one opens from 0.25 to 0.6 s and closes from 0.6 to 0.85 s.
constexpr MaskTween Masks[] = {{"blast-mask", 0, 0, 200, 0.5f, Ease::InOutQuad},
                               {"blast-blue-mask", 0.25f, 0, 200, 0.35f, Ease::OutCirc},
                               {"blast-blue-mask", 0.6f, 150, 0, 0.25f, Ease::InCirc},
                               {"blast-pink-mask", 0.65f, 0, 200, 0.15f, Ease::OutCirc},
                               {"blast-mask", 0.65f, 200, 0, 0.25f, Ease::InCirc},
                               {"blast-pink-mask", 0.8f, 150, 0, 0.1f, Ease::InCirc}};
constexpr struct {
    const char* Part;
    float At, Seconds;
} Shakes[] = {
    {"blast-mask", 0.75f, 0.15f}, {"blast-pink", 0.8f, 0.1f}, {"blast-blue", 0.85f, 0.15f}};

}  // namespace

void ComicBurst::Awake() {
    // If `Show` has already started the animation, hiding the element here would make it
    // invisible.
    if (!_animShowHide.Current()) AddClass("hidden");
}

void ComicBurst::SetLabel(const std::string& text) {
    for (const char* name :
         {"blast-label", "blast-blue-label", "blast-pink-label", "blast-text-label"}) {
        WriteText(*this, name, text);
    }
}

MarbolenTween::Sequence ComicBurst::Show() {
    const auto sequence = _animShowHide.Begin();
    // Plays everything faster than the tables say: the last masks close at 0.9 s, which is 0.72 s
    // in real time.
    sequence->TimeScale = 1.25f;
    RemoveClass("hidden");
    for (const auto& mask : Masks) {
        auto* const part = Q(mask.Part);
        if (!part) continue;
        // Most masks start later than the sequence, so they are closed now to keep their blasts
        // from showing early.
        part->InlineStyle().SetWidth(Length(0));
        part->InlineStyle().SetHeight(Length(0));
        sequence->Insert(
            mask.At, MarbolenTween::SizeFromTo(*part, {mask.From, mask.From}, {mask.To, mask.To},
                                               mask.Seconds, mask.Ease));
    }
    for (const auto& shake : Shakes) {
        if (auto* const part = Q(shake.Part)) {
            sequence->Insert(
                shake.At, MarbolenTween::Shake(*part, {}, shake.Seconds, {2, 2, 0}, 20, 0, true));
        }
    }
    if (auto* const blasts = Q("blasts")) {
        blasts->SetTransformScale({0.25f, 0.25f, 1});
        sequence->Insert(0, MarbolenTween::ScaleFromTo(*blasts, 0.75f, 0.15f, 1));
    }
    if (auto* const text = Q("blast-text")) {
        text->SetTransformScale({0, 0, 1});
        sequence->Insert(0.75f, MarbolenTween::ScaleFromTo(*text, 0.35f, 0.5f, 2, Ease::OutBack));
        // Appended after everything inserted above, so the text vanishes last.
        sequence->Append(MarbolenTween::Scale(*text, 0, 0.15f, Ease::InCirc));
    }
    sequence->OnComplete = WhileAlive(*this, [this] {
        // `DoRemoveOnComplete` is read only when the sequence ends, so it can still be set after
        // `Show`.
        if (DoRemoveOnComplete && Parent()) Parent()->RemoveFromHierarchy();
    });
    return sequence;
}

const char* ComicBurst::GetLabel() {
    static constexpr const char* labels[] = {"3", "2", "1"};
    // The index keeps counting between calls, and the remainder wraps it: the fourth call returns
    // "3" again.
    return labels[_labelIndex++ % std::size(labels)];
}

}  // namespace ui
