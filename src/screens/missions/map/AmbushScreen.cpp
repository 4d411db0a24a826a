/*
 * Plays the ambush as one sequence that closes the screen by itself, without input from the
 * player. Showing and hiding share one animation member, and each passes its `done` callback on to
 * the end of its sequence.
 */
#include "screens/missions/map/AmbushScreen.h"

#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/banners/Banner.h"

namespace ui {

std::shared_ptr<engine::Sequence> AmbushScreen::ShowSequence(Callback done, Direction) {
    const auto show = _animShowHide.Begin();
    show->OnComplete = std::move(done);
    show->Insert(0, MarbolenTween::FadeFromTo(MustQ(*this, "ambush__flash"), 1, 0, 0.05f));
    show->Insert(0, MarbolenTween::ScaleFromTo(MustQ(*this, "ambush__ground"), 0.25f, 1.15f, 1));
    BannerData title;
    title.Title = Data()->Title;
    // The banner starts while the ground is still growing, which takes until second 1.
    show->Insert(0.75f, MustQ<Banner>(*this).ShowVictory(std::move(title)));
    PlayAudioEvent("event:/Sfx/_UI/Fight/UI_Fight_End_Victory");
    // Leaves the banner 2.5 seconds from its start.
    show->InsertCallback(3.25f, [this] { Close(); });
    return show;
}

std::shared_ptr<engine::Sequence> AmbushScreen::HideSequence(Callback done, Direction) {
    const auto hide = _animShowHide.Begin();
    hide->OnComplete = std::move(done);
    hide->Insert(0, MustQ<Banner>(*this).Hide());
    hide->Insert(0, MarbolenTween::FadeOut(*this));
    return hide;
}

}  // namespace ui
