/*
 * Turns the pull count of a summon into a bar, a "count/maximum" label and an explanation. `Bind`
 * sets what is the same for all summons, the background and the caption, while `SetData` rewrites
 * everything that depends on the summon and can be called again for another one.
 */
#include "screens/summon/GachaGuaranteedProgress.h"

#include <algorithm>

#include "toolkit/controls/Label.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

namespace {
constexpr float EmptyWidth = 5, FullWidth = 170;
}

void GachaGuaranteedProgress::Bind() {
    MustQ<TrovImage>(*this, "guaranteed-holder-shape").SetImage("gacha-guaranteed-bg");
    WriteText(*this, "summon-description",
              GachaLocalization::ID_SCREENS_SUMMONS_BASE_GUARANTEED_TITLE);
}

void GachaGuaranteedProgress::SetData(const heroes::SummonWithState& summon) {
    const int32_t most = summon.Data->channel_max();
    // Converting to float avoids an integer division, which would give 0 until the bar is full. A
    // maximum of 0 leaves the bar empty instead of dividing by it.
    const float share = most > 0 ? std::clamp(summon.Count / float(most), 0.f, 1.f) : 0;
    // The bar never gets narrower than `EmptyWidth`. With 30 of 40 pulls, the share is 0.75 and
    // the width 5 + 0.75 * 165 = 128.75.
    MustQ(*this, "progress-amount-fill")
        .InlineStyle()
        .SetWidth(toolkit::Length(EmptyWidth + share * (FullWidth - EmptyWidth)));
    // The label isn't clamped like the bar: 45 of 40 pulls would fill the bar and read "45/40".
    MustQFromInstance<toolkit::Label>(*this, "progress-amount")
        .SetText(std::to_string(summon.Count) + "/" + std::to_string(most));
    _explanation.Set("guaranteed_progress", "",
                     summon.Data->has_featured_picks()
                         ? GachaLocalization::ID_SCREENS_SUMMONS_BASE_GUARANTEED_TOOLTIP_FEATURED
                         : GachaLocalization::ID_SCREENS_SUMMONS_BASE_GUARANTEED_TOOLTIP_BASE,
                     UIPosition::Bottom);
}

}  // namespace ui
