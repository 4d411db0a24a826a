/*
 * Draws a book and its progress bar from BookData. Bind registers a callback per property, and
 * each one updates just the parts that depend on it. Presses on the cover go through the
 * PressHandler, which is disabled while the book is locked, and reach the owner through
 * OnSelected.
 */
#include "screens/missions/select/Book.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/heroes/HeroPictures.h"

namespace ui {

namespace {

using Tween = PressTween;
constexpr Tween Down[] = {{"", Tween::Scale, 1, 0.85f, 0.25f}};
constexpr Tween Leave[] = {{"", Tween::Scale, {}, 1, 0.15f}};
// Uses the two scales of Down in reverse, so that a release starts where the press has ended.
// Change them together.
constexpr Tween Up[] = {{"", Tween::Scale, 0.85f, 1, 0.25f, engine::Ease::OutBack}};
constexpr PressLook Look{.Down = Down,
                         .Leave = Leave,
                         .Up = Up,
                         .DownSound = AudioEvents::Select,
                         .DisabledSound = AudioEvents::NonActive,
                         .ClicksAfterTweens = true};

}  // namespace

// A total below 1 is ignored, which avoids a division by zero and leaves the bar as it was. With 3
// of 4 completed, the text is "3/4" and the fill is 75% wide.
void BookProgressBar::SetData(int total, int completed) {
    if (total < 1) return;
    EnableClass("book-progress--is-complete", completed == total);
    WriteText(*this, "progress-text", std::to_string(completed) + "/" + std::to_string(total));
    if (Element* const fill = Q("fill")) {
        fill->InlineStyle().SetWidth(toolkit::Length::Percent(100 * static_cast<float>(completed) /
                                                              static_cast<float>(total)));
    }
}

Book::Book() : _press(*this, Look) {
    _press.OnClick = [this] {
        // Calls a copy, so that the handler may replace or clear OnSelected while it runs.
        if (const auto selected = OnSelected) selected(*this);
    };
}

void Book::Bind() {
    _press.SetTarget(Q("cover-button"));
    // The lock affects input and looks alike: the press handler, the class of the book and the
    // greyed cover change together.
    RegisterPropertyChangeCallback("IsLocked", [this](BookData& data) {
        _press.IsEnabled = !data.IsLocked();
        EnableClass("book-locked", data.IsLocked());
        if (Element* const cover = Q("book-cover"))
            cover->EnableClass("desaturate", data.IsLocked());
    });
    // A book without a reason of its own shows the common text for locked.
    RegisterPropertyChangeCallback("LockedText", [this](BookData& data) {
        WriteText(
            *this, "locked-text",
            data.LockedText().empty() ? std::string(CommonStrings::Locked) : data.LockedText());
    });
    RegisterPropertyChangeCallback(
        "Title", [this](BookData& data) { WriteText(*this, "book-title-label", data.Title()); });
    RegisterPropertyChangeCallback("CoverAddressable", [this](BookData& data) {
        if (auto* const cover = Q<TrovImage>("book-cover")) {
            cover->SetImageOrNone(data.CoverAddressable());
        }
    });
    RegisterPropertyChangeCallback("HeroLogoId", [this](BookData& data) {
        auto* const logo = Q<HeroLogo>();
        // An empty ID hides the logo and doesn't touch its asset.
        SetVisible(logo, !data.HeroLogoId().empty());
        if (logo && !data.HeroLogoId().empty()) logo->SetLogoAsset(data.HeroLogoId());
    });
    // Registered for both counts, since the bar needs the two together and either may change
    // alone. The class that shows the progress is set from the first completed mission on.
    const auto showProgress = [this](BookData& data) {
        EnableClass("book--show-progress", data.CompletedMissions() > 0);
        if (auto* const bar = Q<BookProgressBar>()) {
            bar->SetData(data.TotalMissions(), data.CompletedMissions());
        }
    };
    RegisterPropertyChangeCallback("TotalMissions", showProgress);
    RegisterPropertyChangeCallback("CompletedMissions", showProgress);
}

}  // namespace ui
