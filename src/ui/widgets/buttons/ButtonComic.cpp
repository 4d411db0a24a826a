/*
 * Describes the press animation in constant tables, which the base class hands to its press
 * handler, and adds a shake of the lower sheet on release. The shake is kept in `_shake`, so that
 * the next release or Dispose can end it.
 */
#include "ui/widgets/buttons/ButtonComic.h"

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

using engine::Ease;

namespace {

using Tween = PressTween;

constexpr Tween ComicDown[] = {{"bg-top", Tween::Scale, 1, 0.85f, 0.25f},
                               {"text", Tween::Scale, 1, 0.65f, 0.5f}};
// The start values are left empty, because the finger may leave while the parts are still
// shrinking.
constexpr Tween ComicLeave[] = {{"bg-top", Tween::Scale, {}, 1, 0.15f},
                                {"text", Tween::Scale, {}, 1, 0.2f}};
constexpr Tween ComicUp[] = {{"text", Tween::Scale, 0.65f, 1, 0.1f, Ease::OutBack},
                             {"bg-top", Tween::Scale, 0.85f, 1, 0.25f, Ease::OutBack, 0, false}};
constexpr PressLook ComicLook{.Down = ComicDown,
                              .Leave = ComicLeave,
                              .Up = ComicUp,
                              .DownSound = AudioEvents::TeamSelect,
                              .ClicksAfterTweens = true};

}  // namespace

ButtonComic::ButtonComic() : ButtonOfParts("the-button", ComicLook) {
    Press.AnimateUp = [this] {
        // Two shakes at once would both move the same element.
        if (_shake) _shake->Kill();
        if (Element* const bottom = Q("bg-bot")) {
            _shake = MarbolenTween::Shake(*bottom, {}, 0.3f, {10, 4, 0}, 12, 3);
        }
    };
}

void ButtonComic::UpdateText(const std::string& text) { WriteText(*this, "text", text); }

void ButtonComic::Dispose() {
    // The field is emptied first, so a second Dispose finds nothing to kill.
    if (const auto shake = std::exchange(_shake, nullptr)) shake->Kill(true);
    ButtonOfParts::Dispose();
}

}  // namespace ui
