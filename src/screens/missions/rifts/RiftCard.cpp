/*
 * Binds a rift's data to its card: timer, status, progress, background, rewards and difficulty
 * selector. Each property has a callback that updates just its part of the card. Input goes the
 * other way: the selector's buttons call `StepDifficulty` on the data, and the card changes only
 * when the data publishes its properties.
 */
#include "screens/missions/rifts/RiftCard.h"

#include <algorithm>

#include "base/Operators.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/inputs/Selector.h"
#include "ui/widgets/texts/TimerLabel.h"

namespace ui {

namespace {
// Indexed by the numeric value of the status, so the order must match the enum and a status added
// there needs an entry here.
constexpr const char* statusClasses[] = {"", "rift-card--ready", "rift-card--in-progress",
                                         "rift-card--complete"};
}

void RiftCard::Bind() {
    MustQFromInstance<Selector>(*this, "rift-card__difficulty-selector").SelectorButtonCallback =
        [this](int step) {
            // Looked up at each press rather than captured, since the data source can change or be
            // absent.
            if (auto* const data = DataSourceOfType()) data->StepDifficulty(step);
        };
    RegisterPropertyChangeCallback("EndDate", [this](RiftCardData& data) {
        auto& timer = MustQFromInstance<TimerLabel>(*this, "rift-card__timer");
        SetVisible(&timer, data.EndDate().has_value());
        // Reached only with an end date; without one the timer is just hidden and keeps its former
        // data.
        if (data.EndDate()) timer.SetTimerData({.Expiry = data.EndDate()});
    });
    RegisterPropertyChangeCallback("Status", [this](RiftCardData& data) {
        ReplaceClass(this, _statusClass, statusClasses[static_cast<int>(data.Status())]);
    });
    RegisterPropertyChangeCallback("Progress", [this](RiftCardData& data) {
        // The scale is the filled fraction, so a progress of 1.3 is drawn as 1 and a negative one
        // as 0.
        MustQ(*this, "rift-card__progress")
            .SetTransformScale({std::clamp(data.Progress(), 0.f, 1.f), 1, 1});
    });
    RegisterPropertyChangeCallback("IsClosingSoon", [this](RiftCardData& data) {
        EnableClass("rift-card--closing-soon", data.IsClosingSoon());
    });
    RegisterPropertyChangeCallback("IsItemSelected", [this](RiftCardData& data) {
        EnableClass("rift-card--selected", data.IsItemSelected());
    });
    RegisterPropertyChangeCallback("BackgroundImage", [this](RiftCardData& data) {
        MustQ<AsyncImage>(*this, "rift-card__background").SetImageKey(data.BackgroundImage());
    });
    RegisterPropertyChangeCallback("Rewards", [this](RiftCardData& data) {
        MustQFromInstance<BrokerageList>(*this, "rift-card__rewards-brokerage-list")
            .SetDataSource(data.Rewards());
    });
    // The label, the selected index and the lock are also read here. They have no callbacks of
    // their own, so a change to them appears only when "Difficulties" is published.
    RegisterPropertyChangeCallback("Difficulties",
                                   [this](RiftCardData& data) { ShowDifficulties(data); });
}

// Offers the selector for several difficulties, a plain label for exactly one, and neither for
// none.
void RiftCard::ShowDifficulties(const RiftCardData& data) {
    const int count = static_cast<int>(data.Difficulties().size());
    auto& selector = MustQFromInstance<Selector>(*this, "rift-card__difficulty-selector");
    SetVisible(&selector, count > 1);
    selector.SetLabel(data.DifficultyLabel());
    const int selected = data.SelectedDifficultyIndex();
    const bool isFixed = !data.CanChangeDifficulty();
    // Locks the ends of the range: of 3 difficulties, index 0 locks the left button, index 2 the
    // right one and index 1 neither. A fixed difficulty locks both.
    selector.SetLeftLockedSource(base::Constant(isFixed || selected == 0));
    selector.SetRightLockedSource(base::Constant(isFixed || selected == count - 1));
    SetVisible(Q("rift-card__difficulty-label-container"),
               count == 1 && !data.DifficultyLabel().empty());
    WriteText(*this, "rift-card__difficulty-label", data.DifficultyLabel());
}

}  // namespace ui
