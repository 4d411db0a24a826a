/*
 * Keeps a game mode button in step with its data. `Bind` looks up the icon and the timer once,
 * then registers one callback per property that updates the matching part. Both parts are
 * optional.
 */
#include "ui/widgets/buttons/GameModeSelectionButton.h"

#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/texts/TimerLabel.h"

namespace ui {

void GameModeSelectionButton::Bind() {
    auto* const icon = Q<AsyncImage>();
    auto* const timer =
        TryQFromInstance<TimerLabel>(*this, "game-mode-select-button__availability");
    RegisterPropertyChangeCallback("Icon", [icon](GameModeSelectionButtonData& data) {
        // An empty key leaves the previous picture in place.
        if (icon && !data.Icon().empty()) icon->SetImageKey(data.Icon());
    });
    RegisterPropertyChangeCallback(
        "Availability", [this, timer](GameModeSelectionButtonData& data) {
            EnableClass("game-mode-select-button--unavailable", !data.IsLive());
            // The labels may yield nothing for this window and state; the timer is then hidden and
            // keeps its old data.
            const auto shown = AvailabilityLabels::ForWindow(data.Window, data.Availability());
            SetVisible(timer, shown.has_value());
            if (timer && shown) timer->SetTimerData(*shown);
        });
    RegisterPropertyChangeCallback("GameModeSubtitle", [this](GameModeSelectionButtonData& data) {
        SetVisible(Q("game-mode__subtitle"), !data.GameModeSubtitle().empty());
    });
    ButtonBase::Bind();
}

}  // namespace ui
