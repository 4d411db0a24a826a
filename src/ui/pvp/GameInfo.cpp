/*
 * Shows a game mode's availability, rules and winning rewards. Bind sets up what lasts as long as
 * the element, namely the timer callback and the info button, while OnDataSourceChanged refills
 * rules and rewards for each new mode.
 */
#include "ui/pvp/GameInfo.h"

#include "ui/core/strings/Text.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/pvp/GameModeDetailsModal.h"
#include "ui/pvp/GameModeRules.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/items/RewardCard.h"
#include "ui/widgets/texts/TimerLabel.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"

namespace ui {

void GameInfo::Bind() {
    auto& timer = MustQFromInstance<TimerLabel>(*this, "game-info__availability-timer");
    RegisterPropertyChangeCallback("Availability", [&timer](GameModeData& mode) {
        // No label for the window means no timer: it is hidden and its old data stays untouched.
        const auto shown = AvailabilityLabels::ForWindow(mode.Window, mode.Availability());
        SetVisible(&timer, shown.has_value());
        if (shown) timer.SetTimerData(*shown);
    });
    MustQFromInstance<StandardButton>(*this, "game-info__info-button")
        .CreateAndConfigureData([this](StandardButtonData& data) {
            data.SetLabelText(Text{"ID_SCREENS_TRIALS_BASE_MODE_DESCRIPTION_HINT"});
            data.SetStyle(StandardButtonStyle::Tertiary);
            data.OnClick = [this](auto&) {
                // The mode is looked up at the click, not in Bind, so the button follows later
                // changes of the data source.
                const auto mode = std::dynamic_pointer_cast<GameModeData>(OwnDataSource());
                if (mode) GameModeDetailsModal::Show(mode);
            };
        });
}

bool GameInfo::OnDataSourceChanged(GameModeData* mode) {
    // Without a mode the rules and rewards keep their previous content.
    if (!mode) return false;
    MustQFromInstance<GameModeRulesDisplay>(*this, "game-info__rules")
        .SetDataSource(std::make_shared<GameModeRulesDisplayData>(mode->GameModeOverrides));
    // An empty reward list hides the title too, so that no heading stands over nothing.
    SetVisible(Q("game-info__rewards-title"), !mode->RewardsWinningList->entries().empty());
    ShowRewardsOf(std::make_shared<economy::BrokerageListAsset>(mode->RewardsWinningList),
                  Q("game-info__rewards"), ItemCardSize::Small);
    return true;
}

}  // namespace ui
