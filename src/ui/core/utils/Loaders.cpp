/*
 * Writes the text of a loading screen and builds a loading animation, a single sequence in which
 * one part turns in three steps while four others move out, wait and come back.
 */
#include "ui/core/utils/Loaders.h"

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using engine::Ease;

void ScreenLoader::SetLabel(const std::string& text) {
    WriteText(*this, "screen-loader__loading-text", text);
}

void HeroLoader::Awake() {
    const auto sequence = _animLoading.Begin();
    sequence->Loops = -1;
    constexpr float step = 0.6f;
    if (toolkit::Element* const rotator = Q("rotator")) {
        for (int turn = 0; turn < 3; ++turn) {
            // The turns start at 0, 0.6 and 1.2 with the angles 120, 240 and 360, so the part ends
            // a round in the position in which it began.
            sequence->Insert(step * turn, MarbolenTween::Rotate(*rotator, 120 * (turn + 1), step,
                                                                Ease::OutQuad));
        }
    }
    for (const char* name : {"bit0", "bit1", "bit2", "bit3"}) {
        toolkit::Element* const bit = Q(name);
        if (!bit) continue;
        sequence->Insert(0, MarbolenTween::Top(*bit, -80, step, Ease::OutQuad, 0, {}, true));
        sequence->Insert(0, MarbolenTween::Left(*bit, -80, step, Ease::OutQuad, 0, {}, true));
        sequence->Insert(0, MarbolenTween::Rotation(*bit, 0, 45, step, Ease::OutQuad));
        // The bits rest from 0.6 to 1.2 and then return, so they finish at 1.8 together with the
        // last turn.
        sequence->Insert(2 * step, MarbolenTween::Top(*bit, 0, step, Ease::OutCirc, 0, {}, true));
        sequence->Insert(2 * step, MarbolenTween::Left(*bit, 0, step, Ease::OutCirc, 0, {}, true));
        sequence->Insert(2 * step, MarbolenTween::Rotation(*bit, 45, 0, step, Ease::OutCirc));
    }
}

}  // namespace ui
