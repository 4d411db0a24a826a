/*
 * Gives banner contents their entrance and exit, driven by a table of slides. Free functions add
 * the movements of the named parts to any sequence, and the body plays them in its own animation
 * together with whatever its derived class adds.
 */
#include "ui/widgets/banners/BannerBody.h"

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using engine::Ease;
using toolkit::Length;

void AddReveal(engine::Sequence& reveal, toolkit::Element& owner,
               std::span<const BannerSlide> slides) {
    using namespace MarbolenTween;
    for (const BannerSlide& slide : slides) {
        Element* const part = owner.Q(slide.Part);
        if (!part) continue;
        // Hides the part right away, because its tweens start only at `slide.At` and it would be
        // visible until then.
        part->InlineStyle().SetOpacity(0);
        reveal.Insert(slide.At,
                      TranslateYFromTo(*part, Length(slide.From), Length(0), 0.25f, Ease::OutBack));
        reveal.Insert(slide.At, FadeFromTo(*part, 0, 1, 0.1f, Ease::OutQuad));
    }
}

// Moves the parts back to where they came from, all at the same time: `At` only staggers the
// entrance.
void AddLeave(engine::Sequence& leave, toolkit::Element& owner,
              std::span<const BannerSlide> slides) {
    using namespace MarbolenTween;
    for (const BannerSlide& slide : slides) {
        Element* const part = owner.Q(slide.Part);
        if (!part) continue;
        leave.Insert(0, TranslateY(*part, Length(slide.From), 0.15f, Ease::InCirc));
        leave.Insert(0, Fade(*part, 0, 0.15f, Ease::InCirc));
    }
}

void BannerBody::ShowParts(bool shown) {
    for (const BannerSlide& slide : _slides) {
        // The flag becomes an opacity of 1 or 0, without animation.
        if (Element* const part = Q(slide.Part)) part->InlineStyle().SetOpacity(shown);
    }
}

MarbolenTween::Sequence BannerBody::Show(bool skip) {
    const auto reveal = _animShowHide.Begin();
    _isShown = true;
    // Undoes the fade of the whole body in `Hide`, without which the parts would appear inside an
    // invisible element.
    InlineStyle().SetOpacity(1);
    AddReveal(*reveal);
    if (skip) reveal->Complete();
    return reveal;
}

MarbolenTween::Sequence BannerBody::Hide(bool skip) {
    const auto leave = _animShowHide.Begin();
    _isShown = false;
    AddLeave(*leave);
    // Cards and chests aren't slides, and would remain until the band has closed.
    leave->Insert(0, MarbolenTween::Fade(*this, 0, 0.15f, Ease::InCirc));
    if (skip) leave->Complete();
    return leave;
}

}  // namespace ui
