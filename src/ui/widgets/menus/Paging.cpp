/*
 * Turns clicks on two arrow buttons and on a row of dots into callbacks, and animates the result.
 * Each arrow keeps its own active flag: showing or hiding it changes the flag and fades the icon,
 * and a press is passed on only while the flag is set. The dots are rebuilt for a page count,
 * which drops the selection, so the index has to be set afterward.
 */
#include "ui/widgets/menus/Paging.h"

#include "toolkit/controls/Button.h"

namespace ui {

using engine::Ease;

void PageArrows::Bind() {
    const auto follow = [this](const char* name, Arrow& arrow, std::function<void()>& callback) {
        if (auto* const button = Q<toolkit::Button>(name)) {
            // Captures the callback member by reference, so a function assigned after binding is
            // the one that gets called.
            Subs.Add(button->OnClicked([&arrow, &callback] { arrow.Press(callback); }));
        }
        // `Show` may have run while the icon couldn't be found. It kept the flag then, which is
        // applied here without an animation.
        if (Element* const icon = Q(arrow.Name)) icon->InlineStyle().SetOpacity(arrow.IsActive);
    };
    follow("btn-left", _left, CallbackLeft);
    follow("btn-right", _right, CallbackRight);
}

void PageArrows::Arrow::Show(bool show) {
    if (show == IsActive) return;
    IsActive = show;
    Appear();
}

void PageArrows::Arrow::Appear() {
    Element* const arrow = Owner.Q(Name);
    if (!arrow) return;
    const auto sequence = Anim.Begin();
    const float seconds = IsActive ? 0.25f : 0.15f;
    if (IsActive) arrow->SetTransformPosition({});
    sequence->Insert(0, MarbolenTween::Fade(*arrow, IsActive, seconds, Ease::InQuad));
    sequence->Insert(0, IsActive ? MarbolenTween::ScaleFromTo(*arrow, seconds, 0.25f, 1)
                                 : MarbolenTween::Scale(*arrow, 0, seconds));
}

void PageArrows::Arrow::Press(const std::function<void()>& callback) {
    Element* const arrow = Owner.Q(Name);
    if (!IsActive) return;
    if (arrow) {
        const auto sequence = Anim.Begin();
        sequence->Insert(0, MarbolenTween::PosXFromTo(*arrow, 0, Nudge, 0.25f));
        sequence->Insert(0, MarbolenTween::FadeFromTo(*arrow, 1, 0, 0.25f, Ease::OutQuad));
        // Unlike `OnComplete`, this also runs if the arrows are detached during the animation.
        sequence->InsertCallback(0.25f, [arrow] {
            arrow->SetTransformPosition({});
            arrow->InlineStyle().SetOpacity(1);
        });
        // `Appear` reads the flag when the nudge ends, so the arrow returns or vanishes by its
        // state at that time, not at the press.
        sequence->OnComplete = [this] { Appear(); };
    }
    // The reference leads to a member that the callback itself may reassign. The copy keeps the
    // running function alive.
    const auto called = callback;
    if (called) called();
}

void PageMeter::SetNumPages(int count) {
    AddClass("page-meter");
    Clear();
    // The old index belongs to removed dots. If it stayed, `SetIndex` would look for them among
    // the new children.
    _index = -1;
    for (int page = 0; page < count; ++page) {
        const auto button = std::make_shared<toolkit::Button>();
        button->AddClass("page-dot-button");
        const auto dot = std::make_shared<Element>();
        dot->AddClass("page-dot");
        button->Add(dot);
        button
            ->OnClicked([this, page] {
                // Selects first, so `CurIndex` is already the new page inside the callback. A tap
                // on the selected dot still calls back.
                SetIndex(page);
                if (const auto callback = Callback) callback(page);
            })
            .Keep();
        Add(button);
    }
}

void PageMeter::SetIndex(int index) {
    // Each child is the button of one page. With 3 pages, 0 to 2 are accepted, and -1 is ignored
    // instead of clearing the selection.
    if (index == _index || index < 0 || index >= ChildCount()) return;
    const auto dotOf = [this](int page) { return Children()[page]->Children().front().get(); };
    if (_index >= 0) dotOf(_index)->RemoveClass("page-dot--selected");
    _index = index;
    dotOf(index)->AddClass("page-dot--selected");
    _anim.Begin()->Insert(
        0, MarbolenTween::ScaleFromTo(*dotOf(index), 0.25f, 1.25f, 1, Ease::OutBack));
}

}  // namespace ui
