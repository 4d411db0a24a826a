/*
 * Slides and fades the elements on the left and right of a page in and out, one shortly after the
 * other. `Show` and `Hide` share one animation and give only target values, so the elements start
 * from where they are; `PreAnimationSetup` puts them in the hidden state first.
 */
#include "ui/widgets/menus/SideMenuContent.h"

#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using engine::Ease;
using toolkit::Length;

namespace {

// Element i starts at `gap` * i. With a gap of 0.05 and 0.25 seconds, three elements start at 0,
// 0.05 and 0.1, and the last ends at 0.35.
void AddSteps(engine::Sequence& sequence, const std::vector<toolkit::Element*>& elements, float gap,
              float opacity, float place, float seconds, Ease fade, Ease move) {
    for (size_t i = 0; i < elements.size(); ++i) {
        const float at = gap * static_cast<float>(i);
        toolkit::Element& element = *elements[i];
        sequence.Insert(at, MarbolenTween::Fade(element, opacity, seconds, fade));
        sequence.Insert(at,
                        MarbolenTween::TranslateX(element, Length::Percent(place), seconds, move));
    }
}

}  // namespace

void SideMenuContent::PreAnimationSetup() {
    const auto put = [](const std::vector<Element*>& elements, float place) {
        for (Element* const element : elements) {
            element->InlineStyle().SetOpacity(0);
            element->InlineStyle().SetTranslate(toolkit::Translation{Length::Percent(place), 0});
        }
    };
    put(ContentLeft, -100);
    put(ContentRight, 100);
}

MarbolenTween::Sequence SideMenuContent::Show(bool skipAnimation) {
    const auto sequence = _animShowHide.Begin();
    _isShowing = true;
    // `Hide` ends by making the content invisible, so this has to be undone before anything can
    // fade in.
    SetVisible(this, true);
    AddSteps(*sequence, ContentLeft, 0.05f, 1, 0, 0.25f, Ease::OutQuad, Ease::OutQuad);
    AddSteps(*sequence, ContentRight, 0.05f, 1, 0, 0.25f, Ease::OutCirc, Ease::OutQuad);
    sequence->OnUpdate = OnShowUpdate;
    sequence->OnComplete = [] {
        GameUIManager::SendUIMessage(TrovFteEventMessage(FteEventType::PageContentReady));
    };
    if (skipAnimation) sequence->Complete();
    return sequence;
}

MarbolenTween::Sequence SideMenuContent::Hide(bool skipAnimation) {
    const auto sequence = _animShowHide.Begin();
    _isShowing = false;
    AddSteps(*sequence, ContentLeft, 0.035f, 0, -100, 0.15f, Ease::InQuad, Ease::InQuad);
    AddSteps(*sequence, ContentRight, 0.035f, 0, 100, 0.15f, Ease::InCirc, Ease::InQuad);
    // Appended after the last step, so nothing is cut off: with three elements it runs at 0.07 +
    // 0.15 = 0.22 seconds.
    sequence->AppendCallback([this] { SetVisible(this, false); });
    if (skipAnimation) sequence->Complete();
    return sequence;
}

}  // namespace ui
