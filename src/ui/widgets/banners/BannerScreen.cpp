/*
 * Shows a `Banner` with rewards some time after the screen has appeared, and hides it together
 * with the screen. The sound starts at once, without waiting for the delay.
 */
#include "ui/widgets/banners/BannerScreen.h"

#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/banners/Banner.h"

namespace ui {

std::shared_ptr<engine::Sequence> BannerScreen::ShowSequence(Callback done, Direction) {
    const auto show = _animShowHide.Begin();
    show->InsertCallback(Data()->InitialDelay, [this] {
        BannerData data;
        data.Title = Data()->Message;
        data.Rewards = Data()->Rewards;
        data.Buttons = Data()->ActionButtonList;
        if (auto* const banner = Q<Banner>()) banner->ShowRewards(std::move(data));
    });
    show->OnComplete = std::move(done);
    PlayAudioEvent(Data()->AudioEventName);
    return show;
}

std::shared_ptr<engine::Sequence> BannerScreen::HideSequence(Callback done, Direction) {
    const auto hide = _animShowHide.Begin();
    // The banner's sequence is inserted, so `done` waits for it; ShowSequence doesn't wait for the
    // reveal in this way.
    if (auto* const banner = Q<Banner>()) hide->Insert(0, banner->Hide());
    hide->OnComplete = std::move(done);
    return hide;
}

}  // namespace ui
