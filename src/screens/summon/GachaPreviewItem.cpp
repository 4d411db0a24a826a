/*
 * Fills a banner from the data of a summon and marks it as selected or not. SetState writes both
 * classes on each call so that they stay opposite, and the constructor uses it to start a banner
 * as not selected.
 */
#include "screens/summon/GachaPreviewItem.h"

#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/texts/TimerLabel.h"

namespace ui {

namespace {
constexpr PressLook Look{.Ground = ""};
}

GachaPreviewItem::GachaPreviewItem() : ButtonOfParts("button", Look) { SetState(false); }

void GachaPreviewItem::SetVisualData(const GachaSummonInfo& summon) {
    WriteText(*this, "foreground-title", summon.PreviewTitle());
    MustQ<TrovImage>(*this, "bg-asset").SetImageOrNone(summon.BannerBackground);
    // Only the first hero is pictured; without heroes the image name is empty.
    MustQ<TrovImage>(*this, "hero-asset")
        .SetImageOrNone(summon.HeroesData.empty() ? "" : summon.HeroesData.front().HeroPoseImage());
    auto& timer = MustQ<TimerLabelRibbon>(*this);
    SetVisible(&timer, summon.SummonExpiry().has_value());
    timer.SetTimerData({.Expiry = summon.SummonExpiry(), .State = TimerLabelState::ACTIVE});
}

void GachaPreviewItem::SetState(bool activated) {
    EnableClass("active", activated);
    EnableClass("deactive", !activated);
}

}  // namespace ui
