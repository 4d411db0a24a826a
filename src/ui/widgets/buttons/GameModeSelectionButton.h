#pragma once

#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/widgets/buttons/ButtonBase.h"
#include "zek/assets/brokerage/common/brokerage.fwd.h"

namespace ui {

/// The data of a game mode in which players compete.
class GameModeSelectionButtonData : public BaseButtonData {
public:
    using BrokerageList = zek::assets::brokerage::common::BrokerageListAsset;
    using BrokerageEntry = zek::assets::brokerage::common::BrokerageEntryAsset;

    std::shared_ptr<const BrokerageList> RewardsWinningList, RewardsLosingList;
    std::shared_ptr<const BrokerageEntry> EntryCost;
    std::string LeaderboardId;
    AvailabilityWindow Window;

    bool IsLive() const { return Availability() == AvailabilityState::Live; }

    /// Whether the mode is available at the moment. The creator of the data has to keep this up to
    /// date.
    UI_PROP(AvailabilityState, Availability, AvailabilityState::Live)
    UI_PROP(std::string, LabelText)
    UI_PROP(std::string, GameModeSubtitle)
    UI_PROP(std::string, GameModeDescription)
    UI_PROP(std::string, Icon)
};

/// Shows an `AsyncImage` and, in "game-mode-select-button__availability", a `TimerLabel` with the
/// time until the mode begins or ends. The texts are bound by its document.
class GameModeSelectionButton : public ButtonBaseOf<GameModeSelectionButtonData> {
protected:
    void Bind() override;
};

}  // namespace ui
